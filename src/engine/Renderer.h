#pragma once
// Renderer walks the scene in drawing order: cameras by depth with their sprites, then canvases by order.

#include "engine/Painter.h"

namespace engine {

class Renderer {
 public:
  static void Draw(DrawList& list, int width, int height);
  // Draws in software; needs no window.
  static void Rasterise(const DrawList& list, Texture& target);
  static std::shared_ptr<Texture> Screenshot(int width, int height);
  static bool SavePng(const Texture& texture, const std::string& file);
};

}  // namespace engine
