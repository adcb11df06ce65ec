/*
 * Turns a finger on the screen into a started time line. MouseDown picks a target under the first
 * finger, and the target hides itself and asks the level above it to play.
 */
#include "minigame/handgames/timeline/TapComponents.h"

#include "decoration/map/PolygonCollider.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "minigame/handgames/HandGames.h"
#include "minigame/handgames/timeline/TimeLineLevel.h"

void OperateTarget::ExecuteTask() {
  if (TimeLineId < 0) return;
  GetNode()->SetActive(false);
  GetNode()->GetInParents<TimeLineLevel>()->ExecuteTimeLine(TimeLineId);
}

void MouseDown::Update() {
  fingers_.Update();
  totalTime_ += Clock::Delta();
  const auto level = GetNode()->GetInParents<TimeLineLevel>();
  if (totalTime_ < interval || level->TaskRuning() || fingers_.TouchEnd()) return;
  totalTime_ = 0;
  const Vec2 place = Camera::Main()->ToWorld(fingers_.First()->position);
  OperateTarget* frontmost = nullptr;
  // A later hit replaces an earlier one, so the last target listed wins where outlines overlap.
  for (auto* target : level->GetNode()->AllBelow<OperateTarget>(false))
    if (const auto outline = target->Get<PolygonCollider>(); outline && outline->Contains(place)) frontmost = target;
  if (frontmost)
    frontmost->ExecuteTask();
  else if (fingers_.First()->phase == Touch::Began)
    HandGames::PlayCommonSound(HandGames::kTapSound);
}

void ASMRCamera::LateUpdate() {
  constexpr float kHalfWidth = 3.645f;
  // A fully reachable screen of 1080 by 1920 gives 3.645 * 1920 / 1080 = 6.48.
  Get<Camera>()->halfHeight = kHalfWidth * Screen::Size().y / Fingers::ReachableWidth();
}
