#pragma once
// Screen is the size of what the player sees. The layout is made for 768 by 1365 units, upright; another shape keeps
// the height or the width, whichever lets everything fit.
// Canvases that fill the screen stand around the world's origin, 100 layout units to a world unit.

#include "engine/core/Math.h"

namespace engine {

class Screen {
 public:
  static constexpr float kWidth = 768, kHeight = 1365;  // of the reference layout
  static constexpr float kUnits = 100;                  // of layout in one world unit
  static Vec2 Size();                                   // in pixels
  static void SetSize(Vec2 pixels);
  static Rect SafeArea();  // in pixels; everything until the device tells of a notch
  static void SetSafeArea(Rect pixels);
  static void SetReference(Vec2 units);  // another size than kWidth by kHeight that has to fit
  static Vec2 LayoutSize();              // in layout units
  static float PixelsPerUnit();          // of layout
  static float Dpi();

  // Between pixels from the lower left and the world place that a screen canvas shows there.
  static Vec3 ToWorld(Vec2 pixels);
  static Vec2 FromWorld(const Vec3& place);
};

}  // namespace engine
