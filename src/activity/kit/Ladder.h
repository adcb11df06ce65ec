#pragma once
// Ladder shows the levels of an event with their rewards as a row that scrolls: the template "Activity/Ladder". It
// knows no model.
//   Part<Ladder> ladder{this, "Root/RewardGroup"};
//   ladder->Show(Ladder::StepsOf(ScoreLadder(tables.Levels), levelsPaid));
//   ladder->ScrollTo(levelsPaid + 1);
// A window that stands its levels in another way, upwards or along a track, takes Cells<LadderStep> alone.

#include "activity/kit/ScoreLadder.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Scroll.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

// One level: "Activity/LadderStep", or a template with the same parts.
class LadderStep : public View {
 public:
  enum class State {
    Ahead,
    Current,
    Done,
    Locked,  // keeps its rewards secret
    Missed,  // the time has run out before it was reached
  };
  struct Step {
    int level = 0;
    std::vector<ResData> rewards;
    State state = State::Ahead;
  };

  void Show(const Step& step);
  void ShakeOffLock();  // takes half a second; show the step in another state then
  const Cells<CommonRewardItem>& Icons() const { return icons; }

 private:
  Part<Animator> animator{this, "", Optional};
  Part<Node> normal{this, "Normal"}, current{this, "Current"}, finish{this, "Finish"}, tick{this, "Tick"};
  Part<Node> lock{this, "Lock", Optional}, gifts{this, "Reward"};
  Part<Text> number{this, "Number"};
  Cells<CommonRewardItem> icons{this, "Reward/Item"};
};

// The bar of the level at hand, with what that pays: the template "Activity/LevelBar".
class LevelBar : public View {
 public:
  void Show(const Progress& progress, std::vector<ResData> rewards);  // three of them at most

 private:
  Part<Slider> bar{this, ""};
  Part<Text> text{this, "Text"};
  Cells<CommonRewardItem> icons{this, "RewardGroup/Icon"};

  void PrivateAwake() override { size_ = GetNode()->Size(); }

  Vec2 size_;  // of bar and rewards together
};

class Ladder : public View {
 public:
  using Steps = std::vector<LadderStep::Step>;

  // The first levels are done, the one after them is the current one, and the others lie ahead.
  template <class Row> static Steps StepsOf(const ScoreLadder<Row>& ladder, int levelsDone) {
    Steps steps;
    for (int level = 1; level <= ladder.Top(); ++level)
      steps.push_back({.level = level, .rewards = RewardsOf(ladder[level]), .state = StateOf(level, levelsDone)});
    return steps;
  }

  void Show(const Steps& steps);
  void ScrollTo(int level);  // at once; the level before it stays in view
  LadderStep& StepOf(int level) const { return cells[static_cast<std::size_t>(level - 1)]; }

 private:
  Part<ScrollArea> area{this, ""};
  Cells<LadderStep> cells{this, "Viewport/Content/Level"};

  static LadderStep::State StateOf(int level, int levelsDone);
  float StepWidth() const;
};
