/*
 * The fixture opens the preferences and sets both clocks before a game exists, and it is itself
 * the asset source, looking in the test's map before it turns to ResourcesManager. A test fills
 * the map with Write, calls Start and moves time on with Pass. The destructor ends the game.
 */
#pragma once
// For tests of the shell: the whole game on the engine, with the assets that a test writes laid over the game's own.

#include <gtest/gtest.h>

#include "app/MyMain.h"
#include "app/SceneFsm.h"
#include "assets/ResourcesManager.h"
#include "engine/Preferences.h"

class ShellFixture : public testing::Test, private AssetSource {
 protected:
  ShellFixture() {
    Preferences::Open("");
    Clock::SetUtcMs(1'700'000'000'000);
    Clock::SetServerMs(Clock::UtcMs());
  }
  ~ShellFixture() override { EndGame(); }

  void Start() {
    StartGame();
    SetAssetSource(this);
  }

  void Pass(double seconds) {
    // Only whole frames are run, so time is rounded up: 0.02 seconds take two steps of 1/60, and
    // zero takes none.
    for (double left = seconds; left > 0; left -= kFrame) Engine::Step(kFrame);
  }
  void Restart() {
    EndGame();
    Start();
  }
  static std::shared_ptr<AudioClip> Clip(double seconds) {
    auto clip = std::make_shared<AudioClip>();
    clip->samples.resize(static_cast<std::size_t>(seconds * clip->rate));
    return clip;
  }

  std::map<std::string, std::shared_ptr<Asset>> assets;
  void Write(const std::string& path, std::string text) {
    auto asset = std::make_shared<TextAsset>();
    asset->text = std::move(text);
    assets[path] = asset;
  }

  static constexpr double kFrame = 1 / 60.0;

 private:
  std::shared_ptr<Asset> Load(std::string_view path, std::string_view kind) override {
    const auto found = assets.find(std::string(path));
    // A path in the map wins whatever kind is asked for.
    return found == assets.end() ? ResourcesManager::Instance().Load(path, kind) : found->second;
  }
  bool Has(std::string_view path, std::string_view kind) override {
    return assets.contains(std::string(path)) || ResourcesManager::Instance().Has(path, kind);
  }
};
