#pragma once
// ScrollArea moves its content under the finger, Lane measures one along the way that a list runs, and ScrollList fills
// one with as few cells as the screen shows.

#include "engine/animation/Tween.h"
#include "engine/scene/Input.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Recycler.h"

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
  void Shift(Vec2 by);                         // moves the content unnoticed: its speed stays what it was
  Vec2 Velocity() const { return velocity_; }  // layout units a second
  void SetVelocity(Vec2 velocity) { velocity_ = velocity; }
  void Stop() { velocity_ = {}; }
  bool Dragging() const { return finger_.has_value(); }
  bool OnPointer(PointerEvent& event) override;  // the first finger drags; one that stops a fast roll clicks nothing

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

  Vec2 velocity_, pointer_, lastPosition_;
  Rect lastContent_, lastView_;
  std::optional<int> finger_;  // that drags
};

// Distances count from the edge of the content at which the list begins.
class Lane {
 public:
  enum Direction { Down, Right, Up, Left };
  Lane(Ref<ScrollArea> area, Direction direction) : area_(area), direction_(direction) {}
  explicit Lane(Ref<ScrollArea> area) : Lane(area, area->horizontal && !area->vertical ? Right : Down) {}

  bool Sideways() const { return direction_ == Right || direction_ == Left; }
  Vec2 Forward() const;
  float Along(Vec2 size) const { return Sideways() ? size.x : size.y; }
  float Across(Vec2 size) const { return Sideways() ? size.y : size.x; }
  Vec2 Size(float along, float across) const { return Sideways() ? Vec2{along, across} : Vec2{across, along}; }

  float View() const { return Along(area_->Viewport()->Size()); }
  float Most() const;                    // that it can be scrolled
  float Scrolled() const;                // below 0 or above Most() while it is pulled beyond an end
  float InView(const Node* node) const;  // how far a node's pivot stands from the view's leading edge
  IndexRange Seen(const Track& track) const { return track.Between(Scrolled(), Scrolled() + View()); }

  void ScrollTo(float scrolled) const;  // and it stands still
  void Shift(float by) const;           // when that much has come in before what is seen
  // Never beyond the end. A finger that drags takes over; the tween still ends in its time.
  Tween Glide(Object* owner, float to, double seconds) const;
  // Of the content. Its beginning stays where it is, unless that would leave the view beyond its end.
  void SetLength(float length) const;
  void SwitchOffLayout() const;  // of the content, for a list that places its cells itself

  void Pin(Node* node) const;                       // anchors and pivot at the leading edge of its parent
  void Place(Node* node, float start) const;        // of its own leading edge
  void PlaceAcross(Node* node, float start) const;  // from the left, or from the top in a list that runs sideways

 private:
  float Limit() const;  // Most(), unless the area has no ends

  Ref<ScrollArea> area_;
  Direction direction_;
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
  void Fill();
  void Place(Node* node, int index) const;

  Ref<ScrollArea> area_;
  Track lines_;
  Recycler<Ref<Node>> cells_;
  int count_ = 0;
  Tween scrolling_;
};

}  // namespace engine
