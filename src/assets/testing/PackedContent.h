/*
 * Builds a content folder for a test, has the packer program turn it into shipped files and points
 * the engine's folders at the result. The constructor writes the sources; a test can add more with
 * Write before it calls Pack, then move the engine on with Pass or begin afresh with Restart.
 */
#pragma once
// PackedContent is a small game's content for tests: files that the real packer has packed, in folders of their own.

#include <gtest/gtest.h>

#include <filesystem>

#include "assets/ResourcesManager.h"
#include "engine/io/Files.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"

class PackedContent : public testing::Test {
 protected:
  PackedContent() : data_(Files::DataFolder()) {
    // Process numbers come round again, so a run that ended without its destructor may have left
    // files here.
    std::filesystem::remove_all(folder);
    Write("Resources/Settings/ConfigurationController.json",
          R"({"PrivacyPolicyURL": "Pages/OfflinePrivacy", "TermsOfServiceURL": "Pages/OfflineTerms"})");
    for (auto* page : {"Privacy", "Terms"}) Write(std::string("Resources/Pages/Offline") + page + ".json", "{}");
    Files::SetFolders(folder + "/data", folder + "/shipped");
    Write("Resources/Settings/AssetConfigPrototype.json", R"({"Groups": [
        {"GroupName": "UI", "UpdateWholeAB": true, "Paths": [
        {"Path": "Styles"}, {"Path": "SpriteAtlas\\/.*"}, {"Path": "Configs\\/.*", "InInitialPacket": true}, {"Path": "Prefabs\\/.*"}]}]})");
    Write("Styles/Look.xml", "<Look/>");
  }
  ~PackedContent() override {
    // The engine goes down first, while its folders are still set and still exist.
    Restart();
    Files::SetFolders(data_, gamesOwn);
    std::filesystem::remove_all(folder);
  }

  void Write(const std::string& file, std::string_view text) { Files::Write(folder + "/content/" + file, text); }
  // The assertion leaves only this function; the test body that called it goes on.
  void Pack(const std::string& wish = "") { ASSERT_TRUE(CanPack(wish)) << Files::Read(folder + "/said").value_or(""); }
  bool CanPack(const std::string& wish) {
    const auto packer = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "packer";
    setenv("PACKER", packer.c_str(), 1);  // its path may hold anything
    // A wish replaces the target folder and is split by the shell, so it may hold several
    // arguments.
    const auto command = "XDG_CACHE_HOME=" + folder + "/cache \"$PACKER\" " + folder + "/content " +
                         (wish.empty() ? folder + "/shipped" : wish) + " 2>" + folder + "/said";
    return std::system(command.c_str()) == 0;
  }
  void Restart() {
    Engine::Shutdown();
    ResetSingletons();
  }
  void Pass(double seconds) {
    // Rounds up to half seconds: 1.2 makes three steps.
    for (; seconds > 0; seconds -= 0.5) Engine::Step(0.5);
  }
  std::string FileOf(const std::string& bundle) const { return folder + "/shipped/assetpack/" + bundle; }

  const std::string folder = testing::TempDir() + "packed" + std::to_string(getpid());
  const std::string gamesOwn = Files::ShippedFolder();
  LogRecorder log;

 private:
  std::string data_;
};
