/*
 * Matches the known fingers with this frame's touches, then adds the new ones that began off the
 * UI.
 */
#include "minigame/handgames/Fingers.h"

#include "engine/draw/Screen.h"

void Fingers::Update() {
  auto& now = Input::Touches();
  std::vector<Touch> next;
  for (auto& known : touches_) {
    const auto same = std::ranges::find(now, known.finger, &Touch::finger);
    // A known finger that begins anew is another touch, so it is dropped here and judged afresh
    // below.
    if (same != now.end() && same->phase != Touch::Began) next.push_back(*same);
  }
  for (auto& touch : now)
    if (touch.phase == Touch::Began && !Input::IsOverUI(touch.position)) next.push_back(touch);
  touches_ = std::move(next);
}

float Fingers::ReachableWidth() {
  constexpr float kWidestShape = 3.0f / 4;
  // A screen of 1920 by 1080 gives 810, one of 1080 by 2400 its full 1080.
  return std::min(Screen::Size().x, Screen::Size().y * kWidestShape);
}
