#pragma once
// Repeats holds the repeating calls of components. Only the engine's own files include this.

#include "engine/scene/Component.h"

namespace engine {

class Repeats {
 public:
  static RepeatHandle Add(Component* owner, double first, double interval, Callback<void()> call);
  static void Cancel(int id);
  static void CancelAll(const Component* owner);
  static bool Running(int id);
  static void Update(double now);
  static void Clear();
};

}  // namespace engine
