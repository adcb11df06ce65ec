/*
 * Keeps the screen's size, safe area and reference layout, and converts between pixels, layout
 * units and world places. A real change of size or reference fits all canvases anew.
 */
#include "engine/draw/Screen.h"

#include "engine/ui/Canvas.h"

namespace engine {

namespace {
Vec2 size{Screen::kWidth, Screen::kHeight};
Rect safeArea{0, 0, Screen::kWidth, Screen::kHeight};
Vec2 reference{Screen::kWidth, Screen::kHeight};
constexpr float kDpi = 320;
}  // namespace

Vec2 Screen::Size() { return size; }

void Screen::SetSize(Vec2 pixels) {
  if (pixels == size || pixels.x <= 0 || pixels.y <= 0) return;
  size = pixels;
  // Goes back to the full screen, so a safe area has to be set after the size.
  safeArea = {0, 0, size.x, size.y};
  Canvas::FitAll();
}

Rect Screen::SafeArea() { return safeArea; }
void Screen::SetSafeArea(Rect pixels) { safeArea = pixels.Intersection({0, 0, size.x, size.y}); }

void Screen::SetReference(Vec2 units) {
  if (units == reference) return;
  reference = units;
  Canvas::FitAll();
}

Vec2 Screen::LayoutSize() { return size / PixelsPerUnit(); }
// The smaller ratio lets both sides fit: 1536 by 1365 gives min(2, 1) = 1.
float Screen::PixelsPerUnit() { return std::min(size.x / reference.x, size.y / reference.y); }

float Screen::Dpi() { return kDpi; }

Vec3 Screen::ToWorld(Vec2 pixels) { return (pixels - size / 2) / (PixelsPerUnit() * kUnits); }
Vec2 Screen::FromWorld(const Vec3& place) { return Vec2(place) * (PixelsPerUnit() * kUnits) + size / 2; }

}  // namespace engine
