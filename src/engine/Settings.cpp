/*
 * Loads a built-in text document and parses its JSON into the caller's value; a parse error ends
 * here as a log line and false.
 */
#include "engine/Settings.h"

#include "engine/Log.h"

namespace engine {

bool ReadSettings(std::string_view path, const Schema& schema, void* value) {
  const auto document = LoadBuiltIn<TextAsset>(path);
  if (!document) return false;
  try {
    ReadJson(std::string_view(document->text), schema, value);
    return true;
  } catch (const JsonError& error) {
    Log::Error("{0}: {1}", path, error.what());
    return false;
  }
}

}  // namespace engine
