#pragma once
// Canvas draws everything below it, in the order of the tree, after all canvases of a lower order. A canvas inside
// another one either follows it or, with an order of its own, stands above or below the rest.

#include "engine/Camera.h"
#include "engine/Component.h"

namespace engine {

class Canvas : public Component {
 public:
  int order = 0;
  bool ownOrder = false;    // of a canvas inside another one
  bool takesTouches = true;
  bool inWorld = false;     // stands in the scene, seen by the scene's cameras
  FIELDS(Canvas, order, ownOrder, takesTouches, inWorld)

  int Order() const;  // its own, or that of the canvas it follows
  void SetOrder(int value) { order = value, ownOrder = true; }

 protected:
  void Awake() override;  // a canvas at the top fills the screen, 100 layout units a world unit
  void Update() override;
};

// CanvasGroup fades and silences everything below it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true;     // buttons below it can be pressed
  bool blocksTouches = true;
  FIELDS(CanvasGroup, alpha, interactable, blocksTouches)
};

// GrayEffect takes the colours from everything below it.
class GrayEffect : public Component {};

// Mask hides what lies below it and outside its rectangle.
class Mask : public Component {};

}  // namespace engine
