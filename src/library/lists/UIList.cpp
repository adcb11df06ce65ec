/*
 * Shows a vector of entries through a small set of reused items. The constructor takes the
 * measures from the content's layout group, Rebuild turns the number of entries into rows, and
 * UpdateContent adds and removes items as the view moves. UpdateContent runs on scroll events and,
 * through Update, at intervals. It and Rebuild do nothing while ready_ is false, which is the case
 * again after Dispose.
 */
#include "library/lists/UIList.h"

#include "engine/scene/Engine.h"
#include "engine/ui/Groups.h"

UIListBase::UIListBase(Ref<Node> scrollView, std::string_view itemUnderScrollView, UIListLayout layout, Value context)
    : layout_(layout), context_(std::move(context)) {
  Guarded("UIList", [&] {
    area_ = UIGameObjectWrapper(scrollView).GetItem<ScrollArea>();
    pattern_ = scrollView->Find(itemUnderScrollView);
    pattern_->SetActive(false);
    ReadLayout();
    area_->onChanged += {this, &UIListBase::UpdateContent};
    // Set last, so that a failure above leaves the list switched off instead of half set up.
    ready_ = true;
  });
}

// The list places the items itself, since the group would need a node for every entry.
void UIListBase::ReadLayout() {
  const auto lane = GetLane();
  const auto group = area_->content->Get<LayoutGroup>();
  const float sides = lane.Across({group->left + group->right, group->top + group->bottom});
  const float room = lane.Across(area_->content->Size()) - sides;
  if (layout_ == UIListLayout::Grid) {
    const auto grid = area_->content->Get<GridGroup>();
    cell_ = grid->cell;
    spacing_ = grid->spacing;
    // n cells need only n - 1 gaps, hence the extra spacing on top. A viewport of 320 with sides
    // of 20, cells of 90 and spacing of 10 gives 310 / 100, cut to 3 columns.
    const float fitting = (area_->Viewport()->Size().x - sides + spacing_.x) / (cell_.x + spacing_.x);
    columns_ = std::max(1, grid->columns > 0 ? grid->columns : static_cast<int>(fitting));
  } else {
    const auto line = area_->content->Get<LineGroup>();
    const bool fills = lane.Sideways() ? line->controlHeight : line->controlWidth;
    cell_ = lane.Size(lane.Along(pattern_->Size()), fills ? room : lane.Across(pattern_->Size()));
    spacing_ = lane.Size(line->spacing, 0);
  }
  const Vec2 before{group->left, group->top};
  const int corner = static_cast<int>(group->align);
  const float used = static_cast<float>(columns_) * lane.Across(cell_ + spacing_) - lane.Across(spacing_);
  padding_ = lane.Along(before);
  // corner counts three places to a line, so % 3 is the place across a column and / 3 the one
  // across a row. Halved, it gives 0, 0.5 or 1 of the room left over: 300 with 290 used and corner
  // 1 adds 5.
  side_ = lane.Across(before) + (room - used) * static_cast<float>(lane.Sideways() ? corner / 3 : corner % 3) / 2;
  lane.SwitchOffLayout();
}

void UIListBase::Rebuild() {
  if (!ready_) return;
  items.Clear(std::bind_front(&UIListBase::RemoveItem, this));
  rows_ = Track::Even(Track::LinesFor(Count(), columns_), CellSize(), Spacing(), padding_);
  // The length is where the row after the last would begin: padding 10, cells of 50, spacing 5 and
  // 4 rows make 230.
  GetLane().SetLength(GetItemPosition(rows_.Count() * columns_));
  UpdateContent();
}

void UIListBase::Update() {
  constexpr float kInterval = 0.1f;
  waited_ += Clock::Delta();
  if (waited_ < kInterval) return;
  // Keeps the remainder, so 0.25 seconds cause one update and leave 0.05.
  waited_ = std::fmod(waited_, kInterval);
  UpdateContent();
}

// An item comes one row before it is seen and goes two rows after, so that a trembling finger changes nothing.
void UIListBase::UpdateContent() {
  if (!ready_) return;
  const auto lane = GetLane();
  const auto seen = lane.Seen(rows_);
  // The vector may have changed since Rebuild. If it shrank, items past its end go; if it grew, no
  // more show than the known rows can hold.
  const int count = std::min(Count(), rows_.Count() * columns_);
  items.Show(seen.Widened(1).Entries(count, columns_), seen.Widened(2).Entries(count, columns_),
             std::bind_front(&UIListBase::RemoveItem, this), std::bind_front(&UIListBase::AddItem, this));
  for (auto& [index, item] : items.Live()) {
    const float away = std::abs(rows_.Middle(index / columns_) - lane.Scrolled());
    item->OnDistancePercentFromViewCenter(1 - away / 2 / area_->GetNode()->Size().x);
  }
}

void UIListBase::AddItem(int index) {
  auto item = items.Reuse();
  if (!item) {
    item = CreateItem();
    item->node_ = pattern_->Clone(area_->content.get());
    item->node_->SetSize(cell_);
    item->context = context_;
    item->InitUI(UIGameObjectWrapper(item->node_));
  }
  const auto lane = GetLane();
  items.Put(index, item);
  lane.Place(item->node_.get(), GetItemPosition(index));
  lane.PlaceAcross(item->node_.get(), side_ + static_cast<float>(index % columns_) * lane.Across(cell_ + spacing_));
  item->node_->SetActive(true);
  item->index = index;
  // Told in both cases, since a reused item may still look selected from its last entry.
  item->OnSelected(index == selected);
  BindItem(*item, index);
}

void UIListBase::RemoveItem(int, const Item& item) {
  item->OnDispose();
  if (!item->node_) return;
  item->node_->SetActive(false);
  items.Rest(item);
}

void UIListBase::ApplyData() {
  for (auto& [index, item] : items.Live())
    if (index < Count()) BindItem(*item, index);
}

void UIListBase::Select(int index) {
  if (auto item = items.At(std::exchange(selected, index))) item->OnSelected(false);
  if (auto item = items.At(index)) item->OnSelected(true);
}

void UIListBase::Dispose() {
  ready_ = false;
  glide_.Kill();
  items.Clear(std::bind_front(&UIListBase::RemoveItem, this));
  // Items cleared just above have already had OnDispose from RemoveItem and get it again here, so
  // an item class has to bear repeated calls.
  items.DropIdle([](const Item& item) {
    item->OnDispose();
    if (item->node_) item->node_->Destroy();
  });
}

float UIListBase::GetItemPosition(int index) const {
  return padding_ + (CellSize() + Spacing()) * static_cast<float>(index / columns_);
}

void UIListBase::Glide(float to, float duration) {
  glide_.Kill();
  if (duration > 0)
    glide_ = GetLane().Glide(this, to, duration);
  else
    GetLane().ScrollTo(to);
}
