#pragma once
// TransformFly sends copies of a small picture, such as coins, along a curve to their target.
//   TransformFly::FlyToTargetTransform(chest->Position(), coinBar, coin, trail, effects, {.objCount = 5}, [](int i) {
//   ... });

#include "engine/core/Math.h"

// FlyUnit is one flight along a curve with one control point. It follows a target that moves, and ends with the flying
// node, without a call when that is destroyed on the way.
struct FlyUnit {
  static void Start(Vec2 source, Ref<Node> target, Vec2 control, Ref<Node> node, float seconds, float delay,
                    Callback<void()> onArrive);
  static void Start(Vec2 source, Vec2 target, Vec2 control, Ref<Node> node, float seconds, float delay,
                    Callback<void()> onArrive);
  static Vec2 bezier(float t, Vec2 a, Vec2 b, Vec2 c);
};

namespace TransformFly {

enum class ControlType { Left, Right, Custom };  // the side of the way that the curve bends to; Custom swings freely
Vec2 getControlType(ControlType type, Vec2 source, Vec2 target);

struct FlyData {
  int objCount = 3;
  float duration = 0.5f;  // seconds of the first copy; each further one takes 0.1 more
  bool scaleAnimate = false;
  float scaleTo = 1;
  ControlType controlType = ControlType::Left;
};

// Copies of a node fly below a parent, each with a copy of the effect if there is one, and are gone when they arrive.
// `onArrive` gets the copy's number after a delay of its own; -1 is at once. Gives the time for all of them.
float FlyToTargetTransform(const Vec3& source, Ref<Node> target, Ref<Node> original, Ref<Node> effect, Ref<Node> parent,
                           const FlyData& data = {}, Callback<void(int)> onArrive = {}, float callbackDelay = -1);
float FlyToTargetPos(const Vec3& source, const Vec3& target, Ref<Node> original, Ref<Node> effect, Ref<Node> parent,
                     const FlyData& data = {}, Callback<void(int)> onArrive = {}, float callbackDelay = -1);
// The node itself flies, and is gone when it arrives.
float FlyToTargetPosByOne(const Vec3& source, const Vec3& target, Ref<Node> node, Ref<Node> effect,
                          const FlyData& data = {}, Callback<void(int)> onArrive = {}, float callbackDelay = -1);

}  // namespace TransformFly
