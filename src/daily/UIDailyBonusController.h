#pragma once
// The window of the daily bonus: the seven days of the week, and the chests on the bar of all days. Whoever closes it
// claims today's reward on the way.

#include "daily/DailyBonusModel.h"
#include "engine/animation/Skeleton.h"
#include "ui/Cells.h"
#include "ui/UIWindow.h"

// A day of the week.
class DailyBonusItem : public View {
 public:
  void Show(int day, DailyBonusModel::BonusState state);
  Task<> FlyOff();

 private:
  Part<Button> current{this, "Current"};
  Part<Node> finish{this, "Finish"}, today{this, "Current/Today"}, dayWord{this, "Current/DayText"};
  Part<Text> dayNumber{this, "Current/Text"}, count{this, "Reward/Icon/NumNormal"};
  Part<Image> icon{this, "Reward/Icon"};
  Part<Skeleton> pigeon{this, "Current/Pigeon"};

  void PrivateAwake() override;
  void ShowClaimed(bool isClaimed);

  bool isLastDay_ = false;
};

// A chest, and the bubble that tells what is in it.
class DailyBonusBoxItem : public View {
 public:
  void Show(const DailyBonusModel::Chest& chest, bool isOpen);
  Task<> ShowBubble();

 private:
  Part<Animator> closed{this, "Close"};
  Part<Node> opened{this, "Open"}, bubble{this, "BubbleGroup"};
  Part<Text> day{this, "Text"};
  Cells<Node> rewards{this, "BubbleGroup/Icon1"};

  void KeepBubbleOnTheSheet();
};

class UIDailyBonusController : public UIWindowController {
 public:
  static bool CanShowUI();  // with something to give

 private:
  Part<Button> close{this, "Root/ButtonClose"}, claim{this, "Root/Button"};
  Part<Slider> bar{this, "Root/Slider"};
  Part<Text> total{this, "Root/Slider/DayText"};
  Part<Node> week{this, "Root/Content"}, chestRow{this, "Root/RewardGroup"};

  void PrivateAwake() override;
  void RefreshUI();
  void OnBtnClose();
  void OnGetReward();
  Task<> Claim(int day);

  std::vector<Ref<DailyBonusItem>> days_;
  std::vector<Ref<DailyBonusBoxItem>> chests_;
  int claimableDay_ = 0;  // 0: none
  bool isClaiming_ = false;
  TaskHandle bubble_;
};
