#include "library/scene/GameObjectWrapper.h"

#include "library/scene/TransformUtil.h"

namespace {

bool IsPositive(const Vec3& scale) { return scale.x > 0 && scale.y > 0 && scale.z > 0; }

Vec3 WorldScale(const Node* node) {
  Vec3 scale{1, 1, 1};
  for (; node; node = node->Parent().get()) {
    const auto& own = node->LocalScale();
    scale = {scale.x * own.x, scale.y * own.y, scale.z * own.z};
  }
  return scale;
}

void SetWorldRotation(Node& node, const Quat& rotation) {
  node.SetLocalRotation(node.Parent() ? node.Parent()->WorldRotation().Inverse() * rotation : rotation);
}

}  // namespace

void GameObjectWrapper::SetScale(const Vec3& scale, Space relativeTo) const {
  if (!node_ || !IsPositive(scale)) return;
  const auto around = WorldScale(relativeTo == World ? node_->Parent().get() : nullptr);
  if (IsPositive(around)) node_->SetLocalScale({scale.x / around.x, scale.y / around.y, scale.z / around.z});
}

void GameObjectWrapper::SetRotationH(const Vec3& direction) const {
  if (const auto rotation = TransformUtil::ToRotationH(direction); node_ && rotation)
    SetWorldRotation(*node_, *rotation);
}

void GameObjectWrapper::SetAngleH(float degrees) const {
  if (node_) SetWorldRotation(*node_, Quat::FromAxis({0, 1, 0}, degrees));
}
