#pragma once
// DecoWorldTouch turns a finger that stays in its place into a tap on a building, or, held, into the wish to change it.

#include "engine/core/Math.h"

class DecoWorld;

class DecoWorldTouch {
 public:
  explicit DecoWorldTouch(DecoWorld& world) : world_(world) {}
  void Update();

 private:
  enum TouchStatus { None, Begin, ArrowTip, LongPress };
  void Press(Vec2 position);
  void End();

  DecoWorld& world_;
  TouchStatus status_ = None;
  Vec2 startPosition_;
  double startTime_ = 0;
};
