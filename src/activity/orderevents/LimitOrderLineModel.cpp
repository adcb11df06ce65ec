/*
 * Leads the player through the orders of one line. The line is chosen by level on joining and then
 * kept as groupId, so a later level-up doesn't change it. orderId is the place in the line and
 * also the key that tells the base class the player takes part. Offer moves that place and
 * restarts the clock, GoOn finds the next id from it, and Complete ends the line and pays.
 */
#include "activity/orderevents/LimitOrderLineModel.h"

#include "activity/orderevents/EventOrderCreator.h"
#include "app/UserData.h"
#include "economy/level/ExperenceModel.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"

namespace {

using Line = OrderEvents::TimeOrderLineGroup;

constexpr EventOrderCreator kCreator{.type = OrderType::LimitLine};

LimitOrderLineConfigManager& Tables() { return LimitOrderLineConfigManager::Instance(); }
const Line* LineForPlayer() { return Tables().LineFor(ExperenceModel::Instance().GetLevel()); }

ActivityInfo Row() {
  return {.guid = "OPS_EVENT_TYPE_LIMIT_ORDER_LINE",
          .unlock = FuncUnlockType::LimitOrderLine,
          .tables = &Tables(),
          .mainWindow = UINameConst::UIPopupLimitOrderLine,
          .popups = {{.step = "LimitOrderLineModel.CanShowJoin"}},
          .owns = {.orderSlot = SlotType::LimitLine},
          .debug = {.category = "限时任务链",
                    .reset = {.name = "ClearTimeOrderLine", .label = "清理限时任务"},
                    .end = {.name = "TimeOrderLineSetEnd", .label = "活动倒计时10秒"},
                    .console = {.name = "Console_LimitTimeOrderLine", .label = "控制台输出", .closes = false}}};
}

}  // namespace

LimitOrderLineModel::LimitOrderLineModel()
    : OrderEventModel(StorageManager::Instance().GetStorage<StorageHome>().limitOrderLine, Row(),
                      "OrderCards/order_line_card") {}

// isJoin stays set after the last hand-in, so the window still finds the line and can show it as
// full.
const Line* LimitOrderLineModel::GetGroupConfig() const {
  return IsJoined() ? Tables().TimeOrderLineGroupList.Find(Saved().groupId) : nullptr;
}

Progress LimitOrderLineModel::GetProgress() const {
  auto* line = GetGroupConfig();
  return {.have = Saved().completeNum, .need = line ? static_cast<int>(line->OrderIds.size()) : 0};
}

void LimitOrderLineModel::MarkShown() { record_.animNum = record_.completeNum; }

// Adds up the times of all orders, since each may use its own in full: 30, 60 and 90 minutes need
// a run with more than 180 left. Ids without a row add nothing.
std::optional<std::int64_t> LimitOrderLineModel::MinutesNeeded() const {
  auto* line = LineForPlayer();
  if (!line || line->OrderIds.empty()) return std::nullopt;
  std::int64_t minutes = 0;
  for (int id : line->OrderIds)
    if (auto* row = Tables().TimeOrderLineConfigList.Find(id)) minutes += row->OpenTime;
  return minutes;
}

// WasMade refuses a row whose id is still among the finished ones, so these must go before Begin.
// It covers the whole table, as the line of an earlier run may have been another.
void LimitOrderLineModel::ForgetFinishedOrders() {
  for (auto& row : Tables().TimeOrderLineConfigList) Orders().TryRemoveFinishOrderId(row.Id);
}

OrderPtr LimitOrderLineModel::Begin() {
  // Neither the line nor its first order is checked here: MinutesNeeded has just found both in the
  // same CanShowJoin call.
  auto& line = *LineForPlayer();
  record_.groupId = line.Id;
  return Offer(line.OrderIds.front());
}

// An order that newer tables have taken out of the line counts as its last.
OrderPtr LimitOrderLineModel::GoOn(const StorageOrderItem&) {
  auto* line = GetGroupConfig();
  if (!line) return nullptr;
  const auto current = std::ranges::find(line->OrderIds, record_.orderId());
  // The distance to the end is 1 for the last order and 0 for an id that wasn't found, so both
  // complete the line, and std::next below has an order to point to.
  if (line->OrderIds.end() - current <= 1) {
    Complete(*line);
    return nullptr;
  }
  const int next = *std::next(current);
  // Leaves before the count and the key change, so the record stays at the current order.
  if (kCreator.WasMade(next)) return nullptr;
  ++record_.completeNum;
  return Offer(next);
}

OrderCardInfo::Series LimitOrderLineModel::Series() const {
  auto* line = GetGroupConfig();
  if (!line) return {};
  return {.window = Info().mainWindow,
          .part = GetProgress().Part(),
          .text = GetProgress().Text(),
          .reward = OrderEvents::FirstGiftOf(*line)};
}

OrderPtr LimitOrderLineModel::Offer(int orderId) {
  record_.orderId = orderId;
  auto* row = Tables().TimeOrderLineConfigList.Find(orderId);
  if (!row) return nullptr;
  // The time starts anew from now with each order; what was left of the one before isn't added.
  UpdateJoinTime(row->OpenTime);
  if (kCreator.WasMade(orderId)) return nullptr;
  return kCreator.Create(orderId, kCreator.DrawNeeds(row->MinDifficulty, row->MaxDifficulty));
}

void LimitOrderLineModel::Complete(const Line& line) {
  // GoOn counts the orders before the last, and this counts the last one, so a line of 4 ends at 4
  // of 4.
  ++record_.completeNum;
  CompleteAllOrder();
  const auto prizes = OrderEvents::GiftsOf(line);
  // Paid before the window is asked for, because ShowAfterHandIn does nothing without a running
  // order strip.
  UserData::Instance().AddRes(prizes, ItemChangeReason::MainTaskReward);
  constexpr bool kIsCompleteAll = true;
  ShowAfterHandIn({kIsCompleteAll}, UserData::Instance().AfterExchange(prizes));
}
