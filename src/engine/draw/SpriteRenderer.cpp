/*
 * Places a sprite's quad around its pivot in the node's local space, tests points against its
 * pixels and paints it. Covers and Draw both take their rectangle from Bounds, so what can be hit
 * and what is seen agree. Flips mirror the pivot there and, separately, the lookup in the texture.
 */
#include "engine/draw/SpriteRenderer.h"

namespace engine {

Rect SpriteRenderer::Bounds() const {
  if (!sprite) return {};
  constexpr float kLayoutPerWorldUnit = 100;
  // A sprite 200 pixels wide at 1 pixel per unit is 200 / (1 * 100) = 2 world units wide.
  const auto own = Vec2(static_cast<float>(sprite->width), static_cast<float>(sprite->height)) /
                   (sprite->pixelsPerUnit * kLayoutPerWorldUnit);
  const Vec2 shown{extent.x > 0 ? extent.x : own.x, extent.y > 0 ? extent.y : own.y};
  const Vec2 pivot{flipX ? 1 - sprite->pivot.x : sprite->pivot.x, flipY ? 1 - sprite->pivot.y : sprite->pivot.y};
  return {-pivot.x * shown.x, -pivot.y * shown.y, shown.x, shown.y};
}

bool SpriteRenderer::Covers(Vec2 local) const {
  constexpr std::uint32_t kSolid = 208;  // of 255
  const auto bounds = Bounds();
  if (!bounds.Contains(local) || !sprite->texture) return false;
  const auto part = (local - bounds.Min()) / bounds.Size();
  auto pixel = [](float part, int size) {
    return std::min(static_cast<int>(part * static_cast<float>(size)), size - 1);
  };
  const int x = sprite->x + pixel(flipX ? 1 - part.x : part.x, sprite->width);
  // Rows run from the top while local y runs upwards, so it is the unflipped case that is mirrored
  // here.
  const int y = sprite->y + pixel(flipY ? part.y : 1 - part.y, sprite->height);
  return sprite->texture->pixels.at(static_cast<std::size_t>(y * sprite->texture->width + x)) >> 24 >= kSolid;
}

void SpriteRenderer::Draw(Painter& painter) {
  if (!sprite || !sprite->texture) return;
  auto uv = PlaceOnTexture(*sprite);
  if (flipX) uv = {uv.x + uv.width, uv.y, -uv.width, uv.height};
  if (flipY) uv = {uv.x, uv.y + uv.height, uv.width, -uv.height};
  painter.Quad(sprite->texture, uv, GetNode()->World(), Bounds(), color);
  if (std::max({color.r, color.g, color.b}) <= 1) return;
  painter.additive = true;
  painter.Quad(sprite->texture, uv, GetNode()->World(), Bounds(), {color.r - 1, color.g - 1, color.b - 1, color.a});
}

}  // namespace engine
