#pragma once
// Layout places the children of layout groups once a frame, when anything has changed, or at once on request.

#include "engine/Component.h"

namespace engine {

class Layout {
 public:
  static void RebuildNow(Node* below);

 private:
  friend class Engine;
  static void Update();
};

}  // namespace engine
