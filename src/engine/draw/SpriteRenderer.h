#pragma once
// SpriteRenderer shows a sprite in the world, around its pivot, for the scene's cameras. The sprite's size in layout
// units counts 100 to a world unit.

#include "engine/ui/Graphic.h"

namespace engine {

class SpriteRenderer : public Graphic {
 public:
  std::shared_ptr<Sprite> sprite;
  bool flipX = false, flipY = false;
  Vec2 extent;  // in world units; 0 is the sprite's own
  FIELDS_MORE(SpriteRenderer, Graphic, sprite, flipX, flipY, extent)

  void SetSprite(std::shared_ptr<Sprite> value) { sprite = std::move(value); }
  Rect Bounds() const override;
  bool Covers(Vec2 local) const override;  // where it is more than a shade
  void Draw(Painter& painter) override;    // a colour above 1 adds light
};

// SortingGroup makes everything in the world below it one piece in the order of drawing.
class SortingGroup : public Component {
 public:
  int layer = 0, order = 0;
  FIELDS(SortingGroup, layer, order)
};

}  // namespace engine
