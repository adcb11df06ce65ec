/*
 * Keeps a dark cover with one hole over a tutorial step's target, and decides which touches it
 * catches. SetConfig takes the step and its registered nodes, then LateUpdate measures them again
 * each frame, so hole and circle follow a moving target. Takes reads the circle and Draw the
 * rectangle; the two differ in size, and only the rectangle shrinks into place.
 */
#include "ui/guide/TutorialMask.h"

#include "engine/scene/Input.h"
#include "ui/guide/Guide.h"

namespace {

constexpr float kMinRadius = 15, kRoom = 1.2f;  // around the target
constexpr float kMargin = 12;                   // by which the hole is wider than its target, on each side
constexpr float kCorner = 48, kSoftEdge = 16;   // as the sprite has them
constexpr float kFirstSize = 1.3f, kSettleSeconds = 0.3f;
const Color kDark{0.11f, 0.07f, 0.05f, 0.62f};

Rect Around(const Rect& a, const Rect& b) {
  return Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)},
                       {std::max(a.Max().x, b.Max().x), std::max(a.Max().y, b.Max().y)});
}

Rect Scaled(const Rect& rect, float factor) {
  const auto half = rect.Size() * (factor / 2);
  return Rect::Between(rect.Center() - half, rect.Center() + half);
}

Rect Grown(const Rect& rect, float margin) {
  return Rect::Between(rect.Min() - Vec2(margin, margin), rect.Max() + Vec2(margin, margin));
}

}  // namespace

// With a null config the mask catches every touch, as Takes then sees no step. Without a target
// the radius stays 0, which also catches everything.
void TutorialMask::SetConfig(const Global::Guide* config, const std::string& targetParam) {
  config_ = config;
  target_ = nullptr;
  radius_ = 0;
  hole_ = {};
  if (!config) return Log::Error("tutorial Mask setConfig config is null");
  const auto type = GuideSubSystem::TargetOf(*config);
  target_ = Tutorial().GetTarget(type, targetParam);
  moveTo_ = Tutorial().GetMoveTarget(type);
  // Nothing of the world can stand above a window.
  const auto layer = target_ ? Canvas::LayerOf(target_.get()) : nullptr;
  isLifted_ = layer && !layer->InWorld() && !Tutorial().GetTopLayers(type, targetParam).empty();
  shown_ = kFirstSize;
  touchable = config->RayCast;
  color = config->ClearMask ? Color{0, 0, 0, 0} : kDark;
  Follow();
}

// Two opposite corners are carried over and put in order by Around, so an axis that flips on the
// way does no harm.
Rect TutorialMask::PlaceOf(const Node* other) const {
  auto seen = [&](Vec2 corner) {
    const auto place = Input::PlaceOn(GetNode(), Input::PositionOf(other, corner));
    return Rect::Between(place, place);
  };
  return Around(seen(other->LocalRect().Min()), seen(other->LocalRect().Max()));
}

// A target of 100 by 60 with factor 1 gets radius 50 * 1.2 = 60 and a hole of 124 by 84. The goals
// of the hand widen the hole but not the circle. Once the target is gone, the last values stay.
void TutorialMask::Follow() {
  if (!target_) return;
  const float factor = config_->Radius > 0 ? config_->Radius : 1;
  const auto place = PlaceOf(target_.get());
  center_ = place.Center();
  radius_ = std::max(std::max(place.width, place.height) / 2, kMinRadius) * kRoom * factor;
  hole_ = Scaled(place, factor);
  for (auto& goal : moveTo_)
    if (goal) hole_ = Around(hole_, Scaled(PlaceOf(goal.get()), factor));
  hole_ = Grown(hole_, kMargin);
}

void TutorialMask::LateUpdate() {
  // The excess shrinks by a factor that depends on elapsed time, not on the frame count: from 1.3
  // it is near 1.04 after 0.3 seconds.
  shown_ = 1 + (shown_ - 1) * std::exp(-2 * Clock::Delta() / kSettleSeconds);
  Follow();
}

bool TutorialMask::Takes(Vec2 local) const {
  return !config_ || config_->BlockAll || (local - center_).Length() >= radius_;
}

void TutorialMask::Draw(Painter& painter) {
  if (color.a <= 0) return;
  const auto screen = GetNode()->LocalRect();
  auto& world = GetNode()->World();
  auto dark = [&](Vec2 low, Vec2 high) {
    if (high.x > low.x && high.y > low.y) painter.Quad(nullptr, {0, 0, 1, 1}, world, Rect::Between(low, high), color);
  };
  if (!target_ || isLifted_) return dark(screen.Min(), screen.Max());
  // On whole pixels, so that no seam shows between the pieces.
  const auto plane = painter.Place(world);
  // Moves a point by its rounding error, turned back into local units. Only right.x and up.y are
  // used, so the plane must not be rotated.
  const auto onPixel = [&](Vec2 place) {
    const auto pixel = plane.Point(place);
    return place + (Vec2(std::round(pixel.x), std::round(pixel.y)) - pixel) / Vec2(plane.right.x, plane.up.y);
  };
  const auto hole = Grown(Scaled(hole_, shown_), kSoftEdge / 2);
  const auto low = onPixel(hole.Min()), high = onPixel(hole.Max());
  dark(screen.Min(), {screen.Max().x, low.y});
  dark({screen.x, high.y}, screen.Max());
  dark({screen.x, low.y}, {low.x, high.y});
  dark({high.x, low.y}, {screen.Max().x, high.y});
  // The hole's rim is a round, soft sprite whose middle row and column are drawn out.
  if (!rim_) rim_ = LoadAsset<Sprite>("UI/TutorialHole");
  if (!rim_) return;
  const auto picture = PlaceOnTexture(*rim_);
  // Corners shrink with a small hole so that they never overlap: one 60 high gets corners of at
  // most 30.
  const float side = std::min({hole.width / 2, hole.height / 2, kCorner});
  const Vec2 places[] = {low, onPixel(low + Vec2(side, side)), onPixel(high - Vec2(side, side)), high};
  // Both middle cuts are 0.5, so the middle pieces stretch a single line of the picture.
  constexpr float kCuts[] = {0.02f, 0.5f, 0.5f, 0.98f};
  for (int column = 0; column < 3; ++column)
    for (int row = 0; row < 3; ++row) {
      if (column == 1 && row == 1) continue;
      const auto where = Rect::Between({places[column].x, places[row].y}, {places[column + 1].x, places[row + 1].y});
      // The picture's v runs against y, so row 0, the lowest, takes 0.5 to 0.98.
      const auto uv = Rect::Between(picture.Min() + picture.Size() * Vec2(kCuts[column], 1 - kCuts[row + 1]),
                                    picture.Min() + picture.Size() * Vec2(kCuts[column + 1], 1 - kCuts[row]));
      painter.Quad(rim_->texture, uv, world, where, color);
    }
}
