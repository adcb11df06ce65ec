#pragma once
// Canvas draws everything below it, in the order of the tree, after all canvases of a lower order. A canvas inside
// another one either follows it or, with an order of its own, stands above or below the rest.

#include "engine/scene/Component.h"

namespace engine {

class Canvas : public Component {
 public:
  int order = 0;
  bool ownOrder = false;  // of a canvas inside another one
  bool takesTouches = true;
  bool inWorld = false;  // stands in the scene, seen by the scene's cameras
  FIELDS(Canvas, order, ownOrder, takesTouches, inWorld)

  int Order() const;  // its own, or that of the canvas it follows
  void SetOrder(int value) {
    order = value;
    ownOrder = true;
  }

  // What is drawn and touched apart: the shown canvases with an order of their own, the lowest first, those in the
  // world before those on the screen. Each stops where the next one begins.
  static std::vector<Canvas*> Layers();
  bool IsLayer() const;
  // The canvas that a node is drawn by.
  static Ref<Canvas> LayerOf(const Node* node);
  bool InWorld() const;  // this canvas or one around it

  static void FitAll();  // to a screen of another size

 protected:
  void Awake() override;  // a canvas at the top fills the screen
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Fit();
};

// CanvasGroup fades and silences everything below it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true;  // buttons below it can be pressed
  bool blocksTouches = true;
  FIELDS(CanvasGroup, alpha, interactable, blocksTouches)

  // Whether all groups around a node let its controls work.
  static bool Interactable(const Node* node);
};

// GrayEffect takes the colours from everything below it.
class GrayEffect : public Component {};

// Mask hides what lies below it and outside its rectangle.
class Mask : public Component {};

// A component that also derives from TouchFilter lets touches on its node, and below, through by their place.
class TouchFilter {
 public:
  virtual ~TouchFilter() = default;
  virtual bool Takes(Vec2 local) const = 0;
};

}  // namespace engine
