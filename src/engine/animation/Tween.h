#pragma once
// Tween moves values over time: one target, one duration, one easing.
//   MoveTo(icon, {0, 40}, 0.3).SetEase(Ease::OutBack).OnComplete([] { ... });
//   Sequence(panel).Append(ScaleTo(panel, 1.1f, 0.16)).Append(ScaleTo(panel, 1, 0.08));
// Tweens run on hidden nodes too and end quietly with their target. The easing is quadratic ease-out unless told.
// Steps happen once a frame; the last one writes the exact end value. A duration of 0 completes in the next frame.

#include <memory>
#include <vector>

#include "engine/animation/Ease.h"
#include "engine/core/Callback.h"
#include "engine/core/Math.h"
#include "engine/core/Task.h"

namespace engine {

class Node;

class Tween {
 public:
  enum Loop { Restart, Yoyo };

  // Calls `step` each frame with the eased part, from 0 to 1.
  static Tween Run(Object* target, double seconds, Callback<void(float part)> step);

  Tween() = default;
  Tween& SetEase(Ease ease);
  Tween& SetEase(Callback<float(float part)> curve);
  Tween& SetDelay(double seconds);
  Tween& SetLoops(int count, Loop loop = Restart);  // -1 goes on for ever
  Tween& IgnoreTimeScale();
  Tween& OnUpdate(Callback<void()> call);
  Tween& OnComplete(Callback<void()> call);  // not when it is killed without completing

  void Kill(bool complete = false);  // with completing: jumps to its end first
  void Pause();
  void Resume();
  bool Running() const;
  double Duration() const;
  Task<> Wait() const;  // ends with the tween, however that ends

  struct State;

 protected:
  explicit Tween(std::shared_ptr<State> state) : state_(std::move(state)) {}
  friend class Tweens;
  friend class Sequence;
  std::shared_ptr<State> state_;
};

// Sequence plays tweens one after the other, or at given moments. It is a tween itself.
class Sequence : public Tween {
 public:
  explicit Sequence(Object* target = nullptr);
  Sequence& Append(Tween tween);
  Sequence& Join(Tween tween);  // begins with the one appended last
  Sequence& Insert(double at, Tween tween);
  Sequence& AppendInterval(double seconds);
  Sequence& AppendCallback(Callback<void()> call);
  Sequence& InsertCallback(double at, Callback<void()> call);
};

class Tweens {
 public:
  static void Kill(const Object* target, bool complete = false);
  static void KillAll(bool complete = false);
  static void Pause(const Object* target);
  static void Resume(const Object* target);
  // A call after some time, on the tween's clock: KillAll ends it too.
  static Tween Delay(double seconds, Callback<void()> call, bool ignoreTimeScale = true);

 private:
  friend class Engine;
  static void Update(double delta, double unscaledDelta);
};

Tween TweenFloat(Object* target, float from, float to, double seconds, Callback<void(float)> step);
Tween TweenColor(Object* target, Color from, Color to, double seconds, Callback<void(Color)> step);
Tween MoveTo(Node* node, Vec3 localPosition, double seconds);
Tween MoveToWorld(Node* node, Vec3 position, double seconds);
Tween MoveToAnchored(Node* node, Vec2 position, double seconds);
Tween MoveAlong(Node* node, std::vector<Vec3> worldPoints, double seconds);  // a smooth curve through all points
Tween RotateTo(Node* node, Vec3 eulerDegrees, double seconds);
Tween ScaleTo(Node* node, Vec3 scale, double seconds);
Tween ScaleTo(Node* node, float scale, double seconds);

}  // namespace engine
