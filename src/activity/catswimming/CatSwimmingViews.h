#pragma once
// The pieces of cat swimming's windows.

#include "activity/kit/Ladder.h"
#include "app/localisation/LocalizeText.h"

// The raft of one level, with its gifts, and beside it the place of the cat.
class CatSwimmingRewardItem : public LadderStep {
 public:
  void Init(const Step& step);
  Vec3 CatPlace() const { return point->Position(); }
  Task<> PerformCollectReward();  // the gifts swell and hop over to the cat

 private:
  Part<Image> lane{this, "Lane"};
  Part<Node> point{this, "Point"}, gifts{this, "Reward"};
};

// All levels in a row, for the poster.
class CatSwimmingLevels : public View {
  Part<Ladder> ladder{this, ""};

  void Start() override;
};

// The way from the main window to the leaderboard, with the player's score and rank. Before the player is on it, a tap
// tells what that takes.
class LeaderBoardEntrance : public View {
 public:
  void CheckGuide();

 private:
  Part<Button> button{this, ""};
  Part<Text> stars{this, "TextGroup/Text"}, rank{this, "RankText"};
  Part<Node> lock{this, "Lock"}, tip{this, "Tip"};
  Part<LocalizeTextMeshProUGUI> tipText{this, "Tip/Text"};

  void PrivateAwake() override;
  void UpdateUI();
  void OnClickRankBtn();
  Task<> ShowTip();

  TaskHandle showingTip_;
};
