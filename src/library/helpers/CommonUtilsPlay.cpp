/*
 * Runs callbacks after waits, animations and tweens. Waits and animations with a callback become
 * started tasks, whose handle can stop them. The window effects share one scaling sequence in two
 * parts, and the counting effects share one stepped loop that hands each value to a lambda. The
 * counting effects are returned as tasks for the caller to run.
 */
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/scene/Engine.h"
#include "engine/ui/Controls.h"
#include "framework/AppServices.h"
#include "framework/scene/MonoCustomDataProxy.h"
#include "library/helpers/CommonUtils.h"

namespace CommonUtils {

// --- Waits ---

static Task<> Pause(double seconds, bool realTime) {
  // No wait means no suspension, so the callback of WaitSeconds(0) has run before that call
  // returns.
  if (seconds <= 0) co_return;
  if (realTime)
    co_await RealSeconds(seconds);
  else
    co_await Seconds(seconds);
}

namespace {
Task<> ThenCall(Task<> wait, Callback<void()> callback) {
  co_await wait;
  callback();
}
Task<> Frames(int count) {
  for (; count > 0; --count) co_await NextFrame();
}
}  // namespace

TaskHandle WaitSeconds(double seconds, Callback<void()> finishCallback, bool realTime) {
  return Tasks::Start(nullptr, ThenCall(Pause(seconds, realTime), std::move(finishCallback)));
}

TaskHandle WaitNFrame(int frames, Callback<void()> finishCallback) {
  return Tasks::Start(nullptr, ThenCall(Frames(frames), std::move(finishCallback)));
}

Tween DelayedCall(double seconds, Callback<void()> callback, bool ignoreTimeScale) {
  return Tweens::Delay(
      seconds, [callback] { Guarded("DelayedCall", callback); }, ignoreTimeScale);
}

void TransformDelayWork(Ref<Node> node, double seconds, Callback<void()> action) {
  if (node)
    ScaleTo(node.get(), 1, seconds).OnComplete(std::move(action));
  else
    action();
}

// --- Animations ---

float GetAnimTime(Ref<Animator> animator, std::string_view clip) { return animator ? animator->Length(clip) : 1; }

static Task<> PlayAndCall(Ref<Animator> animator, std::string stateName, Callback<void()> finishCallback,
                          bool forceCallback) {
  const bool played = co_await PlayToEnd(animator, stateName);
  // An interrupted animation reports only when forced, and then only while the animator still
  // exists.
  if (played || (forceCallback && animator)) finishCallback();
}

TaskHandle PlayAnimation(Ref<Animator> animator, std::string stateName, Callback<void()> finishCallback,
                         bool forceCallback) {
  // Only a callback needs a task. Without one the state just starts, and the handle returned is
  // empty.
  if (finishCallback) return Tasks::Start(nullptr, PlayAndCall(animator, stateName, finishCallback, forceCallback));
  if (HasAnim(animator, stateName)) {
    animator->speed = 1;
    animator->Play(stateName);
  }
  return {};
}

void ResetSpineAnim(Ref<Node> node, float time) {
  auto figure = node ? node->Get<Skeleton>() : nullptr;
  if (!figure) return;
  figure->Set(figure->animation, false).time = time;
  figure->Advance(0);
}

namespace {
void ScaleThrough(Ref<Node> node, float from, float over, double first, float to, double second,
                  Callback<void()> end = {}) {
  // Without a node the end is still reported, at once, so a caller that goes on after a window has
  // closed isn't left waiting.
  if (!node) return end();
  node->SetLocalScale(from);
  Sequence(node.get())
      .Append(ScaleTo(node.get(), over, first))
      .Append(ScaleTo(node.get(), to, second))
      .OnComplete(std::move(end));
}
}  // namespace

void TweenOpen(Ref<Node> node) { ScaleThrough(node, 0, 1.1f, 0.16, 1, 0.08); }
void TweenOpen(Ref<Node> node, bool adjustPad) {
  // On a screen no longer than 16:10 the peak is 1.1 * 0.83 = 0.913 and the final size 0.83.
  const float size = adjustPad && IsLE_16_10() ? 0.83f : 1;
  ScaleThrough(node, 0, 1.1f * size, 0.15, size, 0.1);
}
void TweenClose(Ref<Node> node, Callback<void()> callback) {
  ScaleThrough(node, 1, 1.1f, 0.15, 1, 0.1, std::move(callback));
}
void TweenBuyBoost(Ref<Node> node) {
  // Starts from the present scale, so a node caught in mid-bounce doesn't jump.
  if (node) ScaleThrough(node, node->LocalScale().x, 1.2f, 0.2, 1, 0.2);
}

namespace {
// Shows each value for one step's time; the last one is exact.
Task<> CountUp(double from, double to, double seconds, Callback<void(double value, bool last)> show) {
  // One second makes 30 steps and 31 values, the start included. Under a thirtieth of a second
  // there are 0 steps: only the end value is shown, and the test for the last step keeps the
  // division by steps from being reached.
  const int steps = static_cast<int>(seconds * 30);
  for (int i = 0; i <= steps; ++i) {
    show(i == steps ? to : from + (to - from) / steps * i, i == steps);
    co_await Seconds(steps ? seconds / steps : 0);
  }
}
}  // namespace

Task<> DoProgressJump(Ref<Slider> slider, float from, float to, float seconds, Callback<void()> callBack) {
  Callback<void(double, bool)> show = [slider, callBack](double value, bool last) {
    if (slider) slider->SetValue(static_cast<float>(value));
    // Comes with the last value, before the wait of the final step. DoNumberJump calls its action
    // after that wait.
    if (last) callBack();
  };
  co_await CountUp(from, to, seconds, show);
}

Task<> DoNumberJump(Callback<void(const std::string&)> setText, int from, int to, float seconds, std::string prefix,
                    std::string suffix, Callback<void()> action) {
  Callback<void(double, bool)> show = [=](double value, bool) {
    // The cast cuts off the fraction: 0 to 100 in one second shows 0, 3, 6, 10, 13 and so on.
    setText(prefix + std::to_string(static_cast<int>(value)) + suffix);
  };
  co_await CountUp(from, to, seconds, show);
  action();
}

}  // namespace CommonUtils
