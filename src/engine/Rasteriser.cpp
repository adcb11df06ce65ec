// The software side of Renderer: triangles to pixels, eight at a time. Upright rectangles, which are nearly everything
// that a window shows, have a road of their own.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <optional>

#include "engine/Renderer.h"

namespace engine {

namespace {

#define INLINE inline __attribute__((always_inline))

// Pixels side by side, and the same memory in other measures.
constexpr int kLanes = 8;
using Pixels = std::uint32_t __attribute__((vector_size(32)));
using Wide = std::uint16_t __attribute__((vector_size(32)));
using Ints = std::int32_t __attribute__((vector_size(32)));
using Floats = float __attribute__((vector_size(32)));
using Pairs = std::uint64_t __attribute__((vector_size(32)));

INLINE Pixels Load(const std::uint32_t* from) {
  Pixels pixels;
  std::memcpy(&pixels, from, sizeof pixels);
  return pixels;
}
INLINE void Store(std::uint32_t* to, Pixels pixels) { std::memcpy(to, &pixels, sizeof pixels); }

// Two channels apart from the other two, so that each has room to be multiplied.
struct Channels {
  Wide redBlue, greenAlpha;
};
INLINE Channels Apart(Pixels pixels) {
  return {reinterpret_cast<Wide>(pixels) & 0xff, reinterpret_cast<Wide>(pixels) >> 8};
}
INLINE Pixels Join(Channels channels) { return reinterpret_cast<Pixels>(channels.redBlue | channels.greenAlpha << 8); }
INLINE Wide Over255(Wide product) {
  product += 128;
  return (product + (product >> 8)) >> 8;
}

struct Mode {
  std::uint32_t color = 0xffffffff;
  bool gray = false, additive = false;
};

INLINE Pixels Gray(Pixels pixels) {
  const Pixels light =
      ((pixels & 0xff) * 77 >> 8) + ((pixels >> 8 & 0xff) * 150 >> 8) + ((pixels >> 16 & 0xff) * 29 >> 8);
  return light | light << 8 | light << 16 | (pixels & 0xff000000);
}

INLINE Pixels Multiply(Pixels pixels, std::uint32_t color) {
  const auto [redBlue, greenAlpha] = Apart(pixels);
  const auto by = Apart(Pixels{} + color);
  return Join({Over255(redBlue * by.redBlue), Over255(greenAlpha * by.greenAlpha)});
}

// Source pixels, not premultiplied, over those of the target, which are.
INLINE Pixels Blend(Pixels source, Pixels target, bool additive) {
  const Pixels alphas = source >> 24;
  const Wide alpha = reinterpret_cast<Wide>(alphas | alphas << 16);
  const auto over = Apart(source | 0xff000000), under = Apart(target);
  if (!additive)
    return Join({Over255(over.redBlue * alpha + under.redBlue * (255 - alpha)),
                 Over255(over.greenAlpha * alpha + under.greenAlpha * (255 - alpha))});
  auto add = [](Wide a, Wide b) { return a + b > 255 ? Wide{} + 255 : a + b; };
  const auto light = Apart(Join({Over255(over.redBlue * alpha), Over255(over.greenAlpha * alpha)}) & 0x00ffffff);
  return Join({add(light.redBlue, under.redBlue), add(light.greenAlpha, under.greenAlpha)});
}

constexpr std::uint64_t kAlphas = 0xff000000ff000000;
INLINE bool AllClear(Pixels pixels) {
  const auto pairs = reinterpret_cast<Pairs>(pixels);
  const auto folded = __builtin_shufflevector(pairs, pairs, 0, 1) | __builtin_shufflevector(pairs, pairs, 2, 3);
  return !((folded[0] | folded[1]) & kAlphas);
}
INLINE bool AllSolid(Pixels pixels) { return AllClear(~pixels); }

INLINE void Put(std::uint32_t* target, Pixels pixels, Mode mode) {
  if (mode.gray) pixels = Gray(pixels);
  if (mode.color != 0xffffffff) pixels = Multiply(pixels, mode.color);
  if (!mode.additive && AllSolid(pixels))
    Store(target, pixels);
  else if (!AllClear(pixels))
    Store(target, Blend(pixels, Load(target), mode.additive));
}

// A row of source pixels onto the target.
INLINE void PutRow(std::uint32_t* target, const std::uint32_t* source, int count, Mode mode) {
  for (; count >= kLanes; count -= kLanes, target += kLanes, source += kLanes) Put(target, Load(source), mode);
  if (!count) return;
  std::uint32_t in[kLanes] = {}, out[kLanes] = {};
  const auto size = static_cast<std::size_t>(count) * 4;
  std::memcpy(in, source, size);
  std::memcpy(out, target, size);
  Put(out, Load(in), mode);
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
  bool Empty() const { return left >= right || top >= bottom; }
  Area Intersection(const Area& other) const {
    return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
            std::min(bottom, other.bottom)};
  }
};

struct Target {
  std::uint32_t* pixels;
  int width;
  std::uint32_t* Row(int y) const { return pixels + static_cast<std::ptrdiff_t>(y) * width; }
};

int Pixel(float edge) { return static_cast<int>(std::ceil(edge - 0.5f)); }  // the first whose middle lies past the edge

// The pixels of an upright rectangle, given by its corners.
Area PixelsOf(Vec2 a, Vec2 b) {
  return {Pixel(std::min(a.x, b.x)), Pixel(std::min(a.y, b.y)), Pixel(std::max(a.x, b.x)), Pixel(std::max(a.y, b.y))};
}

// The part of a texture that an upright rectangle shows. Nothing beside it is ever mixed in.
Area Texels(const Texture& texture, Vec2 a, Vec2 b) {
  auto range = [](float a, float b, int size) {
    const auto all = static_cast<float>(size);
    const int low = std::clamp(static_cast<int>(std::floor(std::min(a, b) * all + 0.01f)), 0, size - 1);
    return std::pair(low, std::clamp(static_cast<int>(std::ceil(std::max(a, b) * all - 0.01f)), low + 1, size));
  };
  const auto [left, right] = range(a.x, b.x, texture.width);
  const auto [top, bottom] = range(a.y, b.y, texture.height);
  return {left, top, right, bottom};
}

// Has the next row on its way from memory while this one is drawn.
INLINE void Fetch(const std::uint32_t* row, int count) {
  constexpr int kLine = 16;  // of the cache, in pixels
  for (int x = 0; x < count; x += kLine) __builtin_prefetch(row + x);
}

// The colour of a part that has but one, such as the middle of a panel.
std::optional<std::uint32_t> OnlyColor(const Texture& texture, const Area& part) {
  const auto* row = texture.pixels.data() + static_cast<std::ptrdiff_t>(part.top) * texture.width;
  const auto color = row[part.left];
  for (int y = part.top; y < part.bottom; ++y, row += texture.width)
    for (int x = part.left; x < part.right; ++x)
      if (row[x] != color) return {};
  return color;
}

// Pixels between others; `part`, of 256, tells how far they are from the first to the second.
INLINE Pixels Mix(Pixels a, Pixels b, Wide part) {
  const auto first = Apart(a), second = Apart(b);
  return Join({(first.redBlue * 256 + (second.redBlue - first.redBlue) * part) >> 8,
               (first.greenAlpha * 256 + (second.greenAlpha - first.greenAlpha) * part) >> 8});
}

// Pixels between two rows.
INLINE void MixRows(std::uint32_t* to, const std::uint32_t* above, const std::uint32_t* below, int count,
                    std::uint16_t part) {
  if (count < kLanes)
    for (int x = 0; x < count; ++x) to[x] = Mix(above[x], below[x], part);
  else
    for (int next = 0; next < count; next += kLanes) {
      const int x = std::min(next, count - kLanes);  // the last eight overlap those before
      Store(to + x, Mix(Load(above + x), Load(below + x), Wide{} + part));
    }
}

// Where eight pixels side by side lie in a row of a texture.
struct Reach {
  int first;                     // the leftmost texel that they take
  std::uint32_t before[kLanes];  // counted from there
  std::uint32_t parts[kLanes];   // how far it is to the next, for both halves of a pixel
};

struct Scratch {
  std::vector<std::uint32_t> row, line;
  std::vector<Reach> reaches;
};
thread_local Scratch scratch;

// Pixels between those of a row, onto the target. `span` is more than any of `before`: up to 16, the texels are picked
// within registers, and those of a clear stretch aren't mixed at all.
INLINE void PutAlong(std::uint32_t* target, const std::uint32_t* line, const Reach* reach, int count, int span,
                     std::array<const std::uint32_t*, 2> nextRows, Mode mode) {
  for (; count > 0; count -= kLanes, target += kLanes, ++reach) {
    for (auto* row : nextRows) __builtin_prefetch(row + reach->first);
    const auto* from = line + reach->first;
    const Pixels which = Load(reach->before);
    Pixels before, after;
    if (span <= kLanes) {
      before = __builtin_shuffle(Load(from), which);
      after = __builtin_shuffle(Load(from + 1), which);
    } else if (span <= 2 * kLanes) {
      before = __builtin_shuffle(Load(from), Load(from + kLanes), which);
      after = __builtin_shuffle(Load(from + 1), Load(from + 1 + kLanes), which);
    } else {
      before = after = Pixels{};
      for (int i = 0; i < kLanes; ++i) before[i] = from[which[i]], after[i] = from[which[i] + 1];
    }
    if (AllClear(before | after)) continue;
    const auto mixed = Mix(before, after, reinterpret_cast<Wide>(Load(reach->parts)));
    if (count >= kLanes) {
      Put(target, mixed, mode);
    } else {
      std::uint32_t rest[kLanes];
      Store(rest, mixed);
      PutRow(target, rest, count, mode);
    }
  }
}

INLINE void FillUpright(const Target& target, const Area& clip, const Texture* texture, const Vertex& from,
                        const Vertex& to, Mode mode) {
  const Area area = clip.Intersection(PixelsOf(from.position, to.position));
  if (area.Empty()) return;
  const int count = area.right - area.left;
  auto& row = scratch.row;
  const Area part = texture ? Texels(*texture, from.uv, to.uv) : Area{};
  if (const auto color = texture ? OnlyColor(*texture, part) : std::optional(0xffffffff)) {
    row.assign(static_cast<std::size_t>(count), *color);
    for (int y = area.top; y < area.bottom; ++y) PutRow(target.Row(y) + area.left, row.data(), count, mode);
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
    for (int line = 0; line < area.bottom - area.top; ++line) {
      Fetch(texels(std::min(y + line + 1, texture->height - 1)) + x, count);
      PutRow(target.Row(area.top + line) + area.left, texels(y + line) + x, count, mode);
    }
    return;
  }

  const auto [left, top, right, bottom] = part;
  const int first = Find(u(stepX > 0 ? area.left : area.right - 1), left, right).before;
  const int last = Find(u(stepX > 0 ? area.right - 1 : area.left), left, right).after;
  auto& reaches = scratch.reaches;
  reaches.resize(static_cast<std::size_t>(count + kLanes - 1) / kLanes);
  int span = 0;
  for (int x = area.left; auto& reach : reaches) {
    Between places[kLanes];
    for (auto& place : places) place = Find(u(std::min(x++, area.right - 1)), left, right);
    const auto [low, high] = std::minmax(places[0].before, places[kLanes - 1].before);
    reach.first = low - first;
    span = std::max(span, high - low + 1);
    for (int i = 0; i < kLanes; ++i) {
      reach.before[i] = static_cast<std::uint32_t>(places[i].before - low);
      reach.parts[i] = places[i].part * 0x00010001u;
    }
  }
  const bool asWide = stepX == 1 && middle(u(area.left));  // only its height changes
  // Each line is mixed from two of the texture first, and then along itself.
  const int length = last - first + 1;
  scratch.line.resize(static_cast<std::size_t>(std::max(length, count) + 2 * kLanes + 1));
  auto* line = scratch.line.data();
  for (int y = area.top; y < area.bottom; ++y) {
    const auto at = Find(v(y), top, bottom);
    const auto *above = texels(at.before) + first, *below = texels(at.after) + first;
    MixRows(line, above, below, length, at.part);
    line[length] = line[length - 1];
    if (asWide)
      PutRow(target.Row(y) + area.left, line, count, mode);
    else
      PutAlong(target.Row(y) + area.left, line, reaches.data(), count, span,
               {texels(std::min(at.after + 1, bottom - 1)) + first, texels(std::min(at.after + 2, bottom - 1)) + first},
               mode);
  }
}

std::uint32_t MixColors(const Vertex* corners, Vec2 secondAndThird) {
  const float weights[] = {1 - secondAndThird.x - secondAndThird.y, secondAndThird.x, secondAndThird.y};
  std::uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    float sum = 0.5f;
    for (int i = 0; i < 3; ++i) sum += static_cast<float>(corners[i].color >> shift & 0xff) * weights[i];
    mixed |= static_cast<std::uint32_t>(std::clamp(sum, 0.0f, 255.0f)) << shift;
  }
  return mixed;
}

// Places between the middles of a texture's pixels, in 256ths.
INLINE Ints Fixed(Floats at, int size) {
  const Floats place = (at - 0.5f) * 256, last = Floats{} + static_cast<float>((size - 1) * 256);
  return __builtin_convertvector(place > 0 ? (place < last ? place : last) : Floats{}, Ints);
}

INLINE Pixels Gather(const std::uint32_t* texels, Ints at) {
  return Pixels{texels[at[0]], texels[at[1]], texels[at[2]], texels[at[3]],
                texels[at[4]], texels[at[5]], texels[at[6]], texels[at[7]]};
}

// The texels along a slanting line, from `from` on in steps of `step`, both in pixels of the texture. `row` has room
// for a last whole eight.
INLINE void SampleAlong(std::uint32_t* row, int count, const Texture& texture, Vec2 from, Vec2 step) {
  const Floats lanes{0, 1, 2, 3, 4, 5, 6, 7};
  const auto* texels = texture.pixels.data();
  for (int x = 0; x < count; x += kLanes) {
    const Floats steps = lanes + static_cast<float>(x);
    const Ints u = Fixed(from.x + steps * step.x, texture.width), v = Fixed(from.y + steps * step.y, texture.height);
    const Ints above = (v >> 8) * texture.width + (u >> 8);
    const Ints below = above + (((v & 0xff) != 0) & texture.width);
    const Ints next = ((u & 0xff) != 0) & 1;
    const Pixels corners[] = {Gather(texels, above), Gather(texels, above + next), Gather(texels, below),
                              Gather(texels, below + next)};
    const auto across = reinterpret_cast<Wide>((u & 0xff) * 0x10001),
               down = reinterpret_cast<Wide>((v & 0xff) * 0x10001);
    Store(row + x, Mix(Mix(corners[0], corners[1], across), Mix(corners[2], corners[3], across), down));
  }
}

INLINE void FillTriangle(const Target& target, const Area& clip, const Texture* texture, const Vertex* corners,
                         Mode mode) {
  const Vec2 a = corners[0].position, b = corners[1].position, c = corners[2].position;
  const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
  if (!(std::abs(area) > 1e-6f)) return;
  const int top = std::max(clip.top, Pixel(std::min({a.y, b.y, c.y})));
  const int bottom = std::min(clip.bottom, Pixel(std::max({a.y, b.y, c.y})));
  if (Pixel(std::max({a.x, b.x, c.x})) < clip.left || Pixel(std::min({a.x, b.x, c.x})) > clip.right) return;
  const bool even = corners[0].color == corners[1].color && corners[1].color == corners[2].color;
  const Mode inner{even ? corners[0].color : 0xffffffff, mode.gray, mode.additive};
  // How much of the second and the third corner a place has, and how far that leads on the texture.
  auto weightsAt = [&](Vec2 p) {
    return Vec2((p.x - a.x) * (c.y - a.y) - (c.x - a.x) * (p.y - a.y),
                (b.x - a.x) * (p.y - a.y) - (p.x - a.x) * (b.y - a.y)) /
           area;
  };
  const Vec2 weightStep = Vec2(c.y - a.y, a.y - b.y) / area;
  const Vec2 size = texture ? Vec2(static_cast<float>(texture->width), static_cast<float>(texture->height)) : Vec2();
  auto uvOf = [&](Vec2 weights) {
    return ((corners[1].uv - corners[0].uv) * weights.x + (corners[2].uv - corners[0].uv) * weights.y) * size;
  };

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
    const int count = right - left;
    row.resize(static_cast<std::size_t>(count + kLanes));
    const Vec2 weights = weightsAt({static_cast<float>(left) + 0.5f, line});
    if (texture)
      SampleAlong(row.data(), count, *texture, corners[0].uv * size + uvOf(weights), uvOf(weightStep));
    else
      std::ranges::fill(row, 0xffffffff);
    for (int x = 0; !even && x < count; ++x) {
      auto& pixel = row[static_cast<std::size_t>(x)];
      pixel = Multiply(Pixels{} + pixel, MixColors(corners, weights + weightStep * static_cast<float>(x)))[0];
    }
    PutRow(target.Row(y) + left, row.data(), count, inner);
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

#if defined(__x86_64__) && !defined(__SANITIZE_THREAD__)  // with it no program of that sanitizer starts
__attribute__((target_clones("avx2", "default")))
#endif
void Fill(const DrawList& list, const Target& target, const Area& whole) {
  for (auto& command : list.commands) {
    const Area clip = whole.Intersection(PixelsOf(command.clip.Min(), command.clip.Max()));
    if (clip.Empty()) continue;
    auto* texture = command.texture && !command.texture->pixels.empty() ? command.texture.get() : nullptr;
    const auto end = command.firstIndex + command.indexCount;
    for (auto i = command.firstIndex; i + 2 < end;) {
      const auto* indices = list.indices.data() + i;
      const auto* first = list.vertices.data() + indices[0];
      const Mode mode{first->color, command.gray && texture, command.additive};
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
