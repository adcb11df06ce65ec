#pragma once
// PolygonCollider is the outline within which an area, a design or a thing of a hand game can be touched.
//   <PolygonCollider name="101" points="0 0, 16 0, 16 -24, 0 -24"/>

#include "engine/scene/Component.h"

class PolygonCollider : public Component {
 public:
  std::vector<Vec2> points;  // on its node's plane
  FIELDS(PolygonCollider, points)

  bool Contains(Vec2 world) const;
  bool Overlaps(const PolygonCollider& other) const;
};
