#pragma once
// The welcome for a player who arrives with a save that was begun anew, and has paid in the earlier one: diamonds for
// what they spent, once, and then the opening story.

#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

class UIPopupWelcomeBackController : public UIWindowController {
 public:
  // Opens the window when the gift is due, and ends after the story. False, at once, when it isn't.
  static Task<bool> Welcome();
  static int ExtraDiamonds();

 private:
  Part<Button> confirm{this, "Root/PlayButton"};
  Cells<CommonRewardItem> cards{this, "Root/ContentGroup/RewardGroup/Item1"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override { landed_ = args.Get<Signal>(0); }
  void OnConfirm();

  Signal landed_;
};
