#include "engine/draw/Pictures.h"

#include <SDL2/SDL_image.h>

#include <optional>

#include "engine/core/Log.h"

namespace engine {

namespace {
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// --- Before a picture from outside is unpacked ---

std::uint32_t Number(std::string_view bytes) {  // the highest byte first
  std::uint32_t number = 0;
  for (const unsigned char byte : bytes) number = number << 8 | byte;
  return number;
}

struct Size {
  std::uint32_t width = 0, height = 0;
};

// A small file may claim a size that no memory holds.
bool Fits(const std::optional<Size>& size) {
  constexpr std::uint32_t kLargest = 4096;  // pixels a side
  return size && size->width <= kLargest && size->height <= kLargest;
}

// The texts and profiles in a PNG may unpack into gigabytes, and nobody asks for them. Of a file that is cut off
// nothing is left, for the decoder would look for its end for ever.
std::string OnlyPixels(std::string_view png) {
  constexpr std::size_t kSignature = 8, kAround = 12;  // a part's data stands between length, name and checksum
  std::string kept(png.substr(0, kSignature));
  png.remove_prefix(kept.size());
  while (png.size() >= kAround) {
    const auto size = kAround + Number(png.substr(0, 4));
    if (size > png.size()) break;
    const auto name = png.substr(4, 4);
    if (name == "IHDR" || name == "PLTE" || name == "tRNS" || name == "IDAT" || name == "IEND")
      kept += png.substr(0, size);
    if (name == "IEND") return kept;
    png.remove_prefix(size);
  }
  return {};
}

std::optional<Size> SizeOfPng(std::string_view content) {
  if (content.size() < 24 || content.substr(12, 4) != "IHDR") return std::nullopt;
  return Size{Number(content.substr(16, 4)), Number(content.substr(20, 4))};
}

// The parts of a JPEG follow each other, each with a kind and a length, up to the frame, which begins with the size.
// Whatever else stands between them is refused, for the decoder might find another size there.
std::optional<Size> SizeOfJpeg(std::string_view content) {
  constexpr auto kFrames = 0xc0u, kRestarts = 0xd0u, kScan = 0xdau, kNone = 0xffu;
  for (std::size_t at = 2; at + 9 <= content.size() && content[at] == '\xff';) {
    const auto kind = Number(content.substr(at + 1, 1)), length = Number(content.substr(at + 2, 2));
    const bool hasLength = kind >= kFrames && kind != kNone && (kind < kRestarts || kind > kScan);
    if (!hasLength || length < 2) return std::nullopt;
    const bool isFrame = kind < kRestarts && kind != 0xc4 && kind != 0xc8 && kind != 0xcc;  // those are tables
    if (isFrame) return Size{Number(content.substr(at + 7, 2)), Number(content.substr(at + 5, 2))};
    at += 2 + length;
  }
  return std::nullopt;
}

// One that sharpens step by step has about ten scans. Each takes time, however short it is.
bool HasFewScans(std::string_view jpeg) {
  constexpr int kMost = 100;
  constexpr std::string_view kScan = "\xff\xda";
  int scans = 0;
  for (auto at = jpeg.find(kScan); at != jpeg.npos; at = jpeg.find(kScan, at + 2)) ++scans;
  return scans <= kMost;
}

SDL_Surface* Unpack(std::string_view content, SDL_Surface* (*load)(SDL_RWops*)) {
  auto* stream = SDL_RWFromConstMem(content.data(), static_cast<int>(content.size()));
  if (!stream) return nullptr;
  auto* surface = load(stream);
  SDL_RWclose(stream);
  return surface;
}

// The format is told by the first bytes, so that no rarer reader ever sees a file from outside.
SDL_Surface* Load(std::string_view content) {
  if (content.starts_with("\x89PNG")) {
    const auto pixels = OnlyPixels(content);
    return Fits(SizeOfPng(pixels)) ? Unpack(pixels, &IMG_LoadPNG_RW) : nullptr;
  }
  const bool isJpeg = content.starts_with("\xff\xd8");
  return isJpeg && Fits(SizeOfJpeg(content)) && HasFewScans(content) ? Unpack(content, &IMG_LoadJPG_RW) : nullptr;
}

template <class Save> std::string Encode(const Texture& texture, Save save) {
  auto* pixels = const_cast<std::uint32_t*>(texture.pixels.data());
  Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(pixels, texture.width, texture.height, 32, 4 * texture.width,
                                                     SDL_PIXELFORMAT_RGBA32),
                  &SDL_FreeSurface);
  std::string content(texture.pixels.size() * 5 + 0x10000, 0);  // more than it ever takes
  auto* stream = SDL_RWFromMem(content.data(), static_cast<int>(content.size()));
  const bool written = surface && stream && save(surface.get(), stream) == 0;
  if (!written) Log::Error("a picture could not be written: {0}", SDL_GetError());
  content.resize(written ? static_cast<std::size_t>(SDL_RWtell(stream)) : 0);
  if (stream) SDL_RWclose(stream);
  return content;
}
}  // namespace

std::shared_ptr<Texture> Pictures::Decode(std::string_view content) {
  Surface loaded(Load(content), &SDL_FreeSurface);
  if (!loaded) return nullptr;
  Surface pixels(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), &SDL_FreeSurface);
  if (!pixels) return nullptr;
  auto texture = std::make_shared<Texture>();
  texture->width = pixels->w;
  texture->height = pixels->h;
  for (int y = 0; y < pixels->h; ++y) {
    auto* row = reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(pixels->pixels) + y * pixels->pitch);
    texture->pixels.insert(texture->pixels.end(), row, row + pixels->w);
  }
  return texture;
}

std::string Pictures::EncodeJpeg(const Texture& texture, int quality) {
  return Encode(texture, [=](auto* surface, auto* stream) { return IMG_SaveJPG_RW(surface, stream, 0, quality); });
}

std::string Pictures::EncodePng(const Texture& texture) {
  return Encode(texture, [](auto* surface, auto* stream) { return IMG_SavePNG_RW(surface, stream, 0); });
}

std::string Pictures::EncodeTga(const Texture& texture) {
  constexpr char kTrueColor = 2, kBits = 32, kAlphaAndTopFirst = 0x28;
  std::string content(12, 0);
  content[2] = kTrueColor;
  for (const int side : {texture.width, texture.height})
    content += {static_cast<char>(side), static_cast<char>(side >> 8)};
  content += {kBits, kAlphaAndTopFirst};
  for (const auto pixel : texture.pixels)
    for (const int shift : {16, 8, 0, 24}) content += static_cast<char>(pixel >> shift);
  return content;
}

}  // namespace engine
