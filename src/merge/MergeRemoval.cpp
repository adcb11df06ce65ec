// What a live event leaves behind is cleared away.

#include "framework/events/EventDispatcher.h"
#include "merge/MergeManager.h"

namespace {

// Goes through a bag or the reward box from its end; the visitor gives what an item becomes, 0 for nothing.
template <class F> bool Visit(StorageList<StorageMergeItem>& list, F becomes) {
  bool any = false;
  // Going from the end, a removal shifts only entries already visited: with three items, taking
  // out index 1 leaves index 0 where it was. An empty list skips the loop.
  for (auto i = list.size(); i-- > 0;) {
    auto& item = *list[i];
    if (item.id <= 0) continue;
    const int next = becomes(item);
    if (next == item.id) continue;
    any = true;
    if (next > 0)
      item.id = next;
    else
      list.RemoveAt(i);
  }
  return any;
}

}  // namespace

// Asks becomes about each item on the board, then in the rewards, then in the bags. The same id
// keeps the item, a positive one replaces it, and 0 or less removes it. The result tells whether
// anything changed.
bool MergeManager::ClearAway(int boardId, const std::function<int(const Item&)>& becomes) {
  onClearAway(boardId);
  bool any = false;
  for (int i = 0; i < GetBoardCount(boardId); ++i) {
    auto item = Cell(i, boardId);
    // An empty cell answers with its own id, so becomes isn't asked about it and the cell is
    // skipped.
    const int next = item->id > 0 ? becomes(*item) : item->id();
    if (next == item->id) continue;
    any = true;
    // Listeners hear of it while the item is still in its cell.
    onLeaving(boardId, i);
    RemoveBoardItem(i, boardId);
    if (next > 0) SetNewBoardItem(i, next, MergeItemStatus::open, RefreshItemSource::product, boardId, i);
  }
  auto& board = *save_.mergeBoards[boardId];
  // With |= both lists are gone through even when a change was already found; || would skip them.
  any |= Visit(board.rewards, becomes);
  any |= Visit(board.bags, becomes);
  // Reset before the event, whose handlers run at once and mustn't meet the old value.
  counted_.reset();
  if (any) EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
  return any;
}

// Counts inside the callback, which works because ClearAway asks once per item: two of an id on
// the board and one in a bag give 3.
MergeManager::Counts MergeManager::RemoveAllItemByType(MergeItemType type, int boardId) {
  Counts gone;
  ClearAway(boardId, [&](auto& item) {
    auto* row = Row(item);
    if (!row || row->Type != type) return item.id();
    ++gone[item.id];
    return 0;
  });
  return gone;
}

// A Recovery_item of 0 or less removes the item, and an item without a row stays as it is.
void MergeManager::RePlaceAllItemByLine(int line, int boardId) {
  ClearAway(boardId, [&](auto& item) {
    auto* row = Row(item);
    return row && row->In_line == line ? std::max(0, row->Recovery_item) : item.id();
  });
}

// Each line is a full pass of its own, so an item that turns into one of a later line is replaced
// again.
void MergeManager::ReplaceEaster(int boardId) {
  for (int line : {22101, 22111, 22112}) RePlaceAllItemByLine(line, boardId);
}

void MergeManager::ReplaceSeal(int boardId) {
  for (int line : {21101, 21111}) RePlaceAllItemByLine(line, boardId);
}

void MergeManager::ReplaceDolphin(int boardId) {
  for (int line : {23101, 23111}) RePlaceAllItemByLine(line, boardId);
}

// In spite of the name, rewards and bags are cleared of these ids too. An empty list of ids
// changes no item.
bool MergeManager::RemoveBoardItems(int boardId, const std::vector<int>& ids) {
  return ClearAway(boardId, [&](auto& item) { return std::ranges::count(ids, item.id()) ? 0 : item.id(); });
}

bool MergeManager::HaveItemByLine(int line, int boardId) const {
  auto& board = *save_.mergeBoards[boardId];
  auto isOfLine = [&](auto& item) {
    auto* row = Row(*item);
    return row && row->In_line == line;
  };
  return std::ranges::any_of(board.items, isOfLine) || std::ranges::any_of(board.rewards, isOfLine) ||
         std::ranges::any_of(board.bags, isOfLine);
}
