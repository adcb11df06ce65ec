// The software side of Renderer: triangles to pixels, eight at a time. Upright rectangles, which are nearly everything
// that a window shows, have a road of their own, and of them only what will be seen is drawn.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <optional>
#include <span>
#include <utility>

#include "engine/draw/Coverage.h"
#include "engine/draw/Renderer.h"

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
  int width, height;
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

// Has a later row on its way from memory while this one is drawn.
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

// Pixels between two rows, multiplied with a colour, which costs nothing here. Writes a whole eight at least.
INLINE void MixRows(std::uint32_t* to, const std::uint32_t* above, const std::uint32_t* below, int count,
                    std::uint16_t part, std::uint32_t color) {
  const auto [redBlue, greenAlpha] = Apart(Pixels{} + color);
  const Channels whole{redBlue + (redBlue >> 7), greenAlpha + (greenAlpha >> 7)};  // of 256
  const Channels lower{whole.redBlue * part >> 8, whole.greenAlpha * part >> 8};
  std::uint32_t few[2][kLanes] = {};
  if (count < kLanes) {
    std::copy_n(above, count, few[0]);
    std::copy_n(below, count, few[1]);
    above = few[0];
    below = few[1];
    count = kLanes;
  }
  for (int next = 0; next < count; next += kLanes) {
    const int x = std::min(next, count - kLanes);  // the last eight overlap those before
    const auto a = Apart(Load(above + x)), b = Apart(Load(below + x));
    Store(to + x,
          Join({(a.redBlue * whole.redBlue + (b.redBlue - a.redBlue) * lower.redBlue + 128) >> 8,
                (a.greenAlpha * whole.greenAlpha + (b.greenAlpha - a.greenAlpha) * lower.greenAlpha + 128) >> 8}));
  }
}

// How an upright rectangle lies on its texture.
struct Mapping {
  Mapping(const Texture& texture, const Vertex& from, const Vertex& to)
      : texture(texture),
        part(Texels(texture, from.uv, to.uv)),
        corner(from.position),
        start{from.uv.x * static_cast<float>(texture.width), from.uv.y * static_cast<float>(texture.height)},
        step{(to.uv.x - from.uv.x) * static_cast<float>(texture.width) / (to.position.x - from.position.x),
             (to.uv.y - from.uv.y) * static_cast<float>(texture.height) / (to.position.y - from.position.y)} {}

  INLINE float U(int x) const { return start.x + (static_cast<float>(x) + 0.5f - corner.x) * step.x; }
  INLINE float V(int y) const { return start.y + (static_cast<float>(y) + 0.5f - corner.y) * step.y; }
  INLINE Between Column(int x) const { return Find(U(x), part.left, part.right); }
  INLINE Between Line(int y) const { return Find(V(y), part.top, part.bottom); }
  INLINE const std::uint32_t* Row(int y) const {
    return texture.pixels.data() + static_cast<std::ptrdiff_t>(y) * texture.width;
  }

  const Texture& texture;
  Area part;
  Vec2 corner, start, step;
};

// A triangle, or two that make an upright rectangle.
struct Shape {
  enum Road { Triangle, Plain, AsItIs, Scaled };

  const DrawCommand* command;
  const std::uint32_t* indices;
  Area area;  // within its clip
  Road road;

  // Of a rectangle.
  std::optional<Mapping> mapping = {};
  std::size_t nextRun = 0, endOfRuns = 0;  // what is seen of it, from the top down
  std::uint32_t color = 0xffffffff;        // of a plain one
  std::size_t firstReach = 0;              // of a scaled one
  int span = 0;                            // the most texels that one of its reaches spans

  const Texture* Picture() const {
    return command->texture && !command->texture->pixels.empty() ? command->texture.get() : nullptr;
  }
};

// Where eight pixels side by side lie in a row of a texture.
struct Reach {
  int first;                     // the leftmost texel that they take
  std::uint32_t before[kLanes];  // counted from there
  std::uint32_t parts[kLanes];   // how far it is to the next, for both halves of a pixel
  std::uint32_t inside[kLanes];  // all bits, unless the pixel lies beside the rectangle
};

// The blocks of a texture that a column of tiles shows, as a mask over eight of them.
struct Blocks {
  int first;
  std::uint64_t mask;  // 0 when they are more
};

struct Scratch {
  std::vector<std::uint32_t> row, line;
  std::vector<Reach> reaches;
  std::vector<Shape> shapes;
  std::vector<Area> runs;
  std::vector<Blocks> blocks;
  std::vector<std::uint8_t> covered, band, tiles;
};
thread_local Scratch scratch;

// --- What will be seen ---

// The target is divided into tiles. From the front to the back, each rectangle keeps those in which it shows something
// and that nothing solid has covered yet.
constexpr int kTile = kLanes;
int Tiles(int pixels) { return (pixels + kTile - 1) / kTile; }

INLINE std::pair<int, int> BlocksBetween(Between a, Between b) {
  return {std::min(a.before, b.before) / Coverage::kBlock, std::max(a.after, b.after) / Coverage::kBlock};
}

// Finds the blocks of each column of tiles; gives the first and the last of all.
INLINE std::pair<int, int> FindBlocks(const Mapping& mapping, const Area& area) {
  const auto all = BlocksBetween(mapping.Column(area.left), mapping.Column(area.right - 1));
  scratch.blocks.clear();
  for (int x = area.left / kTile * kTile; x < area.right; x += kTile) {
    const auto [first, last] =
        BlocksBetween(mapping.Column(std::max(x, area.left)), mapping.Column(std::min(x + kTile, area.right) - 1));
    scratch.blocks.push_back({first - all.first, last - first < 8 ? ~std::uint64_t{} >> 8 * (7 - (last - first)) : 0});
  }
  return all;
}

// Tells each tile of a row what the blocks below it hold.
INLINE void Survey(Coverage& coverage, std::pair<int, int> columns, std::pair<int, int> rows, std::uint8_t* tiles) {
  constexpr std::uint64_t kEach = 0x0101010101010101;
  const int count = columns.second - columns.first + 1;
  scratch.band.assign(static_cast<std::size_t>(count + 8), 0);
  auto* band = scratch.band.data();
  for (int row = rows.first; row <= rows.second; ++row) {
    const auto* blocks = coverage.Row(row) + columns.first;
    for (int i = 0; i < count; ++i) band[i] |= blocks[i];
  }
  for (auto [first, mask] : scratch.blocks) {
    std::uint64_t held;
    std::memcpy(&held, band + first, sizeof held);
    held = mask ? held & mask : ~std::uint64_t{};
    *tiles++ =
        (held & kEach * Coverage::kPaint ? Coverage::kPaint : 0) | (held & kEach * Coverage::kGap ? Coverage::kGap : 0);
  }
}

// Adds the runs of a row of tiles that are seen, and covers the tiles that it fills.
INLINE void Claim(const Target& target, const Area& row, std::uint8_t* tiles, bool isOpaque) {
  const int first = row.left / kTile, count = Tiles(row.right) - first;
  auto* covered = scratch.covered.data() + row.top / kTile * Tiles(target.width) + first;
  for (int i = 0; i < count; ++i) {
    const int begin = i;
    while (i < count && tiles[i] & Coverage::kPaint & ~covered[i]) ++i;
    if (i > begin)
      scratch.runs.push_back(row.Intersection({(first + begin) * kTile, row.top, (first + i) * kTile, row.bottom}));
  }
  if (!isOpaque || row.top % kTile || (row.bottom % kTile && row.bottom < target.height)) return;
  if (row.left % kTile) tiles[0] |= Coverage::kGap;
  if (row.right % kTile && row.right < target.width) tiles[count - 1] |= Coverage::kGap;
  for (int i = 0; i < count; ++i) covered[i] |= tiles[i] == Coverage::kPaint;
}

INLINE void FindRuns(const Target& target, Shape& shape, std::uint32_t color) {
  const auto area = shape.area;
  const auto& mapping = shape.mapping;
  auto* coverage = mapping ? Coverage::Of(shape.command->texture) : nullptr;
  const bool isOpaque = color >> 24 == 255 && !shape.command->additive && (coverage || !mapping);
  const auto columns = coverage ? FindBlocks(*mapping, area) : std::pair(0, 0);
  scratch.tiles.assign(static_cast<std::size_t>(Tiles(area.right) - area.left / kTile), Coverage::kPaint);
  shape.nextRun = scratch.runs.size();
  for (int y = area.top / kTile * kTile; y < area.bottom; y += kTile) {
    const auto row = area.Intersection({area.left, y, area.right, y + kTile});
    if (coverage)
      Survey(*coverage, columns, BlocksBetween(mapping->Line(row.top), mapping->Line(row.bottom - 1)),
             scratch.tiles.data());
    Claim(target, row, scratch.tiles.data(), isOpaque);
  }
  shape.endOfRuns = scratch.runs.size();
}

// --- Upright rectangles ---

// For each lane, the pixel that `which` names: of one row of lanes, or of two in succession.
#ifdef __clang__
INLINE Pixels Pick(Pixels low, Pixels high, Pixels which) {
  Pixels picked{};
  for (int i = 0; i < kLanes; ++i) picked[i] = (which[i] & kLanes ? high : low)[which[i] % kLanes];
  return picked;
}
INLINE Pixels Pick(Pixels all, Pixels which) { return Pick(all, all, which); }
#else
INLINE Pixels Pick(Pixels low, Pixels high, Pixels which) { return __builtin_shuffle(low, high, which); }
INLINE Pixels Pick(Pixels all, Pixels which) { return __builtin_shuffle(all, which); }
#endif

// Pixels between those of a row, onto the target, which has `room` of them left. `span` is more than any of `before`:
// up to 16, the texels are picked within registers.
INLINE void PutAlong(std::uint32_t* target, int room, const std::uint32_t* line, std::span<const Reach> reaches,
                     int span, std::array<const std::uint32_t*, 2> nextRows, Mode mode) {
  for (auto& reach : reaches) {
    for (auto* row : nextRows) __builtin_prefetch(row + reach.first);
    const auto* from = line + reach.first;
    const Pixels which = Load(reach.before);
    Pixels before, after;
    if (span <= kLanes) {
      before = Pick(Load(from), which);
      after = Pick(Load(from + 1), which);
    } else if (span <= 2 * kLanes) {
      before = Pick(Load(from), Load(from + kLanes), which);
      after = Pick(Load(from + 1), Load(from + 1 + kLanes), which);
    } else {
      before = after = Pixels{};
      for (int i = 0; i < kLanes; ++i) {
        before[i] = from[which[i]];
        after[i] = from[which[i] + 1];
      }
    }
    const auto mixed = Mix(before, after, reinterpret_cast<Wide>(Load(reach.parts))) & Load(reach.inside);
    if (room >= kLanes) {
      Put(target, mixed, mode);
    } else {
      std::uint32_t rest[kLanes];
      Store(rest, mixed);
      PutRow(target, rest, room, mode);
    }
    target += kLanes;
    room -= kLanes;
  }
}

// One for each column of tiles.
INLINE void FindReaches(Shape& shape) {
  const auto area = shape.area;
  shape.firstReach = scratch.reaches.size();
  for (int x = area.left / kTile * kTile; x < area.right;) {
    Between places[kLanes];
    for (int i = 0; i < kLanes; ++i) places[i] = shape.mapping->Column(std::clamp(x + i, area.left, area.right - 1));
    const auto [low, high] = std::minmax(places[0].before, places[kLanes - 1].before);
    auto& reach = scratch.reaches.emplace_back(Reach{low});
    shape.span = std::max(shape.span, high - low + 1);
    for (int i = 0; i < kLanes; ++i, ++x) {
      reach.before[i] = static_cast<std::uint32_t>(places[i].before - low);
      reach.parts[i] = places[i].part * 0x00010001u;
      reach.inside[i] = x >= area.left && x < area.right ? 0xffffffff : 0;
    }
  }
  scratch.line.resize(
      std::max(scratch.line.size(), static_cast<std::size_t>(shape.mapping->part.right + 2 * kLanes + 1)));
}

INLINE void ChooseRoad(Shape& shape) {
  if (!shape.mapping || shape.nextRun == shape.endOfRuns) return;
  const auto& mapping = *shape.mapping;
  const auto& area = shape.area;
  const auto fits = [](float step, float first, float last, int size) {
    return std::abs(step - 1) < 1e-4f && std::abs(first - std::floor(first) - 0.5f) < 0.02f && first > 0 &&
           last < static_cast<float>(size);
  };
  if (const auto color = OnlyColor(mapping.texture, mapping.part)) {
    shape.color = *color;
  } else if (fits(mapping.step.x, mapping.U(area.left), mapping.U(area.right - 1), mapping.texture.width) &&
             fits(mapping.step.y, mapping.V(area.top), mapping.V(area.bottom - 1), mapping.texture.height)) {
    shape.road = Shape::AsItIs;
  } else {
    shape.road = Shape::Scaled;
    FindReaches(shape);
  }
}

// Each line is mixed from two of the texture first, and then along itself.
INLINE void FillScaled(const Target& target, const Shape& shape, const Area& run, Mode mode) {
  const auto mapping = *shape.mapping;
  const int tile = run.left / kTile, x = tile * kTile;
  const std::span<const Reach> reaches(scratch.reaches.data() + shape.firstReach + tile - shape.area.left / kTile,
                                       static_cast<std::size_t>(Tiles(run.right) - tile));
  const auto [low, high] = std::minmax({reaches.front().first, reaches.back().first});
  const int count = std::min(high + shape.span + 1, mapping.part.right) - low;
  const auto ahead = [&](int y) { return mapping.Row(std::min(y + kTile, mapping.part.bottom - 1)); };
  auto* line = scratch.line.data();
  const auto color = std::exchange(mode.color, 0xffffffff);
  for (int y = run.top; y < run.bottom; ++y) {
    const auto at = mapping.Line(y);
    MixRows(line + low, mapping.Row(at.before) + low, mapping.Row(at.after) + low, count, at.part, color);
    PutAlong(target.Row(y) + x, target.width - x, line, reaches, shape.span, {ahead(at.before), ahead(at.after)}, mode);
  }
}

// A texel is a pixel.
INLINE void FillAsItIs(const Target& target, const Shape& shape, const Area& run, Mode mode) {
  const auto& mapping = *shape.mapping;
  const int x = static_cast<int>(mapping.U(shape.area.left)) + run.left - shape.area.left;
  const int down = static_cast<int>(mapping.V(shape.area.top)) - shape.area.top;
  for (int y = run.top; y < run.bottom; ++y) {
    Fetch(mapping.Row(std::min(y + down + 2, mapping.texture.height - 1)) + x, run.right - run.left);
    PutRow(target.Row(y) + run.left, mapping.Row(y + down) + x, run.right - run.left, mode);
  }
}

INLINE void FillPlain(const Target& target, const Area& run, std::uint32_t color, Mode mode) {
  scratch.row.assign(static_cast<std::size_t>(run.right - run.left), color);
  for (int y = run.top; y < run.bottom; ++y)
    PutRow(target.Row(y) + run.left, scratch.row.data(), run.right - run.left, mode);
}

// Goes on from where it has stopped.
INLINE void FillUpright(const Target& target, Shape& shape, int bottom, Mode mode) {
  for (; shape.nextRun < shape.endOfRuns && scratch.runs[shape.nextRun].top < bottom; ++shape.nextRun) {
    const auto run = scratch.runs[shape.nextRun];
    if (shape.road == Shape::Scaled)
      FillScaled(target, shape, run, mode);
    else if (shape.road == Shape::AsItIs)
      FillAsItIs(target, shape, run, mode);
    else
      FillPlain(target, run, shape.color, mode);
  }
}

// --- Any other shape ---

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
  for (int y = clip.top; y < clip.bottom; ++y) {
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

void FindShapes(const DrawList& list, const Area& whole) {
  for (auto& command : list.commands) {
    const Area clip = whole.Intersection(PixelsOf(command.clip.Min(), command.clip.Max()));
    const auto end = clip.Empty() ? 0 : command.firstIndex + command.indexCount;
    for (auto i = command.firstIndex; i + 2 < end;) {
      const auto* indices = list.indices.data() + i;
      const auto &a = list.vertices[indices[0]], &b = list.vertices[indices[1]], &c = list.vertices[indices[2]];
      const bool upright = i + 5 < end && Upright(&a, indices);
      i += upright ? 6 : 3;
      const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
      const auto [top, bottom] = std::minmax({a.position.y, b.position.y, c.position.y});
      const auto area = clip.Intersection(PixelsOf({left, top}, {right, bottom}));
      if (area.Empty()) continue;
      auto& shape =
          scratch.shapes.emplace_back(Shape{&command, indices, area, upright ? Shape::Plain : Shape::Triangle});
      if (upright && shape.Picture()) shape.mapping.emplace(*shape.Picture(), a, c);
    }
  }
}

// The picture is finished band by band, so that the pixels under a sprite are still in the cache.
#if defined(__x86_64__) && !defined(THREAD_SANITIZER)  // with clones no program of that sanitizer starts
__attribute__((target_clones("arch=x86-64-v4", "avx2", "default")))
#endif
void Fill(const DrawList& list, const Target& target) {
  constexpr int kBand = 8 * kTile;
  scratch.shapes.clear();
  scratch.runs.clear();
  scratch.reaches.clear();
  scratch.covered.assign(static_cast<std::size_t>(Tiles(target.width) * Tiles(target.height)), false);
  FindShapes(list, {0, 0, target.width, target.height});
  const auto* vertices = list.vertices.data();
  for (auto shape = scratch.shapes.rbegin(); shape != scratch.shapes.rend(); ++shape) {
    if (shape->road == Shape::Triangle) continue;
    FindRuns(target, *shape, vertices[shape->indices[0]].color);
    ChooseRoad(*shape);
  }

  for (Area band{0, 0, target.width, kBand}; band.top < target.height; band.top += kBand, band.bottom += kBand)
    for (auto& shape : scratch.shapes) {
      if (shape.area.top >= band.bottom || shape.area.bottom <= band.top) continue;
      const Vertex corners[3] = {vertices[shape.indices[0]], vertices[shape.indices[1]], vertices[shape.indices[2]]};
      const Mode mode{corners[0].color, shape.command->gray && shape.Picture(), shape.command->additive};
      if (shape.road == Shape::Triangle)
        FillTriangle(target, shape.area.Intersection(band), shape.Picture(), corners, mode);
      else
        FillUpright(target, shape, band.bottom, mode);
    }
}

}  // namespace

void Renderer::Rasterise(const DrawList& list, Texture& target) {
  Fill(list, {target.pixels.data(), target.width, target.height});
}

}  // namespace engine
