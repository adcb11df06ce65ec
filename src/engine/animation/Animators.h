#pragma once
// Animators moves everything that plays over time: clips, skeletons, particles. Only the engine's own files include
// this.

#include "engine/scene/Component.h"

namespace engine {

class Animated {
 public:
  virtual ~Animated() = default;
  // Plays on, by game time or by real time. False when it has come to rest and wants no more calls.
  virtual bool Animate(double delta, double unscaledDelta) = 0;

 private:
  friend class Animators;
  bool enlisted_ = false;
};

class Animators {
 public:
  // Moves `animated`, a part of the component, each frame until it rests, is hidden or destroyed.
  static void Play(Component* component, Animated* animated);
  static void Update(double delta, double unscaledDelta);
};

}  // namespace engine
