#pragma once
// Script drives the game from a text file, one step a line. It begins with a settled player on the board.
//   newcomer                  as the first step: a fresh install instead
//   online                    as the first step, or after "newcomer": with the local server and the phone's stand-ins
//   home, board               goes there
//   open Home/UIPopupSet      opens a window
//   press Root/ButtonClose    presses a node of the topmost window, "cell 31" of the board, or pixels from the
//                             lower left, "384,600"
//   drag cell 31 cell 32
//   down cell 31              a finger comes down and stays,
//   move cell 32              moves,
//   up                        and goes
//   type Good morning         into the field that was pressed last
//   hand 3                    three strokes, drags or taps of what a hand game wants
//   chapters 4                the settled player gets the chapters, with so many of their nodes behind them
//   repairs 12                so many points of the village are built, and the game starts again
//   put 31 101102             an item on a cell; -1 empties it
//   give Coin 100             a resource, or an item by its id; a count below 0 takes a resource away
//   level 12                  the player's level
//   event COIN_COLLECT 24 72  a live event that began 24 hours ago and has 72 left; both may be left out
//   debug                     brings the debug panel, up to the next start
//   debug Inspector           and presses one of its widgets
//   option 1_界面 coin 500    a row of the debug panel by category and name; a value takes a text
//   wait 2.5                  lets seconds pass
//   restart                   closes the game and starts it again
//   launch                    the same, but stops before its first frame
//   kill                      restarts without a chance to save
//   clock 2026-05-04 23:59    sets the calendar
//   screen 1536 2048          another screen
//   notch 110 60              with a notch of so many pixels, and perhaps a strip below
//   language de
//   phone tablet              goes on with another phone of that name; without a name, with the first
//   link quillbarrow://open?route=coupon&couponId=WELCOME    the phone opens the game with this address
//   shot board.png            takes a picture
//   row merge.png 5 0.1       five pictures side by side, 0.1 seconds apart
//   record mix.wav            restarts, and records music and sounds up to the next start
//   print Coin                a resource, or a value of the save by its path
//   window                    the last step: opens a window, in which you play on by hand; nothing of it is kept
// Empty lines and what follows a "#" are skipped.

#include <iosfwd>

// Ends at the first step that fails, which is said with its line. True when all of them worked.
bool RunScript(std::istream& script);
