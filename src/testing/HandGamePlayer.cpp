/*
 * Turns what a hand game wants next into touches. Act asks the running level: an AsmrLevel names
 * its step, which DoStep carries out as a press, drag, swipe or spread, while another level gets a
 * press on its first active target. Each touch goes through Pointer or Input, so the game must be
 * stepped for it to take effect.
 */
#include "testing/HandGamePlayer.h"

#include "engine/draw/Screen.h"
#include "minigame/handgames/ASMRSys.h"
#include "minigame/handgames/steps/AsmrLevel.h"
#include "minigame/handgames/timeline/TapComponents.h"

namespace {

// Where a finger can touch the node; the middle of the screen for what lies beyond its edges.
Vec2 Reach(const Node& node) {
  const Vec2 place = Pointer::Place(&node).position;
  return Rect::Between({}, Screen::Size()).Contains(place) ? place : Screen::Size() / 2;
}

void DoStep(AsmrLevel& level, const AsmrStep& step) {
  const auto target = level.Thing(step.Config.Target);
  const bool isAsked = target && target->Active();
  // The stroke goes a third of the reachable width to either side of the middle, so a single swipe
  // covers two thirds of it.
  const Vec2 middle = Screen::Size() / 2, stroke{Fingers::ReachableWidth() / 3, 0};
  switch (step.Action()) {
    case AsmrActionType::Click:
      if (isAsked) Pointer::Press(Reach(*target));
      return;
    case AsmrActionType::Drag:
      if (isAsked) Pointer::Drag(Reach(level.ToolOf(step)->GetNode()), Reach(*target), 0.5);
      return;
    case AsmrActionType::Swipe_Single: return Pointer::Drag(middle - stroke, middle + stroke, 0.5);
    case AsmrActionType::Swipe_Double: return HandGamePlayer::Spread(middle, stroke.x, 0.5);
    case AsmrActionType::LongPress_Double: return HandGamePlayer::Spread(middle, 0, 0.5);
  }
}

}  // namespace

void HandGamePlayer::Act() {
  const auto level = ASMRSys::Instance().Level();
  if (auto* steps = dynamic_cast<AsmrLevel*>(level.get())) {
    if (steps->RunningStep()) DoStep(*steps, *steps->RunningStep());
  } else if (level) {
    const auto targets = level->GetNode()->AllBelow<OperateTarget>(false);
    if (!targets.empty()) Pointer::Press(Reach(*targets.front()->GetNode()));
  }
  for (int frame = 0; frame < 6; ++frame) Engine::Step(Pointer::kFrame);
}

// The gap grows evenly from 80 pixels: with 120 more it ends at 200, each finger having moved 60.
// Both touches are fed before the step, so that the game sees them in the same frame.
void HandGamePlayer::Spread(Pointer::Place middle, float pixels, double seconds) {
  constexpr float kFirstGap = 80;  // pixels
  auto stepBoth = [&](Touch::Phase phase, float part) {
    const Vec2 half{(kFirstGap + pixels * part) / 2, 0};
    Input::Feed(0, phase, middle.position - half);
    Input::Feed(1, phase, middle.position + half);
    Engine::Step(Pointer::kFrame);
  };
  stepBoth(Touch::Began, 0);
  const auto frames = std::lround(seconds / Pointer::kFrame);
  // Counting from 1 to frames makes the last move reach the full gap, where the fingers then lift.
  for (int i = 1; i <= frames; ++i) stepBoth(Touch::Moved, static_cast<float>(i) / static_cast<float>(frames));
  stepBoth(Touch::Ended, 1);
}
