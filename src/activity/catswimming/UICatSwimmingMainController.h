#pragma once
// The main window of cat swimming: a lane with a raft for each level, and the cat where the player last saw it. From
// there it swims on as the window opens, past the levels that the tile on the board has paid to those that it pays
// here.

#include "activity/catswimming/CatSwimmingModel.h"
#include "activity/catswimming/CatSwimmingViews.h"
#include "engine/animation/Skeleton.h"
#include "ui/UIWindow.h"

class UICatSwimmingMainController : public UIWindowController {
 public:
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/ButtonClose"}, start{this, "Root/Button"};
  Part<LeaderBoardEntrance> leaderboard{this, "Root/RankButton"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<ScrollArea> area{this, "Root/Scroll View"};
  Part<Node> quayPoint{this, "Root/Scroll View/Viewport/Content/Quay/Point"};
  Cells<CatSwimmingRewardItem> rafts{this, "Root/Scroll View/Viewport/Content/RewardGroup/Level"};
  Part<Node> swimmer{this, "Root/Scroll View/Viewport/Content/Swimmer"};
  Part<Skeleton> cat{this, "Root/Scroll View/Viewport/Content/Swimmer/Monkey"};
  Part<Slider> bar{this, "Root/Scroll View/Viewport/Content/Swimmer/SliderNum"};
  Part<Text> barText{this, "Root/Scroll View/Viewport/Content/Swimmer/SliderNum/Text"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void OnCloseWindow(bool) override;
  void OnStartBtn();
  void UpdateTime();

  // --- The lane ---
  void LayLane();
  void ShowRafts(int level);  // with the cat at this one
  void ShowScore(int score);
  Vec3 CatPlace(int level) const;
  Vec2 GetContentPosition(int level) const;

  // --- What plays by itself ---
  Task<> Arrive();
  Task<> CatchUp();
  Task<> SwimOn();
  Task<> PerformGrowProgress(int score);
  Task<> PerformLevelUp(std::vector<ResData> paid);
  Task<> ShowWholeLane();
  void SetPerforming(bool isPerforming);

  CatSwimmingModel& model_ = CatSwimmingModel::Instance();
  bool isFirstOpening_ = false;  // of the week
  bool isPerforming_ = false;
};
