#pragma once
// Mouse feeds Input with the left button, as finger 0. Where the game wants two fingers it is both: from a press beside
// the interface until its release, a second finger is mirrored about the middle of the screen.

#include "engine/scene/Input.h"

namespace engine {

class Mouse {
 public:
  static constexpr int kMirroredFinger = -1;  // is a raw touch alone, and presses nothing

  static void Feed(Touch::Phase phase, Vec2 position);
  static void SetTwoFingers(bool on) { twoFingers_ = on; }  // from the next press on

 private:
  inline static bool twoFingers_ = false, mirrored_ = false;
};

}  // namespace engine
