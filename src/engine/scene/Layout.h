#pragma once
// Layout gives the children of layout groups their places, and FitContent nodes their size: once a frame, when
// anything has changed, or at once on request.

#include "engine/scene/Component.h"

namespace engine {

class Layout {
 public:
  // Lays out everything below a node now, hidden or not, so that sizes and places can be read.
  static void RebuildNow(const Node* below);

 private:
  friend class Engine;
  static void Update();
};

}  // namespace engine
