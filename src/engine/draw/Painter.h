#pragma once
// Painter collects what is to be drawn: textured triangles in drawing order, with clip rectangles. A window or the
// software rasteriser turns them into pixels.

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Math.h"
#include "engine/io/Assets.h"

namespace engine {

struct Vertex {
  Vec2 position;        // in pixels from the upper left
  std::uint32_t color;  // red, green, blue, alpha, a byte each, red lowest
  Vec2 uv;              // 0 to 1 over the texture, from its upper left
  bool operator==(const Vertex&) const = default;
};

struct DrawCommand {
  std::shared_ptr<const Texture> texture;  // none draws plain colour
  Rect clip;                               // in pixels from the upper left
  bool additive = false;
  bool gray = false;  // the texture's colours count by their brightness alone
  std::uint32_t firstIndex = 0, indexCount = 0;
  std::uint32_t version = 0;  // of the texture
  bool operator==(const DrawCommand&) const = default;
};

struct DrawList {
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<DrawCommand> commands;
  void Clear();
  bool operator==(const DrawList&) const = default;  // gives the same picture
};

class Painter {
 public:
  // `toPixels` takes world coordinates to pixels from the upper left; `size` is that of the whole picture.
  Painter(DrawList& list, const Matrix& toPixels, Vec2 size);

  // A part of a texture (from its upper left, 0 to 1) over a rectangle of the node's own plane. What is drawn at the
  // size of its pixels lands on whole pixels, so that it stays sharp.
  void Quad(const std::shared_ptr<Texture>& texture, const Rect& uv, const Matrix& world, const Rect& where,
            const Color& color);
  // How a plane lies on the picture: pixels = right * x + up * y + origin.
  struct Placement {
    Vec2 right, up, origin;
    Vec2 Point(Vec2 p) const { return right * p.x + up * p.y + origin; }
  };
  Placement Place(const Matrix& world) const;
  // Vertex positions are places on the plane; the colours are multiplied with the tint.
  void Triangles(const std::shared_ptr<Texture>& texture, const Placement& place, std::span<const Vertex> vertices,
                 std::span<const std::uint32_t> indices);

  // What holds for everything that is drawn until it is set back.
  Color tint;
  bool gray = false;
  bool additive = false;
  Rect clip;                                                    // of no size: nothing shows
  Rect Narrowed(const Matrix& world, const Rect& where) const;  // the clip, cut down to a rectangle of a node's plane

  static std::uint32_t Pack(const Color& color);

 private:
  std::uint32_t Tinted(const Color& color) const;
  void Add(const std::shared_ptr<Texture>& texture, std::uint32_t indexCount);

  DrawList& list_;
  Matrix toPixels_;
};

// Where a sprite lies on its texture, as Quad takes it.
Rect PlaceOnTexture(const Sprite& sprite);

}  // namespace engine
