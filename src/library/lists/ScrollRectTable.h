#pragma once
// ScrollRectTable is for items whose size is known only once they are filled, such as texts. It stands on the content
// of a ScrollArea. Lines that were never seen count as long as the template, and are corrected unnoticed.
// An index may have a fraction: 2.5 is the middle of item 2, where a line has one item.

#include "engine/ui/Controls.h"
#include "engine/ui/Scroll.h"
#include "library/collections/SimpleEnumerable.h"

class ScrollRectTable : public Component {
 public:
  enum Axis { Horizontal, Vertical };
  enum Corner { LeftTop, LeftBottom, RightTop, RightBottom };  // of item 0

  Ref<Node> m_Item;
  int m_Unit = 1;          // items in a line
  float m_Elastic = 0.2f;  // the part of the view that it can be pulled beyond an end, a half at most
  Vec2 m_Spacing;
  Axis m_Axis = Horizontal;
  Corner m_Corner = LeftTop;
  bool m_Center = false;  // each line, across the view
  float m_Anchor = 0;     // the focus, from 0 at the view's leading edge to 1
  float m_Align = 0;      // of items that are shorter than their line, 0 to 1
  bool m_Fixed = false;   // a list that fits the view doesn't move
  Ref<ScrollBar> scrollbar;
  int maxRenderNumber = 10000;
  FIELDS(ScrollRectTable, m_Item, m_Unit, m_Elastic, m_Spacing, m_Axis, m_Corner, m_Center, m_Anchor, m_Align, m_Fixed,
         scrollbar, maxRenderNumber)

  Callback<void(int index, Node*item, const Value&data)> onRender, onRelease;
  Callback<void()> onDragFront, onDragBack;        // a drag has pulled it to the limit; once in each
  Callback<void()> onEndDragFront, onEndDragBack;  // and has ended
  bool moving = false;                             // while the owner moves it, the scroll bar has no say

  void SetData(const std::vector<Value>& list);  // which has to outlive the table
  void SetData(std::vector<Value>&&) = delete;
  void SetData(int size);
  void SetIndex(float index);   // brings it to the focus, as far as the ends allow, and fills all items anew
  void NearIndex(float index);  // the same, but items that stay in view are kept
  void SetValue(float value);   // of the scroll bar
  void Stop() { area_->Stop(); }
  void OnScreenChanged();

  float baseIndex() const { return IndexAt(GetLane().Scrolled() + m_Anchor * GetLane().View()); }
  int index() const { return static_cast<int>(baseIndex()) / m_Unit * m_Unit; }  // the first of the focus's line
  float startIndex() const { return IndexAt(GetLane().Scrolled()); }
  float endIndex() const { return IndexAt(GetLane().Scrolled() + GetLane().View()); }
  float scrollbarValue() const;
  bool dragging() const { return area_->Dragging(); }

 protected:
  void Awake() override;

 private:
  Lane GetLane() const;
  float IndexAt(float offset) const;
  float SeenPart() const;  // of all items
  void Refresh();
  void Clear();
  void GoTo(float index, float focus);
  void OnScroll();
  void OnEndDrag();
  void Render();
  void AddItem(int index);
  void Release(int index, Ref<Node> item);
  bool Measure(IndexRange lines, int steady);
  void PlaceLine(int line);
  std::vector<Ref<Node>> ItemsOf(int line) const;

  Ref<ScrollArea> area_;
  SimpleEnumerable<Value> data_;
  Track lines_;  // each with the spacing after it
  Recycler<Ref<Node>> items_;
  bool pulledFront_ = false, pulledBack_ = false;
};
