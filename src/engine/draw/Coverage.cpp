/*
 * Sorts a texture's 4x4 blocks into painted and gapped ones, one row at a time, and keeps the
 * result per texture and per thread. Of finds or makes the record with every block still 0; Row
 * fills a row of blocks the first time and afterwards just returns it.
 */
#include "engine/draw/Coverage.h"

#include <algorithm>
#include <unordered_map>

namespace engine {

Coverage* Coverage::Of(const std::shared_ptr<const Texture>& texture) {
  thread_local std::unordered_map<const Texture*, Coverage> known;
  if (texture->version != 0) return nullptr;
  if (const auto found = known.find(texture.get()); found != known.end() && !found->second.texture_.expired())
    return &found->second;
  // A new texture may get the address of a dead one. Stale entries go first, so that its record
  // starts out with zeroed blocks.
  std::erase_if(known, [](auto& entry) { return entry.second.texture_.expired(); });
  auto& coverage = known[texture.get()];
  coverage.texture_ = texture;
  coverage.columns_ = (texture->width + kBlock - 1) / kBlock;
  coverage.blocks_.resize(static_cast<std::size_t>(coverage.columns_ * ((texture->height + kBlock - 1) / kBlock)));
  return &coverage;
}

const std::uint8_t* Coverage::Row(int row) {
  auto* blocks = blocks_.data() + static_cast<std::ptrdiff_t>(row) * columns_;
  // A texel's alpha has a bit set or lacks one, so a known block is never 0, and the first tells
  // for its whole row.
  if (blocks[0]) return blocks;
  const auto texture = texture_.lock();
  const int width = texture->width;
  // For each column, the bits that any of its texels has and those that any lacks.
  std::vector<std::uint32_t> has(static_cast<std::size_t>(columns_ * kBlock)), lacks(has.size());
  for (int y = row * kBlock; y < std::min((row + 1) * kBlock, texture->height); ++y) {
    const auto* texels = texture->pixels.data() + static_cast<std::ptrdiff_t>(y) * width;
    for (int x = 0; x < width; ++x) {
      has[x] |= texels[x];
      lacks[x] |= ~texels[x];
    }
  }
  const auto anyAlpha = [](const std::uint32_t* four) { return (four[0] | four[1] | four[2] | four[3]) >> 24 != 0; };
  static_assert(kBlock == 4);
  const auto *had = has.data(), *lacked = lacks.data();
  for (int i = 0, count = columns_; i < count; ++i)
    blocks[i] = anyAlpha(had + i * kBlock) * kPaint | anyAlpha(lacked + i * kBlock) * kGap;
  return blocks;
}

}  // namespace engine
