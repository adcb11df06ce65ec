// Bags and the reward box.

#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "framework/events/EventDispatcher.h"
#include "merge/MergeManager.h"
#include "net/GameBIManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

int Number(const char* key) { return GlobalConfigManager::Instance().GetNumValue(key); }

void Tell(std::string_view event) { EventDispatcher::Instance().DispatchEventImmediately(event); }

}  // namespace

void MergeManager::AddMergeCount(int id, int boardId) {
  auto& counts = save_.mergeBoards[boardId]->mergeCounts;
  counts.Set(id, counts.Get(id) + 1);
}

// Removes the entry instead of storing a zero.
void MergeManager::ClearMergeCount(int id, int boardId) { save_.mergeBoards[boardId]->mergeCounts.Remove(id); }

// --- Bags ---

StorageList<StorageMergeItem>& MergeManager::Bag(int boardId, BagType bag) const {
  auto& board = *save_.mergeBoards[boardId];
  switch (bag) {
    case BagType::Normal: return board.bags;
    case BagType::Building: return board.buildingBags;
    default: return board.vipBags;
  }
}

int MergeManager::GetBagCount(int boardId, BagType bag) const { return static_cast<int>(Bag(boardId, bag).size()); }

// A building capacity below 1 counts as not yet set: the first read takes the number of free slots
// from the table and writes it into the save, although the method is const.
int MergeManager::GetBagCapacity(int boardId, BagType bag) const {
  auto& board = *save_.mergeBoards[boardId];
  if (bag == BagType::Normal) return board.bagCapacity;
  if (board.buildingBagCapacity < 1)
    board.buildingBagCapacity = FreeSlots(MergeConfigManager::Instance().BagBuildingList);
  return board.buildingBagCapacity;
}

// The capacity is also the index of the next slot, as rows count from 0: with 5 slots owned, row 5
// holds the price of the sixth. When the table has no such row there is nothing left to buy, and
// the result is empty.
std::optional<ResData> MergeManager::GetNextBagSlotPrice(int boardId) const {
  auto& slots = MergeConfigManager::Instance().BagList;
  const auto next = static_cast<std::size_t>(GetBagCapacity(boardId));
  if (next >= slots.size()) return {};
  return ResData{slots[next].CointType, slots[next].CointCost};
}

bool MergeManager::BuyBagSlot(int boardId) {
  const auto price = GetNextBagSlotPrice(boardId);
  if (!price || !UserData::Instance().CanAfford(*price)) return false;
  ItemChangeReasonArgs reason(ItemChangeReason::BuyBag);
  // Taken before the capacity grows, hence the + 1: with 5 slots owned the reason names slot 6.
  reason.data1 = std::to_string(GetBagCapacity(boardId) + 1);
  UserData::Instance().ConsumeRes(*price, reason);
  ++GetStorageBoard(boardId)->bagCapacity;
  Tell(EventEnum::MERGE_BAG_REFRESH);
  return true;
}

MergeManager::ItemPtr MergeManager::GetBagItem(int index, int boardId, BagType bag) const {
  return index >= 0 && index < GetBagCount(boardId, bag) ? Bag(boardId, bag)[index] : nullptr;
}

// The item must not be null, as its row is looked up. As with every change to a bag or the reward
// box here, counted_ is reset before any listener is told.
void MergeManager::AddBagItem(ItemPtr item, int boardId, BagType bag) {
  Bag(boardId, bag).Add(item);
  counted_.reset();
  Tell(EventEnum::MERGE_BAG_REFRESH);
  if (Row(*item)) GameBIManager::Instance().SendMergeEvent({});
}

// The index is not checked here, so the caller must pass one that exists. The pointer is copied
// out first, which keeps the item alive once the list has dropped it.
MergeManager::ItemPtr MergeManager::RemoveBagItem(int index, int boardId, BagType bag) {
  auto item = Bag(boardId, bag)[index];
  Bag(boardId, bag).RemoveAt(index);
  counted_.reset();
  Tell(EventEnum::MERGE_BAG_REFRESH);
  return item;
}

void MergeManager::UseBgItem(int index, int emptyIndex, int boardId, BagType bag) {
  if (emptyIndex < 0 || GetBagCount(boardId, bag) == 0) return;
  // The same item object moves from bag to cell, so it keeps its state. It must be on the board
  // before ResumeCd, which finds it by the cell.
  SetBoardItem(emptyIndex, RemoveBagItem(index, boardId, bag), RefreshItemSource::bag, boardId);
  ResumeCd(emptyIndex, boardId);
  GameBIManager::Instance().SendMergeEvent({});
}

// --- Reward box ---

int MergeManager::GetRewardCount(int boardId) const {
  auto* board = GetStorageBoard(boardId);
  return board ? static_cast<int>(board->rewards.size()) : 0;
}

MergeManager::ItemPtr MergeManager::GetRewardItem(int index, int boardId) const {
  return index >= 0 && index < GetRewardCount(boardId) ? GetStorageBoard(boardId)->rewards[index] : nullptr;
}

// Each of the count entries is a copy of its own, so changing one later leaves the others alone.
// From the level in reward_infirst_level on, new rewards go to the front even without inFirst: two
// X added to a box with A give X, X, A, otherwise A, X, X.
void MergeManager::AddRewardItem(const Item& item, int boardId, int count, bool inFirst) {
  if (!GetStorageBoard(boardId)) BuildBoard(boardId);  // some events reward before their board is shown
  int level = std::max(1, StorageManager::Instance().GetStorage<StorageHome>().level());
  auto& box = save_.mergeBoards[boardId]->rewards;
  bool first = inFirst || level >= Number("reward_infirst_level");
  for (int i = 0; i < count; ++i) box.Insert(first ? 0 : box.size(), std::make_shared<Item>(item));
  counted_.reset();
  Collect(item);
}

// Its time of opening tells it from a gift, which is a bare id.
void MergeManager::ReturnToRewardBox(Item item, int boardId) {
  if (item.openTime == 0) item.openTime = Now();
  AddRewardItem(item, boardId);
}

// Takes the front entry, so the box must not be empty. A returned item goes back as the same
// object with all its state, while a gift is built anew from its id. No MERGE_REWARD_REFRESH is
// sent from here, because of the false.
void MergeManager::TakeReward(int emptyIndex, int boardId) {
  auto item = RemoveRewardItem(0, boardId, false);
  if (item->openTime > 0)
    SetBoardItem(emptyIndex, item, RefreshItemSource::bag, boardId);
  else
    SetNewBoardItem(emptyIndex, item->id, MergeItemStatus::open, RefreshItemSource::rewards, boardId);
}

MergeManager::ItemPtr MergeManager::RemoveRewardItem(int index, int boardId, bool isSendEvent) {
  auto& box = save_.mergeBoards[boardId]->rewards;
  auto item = box[index];
  box.RemoveAt(index);
  counted_.reset();
  if (isSendEvent) Tell(EventEnum::MERGE_REWARD_REFRESH);
  return item;
}
