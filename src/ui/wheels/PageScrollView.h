#pragma once
// PageScrollView is a scroll area that comes to rest on whole pages.

#include "engine/ui/Scroll.h"
#include "ui/wheels/Course.h"

// The pages below a finger. Positions go from 0 at the first page to 1 at the last.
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
