#pragma once
// The ways across the map: points, joined by straight or curved segments that can be walked in both directions.
//   place = PathMap::GetBezierPointWithDistance(segment, place, journey, speed * Clock::Delta(), false);

#include "engine/scene/Component.h"

class PathPoint : public Component {
 public:
  bool _closeForWander = false;
  FIELDS(PathPoint, _closeForWander)

  Vec2 Position() const { return GetNode()->Position(); }
};

struct PathSegment {
  Ref<PathPoint> p1, p2;
  Ref<Node> cp1, cp2;  // what the way bends towards; either may be missing

  Ref<PathPoint> GetBegin(bool reverse) const { return reverse ? p2 : p1; }
  Ref<PathPoint> GetEnd(bool reverse) const { return reverse ? p1 : p2; }
  bool ConnectFlow(const PathSegment& other) const { return p1 && other.p2.get() == p1.get(); }  // it leads into this
  float Distance() const;  // from point to point by way of the control points
};

namespace PathMap {

// The origin when an end is missing. A straight way stops at its ends, a curve goes on.
Vec2 GetBezierPoint(const PathSegment& segment, float percent, bool reverse);
// Goes on from `percent`, which it moves too, by about that distance or to the end.
Vec2 GetBezierPointWithDistance(const PathSegment& segment, Vec2 current, float& percent, float distance, bool reverse);

}  // namespace PathMap

// PathWanderer strolls over some segments, and at each point takes any that goes on.
class PathWanderer {
 public:
  // Begins at the first point of the first segment.
  PathWanderer(std::vector<PathSegment> segments, float moveSpeed);

  Vec2 Position() const { return position_; }
  bool HasArrived() const { return journey_ >= 1; }
  Vec2 Walk(float seconds);  // gives the step that it has made
  // Turns back only in a dead end; with `neverBack` it stays there, and the answer is false.
  bool MoveNext(bool neverBack);

 private:
  std::vector<PathSegment> segments_;
  float moveSpeed_;
  std::size_t current_ = 0;
  bool reverse_ = false;
  float journey_ = 0;
  Vec2 position_;
};
