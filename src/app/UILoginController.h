#pragma once
// The way from login into the game.

class UILoginController {
 public:
  static void RunOnce();    // a new player's first resources, once in an installation
  static void EnterGame();  // whatever came of the login: without one the game goes on with the local save
};
