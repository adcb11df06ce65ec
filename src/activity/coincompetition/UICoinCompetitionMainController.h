#pragma once
// The main window of the coin competition: the Baroness's tower with a floor for each level that is claimed, the row of
// levels, and the bar of the current one. Its button claims, or leads to the board.

#include "activity/coincompetition/CoinCompetitionModel.h"
#include "activity/kit/Ladder.h"
#include "app/localisation/LocalizeText.h"
#include "engine/animation/Skeleton.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

class UICoinCompetitionMainController : public UIWindowController {
  using Level = CoinCompetition::Reward;

  Part<Button> close{this, "Root/CloseButton"}, button{this, "Root/Button"};
  Part<LocalizeTextMeshProUGUI> description{this, "Root/Text"}, label{this, "Root/Button/Text"};
  Part<Node> panel{this, "Root"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<Skeleton> baroness{this, "Root/BG/Mask/Person"};
  Part<Node> tower{this, "Root/BG/Mask/Tower"}, crown{this, "Root/BG/Mask/Tower/Crown"};
  Cells<Node> floors{this, "Root/BG/Mask/Tower/Floors/Floor"};
  Part<Ladder> ladder{this, "Root/RewardGroup"};
  Part<LevelBar> bar{this, "Root/Slider"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void OnCloseWindow(bool) override;
  void OnButton();
  void Arrive();
  Task<> RevealChallenge(int level);

  void Refresh();
  void ShowTower(std::size_t height);
  void ShowLadder();
  void ShowBar();
  bool IsLocked(const Level& level) const;
  void ScrollToCurrent();

  CoinCompetitionModel& model_ = CoinCompetitionModel::Instance();
  bool isRevealing_ = false;  // the challenge is still shown locked
};
