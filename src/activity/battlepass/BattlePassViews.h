#pragma once
// The parts of the season pass's windows that stand for one thing each: a level, a task, and the bar of points.

#include "activity/battlepass/BattlePassModel.h"
#include "app/localisation/LocalizeText.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

std::string BonusText(int percent);  // 50 reads "x1.5"

// The free or the buyers' half of a level. A tap on it tells why there is nothing to claim.
class BattlePassLineView : public View {
 public:
  void Show(BattlePassModel& pass, int index, BattlePassModel::Line line, bool isReached);

 private:
  Cells<CommonRewardItem> rewards{this, "IconGroup/Icon"};
  Part<Button> whole{this, ""}, claim{this, "Button"};
  Part<Node> finish{this, "Finish"}, lock{this, "Lock", Optional};
  Part<Node> notReachedTip{this, "UnlockedTips"}, claimedTip{this, "ReceiveTips"};
  Part<Node> notBoughtTip{this, "NotBuyTips", Optional};

  void PrivateAwake() override;
  void Claim();
  Task<> ShowTip();

  Ref<BattlePassModel> pass_;
  int index_ = 0;
  BattlePassModel::Line line_ = {};
  Ref<Node> tip_;  // that a tap would show
  TaskHandle telling_;
};

// One cell of the list of levels. It shows many levels in its life.
class BattlePassItem : public View {
 public:
  void Show(BattlePassModel& pass, int index, bool isReached);
  void Celebrate();

 private:
  Part<Image> pages{this, ""};
  Part<Node> freeLine{this, "Free"}, buyersLine{this, "Vip"};
  Part<Text> number{this, "LV/Text"}, reachedNumber{this, "LV_Finish/Text"};
  Part<Node> reached{this, "LV_Finish"}, effect{this, "LV_Finish/VFX_hint_1"};

  int index_ = -1;
};

class BattlePassTaskView : public View {
 public:
  enum TaskUIType { Daily, Challenge, Fixed };
  struct Card {
    const BattlePass::BattlePassTask* task = nullptr;
    int count = 0;
    TaskUIType type = Daily;
    bool isLocked = false;
  };

  // The item's picture, or else the task's own: a sprite of the pass's atlas, or one that names another atlas.
  static std::shared_ptr<Sprite> IconOf(const BattlePass::BattlePassTask& task);
  void Show(const Card& card);

 private:
  Part<Node> daily{this, "Daily"}, challenge{this, "Challenge"}, fixed{this, "Fixed"};
  Part<Node> normal{this, "Normal"}, lock{this, "Lock"}, finish{this, "Normal/Finish"};
  Part<Image> icon{this, "Normal/Icon"};
  Part<LocalizeTextMeshProUGUI> label{this, "Normal/Text"};
  Part<Text> points{this, "Normal/Num"}, barText{this, "Normal/Slider/Text"};
  Part<Slider> bar{this, "Normal/Slider"};
};

// The way to the next level, and for a buyer after the last level that to the next box.
class BattlePassBar : public View {
 public:
  void Show(const StorageBattlePass& pass, int score);
  Task<> CountUp(Ref<BattlePassModel> pass, int from, int to);  // fills the old stage, then the new one
  Ref<Node> Emblem() const { return emblem; }

 private:
  Part<Slider> bar{this, ""};
  Part<Text> text{this, "Text"}, level{this, "Level/Text"};
  Part<Node> emblem{this, "Emblem"}, levelMark{this, "Level"}, box{this, "Box"};
  Part<Animator> glow{this, "VFX_Slider"};

  void ShowGoal(const StorageBattlePass& pass, int score);
  void ShowProgress(const Progress& progress);
  Task<> Fill(Progress from, int to);

  Tween filling_;
};
