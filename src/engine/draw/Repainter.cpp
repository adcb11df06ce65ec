/*
 * Paints a draw list into a picture, but only in the areas that differ from the list before. Look
 * mixes each triangle into a number for every tile that its bounds touch, and Changes compares
 * these with the numbers of the last call and joins differing tiles into rectangles. Paint then
 * draws the whole list once per rectangle, clipped to it, over black. The numbers carry over
 * between calls, so the same picture has to be passed in with its pixels untouched.
 */
#include "engine/draw/Repainter.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "engine/draw/Renderer.h"

namespace engine {

namespace {

constexpr int kTile = 32;  // pixels
constexpr std::uint32_t kBlack = 0xff000000;

// The rotation makes the order count: the same triangles drawn in another order give another
// number, as what lies on top may differ.
std::uint64_t Add(std::uint64_t sum, std::uint64_t value) { return (std::rotl(sum, 23) ^ value) * 0x9e3779b97f4a7c15; }
std::uint64_t Add(std::uint64_t sum, Vec2 place) {
  return Add(sum, std::bit_cast<std::uint32_t>(place.x) | std::uint64_t{std::bit_cast<std::uint32_t>(place.y)} << 32);
}

// As the hindmost shape the black is drawn only where nothing covers it.
DrawList OnBlack(DrawList list, const Rect& whole) {
  // The black's command goes to the front, but its vertices and indices go to the end, so the
  // positions that the other commands refer to stay right.
  const auto first = static_cast<std::uint32_t>(list.vertices.size());
  list.commands.insert(list.commands.begin(),
                       {.clip = whole, .firstIndex = static_cast<std::uint32_t>(list.indices.size()), .indexCount = 6});
  for (const Vec2 corner : {Vec2(), Vec2(whole.width, 0), whole.Max(), Vec2(0, whole.height)})
    list.vertices.push_back({corner, kBlack, {}});
  list.indices.insert(list.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  return list;
}

}  // namespace

std::vector<Rect> Repainter::Paint(const DrawList& list, Texture& picture) {
  const Rect whole{0, 0, static_cast<float>(picture.width), static_cast<float>(picture.height)};
  const auto pixels = static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height);
  // Without old numbers Changes returns the whole picture, as it does on the first call.
  if (picture.pixels.size() != pixels) tiles_.clear();
  picture.pixels.resize(pixels);
  Look(list, whole);

  const auto areas = Changes(whole);
  auto part = OnBlack(list, whole);
  // The clips as they were. Narrowing the narrowed ones again would leave nothing for the second
  // area.
  const auto commands = part.commands;
  for (auto& area : areas) {
    for (std::size_t i = 0; i < commands.size(); ++i) part.commands[i].clip = commands[i].clip.Intersection(area);
    Renderer::Rasterise(part, picture);
  }
  shown_ = list.commands;
  return areas;
}

void Repainter::Look(const DrawList& list, const Rect& whole) {
  // One more than the whole tiles, since bounds may end right on the edge: at width 768, x = 768
  // falls in column 24, the 25th.
  columns_ = static_cast<int>(whole.width) / kTile + 1;
  rows_ = static_cast<int>(whole.height) / kTile + 1;
  before_ = std::exchange(tiles_, std::vector<std::uint64_t>(static_cast<std::size_t>(columns_ * rows_)));
  for (auto& command : list.commands) {
    auto look = Add(std::bit_cast<std::uintptr_t>(command.texture.get()), command.version);
    look = Add(Add(look, command.clip.Min()), command.clip.Max()) + command.additive + 2 * command.gray;
    for (auto i = command.firstIndex; i + 2 < command.firstIndex + command.indexCount; i += 3) {
      auto triangle = look;
      Vec2 low = whole.Max(), high = whole.Min();
      for (auto corner = i; corner < i + 3; ++corner) {
        const auto& [position, color, uv] = list.vertices[list.indices[corner]];
        triangle = Add(Add(Add(triangle, position), uv), color);
        low = {std::min(low.x, position.x), std::min(low.y, position.y)};
        high = {std::max(high.x, position.x), std::max(high.y, position.y)};
      }
      // The bounds may touch tiles that the triangle itself misses. That costs some painting but
      // overlooks no change.
      const auto seen = Rect::Between(low, high).Intersection(command.clip).Intersection(whole);
      if (seen.width <= 0 || seen.height <= 0) continue;
      for (int y = static_cast<int>(seen.y) / kTile; y <= static_cast<int>(seen.Max().y) / kTile; ++y)
        for (int x = static_cast<int>(seen.x) / kTile; x <= static_cast<int>(seen.Max().x) / kTile; ++x) {
          auto& tile = tiles_[static_cast<std::size_t>(y * columns_ + x)];
          tile = Add(tile, triangle);
        }
    }
  }
}

// One rectangle for a row of tiles, or for several that have changed alike.
std::vector<Rect> Repainter::Changes(const Rect& whole) const {
  if (before_.size() != tiles_.size()) return {whole};
  std::vector<Rect> areas;
  for (int y = 0; y < rows_; ++y) {
    // An unchanged row keeps these values, whose width is negative, and is skipped. If tiles 2 and
    // 5 differ, the area starts at 64 and is (5 + 1 - 2) * 32 = 128 wide, with 3 and 4 painted
    // along.
    int first = columns_, last = -1;
    for (int x = 0; x < columns_; ++x) {
      const auto tile = static_cast<std::size_t>(y * columns_ + x);
      if (tiles_[tile] == before_[tile]) continue;
      first = std::min(first, x);
      last = x;
    }
    const auto area = Rect{static_cast<float>(first * kTile), static_cast<float>(y * kTile),
                           static_cast<float>((last + 1 - first) * kTile), kTile}
                          .Intersection(whole);
    if (area.width <= 0 || area.height <= 0) continue;
    // Joined only if it lies directly below the last area with the same left and right edges.
    if (!areas.empty() && areas.back().Max() == Vec2(area.Max().x, area.y) && areas.back().x == area.x)
      areas.back().height += area.height;
    else
      areas.push_back(area);
  }
  return areas;
}

}  // namespace engine
