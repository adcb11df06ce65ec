/*
 * Builds, mends and resets the boards in the save record and does the writes that change cells.
 * Refresh and the resets lead to MendBoard, which creates a missing board before it repairs the
 * items. SetNewBoardItem readies a record and hands on to SetBoardItem, which starts the clocks,
 * sends the refresh event and collects the item. Writes that change what a board holds also drop
 * counted_, so that the counts are worked out anew.
 */
#include "merge/MergeManager.h"

#include "app/UserData.h"
#include "merge/MergeEvent.h"
#include "sdk/save/StorageManager.h"

namespace {

struct BoardShape {
  int width, height;
  MergeItemStatus free;  // state of the cells that are empty at the start
  Callback<std::vector<Merge::BoardGrid>()> cells;
};

std::map<int, BoardShape>& Shapes() {
  static std::map<int, BoardShape> shapes{
      {MergeBoardEnum::Main,
       {MergeManager::BOARD_WIDTH, MergeManager::BOARD_HEIGHT, MergeItemStatus::locked,
        [] {
          auto& rows = MergeConfigManager::Instance().BoardGridList;
          return std::vector<Merge::BoardGrid>(rows.begin(), rows.end());
        }}},
      {MergeBoardEnum::ShootMouse, {5, 2, MergeItemStatus::open, {}}},
      {MergeBoardEnum::SummerWatermelonThreeMin, {6, 8, MergeItemStatus::open, {}}},
      {MergeBoardEnum::SummerWatermelonThreeMax, {6, 8, MergeItemStatus::open, {}}}};
  return shapes;
}

// Listeners have run by the time this returns, so a cell must hold its new content before the
// call.
void Tell(const BaseEvent& event) { EventDispatcher::Instance().SendEventImmediately(event); }

template <class List> void Drop(List& list) {
  if (!list.empty()) list.Clear();
}

// A new item has produced nothing yet, and no clock of the old one runs on.
void ResetStatus(StorageMergeItem& item) {
  item.productCount = item.timeProductCount = item.productWheel = item.storeMax = item.timeStoreMax = 0;
  item.productTime = item.timProductTime = item.openTime = item.inCdTime = 0;
  item.isPause = false;
  Drop(item.productItems);
  Drop(item.dropIntervalDic);
  Drop(item.eatBuildingDic);
  // A generator can arrive partly used: with Output_amount 10 and Original_count 3, productCount
  // starts at 7, as if seven had been given. The row is found by id, so the item needs its new id
  // first.
  if (auto* row = MergeManager::Row(item); row && row->Original_count > 0)
    item.productCount = row->Output_amount - row->Original_count;
}

// Items that merely move, such as out of the bag, fall to the default and keep the store they had.
bool BringsNewStore(RefreshItemSource source) {
  switch (source) {
    case RefreshItemSource::product:
    case RefreshItemSource::timeProduct:
    case RefreshItemSource::rewards:
    case RefreshItemSource::mergeOk:
    case RefreshItemSource::mergeOk_omnipoten:
    case RefreshItemSource::mergeBubble:
    case RefreshItemSource::webUnlock: return true;
    default: return false;
  }
}

}  // namespace

MergeManager::MergeManager() : save_(StorageManager::Instance().GetStorage<StorageMerge>()) {
  StorageManager::Instance().onRebuild += {this, [this] {
                                             MendBoard(MergeBoardEnum::Main);
                                             MendBoard(currentBoard_);
                                           }};
}

const MergeItem* MergeManager::Row(const Item& item) { return MergeConfigManager::Instance().GetItemConfig(item.id); }

std::int64_t MergeManager::Now() { return Clock::ServerMs() / 1000; }

std::int64_t MergeManager::Since(Stored<std::uint64_t>& start) {
  const auto now = static_cast<std::uint64_t>(Now());
  // A start of 1000 seen at 900 is written back as 900 and gives 0 seconds instead of a negative
  // span.
  if (start > now) start = now;
  return static_cast<std::int64_t>(now - start);
}

// --- Boards ---

void MergeManager::Refresh(int boardId) {
  currentBoard_ = boardId;
  MendBoard(boardId);
}

void MergeManager::MendBoard(int boardId) {
  // Without its tables a new board would stay empty for ever, and every item would count as unknown.
  if (!MergeConfigManager::Instance().IsWhole()) return;
  BuildBoard(boardId);
  MendItems(boardId);
  MendCollection(boardId);
}

void MergeManager::AdaptBoard() {
  save_.mergeBoards.Remove(MergeBoardEnum::Main);
  Refresh(MergeBoardEnum::Main);
}

void MergeManager::ResetBoard(int boardId) {
  onClearAway(boardId);
  if (auto* board = GetStorageBoard(boardId)) ClearStorage(*board);
  // MendBoard can return before BuildBoard drops the counts, so it is done here too.
  counted_.reset();
  MendBoard(boardId);
  onBoardReset(boardId);
}

void MergeManager::SetStartGrid(int boardId, Callback<std::vector<Merge::BoardGrid>()> cells) {
  // Throws std::out_of_range for a board that Shapes does not list. A board that has items keeps
  // them; the new start serves the next build from empty.
  Shapes().at(boardId).cells = std::move(cells);
}

void MergeManager::BuildBoard(int boardId) {
  auto shape = Shapes().find(boardId);
  if (shape == Shapes().end()) return;
  auto& [width, height, free, cells] = shape->second;

  if (!GetStorageBoard(boardId)) save_.mergeBoards.Set(boardId, std::make_shared<Board>());
  auto& board = *GetStorageBoard(boardId);
  board.width = width;
  board.height = height;
  // A saved board keeps its items. Surplus rows are ignored: the main board takes 7 x 9 = 63 at
  // most. With 60 rows, the loop further down adds three cells, empty and locked.
  if (board.items.empty()) {
    for (auto& row : cells())
      if (std::ssize(board.items) < width * height) board.items.Add(GetEmptyItem(row.ItemId, row.State));
    for (auto& item : board.items) StartStore(*item);
  }
  while (std::ssize(board.items) < width * height) board.items.Add(GetEmptyItem(-1, free));
  // A capacity of 1 or more is kept; otherwise it becomes the number of slots that cost less than
  // 1.
  if (boardId == MergeBoardEnum::Main && board.bagCapacity < 1)
    board.bagCapacity = FreeSlots(MergeConfigManager::Instance().BagList);
  counted_.reset();
}

MergeManager::Board* MergeManager::GetStorageBoard(int boardId) const { return save_.mergeBoards.Get(boardId).get(); }

int MergeManager::GetBoardWidth(int boardId) const {
  auto* board = GetStorageBoard(boardId);
  return board ? board->width() : 0;
}

int MergeManager::GetBoardHeight(int boardId) const {
  auto* board = GetStorageBoard(boardId);
  return board ? board->height() : 0;
}

// --- Cells ---

MergeManager::ItemPtr MergeManager::GetBoardItem(int index, int boardId) const {
  auto* board = GetStorageBoard(boardId);
  return board && index >= 0 && index < static_cast<int>(board->items.size()) ? board->items[index] : nullptr;
}

bool MergeManager::IsBoardItemExist(int index, int boardId) const {
  // Empty cells hold a record too, with id -1, so a record alone does not mean an item.
  return Ask<bool>(index, boardId, [](auto& item) { return item.id > 0; });
}

bool MergeManager::IsOpen(const Item& item) {
  return GetMergeItemStatus(item) == MergeItemStatus::open || IsActiveItem(item);
}

// Goes by the type in the table row, while the overload for an Item asks whether its state is box.
bool MergeManager::IsBox(const MergeItem* row) {
  return row && (row->Type == MergeItemType::box || row->Type == MergeItemType::dailyBox ||
                 row->Type == MergeItemType::flashsaleBox);
}

bool MergeManager::IsSurpriseBox(const MergeItem* row) {
  return row && (row->Type == MergeItemType::ActivitySurpriseBox || row->Type == MergeItemType::LocalSurpriseBox);
}

// --- Writes ---

void MergeManager::SetBoardItem(int index, int id, RefreshItemSource source, int boardId, int oldIndex,
                                bool isDispatchEvent, int oldId) {
  RefreshBattlePassTasks(TaskType::MergerItem, id, 1);
  counted_.reset();
  // A copy of the pointer, so the record lives on until Collect even if a listener puts another
  // one on this cell.
  auto item = Cell(index, boardId);
  if (id < 0) {
    // Nothing of an item stays behind for the next one.
    Cells(boardId).Set(index, GetEmptyItem(-1, MergeItemStatus::open));
  } else {
    item->id = id;
    // Has to come before the clocks are started below, because it sets them to 0.
    if (source == RefreshItemSource::mergeOk || source == RefreshItemSource::mergeOk_omnipoten) ResetStatus(*item);
    // A timed producer whose clock already runs keeps its start, and one with a
    // Time_original_count of 1 or more gets none here.
    if (auto* row = Row(*item); MergeConfigManager::Instance().IsTimeProductItem(row) && item->timProductTime == 0 &&
                                row->Time_original_count < 1)
      item->timProductTime = Now();
    BeginStore(*item, source);
  }
  if (isDispatchEvent) Tell(EventMergeBoardRefresh({boardId, index, oldIndex, source, id, oldId}));
  if (id > 0) Collect(*item);
}

void MergeManager::SetBoardItem(int index, int id, MergeItemStatus state, RefreshItemSource source, int boardId) {
  // Set first, so that listeners of the event see it. With a negative id it is lost, since the
  // cell then gets a blank open record.
  Cell(index, boardId)->state = static_cast<int>(state);
  SetBoardItem(index, id, source, boardId);
}

// Nothing is reset here; BeginStore starts the store again only for sources that bring a new one.
// The item must not be null.
void MergeManager::SetBoardItem(int index, ItemPtr item, RefreshItemSource source, int boardId, bool isDispatchEvent) {
  Cells(boardId).Set(index, item);
  counted_.reset();
  BeginStore(*item, source);
  if (isDispatchEvent) Tell(EventMergeBoardRefresh({boardId, index, -1, source, item->id}));
  Collect(*item);
}

void MergeManager::SetNewBoardItem(int index, int id, MergeItemStatus state, RefreshItemSource source, int boardId,
                                   int oldIndex, bool isDispatchEvent, int oldId) {
  auto item = Cell(index, boardId);
  auto cost = MergeConfigManager::Instance().GetActiveCostType(id);
  if (cost == ActiveCostType::time_active) item->activeTime = Now();
  if (cost == ActiveCostType::time_inactive) item->activeTime = 0;
  // With time_active the clock has just started and the given state stays. Other costs put the
  // item into the time state, whatever state was asked for.
  bool waits = cost != ActiveCostType::none && cost != ActiveCostType::time_active;
  item->state = static_cast<int>(waits ? MergeItemStatus::time : state);
  item->id = id;
  // SetBoardItem resets only after merges, so new items from other sources rely on this.
  ResetStatus(*item);
  SetBoardItem(index, id, source, boardId, oldIndex, isDispatchEvent, oldId);
  // Sent even when isDispatchEvent is false, which holds back only the refresh event.
  Tell(EventMergeBoardNewItem({boardId, index, oldIndex, source, id, oldId}));
}

MergeManager::ItemPtr MergeManager::RemoveBoardItem(int index, int boardId, bool sendEvent) {
  auto removed = Cell(index, boardId);
  Cells(boardId).Set(index, GetEmptyItem(-1, MergeItemStatus::open));
  counted_.reset();
  if (sendEvent) Tell(EventMergeBoardRefresh({boardId, index, -1, RefreshItemSource::remove, -1, removed->id}));
  return removed;
}

void MergeManager::SwapBoardItem(int a, int b, int boardId) {
  // Both are read before either is set, or one would be lost. counted_ stays valid, because the
  // same items in the same states remain on the board.
  auto first = Cell(a, boardId), second = Cell(b, boardId);
  Cells(boardId).Set(a, second);
  Cells(boardId).Set(b, first);
}

MergeManager::ItemPtr MergeManager::GetEmptyItem(int id, MergeItemStatus state) {
  auto item = std::make_shared<Item>();
  item->id = id;
  item->state = static_cast<int>(state);
  return item;
}

void MergeManager::BeginStore(Item& item, RefreshItemSource source) {
  if (!BringsNewStore(source)) return;
  item.openTime = Now();
  StartStore(item);
}

template class Manager<MergeManager>;
