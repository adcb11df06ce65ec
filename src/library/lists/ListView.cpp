/*
 * Shows a long list with few cells by giving those that leave the view to the places that enter
 * it. ReloadData asks the data source for its order and sizes and lays them out on the track;
 * after that each scroll event runs UpdateFrontAndBackNode, which moves the source's two indices
 * along and lets the recycler call Rest and Fill. A place is a position on the track, and `order`
 * turns it into the source's index. CircleListView adds a selected place and a course that glides
 * it to the marker. A new source shows nothing until ReloadData has run.
 */
#include "library/lists/ListView.h"

#include "ui/wheels/MonoHandler.h"

namespace Framework::UI::ScrollView {

// --- Data sources and cells ---

Ref<ScrollCell> ScrollDataSource::CreateCellAtInfo(const ScrollCellTransformInfo* info) {
  return CreateNode("ScrollCell", info)->Add<ScrollCell>();
}

Node* ScrollDataSource::CreateNode(std::string name, const ScrollCellTransformInfo* info) {
  auto* node = Node::Create(std::move(name));
  if (info) node->SetLayout({info->anchorMin, info->anchorMax, info->pivot});
  return node;
}

// Changes the caller's index and returns it too. From 4 of five cells, a step of 1 leads to 0 in a
// ring and stays at 4 otherwise. A step past an end lands on the end cell, however long it was.
int ScrollDataSource::Move(int& index, int by) {
  const int last = NumberOfCellsInTableView() - 1;
  index += by;
  if (index < 0) return index = IsNeedCircle ? last : 0;
  if (index > last) index = IsNeedCircle ? 0 : last;
  return index;
}

// A view that isn't a ListView fails the cast and counts as not top-down.
bool ListViewDataSource::IsUpDown(View view) {
  auto* list = dynamic_cast<const ListView*>(&view);
  return list && list->verticalFill == ListView::TOP_DOWN;
}

void CircleListCell::UpdateScaleTrans(float away, float length, float marker, float selectScale, float unselectScale) {
  // A cell has its full size up to a quarter of its length from the marker, and the unselected
  // size from where the two merely touch. With both 100 long that is 25 and 100, so a distance of
  // 62.5 is halfway: 0.75 between scales of 1 and 0.5.
  const float near = length / 4, far = (length + marker) / 2;
  scale = Lerp(selectScale, unselectScale, std::clamp((away - near) / (far - near), 0.0f, 1.0f));
  SetScale({scale, scale, scale});
}

void CircleListCell::SetScale(const Vec3& to) {
  if (scaled_) scaled_->SetLocalScale(to);
}

Ref<ScrollCell> CircleListDataSource::CreateCellAtInfo(const ScrollCellTransformInfo* info) {
  return CreateNode("CircleListCell", info)->Add<CircleListCell>();
}

// --- OptimizeScrollView ---

void OptimizeScrollView::Awake() {
  const auto own = Get<ScrollArea>();
  // On an error `area` stays empty, which makes ReloadData do nothing.
  if (!own || !own->content) return Log::Error(own ? "scrollContent is Null !!!" : "scrollRect is Null !!!");
  area = own;
  // A list runs along one axis; with both or neither set it becomes horizontal.
  if (area->horizontal == area->vertical) {
    area->horizontal = true;
    area->vertical = false;
  }
  const Vec2 start = area->horizontal ? Vec2(0, 0.5f) : Vec2(0.5f, 1);
  area->content->SetLayout({start, start, start});
  area->onChanged += {this, &OptimizeScrollView::UpdateFrontAndBackNode};
}

void OptimizeScrollView::SetDataSource(std::shared_ptr<ScrollDataSource> source) {
  // The cells in use are rested first, so that DropIdle destroys them as well. Cells of the old
  // source may be of another type than the new one creates.
  cells.Clear(std::bind_front(&OptimizeScrollView::Rest, this));
  cells.DropIdle([](Ref<ScrollCell> cell) { cell->GetNode()->Destroy(); });
  track = Track();
  source_ = std::move(source);
}

void OptimizeScrollView::ReloadData(bool resetPos) {
  if (!area) return;
  const Lane lane(area);
  const auto gap = static_cast<float>(spacing);
  cells.Clear(std::bind_front(&OptimizeScrollView::Rest, this));
  track = Track();
  order.clear();
  const int count = source_->NumberOfCellsInTableView();
  // The source's own back index walks the list once to find the order, and is set back to the
  // start below. The walk also ends when a step leads nowhere, as at the last cell of a list that
  // isn't a ring.
  for (int index = source_->currentBackIndex = FirstIndex(); track.Count() < count;) {
    track.Add(lane.Along(source_->CellSizeForIndex(*this, index)), order.empty() ? 0 : gap);
    order.push_back(index);
    index = source_->FetchNextBackIndex(*this);
    if (index == order.back()) break;
  }
  if (source_->IsNeedCircle && count > 1) {
    track.Close(gap);
    area->movement = ScrollArea::Unrestricted;  // it has no end to spring back from
  }
  // The indices and their places must start out together, since UpdateFrontAndBackNode moves both
  // by the same number of steps.
  source_->currentFrontIndex = source_->currentBackIndex = FirstIndex();
  front_ = back_ = 0;
  area->content->SetSize(lane.Size(lane.Along(area->content->Size()), lane.Across(area->Viewport()->Size())));
  lane.SetLength(track.Total());
  if (resetPos) lane.ScrollTo(0);
  UpdateFrontAndBackNode();
}

void OptimizeScrollView::UpdateFrontAndBackNode() {
  const auto seen = Lane(area).Seen(track);
  // With nothing in sight, cells and indices stay as they are until something is seen again.
  if (seen.Empty()) return;
  // One step of the source for each place. In a ring of five, going from place 0 to -1 takes the
  // front index from 0 to 4.
  for (; front_ < seen.first; ++front_) source_->FetchNextFrontIndex(*this);
  for (; front_ > seen.first; --front_) source_->FetchPrevFrontIndex(*this);
  for (; back_ < seen.last; ++back_) source_->FetchNextBackIndex(*this);
  for (; back_ > seen.last; --back_) source_->FetchPrevBackIndex(*this);
  cells.Show(seen, std::bind_front(&OptimizeScrollView::Rest, this), std::bind_front(&OptimizeScrollView::Fill, this));
}

void OptimizeScrollView::Rest(int, Ref<ScrollCell> cell) {
  cell->GetNode()->SetActive(false);
  cells.Rest(cell);
}

void OptimizeScrollView::Fill(int place) {
  auto cell = cells.Reuse();
  if (!cell) {
    const Vec2 start = area->content->GetLayout().pivot;
    const ScrollCellTransformInfo info{start, start, start};
    cell = source_->CreateCellAtInfo(&info);
    cell->GetNode()->SetParent(area->content.get());
  }
  cells.Put(place, cell);
  // Places of a ring run on beyond both ends: with five cells, place -1 shows order[4] and place 7
  // shows order[2].
  cell->Idx = order[static_cast<std::size_t>(Wrapped(place, track.Count()))];
  cell->UpdateContentSize(source_->CellSizeForIndex(*this, cell->Idx));
  Lane(area).Place(cell->GetNode(), track.Start(place));
  cell->GetNode()->SetActive(true);
  ProcessNode(*cell);
  // The source comes last and finds the cell active, with its index, size and position set.
  source_->UpdateItemAtIndex(*cell, cell->Idx);
}

// --- ListView ---

void ListView::SetVerticalFill(VerticalFillOrder fill, bool isResetPos) {
  // The new order is stored before the reload, which reads it through FirstIndex.
  if (std::exchange(verticalFill, fill) != fill) ReloadData(isResetPos);
}

int ListView::FirstIndex() const {
  // This is -1 for an empty source, but ReloadData then adds no place and `order` isn't read.
  return verticalFill == TOP_DOWN ? 0 : GetDataSource().NumberOfCellsInTableView() - 1;
}

// --- CircleListView ---

void CircleListView::Awake() {
  OptimizeScrollView::Awake();
  if (!area) return;
  area->movement = ScrollArea::Unrestricted;
  area->sensitivity = 0;  // a mouse wheel would leave it between two cells
  auto* relay = GetNode()->Add<MonoHandler>();
  relay->OnBeginDragDelegate = {this, [this] { snap_.Stop(); }};
  relay->OnEndDragDelegate = {this, &CircleListView::SelectNearest};
}

void CircleListView::ReloadData(bool resetPos) {
  // The selection is a place on the old track and means nothing on the new one.
  const bool hadSelection = std::exchange(selected_, {}).has_value();
  snap_.Stop();
  OptimizeScrollView::ReloadData(resetPos);
  // During a drag nothing is selected here, because the end of the drag does it.
  if (hadSelection && !resetPos && !area->Dragging()) SelectNearest();
}

void CircleListView::ScrollToIndex(int itemIndex) {
  if (track.Count() == 0) return;
  if (const auto found = std::ranges::find(order, itemIndex); found != order.end())
    Lane(area).ScrollTo(track.Middle(static_cast<int>(found - order.begin())) - Marker());
  SelectNearest();
}

void CircleListView::Update() {
  // Unscaled time lets the glide finish even while the game's clock stands still.
  if (snap_.Moving()) Lane(area).ScrollTo(static_cast<float>(snap_.Advance(Clock::UnscaledDelta())));
}

void CircleListView::UpdateFrontAndBackNode() {
  OptimizeScrollView::UpdateFrontAndBackNode();
  if (enableScale) UpdateItemScale();
}

void CircleListView::UpdateItemScale() {
  const Lane lane(area);
  for (auto& [place, cell] : cells.Live())
    cell->UpdateScaleTrans(std::abs(track.Middle(place) - lane.Scrolled() - Marker()), track.Length(place),
                           lane.Along(centerSelectTransform->Size()), selectItemScale, unselectItemScale);
}

// Of two that are as near, the later.
void CircleListView::SelectNearest() {
  // Just the live cells are compared, so they are first brought up to date with a jump that
  // ScrollToIndex may have made.
  UpdateFrontAndBackNode();
  const float marker = Lane(area).Scrolled() + Marker();
  auto away = [&](int place) { return std::abs(track.Middle(place) - marker); };
  std::optional<int> nearest;
  for (auto& [place, cell] : cells.Live())
    if (!nearest || away(place) <= away(*nearest)) nearest = place;
  if (nearest) Select(*nearest);
}

void CircleListView::SelectBeside(int step) {
  // Counts from the selected place and not from what is on the marker, so two calls during one
  // glide lead two cells on.
  if (selected_ && track.Has(*selected_ + step)) Select(*selected_ + step);
}

void CircleListView::Select(int place) {
  const Lane lane(area);
  selected_ = place;
  // The course takes a start and a distance. With the list scrolled to 300, the marker at 250 and
  // the cell's middle at 600, there are 50 left to go.
  snap_.Begin(lane.Scrolled(), Leg::Damped(track.Middle(place) - Marker() - lane.Scrolled(), area->elasticity,
                                           -lane.Along(lane.Forward()) * moveToCenterSpeed));
  const auto cell = cells.At(place);  // none for one that has yet to come into sight
  onSelect_(order[static_cast<std::size_t>(Wrapped(place, track.Count()))], cell ? cell->GetNode() : nullptr);
}

}  // namespace Framework::UI::ScrollView
