#pragma once
// The decoration's windows that only say one thing.

#include "app/localisation/LocalizeText.h"
#include "ui/UIWindow.h"

// Stands over designs that a live event shows on the map, until the player has seen enough. Opens with what follows.
class UIDecorationPreviewController : public UIWindowController {
  Part<Button> close{this, "Root/ButtonClose"};
  void PrivateAwake() override { BindClose(close); }
  void OnOpenWindow(const Args& args) override;
};

// A way out of a view that fills the screen, with all its sounds.
class CloseRoomViewController : public UIWindowController {
 public:
  Callback<void()> onCloseAction;

 private:
  Part<Button> close{this, "ButtonClose"};
  void PrivateAwake() override;
  void OnButtonCloseClick();
};

// Announces the next day and goes by itself. Opens with what follows.
class UIPopupTaskNewDayController : public UIWindowController {
 public:
  void ClickUIMask() override {}

 private:
  Part<LocalizeTextMeshProUGUI> day{this, "Root/Day"};
  Part<Animator> animator{this, ""};
  void OnOpenWindow(const Args& args) override;
  Task<> CloseWhenRead();
};
