/*
 * Offers a single order chosen by the player's level. Begin makes it with its gift among the extra
 * rewards, and GoOn has only to close the event, since there is no next order. As Series isn't
 * overridden, the base class treats the card as standing alone and puts the first extra reward on
 * it as a mark.
 */
#include "activity/orderevents/LimitTimeOrderModel.h"

#include "activity/orderevents/EventOrderCreator.h"
#include "activity/orderevents/OrderEventTables.h"
#include "economy/level/ExperenceModel.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"

namespace {

// With takesAnyAtLast the last try has no bounds but 0, so a draw comes up empty only if no
// available item fits even that.
constexpr EventOrderCreator kCreator{
    .type = OrderType::LimitTime, .headType = EventOrderCreator::kGuest, .takesAnyAtLast = true};

LimitTimeOrderConfigManager& Tables() { return LimitTimeOrderConfigManager::Instance(); }

ActivityInfo Row() {
  return {.guid = "OPS_EVENT_TYPE_LIMIT_TIME_ORDER",
          .unlock = FuncUnlockType::LimitTimeOrder,
          .tables = &Tables(),
          .mainWindow = UINameConst::UIPopupLimitedTimeOrder,
          .popups = {{.step = "LimitTimeOrderModel.CanShowJoin"}},
          .owns = {.orderSlot = SlotType::LimitTime},
          .debug = {.category = "限时任务",
                    .reset = {.name = "ClearTimeOrder", .label = "清理限时任务"},
                    .end = {.name = "TimeOrderSetEnd", .label = "活动倒计时10秒"}}};
}

}  // namespace

LimitTimeOrderModel::LimitTimeOrderModel()
    : OrderEventModel(StorageManager::Instance().GetStorage<StorageHome>().limitTimeOrder, Row(),
                      "OrderCards/limited_time_order_card") {}

// The order may be open while its card isn't shown, for example once its time is up, so both are
// asked.
OrderPtr LimitTimeOrderModel::Order() const {
  for (auto& order : Orders().CurrentOrders())
    if (order->type == kCreator.type && CanCreateOrderUI()) return order;
  return nullptr;
}

std::optional<std::int64_t> LimitTimeOrderModel::MinutesNeeded() const {
  // Also guards Begin, which dereferences the offer and reads the first setting unchecked;
  // OfferFor finds a row in any table that isn't empty.
  if (Tables().LimitTimeOrderSettingList.empty() || Tables().LimitTimeOrderConfigList.empty()) return std::nullopt;
  return Tables().LimitTimeOrderSettingList[0].OpenTime;
}

void LimitTimeOrderModel::ForgetFinishedOrders() {
  for (auto& row : Tables().LimitTimeOrderConfigList) Orders().TryRemoveFinishOrderId(row.Id);
}

OrderPtr LimitTimeOrderModel::Begin() {
  auto& row = *Tables().OfferFor(ExperenceModel::Instance().GetLevel());
  record_.orderId = row.Id;
  UpdateJoinTime(Tables().LimitTimeOrderSettingList[0].OpenTime);
  // Finished ids were dropped just before, so this mainly stops a second order while one of this
  // row is still open.
  if (kCreator.WasMade(row.Id)) return nullptr;
  return kCreator.Create(row.Id, kCreator.DrawNeeds(row.MinDifficulty, row.MaxDifficulty), OrderEvents::GiftsOf(row));
}

// The gift is paid with the order.
OrderPtr LimitTimeOrderModel::GoOn(const StorageOrderItem&) {
  // Clears the key, so the expiry check in OnSecond leaves the finished event alone.
  CompleteAllOrder();
  return nullptr;
}
