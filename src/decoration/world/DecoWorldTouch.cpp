/*
 * Follows one finger through the states None, Begin, ArrowTip and LongPress, one step at most per
 * update. Press notes where and when it came down and stores the owned building under it in the
 * world's SelectedNode; a release then taps that building, while holding on selects it for a
 * change. Anything that breaks the gesture goes through End, back to None.
 */
#include "decoration/world/DecoWorldTouch.h"

#include "decoration/DecoManager.h"
#include "engine/scene/Input.h"
#include "framework/events/EventDispatcher.h"

namespace {

// Both count from the press: the arrow shows from 0.3 seconds, the long press from 0.5.
constexpr double kArrowSeconds = 0.3, kLongPressSeconds = 0.5;
constexpr float kTremblePixels = 20;

}  // namespace

void DecoWorldTouch::Update() {
  if (!DecoManager::Instance().TakesTouches() || DecoManager::Instance().IsPauseMove()) return End();
  // The state set in the last update is acted on here, before the touches are read, so lifting the
  // finger in between doesn't undo it.
  if (status_ == LongPress) {
    End();
    return world_.Select(world_.SelectedNode, 0, false);
  }
  if (Input::Touches().size() != 1) return End();  // two fingers zoom
  auto& touch = Input::Touches().front();
  if (touch.phase == Touch::Began && !Input::IsOverUI(touch.position)) return Press(touch.position);
  if (status_ == None) return;
  if (touch.phase == Touch::Canceled || (touch.position - startPosition_).Length() >= kTremblePixels) return End();

  const double held = Clock::Time() - startTime_;
  // Asked before the release, so a finger lifted in the very update that reaches 0.5 seconds still
  // makes a long press. One lifted at 0.4 makes a tap, arrow or not. After a slow frame Begin
  // still passes through ArrowTip first.
  if (status_ == ArrowTip && held >= kLongPressSeconds) {
    status_ = LongPress;
  } else if (touch.phase == Touch::Ended) {
    End();
    if (world_.SelectedNode) world_.SelectedNode->GetGraphic().OnTap();
  } else if (status_ == Begin && held >= kArrowSeconds) {
    status_ = ArrowTip;
    if (world_.SelectedNode)
      EventDispatcher::Instance().DispatchEvent(EventEnum::SHOW_OR_HIDE_LONG_PRESS_ARROW, {true, startPosition_});
  }
}

void DecoWorldTouch::Press(Vec2 position) {
  status_ = Begin;
  startPosition_ = position;
  startTime_ = Clock::Time();
  world_.SelectedArea = nullptr;
  DecoNode* touched = nullptr;
  // Goes on past an area that is hit but has no building at that spot, since areas may overlap. If
  // no building is found, the last area hit stays selected.
  for (auto& area : world_.AreaList()) {
    if (!area->GetGraphic().TouchTest(position)) continue;
    world_.SelectedArea = area.get();
    touched = area->GetGraphic().NodeTouchTest(position);
    if (touched) break;
  }
  // A building that isn't owned clears the selection, so a release then does nothing.
  world_.SelectedNode = touched && touched->IsOwned() ? touched : nullptr;
  if (world_.SelectedNode) EventDispatcher::Instance().DispatchEvent(EventEnum::HIDE_NODE_BUY);
}

void DecoWorldTouch::End() {
  if (status_ == ArrowTip)
    EventDispatcher::Instance().DispatchEvent(EventEnum::SHOW_OR_HIDE_LONG_PRESS_ARROW, {false, startPosition_});
  status_ = None;
}
