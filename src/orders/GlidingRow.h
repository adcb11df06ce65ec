#pragma once
// GlidingRow stands its shown children side by side from the left, and is as wide as they need. When one comes, goes or
// changes its rank, the others glide to their new places.

#include "engine/scene/Component.h"

class GlidingRow : public Component {
 public:
  float left = 0, right = 0, spacing = 0;
  FIELDS(GlidingRow, left, right, spacing)

  void Arrange(float seconds);             // that have passed; happens every frame by itself
  float StartOf(const Node* child) const;  // of the place that it has or is gliding to

 protected:
  void LateUpdate() override;
  void OnDisable() override { placed_.clear(); }

 private:
  std::vector<int> placed_;  // the children that were shown last time: a new one doesn't glide
};
