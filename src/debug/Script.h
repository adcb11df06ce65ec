#pragma once
// Script drives the game from a text file, one step a line. `tools/tour.txt` shows every step.
//   open Home/UIPopupSet      opens a window
//   press Root/ButtonClose    presses a node of the topmost window, or "cell 31" of the board
//   drag cell 31 cell 32
//   wait 2.5                  lets seconds pass
//   restart                   closes the game and starts it again
//   clock 2026-05-04 23:59    sets the calendar
//   screen 1536 2048          another screen
//   shot board.png            takes a picture
//   print Coin                a resource, or a value of the save by its path
// Empty lines and what follows a "#" are skipped.

#include <iosfwd>

// Ends at the first step that fails, which is said with its line. True when all of them worked.
bool RunScript(std::istream& script);
