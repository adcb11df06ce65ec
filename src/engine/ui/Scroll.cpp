/*
 * Moves a content inside a view by finger, wheel, momentum or code, and fills long lists with
 * cells that are used again. OnPointer() moves the content at once; LateUpdate() lets it roll or
 * spring back, and calls onChanged when the content or the view has changed. ScrollList listens to
 * that and shows the entries in view. Lane turns distances along one direction into moves of the
 * ScrollArea, so that lists share their arithmetic whichever way they run. Dragging, wheel and
 * rolling ask WayBack() where the ends are.
 */
#include "engine/ui/Scroll.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/ui/Groups.h"

namespace engine {

namespace {

constexpr float kWheelStep = 90;  // layout units a turn
constexpr float kRolling = 200;   // layout units a second, from which a touch only means "stop"
constexpr float kGive = 0.55f;    // the part of a pull beyond an end that shows at first

// How far a content shows itself pulled that was pulled too far: ever less, and never a whole view.
float Stretch(float pulled, float view) {
  return std::copysign((1 - 1 / (std::abs(pulled) * kGive / view + 1)) * view, pulled);
}

// The pull that shows as so much.
float Unstretch(float shown, float view) {
  // Undoes Stretch(): in a view of 1000 a pull of 1000 shows as 355, and 355 gives 1000 again. The
  // cap at 0.99 keeps the divisor above zero.
  return std::copysign((1 / (1 - std::min(std::abs(shown) / view, 0.99f)) - 1) * view / kGive, shown);
}

// The move that closes a gap at one end, or 0. The low end is asked first, so the stretch should
// be at least as long as the view.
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
  // Room widens a short content to the length of the view, which leaves it one resting place. With
  // a view of 500, a content of 300 and a pivot of 1, the 200 to spare go below it and it rests at
  // the top.
  const Vec2 room{std::max(0.0f, view.width - rect.width), std::max(0.0f, view.height - rect.height)};
  const Vec2 low = rect.Min() + moved - room * pivot, high = low + rect.Size() + room;
  return {horizontal ? Back(low.x, high.x, view.x, view.x + view.width) : 0,
          vertical ? Back(low.y, high.y, view.y, view.y + view.height) : 0};
}

void ScrollArea::Move(Vec2 by) {
  if (by != Vec2()) content->SetLocalPosition(content->LocalPosition() + by);
}

// 0 at the left or the bottom, 1 at the right or the top, and outside that range while a longer
// content is pulled. One that isn't longer than the view gives just 0 or 1, as there is nothing to
// divide by.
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
  // Offsets count from the left and the top while y grows upward, so a larger one moves the
  // content left and up.
  Move({-by.x, by.y});
}

void ScrollArea::Shift(Vec2 by) {
  Move(by);
  // Moved along, or LateUpdate() would take the shift for speed of the finger.
  lastPosition_ += by;
  if (by != Vec2()) lastContent_ = {};  // the listeners hear of it even if a finger takes it back in the same frame
}

bool ScrollArea::OnPointer(PointerEvent& event) {
  if (!content) return false;
  switch (event.kind) {
    case PointerEvent::Catch:
      event.spent |= velocity_.Length() > kRolling;
      Stop();
      return false;  // a list around this one stops too
    case PointerEvent::BeginDrag:
      if (IsForOuter(event)) return false;
      // A second finger's drag is taken but moves nothing until the first one has lifted.
      if (finger_) break;
      finger_ = event.finger;
      pointer_ = event.In(Viewport());
      break;
    case PointerEvent::Drag:
      if (finger_ == event.finger) Drag(event.In(Viewport()));
      break;
    case PointerEvent::EndDrag:
      if (finger_ == event.finger) finger_.reset();
      break;
    case PointerEvent::Wheel: {
      if (sensitivity == 0 || !(horizontal || vertical)) return false;
      const float by = event.delta.y * sensitivity * kWheelStep;
      const Vec2 moved = vertical ? Vec2(0, -by) : Vec2(by, 0);
      // The wheel doesn't stretch: what would pass an end is taken back in the same step, even if
      // movement is Elastic.
      Move(moved + WayBack(moved));
      break;
    }
    default: return false;
  }
  return true;
}

bool ScrollArea::IsForOuter(const PointerEvent& drag) const {
  const auto way = drag.position - drag.pressPosition;
  // A drag belongs to the nearest area above if this one can't move along its longer side and that
  // one can. Equal sides count as vertical.
  const auto moves = std::abs(way.x) > std::abs(way.y) ? &ScrollArea::horizontal : &ScrollArea::vertical;
  if (this->*moves || !GetNode()->Parent()) return false;
  auto outer = GetNode()->Parent()->GetInParents<ScrollArea>();
  return outer && (*outer).*moves;
}

// Each step goes on from where the content is, so that it may be moved or resized under the finger.
void ScrollArea::Drag(Vec2 pointer) {
  const auto view = Viewport()->Size(), beyond = WayBack({});
  auto way = pointer - pointer_;
  pointer_ = pointer;
  // The content shows a stretched pull, so it is turned back into the real one before the finger's
  // step is added, and stretched again below. In a view of 1000, content shown 355 beyond stands
  // for 1000; 100 more make 1100, which shows as 377.
  if (movement == Elastic) way += beyond - Vec2(Unstretch(beyond.x, view.x), Unstretch(beyond.y, view.y));
  if (!horizontal) way.x = 0;
  if (!vertical) way.y = 0;
  const auto back = WayBack(way);
  way += back;
  if (movement == Elastic) way -= {Stretch(back.x, view.x), Stretch(back.y, view.y)};
  Move(way);
}

void ScrollArea::OnDisable() {
  // A finger kept here would shut out later drags and hold back rolling and springing.
  finger_.reset();
  Stop();
}

void ScrollArea::LateUpdate() {
  if (!content) return;
  const float delta = Clock::UnscaledDelta();
  if (!finger_ && delta > 0) {
    const auto back = WayBack({});
    if (back != Vec2() || velocity_ != Vec2()) {
      auto roll = [&](float back, float& speed) {
        float way = 0;
        if (back != 0 && movement == Elastic) {
          way = SmoothDamp(0, back, speed, elasticity, delta);
          if (std::abs(back) < 0.1f) {
            way = back;
            speed = 0;
          }
        } else if (inertia) {
          // The part of the speed left after one second, whatever the frame rate: at 0.25, a speed
          // of 1000 is 500 after half a second.
          speed *= std::pow(deceleration, delta);
          if (std::abs(speed) < 1) speed = 0;
          way = speed * delta;
        } else {
          speed = 0;
        }
        return way;
      };
      Vec2 way{roll(back.x, velocity_.x), roll(back.y, velocity_.y)};
      // Clamped content loses what passes an end, and its speed on that axis alone.
      if (const auto over = WayBack(way); movement == Clamped) {
        way += over;
        velocity_ = {over.x == 0 ? velocity_.x : 0, over.y == 0 ? velocity_.y : 0};
      }
      Move(way);
    }
  }
  const Vec2 position = content->LocalPosition();
  // Smoothed over several frames, so that one uneven step doesn't decide the throw: at 60 frames a
  // second each counts for a sixth.
  if (finger_ && inertia && delta > 0)
    velocity_ = Lerp(velocity_, (position - lastPosition_) / delta, std::min(1.0f, delta * 10));
  lastPosition_ = position;

  const auto rect = ContentRect(), view = Viewport()->LocalRect();
  if (rect == lastContent_ && view == lastView_) return;
  // Stored before the call: if a listener uses Shift(), the cleared lastContent_ survives and the
  // next frame reports again.
  lastContent_ = rect;
  lastView_ = view;
  onChanged(Normalised());
}

// --- Lane ---

Vec2 Lane::Forward() const {
  // Indexed by direction_, so the order must match its values.
  constexpr Vec2 kWays[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
  return kWays[direction_];
}

float Lane::Most() const { return std::max(0.0f, Along(area_->content->Size()) - View()); }

float Lane::Limit() const { return area_->movement == ScrollArea::Unrestricted ? INFINITY : Most(); }

// Measured between the edges where content and view begin; negative while the content is pulled
// beyond its start.
float Lane::Scrolled() const {
  const auto view = area_->Viewport()->LocalRect(), rect = area_->ContentRect();
  return Along(Forward()) > 0 ? Along(view.Min() - rect.Min()) : Along(rect.Max() - view.Max());
}

float Lane::InView(const Node* node) const {
  const auto view = area_->Viewport()->LocalRect();
  const Vec2 place = area_->Viewport()->ToLocal(node->Position());
  return Along(Forward()) > 0 ? Along(place - view.Min()) : Along(view.Max() - place);
}

void Lane::ScrollTo(float scrolled) const {
  area_->Stop();
  Shift(scrolled - Scrolled());
}

void Lane::Shift(float by) const { area_->Shift(Forward() * -by); }

Tween Lane::Glide(Object* owner, float to, double seconds) const {
  area_->Stop();
  auto step = [lane = *this, to, from = std::optional<float>(), caught = false](float part) mutable {
    // Once a finger has caught the content, the remaining steps do nothing, even after it lifts.
    caught |= !lane.area_ || lane.area_->Dragging();
    if (caught) return;
    if (!from) from = lane.Scrolled();  // only now, since it may have sprung back during a delay
    // The limit is asked at each step, since the length may change on the way: a goal of 900 with
    // a limit of 600 ends at 600, but goes further if the content grows.
    lane.ScrollTo(Lerp(std::min(*from, lane.Limit()), std::min(to, lane.Limit()), part));
  };
  return Tween::Run(owner, seconds, step);
}

void Lane::SetLength(float length) const {
  // Both are read before the size changes, since that moves the ends. At 1200 of 2000 in a view of
  // 500, a new length of 1000 leaves 500 to scroll and the content goes there; otherwise it keeps
  // its place, and a pull beyond the end is kept too.
  const float scrolled = Scrolled(), pulled = std::max(0.0f, scrolled - Most());
  area_->content->SetSize(Size(length, Across(area_->content->Size())));
  scrolled > Limit() + pulled ? ScrollTo(Limit() + pulled) : Shift(scrolled - Scrolled());
}

void Lane::SwitchOffLayout() const {
  // An active group or FitContent would go on setting places and sizes that the lane now sets.
  for (auto* component : area_->content->Components())
    if (dynamic_cast<LayoutPart*>(component)) component->SetEnabled(false);
}

void Lane::Pin(Node* node) const {
  // Place() comes first, as it brings both anchors to the starting edge, where the pivot then goes
  // too. After that a new length leaves the start where it is.
  Place(node, 0);
  auto layout = node->GetLayout();
  const auto axis = Sideways() ? &Vec2::x : &Vec2::y;
  layout.pivot.*axis = layout.anchorMin.*axis;
  layout.position.*axis = 0;
  node->SetLayout(layout);
}

void Lane::Place(Node* node, float start) const {
  auto layout = node->GetLayout();
  const auto axis = Sideways() ? &Vec2::x : &Vec2::y;
  const float sign = Along(Forward()), edge = sign > 0 ? 0 : 1, length = Along(node->Size());
  layout.anchorMin.*axis = layout.anchorMax.*axis = edge;
  layout.size.*axis = length;
  // From the starting edge to the pivot. Downward, with start 200, length 100 and pivot 0.5, this
  // is -200 - 50 = -250, so the node covers 200 to 300 below the top.
  layout.position.*axis = sign * start + length * (layout.pivot.*axis - edge);
  node->SetLayout(layout);
}

void Lane::PlaceAcross(Node* node, float start) const { Lane(area_, Sideways() ? Down : Right).Place(node, start); }

// --- ScrollList ---

void ScrollList::Awake() {
  area_ = GetNode()->GetInParents<ScrollArea>();
  if (cell) cell->SetActive(false);
  if (area_) area_->onChanged += {this, &ScrollList::Fill};
}

// Needs a cell, the area that Awake() finds, and at least one column. Layout is switched off
// before the length is set. Ten entries in three columns make four lines.
void ScrollList::SetCount(int count) {
  const Lane lane(area_);
  count_ = std::max(count, 0);
  cell->SetActive(false);
  lane.SwitchOffLayout();
  lines_ = Track::Even(Track::LinesFor(count_, columns), lane.Along(cell->Size()), lane.Along(spacing), before);
  lane.SetLength(lines_.Total() + after);
  Refresh();
}

void ScrollList::Refresh() {
  // Noted before Fill(), which renders the cells that enter. Only those that still show the same
  // index are rendered here, so none is done twice.
  const auto stayed = cells_.Live();
  Fill();
  for (auto& [index, node] : stayed) {
    if (!node || cells_.At(index) != node) continue;
    Place(node.get(), index);
    onItemRender(index, node.get());
  }
}

Node* ScrollList::CellAt(int index) const { return cells_.At(index).get(); }

void ScrollList::ScrollTo(int index, double seconds) {
  const Lane lane(area_);
  const float to = count_ ? lines_.Start(std::clamp(index, 0, count_ - 1) / columns) - before : 0;
  scrolling_.Kill();
  scrolling_ = lane.Glide(this, to, seconds);
  scrolling_.SetEase(Ease::InOutCubic).IgnoreTimeScale();
}

void ScrollList::Fill() {
  auto leave = [&](int, Ref<Node> node) {
    node->SetActive(false);
    cells_.Rest(node);
  };
  // Cells that leave are put to rest before others enter, so they can be used again in the same
  // pass. A clone is made only when none waits.
  cells_.Show(Lane(area_).Seen(lines_).Entries(count_, columns), leave, [&](int index) {
    auto node = cells_.Reuse();
    if (!node) node = cell->Clone(area_->content.get());
    node->SetActive(true);
    // Put before rendering, so that CellAt() finds the cell from within onItemRender.
    cells_.Put(index, node);
    Place(node.get(), index);
    onItemRender(index, node.get());
  });
}

// The columns stand around the template's own place.
void ScrollList::Place(Node* node, int index) const {
  const Lane lane(area_);
  // Counted from the middle: -1, 0 and 1 for three columns, -0.5 and 0.5 for two. The flipped y
  // below makes the columns of a sideways list run downward.
  const float column = static_cast<float>(index % columns) - static_cast<float>(columns - 1) / 2;
  auto layout = cell->GetLayout();
  layout.position += lane.Size(0, column * lane.Across(cell->Size() + spacing)) * Vec2(1, -1);
  node->SetLayout(layout);
  node->SetSize(cell->Size());
  lane.Place(node, lines_.Start(index / columns));
}

}  // namespace engine
