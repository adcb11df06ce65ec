#include "engine/draw/Pictures.h"

#include <SDL2/SDL_image.h>

#include "engine/core/Log.h"

namespace engine {

namespace {
constexpr int kLargest = 4096;
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The format is told by the first bytes, so that no rarer reader ever sees a file from outside.
SDL_Surface* Load(std::string_view content) {
  auto* stream = SDL_RWFromConstMem(content.data(), static_cast<int>(content.size()));
  if (!stream) return nullptr;
  SDL_Surface* surface = nullptr;
  if (IMG_isPNG(stream))
    surface = IMG_LoadPNG_RW(stream);
  else if (IMG_isJPG(stream))
    surface = IMG_LoadJPG_RW(stream);
  SDL_RWclose(stream);
  return surface;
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
  if (!loaded || loaded->w > kLargest || loaded->h > kLargest) return nullptr;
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
