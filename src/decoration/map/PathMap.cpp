/*
 * Computes places along path segments and lets a wanderer stroll over a network of them. CornersOf
 * turns a segment into two to four corners, from which both the length and the curve are derived.
 * PathWanderer keeps the current segment, its direction and the fraction walked: Walk advances
 * until HasArrived, then MoveNext picks the following segment.
 */
#include "decoration/map/PathMap.h"

#include "engine/core/Random.h"

namespace {

struct Corners {
  std::array<Vec2, 4> points;
  std::size_t count = 0;
};

// Gives no corners if an end is missing. Absent control points are skipped, so 2 corners make a
// straight line, 3 a quadratic and 4 a cubic curve.
Corners CornersOf(const PathSegment& segment) {
  Corners corners;
  if (!segment.p1 || !segment.p2) return corners;
  for (auto* node : {segment.p1->GetNode(), segment.cp1.get(), segment.cp2.get(), segment.p2->GetNode()})
    if (node) corners.points[corners.count++] = node->Position();
  return corners;
}

}  // namespace

// Measures the line through the control points, which is never shorter than the curve: corners
// (0,0), (0,3), (4,3) give 7.
float PathSegment::Distance() const {
  const auto [points, count] = CornersOf(*this);
  float length = 0;
  for (std::size_t i = 1; i < count; ++i) length += (points[i] - points[i - 1]).Length();
  return length;
}

Vec2 PathMap::GetBezierPoint(const PathSegment& segment, float percent, bool reverse) {
  auto [points, count] = CornersOf(segment);
  if (count == 2) percent = std::clamp(percent, 0.0f, 1.0f);
  // Each round blends neighbouring corners in place until one is left: x values 0, 10, 0 at 0.5
  // become 5, 5 and then 5. Without corners nothing runs and the first entry is returned as it was
  // initialised.
  for (; count > 1; --count)
    for (std::size_t i = 0; i + 1 < count; ++i)
      points[i] = Lerp(points[i], points[i + 1], reverse ? 1 - percent : percent);
  return points[0];
}

Vec2 PathMap::GetBezierPointWithDistance(const PathSegment& segment, Vec2 current, float& percent, float distance,
                                         bool reverse) {
  if (!segment.p1 || !segment.p2) return {};
  const float length = segment.Distance();
  // A length of 4 gives steps of 0.0025. The lower bound limits a whole segment to about 2000
  // steps; a length of zero finishes in one.
  const float step = length > 0 ? std::clamp(0.01f / length, 0.0005f, 1.0f) : 1;
  // Moves at least one step, and may overshoot the distance by part of a step.
  do {
    percent += step;
    const auto next = GetBezierPoint(segment, percent, reverse);
    distance -= (next - std::exchange(current, next)).Length();
  } while (distance > 0 && percent < 1);
  return current;
}

// An empty list throws from `at`. `segments_` is declared before `position_`, so it is already
// filled when the start is computed.
PathWanderer::PathWanderer(std::vector<PathSegment> segments, float moveSpeed)
    : segments_(std::move(segments)),
      moveSpeed_(moveSpeed),
      position_(PathMap::GetBezierPoint(segments_.at(0), 0, false)) {}

Vec2 PathWanderer::Walk(float seconds) {
  constexpr float kPace = 0.25;  // units a second at speed 1
  auto& segment = segments_[current_];
  if (!segment.p1 || !segment.p2 || HasArrived()) return {};
  const auto before = position_;
  position_ = PathMap::GetBezierPointWithDistance(segment, position_, journey_, seconds * kPace * moveSpeed_, reverse_);
  return position_ - before;
}

// Expects HasArrived, which it does not check. With ways A-B and B-C, someone coming from A finds
// C in `onward` and A in `back`. Closed points are in neither list, and a failed choice changes
// nothing.
bool PathWanderer::MoveNext(bool neverBack) {
  const auto *here = segments_[current_].GetEnd(reverse_).get(), *from = segments_[current_].GetBegin(reverse_).get();
  std::vector<std::pair<std::size_t, bool>> onward, back;  // a segment, and whether it is walked in reverse
  for (std::size_t i = 0; here && i < segments_.size(); ++i)
    for (const bool reverse : {false, true})
      if (const auto end = segments_[i].GetEnd(reverse);
          segments_[i].GetBegin(reverse).get() == here && end && !end->_closeForWander)
        (end.get() == from ? back : onward).emplace_back(i, reverse);
  auto& choices = onward.empty() && !neverBack ? back : onward;
  if (choices.empty()) return false;
  std::tie(current_, reverse_) = Random::Pick(choices);
  journey_ = 0;
  return true;
}
