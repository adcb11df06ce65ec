#include "engine/ui/Image.h"

#include <array>
#include <cmath>
#include <numbers>

namespace engine {

namespace {

Vec2 PixelSize(const Sprite& sprite) { return {static_cast<float>(sprite.width), static_cast<float>(sprite.height)}; }

// The largest rectangle of that shape in the middle of another one, or the smallest that covers it. The pivot says of
// which side the latter keeps more.
Rect Fitted(const Rect& in, Vec2 shape, bool cover, Vec2 pivot) {
  if (shape.x <= 0 || shape.y <= 0) return in;
  const float wide = in.width / shape.x, high = in.height / shape.y;
  const auto size = shape * (cover ? std::max(wide, high) : std::min(wide, high));
  const auto spare = (in.Size() - size) * (cover ? pivot : Vec2(0.5f, 0.5f));
  return {in.x + spare.x, in.y + spare.y, size.x, size.y};
}

// Where the lines between the parts of a sliced picture lie along one axis: in the rectangle, and on the texture.
struct Cuts {
  std::array<float, 4> place, texture;
};
Cuts Slice(float start, float length, float uvStart, float uvLength, float pixels, float first, float last,
           float scale) {
  const float a = first / scale, b = last / scale;
  const float shrink = a + b > length ? length / (a + b) : 1;
  return {{start, start + a * shrink, start + length - b * shrink, start + length},
          {uvStart, uvStart + uvLength * first / pixels, uvStart + uvLength * (1 - last / pixels), uvStart + uvLength}};
}

// The part of a rectangle that a turning hand has passed, from twelve o'clock on: corners of a fan around the middle.
std::vector<Vec2> Passed(const Rect& rect, float amount) {
  const auto center = rect.Center();
  const Vec2 half = rect.Size() / 2;
  auto edge = [&](float turn) {
    const float angle = turn * 2 * std::numbers::pi_v<float>;
    const Vec2 way{std::sin(angle), std::cos(angle)};
    const float reach = std::max(std::abs(way.x), std::abs(way.y));
    return center + Vec2(way.x, way.y) / reach * half;
  };
  std::vector<Vec2> corners{center, edge(0)};
  for (float corner : {0.125f, 0.375f, 0.625f, 0.875f})
    if (corner < amount) corners.push_back(edge(corner));
  corners.push_back(edge(amount));
  return corners;
}

// The part of a rectangle that a straight fill shows.
Rect Filled(Rect rect, Image::Fill fill, float part) {
  const auto whole = rect;
  if (fill == Image::FromLeft || fill == Image::FromRight) rect.width *= part;
  if (fill == Image::FromBottom || fill == Image::FromTop) rect.height *= part;
  if (fill == Image::FromRight) rect.x += whole.width - rect.width;
  if (fill == Image::FromTop) rect.y += whole.height - rect.height;
  return rect;
}

void DrawFan(Painter& painter, const std::shared_ptr<Texture>& texture, const Rect& uv, const Matrix& world,
             const Rect& rect, float part, const Color& color) {
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  for (auto corner : Passed(rect, part)) {
    const Vec2 at = (corner - rect.Min()) / rect.Size();
    vertices.push_back({corner, Painter::Pack(color), {uv.x + uv.width * at.x, uv.y + uv.height * (1 - at.y)}});
  }
  for (std::uint32_t i = 2; i < vertices.size(); ++i) indices.insert(indices.end(), {0, i - 1, i});
  painter.Triangles(texture, painter.Place(world), vertices, indices);
}

}  // namespace

void Image::SetNativeSize() {
  if (sprite) GetNode()->SetSize(PixelSize(*sprite) / sprite->pixelsPerUnit);
}

void Image::Draw(Painter& painter) {
  const float part = std::clamp(amount, 0.0f, 1.0f);
  if (fill != Whole && part <= 0) return;
  if (!sprite && color.r == 1 && color.g == 1 && color.b == 1) return;
  auto rect = GetNode()->LocalRect();
  if ((keepAspect || cover) && sprite) rect = Fitted(rect, PixelSize(*sprite), cover, GetNode()->GetLayout().pivot);
  const auto texture = sprite ? sprite->texture : nullptr;
  const auto uv = sprite ? PlaceOnTexture(*sprite) : Rect();
  auto& world = GetNode()->World();

  if (fill == Clockwise && part < 1) return DrawFan(painter, texture, uv, world, rect, part, color);
  const auto shown = Filled(rect, fill, part);

  // A part of the picture, as far as the fill shows it.
  auto draw = [&](const Rect& where, const Rect& on) {
    const auto seen = where.Intersection(shown);
    if (seen.width <= 0 || seen.height <= 0) return;
    if (seen == where) return painter.Quad(texture, on, world, where, color);
    const Vec2 scale = on.Size() / where.Size();
    painter.Quad(texture,
                 {on.x + (seen.x - where.x) * scale.x, on.y + (where.y + where.height - seen.y - seen.height) * scale.y,
                  seen.width * scale.x, seen.height * scale.y},
                 world, seen, color);
  };
  if (!sprite || (sprite->left + sprite->right + sprite->top + sprite->bottom == 0)) return draw(rect, uv);

  // It shrinks with its round ends. Shorter than these it is cut, since squeezed ends would leave the bar around them.
  const Vec2 ends = Vec2(sprite->left + sprite->right, sprite->top + sprite->bottom) / sprite->pixelsPerUnit;
  const auto whole = rect;
  rect = shown;
  if (fill == FromLeft || fill == FromRight) rect.width = std::clamp(ends.x, shown.width, whole.width);
  if (fill == FromBottom || fill == FromTop) rect.height = std::clamp(ends.y, shown.height, whole.height);
  if (fill == FromRight) rect.x += shown.width - rect.width;
  if (fill == FromTop) rect.y += shown.height - rect.height;

  const auto pixels = PixelSize(*sprite);
  const auto x =
      Slice(rect.x, rect.width, uv.x, uv.width, pixels.x, sprite->left, sprite->right, sprite->pixelsPerUnit);
  const auto y = Slice(rect.y, rect.height, uv.y + uv.height, -uv.height, pixels.y, sprite->bottom, sprite->top,
                       sprite->pixelsPerUnit);
  for (std::size_t row = 0; row < 3; ++row)
    for (std::size_t column = 0; column < 3; ++column)
      draw(Rect::Between({x.place[column], y.place[row]}, {x.place[column + 1], y.place[row + 1]}),
           Rect::Between({x.texture[column], y.texture[row + 1]}, {x.texture[column + 1], y.texture[row]}));
}

void RawImage::Draw(Painter& painter) {
  if (texture) painter.Quad(texture, {0, 0, 1, 1}, GetNode()->World(), GetNode()->LocalRect(), color);
}

}  // namespace engine
