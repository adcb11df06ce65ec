/*
 * Places a sprite around its node's origin and paints it as one quad, mirrored if asked.
 */
#include "engine/SpriteRenderer.h"

namespace engine {

Rect SpriteRenderer::Bounds() const {
  if (!sprite) return {};
  constexpr float kLayoutPerWorldUnit = 100;
  const auto own = Vec2(static_cast<float>(sprite->width), static_cast<float>(sprite->height)) /
                   (sprite->pixelsPerUnit * kLayoutPerWorldUnit);
  const Vec2 shown{extent.x > 0 ? extent.x : own.x, extent.y > 0 ? extent.y : own.y};
  // Mirroring the pivot too flips the picture about the origin: with width 8 and pivot 0.25, the
  // left edge goes from -2 to -6.
  const Vec2 pivot{flipX ? 1 - sprite->pivot.x : sprite->pivot.x, flipY ? 1 - sprite->pivot.y : sprite->pivot.y};
  return {-pivot.x * shown.x, -pivot.y * shown.y, shown.x, shown.y};
}

void SpriteRenderer::Draw(Painter& painter) {
  if (!sprite || !sprite->texture) return;
  auto uv = PlaceOnTexture(*sprite);
  // A negative width reads the texture from its far edge backwards.
  if (flipX) uv = {uv.x + uv.width, uv.y, -uv.width, uv.height};
  if (flipY) uv = {uv.x, uv.y + uv.height, uv.width, -uv.height};
  painter.Quad(sprite->texture, uv, GetNode()->World(), Bounds(), color);
}

}  // namespace engine
