/*
 * Shows a list whose line lengths start as an estimate from the template and are corrected once
 * items are filled. SetData stores the list and has Refresh build the track of lines, then GoTo
 * scrolls to an index and Render fills, measures and places what is in view. Scrolling ends in
 * Render too. A position is carried over as an index, because offsets shift whenever a line is
 * resized. Awake has to come before these calls, since it finds the area.
 */
#include "library/lists/ScrollRectTable.h"

#include "engine/scene/Layout.h"
#include "ui/wheels/MonoHandler.h"

namespace {
constexpr float kShort = 0.001f;  // keeps an index below that of the next line
constexpr int kRounds = 16;       // of measuring, each of which may bring more lines into view
}  // namespace

void ScrollRectTable::Awake() {
  area_ = GetNode()->GetInParents<ScrollArea>();
  auto* relay = area_->GetNode()->Add<MonoHandler>();
  relay->OnEndDragDelegate = {this, &ScrollRectTable::OnEndDrag};
  relay->OnBeginDragDelegate = {this, [this] { pulledFront_ = pulledBack_ = false; }};
  area_->onChanged += {this, &ScrollRectTable::OnScroll};
}

void ScrollRectTable::SetData(const std::vector<Value>& list) {
  // Clear comes first because Release passes entries of data_ to onRelease, and these must still
  // be the old ones.
  Clear();
  data_.SetData(list);
  Refresh();
}

void ScrollRectTable::SetData(int size) {
  Clear();
  data_.SetData(std::max(size, 0));
  Refresh();
}

void ScrollRectTable::SetIndex(float index) {
  Clear();
  NearIndex(index);
}

void ScrollRectTable::NearIndex(float index) { GoTo(index, m_Anchor); }

void ScrollRectTable::SetValue(float value) {
  if (moving) return;
  // A lane that runs against its axis turns the value round, as scrollbarValue does, so that both
  // agree. With 100 single-item lines and a tenth of them seen, a part of 0.5 leads to about index
  // 45.
  const float part = GetLane().Along(GetLane().Forward()) > 0 ? value : 1 - value;
  // Twice, since other items may be seen there than here.
  for (int round = 0; round < 2; ++round) GoTo(part * (1 - SeenPart()) * IndexAt(lines_.Total()), 0);
}

void ScrollRectTable::OnScreenChanged() {
  Clear();
  Refresh();
}

float ScrollRectTable::scrollbarValue() const {
  // With everything in view the divisor below would be 0.
  if (SeenPart() >= 1) return 1;
  const float part = startIndex() / ((1 - SeenPart()) * IndexAt(lines_.Total()));
  return GetLane().Along(GetLane().Forward()) > 0 ? part : 1 - part;
}

Lane ScrollRectTable::GetLane() const {
  if (m_Axis == Vertical) return {area_, m_Corner == LeftTop || m_Corner == RightTop ? Lane::Down : Lane::Up};
  return {area_, m_Corner == LeftTop || m_Corner == LeftBottom ? Lane::Right : Lane::Left};
}

float ScrollRectTable::IndexAt(float offset) const {
  if (lines_.Count() == 0) return 0;
  const int line = lines_.At(offset);
  const auto unit = static_cast<float>(m_Unit);
  const float past = (offset - lines_.Start(line)) / lines_.Length(line) * unit;
  return static_cast<float>(line) * unit + std::clamp(past, 0.0f, unit - kShort);
}

float ScrollRectTable::SeenPart() const {
  return GetLane().Most() > 0 && lines_.Count() > 0 ? (endIndex() - startIndex()) / IndexAt(lines_.Total()) : 1;
}

// The list stays at the index that it had.
void ScrollRectTable::Refresh() {
  const auto lane = GetLane();
  // Read before lines_ is rebuilt, since the offset stands for this index only under the old
  // lengths.
  const float before = startIndex();
  m_Unit = std::max(m_Unit, 1);
  m_Elastic = std::clamp(m_Elastic, 0.0f, 0.5f);
  m_Align = std::clamp(m_Align, 0.0f, 1.0f);
  // At least 1, because IndexAt divides by the length of a line.
  lines_ = Track::Even(Track::LinesFor(data_.Count(), m_Unit), std::max(1.0f, lane.Along(m_Item->Size() + m_Spacing)));
  GetNode()->SetSize(lane.Size(lines_.Total(), lane.Across(area_->Viewport()->Size())));
  lane.Pin(GetNode());
  lane.PlaceAcross(GetNode(), 0);
  const Callback<void(float)> listener{this, &ScrollRectTable::SetValue};
  // Refresh runs for each new list, so without this check the listener would be added again each
  // time.
  if (scrollbar && !scrollbar->onChanged.Has(listener)) scrollbar->onChanged += listener;
  GoTo(before, 0);
}

void ScrollRectTable::Clear() { items_.Clear(std::bind_front(&ScrollRectTable::Release, this)); }

void ScrollRectTable::GoTo(float index, float focus) {
  if (lines_.Count() == 0) return Render();
  const auto lane = GetLane();
  const float at = std::clamp(index, 0.0f, IndexAt(lines_.Total())) / static_cast<float>(m_Unit);
  const int line = std::min(static_cast<int>(at), lines_.Count() - 1);
  // Worked out anew at each call, since Render may resize lines and so move the target.
  auto wanted = [&] {
    const float offset = lines_.Start(line) + (at - static_cast<float>(line)) * lines_.Length(line);
    return std::clamp(offset - focus * lane.View(), 0.0f, lane.Most());
  };
  // The first round runs even if the offset is right already, so that Render is reached; more
  // follow while measuring has moved the target by over 0.1.
  for (int round = 0; round == 0 || (round < kRounds && std::abs(wanted() - lane.Scrolled()) > 0.1f); ++round) {
    lane.ScrollTo(wanted());
    Render();
  }
}

void ScrollRectTable::OnScroll() {
  const auto lane = GetLane();
  // A view of 500 with m_Elastic 0.2 lets the list go 100 beyond either end.
  const float slack = m_Elastic * lane.View(), scrolled = lane.Scrolled();
  if (m_Fixed && lane.Most() == 0) {
    lane.ScrollTo(0);
  } else if (scrolled < -slack || scrolled > lane.Most() + slack) {
    const bool front = scrolled < 0;
    lane.ScrollTo(front ? -slack : lane.Most() + slack);
    // The flag is raised only during a drag and lowered when the next one begins, so a list that
    // coasts to the limit calls nothing.
    if (dragging() && !std::exchange(front ? pulledFront_ : pulledBack_, true)) (front ? onDragFront : onDragBack)();
  }
  Render();
}

void ScrollRectTable::OnEndDrag() {
  if (std::exchange(pulledFront_, false)) onEndDragFront();
  if (std::exchange(pulledBack_, false)) onEndDragBack();
}

void ScrollRectTable::Render() {
  IndexRange seen;
  for (int round = 0; round < kRounds; ++round) {
    seen = GetLane().Seen(lines_);
    int steady = seen.first;  // the first line that is seen already stays where it is
    while (steady <= seen.last && !items_.At(steady * m_Unit)) ++steady;
    auto wanted = seen.Entries(data_.Count(), m_Unit);
    // Lines beyond this cap get no items, and Measure leaves their lengths alone.
    wanted.last = std::min(wanted.last, wanted.first + maxRenderNumber - 1);
    items_.Show(wanted, std::bind_front(&ScrollRectTable::Release, this),
                std::bind_front(&ScrollRectTable::AddItem, this));
    // If no line in view had an item before, the first one is held in place instead.
    if (!Measure(seen, seen.Has(steady) ? steady : seen.first)) break;
  }
  // Placed only after the rounds, when the starts of the lines have settled.
  for (int line = seen.first; line <= seen.last; ++line) PlaceLine(line);
  if (scrollbar) scrollbar->Set(scrollbarValue(), SeenPart(), false);
}

void ScrollRectTable::AddItem(int index) {
  auto item = items_.Reuse();
  if (!item) item = m_Item->Clone(GetNode());
  items_.Put(index, item);
  item->SetActive(true);
  onRender(index, item.get(), data_[index]);
  // Measure reads the item's size right after this, so the layout can't wait for a later pass.
  Layout::RebuildNow(item.get());
}

void ScrollRectTable::Release(int index, Ref<Node> item) {
  item->SetActive(false);
  items_.Rest(item);
  // An index beyond the end of data_ is reported with a default Value.
  onRelease(index, item.get(), index < data_.Count() ? data_[index] : Value());
}

// True when a line had another length than was thought.
bool ScrollRectTable::Measure(IndexRange lines, int steady) {
  if (!lines_.Has(steady) || !lines_.Has(lines.last)) return false;
  const auto lane = GetLane();
  const float before = lines_.Start(steady);
  bool changed = false;
  for (int line = lines.first; line <= lines.last; ++line) {
    float length = 0;
    for (auto& item : ItemsOf(line)) length = std::max({length, 1.0f, lane.Along(item->Size() + m_Spacing)});
    // A length of 0 means that the line has no items, since one item makes it at least 1; the
    // estimate then stays.
    if (length == 0 || length == lines_.Length(line)) continue;
    lines_.Resize(line, length);
    changed = true;
  }
  if (!changed) return false;
  // If lines before the steady one grew by 30 in all, its start moved by 30, and the scroll offset
  // follows so that it seems to stand still.
  lane.Shift(lines_.Start(steady) - before);
  lane.SetLength(lines_.Total());
  return true;
}

void ScrollRectTable::PlaceLine(int line) {
  const auto lane = GetLane();
  const auto items = ItemsOf(line);
  const float room = lane.Across(GetNode()->Size()), gap = lane.Across(m_Spacing);
  // True if item 0 belongs at the far side across the list: the right for Vertical, the bottom for
  // Horizontal.
  const bool mirrored = m_Corner == RightBottom || m_Corner == (m_Axis == Vertical ? RightTop : LeftBottom);
  // Starts at -gap because n items have n - 1 gaps: three of 100 with a gap of 10 use 320, and
  // centred in 400 they begin at 40.
  float used = -gap;
  for (auto& item : items) used += lane.Across(item->Size()) + gap;
  float next = m_Center ? (room - used) / 2 : 0;
  for (auto& item : items) {
    // The longest item of a line has no spare length; one that is 30 shorter moves by 15 at
    // m_Align 0.5.
    const float width = lane.Across(item->Size()), spare = lines_.Length(line) - lane.Along(item->Size() + m_Spacing);
    lane.Place(item.get(), lines_.Start(line) + spare * m_Align);
    lane.PlaceAcross(item.get(), mirrored ? room - next - width : next);
    next += width + gap;
  }
}

std::vector<Ref<Node>> ScrollRectTable::ItemsOf(int line) const {
  std::vector<Ref<Node>> items;
  // Indices without a shown item are skipped, so the last line may give fewer than m_Unit.
  for (int index = line * m_Unit; index < (line + 1) * m_Unit; ++index)
    if (auto item = items_.At(index)) items.push_back(item);
  return items;
}
