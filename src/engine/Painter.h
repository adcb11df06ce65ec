#pragma once
// Painter collects what is to be drawn: textured triangles in drawing order, with clip rectangles. A window or the
// software renderer turns them into pixels.

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/Assets.h"
#include "engine/Math.h"

namespace engine {

struct Vertex {
  Vec2 position;          // in pixels from the upper left
  std::uint32_t color;    // red, green, blue, alpha, a byte each, red lowest
  Vec2 uv;                // 0 to 1 over the texture
};

struct DrawCommand {
  std::shared_ptr<const Texture> texture;  // none draws plain colour
  Rect clip;                               // in pixels from the upper left; no size clips nothing
  bool additive = false;
  bool gray = false;
  std::uint32_t firstIndex = 0, indexCount = 0;
};

struct DrawList {
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<DrawCommand> commands;
  void Clear();
};

class Painter {
 public:
  // `toPixels` takes world coordinates to pixels from the upper left.
  Painter(DrawList& list, const Matrix& toPixels);

  // A part of a texture stretched over a rectangle of the node's own plane. Colours are multiplied with the tint.
  void Quad(const std::shared_ptr<Texture>& texture, const Rect& uv, const Matrix& world, const Rect& where, Color color);
  void Triangles(const std::shared_ptr<Texture>& texture, const Matrix& world, const std::vector<Vertex>& vertices,
                 const std::vector<std::uint32_t>& indices);

  // What holds for everything that is drawn until it is set back.
  Color tint;
  bool gray = false;
  bool additive = false;
  Rect clip;
  Rect ClipTo(const Matrix& world, const Rect& where) const;  // the present clip, narrowed

 private:
  DrawList& list_;
  Matrix toPixels_;
};

}  // namespace engine
