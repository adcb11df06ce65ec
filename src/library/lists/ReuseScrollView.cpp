/*
 * Turns the scroll offset into a window of itemGenerate indices and serves it with a small pool of
 * clones. Setup takes over the count and sets the content's length, then runs InternalReload,
 * which also runs whenever the area reports a change. Items that leave the window are hidden and
 * pooled by Rest, and new indices take one of those, or a fresh clone, and are filled by Reload.
 */
#include "library/lists/ReuseScrollView.h"

void ReuseScrollView::Awake() {
  area_ = Get<ScrollArea>();
  area_->onChanged += {this, &ReuseScrollView::InternalReload};
}

void ReuseScrollView::Setup(int numberItem, Ref<Node> itemPrefab) {
  prefab = itemPrefab;
  totalNumberItem = std::max(numberItem, 0);
  Setup();
}

void ReuseScrollView::Setup() {
  if (!prefab) return Log::Error("No prefab/Gameobject Item linking");
  count_ = totalNumberItem;
  GetLane().SetLength(std::trunc(itemSize * static_cast<float>(count_)));
  items_.Clear(std::bind_front(&ReuseScrollView::Rest, this));
  InternalReload();
}

void ReuseScrollView::InternalReload() {
  // The window is held back at the end of the list: with 100 items and 10 generated, index 95
  // gives first = 90. A list shorter than itemGenerate makes the difference negative, and the
  // outer max gives 0.
  const int first = std::max(0, std::min(GetCurrentIndex(), count_ - itemGenerate));
  const auto wanted = IndexRange{first, first + itemGenerate - 1}.Entries(count_);
  items_.Show(wanted, std::bind_front(&ReuseScrollView::Rest, this), [&](int index) {
    auto item = items_.Reuse();
    if (!item) {
      item = prefab->Clone(area_->content.get());
      item->SetLocalScale(1);
      GetLane().Pin(item.get());
    }
    items_.Put(index, item);
    item->SetActive(true);
    Reload(*item, index);
  });
}

int ReuseScrollView::GetCurrentIndex() const {
  // In an empty list count_ - 1 is -1, which the outer max lifts to 0.
  return std::max(0, std::min(static_cast<int>(GetLane().Scrolled() / itemSize), count_ - 1));
}

Vec2 ReuseScrollView::GetLocationAppear(int index, Vec2 place) const {
  const auto lane = GetLane();
  return lane.Size(0, lane.Across(place)) + lane.Forward() * (static_cast<float>(index) * itemSize);
}

void ReuseScrollView::Reload(Node& item, int index) {
  item.SetName("item_" + std::to_string(index));
  item.SetAnchoredPosition(GetLocationAppear(index, item.AnchoredPosition()));
  if (auto filler = item.Get<ReuseItemBase>()) filler->Reload(*this, index);
}

Lane ReuseScrollView::GetLane() const {
  if (type == Vertical) return {area_, verticalType == TopToBottom ? Lane::Down : Lane::Up};
  return {area_, horizontalType == LeftToRight ? Lane::Right : Lane::Left};
}

void ReuseScrollView::Rest(int, Ref<Node> item) {
  item->SetActive(false);
  items_.Rest(item);
}

void ReuseItemBase::Reload(ReuseScrollView& list, int index) {
  fbId.clear();
  list_ = &list;
  Index = index;
}
