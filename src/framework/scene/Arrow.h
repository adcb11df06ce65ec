#pragma once
// Arrow stands beside a target, points at it and bobs.

#include "engine/animation/Tween.h"

class Arrow : public Component {
 public:
  enum Direction { LEFT = 1, RIGHT, UP, DOWN };  // that the arrow points to
  void SetTarget(Ref<Node> target, Direction direction, float scale);

 private:
  Ref<Node> arrow_;
  Tween bob_;
};
