// The software side of Renderer: triangles to pixels, four at a time. Upright rectangles, which are nearly everything
// that a window shows, have a road of their own.

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/Renderer.h"

namespace engine {

namespace {

// Pixels in vectors: four of them as bytes, and the same with room to multiply.
using Bytes = std::uint8_t __attribute__((vector_size(16)));
using Wide = std::uint16_t __attribute__((vector_size(32)));
using Words = std::uint32_t __attribute__((vector_size(16)));
#define INLINE inline __attribute__((always_inline))

INLINE Wide Widen(Bytes pixels) { return __builtin_convertvector(pixels, Wide); }
INLINE Bytes Narrow(Wide pixels) { return __builtin_convertvector(pixels, Bytes); }
INLINE Wide Over255(Wide product) {
  product += 128;
  return (product + (product >> 8)) >> 8;
}
INLINE Wide Alphas(Wide pixels) {
  return __builtin_shufflevector(pixels, pixels, 3, 3, 3, 3, 7, 7, 7, 7, 11, 11, 11, 11, 15, 15, 15, 15);
}
constexpr Wide kAlphaLanes{0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 255};

struct Mode {
  std::uint32_t color = 0xffffffff;
  bool gray = false, additive = false;
  bool Plain() const { return color == 0xffffffff && !gray; }
};

INLINE Wide Spread(std::uint32_t color) { return Widen(reinterpret_cast<Bytes>(Words{color, color, color, color})); }

INLINE Wide Gray(Wide pixels) {
  constexpr Wide weights{77, 150, 29, 0, 77, 150, 29, 0, 77, 150, 29, 0, 77, 150, 29, 0};
  const Wide parts = pixels * weights >> 8;
  const Wide sum = __builtin_shufflevector(parts, parts, 0, 0, 0, 3, 4, 4, 4, 7, 8, 8, 8, 11, 12, 12, 12, 15) +
                   __builtin_shufflevector(parts, parts, 1, 1, 1, 3, 5, 5, 5, 7, 9, 9, 9, 11, 13, 13, 13, 15) +
                   __builtin_shufflevector(parts, parts, 2, 2, 2, 3, 6, 6, 6, 7, 10, 10, 10, 11, 14, 14, 14, 15);
  return sum + (pixels & (kAlphaLanes * 257));
}

// Four source pixels, not premultiplied, over four of the target, which are.
INLINE Wide Blend(Wide source, Wide target, bool additive) {
  const Wide alpha = Alphas(source);
  const Wide weighted = (source | kAlphaLanes) * alpha;
  if (!additive) return Over255(weighted + target * (255 - alpha));
  const Wide sum = (Over255(weighted) & ~(kAlphaLanes * 257)) + target;
  return sum > 255 ? Wide{} + 255 : sum;
}

INLINE void Put(std::uint32_t* target, Bytes source, const Mode& mode, Wide color) {
  std::uint64_t halves[2];
  std::memcpy(halves, &source, 16);
  constexpr std::uint64_t kAlphas = 0xff000000ff000000;
  if (!((halves[0] | halves[1]) & kAlphas)) return;
  if (mode.Plain() && !mode.additive && (halves[0] & halves[1] & kAlphas) == kAlphas) {
    std::memcpy(target, &source, 16);
    return;
  }
  Wide pixels = Widen(source);
  if (mode.gray) pixels = Gray(pixels);
  if (mode.color != 0xffffffff) pixels = Over255(pixels * color);
  Bytes under;
  std::memcpy(&under, target, 16);
  under = Narrow(Blend(pixels, Widen(under), mode.additive));
  std::memcpy(target, &under, 16);
}

// A row of source pixels onto the target.
INLINE void PutRow(std::uint32_t* target, const std::uint32_t* source, int count, const Mode& mode, Wide color) {
  for (; count >= 4; count -= 4, target += 4, source += 4) {
    Bytes pixels;
    std::memcpy(&pixels, source, 16);
    Put(target, pixels, mode, color);
  }
  if (!count) return;
  std::uint32_t in[4] = {}, out[4] = {};
  const auto size = static_cast<std::size_t>(count) * 4;
  std::memcpy(in, source, size);
  std::memcpy(out, target, size);
  Bytes pixels;
  std::memcpy(&pixels, in, 16);
  Put(out, pixels, mode, color);
  std::memcpy(target, out, size);
}

// A place between pixels: the one before it, the one after, and how far it is on the way, of 256.
struct Between {
  int before, after;
  std::uint16_t part;
};
INLINE Between Find(float at, int low, int high) {
  const float place = std::clamp(at - 0.5f, static_cast<float>(low), static_cast<float>(high - 1));
  const int before = static_cast<int>(place);
  return {before, std::min(before + 1, high - 1),
          static_cast<std::uint16_t>((place - static_cast<float>(before)) * 256)};
}

// Two channels at a time, each with 16 bits of room; `part` is of 256.
INLINE std::uint32_t Mix(std::uint32_t a, std::uint32_t b, std::uint32_t part) {
  constexpr std::uint32_t kEven = 0x00ff00ff;
  const std::uint32_t even = ((a & kEven) * (256 - part) + (b & kEven) * part) >> 8 & kEven;
  const std::uint32_t odd = ((a >> 8 & kEven) * (256 - part) + (b >> 8 & kEven) * part) & ~kEven;
  return even | odd;
}

struct Area {
  int left, top, right, bottom;
};

struct Target {
  std::uint32_t* pixels;
  int width;
  std::uint32_t* Row(int y) const { return pixels + static_cast<std::ptrdiff_t>(y) * width; }
};

int Pixel(float edge) { return static_cast<int>(std::ceil(edge - 0.5f)); }  // the first whose middle lies past the edge

// Pixels between two rows.
INLINE void MixRows(std::uint32_t* to, const std::uint32_t* above, const std::uint32_t* below, int count,
                    std::uint16_t part) {
  int x = 0;
  for (; x + 4 <= count; x += 4) {
    Bytes a, b;
    std::memcpy(&a, above + x, 16);
    std::memcpy(&b, below + x, 16);
    a = Narrow((Widen(a) * static_cast<std::uint16_t>(256 - part) + Widen(b) * part) >> 8);
    std::memcpy(to + x, &a, 16);
  }
  for (; x < count; ++x) to[x] = Mix(above[x], below[x], part);
}

// Pixels between those of a row. `columns` tells the one before each, `parts` how far it is to the next, for every
// channel; both are filled up to a whole number of fours.
INLINE void MixAlong(std::uint32_t* to, const std::uint32_t* from, const int* columns, const std::uint16_t* parts,
                     int count) {
  for (int x = 0; x < count; x += 4) {
    const int* c = columns + x;
    const Words before{from[c[0]], from[c[1]], from[c[2]], from[c[3]]};
    const Words after{from[c[0] + 1], from[c[1] + 1], from[c[2] + 1], from[c[3] + 1]};
    Wide part;
    std::memcpy(&part, parts + x * 4, 32);
    const Bytes mixed = Narrow(
        (Widen(reinterpret_cast<Bytes>(before)) * (256 - part) + Widen(reinterpret_cast<Bytes>(after)) * part) >> 8);
    std::memcpy(to + x, &mixed, 16);
  }
}

struct Scratch {
  std::vector<std::uint32_t> row, line;
  std::vector<int> columns;
  std::vector<std::uint16_t> parts;
};
thread_local Scratch scratch;

INLINE void FillUpright(const Target& target, const Area& clip, const Texture* texture, const Vertex& from,
                        const Vertex& to, const Mode& mode) {
  const Area area{std::max(clip.left, Pixel(std::min(from.position.x, to.position.x))),
                  std::max(clip.top, Pixel(std::min(from.position.y, to.position.y))),
                  std::min(clip.right, Pixel(std::max(from.position.x, to.position.x))),
                  std::min(clip.bottom, Pixel(std::max(from.position.y, to.position.y)))};
  const int count = area.right - area.left;
  if (count <= 0 || area.top >= area.bottom) return;
  const Wide color = Spread(mode.color);
  auto& row = scratch.row;
  row.assign(static_cast<std::size_t>(count), mode.color);
  if (!texture) {
    for (int y = area.top; y < area.bottom; ++y)
      PutRow(target.Row(y) + area.left, row.data(), count, {.additive = mode.additive}, color);
    return;
  }

  const auto width = static_cast<float>(texture->width), height = static_cast<float>(texture->height);
  const float stepX = (to.uv.x - from.uv.x) * width / (to.position.x - from.position.x);
  const float stepY = (to.uv.y - from.uv.y) * height / (to.position.y - from.position.y);
  auto u = [&](int x) { return from.uv.x * width + (static_cast<float>(x) + 0.5f - from.position.x) * stepX; };
  auto v = [&](int y) { return from.uv.y * height + (static_cast<float>(y) + 0.5f - from.position.y) * stepY; };
  auto texels = [&](int y) { return texture->pixels.data() + static_cast<std::ptrdiff_t>(y) * texture->width; };
  auto middle = [](float at) { return std::abs(at - std::floor(at) - 0.5f) < 0.02f; };

  if (std::abs(stepX - 1) < 1e-4f && std::abs(stepY - 1) < 1e-4f && middle(u(area.left)) && middle(v(area.top))) {
    const int x = static_cast<int>(std::floor(u(area.left))), y = static_cast<int>(std::floor(v(area.top)));
    if (x < 0 || y < 0 || x + count > texture->width || y + area.bottom - area.top > texture->height) return;
    for (int line = area.top; line < area.bottom; ++line)
      PutRow(target.Row(line) + area.left, texels(y + line - area.top) + x, count, mode, color);
    return;
  }

  // Never mixes in what lies beside this part of the texture.
  auto range = [](float a, float b, int size) {
    const int low = std::clamp(static_cast<int>(std::floor(std::min(a, b) + 0.01f)), 0, size - 1);
    return std::pair(low, std::clamp(static_cast<int>(std::ceil(std::max(a, b) - 0.01f)), low + 1, size));
  };
  const auto [left, right] = range(from.uv.x * width, to.uv.x * width, texture->width);
  const auto [top, bottom] = range(from.uv.y * height, to.uv.y * height, texture->height);
  const int first = Find(u(stepX > 0 ? area.left : area.right - 1), left, right).before;
  const int last = Find(u(stepX > 0 ? area.right - 1 : area.left), left, right).after;
  const auto fours = static_cast<std::size_t>(count + 3) / 4 * 4;
  row.resize(fours);
  scratch.columns.assign(fours, 0);
  scratch.parts.assign(fours * 4, 0);
  for (int x = 0; x < count; ++x) {
    const auto at = Find(u(area.left + x), left, right);
    scratch.columns[static_cast<std::size_t>(x)] = at.before - first;
    std::fill_n(scratch.parts.begin() + x * 4, 4, at.part);
  }
  const bool asWide = stepX == 1 && middle(u(area.left));  // only its height changes
  // Each line is mixed from two of the texture first, and then along itself.
  auto& line = scratch.line;
  line.resize(static_cast<std::size_t>(last - first + 2));
  for (int y = area.top; y < area.bottom; ++y) {
    const auto at = Find(v(y), top, bottom);
    const auto *above = texels(at.before) + first, *below = texels(at.after) + first;
    MixRows(line.data(), above, below, last - first + 1, at.part);
    line.back() = line[line.size() - 2];
    if (!asWide) MixAlong(row.data(), line.data(), scratch.columns.data(), scratch.parts.data(), count);
    PutRow(target.Row(y) + area.left, asWide ? line.data() : row.data(), count, mode, color);
  }
}

std::uint32_t MixColors(const Vertex* corners, const float* weights) {
  std::uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    float sum = 0.5f;
    for (int i = 0; i < 3; ++i) sum += static_cast<float>(corners[i].color >> shift & 0xff) * weights[i];
    mixed |= static_cast<std::uint32_t>(std::clamp(sum, 0.0f, 255.0f)) << shift;
  }
  return mixed;
}

INLINE void FillTriangle(const Target& target, const Area& clip, const Texture* texture, const Vertex* corners,
                         const Mode& mode) {
  const Vec2 a = corners[0].position, b = corners[1].position, c = corners[2].position;
  const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
  if (!(std::abs(area) > 1e-6f)) return;
  const int top = std::max(clip.top, Pixel(std::min({a.y, b.y, c.y})));
  const int bottom = std::min(clip.bottom, Pixel(std::max({a.y, b.y, c.y})));
  const bool even = corners[0].color == corners[1].color && corners[1].color == corners[2].color;
  const Mode inner{even ? corners[0].color : 0xffffffff, mode.gray, mode.additive};
  const Wide color = Spread(inner.color);
  const int width = texture ? texture->width : 1, height = texture ? texture->height : 1;

  auto& row = scratch.row;
  for (int y = top; y < bottom; ++y) {
    const float line = static_cast<float>(y) + 0.5f;
    float from = 1e9f, to = -1e9f;
    for (int i = 0; i < 3; ++i) {
      // Both triangles at an edge reckon it from its upper end, so that no pixel is missed or drawn twice.
      Vec2 upper = corners[i].position, lower = corners[(i + 1) % 3].position;
      if (upper.y > lower.y || (upper.y == lower.y && upper.x > lower.x)) std::swap(upper, lower);
      if (line < upper.y || line >= lower.y) continue;
      const float x = upper.x + (lower.x - upper.x) * (line - upper.y) / (lower.y - upper.y);
      from = std::min(from, x);
      to = std::max(to, x);
    }
    if (from > to) continue;
    const int left = std::max(clip.left, Pixel(from)), right = std::min(clip.right, Pixel(to));
    if (left >= right) continue;
    row.resize(static_cast<std::size_t>(right - left));
    for (int x = left; x < right; ++x) {
      const Vec2 p{static_cast<float>(x) + 0.5f, line};
      float weights[3];
      weights[1] = ((p.x - a.x) * (c.y - a.y) - (c.x - a.x) * (p.y - a.y)) / area;
      weights[2] = ((b.x - a.x) * (p.y - a.y) - (p.x - a.x) * (b.y - a.y)) / area;
      weights[0] = 1 - weights[1] - weights[2];
      std::uint32_t pixel = 0xffffffff;
      if (texture) {
        const Vec2 uv = corners[0].uv * weights[0] + corners[1].uv * weights[1] + corners[2].uv * weights[2];
        const auto column = Find(uv.x * static_cast<float>(width), 0, width);
        const auto at = Find(uv.y * static_cast<float>(height), 0, height);
        auto* texels = texture->pixels.data();
        const auto *above = texels + static_cast<std::ptrdiff_t>(at.before) * width,
                   *below = texels + static_cast<std::ptrdiff_t>(at.after) * width;
        pixel = Mix(Mix(above[column.before], above[column.after], column.part),
                    Mix(below[column.before], below[column.after], column.part), at.part);
      }
      if (!even) {
        const auto mixed = MixColors(corners, weights);
        std::uint32_t product = 0;
        for (int shift = 0; shift < 32; shift += 8)
          product |= ((pixel >> shift & 0xff) * (mixed >> shift & 0xff) + 127) / 255 << shift;
        pixel = product;
      }
      row[static_cast<std::size_t>(x - left)] = pixel;
    }
    PutRow(target.Row(y) + left, row.data(), right - left, inner, color);
  }
}

// Two triangles as Painter::Quad makes them, upright and of one colour.
bool Upright(const Vertex* quad, const std::uint32_t* indices) {
  const auto first = indices[0];
  if (indices[1] != first + 1 || indices[2] != first + 2 || indices[3] != first || indices[4] != first + 2 ||
      indices[5] != first + 3)
    return false;
  const auto &a = quad[0], &b = quad[1], &c = quad[2], &d = quad[3];
  return a.position.y == b.position.y && b.position.x == c.position.x && c.position.y == d.position.y &&
         d.position.x == a.position.x && a.uv.y == b.uv.y && b.uv.x == c.uv.x && c.uv.y == d.uv.y && d.uv.x == a.uv.x &&
         a.color == b.color && b.color == c.color && c.color == d.color;
}

#ifndef __SANITIZE_THREAD__  // a program of the thread sanitizer can't start with such functions
__attribute__((target_clones("avx2", "default")))
#endif
void Fill(const DrawList& list, const Target& target, const Area& whole) {
  for (auto& command : list.commands) {
    const Area clip{std::max(whole.left, Pixel(command.clip.x)), std::max(whole.top, Pixel(command.clip.y)),
                    std::min(whole.right, Pixel(command.clip.x + command.clip.width)),
                    std::min(whole.bottom, Pixel(command.clip.y + command.clip.height))};
    if (clip.left >= clip.right || clip.top >= clip.bottom) continue;
    auto* texture = command.texture && !command.texture->pixels.empty() ? command.texture.get() : nullptr;
    const auto end = command.firstIndex + command.indexCount;
    for (auto i = command.firstIndex; i + 2 < end;) {
      const auto* indices = list.indices.data() + i;
      const auto* first = list.vertices.data() + indices[0];
      Mode mode{first->color, command.gray, command.additive};
      if (i + 5 < end && Upright(first, indices)) {
        FillUpright(target, clip, texture, first[0], first[2], mode);
        i += 6;
        continue;
      }
      const Vertex corners[3] = {*first, list.vertices[indices[1]], list.vertices[indices[2]]};
      FillTriangle(target, clip, texture, corners, mode);
      i += 3;
    }
  }
}

}  // namespace

void Renderer::Rasterise(const DrawList& list, Texture& target) {
  Fill(list, {target.pixels.data(), target.width}, {0, 0, target.width, target.height});
}

}  // namespace engine
