#pragma once
// LoginFlow is the way from the loading screen into the game. The login goes by itself, and whatever comes of it the
// game is entered, if need be with the save of this device. Only one that is cancelled or takes too long shows the
// login window.

#include "framework/Singleton.h"

class LoginFlow : public Manager<LoginFlow> {
 public:
  void Begin();
  void ShowWindow();
  void Login(Callback<void()> gaveUp = {});  // behind the spinner
  void OnLoginResult(bool success);          // of a login or a binding; later in the game it leads nowhere

  static void RunOnce();  // a new player's first resources, once in an installation

 private:
  Task<> EnterGame();

  TaskHandle entering_;
};
