/*
 * Settles at each press whether a mirrored finger joins, and keeps that choice for moves and
 * release.
 */
#include "engine/scene/Mouse.h"

#include "engine/draw/Screen.h"

namespace engine {

void Mouse::Feed(Touch::Phase phase, Vec2 position) {
  if (phase == Touch::Began) mirrored_ = twoFingers_ && !Input::IsOverUI(position);
  Input::Feed(0, phase, position);
  if (mirrored_) Input::Feed(kMirroredFinger, phase, Screen::Size() - position);
}

}  // namespace engine
