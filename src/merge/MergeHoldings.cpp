// Free room, what the player holds, and the collection.

#include "merge/MergeManager.h"
#include "merge/MergeNeighbours.h"

namespace {

// Some mystery boxes have a twin that counts as found with them.
constexpr int kFirstTwin = 100001, kLastTwin = 100004, kTwinStep = 100;

// Keeps a list free of duplicates. IsGalleryShowRedPoint compares counts taken from such lists, so
// a doubled id would falsify its answer.
template <class List, class T> void AddNew(List& list, const T& value) {
  if (!list.Contains(value)) list.Add(value);
}

// The places of the items that serve the needs. What is served leaves them.
template <class List, class Usable>
std::vector<int> Serve(MergeManager::Counts& needs, const List& items, Usable usable) {
  // With a need of two 7s and the items 7, 3, 7, 7, the places are 0 and 2, and the last 7 is left
  // alone because the needs are empty by then.
  std::vector<int> places;
  for (int i = 0; !needs.empty() && i < static_cast<int>(items.size()); ++i) {
    auto need = needs.find(items[i]->id());
    if (need == needs.end() || !usable(*items[i])) continue;
    places.push_back(i);
    --need->second;
    // A need is erased once it is met, so an empty map means that everything was served. The loop
    // and ConsumeRequirement both test for that.
    if (need->second < 1) needs.erase(need);
  }
  return places;
}

bool Any(const StorageMergeItem&) { return true; }

}  // namespace

// --- Room ---

int MergeManager::FindEmptyGrid(int index, int boardId, bool ignoreSelf) const {
  auto* board = GetStorageBoard(boardId);
  if (!board || board->items.empty()) return -1;
  int width = board->width, height = board->height;
  int column = index % width, row = index / width;
  auto& items = board->items();
  auto free = [&](int x, int y) {
    // The bounds are tested before the cell is read, since the rings below run over the edges of
    // the board.
    return x >= 0 && y >= 0 && x < width && y < height && items[static_cast<std::size_t>(x + y * width)]->id == -1;
  };
  // The cell itself is the first choice, or with ignoreSelf the last one, tried when no ring has
  // room.
  if (!ignoreSelf && free(column, row)) return index;
  // Clockwise round each ring, beginning right above the cell.
  for (int ring = 1; ring <= std::max({width - column, column, height - row, row}); ++ring) {
    int x = column, y = row + ring;
    auto walk = [&](int dx, int dy, int steps) {
      for (; steps > 0; --steps, x += dx, y += dy)
        if (free(x, y)) return true;
      return false;
    };
    // The five walks close the ring: ring 1 takes 1 + 2 + 2 + 2 + 1 steps, its 8 cells once each.
    // A walk tests a place before it steps on, so a corner is left to the next walk, and on
    // success x and y still hold the free place.
    if (walk(1, 0, ring) || walk(0, -1, 2 * ring) || walk(-1, 0, 2 * ring) || walk(0, 1, 2 * ring) || walk(1, 0, ring))
      return x + y * width;
  }
  return ignoreSelf && free(column, row) ? index : -1;
}

int MergeManager::GetSudokuEmptIndex(int index, int boardId) const {
  int width = GetBoardWidth(boardId), height = GetBoardHeight(boardId);
  int column = index % width, row = index / width;
  // Searches the three by three block round the cell, the cell included, cut off at the edges and
  // beginning at the highest column and row. On a board 7 wide, index 8 tries 16, 9, 2, then 15,
  // 8, 1, then 14, 7, 0.
  for (int x = std::min(column + 1, width - 1); x >= std::max(column - 1, 0); --x)
    for (int y = std::min(row + 1, height - 1); y >= std::max(row - 1, 0); --y)
      if (Cell(x + y * width, boardId)->id == -1) return x + y * width;
  return -1;
}

int MergeManager::GetBoardItemCountByType(MergeItemStatus status, int boardId) const {
  return static_cast<int>(
      std::ranges::count_if(Cells(boardId), [&](auto& item) { return GetMergeItemStatus(*item) == status; }));
}

int MergeManager::GetLeftEmptyGridCount(int boardId) const {
  auto* board = GetStorageBoard(boardId);
  // A full board gives 0, a board that doesn't exist gives -1, so callers can tell the two apart.
  return board ? static_cast<int>(std::ranges::count_if(board->items, [](auto& item) { return item->id == -1; })) : -1;
}

int MergeManager::GetLeftBagEmptyGridCount(int boardId, BagType bag) const {
  auto* board = GetStorageBoard(boardId);
  return board ? GetBagGridCount(boardId, bag) - GetBagCount(boardId, bag) - GetBagCount(boardId, BagType::Vip) : -1;
}

int MergeManager::GetBagGridCount(int boardId, BagType bag) const {
  auto* board = GetStorageBoard(boardId);
  if (!board) return -1;
  return bag == BagType::Normal ? board->bagCapacity() : board->buildingBagCapacity();
}

// --- What the player holds ---

const MergeManager::Counts& MergeManager::GetMergeItemCounts(int boardId) {
  // The counts are kept for one board at a time, and counted_ names it. Code that changes an id
  // directly must reset counted_, as MendItems does, or old counts are returned. The reference
  // leads into this shared store, so asking for another board changes what an earlier caller
  // holds.
  if (counted_ != boardId) {
    counts_.clear();
    for (auto& item : Cells(boardId))
      if (IsOpen(*item)) ++counts_[item->id];
    counted_ = boardId;
  }
  return counts_;
}

MergeManager::Counts MergeManager::GetBagItemCounts(int boardId, BagType bag) const {
  Counts counts;
  for (auto& item : Bag(boardId, bag)) ++counts[item->id];
  return counts;
}

bool MergeManager::IsCompleted(const Counts& needs, int boardId) {
  auto& held = GetMergeItemCounts(boardId);
  // Just the open items on the board count here, while ConsumeRequirement also draws on the bags;
  // it can therefore succeed where this says no. Empty needs are complete.
  return std::ranges::all_of(needs, [&](auto& need) {
    auto found = held.find(need.first);
    return found != held.end() && found->second >= need.second;
  });
}

std::vector<int> MergeManager::GetBoardItemIndex(Counts& needs, int boardId) const {
  return Serve(needs, Cells(boardId), [](auto& item) { return IsOpen(item); });
}

std::vector<int> MergeManager::GetBagItemIndex(Counts& needs, int boardId, BagType bag) const {
  return Serve(needs, Bag(boardId, bag), Any);
}

// The needs are taken by value, because the searches use them up and the caller's map must stay
// whole.
bool MergeManager::ConsumeRequirement(Counts needs, int boardId) {
  if (!GetStorageBoard(boardId)) return false;
  // The three searches share the needs, so each gets what the one before left over: of three
  // wanted, one on the board leaves two for the bags. Nothing is removed until all needs are met,
  // so a failure leaves the board and bags as they were.
  auto cells = GetBoardItemIndex(needs, boardId);
  auto bag = GetBagItemIndex(needs, boardId);
  auto vip = GetBagItemIndex(needs, boardId, BagType::Vip);
  if (!needs.empty()) return false;
  for (int cell : cells) SetBoardItem(cell, -1, RefreshItemSource::remove, boardId);
  // From the back, so that the places stay right.
  for (auto place = bag.rbegin(); place != bag.rend(); ++place) RemoveBagItem(*place, boardId);
  for (auto place = vip.rbegin(); place != vip.rend(); ++place) RemoveBagItem(*place, boardId, BagType::Vip);
  return true;
}

MergeManager::Counts MergeManager::GetCodeCountMap(Counted which) const {
  Counts counts;
  auto count = [&](const Item& item) {
    // Unless ignoreOrder is set, just the items that MergeNeighbours names as order items are
    // counted.
    if (which.ignoreOrder || MergeNeighbours::Instance().isOrderItem(item.id)) ++counts[item.id];
  };
  // The main board is read here, whichever board is on show. Its cells must be open to count;
  // rewards and bagged items count in any state.
  auto& board = *save_.mergeBoards[MergeBoardEnum::Main];
  if (which.onBoard)
    for (auto& item : board.items)
      if (IsOpen(*item)) count(*item);
  if (which.inRewardBox)
    for (auto& item : board.rewards) count(*item);
  if (which.inBag)
    for (auto& item : board.bags) count(*item);
  return counts;
}

MergeManager::Levels MergeManager::GetCodeLevelMap(Counted which, int filterId) const {
  std::map<int, std::vector<int>> levels;
  for (auto& [id, count] : GetCodeCountMap(which)) {
    auto* row = MergeConfigManager::Instance().GetItemConfig(id);
    // A filterId above 0 leaves out the items of that line; 0 or less leaves out none.
    if (row && (filterId <= 0 || row->In_line != filterId)) levels[row->Level].push_back(id);
  }
  // The map sorts the levels upwards, and copying it backwards puts the highest first: 1, 3, 5
  // becomes 5, 3, 1.
  return Levels(levels.rbegin(), levels.rend());
}

bool MergeManager::IsCanSold(int id) {
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  // A negative price bars the sale. A price of 0 doesn't, and neither does an id without a row.
  return !row || row->Sold_gold >= 0;
}

// --- Collection ---

void MergeManager::Collect(const Item& item) {
  AddShowedItemId(item.id);
  RecordGetItem(item);
}

void MergeManager::AddShowedItemId(int id) {
  if (id <= 0) return;
  auto& found = save_.mergeUnlockItem;
  auto& rows = MergeConfigManager::Instance();
  AddNew(found.unlockIds, id);
  // Finding 100002 also marks 100102 as found, provided that the tables have a row for it.
  if (id >= kFirstTwin && id <= kLastTwin && rows.GetItemConfig(id + kTwinStep))
    AddNew(found.unlockIds, id + kTwinStep);
  if (auto* row = rows.GetItemConfig(id)) AddNew(found.unlockLines, row->In_line);
}

void MergeManager::RecordGetItem(const Item& item) {
  // An item still in a box or web can be shown without being got, so unlockIds may hold ids that
  // getIds lacks.
  if (item.id <= 0 || GetMergeItemStatus(item) != MergeItemStatus::open) return;
  AddUnlockMergeItem(item.id);
  if (item.id == kLastTwin) AddUnlockMergeItem(item.id + kTwinStep);
}

bool MergeManager::IsShowedItemId(int id) const { return save_.mergeUnlockItem.unlockIds.Contains(id); }

bool MergeManager::IsUnlockLines(int line) const { return save_.mergeUnlockItem.unlockLines.Contains(line); }

bool MergeManager::IsUnLockMergeItem(int id) const { return save_.mergeUnlockItem.getIds.Contains(id); }

// The id is both key and value, so getting an item again changes nothing.
void MergeManager::AddUnlockMergeItem(int id) { save_.mergeUnlockItem.getIds.Set(id, id); }

void MergeManager::RemoveUnLockMergeItem(int id) {
  save_.mergeUnlockItem.getIds.Remove(id);
  save_.mergeUnlockItem.galleryAwarded.Remove(id);
}

bool MergeManager::IsItemGetGalleryAwards(int id) const { return save_.mergeUnlockItem.galleryAwarded.Contains(id); }

void MergeManager::RecordItemGalleryAwards(int id) { AddNew(save_.mergeUnlockItem.galleryAwarded, id); }

bool MergeManager::IsGalleryShowRedPoint() const {
  auto& found = save_.mergeUnlockItem;
  auto awards = std::ranges::count_if(found.unlockIds,
                                      [](int id) { return MergeConfigManager::Instance().IsHaveGalleryAwards(id); });
  // With five found items that carry an award and four awards taken, the point shows. Just the
  // numbers are compared, so both lists must hold an id once at most.
  return awards != static_cast<std::ptrdiff_t>(found.galleryAwarded.size());
}

// --- After an update of the tables ---

void MergeManager::MendItems(int boardId) {
  auto& rows = MergeConfigManager::Instance();
  auto* replacement = rows.GetLevelItem(MergeItemType::exp, -1);
  auto* board = GetStorageBoard(boardId);
  if (!replacement || !board) return;
  // Empty cells hold -1, and the test for a positive id keeps them from being taken for retired
  // items.
  auto isRetired = [&](const Item& item) { return item.id > 0 && !rows.MergeItemList.MayHave(item.id); };
  // Covered cells go first. The pass below gives retired items the id of the replacement, after
  // which they could no longer be recognised here.
  for (int cell = 0; cell < GetBoardCount(boardId); ++cell) {
    auto& item = *Cell(cell, boardId);
    if (isRetired(item) && (IsBox(item) || IsLockWeb(item))) RenewCoveredCell(cell, boardId);
  }
  for (auto* list : {&board->items, &board->bags, &board->rewards})
    for (auto& item : *list)
      if (isRetired(*item)) item->id = replacement->Id;
  // The ids were written straight into the items, so the kept counts no longer match.
  counted_.reset();
}

// Experience would bar the cell for good, since nothing merges with the last of a chain.
void MergeManager::RenewCoveredCell(int cell, int boardId) {
  auto& rows = MergeConfigManager::Instance();
  auto& grid = rows.BoardGridList;
  // Only the main board has a starting grid to take an item from. On another board, or past the
  // grid's end, the id stays -1 and the cell becomes empty and open.
  const bool isInGrid = boardId == MergeBoardEnum::Main && cell < std::ssize(grid);
  const int id = isInGrid ? grid[static_cast<std::size_t>(cell)].ItemId : -1;
  const auto state = GetMergeItemStatus(*Cell(cell, boardId));
  // The item from the grid keeps the old cover, box or web, so the player still has to free it.
  const auto item = rows.GetItemConfig(id) ? GetEmptyItem(id, state) : GetEmptyItem(-1, MergeItemStatus::open);
  StartStore(*item);
  Cells(boardId).Set(cell, item);
}

void MergeManager::MendCollection(int boardId) {
  auto& rows = MergeConfigManager::Instance();
  auto& found = save_.mergeUnlockItem;
  auto forget = [](StorageList<int>& ids, auto known) {
    // A list in which every id is known is not written to at all.
    if (!std::ranges::all_of(ids, known)) ids.RemoveAll([&](int id) { return !known(id); });
  };
  forget(found.unlockIds, [&](int id) { return rows.MergeItemList.MayHave(id); });
  forget(found.unlockLines, [&](int line) { return rows.MergeLineList.MayHave(line); });

  auto* board = GetStorageBoard(boardId);
  // The got items are rebuilt from what is held only when none are recorded. Retired ids should
  // have been replaced by MendItems before this, since RecordGetItem doesn't look an id up in the
  // tables.
  if (!board || !found.getIds.empty()) return;
  for (auto* list : {&board->items, &board->bags, &board->rewards})
    for (auto& item : *list) RecordGetItem(*item);
}
