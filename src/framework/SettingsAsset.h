#pragma once
// Settings are documents that come with the game and can be read before any bundle is there. Each has one type and is
// read on its first use.
//   AssetConfigController& AssetConfigController::Instance() {
//     return SettingsAsset<AssetConfigController>("Settings/AssetConfigController");
//   }

#include <string_view>

#include "engine/core/Schema.h"
#include "framework/Singleton.h"

// Fills a value from a document. What is missing or can't be read is logged and keeps its value.
void ReadSettings(std::string_view path, const Schema& schema, void* value);

template <class T> T& SettingsAsset(std::string_view path) {
  static std::unique_ptr<T> settings;
  if (!settings) {
    settings = std::make_unique<T>();
    ReadSettings(path, GetSchema<T>(), settings.get());
    AtReset([] { settings.reset(); });
  }
  return *settings;
}
