#pragma once
// What the season pass shows outside its own windows, beside the usual entry at home: its tile in the order strip, a
// cell in the shop, and a panel that other popups may carry.

#include "activity/ActivityEntry.h"
#include "activity/battlepass/BattlePassModel.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Text.h"
#include "ui/popups/UIPopupExtraView.h"

// A task that has just made progress, for a few seconds.
class MergeBattlePassItem : public View {
 public:
  void Show(const BattlePass::BattlePassTask& task, const Progress& progress);

 private:
  Part<Animator> animator{this, ""};
  Part<Image> icon{this, "Icon"};
  Part<Slider> bar{this, "Slider"};
  Part<Text> count{this, "Slider/Text"};
  Part<Node> finish{this, "Finish"};

  Task<> Linger();

  std::optional<int> tiedTo_;  // the unfinished task that it shows; only a finished one takes its place
  TaskHandle lingering_;
};

// The tile, whose picture is covered by such an item. There is one for the daily tasks, which lies uppermost, one for
// the fixed task and one for the challenges.
class Game_BattlePass : public ActivityEntry {
  Part<Node> daily{this, "DailyTask"}, fixed{this, "FixedTask"}, challenge{this, "ChallengeTask"};
  Part<Node> picture{this, "Person"};

  void PrivateAwake() override;
  void OnEnable() override;
  void OnProgress(const BaseEvent& event);
  Ref<Node> ItemFor(int difficulty) const;
};

// It sells nothing itself: its button leads to the tiers.
class UIStoreItemBattlePass : public View {
 public:
  void LeadTo(BattlePassModel& pass);

 private:
  Part<Button> button{this, "Button"};
};

// It stands on the template "Activity/BattlePassOne/ExtraView". No popup carries one at present.
class BattlePassExtraView : public UIPopupExtraView {
 public:
  Ref<BattlePassModel> pass;

  bool CanShow() override { return pass->IsOnSale(); }
  void Init() override;

 private:
  Part<Button> buy{this, "Button"};
  Part<Text> count{this, "ItemGroup/Item1/Text"}, timeLeft{this, "TimeGroup/TimeText"};

  bool isInit_ = false;
};
