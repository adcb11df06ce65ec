#include <cstring>
#include <fstream>
#include <iostream>

#include "app/MyMain.h"
#include "engine/io/Assets.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/sdl/Window.h"
#include "sdk/device/QualityManager.h"
#include "testing/Script.h"

namespace {

constexpr auto kTitle = "Quillbarrow Dene";

// Without the keys in the settings the save would seem damaged, and without the lists no bundle would be found.
bool HasItsSettings() {
  return std::ranges::all_of(std::array{"Settings/ConfigurationController", "Settings/AssetConfigController",
                                        "Settings/AtlasConfigController", "VersionFile/Version"},
                             [](auto* path) { return LoadBuiltIn<TextAsset>(path) != nullptr; });
}

int Play() {
  if (!HasItsSettings()) {
    ShowMessage(kTitle, "The game's files are damaged. Please install it again; your progress is safe.");
    return 1;
  }
  if (!Preferences::Open(Files::DataFolder() + "/preferences.db")) {
    ShowMessage(kTitle, "The game is running already. Two at once would overwrite each other's progress.");
    return 1;
  }
  StartGame();
  const int result = RunWindow(kTitle, QualityManager::TargetFrameRate());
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
