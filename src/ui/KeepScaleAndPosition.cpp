/*
 * Stores a node's scale and position multiplied by its parent's scale, then divides both by the
 * parent's current scale in each LateUpdate.
 */
#include "ui/KeepScaleAndPosition.h"

std::optional<Vec3> ParentScale::Undoing(const Node& node) {
  if (!node.Parent()) return {};
  const auto scale = node.Parent()->LocalScale();
  if (scale.x == 0 || scale.y == 0) return {};
  // A z of 0 counts as 1: a parent scale of (2, 4, 0) gives (0.5, 0.25, 1).
  return Vec3(1 / scale.x, 1 / scale.y, scale.z == 0 ? 1 : 1 / scale.z);
}

void KeepScaleAndPosition::UpdateScale() {
  const auto parent = GetNode()->Parent();
  // Without a parent the stored values stay as they were; while scale_ is still empty, LateUpdate
  // changes nothing.
  if (!parent) return;
  scale_ = GetNode()->LocalScale() * parent->LocalScale();
  position_ = GetNode()->LocalPosition() * parent->LocalScale();
}

void KeepScaleAndPosition::LateUpdate() {
  const auto undoing = ParentScale::Undoing(*GetNode());
  if (!scale_ || !undoing) return;
  GetNode()->SetLocalScale(*scale_ * *undoing);
  GetNode()->SetLocalPosition(position_ * *undoing);
}
