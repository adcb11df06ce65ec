// Hints for a player who pauses.

#include "framework/helpers/IListExtensions.h"
#include "merge/MergeBoard.h"
#include "merge/MergeNeighbours.h"

// Picks a hint for an idle board and animates it. A hint is a list of cells in tips_:
// CalculateAutoTip looks for items to merge, EatBuildingTipsAnim steps in when none are found, and
// PlayTipsAnimation starts the delayed nudge. Nothing happens while an item is held, so callers
// must reset activeIndex_ first. CancelTip has to run before tips_ is replaced, because it stops
// the animations of the cells listed there.
void MergeBoard::AutoTips() {
  if (!GetNode()->ActiveInScene() || activeIndex_ >= 0) return;
  auto isWeb = [this](int cell) { return boards_.IsLockWeb(cell, boardID()); };
  // A hint that frees an item stays, and replaces any other.
  if (isTipSet_ || std::ranges::any_of(tips_, isWeb)) return;
  auto found = CalculateAutoTip();
  if (!tips_.empty() && !std::ranges::any_of(found, isWeb)) return;
  CancelTip();
  if (found.empty()) return EatBuildingTipsAnim();
  tips_ = std::move(found);
  PlayTipsAnimation();
}

void MergeBoard::ShowTip(std::vector<int> cells, double delay) {
  if (cells != tips_) {
    CancelTip();
    tips_ = std::move(cells);
    PlayTipsAnimation(delay);
  }
  // Set after CancelTip, which clears the flag. An empty list leaves it false, so AutoTips may
  // choose again.
  isTipSet_ = !tips_.empty();
}

void MergeBoard::CancelTip() {
  isTipSet_ = false;
  // The waiting task reads tips_[0] and tips_[1] when it wakes, so it must stop before the list is
  // emptied.
  tipTask_.Stop();
  for (int cell : std::exchange(tips_, {}))
    if (auto view = ViewAt(cell)) view->StopTweenAnim();
}

std::vector<int> MergeBoard::CalculateAutoTip(bool filterTask, bool keepTwo, int targetId) const {
  // Webs first, then plain items, then generators; each with all other holders of the same item.
  enum Group { Web, Unlock, Product, Groups };
  std::vector<int> candidates[Groups];
  OrderedMap<int, std::vector<int>> holders;
  for (int i = 0; i < width_ * height_; ++i) {
    auto item = At(i);
    auto* row = item ? boards_.Row(*item) : nullptr;
    if (!row || boards_.IsBox(*item) || boards_.IsBubble(*item) || rows_.IsMaxLevel(row->Id) || rules_.HasBegun(i, i))
      continue;
    auto group = rows_.IsCanProductItem(row) ? Product : Unlock;
    if (boards_.IsLockWeb(*item)) group = Web;
    candidates[group].push_back(i);
    holders[row->Id].push_back(i);
  }
  std::vector<int> found;
  for (int group = 0; group < Groups; ++group) {
    for (int first : candidates[group]) {
      const int id = At(first)->id;
      // A targetId of 1 or more replaces the order filter: ordered items then count too.
      if (targetId >= 1 ? id != targetId : filterTask && MergeNeighbours::Instance().isOrdered(id)) continue;
      std::vector<int> pair{first};
      // Two webbed twins make no hint. With one item webbed in cells 3 and 9 and free in 12, cell
      // 3 yields {3, 12}.
      for (int other : holders.at(id))
        if (other != first && !(group == Web && boards_.IsLockWeb(other, boardID()))) pair.push_back(other);
      if (pair.size() < 2) continue;
      found = std::move(pair);
      if (keepTwo) return {found[0], found[1]};
      if (targetId >= 1) return found;
    }
  }
  return found;
}

void MergeBoard::PlayTipsAnimation(double delay) {
  if (tips_.size() < 2 || !GetNode()->ActiveInScene()) return;
  tipTask_.Stop();
  tipTask_ = Run(WaitAndNudge(delay));
}

Task<> MergeBoard::WaitAndNudge(double delay) {
  co_await Seconds(delay);
  // With the first cell at x 0 and the second at x 100, way is -100: the first item gets +100, the
  // others -100.
  const auto way = IndexToPos(tips_[0]) - IndexToPos(tips_[1]);
  for (std::size_t i = 0; i < tips_.size(); ++i)
    if (auto view = ViewAt(tips_[i])) view->PlayTweenAnim(i == 0 ? -way : way);
}

// With nothing to merge, something that a hungry building likes and no order waits for.
void MergeBoard::EatBuildingTipsAnim() {
  for (int building = 0; building < width_ * height_; ++building) {
    if (!boards_.IsActiveItem(building, boardID())) continue;
    std::vector<int> foods;
    for (int i = 0; i < width_ * height_; ++i) {
      const int id = GetGridByIndex(i)->id;
      if (IsOpen(i) && rules_.IsWanted(id, building) && !MergeNeighbours::Instance().isOrdered(id)) foods.push_back(i);
    }
    if (foods.empty()) continue;
    // The food comes first, so its nudge points at the building.
    tips_ = {IListExtensions::RandomPickOne(foods), building};
    return PlayTipsAnimation(1);
  }
}
