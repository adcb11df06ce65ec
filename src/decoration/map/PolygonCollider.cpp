#include "decoration/map/PolygonCollider.h"

namespace {

struct Edge {
  Vec2 from, to;
  bool HasOnItsLeft(Vec2 point) const { return Cross(Vec3(to - from), Vec3(point - from)).z > 0; }
  bool Parts(const Edge& other) const { return HasOnItsLeft(other.from) != HasOnItsLeft(other.to); }
};

std::vector<Edge> EdgesInTheWorld(const PolygonCollider& outline) {
  auto& points = outline.points;
  auto corner = [&](std::size_t i) -> Vec2 { return outline.GetNode()->ToWorld(points[i % points.size()]); };
  std::vector<Edge> edges;
  for (std::size_t i = 0; i < points.size(); ++i) edges.push_back({corner(i), corner(i + 1)});
  return edges;
}

}  // namespace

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

// Where no edges cross, one outline lies wholly inside the other or wholly beside it.
bool PolygonCollider::Overlaps(const PolygonCollider& other) const {
  const auto mine = EdgesInTheWorld(*this), others = EdgesInTheWorld(other);
  if (mine.empty() || others.empty()) return false;
  for (auto& a : mine)
    for (auto& b : others)
      if (a.Parts(b) && b.Parts(a)) return true;
  return Contains(others.front().from) || other.Contains(mine.front().from);
}
