// Bubbles, bags and the reward box.

#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/core/Random.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "merge/BubbleDebug.h"
#include "merge/MergeManager.h"
#include "net/GameBIManager.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

constexpr std::int64_t kDay = 86400;

int Number(const char* key) { return GlobalConfigManager::Instance().GetNumValue(key); }

void Tell(std::string_view event) { EventDispatcher::Instance().DispatchEventImmediately(event); }

}  // namespace

// --- Bubbles ---

bool BubbleDebug::IsHeeded() { return ConfigurationController::Instance().version == VersionStatus::DEBUG; }

bool MergeManager::IsCanOccurBubble(int id) const {
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  if (!row || row->Bubble_rate.empty()) return false;
  const int draw = Random::Range(0, 100);
  const bool isHit = draw < row->Bubble_rate[0];
  if (!BubbleDebug::IsHeeded()) return isHit;

  auto& debug = BubbleDebug::Instance();
  debug.bubbleCreateInfo = Format("randomRate:{0},occurRate:{1}", {draw / 100.0, row->Bubble_rate[0] / 100.0});
  if (!isHit) debug.bubbleFaileInfo = "随机未命中";  // "the draw missed"
  return debug.forced.value_or(isHit);
}

bool MergeManager::TodayIsCanProductBubble(int id) const {
  auto& board = Current();
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  if (!row) return false;
  const bool isAtLimit =
      board.todayBubbleCount >= Number("TodayMaxBubbleCount") || board.todayBubbleInfo.Get(id) >= row->Day_bubble_count;
  const bool isAllowed = !isAtLimit && GetCreateBubbleCD() == 0;
  if (!BubbleDebug::IsHeeded()) return isAllowed;

  auto& debug = BubbleDebug::Instance();
  // "The day's or the item's limit is reached", or "in the pause between two bubbles".
  if (!isAllowed) debug.bubbleFaileInfo = isAtLimit ? "今日已到达最大数量 | 单个气泡到达上限" : "两次气泡CD中";
  return debug.forced.value_or(isAllowed);
}

int MergeManager::RandomBubbleType(int id) const {
  auto* row = MergeConfigManager::Instance().GetItemConfig(id);
  return row ? std::max(0, CommonUtils::RandomIndexByWeight(row->Unlcok_power_bubble)) : 0;
}

void MergeManager::SetBoardItemBubbleType(int type, int index, int boardId) { Cell(index, boardId)->bubbleType = type; }

int MergeManager::GetCreateBubbleCD() const {
  auto last = static_cast<std::int64_t>(Current().lastProductBubbleTime());
  return Now() < last ? 0 : static_cast<int>(std::max<std::int64_t>(0, last + Number("ProductBubbleCD") - Now()));
}

void MergeManager::RecordBubbleInfo(int id) {
  RefreshBubbleInfo();
  auto& board = Current();
  ++board.todayBubbleCount;
  board.lastProductBubbleTime = Now();
  board.todayBubbleInfo.Set(id, board.todayBubbleInfo.Get(id) + 1);
}

void MergeManager::RefreshBubbleInfo(bool force) {
  auto& board = Current();
  if (!force && Now() / kDay == static_cast<std::int64_t>(board.lastProductBubbleTime()) / kDay) return;
  board.todayBubbleCount = 0;
  if (!board.todayBubbleInfo.empty()) board.todayBubbleInfo.Clear();
}

int MergeManager::GetBubbleLeftCdTime(Item& item) const {
  if (!IsBubble(item) || !Row(item)) return 0;
  if (item.isPause) return item.pauseCDTime;
  return static_cast<int>(std::max<std::int64_t>(0, BubbleCD - Since(item.openTime)));
}

int MergeManager::BubbleBreakProduct() {
  constexpr int kCoins = 10203;
  const int product = Number("bubble_break_product");
  return product > 0 ? product : kCoins;
}

void MergeManager::AddMergeCount(int id, int boardId) {
  auto& counts = save_.mergeBoards[boardId]->mergeCounts;
  counts.Set(id, counts.Get(id) + 1);
}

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

int MergeManager::GetBagCapacity(int boardId, BagType bag) const {
  auto& board = *save_.mergeBoards[boardId];
  if (bag == BagType::Normal) return board.bagCapacity;
  if (board.buildingBagCapacity < 1)
    board.buildingBagCapacity = FreeSlots(MergeConfigManager::Instance().BagBuildingList);
  return board.buildingBagCapacity;
}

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
  reason.data1 = std::to_string(GetBagCapacity(boardId) + 1);
  UserData::Instance().ConsumeRes(*price, reason);
  ++GetStorageBoard(boardId)->bagCapacity;
  Tell(EventEnum::MERGE_BAG_REFRESH);
  return true;
}

MergeManager::ItemPtr MergeManager::GetBagItem(int index, int boardId, BagType bag) const {
  return index >= 0 && index < GetBagCount(boardId, bag) ? Bag(boardId, bag)[index] : nullptr;
}

void MergeManager::AddBagItem(ItemPtr item, int boardId, BagType bag) {
  Bag(boardId, bag).Add(item);
  counted_.reset();
  Tell(EventEnum::MERGE_BAG_REFRESH);
  if (Row(*item)) GameBIManager::Instance().SendMergeEvent({});
}

MergeManager::ItemPtr MergeManager::RemoveBagItem(int index, int boardId, BagType bag) {
  auto item = Bag(boardId, bag)[index];
  Bag(boardId, bag).RemoveAt(index);
  counted_.reset();
  Tell(EventEnum::MERGE_BAG_REFRESH);
  return item;
}

void MergeManager::UseBgItem(int index, int emptyIndex, int boardId, BagType bag) {
  if (emptyIndex < 0 || GetBagCount(boardId, bag) == 0) return;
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
