#pragma once
// Pictures turns the content of PNG and JPEG files into textures, and textures into that of such files.

#include <memory>
#include <string>
#include <string_view>

#include "engine/io/Assets.h"

namespace engine {

class Pictures {
 public:
  // None for a file of another kind, a damaged one, or one of more than 4096 pixels a side.
  static std::shared_ptr<Texture> Decode(std::string_view content);
  // Empty, after a log line, when it can't be done. The quality is 1 to 100.
  static std::string EncodeJpeg(const Texture& texture, int quality);
  static std::string EncodePng(const Texture& texture);
  static std::string EncodeTga(const Texture& texture);
};

}  // namespace engine
