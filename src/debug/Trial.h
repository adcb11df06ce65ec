#pragma once
// Trial plays the game without a window, as a person would: it presses, drags, lets time pass, closes the game and
// starts it again, and looks at what the player and the save would show. Tests and scripts share it.
//   Trial trial;
//   trial.Open("Home/UIPopupSet");
//   trial.Press("Root/ButtonClose");
//   trial.Pass(0.8);
//   trial.Screenshot("closed.png");

#include "engine/Args.h"
#include "engine/Json.h"
#include "engine/Pointer.h"

class UIWindow;

class Trial {
 public:
  Trial();  // a new player; nothing is written to disk
  ~Trial();
  Trial(const Trial&) = delete;

  void Pass(double seconds);  // at 60 frames a second
  void Restart();             // closes the game as a player does, and starts it again
  void SetClock(const CalendarTime& local);
  void SetScreen(Vec2 pixels);

  UIWindow* Open(std::string_view window, const Args& args = {});
  // A node by its path in the topmost window that has it, or from the top of the scene. Throws std::runtime_error.
  Node* Find(std::string_view path) const;
  // The middle of such a node, or of "cell 31" of the merge board.
  Pointer::Place At(std::string_view path) const;
  void Press(std::string_view path) { Pointer::Press(At(path)); }
  void Drag(std::string_view from, std::string_view to) { Pointer::Drag(At(from), At(to)); }

  void Screenshot(const std::string& file);
  // A value of the save by its path, such as "StorageHome.level" or "StorageMerge.boards.0.items.31".
  Json Saved(std::string_view path) const;

 private:
  void Begin();
};
