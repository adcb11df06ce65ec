/*
 * Holds pictures as floats whose colours are already multiplied by their alpha, so that pixels can
 * be averaged and laid over each other by plain sums. FromSvg and FromFile bring them into that
 * form through FromSurface, the drawing and colouring methods change the pixels in place, and
 * ToTexture divides the alpha out again for bytes. Outline and Shadow go under what is already
 * drawn and end at the picture's border, so the shape needs room around it beforehand.
 */
#include "Picture.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

using engine::Color;
using engine::Vec2;

namespace {

// Takes over loaded and frees it. Null means that loading failed, and SDL's message is passed on.
// RGBA32 has the bytes in the order red, green, blue, alpha on any machine.
Picture FromSurface(SDL_Surface* loaded, const std::string& what) {
  if (!loaded) throw std::runtime_error(what + " can't be drawn: " + SDL_GetError());
  auto* surface = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(loaded);
  Picture picture(surface->w, surface->h);
  for (int y = 0; y < surface->h; ++y) {
    // Rows may be padded, so pitch and not the width leads to the next one.
    const auto* row = static_cast<const std::uint8_t*>(surface->pixels) + y * surface->pitch;
    for (int x = 0; x < surface->w; ++x, row += 4) {
      const float alpha = row[3] / 255.0f, scale = alpha / 255;
      picture.At(x, y) = {row[0] * scale, row[1] * scale, row[2] * scale, alpha};
    }
  }
  SDL_FreeSurface(surface);
  return picture;
}

// Blurs along rows, and turns the picture on its side: two calls blur both ways.
std::vector<float> BlurAndTurn(const std::vector<float>& from, int width, int height, int radius) {
  std::vector<float> to(from.size());
  for (int y = 0; y < height; ++y) {
    const auto* row = &from[static_cast<std::size_t>(y * width)];
    float sum = 0;
    // Starts early, to fill the window before the first value is stored. Then each step adds one
    // pixel and drops one, so the cost doesn't grow with the radius. Pixels beyond the ends count
    // as 0 but still divide: with radius 1, the row 0 3 0 becomes 1 1 1.
    for (int x = -radius; x < width; ++x) {
      if (x + radius < width) sum += row[x + radius];
      if (x - radius - 1 >= 0) sum -= row[x - radius - 1];
      if (x >= 0) to[static_cast<std::size_t>(x * height + y)] = sum / static_cast<float>(2 * radius + 1);
    }
  }
  return to;
}

}  // namespace

Picture Picture::FromSvg(const std::string& shapes, int width, int height) {
  const auto svg = "<svg xmlns='http://www.w3.org/2000/svg' width='" + std::to_string(width) + "' height='" +
                   std::to_string(height) + "'>" + shapes + "</svg>";
  // Drawn in double size: the edges come out smoother.
  auto* file = SDL_RWFromConstMem(svg.data(), static_cast<int>(svg.size()));
  // SDL reads straight from the memory of svg, and the loader leaves the stream open, so svg must
  // live until the stream is closed.
  const auto large = FromSurface(IMG_LoadSizedSVG_RW(file, width * 2, height * 2), "the shapes");
  SDL_RWclose(file);
  Picture picture(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      picture.At(x, y) = (large.At(x * 2, y * 2) + large.At(x * 2 + 1, y * 2) + large.At(x * 2, y * 2 + 1) +
                          large.At(x * 2 + 1, y * 2 + 1)) *
                         0.25f;
  return picture;
}

Picture Picture::FromFile(const std::string& file) { return FromSurface(IMG_Load(file.c_str()), file); }

engine::Texture Picture::ToTexture() const {
  engine::Texture texture;
  texture.width = width;
  texture.height = height;
  texture.pixels.reserve(pixels.size());
  auto byte = [](float part) { return static_cast<std::uint32_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      auto color = At(x, y);
      // Fixed before the neighbours are added below, so an empty pixel gains a colour but stays
      // invisible.
      const auto alpha = byte(color.a);
      // An empty pixel takes the colour of those around it: smooth scaling mixes it in at the edges.
      if (alpha == 0)
        for (int py = std::max(0, y - 1); py <= std::min(height - 1, y + 1); ++py)
          for (int px = std::max(0, x - 1); px <= std::min(width - 1, x + 1); ++px) color = color + At(px, py);
      // Red 0.25 at alpha 0.5 comes out as 0.5 and is stored as 128. Where the neighbours are
      // empty too, there is nothing to divide by and the pixel stays black.
      if (color.a > 0) color = color * (1 / color.a);
      texture.pixels.push_back(byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | alpha << 24);
    }
  return texture;
}

// The other picture is mirrored first, then turned clockwise by turn degrees about middle. Neither
// side of size may be 0, as scale divides by it. At full size and in place, pixels are laid one on
// one, since sampling would soften them.
void Picture::Draw(const Picture& other, Vec2 middle, Vec2 size, float turn, bool flip) {
  if (turn == 0 && !flip && other.width == width && other.height == height &&
      size == Vec2(static_cast<float>(width), static_cast<float>(height)) && middle == size / 2) {
    for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = other.pixels[i] + pixels[i] * (1 - other.pixels[i].a);
    return;
  }
  const float radians = turn * 0.01745329252f, cosine = std::cos(radians), sine = std::sin(radians);
  const Vec2 scale{static_cast<float>(other.width) / size.x, static_cast<float>(other.height) / size.y};
  // Each pixel is the mean of a grid of samples, fine enough to meet every pixel of the other picture.
  const int samples = std::clamp(static_cast<int>(std::ceil(std::max(scale.x, scale.y) * 2)), 2, 8);
  // Half the diagonal covers the picture at any turn.
  const float reach = std::hypot(size.x, size.y) / 2 + 1;
  auto sample = [&](float x, float y) -> Pixel {
    // Mixes the four nearest pixels. Those outside are empty, which smooths the edges of a turned
    // picture.
    const float left = std::floor(x), top = std::floor(y), fx = x - left, fy = y - top;
    auto at = [&](float px, float py) {
      const int ix = static_cast<int>(px), iy = static_cast<int>(py);
      return ix < 0 || iy < 0 || ix >= other.width || iy >= other.height ? Pixel() : other.At(ix, iy);
    };
    return (at(left, top) * (1 - fx) + at(left + 1, top) * fx) * (1 - fy) +
           (at(left, top + 1) * (1 - fx) + at(left + 1, top + 1) * fx) * fy;
  };
  for (int y = std::max(0, static_cast<int>(middle.y - reach));
       y < std::min<int>(height, static_cast<int>(middle.y + reach) + 1); ++y)
    for (int x = std::max(0, static_cast<int>(middle.x - reach));
         x < std::min<int>(width, static_cast<int>(middle.x + reach) + 1); ++x) {
      Pixel sum;
      for (int sy = 0; sy < samples; ++sy)
        for (int sx = 0; sx < samples; ++sx) {
          const float dx =
              static_cast<float>(x) + (static_cast<float>(sx) + 0.5f) / static_cast<float>(samples) - middle.x;
          const float dy =
              static_cast<float>(y) + (static_cast<float>(sy) + 0.5f) / static_cast<float>(samples) - middle.y;
          // Turns the offset back to find which point of the other picture lands here. The half
          // taken off below is there because pixel 0 has its centre at 0.5.
          const Vec2 turned{(dx * cosine + dy * sine) * (flip ? -1 : 1), dy * cosine - dx * sine};
          sum = sum + sample(turned.x * scale.x + static_cast<float>(other.width) / 2 - 0.5f,
                             turned.y * scale.y + static_cast<float>(other.height) / 2 - 0.5f);
        }
      const auto over = sum * (1 / static_cast<float>(samples * samples));
      At(x, y) = over + At(x, y) * (1 - over.a);
    }
}

// With hue 120, same and up are 0 and down is 1, so red becomes green. The three weights add up to
// 1, so greys stay grey. A saturation of 0 leaves only grey; 1 keeps the colours as they are.
void Picture::Recolor(float hue, float saturation, float light) {
  // Turning about the grey axis keeps the brightness of each colour.
  const float radians = hue * 0.01745329252f, cosine = std::cos(radians), sine = std::sin(radians) * 0.57735027f;
  const float same = (1 + 2 * cosine) / 3, up = (1 - cosine) / 3 - sine, down = (1 - cosine) / 3 + sine;
  for (auto& pixel : pixels) {
    const float r = pixel.r * same + pixel.g * up + pixel.b * down, g = pixel.r * down + pixel.g * same + pixel.b * up,
                b = pixel.r * up + pixel.g * down + pixel.b * same;
    const float gray = r * 0.3f + g * 0.59f + b * 0.11f;
    // A colour already multiplied by alpha can't exceed it, hence the upper bound.
    auto change = [&](float part) { return std::clamp((gray + (part - gray) * saturation) * light, 0.0f, pixel.a); };
    pixel = {change(r), change(g), change(b), pixel.a};
  }
}

// The alpha of color is the strength of the tint. The shape keeps its own alpha a, as a * (1 - s)
// + s * a = a for any strength s.
void Picture::Tint(Color color) {
  for (auto& pixel : pixels) pixel = pixel * (1 - color.a) + Pixel{color.r, color.g, color.b, 1} * (color.a * pixel.a);
}

// White changes nothing, and the alpha of color plays no part.
void Picture::Multiply(Color color) {
  for (auto& pixel : pixels) pixel = {pixel.r * color.r, pixel.g * color.g, pixel.b * color.b, pixel.a};
}

// The colours must shrink along with the alpha, since they contain it.
void Picture::Fade(float alpha) {
  for (auto& pixel : pixels) pixel = pixel * alpha;
}

void Picture::Outline(float width, Color color) {
  // A disc of weights, laid around every pixel on an edge; what lies inside needs none.
  const int reach = static_cast<int>(std::ceil(width)) + 1, side = 2 * reach + 1;
  std::vector<float> disc;
  // Weights fall off over about a pixel, for a smooth rim: with width 2 they are 1 at distance 1,
  // 0.5 at 2 and 0 at 3.
  for (int dy = -reach; dy <= reach; ++dy)
    for (int dx = -reach; dx <= reach; ++dx)
      disc.push_back(std::clamp(width + 0.5f - std::hypot(static_cast<float>(dx), static_cast<float>(dy)), 0.0f, 1.0f));
  std::vector<float> around(pixels.size());
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < this->width; ++x) {
      const float alpha = At(x, y).a;
      // What lies beyond the border counts as solid, so a shape cut off there has no edge along
      // it.
      auto solid = [&](int px, int py) {
        return px < 0 || py < 0 || px >= this->width || py >= height || At(px, py).a == 1;
      };
      if (alpha == 0 || (alpha == 1 && solid(x - 1, y) && solid(x + 1, y) && solid(x, y - 1) && solid(x, y + 1)))
        continue;
      for (int py = std::max(0, y - reach); py <= std::min(height - 1, y + reach); ++py)
        for (int px = std::max(0, x - reach); px <= std::min(this->width - 1, x + reach); ++px) {
          auto& strongest = around[static_cast<std::size_t>(py * this->width + px)];
          // The strongest weight counts and not the sum, or overlapping discs would pile up past
          // 1.
          strongest =
              std::max(strongest, alpha * disc[static_cast<std::size_t>((py - y + reach) * side + px - x + reach)]);
        }
    }
  // The pixels change only now, as the loop above must read the alpha of the bare shape. The last
  // factor lets the outline fill just what a pixel leaves uncovered.
  for (std::size_t i = 0; i < pixels.size(); ++i)
    pixels[i] = pixels[i] + Pixel{color.r, color.g, color.b, 1} * (around[i] * color.a * (1 - pixels[i].a));
}

void Picture::Shadow(Vec2 offset, float softness, Color color) {
  std::vector<float> alpha(pixels.size());
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // The offset is cut to whole pixels, and what would come from outside the picture stays
      // empty.
      const int fromX = x - static_cast<int>(offset.x), fromY = y - static_cast<int>(offset.y);
      if (fromX >= 0 && fromY >= 0 && fromX < width && fromY < height)
        alpha[static_cast<std::size_t>(y * width + x)] = At(fromX, fromY).a;
    }
  // Softness 6 gives radius 3, a window of 7 pixels; even 0 is blurred with radius 1.
  const int radius = std::max(1, static_cast<int>(softness / 2));
  // The inner call leaves the picture on its side, so the outer one takes height and width swapped
  // and turns it back. Three box blurs in a row come close to a Gaussian one.
  for (int i = 0; i < 3; ++i) alpha = BlurAndTurn(BlurAndTurn(alpha, width, height, radius), height, width, radius);
  for (std::size_t i = 0; i < pixels.size(); ++i)
    pixels[i] = pixels[i] + Pixel{color.r, color.g, color.b, 1} * (alpha[i] * color.a * (1 - pixels[i].a));
}
