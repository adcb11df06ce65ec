/*
 * Brings a scroll area to rest on whole pages. Pager turns page numbers into positions from 0 to 1
 * and glides between them, while PageScrollView decides which page comes next after a drag or a
 * pause. Its Update moves the glide on, so a glide only progresses while the component is updated.
 */
#include "ui/wheels/PageScrollView.h"

#include "engine/scene/Layout.h"
#include "ui/wheels/MonoHandler.h"

// --- Pager ---

void Pager::Follow(Component* owner, Ref<ScrollArea> followed) {
  // Following the same area again changes nothing, which avoids a second relay on its node.
  if (std::exchange(area, followed) == followed) return;
  area->sensitivity = 0;  // a mouse wheel would leave it between two pages
  auto begin = [this](const PointerEvent& event) {
    // Otherwise the glide would go on moving the content under the finger.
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
  // Content that fits its area has no way to scroll, so the division is avoided and the position
  // is 0.
  return lane.Most() > 0 ? lane.Scrolled() / lane.Most() : 0;
}

void Pager::SetPosition(float position) {
  const Lane lane(area, vertical ? Lane::Down : Lane::Right);
  lane.ScrollTo(position * lane.Most());
}

float Pager::PositionOf(int page) const {
  // With 5 pages, page 2 lies at 2 / 4 = 0.5. A single page or none lies at 0.
  return count > 1 ? static_cast<float>(Clamped(page)) / static_cast<float>(count - 1) : 0;
}

int Pager::Nearest(float position) const {
  // Rounds halves down: with 5 pages, 0.375 gives 1.5 - 0.5 = 1 and so page 1, while 0.4 gives 1.1
  // and so page 2.
  return Clamped(static_cast<int>(std::ceil(position * static_cast<float>(count - 1) - 0.5f)));
}

int Pager::Turned(float part) const {
  const float way = Position() - dragStart_;
  if (std::abs(way) * static_cast<float>(count) < part) return 0;
  return way < 0 ? -1 : 1;
}

void Pager::JumpTo(int page) {
  // The scroll range comes from the layout, so pages added in this frame must be laid out first.
  Layout::RebuildNow(area->content.get());
  SetPosition(PositionOf(page));
}

void Pager::GlideTo(int page, Leg (*leg)(double, double), double time) {
  Layout::RebuildNow(area->content.get());  // pages may have come in this frame
  glide_.Begin(Position(), leg(PositionOf(page) - Position(), time));
}

bool Pager::Advance(double time) {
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
  // Pages may have gone, so the current one is pulled back into range.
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
  pager_.JumpTo(page);
  // No distance is left to glide. This sets page_ and tells the listener.
  ScrollPage(page);
}

void PageScrollView::OnEndDrag(const PointerEvent& event) {
  const auto way = event.position - event.pressPosition;
  // A drag to the left, or one with growing y when vertical, leads to the next page. It counts
  // from page_, not from where the content lies.
  ScrollPage(CaculateMinDistancePage(pager_.vertical ? way.y > 0 : way.x < 0));
  waited_ = 0;
}

void PageScrollView::Update() {
  pager_.Advance(Clock::Delta());
  // Time adds up only while auto-scroll is on and no finger drags.
  if (!IsAutoScroll || pager_.area->Dragging() || (waited_ += Clock::Delta()) < AutoScrollTime) return;
  waited_ = 0;
  // Turns round at either end: three pages run 0, 1, 2, 1, 0.
  if (page_ == 0 || page_ == pager_.count - 1) autoMoveDir_ = page_ == 0 ? 1 : -1;
  ScrollPage(page_ + autoMoveDir_);
}
