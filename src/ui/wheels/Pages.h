#pragma once
// Scroll areas that come to rest on whole pages. The three differ in what turns a page and in how they glide there.

#include "engine/ui/Carousel.h"
#include "engine/ui/Scroll.h"
#include "ui/elements/UIElement.h"
#include "ui/wheels/Course.h"

// What they share. Positions go from 0 at the first page to 1 at the last.
class Pager {
 public:
  Ref<ScrollArea> area;
  int count = 0;
  bool vertical = false;
  Callback<void(const PointerEvent&)> onBeginDrag, onEndDrag;

  void Follow(Component* owner, Ref<ScrollArea> followed);  // the owner holds this pager
  float Position() const;
  float PositionOf(int page) const;
  int Clamped(int page) const { return std::max(0, std::min(page, count - 1)); }
  int Nearest(float position) const;  // the earlier of two
  // -1 or 1 when the last drag has covered that part of a page, or else 0.
  int Turned(float part) const;

  void JumpTo(int page);
  void GlideTo(int page, Leg (*leg)(double distance, double time), double time);
  bool Advance(double time);  // true when it arrives
  bool Moving() const { return glide_.Moving() || (area && area->Dragging()); }

 private:
  void SetPosition(float position);
  Course glide_;
  float dragStart_ = 0;
};

enum class PageScrollType { Horizontal, Vertical };

// Any drag turns a page. It can also leaf forwards and back by itself, as a row of offers does.
class PageScrollView : public Component {
 public:
  PageScrollType pageScrollType = PageScrollType::Horizontal;
  bool IsAutoScroll = false;
  float moveTime = 0.3f, AutoScrollTime = 3;  // seconds
  FIELDS(PageScrollView, pageScrollType, IsAutoScroll, moveTime, AutoScrollTime)

  Callback<void(int page)> onPageChange;  // when a glide begins
  int CurrentPage() const { return page_; }
  void UpdatePageCount();  // the active children of "Viewport/Content"
  int ChildCount() const { return content_ ? static_cast<int>(content_->Children().size()) : 0; }
  void ScrollPage(int page);
  void ScrollPageImmediately(int page);
  int CaculateMinDistancePage() const { return pager_.Nearest(pager_.Position()); }
  int CaculateMinDistancePage(bool isLeft) const { return pager_.Clamped(page_ + (isLeft ? 1 : -1)); }

 protected:
  virtual void OnBeginDrag(const PointerEvent&) {}
  virtual void OnEndDrag(const PointerEvent& event);
  void Awake() override;
  void Start() override { UpdatePageCount(); }
  void Update() override;

 private:
  Pager pager_;
  Ref<Node> content_;
  int page_ = 0, autoMoveDir_ = 1;
  float waited_ = 0;
};

// A drag over 0.3 of a page turns it. It glides by frames, not by time, and tells of the page when it has arrived.
class UIPageable : public Component {
 public:
  Callback<void()> OnBeginDragDelegate, OnEndDragDelegate;
  Callback<void(int page)> DelegatePageChanged;

  void Init(Ref<ScrollArea> scrollRect, int cellCount, int initIndex);
  void GotoPage(int index, float smooting = -1);  // takes 20 / smooting frames; 5 unless told
  bool Moving() const { return pager_.Moving(); }

 private:
  void Update() override;
  void EndDrag();

  Pager pager_;
  int page_ = 0, told_ = 0;
};

namespace Framework::UI {

// A drag may go over several pages; a short one is enough for the next.
class UIPageView : public UIElement {
 public:
  void Init(Callback<void(int page, bool fromDrag)> onPageChange);  // a page for each child of the content
  void PageTo(int index);
  void SetPageIndex(int index, bool fromDrag);
  void SetScrollAble(bool able) { pager_.area->SetEnabled(able); }

 protected:
  void OnCreate() override;
  void Update() override { pager_.Advance(Clock::Delta()); }

 private:
  void GlideTo(int index, bool fromDrag);
  void EndDrag();

  Pager pager_;
  Callback<void(int, bool)> onPageChange_;
  int page_ = -1;
};

}  // namespace Framework::UI

// The arrows beside a Carousel of six: each hides at its end. The window binds its buttons to But_Left and But_Right.
class LRGameObjectLogic : public Component {
 public:
  int index = 0;
  Ref<Node> leftObj, rightObj;
  Ref<Carousel> carousel;
  FIELDS(LRGameObjectLogic, index, leftObj, rightObj, carousel)

  void UpdateUI();
  void But_Left();
  void But_Right() { But_Left(); }

 private:
  void Awake() override { UpdateUI(); }
};
