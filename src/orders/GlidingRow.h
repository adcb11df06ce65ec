#pragma once
// GlidingRow stands its shown children side by side from the left, and is as wide as they need. Low children are tiles:
// two of them in succession share a column, the second above the first. When a child comes, goes or changes its rank,
// the others glide to their new places.

#include "engine/scene/Component.h"

class GlidingRow : public Component {
 public:
  float left = 0, right = 0, spacing = 0;
  float tileHeight = 0;          // a child that is no higher is a tile
  float lowerY = 0, upperY = 0;  // where tiles stand
  FIELDS(GlidingRow, left, right, spacing, tileHeight, lowerY, upperY)

  void Arrange(float seconds);             // that have passed; happens by itself
  float StartOf(const Node* child) const;  // of the place that it has or is gliding to

 protected:
  void LateUpdate() override;
  void OnDisable() override { placed_.clear(); }

 private:
  struct Place {
    Node* child;
    float start, y;
  };
  struct Plan {
    std::vector<Place> places;
    float end = 0;  // of the last column
  };
  Plan MakePlan() const;

  bool isGliding_ = false;
  std::uint64_t version_ = 0;  // of the tree for which the row stands right
  std::vector<int> placed_;    // the children that were shown last time: a new one doesn't glide
};
