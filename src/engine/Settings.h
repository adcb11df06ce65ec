#pragma once
// Settings are documents that come with the game and can be read before any bundle is there.
//   static auto settings = ReadSettings<AssetConfigController>("Settings/AssetConfigController");

#include "engine/Assets.h"
#include "engine/Json.h"

namespace engine {

// Fills a value from a document. False, after a log line, when the document is missing or can't be read.
bool ReadSettings(std::string_view path, const Schema& schema, void* value);

template <class T> T ReadSettings(std::string_view path) {
  T settings;
  ReadSettings(path, GetSchema<T>(), &settings);
  return settings;
}

}  // namespace engine
