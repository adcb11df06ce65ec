/*
 * Turns scroll areas into paged views. Pager maps the pages onto positions, relays drags and runs
 * the glide; the three views choose the next page, call GlideTo and must then call Advance in each
 * Update, or nothing moves. The count has to be set before a page is chosen, because pages are
 * clamped to it. PageScrollView and UIPageView report a page when its glide begins, UIPageable
 * when it has arrived. LRGameObjectLogic stands apart and only shows or hides two arrows.
 */
#include "ui/wheels/Pages.h"

#include "engine/scene/Layout.h"
#include "ui/elements/Relays.h"

// --- Pager ---

void Pager::Follow(Component* owner, Ref<ScrollArea> followed) {
  if (std::exchange(area, followed) == followed) return;
  area->sensitivity = 0;  // a mouse wheel would leave it between two pages
  // The handlers look up onBeginDrag and onEndDrag when a drag happens, so an owner may set them
  // after Follow. The glide stops first, or Advance would go on moving the area during the drag.
  auto begin = [this](const PointerEvent& event) {
    glide_.Stop();
    dragStart_ = Position();
    onBeginDrag(event);
  };
  auto* relay = area->GetNode()->Add<MonoHandler>();
  relay->OnBeginDragDelegate = {owner, begin};
  relay->OnEndDragDelegate = {owner, [this](const PointerEvent& event) { onEndDrag(event); }};
}

float Pager::Position() const {
  const Lane lane(area, vertical ? Lane::Down : Lane::Right);
  return lane.Most() > 0 ? lane.Scrolled() / lane.Most() : 0;
}

void Pager::SetPosition(float position) {
  const Lane lane(area, vertical ? Lane::Down : Lane::Right);
  lane.ScrollTo(position * lane.Most());
}

float Pager::PositionOf(int page) const {
  return count > 1 ? static_cast<float>(Clamped(page)) / static_cast<float>(count - 1) : 0;
}

int Pager::Nearest(float position) const {
  // With 5 pages, 0.375 lies halfway between pages 1 and 2: 1.5 - 0.5 is 1, and ceil leaves it at
  // 1, where rounding would give 2.
  return Clamped(static_cast<int>(std::ceil(position * static_cast<float>(count - 1) - 0.5f)));
}

int Pager::Turned(float part) const {
  const float way = Position() - dragStart_;
  if (std::abs(way) * static_cast<float>(count) < part) return 0;
  return way < 0 ? -1 : 1;
}

void Pager::JumpTo(int page) {
  Layout::RebuildNow(area->content.get());
  SetPosition(PositionOf(page));
}

void Pager::GlideTo(int page, Leg (*leg)(double, double), double time) {
  Layout::RebuildNow(area->content.get());  // pages may have come in this frame
  glide_.Begin(Position(), leg(PositionOf(page) - Position(), time));
}

bool Pager::Advance(double time) {
  // True comes once per glide, from the call that ends it; a pager at rest gives false.
  if (!glide_.Moving()) return false;
  SetPosition(static_cast<float>(glide_.Advance(time)));
  return !glide_.Moving();
}

// --- PageScrollView ---

void PageScrollView::Awake() {
  if (!Get<ScrollArea>()) throw std::runtime_error("未查询到scrollRect");  // "No scroll area found"
  content_ = Find("Viewport/Content");
  pager_.Follow(this, Get<ScrollArea>());
  pager_.onBeginDrag = {this, &PageScrollView::OnBeginDrag};
  pager_.onEndDrag = {this, &PageScrollView::OnEndDrag};
  UpdatePageCount();
}

void PageScrollView::UpdatePageCount() {
  pager_.vertical = pageScrollType == PageScrollType::Vertical;
  if (content_) pager_.count = static_cast<int>(std::ranges::count_if(content_->Children(), &Node::Active));
  page_ = pager_.Clamped(page_);
}

void PageScrollView::ScrollPage(int page) {
  page_ = pager_.Clamped(page);
  auto evenly = [](double distance, double time) { return Leg::Eased(distance, time, Ease::Linear); };
  pager_.GlideTo(page_, evenly, moveTime);
  onPageChange(page_);
}

void PageScrollView::ScrollPageImmediately(int page) {
  if (page >= pager_.count) {
    page_ = 0;
    return;
  }
  // ScrollPage then glides from the page to itself, which leaves it in place but still sets page_
  // and calls onPageChange.
  pager_.JumpTo(page);
  ScrollPage(page);
}

void PageScrollView::OnEndDrag(const PointerEvent& event) {
  const auto way = event.position - event.pressPosition;
  ScrollPage(CaculateMinDistancePage(pager_.vertical ? way.y > 0 : way.x < 0));
  waited_ = 0;
}

void PageScrollView::Update() {
  pager_.Advance(Clock::Delta());
  if (!IsAutoScroll || pager_.area->Dragging() || (waited_ += Clock::Delta()) < AutoScrollTime) return;
  waited_ = 0;
  // Turns round at both ends: three pages go 0, 1, 2, 1, 0.
  if (page_ == 0 || page_ == pager_.count - 1) autoMoveDir_ = page_ == 0 ? 1 : -1;
  ScrollPage(page_ + autoMoveDir_);
}

// --- UIPageable ---

void UIPageable::Init(Ref<ScrollArea> scrollRect, int cellCount, int initIndex) {
  pager_.Follow(this, scrollRect);
  pager_.count = cellCount;
  pager_.onBeginDrag = [this] { OnBeginDragDelegate(); };
  pager_.onEndDrag = {this, &UIPageable::EndDrag};
  // 20 / 100 is a fifth of a frame, so the first Update already arrives.
  GotoPage(initIndex, 100);
}

void UIPageable::GotoPage(int index, float smooting) {
  page_ = pager_.Clamped(index);
  pager_.GlideTo(page_, Leg::Closing, 20 / (smooting > 0 ? smooting : 4));
}

void UIPageable::Update() {
  // told_ changes on arrival only, so a page given up in mid-glide is not told, nor is a return to
  // the page told last.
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
  if (index >= 0 && index < pager_.count) GlideTo(index, false);
}

void UIPageView::SetPageIndex(int index, bool fromDrag) {
  if (std::exchange(page_, index) != index) onPageChange_(index, fromDrag);
}

void UIPageView::GlideTo(int index, bool fromDrag) {
  pager_.GlideTo(index, Leg::Closing, 0.25);
  SetPageIndex(index, fromDrag);
}

void UIPageView::EndDrag() {
  if (pager_.count == 0) return;
  // With 5 pages, a drag from page 1 at 0.25 to 0.28 counts as 0.15, which is over 0.1, and adds 1
  // / 5: 0.48 is nearest to page 2.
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
  // Either arrow ends here, and the index is read from the carousel, not counted up or down.
  index = carousel->Selected();
  UpdateUI();
}
