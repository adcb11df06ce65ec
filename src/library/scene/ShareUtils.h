#pragma once
// ShareUtils prepares a picture for sharing: with the game's logo in its corner, as a file of its own.

#include "engine/io/Assets.h"

namespace ShareUtils {

// Gives the file, or an empty text when it could not be written. The last two shared pictures are kept.
std::string ShareImg(std::shared_ptr<Texture> texture, std::string_view waterMarkPath = {});
std::shared_ptr<Texture> GetWatermark(std::string_view waterMarkPath = {});  // the logo for an empty path
// Blends the watermark in, its right edge and its lowest row this far from the picture's.
void AddWatermark(Texture& background, const Texture& watermark, int offsetX, int offsetY);

}  // namespace ShareUtils
