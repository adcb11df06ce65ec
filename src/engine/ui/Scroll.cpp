#include "engine/ui/Scroll.h"

#include <algorithm>
#include <cmath>

#include "engine/Clock.h"

namespace engine {

namespace {

constexpr float kWheelStep = 90;  // layout units a turn

// How far a content shows itself pulled that was pulled too far: ever less, and never a whole view.
float Stretch(float pulled, float view) {
  return std::copysign((1 - 1 / (std::abs(pulled) * 0.55f / view + 1)) * view, pulled);
}

float Back(float low, float high, float viewLow, float viewHigh) {
  if (low > viewLow) return viewLow - low;
  return high < viewHigh ? viewHigh - high : 0;
}

}  // namespace

// --- ScrollArea ---

Rect ScrollArea::ContentRect() const {
  auto rect = content->LocalRect();
  for (const Node* node = content.get(); node && node != Viewport(); node = node->Parent().get()) {
    const auto place = node->LocalPosition();
    const auto& scale = node->LocalScale();
    rect = {rect.x * scale.x + place.x, rect.y * scale.y + place.y, rect.width * scale.x, rect.height * scale.y};
  }
  return rect;
}

Vec2 ScrollArea::WayBack(Vec2 moved) const {
  if (movement == Unrestricted) return {};
  const auto view = Viewport()->LocalRect();
  auto rect = ContentRect();
  // A content that is smaller than the view rests at the side of its pivot.
  const auto pivot = content->GetLayout().pivot;
  const Vec2 room{std::max(0.0f, view.width - rect.width), std::max(0.0f, view.height - rect.height)};
  const Vec2 low = rect.Min() + moved - room * pivot, high = low + rect.Size() + room;
  return {horizontal ? Back(low.x, high.x, view.x, view.x + view.width) : 0,
          vertical ? Back(low.y, high.y, view.y, view.y + view.height) : 0};
}

void ScrollArea::Move(Vec2 by) {
  if (by != Vec2()) content->SetLocalPosition(content->LocalPosition() + by);
}

Vec2 ScrollArea::Normalised() const {
  const auto view = Viewport()->LocalRect(), rect = ContentRect();
  auto part = [](float hidden, float length, float viewLength) {
    if (length > viewLength) return hidden / (length - viewLength);
    return hidden > 0 ? 1.0f : 0.0f;
  };
  return {part(view.x - rect.x, rect.width, view.width), part(view.y - rect.y, rect.height, view.height)};
}

void ScrollArea::SetNormalised(Vec2 position) {
  const auto view = Viewport()->LocalRect(), rect = ContentRect();
  const auto hidden = rect.Size() - view.Size();
  Move({hidden.x > 0 ? view.x - position.x * hidden.x - rect.x : 0,
        hidden.y > 0 ? view.y - position.y * hidden.y - rect.y : 0});
}

Vec2 ScrollArea::Offset() const {
  const auto view = Viewport()->LocalRect(), rect = ContentRect();
  return {view.x - rect.x, rect.Max().y - view.Max().y};
}

void ScrollArea::SetOffset(Vec2 offset) {
  const auto by = offset - Offset();
  Move({-by.x, by.y});
}

bool ScrollArea::OnPointer(PointerEvent& event) {
  if (!content) return false;
  switch (event.kind) {
    case PointerEvent::Catch: Stop(); break;
    case PointerEvent::BeginDrag:
      if (IsForOuter(event)) return false;
      dragging_ = true;
      pointerStart_ = event.In(Viewport());
      contentStart_ = content->LocalPosition();
      break;
    case PointerEvent::Drag:
      if (dragging_) Drag(event.In(Viewport()));
      break;
    case PointerEvent::EndDrag: dragging_ = false; break;
    case PointerEvent::Wheel: {
      if (sensitivity == 0) return false;
      const float by = event.delta.y * sensitivity * kWheelStep;
      const Vec2 moved = vertical ? Vec2(0, -by) : Vec2(by, 0);
      Move(moved + WayBack(moved));
      break;
    }
    default: return false;
  }
  return true;
}

bool ScrollArea::IsForOuter(const PointerEvent& drag) const {
  const auto way = drag.position - drag.pressPosition;
  const auto moves = std::abs(way.x) > std::abs(way.y) ? &ScrollArea::horizontal : &ScrollArea::vertical;
  if (this->*moves || !GetNode()->Parent()) return false;
  auto outer = GetNode()->Parent()->GetInParents<ScrollArea>();
  return outer && (*outer).*moves;
}

void ScrollArea::Drag(Vec2 pointer) {
  auto way = contentStart_ + pointer - pointerStart_ - content->LocalPosition();
  if (!horizontal) way.x = 0;
  if (!vertical) way.y = 0;
  const auto back = WayBack(way), view = Viewport()->Size();
  way += back;
  if (movement == Elastic) way -= {Stretch(back.x, view.x), Stretch(back.y, view.y)};
  Move(way);
}

void ScrollArea::OnDisable() {
  dragging_ = false;
  Stop();
}

void ScrollArea::LateUpdate() {
  if (!content) return;
  const float delta = Clock::UnscaledDelta();
  if (!dragging_ && delta > 0) {
    const auto back = WayBack({});
    if (back != Vec2() || velocity_ != Vec2()) {
      auto roll = [&](float back, float& speed) {
        float way = 0;
        if (back != 0 && movement == Elastic) {
          way = SmoothDamp(0, back, speed, elasticity, delta);
          if (std::abs(back) < 0.1f) way = back, speed = 0;
        } else if (inertia) {
          speed *= std::pow(deceleration, delta);
          if (std::abs(speed) < 1) speed = 0;
          way = speed * delta;
        } else {
          speed = 0;
        }
        return way;
      };
      Vec2 way{roll(back.x, velocity_.x), roll(back.y, velocity_.y)};
      if (movement == Clamped) way += WayBack(way);
      Move(way);
    }
  }
  const Vec2 position = content->LocalPosition();
  if (dragging_ && inertia && delta > 0)
    velocity_ = Lerp(velocity_, (position - lastPosition_) / delta, std::min(1.0f, delta * 10));
  lastPosition_ = position;

  const auto rect = ContentRect(), view = Viewport()->LocalRect();
  if (rect == lastContent_ && view == lastView_) return;
  lastContent_ = rect;
  lastView_ = view;
  onChanged(Normalised());
}

// --- ScrollList ---

void ScrollList::Awake() {
  area_ = GetNode()->GetInParents<ScrollArea>();
  if (cell) cell->SetActive(false);
  if (area_) area_->onChanged += {this, [this](Vec2) { Fill(false); }};
}

float ScrollList::Step() const {
  const auto step = cell->Size() + spacing;
  return Sideways() ? step.x : step.y;
}

void ScrollList::SetCount(int count) {
  count_ = std::max(count, 0);
  cell->SetActive(false);
  const float gap = Sideways() ? spacing.x : spacing.y;
  const float length = before + after + (count_ ? static_cast<float>(Lines()) * Step() - gap : 0);
  auto size = area_->content->Size();
  (Sideways() ? size.x : size.y) = length;
  area_->content->SetSize(size);
  Fill(true);
}

void ScrollList::Refresh() { Fill(true); }

Node* ScrollList::CellAt(int index) const {
  for (auto& shown : shown_)
    if (shown.index == index) return shown.node.get();
  return nullptr;
}

void ScrollList::ScrollTo(int index, double seconds) {
  scrolling_.Kill();
  const auto view = area_->Viewport()->Size(), size = area_->content->Size();
  const float most = std::max(0.0f, Sideways() ? size.x - view.x : size.y - view.y);
  const float to = std::clamp(static_cast<float>(index / columns) * Step(), 0.0f, most);
  const auto from = area_->Offset();
  scrolling_ = TweenFloat(this, Sideways() ? from.x : from.y, to, seconds, {this, [this](float at) {
                                                                              if (area_->Dragging()) {
                                                                                scrolling_.Kill();
                                                                                return;
                                                                              }
                                                                              area_->Stop();
                                                                              auto offset = area_->Offset();
                                                                              (Sideways() ? offset.x : offset.y) = at;
                                                                              area_->SetOffset(offset);
                                                                            }});
  scrolling_.SetEase(Ease::InOutCubic).IgnoreTimeScale();
}

void ScrollList::Fill(bool renderAll) {
  if (!cell) return;
  const auto offset = area_->Offset(), view = area_->Viewport()->Size();
  const float from = (Sideways() ? offset.x : offset.y) - before, length = Sideways() ? view.x : view.y;
  const float step = std::max(Step(), 1.0f);
  const int first = std::max(0, static_cast<int>(std::floor(from / step))) * columns;
  const int end = std::min(count_, static_cast<int>(std::ceil((from + length) / step)) * columns);

  std::erase_if(shown_, [&](const Shown& shown) {
    if (shown.node && shown.index >= first && shown.index < end) return false;
    if (shown.node) {
      shown.node->SetActive(false);
      spare_.push_back(shown.node);
    }
    return true;
  });
  // Rendering a cell may fill the list anew; then this pass is out of date.
  const int pass = ++fills_;
  for (int index = first; index < end && pass == fills_; ++index) {
    auto* node = CellAt(index);
    if (node && !renderAll) continue;
    if (!node) {
      node = TakeCell();
      shown_.push_back({index, node});
      Place(node, index);
    }
    onItemRender(index, node);
  }
}

Node* ScrollList::TakeCell() {
  while (!spare_.empty()) {
    auto node = spare_.back();
    spare_.pop_back();
    if (!node) continue;
    node->SetActive(true);
    return node.get();
  }
  auto* node = cell->Clone(area_->content.get());
  node->SetActive(true);
  return node;
}

void ScrollList::Place(Node* node, int index) const {
  auto layout = cell->GetLayout();
  const auto size = cell->Size();
  const float along = before + static_cast<float>(index / columns) * Step();
  const float across = static_cast<float>(index % columns) - static_cast<float>(columns - 1) / 2;
  if (Sideways()) {
    layout.anchorMin.x = layout.anchorMax.x = 0;
    layout.size.x = size.x;
    layout.position.x = along + size.x * layout.pivot.x;
    layout.position.y -= across * (size.y + spacing.y);
  } else {
    layout.anchorMin.y = layout.anchorMax.y = 1;
    layout.size.y = size.y;
    layout.position.y = -along - size.y * (1 - layout.pivot.y);
    layout.position.x += across * (size.x + spacing.x);
  }
  node->SetLayout(layout);
}

}  // namespace engine
