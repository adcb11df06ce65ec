/*
 * Both page views let a Pager follow the scroll area and choose the page to glide to when a drag
 * ends. UIPageable reports a page once the glide has arrived, UIPageView as soon as it sets out.
 * LRGameObjectLogic only matches two arrows to a carousel's selected page.
 */
#include "library/wheels/Pages.h"

// --- UIPageable ---

void UIPageable::Init(Ref<ScrollArea> scrollRect, int cellCount, int initIndex) {
  pager_.Follow(this, scrollRect);
  pager_.count = cellCount;
  pager_.onBeginDrag = [this] { OnBeginDragDelegate(); };
  pager_.onEndDrag = {this, &UIPageable::EndDrag};
  GotoPage(initIndex, 100);
}

void UIPageable::GotoPage(int index, float smooting) {
  page_ = pager_.Clamped(index);
  // Without a speed this takes 20 / 4 = 5 frames. The 100 from Init gives 0.2, less than the
  // single frame by which Update advances.
  pager_.GlideTo(page_, Leg::Closing, 20 / (smooting > 0 ? smooting : 4));
}

void UIPageable::Update() {
  // told_ changes only on arrival, so a drag that falls back to the same page reports nothing, nor
  // does a start on page 0.
  if (pager_.Advance(1) && std::exchange(told_, page_) != page_) DelegatePageChanged(page_);
}

void UIPageable::EndDrag() {
  OnEndDragDelegate();
  GotoPage(page_ + pager_.Turned(0.3f));
}

// --- UIPageView ---

namespace Framework::UI {

void UIPageView::OnCreate() {
  UIElement::OnCreate();
  pager_.Follow(this, Get<ScrollArea>());
  pager_.onEndDrag = {this, &UIPageView::EndDrag};
}

void UIPageView::Init(Callback<void(int, bool)> onPageChange) {
  onPageChange_ = std::move(onPageChange);
  pager_.count = static_cast<int>(pager_.area->content->Children().size());
}

void UIPageView::PageTo(int index) {
  // An index out of range is ignored here, whereas UIPageable::GotoPage clamps it.
  if (index >= 0 && index < pager_.count) GlideTo(index, false);
}

void UIPageView::SetPageIndex(int index, bool fromDrag) {
  // page_ starts at -1, so even page 0 is reported the first time.
  if (std::exchange(page_, index) != index) onPageChange_(index, fromDrag);
}

void UIPageView::GlideTo(int index, bool fromDrag) {
  pager_.GlideTo(index, Leg::Closing, 0.25);
  SetPageIndex(index, fromDrag);
}

void UIPageView::EndDrag() {
  if (pager_.count == 0) return;
  // A turned page adds its share of the row, 0.25 with four pages. Starting from the position and
  // not from page_ lets a long drag pass several pages.
  const float push = static_cast<float>(pager_.Turned(0.1f)) / static_cast<float>(pager_.count);
  GlideTo(pager_.Nearest(pager_.Position() + push), true);
}

}  // namespace Framework::UI

// --- LRGameObjectLogic ---

void LRGameObjectLogic::UpdateUI() {
  constexpr int kLast = 5;
  if (leftObj) leftObj->SetActive(index != 0);
  if (rightObj) rightObj->SetActive(index != kLast);
}

void LRGameObjectLogic::But_Left() {
  // The index comes from the carousel and not from the button, which is why But_Right can call
  // this too.
  index = carousel->Selected();
  UpdateUI();
}
