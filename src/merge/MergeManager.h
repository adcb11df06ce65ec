#pragma once
// MergeManager is the model of every merge board: cells, generators, clocks, bubbles, bags and the reward box. All that
// lasts is in the save record; every change of a cell goes through the writes below, which tell the rest of the game.
//   auto& boards = MergeManager::Instance();
//   if (int cell = boards.FindEmptyGrid(31, MergeBoardEnum::Main); cell >= 0)
//     boards.SetNewBoardItem(cell, seed, MergeItemStatus::open, RefreshItemSource::product, MergeBoardEnum::Main, 31);
// A cell's index is its column + its row x width; row 0 is the lowest. Listeners run inside the writes and may write
// themselves: hold no place in a list across a write.

#include "config/tables/MergeConfigManager.h"
#include "framework/ResData.h"
#include "sdk/storage/StorageMerge.h"

namespace MergeBoardEnum {
inline constexpr int Main = 0;
inline constexpr int Stimulate = -1;
inline constexpr int ShootMouse = 5;
inline constexpr int SummerWatermelonThreeMin = 16;
inline constexpr int SummerWatermelonThreeMax = 17;
}  // namespace MergeBoardEnum

// Why a cell changes.
enum class RefreshItemSource {
  none,
  remove,
  product,
  timeProduct,
  unlock,
  rewards,
  bag,
  deathAdd,
  merge,
  notDeal,
  mergeOk,
  mergeOk_omnipoten,
  mergeBubble,
  exp,
  webUnlock,
  newGuide
};

// The seconds left of a clock, and the part of it that has passed, from 0 to 1.
struct Countdown {
  int seconds = 0;
  float passed = 0;
  explicit operator bool() const { return seconds > 0; }
};

enum class BagType { Normal = 1, Building, Vip };

class MergeManager : public Manager<MergeManager> {
 public:
  MergeManager();

  static constexpr int BOARD_WIDTH = 7, BOARD_HEIGHT = 9;
  static constexpr int BubbleCD = 60;  // seconds

  using Item = StorageMergeItem;
  using ItemPtr = std::shared_ptr<Item>;
  using Board = StorageMergeBoard;
  using Counts = OrderedMap<int, int>;  // by item id

  // --- Boards ---
  void Refresh(int boardId);  // makes the board the current one, and mends it
  // Builds what a board lacks, all of it or some cells, and mends what an update of the tables left behind.
  void MendBoard(int boardId);
  int MergeBoardID1() const { return currentBoard_; }
  // Begins the main board anew.
  void AdaptBoard();
  void ResetBoard(int boardId);  // an event's board begins anew, also while it is shown
  Event<int> onBoardReset;
  // A live event tells what stands on its board at the start.
  static void SetStartGrid(int boardId, Callback<std::vector<Merge::BoardGrid>()> cells);

  Board* GetStorageBoard(int boardId) const;  // none before it was built
  int GetBoardWidth(int boardId) const;
  int GetBoardHeight(int boardId) const;
  int GetBoardCount(int boardId) const { return GetBoardWidth(boardId) * GetBoardHeight(boardId); }

  // --- Cells ---
  ItemPtr GetBoardItem(int index, int boardId) const;  // none outside the board
  bool IsBoardItemExist(int index, int boardId) const;
  static MergeItemStatus GetMergeItemStatus(const Item& item) { return static_cast<MergeItemStatus>(item.state()); }
  static bool IsOpen(const Item& item);  // or waiting for its activation
  static bool IsBox(const Item& item) { return GetMergeItemStatus(item) == MergeItemStatus::box; }
  static bool IsLockWeb(const Item& item) { return GetMergeItemStatus(item) == MergeItemStatus::locked; }
  static bool IsBubble(const Item& item) { return GetMergeItemStatus(item) == MergeItemStatus::bubble; }
  static bool IsActiveItem(const Item& item) { return GetMergeItemStatus(item) == MergeItemStatus::time; }
  bool IsOpen(int index, int boardId) const {
    return Ask<bool>(index, boardId, [](auto& item) { return IsOpen(item); });
  }
  bool IsBox(int index, int boardId) const {
    return Ask<bool>(index, boardId, [](auto& item) { return IsBox(item); });
  }
  bool IsLockWeb(int index, int boardId) const {
    return Ask<bool>(index, boardId, [](auto& item) { return IsLockWeb(item); });
  }
  bool IsBubble(int index, int boardId) const {
    return Ask<bool>(index, boardId, [](auto& item) { return IsBubble(item); });
  }
  bool IsActiveItem(int index, int boardId) const {
    return Ask<bool>(index, boardId, [](auto& item) { return IsActiveItem(item); });
  }
  static bool IsBox(const MergeItem* row);
  static bool IsSurpriseBox(const MergeItem* row);

  // --- Writes ---
  // Puts an id on a cell; -1 empties it. A cell outside the board throws std::out_of_range, here and below.
  void SetBoardItem(int index, int id, RefreshItemSource source, int boardId, int oldIndex = -1,
                    bool isDispatchEvent = true, int oldId = -1);
  void SetBoardItem(int index, int id, MergeItemStatus state, RefreshItemSource source, int boardId);
  // Puts a whole record on a cell, with its clocks and counts.
  void SetBoardItem(int index, ItemPtr item, RefreshItemSource source, int boardId, bool isDispatchEvent = true);
  // A new item arrives: it waits for its activation when it has to, and begins its clocks.
  void SetNewBoardItem(int index, int id, MergeItemStatus state, RefreshItemSource source, int boardId,
                       int oldIndex = -1, bool isDispatchEvent = true, int oldId = -1);
  // Empties a cell and gives what was there.
  ItemPtr RemoveBoardItem(int index, int boardId, bool sendEvent = true);
  void SwapBoardItem(int a, int b, int boardId);  // tells nobody: the view has moved them already
  // A blank record, for a bag or the reward box.
  static ItemPtr GetEmptyItem(int id = 0, MergeItemStatus state = MergeItemStatus::locked);

  // --- Generators ---
  // They count products in one of two ways: a plain one gives Output_amount products and then cools down as a whole; a
  // store keeps up to Max_output_amount and gains Output_amount with every cool-down.
  static int GetOutputAmount(const MergeItem* row) { return row ? row->Output_amount : 0; }
  static int GetMaxOutputAmount(const MergeItem* row) { return row ? row->Max_output_amount : 0; }
  int GetProductCdTime(Item& item);  // seconds
  static std::vector<int> GetCdSpeedCost(const Item& item);
  void ResumeBuildCD(Item& item);         // the next of the cool-downs that take turns
  void RefreshMaxStoreCount(Item& item);  // what the store has gained
  int GetLeftProductCount(Item& item);
  int GetLeftProductCount(int index, int boardId) {
    return Ask<int>(index, boardId, [this](auto& item) { return GetLeftProductCount(item); });
  }
  Countdown GetLeftProductTime(Item& item);
  Countdown GetLeftProductTime(int index, int boardId) {
    return Ask<Countdown>(index, boardId, [this](auto& item) { return GetLeftProductTime(item); });
  }
  int GetLeftProductCountInBag(int index, int boardId) const;
  int GetProductCdByLine(int line, int boardId);  // seconds, of the first generator of that line
  void RefreshInCdTime(int index, int boardId);   // taking from a full store starts its refill
  // Begins a new item's store, with some products more than usual.
  void StartStore(Item& item, int extra = 0);
  void SetOrginalStoreCount(Item& item);  // refills a store with Output_amount
  void ResetProductCD(int index, int boardId);
  void RecordProductInfo(int index, int boardId, RefreshItemSource source = RefreshItemSource::notDeal);
  int GetMergeLineProductItemId(int index, int boardId) const;  // the next fixed product of its line, or 0
  void RecordDropInterval(int index, int productId, int boardId);
  // A product that has been missing for too long, or 0.
  int GetDropIntervalOutputId(int index, int boardId, int playerLevel);
  void SpeedUpOneItem(Item& item, int seconds);
  void SpeedUpAllItem(int seconds, int boardId);

  // While it runs, energy generators neither count nor cool down.
  void AddUnlimitedProductTime(std::int64_t milliseconds, int boardId);
  std::int64_t UnlimitedProductLeftTime(int boardId) const;  // milliseconds
  bool IsInUnlimitedProduct(int boardId);
  std::string GetUnlimitedProductTimeStr(int boardId) const;
  Event<int, int> onResetBuilding;  // board and cell of a generator that has begun anew

  // Buildings work once they have eaten every food of their list.
  static const ListColumn<int>& GetProduceCost(const MergeItem& row) { return row.Produce_cost; }
  static bool IsEatAllFood(const Item& item);
  static bool IsBuildEat(const Item& item, int foodId);
  static void BuildEat(Item& item, int foodId);
  static float GetEatProgress(const Item& item);

  // --- Timed producers ---
  // They fill up by themselves and hold what finds no room.
  static int GetTimeProductCdTime(const MergeItem* row);  // seconds
  bool IsTimeProductInCD(int index, int boardId);         // counts the finished products too
  Countdown GetTimeProductCd(Item& item);
  Countdown GetTimeProductCd(int index, int boardId) {
    return Ask<Countdown>(index, boardId, [this](auto& item) { return GetTimeProductCd(item); });
  }
  int GetTimeProductCount(int index, int boardId) const;
  std::vector<int> GetTimeProductItems(int index, int boardId) const;
  bool IsTimeProductMaxCount(int index, int boardId) const;
  void RecordTimeProductItem(int index, int id, int boardId);
  void FreeTimeProductItems(int index, int id, int boardId);
  void SetTimeProductStoreCount(Item& item, bool isUseRv = false);
  void ResetTimeProductCD(int index, int boardId);
  int GetTimeProductCdByLine(int line, int boardId);

  // --- Activation and pause ---
  Countdown GetLeftActiveTime(Item& item) const;
  Countdown GetLeftActiveTime(int index, int boardId) const {
    return Ask<Countdown>(index, boardId, [this](auto& item) { return GetLeftActiveTime(item); });
  }
  void ResetActiveCD(int index, int boardId);
  bool IsHaveOpenBox(int boardId) const;  // one is opening now
  // Freezes an item's bubble; all other clocks run on, in the bag too.
  void PauseCd(int index, int boardId);
  void ResumeCd(int index, int boardId);
  void PauseAllCdTime(int boardId);
  void ResumAllCdTime(int boardId);

  // --- Bubbles ---
  // A merge may leave a copy of its result in a bubble, to be freed within a minute. Limits count for the current
  // board.
  bool IsCanOccurBubble(int id) const;         // one draw
  bool TodayIsCanProductBubble(int id) const;  // no limit of the day and no pause forbids it now
  int RandomBubbleType(int id) const;          // 1 opens for a video, the others for diamonds
  void SetBoardItemBubbleType(int type, int index, int boardId);
  int GetCreateBubbleCD() const;  // seconds until the next one may come
  void RecordBubbleInfo(int id);
  void RefreshBubbleInfo(bool force = false);  // a new day begins to count anew
  int GetBubbleLeftCdTime(Item& item) const;
  int GetBubbleLeftCdTime(int index, int boardId) const {
    return Ask<int>(index, boardId, [this](auto& item) { return GetBubbleLeftCdTime(item); });
  }
  static int BubbleBreakProduct();  // the item that one leaves behind when it bursts
  void AddMergeCount(int id, int boardId);
  void ClearMergeCount(int id, int boardId);

  // --- Bags ---
  int GetBagCount(int boardId, BagType bag = BagType::Normal) const;
  int GetBagCapacity(int boardId, BagType bag = BagType::Normal) const;
  bool IsBagFull(int boardId) const { return GetBagCount(boardId) >= GetBagCapacity(boardId); }
  int GetLeftBagCount(int boardId) const { return std::max(0, GetBagCapacity(boardId) - GetBagCount(boardId)); }
  std::optional<ResData> GetNextBagSlotPrice(int boardId) const;  // none when the bag is as big as it gets
  bool BuyBagSlot(int boardId);                                   // false when there is none, or it is too dear
  ItemPtr GetBagItem(int index, int boardId, BagType bag = BagType::Normal) const;
  void AddBagItem(ItemPtr item, int boardId, BagType bag = BagType::Normal);
  ItemPtr RemoveBagItem(int index, int boardId, BagType bag = BagType::Normal);
  void UseBgItem(int index, int emptyIndex, int boardId, BagType bag = BagType::Normal);  // onto the board

  // --- Reward box ---
  // Items that were granted and wait to be put on the board, the first one first.
  int GetRewardCount(int boardId) const;
  ItemPtr GetRewardItem(int index, int boardId) const;
  // Adds copies; in front when told so or from a certain player level on.
  void AddRewardItem(const Item& item, int boardId, int count = 1, bool inFirst = false);
  void ReturnToRewardBox(Item item, int boardId);  // one that has lain on the board keeps its clocks and counts
  ItemPtr RemoveRewardItem(int index, int boardId, bool isSendEvent = true);
  void TakeReward(int emptyIndex, int boardId);  // the first one, onto the board

  // --- Room ---
  // The nearest free cell, ring by ring around a cell, beginning above it; -1 when there is none.
  int FindEmptyGrid(int index, int boardId, bool ignoreSelf = false) const;
  int GetSudokuEmptIndex(int index, int boardId) const;  // among the cell and its eight neighbours, or -1
  bool MergeBoardIsFull(int boardId) const { return GetLeftEmptyGridCount(boardId) == 0; }
  int GetBoardItemCountByType(MergeItemStatus status, int boardId) const;
  // These give -1 for a board that was never built.
  int GetLeftEmptyGridCount(int boardId) const;
  int GetLeftBagEmptyGridCount(int boardId, BagType bag = BagType::Normal) const;
  int GetBagGridCount(int boardId, BagType bag = BagType::Normal) const;

  // --- What the player holds ---
  const Counts& GetMergeItemCounts(int boardId);  // in unlocked cells; valid until the next write
  Counts GetBagItemCounts(int boardId, BagType bag = BagType::Normal) const;
  bool IsCompleted(const Counts& needs, int boardId);
  // The places whose items serve the needs. What is served leaves them, so that the next search goes on from there.
  std::vector<int> GetBoardItemIndex(Counts& needs, int boardId) const;
  std::vector<int> GetBagItemIndex(Counts& needs, int boardId, BagType bag = BagType::Normal) const;
  // Takes the items from the cells, the bag and the VIP bag, or takes nothing and gives false.
  bool ConsumeRequirement(Counts needs, int boardId);
  // Which of the main board's items are counted.
  struct Counted {
    bool onBoard = true, inRewardBox = false, inBag = false;
    bool ignoreOrder = false;  // also those that no order can ask for
  };
  Counts GetCodeCountMap(Counted which) const;
  // The same items by level, the highest first; `filterId` leaves out a line.
  using Levels = std::vector<std::pair<int, std::vector<int>>>;
  Levels GetCodeLevelMap(Counted which, int filterId = -1) const;
  static bool IsCanSold(int id);

  // --- Collection ---
  // What the player has seen, and what was held open once, on any board.
  void AddShowedItemId(int id);
  void RecordGetItem(const Item& item);
  bool IsShowedItemId(int id) const;
  bool IsUnlockLines(int line) const;
  bool IsUnLockMergeItem(int id) const;
  void AddUnlockMergeItem(int id);
  void RemoveUnLockMergeItem(int id);
  bool IsItemGetGalleryAwards(int id) const;
  void RecordItemGalleryAwards(int id);
  bool IsGalleryShowRedPoint() const;

  // --- Clearing away ---
  // What a live event leaves behind goes from the cells, the reward box and the bag, all at once.
  Counts RemoveAllItemByType(MergeItemType type, int boardId);  // what has gone
  void RePlaceAllItemByLine(int line, int boardId);             // by its recovery item, where it has one
  void ReplaceEaster(int boardId);
  void ReplaceSeal(int boardId);
  void ReplaceDolphin(int boardId);
  bool RemoveBoardItems(int boardId, const std::vector<int>& ids);  // whether there was any
  bool HaveItemByLine(int line, int boardId) const;
  Event<int> onClearAway;     // first the board: a touch on it has to end
  Event<int, int> onLeaving;  // then board and cell, while the item is still there

  // Server time in whole seconds, as all clocks of the boards count.
  static std::int64_t Now();
  // Seconds since a clock began. A start that lies ahead, left by a device whose time was wrong, becomes now.
  static std::int64_t Since(Stored<std::uint64_t>& start);
  static void Earlier(Stored<std::uint64_t>& start, int seconds);
  static const MergeItem* Row(const Item& item);

 protected:
  void InitImmediately() override { Refresh(MergeBoardEnum::Main); }

 private:
  // These throw std::out_of_range where there is no such board or cell.
  StorageList<Item>& Cells(int boardId) const { return save_.mergeBoards[boardId]->items; }
  const ItemPtr& Cell(int index, int boardId) const { return Cells(boardId)[static_cast<std::size_t>(index)]; }
  Board& Current() const { return *save_.mergeBoards[currentBoard_]; }
  StorageList<Item>& Bag(int boardId, BagType bag) const;

  // What a cell answers; 0 or false when there is none.
  template <class T, class F> T Ask(int index, int boardId, F question) const {
    auto item = GetBoardItem(index, boardId);
    return item ? T(question(*item)) : T();
  }
  template <class F> ItemPtr FirstOf(int boardId, F fits) const {
    for (auto& item : Cells(boardId))
      if (auto* row = Row(*item); row && fits(*row)) return item;
    return nullptr;
  }
  template <class Slots> static int FreeSlots(const Slots& slots) {
    return static_cast<int>(std::ranges::count_if(slots, [](auto& slot) { return slot.CointCost < 1; }));
  }

  void BuildBoard(int boardId);
  void MendItems(int boardId);                   // unknown ids become the best experience item
  void RenewCoveredCell(int cell, int boardId);  // takes what a new board has there, or opens without that
  void MendCollection(int boardId);
  void BeginStore(Item& item, RefreshItemSource source);
  void Collect(const Item& item);
  bool IsSpared(const Item& item, int boardId);  // from counting, while production is unlimited
  // The visitor gives what an item becomes: another one, itself, or 0 for nothing.
  bool ClearAway(int boardId, const std::function<int(const Item&)>& becomes);
  static int CountLeft(const MergeItem& row, const Item& item);

  StorageMerge& save_;
  int currentBoard_ = MergeBoardEnum::Main;
  Counts counts_;
  std::optional<int> counted_;  // the board that the counts are of, until the next write
  bool isInUnlimitedProduct_ = false;
};
extern template class Manager<MergeManager>;
