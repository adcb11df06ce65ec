#pragma once
// Small windows around a mini game, which tell on the EventBus what the player did. The shipped chapters open none.

#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

// Plays an introduction, and offers its help button at the first mark of that clip, or else at its end.
class UIMiniGameStory : public UIWindow {
 public:
  static UIMiniGameStory* Open(int chapterId);
  void SetEndTime(double seconds);  // from now; without it the window waits for EventMiniGameStoryFinished

 private:
  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  Task<> ShowButtonAtTheSignal();
  Task<> EndAfter(double seconds);
  void OnBtnHelpClicked();
  void OnEventMiniGameStoryFinished();

  Part<Animator> director{this, ""};
  Part<Button> help{this, "Root/ButtonHelp"};
  int chapterId_ = 0;
  TaskHandle ending_;
};

namespace UIMiniGameWin {
// Reports a won level and shows its reward, which the caller has paid.
void Open(int chapterId, int levelId, const ResData& reward);
}  // namespace UIMiniGameWin

class UIMiniGameFail : public UIWindow {
 public:
  static void Open();

 private:
  void PrivateAwake() override;
  void ClickUIMask() override {}

  Part<Button> retry{this, "Root/ButtonRetry"};
};

class UIMiniGameUnlockTip : public UIWindow {
 public:
  static void Open();

 private:
  void PrivateAwake() override;

  Part<Button> go{this, "Root/BottomGroup/ButtonGo"}, close{this, "Root/CloseButton"};
};

// Lists rewards. Whoever hears EventASMRLevelFinished closes it.
class UIGameSuccess : public UIWindow {
 public:
  static void Open(const std::vector<ResData>& rewardData);

 private:
  void PrivateAwake() override;
  void ClickUIMask() override { OnClickOk(); }
  void OnClickOk();
  Task<> FlyCallback();

  Part<Button> proceed{this, "Root/BtContinue"}, close{this, "Root/CloseButton"};
  Cells<CommonRewardItem> rewards{this, "Root/Rewards/Item"};
};

void RegisterResultWindows();
