#include "decoration/map/PolygonCollider.h"

// From inside, a line to the right crosses an odd number of edges.
bool PolygonCollider::Contains(Vec2 world) const {
  const Vec2 point = GetNode()->ToLocal({world, GetNode()->Position().z});
  bool inside = false;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const auto a = points[(i + points.size() - 1) % points.size()], b = points[i];
    if ((point.y < a.y) != (point.y < b.y) && point.x < b.x + (point.y - b.y) * (a.x - b.x) / (a.y - b.y))
      inside = !inside;
  }
  return inside;
}
