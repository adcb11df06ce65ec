/*
 * Loads a built-in text and reads it as JSON into the value. The caller must pass a value of the
 * type that the schema describes, since the pointer carries none.
 */
#include "framework/SettingsAsset.h"

#include "engine/core/Json.h"
#include "engine/io/Assets.h"

void ReadSettings(std::string_view path, const Schema& schema, void* value) {
  const auto document = LoadBuiltIn<TextAsset>(path);
  if (!document) return;
  try {
    ReadJson(std::string_view(document->text), schema, value);
  } catch (const JsonError& error) {
    Log::Error("{0}: {1}", path, error.what());
  }
}
