/*
 * Turns quads and triangle meshes into one list of vertices, indices and commands for the
 * rasteriser. Each call applies the painter's tint and gray, moves the corners to pixels, drops
 * what can't be seen, lets Add open or extend a command, and only then appends its indices.
 * Commands refer to consecutive stretches of the index list, so that order matters. Quads drawn
 * much smaller than their texture use halved copies, which are made when first needed and kept
 * with the texture.
 */
#include "engine/draw/Painter.h"

#include <cmath>

namespace engine {

namespace {

// The weights add up to 1, so white stays white and grays keep their value.
float Brightness(float r, float g, float b) { return 0.299f * r + 0.587f * g + 0.114f * b; }

std::uint32_t Multiply(std::uint32_t a, std::uint32_t b) {
  if (b == 0xffffffff) return a;
  std::uint32_t product = 0;
  for (int shift = 0; shift < 32; shift += 8)
    product |= ((a >> shift & 0xff) * (b >> shift & 0xff) + 127) / 255 << shift;
  return product;
}

// Weighed by their alpha. Nearly all pixels of an atlas are clear or opaque, and need no weighing.
std::uint32_t Mean(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
  // With no alpha at all there is nothing to weigh, and the division by the sum below would be one
  // by 0.
  if ((a | b | c | d) >> 24 == 0) return a;
  if ((a & b & c & d) >> 24 == 0xff) {
    constexpr std::uint32_t kRedAndBlue = 0xff00ff, kGreen = 0xff00;
    // Two channels are added in one number. Four times 255 is 1020, which needs 10 bits, and each
    // channel has 8 free ones above it.
    const auto redAndBlue = (a & kRedAndBlue) + (b & kRedAndBlue) + (c & kRedAndBlue) + (d & kRedAndBlue);
    const auto green = (a & kGreen) + (b & kGreen) + (c & kGreen) + (d & kGreen);
    return (redAndBlue / 4 & kRedAndBlue) | (green / 4 & kGreen) | 0xff000000;
  }
  std::uint32_t red = 0, green = 0, blue = 0, alpha = 0;
  for (const auto pixel : {a, b, c, d}) {
    const auto part = pixel >> 24;
    red += (pixel & 0xff) * part;
    green += (pixel >> 8 & 0xff) * part;
    blue += (pixel >> 16 & 0xff) * part;
    alpha += part;
  }
  // The colours are divided by the summed alpha, so clear pixels don't darken them: two opaque red
  // and two clear ones give full red with alpha (510 + 2) / 4 = 128.
  return red / alpha | green / alpha << 8 | blue / alpha << 16 | (alpha + 2) / 4 << 24;
}

// Each pixel the mean of four.
std::shared_ptr<Texture> Halve(const Texture& whole) {
  const int width = whole.width, height = whole.height;
  auto half = std::make_shared<Texture>();
  half->name = whole.name;
  // Rounded up, so 61 becomes 31. The last column or row of an odd size is paired with itself,
  // which keeps the reads within the picture.
  half->width = (width + 1) / 2;
  half->height = (height + 1) / 2;
  half->pixels.resize(static_cast<std::size_t>(half->width) * static_cast<std::size_t>(half->height));
  auto* mean = half->pixels.data();
  for (int y = 0; y < height; y += 2) {
    const auto* above = whole.pixels.data() + static_cast<std::ptrdiff_t>(y) * width;
    const auto* below = y + 1 < height ? above + width : above;
    for (int x = 0; x < width; x += 2) {
      const int next = std::min(x + 1, width - 1);
      *mean++ = Mean(above[x], above[next], below[x], below[next]);
    }
  }
  return half;
}

// The texture, or a smaller one of the same picture when little of its detail would be left. Those that change stay.
std::shared_ptr<Texture> ForShrinking(std::shared_ptr<Texture> texture, float by) {
  // Each halving doubles the scale that is left: 0.2 becomes 0.4, then 0.8, so the second copy is
  // taken. Halves hang on one another in a chain, and a side of one pixel ends it.
  for (; texture && by < 0.6f && texture->version == 0 && std::min(texture->width, texture->height) > 1; by *= 2) {
    if (!texture->half) texture->half = Halve(*texture);
    texture = texture->half;
  }
  return texture;
}

}  // namespace

void DrawList::Clear() {
  vertices.clear();
  indices.clear();
  commands.clear();
}

Painter::Painter(DrawList& list, const Matrix& toPixels, Vec2 size)
    : clip{0, 0, size.x, size.y}, list_(list), toPixels_(toPixels) {}

// The axes are turned and scaled only; the origin is moved as well.
Painter::Placement Painter::Place(const Matrix& world) const {
  return {toPixels_.Vector(world.right), toPixels_.Vector(world.up), toPixels_.Point(world.origin)};
}

std::uint32_t Painter::Pack(const Color& color) {
  auto byte = [](float part) { return static_cast<std::uint32_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

std::uint32_t Painter::Tinted(const Color& color) const {
  auto product = color * tint;
  // Gray comes after the tint, so a coloured tint changes only how light the result is.
  if (gray) product.r = product.g = product.b = Brightness(product.r, product.g, product.b);
  return Pack(product);
}

void Painter::Quad(const std::shared_ptr<Texture>& texture, const Rect& uv, const Matrix& world, const Rect& where,
                   const Color& color) {
  const auto packed = Tinted(color);
  // Tested after packing, so an alpha that rounds to 0 counts as invisible too.
  if (!(packed >> 24) || where.width <= 0 || where.height <= 0) return;
  const auto place = Place(world);
  // From the upper left, clockwise.
  Vec2 corners[4] = {place.Point({where.x, where.y + where.height}), place.Point(where.Max()),
                     place.Point({where.x + where.width, where.y}), place.Point(where.Min())};

  const auto low = Vec2(std::min({corners[0].x, corners[1].x, corners[2].x, corners[3].x}),
                        std::min({corners[0].y, corners[1].y, corners[2].y, corners[3].y}));
  const auto high = Vec2(std::max({corners[0].x, corners[1].x, corners[2].x, corners[3].x}),
                         std::max({corners[0].y, corners[1].y, corners[2].y, corners[3].y}));
  // Written as a negation so that a corner that is no number fails the comparisons and the quad is
  // dropped.
  if (!(low.x < clip.x + clip.width && low.y < clip.y + clip.height && high.x > clip.x && high.y > clip.y)) return;

  float shrinks = 1;
  // The larger of the two scales counts, so a picture squeezed in one direction only keeps its
  // full texture. A mirrored one has a negative uv size, hence abs. 256 texels shown on 64 pixels
  // give 0.25, which leads to the second half.
  if (texture && uv.width != 0 && uv.height != 0)
    shrinks = std::max(place.right.Length() * where.width / (std::abs(uv.width) * static_cast<float>(texture->width)),
                       place.up.Length() * where.height / (std::abs(uv.height) * static_cast<float>(texture->height)));

  // In its own size a picture is sharp on whole pixels. Each corner counts alone, so that the parts of a sliced picture
  // still meet, whatever the rounding errors of those that lie half-way.
  auto near = [](float a, float b) { return std::abs(a - b) < 1e-4f; };
  // Only for upright pictures at scale 1; `up` is -1 because pixel rows count downwards. With 0.51
  // both 2.4999 and 2.5 become 3, so neighbours that share an edge agree on it.
  if (texture && near(place.right.x, 1) && near(place.up.y, -1) && place.right.y == 0 && place.up.x == 0)
    for (auto& corner : corners) corner = {std::floor(corner.x + 0.51f), std::floor(corner.y + 0.51f)};

  const auto first = static_cast<std::uint32_t>(list_.vertices.size());
  list_.vertices.insert(list_.vertices.end(), {{corners[0], packed, {uv.x, uv.y}},
                                               {corners[1], packed, {uv.x + uv.width, uv.y}},
                                               {corners[2], packed, {uv.x + uv.width, uv.y + uv.height}},
                                               {corners[3], packed, {uv.x, uv.y + uv.height}}});
  // Must come before the indices are appended, as a new command takes the list's present length
  // for its start.
  Add(shrinks < 0.6f ? ForShrinking(texture, shrinks) : texture, 6);
  list_.indices.insert(list_.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Painter::Triangles(const std::shared_ptr<Texture>& texture, const Placement& place,
                        std::span<const Vertex> vertices, std::span<const std::uint32_t> indices) {
  const auto packed = Tinted({});
  if (!(packed >> 24) || indices.empty() || clip.width <= 0 || clip.height <= 0) return;
  const auto first = static_cast<std::uint32_t>(list_.vertices.size());
  // A copy, so the caller's vertices stay as they are and can be drawn again elsewhere.
  for (auto vertex : vertices) {
    vertex.position = place.Point(vertex.position);
    vertex.color = Multiply(vertex.color, packed);
    // The tint is gray by now, but the vertices bring colours of their own, so the product is made
    // gray again with its alpha kept.
    if (gray) {
      const auto light = static_cast<std::uint32_t>(Brightness(static_cast<float>(vertex.color & 0xff),
                                                               static_cast<float>(vertex.color >> 8 & 0xff),
                                                               static_cast<float>(vertex.color >> 16 & 0xff)));
      vertex.color = (vertex.color & 0xff000000) | light * 0x010101;
    }
    list_.vertices.push_back(vertex);
  }
  Add(texture, static_cast<std::uint32_t>(indices.size()));
  // The caller counts from its own first vertex, the list from the very first one.
  for (auto index : indices) list_.indices.push_back(first + index);
}

Rect Painter::Narrowed(const Matrix& world, const Rect& where) const {
  const auto place = Place(world);
  // The pixel axis may point the other way, which swaps the lower and the upper corner; hence the
  // smaller and larger of each coordinate.
  const auto a = place.Point(where.Min()), b = place.Point(where.Max());
  return clip.Intersection(
      Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}));
}

// Neighbours that share texture, clip and mode become one command.
void Painter::Add(const std::shared_ptr<Texture>& texture, std::uint32_t indexCount) {
  if (!list_.commands.empty()) {
    auto& last = list_.commands.back();
    // Only the last command can be extended. Joining an earlier one would draw these triangles
    // before others that they should cover.
    if (last.texture == texture && last.clip == clip && last.additive == additive && last.gray == gray) {
      last.indexCount += indexCount;
      return;
    }
  }
  list_.commands.push_back({texture, clip, additive, gray, static_cast<std::uint32_t>(list_.indices.size()), indexCount,
                            texture ? texture->version : 0});
}

// In parts of the texture's size: 16 pixels from x = 32 on a texture 64 wide give x = 0.5 and a
// width of 0.25. Without a texture it is empty.
Rect PlaceOnTexture(const Sprite& sprite) {
  if (!sprite.texture) return {};
  const auto width = static_cast<float>(sprite.texture->width), height = static_cast<float>(sprite.texture->height);
  return {static_cast<float>(sprite.x) / width, static_cast<float>(sprite.y) / height,
          static_cast<float>(sprite.width) / width, static_cast<float>(sprite.height) / height};
}

}  // namespace engine
