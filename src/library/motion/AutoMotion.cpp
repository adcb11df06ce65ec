/*
 * Turns movements into coroutine tasks. A movement notes its start, gives Ramp a function that
 * shows the state at a part of the way, and sets the exact target once Ramp has ended, because
 * some curves don't end at 1. Shake and WaitTimeUntil count their seconds in loops of their own.
 * Loop and Wave keep no state: they work out their value from the game's clock at each call, so
 * whoever wants motion has to ask again each frame.
 */
#include "library/motion/AutoMotion.h"

#include <numbers>

#include "engine/ui/Graphic.h"
#include "engine/ui/Scroll.h"

namespace AutoMotion {

namespace {

// Shows the curve's value each frame.
Task<> Ramp(float seconds, Easer ease, bool unscaled, Callback<void(float)> show) {
  // The first step is taken at once, with the delta of the current frame, and the sum is capped so
  // that the last value shown is ease(1). With 1 second and frames of 0.25 the curve is asked at
  // 0.25, 0.5, 0.75 and 1. With zero seconds nothing is shown or divided, and the caller sets its
  // target without waiting a frame.
  for (float passed = 0; passed < seconds;) {
    passed = std::min(passed + (unscaled ? Clock::UnscaledDelta() : Clock::Delta()), seconds);
    show(ease(passed / seconds));
    co_await NextFrame();
  }
}

Quat Blend(const Quat& a, const Quat& b, float t) {
  // A quaternion and its negative are the same rotation, so b changes its sign when the two point
  // away from each other.
  const float side = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -1.f : 1.f;  // the short way round
  const Quat q{Lerp(a.x, side * b.x, t), Lerp(a.y, side * b.y, t), Lerp(a.z, side * b.z, t), Lerp(a.w, side * b.w, t)};
  const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
  // The blend of two unit quaternions is shorter than one and has to be stretched again. A length
  // of zero can't be divided by, so b stands in.
  return length == 0 ? b : Quat{q.x / length, q.y / length, q.z / length, q.w / length};
}

float Clamp(float t) { return std::clamp(t, 0.f, 1.f); }

}  // namespace

Task<> MoveTo(Ref<Node> node, Vec3 target, float seconds, Easer ease, bool unscaled) {
  Callback<void(float)> show = [=, start = node->LocalPosition()](float t) {
    node->SetLocalPosition(Lerp(start, target, t));
  };
  co_await Ramp(seconds, ease, unscaled, show);
  node->SetLocalPosition(target);
}

Task<> MoveToTransform(Ref<Node> node, Ref<Node> target, float seconds, Easer ease) {
  Callback<void(float)> show = [=, start = node->Position()](float t) {
    // The target's position is read anew each frame, so a moving target is followed. The clamp
    // keeps a curve that overshoots from carrying the node past it.
    node->SetPosition(Lerp(start, target->Position(), Clamp(t)));
  };
  co_await Ramp(seconds, ease, false, show);
  node->SetPosition(target->Position());
}

Task<> MoveToRect(Ref<Node> node, Vec2 target, float seconds, Easer ease, bool unscaled) {
  Callback<void(float)> show = [=, start = node->AnchoredPosition()](float t) {
    node->SetAnchoredPosition(Lerp(start, target, t));
  };
  co_await Ramp(seconds, ease, unscaled, show);
  node->SetAnchoredPosition(target);
}

Task<> MoveTo(Ref<ScrollArea> scroll, float target, bool horizontal, float seconds, Easer ease, bool unscaled) {
  const auto axis = horizontal ? &Vec2::x : &Vec2::y;
  Callback<void(float)> set = [=](float value) {
    // Only one axis is written into the place read just now, so the other axis keeps what the
    // player or another movement has made of it meanwhile.
    auto place = scroll->Normalised();
    place.*axis = value;
    scroll->SetNormalised(place);
  };
  Callback<void(float)> show = [=, start = scroll->Normalised().*axis](float t) { set(Lerp(start, target, t)); };
  co_await Ramp(seconds, ease, unscaled, show);
  set(target);
}

Task<> ScaleTo(Ref<Node> node, Vec3 target, float seconds, Easer ease) {
  Callback<void(float)> show = [=, start = node->LocalScale()](float t) {
    node->SetLocalScale(Lerp(start, target, t));
  };
  co_await Ramp(seconds, ease, false, show);
  node->SetLocalScale(target);
}

Task<> RotateTo(Ref<Node> node, Quat target, float seconds, Easer ease) {
  Callback<void(float)> show = [=, start = node->LocalRotation()](float t) {
    node->SetLocalRotation(Blend(start, target, Clamp(t)));
  };
  co_await Ramp(seconds, ease, false, show);
  node->SetLocalRotation(target);
}

Task<> CurveTo(Ref<Node> node, Vec3 control, Vec3 target, float seconds, Easer ease) {
  Callback<void(float)> show = [=, start = node->LocalPosition()](float t) {
    // A quadratic curve that is pulled towards the control point without reaching it: from 0 over
    // 10 back to 0, the middle is Lerp(5, 5, 0.5) = 5.
    node->SetLocalPosition(Lerp(Lerp(start, control, t), Lerp(control, target, t), t));
  };
  co_await Ramp(seconds, ease, false, show);
  node->SetLocalPosition(target);
}

Task<> ColorTo(Ref<Graphic> graphic, Color target, float seconds, Easer ease, bool unscaled) {
  Callback<void(float)> show = [=, start = graphic->color](float t) {
    graphic->SetColor(Lerp(start, target, Clamp(t)));
  };
  co_await Ramp(seconds, ease, unscaled, show);
  graphic->SetColor(target);
}

Task<> ColorFrom(Ref<Graphic> graphic, Color from, float seconds, Easer ease, bool unscaled) {
  // The present colour is the goal, so it must be read before it is overwritten. This is a
  // coroutine itself, so both happen when the task runs, not when it is made.
  const auto target = graphic->color;
  graphic->SetColor(from);
  co_await ColorTo(graphic, target, seconds, ease, unscaled);
}

Task<> ShiftTo(Callback<void(float)> set, float from, float target, float seconds, Easer ease) {
  Callback<void(float)> show = [=](float t) { set(Lerp(from, target, t)); };
  // Counts unscaled time, where most movements here count game time unless told otherwise.
  co_await Ramp(seconds, ease, true, show);
  set(target);
}

// Not a coroutine, and neither are the three below: the node jumps to `from` during the call, even
// if the task is started later. Home has to be read before the jump, and the task then finds
// `from` as its start.
Task<> MoveFrom(Ref<Node> node, Vec3 from, float seconds, Easer ease) {
  const auto home = node->LocalPosition();
  node->SetLocalPosition(from);
  return MoveTo(node, home, seconds, ease);
}
Task<> ScaleFrom(Ref<Node> node, Vec3 from, float seconds, Easer ease) {
  const auto home = node->LocalScale();
  node->SetLocalScale(from);
  return ScaleTo(node, home, seconds, ease);
}
Task<> RotateFrom(Ref<Node> node, Quat from, float seconds, Easer ease) {
  const auto home = node->LocalRotation();
  node->SetLocalRotation(from);
  return RotateTo(node, home, seconds, ease);
}
Task<> CurveFrom(Ref<Node> node, Vec3 control, Vec3 from, float seconds, Easer ease) {
  const auto home = node->LocalPosition();
  node->SetLocalPosition(from);
  return CurveTo(node, control, home, seconds, ease);
}

// Each offset is drawn around home and not around the last place, so the node doesn't drift. A
// shake of 0.5 seconds with frames of 0.25 shows two offsets and is back home on the frame after.
Task<> Shake(Ref<Node> node, Vec3 amount, float seconds) {
  const auto home = node->LocalPosition();
  auto draw = [](float range) { return Random::Range(-range, range); };
  for (; seconds > 0; co_await NextFrame()) {
    seconds -= Clock::UnscaledDelta();
    node->SetLocalPosition(home + Vec3(draw(amount.x), draw(amount.y), draw(amount.z)));
  }
  node->SetLocalPosition(home);
}

Task<> WaitTimeUntil(Callback<bool()> condition, float seconds) {
  // The condition is asked before any time is taken off, so one that already holds ends the task
  // without waiting a frame. The caller isn't told whether the condition or the time ended it.
  for (; seconds > 0 && !condition(); co_await NextFrame()) seconds -= Clock::Delta();
}

float Loop(float period, float from, float to, float offset) {
  const double phase = Clock::Time() / period + offset;
  // Taking off the floor leaves a part from 0 up to but not including 1, for negative phases too:
  // -0.25 becomes 0.75.
  return Lerp(from, to, static_cast<float>(phase - std::floor(phase)));
}

// Starts halfway between the two values, reaches `to` after a quarter of the period and `from`
// after three quarters. An offset of 0.75 therefore makes it start at `from`.
float Wave(float period, float from, float to, float offset) {
  const double phase = (Clock::Time() / period + offset) * 2 * std::numbers::pi;
  return Lerp(from, to, 0.5f + 0.5f * static_cast<float>(std::sin(phase)));
}

Quat Loop(float period, const Quat& from, const Quat& to, float offset) {
  // The overload for numbers gives the part of the way, which stays within 0 and 1, so Blend needs
  // no clamp here.
  return Blend(from, to, Loop(period, 0, 1, offset));
}
Quat Wave(float period, const Quat& from, const Quat& to, float offset) {
  return Blend(from, to, Wave(period, 0, 1, offset));
}

}  // namespace AutoMotion
