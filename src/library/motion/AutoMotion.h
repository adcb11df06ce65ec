#pragma once
// AutoMotion are movements as tasks, to be awaited or started.
//   co_await AutoMotion::MoveTo(lid, {0, 2}, 0.5f, EaseType::BackOut);
// A movement starts from where its node is when the task begins, and ends exactly at its target, one frame after the
// last step of its curve.

#include "engine/core/Math.h"
#include "engine/core/Random.h"
#include "library/motion/Easer.h"

namespace engine {
class Graphic;
class ScrollArea;
}  // namespace engine

namespace AutoMotion {

Task<> MoveTo(Ref<Node> node, Vec3 target, float seconds, Easer ease = {}, bool unscaled = false);
Task<> MoveToTransform(Ref<Node> node, Ref<Node> target, float seconds, Easer ease = {});  // wherever that goes
Task<> MoveToRect(Ref<Node> node, Vec2 anchoredTarget, float seconds, Easer ease = {}, bool unscaled = false);
Task<> MoveTo(Ref<ScrollArea> scroll, float target, bool horizontal, float seconds, Easer ease = {},
              bool unscaled = false);
Task<> ScaleTo(Ref<Node> node, Vec3 target, float seconds, Easer ease = {});
Task<> RotateTo(Ref<Node> node, Quat target, float seconds, Easer ease = {});
Task<> CurveTo(Ref<Node> node, Vec3 control, Vec3 target, float seconds, Easer ease = {});
Task<> ColorTo(Ref<Graphic> graphic, Color target, float seconds, Easer ease = {}, bool unscaled = false);
Task<> ColorFrom(Ref<Graphic> graphic, Color from, float seconds, Easer ease = {}, bool unscaled = false);
Task<> ShiftTo(Callback<void(float)> set, float from, float target, float seconds, Easer ease = {});

// These put the node to another place at once and move it back.
Task<> MoveFrom(Ref<Node> node, Vec3 from, float seconds, Easer ease = {});
Task<> ScaleFrom(Ref<Node> node, Vec3 from, float seconds, Easer ease = {});
Task<> RotateFrom(Ref<Node> node, Quat from, float seconds, Easer ease = {});
Task<> CurveFrom(Ref<Node> node, Vec3 control, Vec3 from, float seconds, Easer ease = {});

Task<> Shake(Ref<Node> node, Vec3 amount, float seconds);
Task<> WaitTimeUntil(Callback<bool()> condition, float seconds);  // whichever comes first

// Values that repeat with game time: Loop rises and jumps back, Wave swings. The offset is a part of the period.
float Loop(float period, float from, float to, float offset = 0);
float Wave(float period, float from, float to, float offset = 0);
inline Vec3 Loop(float period, const Vec3& from, const Vec3& to, float offset = 0) {
  return Lerp(from, to, Loop(period, 0, 1, offset));
}
inline Vec3 Wave(float period, const Vec3& from, const Vec3& to, float offset = 0) {
  return Lerp(from, to, Wave(period, 0, 1, offset));
}
Quat Loop(float period, const Quat& from, const Quat& to, float offset = 0);
Quat Wave(float period, const Quat& from, const Quat& to, float offset = 0);

inline bool Chance(float chance) { return Random::Range(0.f, 1.f) < chance; }

}  // namespace AutoMotion
