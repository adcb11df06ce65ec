#include "engine/Prelude.h"

#include "app/MyMain.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "engine/sdl/Window.h"

int main() {
  const auto preferences = Files::DataFolder() + "/preferences.db";
  try {
    Preferences::Open(preferences);
  } catch (const std::exception& error) {
    Log::Error("{0}: {1}", preferences, error.what());
    return 1;  // a game that can't keep anything is no fun
  }
  StartGame();
  const int result = RunWindow("Quillbarrow Dene");
  EndGame();
  return result;
}
