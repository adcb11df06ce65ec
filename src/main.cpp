#include <cstring>
#include <fstream>
#include <iostream>

#include "app/MyMain.h"
#include "debug/Script.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "engine/sdl/Window.h"
#include "sdk/QualityManager.h"

namespace {

int Play() {
  const auto preferences = Files::DataFolder() + "/preferences.db";
  try {
    Preferences::Open(preferences);
  } catch (const std::exception& error) {
    Log::Error("{0}: {1}", preferences, error.what());
    return 1;  // a game that can't keep anything is no fun
  }
  StartGame();
  const int result = RunWindow("Quillbarrow Dene", QualityManager::TargetFrameRate());
  EndGame();
  return result;
}

int PlayScript(const char* file) {
  if (!std::strcmp(file, "-")) return !RunScript(std::cin);
  std::ifstream script(file);
  if (!script) {
    std::cerr << file << " can't be read." << std::endl;
    return 1;
  }
  return !RunScript(script);
}

}  // namespace

int main(int count, char** arguments) {
  if (count == 1) return Play();
  if (count == 3 && !std::strcmp(arguments[1], "--script")) return PlayScript(arguments[2]);
  std::cerr << "Usage: " << arguments[0] << " [--script FILE]" << std::endl;
  return 2;
}
