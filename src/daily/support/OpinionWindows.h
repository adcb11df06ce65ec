#pragma once
// The two windows that ask what the player thinks of the game: for a review in the store, and for a like of its page.
// Any answer, the close button too, ends a window for good. Neither asks by itself where there is no store or no page.

#include "protocol/AnalyticsEnums.h"
#include "ui/UIWindow.h"

class UIPopupRateUsController : public UIWindowController {
 public:
  static bool CanShowUI();  // once a day until it is answered

 private:
  Part<Button> stars{this, "Root/FirstButton"}, write{this, "Root/LaterButton"}, close{this, "Root/ButtonClose"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Answer(GameEventType answer);
};

// No screen of the game opens it at present.
class UIPopupLikeUsController : public UIWindowController {
 public:
  static bool CanShowUI();

 private:
  Part<Button> like{this, "Root/FirstButton"}, later{this, "Root/LaterButton"}, close{this, "Root/ButtonClose"};
  Part<Text> rewardCount{this, "Root/MiddleGroup/BubbleGroup/RewardText"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Like();
  void Answer(GameEventType answer, const std::string& how);
};
