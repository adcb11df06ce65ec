#pragma once
// The windows of the energy frenzy: its introduction, its switch, and the tip that tells what the switch has done.

#include "app/localisation/LocalizeText.h"
#include "ui/UIWindow.h"

class UIPopupEnergyTorrentStartController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"};
  Part<Button> ok{this, "Root/ButtonNew"};

  void PrivateAwake() override;
  void ClickUIMask() override;
  void Dismiss();
};

class UIPopupEnergyTorrentMainController : public UIWindowController {
  Part<Animator> animator{this, "Root"};
  Part<Button> close{this, "Root/CloseButton"};
  Part<Button> toggle{this, "Root/Button"};
  Part<Node> offMark{this, "Root/Button/Off"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void OnSwitch();
  void Show(float from);
};

class UIEnergyTorrentTipsController : public UIWindowController {
 public:
  static void Tell();  // how the frenzy stands now, and goes again
  void PlayAnim(std::string content, Callback<void()> endCall = {});

 private:
  Part<LocalizeTextMeshProUGUI> text{this, "Root/Text"};

  void PrivateAwake() override { isPlayDefaultAudio = false; }
  Task<> CloseSoon();
};
