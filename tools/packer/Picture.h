#pragma once
// Picture is a sprite in the making: pixels that are laid over each other and changed as a whole.

#include <string>
#include <vector>

#include "engine/io/Assets.h"

// Red, green and blue are multiplied with alpha, as long as the picture is worked on.
struct Pixel {
  float r = 0, g = 0, b = 0, a = 0;
  Pixel operator+(const Pixel& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
  Pixel operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
};

class Picture {
 public:
  Picture() = default;
  Picture(int width, int height) : width(width), height(height), pixels(static_cast<std::size_t>(width * height)) {}

  static Picture FromSvg(const std::string& shapes, int width, int height);  // the inside of an svg element
  static Picture FromFile(const std::string& file);                          // PNG or JPEG

  Texture ToTexture() const;

  const Pixel& At(int x, int y) const { return pixels[static_cast<std::size_t>(y * width + x)]; }
  Pixel& At(int x, int y) { return pixels[static_cast<std::size_t>(y * width + x)]; }

  // Lays another picture over this one: its middle at a place, scaled, turned by degrees clockwise.
  void Draw(const Picture& other, Vec2 middle, Vec2 size, float turn = 0, bool flip = false);

  void Recolor(float hue, float saturation, float light);  // degrees and factors
  void Tint(Color color);                                  // as strong as its alpha
  void Multiply(Color color);
  void Fade(float alpha);
  void Outline(float width, Color color);  // around what is drawn
  void Shadow(Vec2 offset, float softness, Color color);

  int width = 0, height = 0;
  std::vector<Pixel> pixels;
};
