#include "library/scene/TransformUtil.h"

namespace TransformUtil {

std::optional<Quat> ToRotation(const Vec3& direction, const Vec3& up) {
  if (direction == Vec3() || up == Vec3()) return std::nullopt;
  const auto forward = direction / direction.Length();
  auto right = Cross(up, forward);
  if (right.Length() < 1e-6f) right = Cross(std::abs(forward.x) < 0.5f ? Vec3(1, 0, 0) : Vec3(0, 0, 1), forward);
  right = right / right.Length();
  return Quat::FromAxes({right, Cross(forward, right), forward, {}});
}

std::optional<Quat> ToRotationH(const Vec3& direction) { return ToRotation({direction.x, 0, direction.z}, {0, 1, 0}); }

float GetAngleH(const Quat& q) {
  const float length = Vec3(q.x, q.y, q.z).Length();
  return length == 0 ? 0 : 2 * std::atan2(length, q.w) * 57.29578f * q.y / length;
}

void CopyTransform(Ref<Node> from, Ref<Node> to) {
  if (!from || !to) return;
  to->SetParent(from->Parent().get());
  to->SetLocalPosition(from->LocalPosition());
  to->SetLocalRotation(from->LocalRotation());
  to->SetLocalScale(from->LocalScale());
}

Task<> Easing(Ref<Node> node, Ref<Node> from, Ref<Node> to, float seconds) {
  for (float passed = Clock::Delta(); passed < seconds; passed += Clock::Delta()) {
    node->SetPosition(Lerp(from->Position(), to->Position(), passed / seconds));
    co_await NextFrame();
  }
  node->SetPosition(to->Position());
}

}  // namespace TransformUtil
