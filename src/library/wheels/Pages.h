#pragma once
// Further scroll areas that come to rest on whole pages. They differ in what turns a page and in how they glide there.

#include "engine/ui/Carousel.h"
#include "ui/elements/UIElement.h"
#include "ui/wheels/PageScrollView.h"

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
