/*
 * Keeps a chain of orders going, one open at a time. The base class calls Begin on joining and
 * GoOn after a hand-in, and both make their order through Offer, which reads the stage from the
 * record, so the stage must be set before that call. completeNum and the OrderNum of the stage
 * table both count across all stages. A stage's rewards travel inside the order that fills it, so
 * GoOn pays nothing itself.
 */
#include "activity/orderevents/CrazeOrderModel.h"

#include "activity/orderevents/EventOrderCreator.h"
#include "economy/level/ExperenceModel.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"

namespace {

using Stage = OrderEvents::CrazeStageConfig;

constexpr EventOrderCreator kCreator{.type = OrderType::CrazeOrder, .headType = EventOrderCreator::kGuest};

CrazeOrderConfigManager& Tables() { return CrazeOrderConfigManager::Instance(); }

ActivityInfo Row() {
  // The base class casts orderSlot to an order type to recognise the event's orders, so this slot
  // must have the same number as the type in kCreator.
  return {.guid = "OPS_EVENT_TYPE_CRAZE_ORDER",
          .unlock = FuncUnlockType::CrazeOrder,
          .tables = &Tables(),
          .mainWindow = UINameConst::UICrazeOrderMain,
          .popups = {{.step = "CrazeOrderModel.CanShowJoin"}},
          .owns = {.orderSlot = SlotType::CrazeOrder},
          .debug = {.category = "订单狂热",
                    .reset = {.name = "ClearCrazeOrder", .label = "清理订单狂热"},
                    .end = {.name = "CrazeOrderSetEnd", .label = "活动倒计时10秒"}}};
}

}  // namespace

CrazeOrderModel::CrazeOrderModel()
    : OrderEventModel(StorageManager::Instance().GetStorage<StorageHome>().crazeOrder, Row(),
                      "OrderCards/craze_order_card") {}

const Stage* CrazeOrderModel::GetStageConfig() const { return Tables().CrazeStageConfigList.Find(Saved().stage); }

// OrderNum is a running total, so the end of the stage before is taken off both numbers. With
// stages ending at 3 and 8 and 5 orders handed in, stage 2 shows 2 of 5.
Progress CrazeOrderModel::GetProgress() const {
  auto* stage = GetStageConfig();
  if (!stage) return {};
  auto* previous = Tables().CrazeStageConfigList.Find(stage->Id - 1);
  const int before = previous ? previous->OrderNum : 0;
  return {.have = Saved().completeNum - before, .need = stage->OrderNum - before, .stage = stage->Id};
}

// Stores the count of orders, not a stage number.
void CrazeOrderModel::MarkShown() { record_.animStage = record_.completeNum; }

// A tester sets the number of orders that were handed in.
void CrazeOrderModel::AddDebugRows() {
  OrderEventModel::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  auto count = [this] { return record_.completeNum(); };
  page.Value<int>("crazeNum", "设置完成任务数量", {this, count}, {this, &CrazeOrderModel::SetCompleteNum}).closes =
      true;
}

std::optional<std::int64_t> CrazeOrderModel::MinutesNeeded() const {
  // Begin reads the first setting and the first order row unchecked, and relies on this test
  // having passed.
  if (Tables().CrazeOrderSettingList.empty() || Tables().CrazeOrderConfigList.empty()) return std::nullopt;
  return Tables().CrazeOrderSettingList[0].OpenTime;
}

OrderPtr CrazeOrderModel::Begin() {
  record_.groupId = Tables().AdaptOrderLevel(ExperenceModel::Instance().GetLevel());
  // Offer looks up the stage's row and makes no order without one, so this comes first.
  record_.stage = 1;
  UpdateJoinTime(Tables().CrazeOrderSettingList[0].OpenTime);
  return Offer(*Tables().GetOrderConfig(record_.groupId).front());
}

OrderPtr CrazeOrderModel::GoOn(const StorageOrderItem&) {
  const auto rows = Tables().GetOrderConfig(record_.groupId);
  if (rows.empty()) return nullptr;
  ++record_.completeNum;
  auto* stage = GetStageConfig();
  if (!stage) return nullptr;
  if (record_.completeNum == stage->OrderNum)
    GameBIManager::Instance().SendGameEvent(GameEventType::GameEventOrederTask, std::to_string(stage->Id));
  // With stages ending at 3 and 8, the third hand-in moves the record to stage 2, while the fourth
  // leaves it there.
  if (record_.completeNum >= stage->OrderNum) ++record_.stage;

  // Completing sets groupId to 0, after which the base class no longer passes hand-ins to GoOn.
  if (record_.completeNum >= Tables().TotalOrderNum()) {
    CompleteAllOrder();
    ShowAfterHandIn();
    return nullptr;
  }
  // Takes the first row of the stage each time, so the orders within a stage share that row's
  // range and differ by the draw.
  const auto next = std::ranges::find(rows, record_.stage(), &OrderEvents::CrazeOrderConfig::Stage);
  return next != rows.end() ? Offer(**next) : nullptr;
}

OrderCardInfo::Series CrazeOrderModel::Series() const {
  auto* stage = GetStageConfig();
  if (!stage) return {};
  return {.window = Info().mainWindow,
          .part = GetProgress().Part(),
          .text = GetProgress().Text(),
          .reward = OrderEvents::FirstGiftOf(*stage)};
}

// Each order takes an origin of its own from the count of all orders.
OrderPtr CrazeOrderModel::Offer(const OrderEvents::CrazeOrderConfig& row) {
  auto* stage = GetStageConfig();
  const auto needs = kCreator.DrawNeeds({row.MinDifficulty}, {row.MaxDifficulty});
  if (!stage || needs.empty()) return nullptr;
  // The order on offer isn't counted yet, hence the 1: with a stage ending at 3 and 2 handed in,
  // this is the third order and carries the gifts.
  const bool fillsStage = stage->OrderNum == record_.completeNum + 1;
  const int origin = Orders().Record().onlyId;
  ++Orders().Record().onlyId;
  return kCreator.Create(origin, needs, fillsStage ? OrderEvents::GiftsOf(*stage) : std::vector<ResData>(),
                         row.CoinFactor);
}

// A count that fills a stage pays its rewards.
void CrazeOrderModel::SetCompleteNum(int count) {
  // With stages ending at 3 and 8, a count of 20 becomes 8 and pays the second stage, while 5 pays
  // nothing.
  record_.completeNum = std::max(0, std::min(count, Tables().TotalOrderNum()));
  auto* filled = Tables().CrazeStageConfigList.First([this](auto& row) { return row.OrderNum == record_.completeNum; });
  if (filled) CommonRewardManager::Instance().PopCommonReward(OrderEvents::GiftsOf(*filled), {});
}
