/*
 * Tells which blocks of a texture hold paint (alpha above 0) and which hold gaps (alpha below
 * 255). Of finds or makes a texture's entry, one set per thread and so without locks; Row scans
 * texels when a row is first asked for.
 */
#include "engine/Coverage.h"

#include <algorithm>
#include <unordered_map>

namespace engine {

Coverage* Coverage::Of(const std::shared_ptr<const Texture>& texture) {
  thread_local std::unordered_map<const Texture*, Coverage> known;
  if (texture->version != 0) return nullptr;
  if (const auto found = known.find(texture.get()); found != known.end() && !found->second.texture_.expired())
    return &found->second;
  // A new texture can get the address of a dead one, so stale entries go before the lookup by
  // address.
  std::erase_if(known, [](auto& entry) { return entry.second.texture_.expired(); });
  auto& coverage = known[texture.get()];
  coverage.texture_ = texture;
  // Rounds up: blocks of 8 would cover a width of 20 with 3 columns.
  coverage.columns_ = (texture->width + kBlock - 1) / kBlock;
  coverage.blocks_.resize(static_cast<std::size_t>(coverage.columns_ * ((texture->height + kBlock - 1) / kBlock)));
  return &coverage;
}

const std::uint8_t* Coverage::Row(int row) {
  auto* blocks = blocks_.data() + static_cast<std::ptrdiff_t>(row) * columns_;
  // Any texel sets at least one flag, so zero means the row is not scanned yet.
  if (blocks[0]) return blocks;
  const auto texture = texture_.lock();
  const int width = texture->width;
  // Padded to whole blocks, so the merge below can read past the width and find zeros.
  std::vector<std::uint8_t> columns(static_cast<std::size_t>(columns_ * kBlock));
  auto* column = columns.data();
  for (int y = row * kBlock; y < std::min((row + 1) * kBlock, texture->height); ++y) {
    const auto* texels = texture->pixels.data() + static_cast<std::ptrdiff_t>(y) * width;
    for (int x = 0; x < width; ++x)
      column[x] |= (texels[x] >> 24 > 0 ? kPaint : 0) | (texels[x] >> 24 < 255 ? kGap : 0);
  }
  for (int x = 0; x < width; x += kBlock)
    for (int i = 0; i < kBlock; ++i) blocks[x / kBlock] |= column[x + i];
  return blocks;
}

}  // namespace engine
