#pragma once
// Image shows a sprite in its node's rectangle: stretched, sliced when the sprite has borders, or filled in part.
// Without one it is a plain area of its colour; left white, as an icon that nobody has set yet, it isn't seen.

#include "engine/ui/Graphic.h"

namespace engine {

class Image : public Graphic {
 public:
  enum Fill { Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise };

  std::shared_ptr<Sprite> sprite;
  Fill fill = Whole;
  float amount = 1;         // of the fill, 0 to 1
  bool keepAspect = false;  // fits into the rectangle
  bool cover = false;       // keeps its shape too, and reaches beyond the rectangle where that is needed
  FIELDS_MORE(Image, Graphic, sprite, fill, amount, keepAspect, cover)

  void SetSprite(std::shared_ptr<Sprite> value) { sprite = std::move(value); }
  void SetSprite(std::string_view path) { sprite = LoadAsset<Sprite>(path); }
  void SetNativeSize();
  void Draw(Painter& painter) override;
};

// RawImage shows a texture, such as a camera's target or a downloaded picture.
class RawImage : public Graphic {
 public:
  std::shared_ptr<Texture> texture;
  FIELDS_MORE(RawImage, Graphic, texture)
  void Draw(Painter& painter) override;
};

// TouchArea takes touches and shows nothing.
class TouchArea : public Graphic {
 public:
  void Draw(Painter&) override {}
};

}  // namespace engine
