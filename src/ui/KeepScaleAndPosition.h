#pragma once
// A component for marks whose parent is scaled, as the signs of the village are.

#include "engine/scene/Component.h"

namespace ParentScale {
// What undoes the scale of a node's parent; none when that has shrunk to nothing.
std::optional<Vec3> Undoing(const Node& node);
}  // namespace ParentScale

// Keeps the size and the distance from its parent's pivot that it had at first, however the parent is scaled later.
class KeepScaleAndPosition : public Component {
 public:
  void UpdateScale();  // takes the present ones instead

 private:
  void Awake() override { UpdateScale(); }
  void LateUpdate() override;
  std::optional<Vec3> scale_;  // as the parent's parent sees both
  Vec3 position_;
};
