#pragma once
// Screen is the size of what the player sees. The layout is made for 768 by 1365 units, upright; another shape keeps
// the height or the width, whichever lets everything fit.

#include "engine/Math.h"

namespace engine {

class Screen {
 public:
  static constexpr float kWidth = 768, kHeight = 1365;  // of the reference layout
  static Vec2 Size();              // in pixels
  static void SetSize(Vec2 pixels);
  static Rect SafeArea();          // in pixels
  static void SetSafeArea(Rect pixels);
  static Vec2 LayoutSize();        // in layout units
  static float PixelsPerUnit();    // of layout
  static float Dpi();
};

}  // namespace engine
