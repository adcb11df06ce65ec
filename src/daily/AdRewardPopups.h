#pragma once
// Two popups that offer the bonus of a placement for a video. The rules of the ads pay it; the popups only show it.
// No screen of the game opens them at present.

#include "framework/ResData.h"
#include "ui/UIWindow.h"

// Once a day, for a video or, where the tables say so, for nothing. Who declines is asked once more.
class UIPopupDailyController : public UIWindowController {
 public:
  static bool CanShowUI();
  static void ShowUI();
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/WindowsGroup/ButtonClose"};
  Part<Button> watch{this, "Root/WindowsGroup/ButtonsGroup/ReplayButton"};
  Part<Button> takeFree{this, "Root/WindowsGroup/ButtonsGroup/FreeButton"};
  Part<Text> diamonds{this, "Root/WindowsGroup/MiddleGroup/Diamond/Text"};
  Part<Text> energy{this, "Root/WindowsGroup/MiddleGroup/Energy/Text"};
  Part<Node> firstPerson{this, "Root/WindowsGroup/MiddleGroup/Person1"};
  Part<Node> secondPerson{this, "Root/WindowsGroup/MiddleGroup/Person2"};

  void PrivateAwake() override;
  void Watch();
  void TakeFree();

  std::optional<ResData> reward_;
};

class UIPopupDiamondRewardController : public UIWindowController {
 public:
  static void ShowUI();

 private:
  Part<Button> close{this, "Root/CloseButton"}, watch{this, "Root/PlayButton"};
  Part<Image> icon{this, "Root/MidGroup/RewardGroup/Icon"};
  Part<Text> count{this, "Root/MidGroup/RewardGroup/Text"};

  void PrivateAwake() override;
};
