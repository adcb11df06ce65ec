#pragma once
// Components that fit their node to the screen's shape.

#include "engine/scene/Component.h"

// Another scale on tablets.
class iPadAdapter : public Component {
 public:
  float scale = 1;
  FIELDS(iPadAdapter, scale)

 protected:
  void Awake() override;
};

// From `min` on a screen of 9:16 to `max` on a long one, and whole when that is nearly reached.
class UITransformScaleAdapter : public Component {
 public:
  float min = 1, max = 1;
  FIELDS(UITransformScaleAdapter, min, max)

 protected:
  void OnEnable() override;
};
