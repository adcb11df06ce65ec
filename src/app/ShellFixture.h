#pragma once
// For tests of the shell: the whole game on the engine, with just the assets that a test writes.

#include <gtest/gtest.h>

#include "app/MyMain.h"
#include "app/SceneFsm.h"
#include "engine/Assets.h"
#include "engine/Preferences.h"

class ShellFixture : public testing::Test, private AssetSource {
 protected:
  ShellFixture() {
    SetAssetSource(this);
    Preferences::Open("");
    Clock::SetUtcMs(1'700'000'000'000);
  }
  ~ShellFixture() override {
    EndGame();
    SetAssetSource(nullptr);
  }

  void Pass(double seconds) {
    for (double left = seconds; left > 0; left -= kFrame) Engine::Step(kFrame);
  }
  void Restart() {
    EndGame();
    StartGame();
  }
  static std::shared_ptr<AudioClip> Clip(double seconds) {
    auto clip = std::make_shared<AudioClip>();
    clip->samples.resize(static_cast<std::size_t>(seconds * clip->rate));
    return clip;
  }

  std::map<std::string, std::shared_ptr<Asset>> assets;
  void Text(const std::string& path, std::string text) {
    auto asset = std::make_shared<TextAsset>();
    asset->text = std::move(text);
    assets[path] = asset;
  }

  static constexpr double kFrame = 1 / 60.0;

 private:
  std::shared_ptr<Asset> Load(std::string_view path, std::string_view) override {
    const auto found = assets.find(std::string(path));
    return found == assets.end() ? nullptr : found->second;
  }
};
