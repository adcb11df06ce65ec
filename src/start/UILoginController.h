#pragma once
// The login window, and the popup that binds the save to an account of Facebook or Apple.

#include "ui/UIWindow.h"

class UILoginController : public UIWindowController {
  Part<Button> play{this, "PlayButton"};
  Part<Button> saveProgress{this, "SaveProgressButton"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Play();
};

class UIPopupSaveProgressController : public UIWindowController {
  Part<Button> close{this, "Root/BgPopupBoandBig/ButtonClose"};
  Part<Button> facebook{this, "Root/FBSignButton"};
  Part<Button> apple{this, "Root/AppleSignButton"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
};
