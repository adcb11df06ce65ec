#include "ui/guide/TutorialMask.h"

#include "engine/scene/Input.h"
#include "ui/guide/Guide.h"

namespace {

constexpr float kMinRadius = 15, kRoom = 1.2f;  // around the target
constexpr float kCorner = 48;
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

}  // namespace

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

Rect TutorialMask::PlaceOf(const Node* other) const {
  auto seen = [&](Vec2 corner) {
    const auto place = Input::PlaceOn(GetNode(), Input::PositionOf(other, corner));
    return Rect::Between(place, place);
  };
  return Around(seen(other->LocalRect().Min()), seen(other->LocalRect().Max()));
}

void TutorialMask::Follow() {
  if (!target_) return;
  const float factor = config_->Radius > 0 ? config_->Radius : 1;
  const auto place = PlaceOf(target_.get());
  center_ = place.Center();
  radius_ = std::max(std::max(place.width, place.height) / 2, kMinRadius) * kRoom * factor;
  hole_ = Scaled(place, factor * kRoom);
  for (auto& goal : moveTo_)
    if (goal) hole_ = Around(hole_, Scaled(PlaceOf(goal.get()), factor * kRoom));
}

void TutorialMask::LateUpdate() {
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
  const auto hole = Scaled(hole_, shown_).Intersection(screen);
  const auto low = hole.Min(), high = hole.Max();
  dark(screen.Min(), {screen.Max().x, low.y});
  dark({screen.x, high.y}, screen.Max());
  dark({screen.x, low.y}, {low.x, high.y});
  dark({high.x, low.y}, {screen.Max().x, high.y});
  // The hole's own dark corners round it off.
  if (!corners_) corners_ = LoadAsset<Sprite>("UI/TutorialHole");
  if (!corners_) return;
  const auto picture = PlaceOnTexture(*corners_);
  const auto quarter = picture.Size() / 2;
  const float side = std::min({hole.width / 2, hole.height / 2, kCorner});
  for (auto corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
    const auto from = low + (hole.Size() - Vec2{side, side}) * corner;
    const auto uv = picture.Min() + quarter * Vec2{corner.x, 1 - corner.y};
    painter.Quad(corners_->texture, Rect::Between(uv, uv + quarter), world, {from.x, from.y, side, side}, color);
  }
}
