#include <fstream>
#include <iostream>

#include "app/Edition.h"
#include "app/MyMain.h"
#include "assets/versions/VersionManager.h"
#include "engine/draw/Glyphs.h"
#include "engine/io/Assets.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/sdl/Window.h"
#include "platform/DeepLinks.h"
#include "platform/NamedDevice.h"
#include "sdk/ConfigurationController.h"
#include "sdk/device/QualityManager.h"

namespace {

constexpr auto kTitle = "Quillbarrow Dene";

struct Options {
  std::string script;    // plays this file without a window; "-" is the standard input
  std::string device;    // plays as a further phone of this name
  std::string link;      // starts as if the player had tapped this address
  bool isDebug = false;  // a tester's game, with the debug panel
};

// None when an option is unknown or lacks its value.
std::optional<Options> ReadOptions(const std::vector<std::string>& words) {
  Options options;
  for (auto word = words.begin(); word != words.end(); ++word) {
    const bool hasValue = word + 1 != words.end();
    if (*word == "--script" && hasValue)
      options.script = *++word;
    else if (*word == "--device" && hasValue)
      options.device = *++word;
    else if (*word == "--link" && hasValue)
      options.link = *++word;
    else if (*word == "--debug")
      options.isDebug = true;
    else
      return std::nullopt;
  }
  // A script has steps of its own for phones and links.
  if (!options.script.empty() && words.size() > 2) return std::nullopt;
  // A tester's phones are his own, so that no cheat reaches a player's save or its copy on the server.
  if (options.isDebug) options.device = "tester" + options.device;
  return options;
}

// Without the keys in the settings the save would seem damaged, and without the lists no bundle would be found.
bool HasItsSettings() {
  return std::ranges::all_of(std::array{"Settings/ConfigurationController", "Settings/AssetConfigController",
                                        "Settings/AtlasConfigController", "VersionFile/Version"},
                             [](auto* path) { return LoadBuiltIn<TextAsset>(path) != nullptr; });
}

int Play(const Options& options) {
  if (!options.device.empty() && !BecomeDevice(options.device)) {
    std::cerr << "The name of a device has only letters and digits." << std::endl;
    return 2;
  }
  if (!HasItsSettings()) {
    ShowMessage(kTitle, "The game's files are damaged. Please install it again; your progress is safe.");
    return 1;
  }
  if (const auto font = Glyphs::MissingFont()) {
    ShowMessage(kTitle, "The font " + *font + " is missing. Please install the game again; your progress is safe.");
    return 1;
  }
  Edition::Prepare();
  if (options.isDebug && !Edition::HasDebugPanel()) {
    std::cerr << "A release has no debug panel." << std::endl;
    return 2;
  }
  // What was bought with pretended money must not travel to a real server in a save.
  if (ConfigurationController::Instance().IsForRealPlayers())
    Files::SetFolders(Files::DataFolder() + "-live", Files::ShippedFolder());
  if (!Preferences::Open(Files::DataFolder() + "/preferences.db")) {
    ShowMessage(kTitle, "The game is running already. Two at once would overwrite each other's progress.");
    return 1;
  }
  StartGame();
  if (const auto bundle = VersionManager::Instance().FindMissingBundle()) {
    ShowMessage(kTitle, "The file " + *bundle + " is missing. Please install the game again; your progress is safe.");
    EndGame();
    return 1;
  }
  if (options.isDebug) Edition::InstallDebugPanel();
  if (!options.link.empty()) DeepLinks::Instance().Open(options.link);
  const int result = RunWindow(kTitle, QualityManager::TargetFrameRate());
  EndGame();
  return result;
}

int PlayScript(const std::string& file) {
  if (file == "-") return !Edition::RunScript(std::cin);
  std::ifstream script(file);
  if (!script) {
    std::cerr << file << " can't be read." << std::endl;
    return 1;
  }
  return !Edition::RunScript(script);
}

}  // namespace

int main(int count, char** arguments) {
  const auto options = ReadOptions({arguments + 1, arguments + count});
  if (!options) {
    std::cerr << "Usage: " << arguments[0] << ' ' << Edition::Usage() << std::endl;
    return 2;
  }
  return options->script.empty() ? Play(*options) : PlayScript(options->script);
}
