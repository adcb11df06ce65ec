#pragma once
// Animators moves everything that plays clips, skeletons or particles. Only the engine's own files include this.

namespace engine {

class Animators {
 public:
  static void Update(double delta, double unscaledDelta);
};

}  // namespace engine
