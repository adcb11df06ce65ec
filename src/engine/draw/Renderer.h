#pragma once
// Renderer walks the scene in drawing order: cameras by depth with what stands in the world, then canvases by order.

#include "engine/draw/Painter.h"

namespace engine {

class Camera;

class Renderer {
 public:
  // The whole screen, as a picture of that size.
  static void Draw(DrawList& list, int width, int height);
  // What one camera sees, over its background.
  static void DrawInto(Texture& target, const Camera& camera);
  // How many points each pixel of such a picture is mixed from. The nearest square of a whole number counts.
  inline static int antiAliasing = 2;

  // Draws in software, over what the target shows; needs no window.
  static void Rasterise(const DrawList& list, Texture& target);
  static std::shared_ptr<Texture> Screenshot(int width, int height);
  static bool SavePng(const Texture& texture, const std::string& file);
};

}  // namespace engine
