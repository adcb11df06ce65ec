#pragma once
// TransformUtil turns and moves nodes in space.

#include <optional>

#include "engine/core/Math.h"

namespace TransformUtil {

// The turn that looks along a direction; none for a direction of no length. H keeps to the horizontal plane.
std::optional<Quat> ToRotation(const Vec3& direction, const Vec3& up);
std::optional<Quat> ToRotationH(const Vec3& direction);
float GetAngleH(const Quat& rotation);  // degrees about the vertical axis

void CopyTransform(Ref<Node> from, Ref<Node> to);  // the parent too
// Moves evenly from one node to another, wherever they go meanwhile.
Task<> Easing(Ref<Node> node, Ref<Node> from, Ref<Node> to, float seconds);

}  // namespace TransformUtil
