// The labels are the testers' own, in Chinese; the name of each row says the same in English.

#include "config/tables/GlobalConfigManager.h"
#include "debug/DebugCmdExecute.h"
#include "debug/Rows.h"
#include "framework/DebugRows.h"
#include "framework/events/EventDispatcher.h"
#include "merge/BubbleDebug.h"
#include "merge/MergeMainController.h"
#include "merge/balloon/MergeMainBalloon.h"
#include "orders/BaseOrderController.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderHooks.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageOrder.h"

namespace {

using Category = DebugRows::Category;

constexpr int kMain = MergeBoardEnum::Main;

MergeManager& Boards() { return MergeManager::Instance(); }
BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }

// Call it after the data has changed, since listeners are told at once and would otherwise read
// the old state.
void Tell(std::string_view event) { EventDispatcher::Instance().DispatchEventImmediately(event); }

// A command that does nothing before the main board was first built.
Callback<void()> OnMainBoard(void (*change)(StorageMergeBoard&)) {
  // The board is looked up when the command runs, not when its row is made, so rows added before
  // the board exists work later on.
  return [change] {
    if (auto* board = Boards().GetStorageBoard(kMain)) change(*board);
  };
}

// A command that does nothing before the merge screen was first shown.
Callback<void()> OnMergeScreen(Callback<void(MergeMainController&)> act) {
  // As with the board, the screen is asked for at each press, and no pointer to it is kept.
  return [act] {
    if (auto* screen = MergeMainController::Instance()) act(*screen);
  };
}

// An id of -1 marks a cell as empty. The cells change in storage alone and no event is sent; the
// game quits instead. Without a main board it just quits.
void EmptyTheCellsAndQuit() {
  if (auto* board = Boards().GetStorageBoard(kMain))
    for (auto& item : board->items) item->id = -1;
  DebugCmdExecute::QuitApp();
}

// Clearing the storage doesn't redraw the box by itself, hence the event afterwards.
void EmptyTheRewardBox(StorageMergeBoard& board) {
  board.rewards.Clear();
  Tell(EventEnum::MERGE_REWARD_REFRESH);
}

void AddScreenRows(const Category& page) {
  page.Command("ClearMergeBoard", "清空棋盘", &EmptyTheCellsAndQuit).priority = -2;
  const auto showBalloon = [](MergeMainController& screen) { screen.Balloon().Check(/*isDebug=*/true); };
  page.Command("DoMoveBalloon", "显示气球", OnMergeScreen(showBalloon)).closes = true;
  const auto pack = page.Input<int>("BallPackID", "气球礼包 ID");
  // The lambda keeps the handle of the input and reads it when pressed, so it gets the number
  // entered last and not the one from the time the row was made.
  const auto showParcel = [pack](MergeMainController& screen) { screen.Balloon().DebugShowPay(*pack); };
  page.Command("DoMoveBalloonPack", "显示气球礼包", OnMergeScreen(showParcel)).closes = true;
  page.Command("ClearTempBag", "清理临时背包", OnMainBoard(&EmptyTheRewardBox)).closes = true;
  page.Command("ReplaceSeal", "清理海豹", [] { Boards().ReplaceSeal(kMain); }).closes = true;
}

// An id without a configuration is dropped before an item is made from it. That includes the 0
// that stands in the field before anything is entered, unless the tables know such an item.
void AddToRewardBox(int id) {
  if (!MergeConfigManager::Instance().GetItemConfig(id)) return;
  Boards().AddRewardItem(*MergeManager::GetEmptyItem(id, MergeItemStatus::open), kMain);
  Tell(EventEnum::MERGE_REWARD_REFRESH);
}

void AddToBag(int id) {
  // Besides a known id this needs the main board to exist.
  if (!MergeConfigManager::Instance().GetItemConfig(id) || !Boards().GetStorageBoard(kMain)) return;
  Boards().AddBagItem(MergeManager::GetEmptyItem(id, MergeItemStatus::open), kMain);
}

void LookThroughTheHedge(MergeMainController& screen) {
  // Cells without a board object are skipped.
  for (auto& cell : screen.Board().Grids())
    if (cell.board) cell.board->Debug_ShowIcon();
}

void AddItemRows(const Category& page) {
  // One number shared by the field and both commands. The lambdas own it together, so it outlives
  // this function; it starts at 0.
  const auto id = std::make_shared<int>();
  page.Value<int>(
          "AddMergeId", "mergeId", [id] { return *id; }, [id](int entered) { *id = entered; })
      .priority = 100;
  page.Command("AddMergeItem", "增加merge元素", [id] { AddToRewardBox(*id); }).priority = 110;
  page.Command("AddBagItem", "增加背包Merge元素", [id] { AddToBag(*id); }).priority = 110;
  page.Command("ShowMergeBoard", "显示 Merge 棋盘", OnMergeScreen(&LookThroughTheHedge));
  // Goes further than ClearMergeBoard: the whole storage of the board is cleared, not just the ids
  // of its items, and the game keeps running.
  page.Command("ClearMainMergeBoard", "清理 棋盘", OnMainBoard([](StorageMergeBoard& board) { ClearStorage(board); }));
}

// The last draw, today's bubbles and their limit, the seconds until the next one, and why the last one didn't come.
std::string BubbleReport() {
  auto& debug = BubbleDebug::Instance();
  auto* board = Boards().GetStorageBoard(kMain);
  // Without a main board the count and the remaining seconds are given as 0, so the report can be
  // opened at any time.
  return Format("泡产生的随机概率: \t{0}\n今日已经产生气泡: \t{1}，Max:{2}\n剩余CD时间: \t{3}\n失败原因: \t{4}\n",
                {debug.bubbleCreateInfo, board ? board->todayBubbleCount() : 0,
                 GlobalConfigManager::Instance().GetNumValue("TodayMaxBubbleCount"),
                 board ? Boards().GetCreateBubbleCD() : 0, debug.bubbleFaileInfo});
}

void AddBubbleRows(const Category& page) {
  page.Value<std::string>("BubbleInfo", "气泡debug信息", &BubbleReport);
  const auto force = [](bool bubblesCome) {
    // The switch takes effect only where BubbleDebug is heeded; elsewhere the forced value stays
    // as it is.
    if (BubbleDebug::IsHeeded()) BubbleDebug::Instance().forced = bubblesCome;
  };
  // An unset value reads as false, so the row looks the same whether nothing is forced or false
  // is.
  page.Value<bool>(
      "DebugBubblRate", "关闭气泡概率", [] { return BubbleDebug::Instance().forced.value_or(false); }, force);
  // This resets the day's total, which BubbleReport shows; the command below clears the separate
  // record in todayBubbleInfo and leaves the total alone.
  page.Command("DebugClearTotalBubbleNumber", "清除今日气泡总数",
               OnMainBoard([](StorageMergeBoard& board) { board.todayBubbleCount = 0; }));
  page.Command("DebugClearBubbleNumber", "清除单气泡总数",
               OnMainBoard([](StorageMergeBoard& board) { board.todayBubbleInfo.Clear(); }));
}

void FinishAllOrders() {
  // The orders are only marked by their ids here, and the event afterwards makes the marks known.
  // They stay in the set until RestDebugFlag clears it.
  for (auto& order : Orders().CurrentOrders()) Orders().DebugFinishOrderIds.insert(order->id);
  EventDispatcher::Instance().DispatchEvent(EventEnum::DEBUG_ORDER_REFRESH);
}

std::string NoteOf(const StorageOrderItem& order) {
  // An empty note is the answer while the switch is off, and in a release version whatever the
  // switch says.
  if (!Orders().IsOpenDebugModule || ConfigurationController::Instance().version == VersionStatus::RELEASE) return {};
  // Fixed, random 1 to 5, recycling, free; below them "reward" and "item".
  std::map<int, std::string> kinds{{OrderType::Fix, "固定"},     {OrderType::Random1, "随1"},
                                   {OrderType::Random2, "随2"},  {OrderType::Random3, "随3"},
                                   {OrderType::Random4, "随4"},  {OrderType::Random5, "随5"},
                                   {OrderType::Random6, "回收"}, {OrderType::Free, "免费"}};
  // A type that the map doesn't list gets an empty name, and the rest of the note is still
  // written.
  auto note = Format("ID:{0} Type: {1}  Slot:{2}\n", {order.id, kinds[order.type], order.slot});
  for (std::size_t i = 0; i < std::min(order.rewardIds.size(), order.rewardNums.size()); ++i)
    note += Format("奖励{0}: I:{1}  N:{2}\n", {i, order.rewardIds[i], order.rewardNums[i]});
  for (int i = 0; int item : order.needItemIds) note += Format("物品{0}: R:{1}\n", {i++, item});
  return note;
}

void ShowOrderData(bool isShown) {
  // Set before the refresh, because NoteOf reads this switch when the notes are made anew. Without
  // an order strip on the screen the switch alone changes.
  Orders().IsOpenDebugModule = isShown;
  if (auto* strip = BaseOrderController::Instance()) strip->RefreshDebugModule();
}

void AddOrderRows(const Category& page) {
  // The order code gets the notes through this hook, so it needn't know the debug rows. It is set
  // as the rows are added, even if the switch is off; NoteOf looks at that itself.
  OrderHooks::Instance().testersNote = &NoteOf;
  page.Command("FinishAllOrder", "完成所有任务", &FinishAllOrders).closes = true;
  page.Command("RestDebugFlag", "重置完成任务标记", [] {
    Orders().DebugFinishOrderIds.clear();
    EventDispatcher::Instance().DispatchEvent(EventEnum::DEBUG_ORDER_REFRESH);
  });
  page.Value<bool>(
      "DebugModule", "开关debug模式", [] { return Orders().IsOpenDebugModule; }, &ShowOrderData);
  // Empties the saved refresh times alone; the orders stay as they are.
  page.Command("CleanOrderCD", "清除CD",
               [] { StorageManager::Instance().GetStorage<StorageOrder>().orderRefreshTime.Clear(); });
}

}  // namespace

// Besides adding the four pages, this call installs the testers' note for orders, so without it
// the DebugModule switch would have no text from here to show.
void AddBoardRows() {
  AddScreenRows({"1_界面"});
  AddOrderRows({"2_订单"});
  AddItemRows({"3_Merge"});
  AddBubbleRows({"A_气泡"});
}
