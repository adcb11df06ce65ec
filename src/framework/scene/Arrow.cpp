/*
 * Loads the arrow's look on first use, then places it beside the target, turns it and lets it bob
 * without end.
 */
#include "framework/scene/Arrow.h"

#include "engine/io/Assets.h"

void Arrow::SetTarget(Ref<Node> target, Direction direction, float scale) {
  if (!arrow_) {
    auto look = LoadAsset<NodeTemplate>("Home/Arrow");
    if (!look) return;
    arrow_ = look->Create(GetNode());
  }
  struct {
    Vec2 away;  // from the target
    float degrees;
  } const places[] = {{{0, 0}, 0}, {{1, 0}, -90}, {{-1, 0}, 90}, {{0, -1}, 180}, {{0, 1}, 0}};
  const auto [away, degrees] = places[direction >= LEFT && direction <= DOWN ? direction : 0];

  // The old bob would go on moving the arrow towards its former place.
  bob_.Kill();
  arrow_->SetLocalScale(arrow_->LocalScale() * scale);
  arrow_->SetLocalRotation(Quat::FromAxis({0, 0, 1}, degrees));
  // LEFT at scale 1 with the target at x 5 starts at 7 and bobs to 7.5.
  const Vec3 start = target->Position() + Vec3(away * (2 * scale));
  arrow_->SetPosition(start);
  if (away == Vec2()) return;
  bob_ = MoveToWorld(arrow_.get(), start + Vec3(away * 0.5f), 0.5).SetEase(Ease::OutQuad).SetLoops(-1, Tween::Yoyo);
}
