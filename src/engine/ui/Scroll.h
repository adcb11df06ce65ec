#pragma once
// ScrollArea moves its content under the finger; ScrollList fills one with as few cells as the screen shows.

#include "engine/Input.h"
#include "engine/ui/Graphic.h"

namespace engine {

class ScrollArea : public Component, public PointerListener {
 public:
  enum Movement { Unrestricted, Elastic, Clamped };

  Ref<Node> content, viewport;
  bool horizontal = false, vertical = true;
  Movement movement = Elastic;
  bool inertia = true;
  float elasticity = 0.1f, deceleration = 0.135f, sensitivity = 1;
  FIELDS(ScrollArea, content, viewport, horizontal, vertical, movement, inertia, elasticity, deceleration, sensitivity)

  Event<Vec2> onChanged;          // the normalised position
  Vec2 Normalised() const;        // 0 to 1; y is 1 at the top
  void SetNormalised(Vec2 position);
  Vec2 Velocity() const { return velocity_; }
  void SetVelocity(Vec2 velocity) { velocity_ = velocity; }
  void Stop() { velocity_ = {}; }
  bool OnPointer(PointerEvent& event) override;

 protected:
  void LateUpdate() override;

 private:
  Vec2 velocity_, contentStart_, pointerStart_;
  bool dragging_ = false;
};

// The content may hold other children: they scroll along and stay where they are.
class ScrollList : public Component {
 public:
  Ref<Node> cell;                  // the hidden template of a cell
  float spacing = 0;
  int columns = 1;
  float before = 0, after = 0;     // room at both ends
  FIELDS(ScrollList, cell, spacing, columns, before, after)

  Callback<void(int index, Node* cell)> onItemRender;
  void SetCount(int count);        // lays out again
  int Count() const { return count_; }
  void ScrollTo(int index, double seconds);  // unscaled, cubic in and out; 0 comes with the next update
  void Refresh();                  // renders the visible cells again

 protected:
  void Awake() override;
  void LateUpdate() override;

 private:
  struct Shown {
    int index;
    Ref<Node> node;
  };
  std::vector<Shown> shown_;
  std::vector<Ref<Node>> spare_;
  int count_ = 0;
};

}  // namespace engine
