/*
 * Resolves a guide's target through the getTarget callback, then keeps two shapes around its
 * centre: a rectangle left bright by Draw and a circle used by Takes. SetConfig resets this state
 * and computes both; Update shrinks the drawn hole and, once a second, moves the centre after the
 * target. When getTopLayers returns something, the whole screen is darkened.
 */
#include "ui/TutorialMask.h"

#include "engine/Input.h"

namespace {
constexpr float kMinRadius = 15, kRoom = 1.2f;  // around the target
constexpr float kFirstSize = 1.3f, kSettleSeconds = 0.3f;
constexpr double kFollowSeconds = 1;  // a target that moves is looked for this often
const Color kDark{0.11f, 0.07f, 0.05f, 0.72f};
}  // namespace

void TutorialMask::SetConfig(const Global::Guide* config, const std::string& targetParam) {
  config_ = config;
  target_ = nullptr;
  hasTopLayers_ = false;
  center_.reset();
  size_ = {};
  radius_ = 0;
  untilFollow_ = kFollowSeconds;
  if (!config) {
    Log::Error("tutorial Mask setConfig config is null");
    return;
  }
  target_ = getTarget(config->TargetType, targetParam);
  hasTopLayers_ = !getTopLayers(config->TargetType, targetParam).empty();
  if (target_) {
    const float factor = config->Radius > 0 ? config->Radius : 1;
    size_ = target_->Size() * factor;
    // A target of 100 by 60 with factor 1 gives 100 / 2 * 1.2 = 60; one of 20 by 20 is raised from
    // 10 to 15 and gives 18.
    radius_ = std::max(std::max(target_->Size().x, target_->Size().y) / 2, kMinRadius) * kRoom * factor;
    shown_ = kFirstSize;
    Follow();
  }
  touchable = config->RayCast;
  color = config->ClearMask ? Color{0, 0, 0, 0} : kDark;
}

void TutorialMask::Follow() {
  if (!target_) return;
  center_ = Input::PlaceOn(GetNode(), Input::PositionOf(target_.get(), target_->LocalRect().Center()));
}

void TutorialMask::Update() {
  if (hasTopLayers_) return;
  // The excess over 1 decays with time, whatever the frame rate: after 0.3 seconds 1.3 has come
  // down to 1 + 0.3 * e^-2, about 1.04.
  shown_ = 1 + (shown_ - 1) * std::exp(-2 * Clock::Delta() / kSettleSeconds);
  untilFollow_ -= Clock::Delta();
  if (untilFollow_ > 0) return;
  untilFollow_ = kFollowSeconds;
  Follow();
}

bool TutorialMask::Takes(Vec2 local) const {
  // Without a centre every touch is caught, so a missing target doesn't open the mask.
  return !config_ || config_->BlockAll || !center_ || (local - *center_).Length() >= radius_;
}

void TutorialMask::Draw(Painter& painter) {
  if (color.a <= 0) return;
  const auto screen = GetNode()->LocalRect();
  auto& world = GetNode()->World();
  auto dark = [&](Vec2 low, Vec2 high) {
    if (high.x > low.x && high.y > low.y) painter.Quad(nullptr, {0, 0, 1, 1}, world, Rect::Between(low, high), color);
  };
  if (!center_ || hasTopLayers_) return dark(screen.Min(), screen.Max());
  const auto half = size_ * (kRoom * shown_ / 2);
  const auto hole = Rect::Between(*center_ - half, *center_ + half).Intersection(screen);
  const auto low = hole.Min(), high = hole.Max();
  // Full-width strips below and above, then the sides at the hole's height only. Overlaps would
  // show darker, as the colour is translucent.
  dark(screen.Min(), {screen.Max().x, low.y});
  dark({screen.x, high.y}, screen.Max());
  dark({screen.x, low.y}, {low.x, high.y});
  dark({high.x, low.y}, {screen.Max().x, high.y});
  // The hole's own dark corners round it off.
  if (!corners_) corners_ = LoadAsset<Sprite>("UI/TutorialHole");
  if (corners_) painter.Quad(corners_->texture, PlaceOnTexture(*corners_), world, hole, color);
}
