#pragma once
// Carousel lays the children of its node on an arc. The finger turns it, and the nearest child comes to rest on top.

#include "engine/scene/Input.h"

namespace engine {

class Carousel : public Component, public PointerListener {
 public:
  float spacing = 200;  // layout units from child to child, along the arc
  float radius = 1000;
  FIELDS(Carousel, spacing, radius)

  Event<int> onSelected;
  int Selected() const { return selected_; }  // the child that rests on top, or will
  void Select(int index);
  bool OnPointer(PointerEvent& event) override;

 protected:
  void Start() override;
  void LateUpdate() override;
  void OnDisable() override { dragging_ = false; }

 private:
  int Last() const { return static_cast<int>(GetNode()->Children().size()) - 1; }
  void Place();

  int selected_ = 0;
  float turned_ = 0, speed_ = 0;  // in children
  bool dragging_ = false;
};

}  // namespace engine
