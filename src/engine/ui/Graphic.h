#pragma once
// Graphic is everything with a picture of its own: images, texts, sprites, skeletons.

#include "engine/draw/Painter.h"
#include "engine/scene/Component.h"

namespace engine {

class Graphic : public Component {
 public:
  Color color;
  bool touchable = true;     // takes touches and keeps them from what lies below
  int layer = 0, order = 0;  // outside of canvases: higher ones stand in front, then what is nearer, then later ones
  FIELDS(Graphic, color, touchable, layer, order)
  Color shade;  // multiplies the colour: how a button shows that it is pressed or off

  void SetColor(Color value) { color = value; }
  void SetAlpha(float alpha) { color.a = alpha; }

  virtual void Draw(Painter& painter) = 0;
  virtual Rect Bounds() const { return GetNode()->LocalRect(); }  // on the node's plane
  // Whether a point of the node's plane lies on it.
  virtual bool Covers(Vec2 local) const { return Bounds().Contains(local); }
};

}  // namespace engine
