#pragma once
// ScrollArea moves its content under the finger; ScrollList fills one with as few cells as the screen shows.

#include "engine/Input.h"
#include "engine/Tween.h"
#include "engine/ui/Graphic.h"

namespace engine {

class ScrollArea : public Component, public PointerListener {
 public:
  enum Movement { Unrestricted, Elastic, Clamped };

  Ref<Node> content, viewport;  // without a viewport, the node itself
  bool horizontal = false, vertical = true;
  Movement movement = Elastic;
  bool inertia = true;
  float elasticity = 0.1f;      // seconds of the way back, about
  float deceleration = 0.135f;  // the part of the speed that a second leaves
  float sensitivity = 1;        // to the mouse wheel
  FIELDS(ScrollArea, content, viewport, horizontal, vertical, movement, inertia, elasticity, deceleration, sensitivity)

  Event<Vec2> onChanged;    // the normalised position, whoever moved or resized the content
  Vec2 Normalised() const;  // 0 to 1; y is 1 at the top
  void SetNormalised(Vec2 position);
  // How far the content has gone up and to the left, in layout units.
  Vec2 Offset() const;
  void SetOffset(Vec2 offset);
  Vec2 Velocity() const { return velocity_; }  // layout units a second
  void SetVelocity(Vec2 velocity) { velocity_ = velocity; }
  void Stop() { velocity_ = {}; }
  bool Dragging() const { return dragging_; }
  bool OnPointer(PointerEvent& event) override;  // a drag of the content; also called with events of another node

  const Node* Viewport() const { return viewport ? viewport.get() : GetNode(); }
  Rect ContentRect() const;  // as the viewport sees it

 protected:
  void LateUpdate() override;
  void OnDisable() override;

 private:
  Vec2 WayBack(Vec2 moved) const;  // how far the content has to go back to leave no gap
  void Move(Vec2 by);
  void Drag(Vec2 pointer);
  bool IsForOuter(const PointerEvent& drag) const;  // a list around this one, which scrolls the other way

  Vec2 velocity_, contentStart_, pointerStart_, lastPosition_;
  Rect lastContent_, lastView_;
  bool dragging_ = false;
};

// ScrollList shows a list of any length in the ScrollArea around it, on the area's content. Its cells are copies of one
// template, in a column, or a row where the area scrolls sideways. The content may hold other children: they scroll
// along and stay where they are.
//   list->onItemRender = {this, &UIMail::ShowLetter};
//   list->SetCount(letters.size());
class ScrollList : public Component {
 public:
  Ref<Node> cell;  // the hidden template of a cell
  Vec2 spacing;
  int columns = 1;              // or rows, in a list that scrolls sideways
  float before = 0, after = 0;  // room at both ends
  FIELDS(ScrollList, cell, spacing, columns, before, after)

  Callback<void(int index, Node* cell)> onItemRender;
  void SetCount(int count);  // lays out and renders again
  int Count() const { return count_; }
  void ScrollTo(int index, double seconds);  // unscaled, cubic in and out; 0 comes with the next update
  void Refresh();                            // renders the visible cells again
  Node* CellAt(int index) const;             // none while it is out of sight

 protected:
  void Awake() override;

 private:
  struct Shown {
    int index;
    Ref<Node> node;
  };
  bool Sideways() const { return area_->horizontal && !area_->vertical; }
  float Step() const;  // from one line of cells to the next
  int Lines() const { return (count_ + columns - 1) / columns; }
  void Fill(bool renderAll);
  void Place(Node* node, int index) const;
  Node* TakeCell();

  Ref<ScrollArea> area_;
  std::vector<Shown> shown_;
  std::vector<Ref<Node>> spare_;
  int count_ = 0;
  int fills_ = 0;
  Tween scrolling_;
};

}  // namespace engine
