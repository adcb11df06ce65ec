#pragma once
// Coverage knows, block by block, where a texture is clear and where it is solid. With it the rasteriser neither reads
// the air around a sprite nor draws what lies behind it.

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/io/Assets.h"

namespace engine {

class Coverage {
 public:
  static constexpr int kBlock = 4;                     // texels a side
  static constexpr std::uint8_t kPaint = 1, kGap = 2;  // a block has texels that aren't clear, or that aren't solid

  // Kept for as long as the texture lives. None for one whose pixels change.
  static Coverage* Of(const std::shared_ptr<const Texture>& texture);

  const std::uint8_t* Row(int row);  // of blocks; looked at when it is first wanted

 private:
  std::weak_ptr<const Texture> texture_;
  int columns_ = 0;
  std::vector<std::uint8_t> blocks_;  // 0 until it is known
};

}  // namespace engine
