#pragma once
// The main window of the coin competition: the Baroness's tower with a floor for each level that is claimed, the row of
// levels, and the bar of the current one. Its button claims, or leads to the board.

#include "activity/coincompetition/CoinCompetitionModel.h"
#include "app/localisation/LocalizeText.h"
#include "engine/animation/Skeleton.h"
#include "engine/ui/Scroll.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

// A level, as a window of the tower that holds its gifts.
class UICoinCompetitionRewardItem : public View {
 public:
  void Show(const CoinCompetition::Reward& level, bool isCurrent, bool isLocked);
  void PlayAppearAnimation() { animator->Play("appear"); }

 private:
  Part<Animator> animator{this, ""};
  Part<Node> normal{this, "Normal"}, current{this, "Current"}, finish{this, "Finish"}, tick{this, "Tick"};
  Part<Node> lock{this, "Lock"}, gifts{this, "Reward"};
  Part<Text> number{this, "Number"}, amount{this, "Count"};
  Cells<CommonRewardItem> icons{this, "Reward/Item"};
};

class UICoinCompetitionMainController : public UIWindowController {
  using Level = CoinCompetition::Reward;

  Part<Button> close{this, "Root/CloseButton"}, button{this, "Root/Button"};
  Part<LocalizeTextMeshProUGUI> description{this, "Root/Text"}, label{this, "Root/Button/Text"};
  Part<Node> panel{this, "Root"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<Skeleton> baroness{this, "Root/BG/Mask/Person"};
  Part<Node> tower{this, "Root/BG/Mask/Tower"}, crown{this, "Root/BG/Mask/Tower/Crown"};
  Cells<Node> floors{this, "Root/BG/Mask/Tower/Floors/Floor"};
  Part<ScrollArea> ladder{this, "Root/RewardGroup"};
  Cells<UICoinCompetitionRewardItem> levels{this, "Root/RewardGroup/Viewport/Content/Level"};
  Part<Slider> bar{this, "Root/Slider"};
  Part<Text> barText{this, "Root/Slider/Text"};
  Cells<CommonRewardItem> barRewards{this, "Root/Slider/RewardGroup/Icon"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void OnCloseWindow(bool) override;
  void OnButton();
  void Arrive();
  Task<> RevealChallenge(std::size_t index);

  void Refresh();
  void ShowTower(std::size_t height);
  void ShowBar(const Level& level);
  void ScrollTo(std::size_t index);

  CoinCompetitionModel& model_ = CoinCompetitionModel::Instance();
  bool isClaiming_ = false;   // the rewards' popup is in front: the window changes when it has gone
  bool isRevealing_ = false;  // the challenge is still shown locked
};
