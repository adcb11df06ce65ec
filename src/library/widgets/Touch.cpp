/*
 * Turns pointer events into a repeating press and a forgiving tap: ButtonLongPress just keeps a
 * flag that Update reads each frame, while CKScrollView judges a tap at Up, by time and distance.
 */
#include "library/widgets/Touch.h"

bool ButtonLongPress::OnPointer(PointerEvent& event) {
  if (event.kind == PointerEvent::Up || event.kind == PointerEvent::Exit) pressing_ = false;
  if (event.kind != PointerEvent::Down) return false;
  return pressing_ = true;
}

void ButtonLongPress::Update() {
  if (pressing_) onPress();
}

bool CKScrollView::OnPointer(PointerEvent& event) {
  // ScrollArea gets the other kinds, such as Exit, but no Down or Up.
  if (event.kind != PointerEvent::Down && event.kind != PointerEvent::Up) return ScrollArea::OnPointer(event);
  IsTouched = event.kind == PointerEvent::Down;
  if (IsTouched) {
    OnTapScreen();
  } else if (Clock::UnscaledTime() - event.pressTime >= MinTapTime && !InputBlock::Any() &&
             (event.position - event.pressPosition).Length() < MaxTapWay) {
    for (auto* node : Input::HitAll(event.position))
      if (auto button = node->Get<CKEmptyButton>()) button->OnClick();
  }
  return true;
}
