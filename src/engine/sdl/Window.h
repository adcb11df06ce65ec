#pragma once
// The window on a desktop. Nothing else knows SDL.

#include <string>

namespace engine {

// Shows the scene and runs its frames until the player closes the window or presses Ctrl-C. Gives the program's exit
// code; a missing display is told in one line.
int RunWindow(const std::string& title, int frameRate);

// Tells why there will be no window: in the log, and in a box where there is a display.
void ShowMessage(const std::string& title, const std::string& text);

}  // namespace engine
