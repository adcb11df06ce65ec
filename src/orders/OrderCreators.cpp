#include "orders/OrderCreators.h"

#include "economy/level/ExperenceModel.h"
#include "engine/core/Random.h"
#include "merge/MergeManager.h"
#include "orders/BaseOrderManager.h"
#include "orders/CreatorCommon.h"
#include "orders/OrderConfigManager.h"
#include "orders/OrderHooks.h"
#include "sdk/device/DeviceHelper.h"

namespace {

using Order::OrderItem, Order::OrderRandom;

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }
int Level() { return ExperenceModel::Instance().GetLevel(); }
OrderConfigManager& Tables() { return OrderConfigManager::Instance(); }
auto& Timers() { return Orders().Record().orderRefreshTime; }

// --- Waits ---
// A timer holds the second at which its wait began, or one of these states.
constexpr std::int64_t kNeverUsed = -1;  // what is read where the save has no timer: the first order needn't wait
constexpr std::int64_t kOrderMade = 0;   // the wait begins once that order has left its slot

void BeginWait(const std::string& key) { Timers().Set(key, MergeManager::Now()); }

// A wait that began in the future, by a clock that was wrong, begins now.
bool HasWaited(const std::string& key, std::int64_t seconds) {
  const auto since = Timers().Get(key, kNeverUsed);
  if (since > MergeManager::Now()) BeginWait(key);
  return since == kNeverUsed || seconds < 0 || MergeManager::Now() - since >= seconds;
}

// The first call that finds the slot empty begins its wait.
bool PassTimer(const std::string& key, std::int64_t seconds) {
  if (Timers().Get(key, kNeverUsed) == kOrderMade) {
    BeginWait(key);
    return false;
  }
  if (!HasWaited(key, seconds)) return false;
  Timers().Set(key, kOrderMade);
  return true;
}

// --- Fixed and free orders ---

// The save knows only a place in the table. Where that has gained rows for newcomers, nobody is sent back to them.
bool HasOutgrown(const Order::OrderFix& row) {
  constexpr int kLevels = 5;
  return row.UnlockLevel + kLevels < Level();
}

bool IsWaiting(int villager) {
  return std::ranges::any_of(Orders().CurrentOrders(), [&](auto& open) { return open->headId == villager; });
}

OrderPtr CreateFixed(int slot) {
  auto& rows = Tables().OrderFixList;
  auto& next = Orders().Record().fixIndex;
  const int count = static_cast<int>(rows.size());
  while (next >= 0 && next < count && HasOutgrown(rows[static_cast<std::size_t>(next())])) ++next;
  if (next < 0 || next >= count) return nullptr;
  auto& row = rows[static_cast<std::size_t>(next())];
  if (Level() < row.UnlockLevel || !row.Slots.Has(slot)) return nullptr;
  ++next;
  return Orders().GenerateOrder({.orgId = row.Id,
                                 .needs = {row.Requirements.begin(), row.Requirements.end()},
                                 .type = OrderType::Fix,
                                 .slot = slot,
                                 .headId = IsWaiting(row.HeadId) ? 0 : row.HeadId});
}

OrderPtr CreateFree(int slot) {
  constexpr std::int64_t kFirstDayMs = 86'400'000;
  constexpr std::int64_t kWait = 8 * 3600 + 1;  // eight hours must have been exceeded, not only reached
  constexpr int kTooPrecious = 7;               // items from this level on
  const std::string key = "Key_CreatorFree";
  if (slot > SlotType::Slot3 || Clock::ServerMs() - DeviceHelper::GetInstallTime() < kFirstDayMs) return nullptr;
  if (!Timers().Contains(key)) Timers().Set(key, kOrderMade);
  if (!PassTimer(key, kWait)) return nullptr;
  for (auto& [level, items] : MergeManager::Instance().GetCodeLevelMap({.onBoard = true})) {
    if (level >= kTooPrecious) continue;
    BeginWait(key);
    return Orders().GenerateOrder({.needs = {Random::Pick(items)}, .type = OrderType::Free, .slot = slot});
  }
  return nullptr;
}

// --- The kinds of "orderrandom" ---

OrderPtr CreateAfterWait(int slot, const OrderRandom& kind) {
  return PassTimer(std::to_string(slot), kind.RefreshTime) ? CreatorCommon::TryCreateOrder(kind, slot) : nullptr;
}

// When a slot's wait is over a wave begins. Until it is spent, each hand-in brings the next order at once.
OrderPtr CreateInWave(int slot, const OrderRandom& kind) {
  const std::string key = std::to_string(slot), wave = "Key_CreatorRandom1";
  auto left = Timers().Get(wave);
  if (Timers().Get(key, kNeverUsed) != kOrderMade) {
    if (!PassTimer(key, kind.RefreshTime)) return nullptr;
    left =
        kind.Point - std::ranges::count_if(Orders().CurrentOrders(), [&](auto& open) { return open->type == kind.Id; });
  } else if (left == 0) {
    BeginWait(key);
  }
  if (left <= 0) return nullptr;
  Timers().Set(wave, left - 1);
  return CreatorCommon::TryCreateOrder(kind, slot);
}

// Doesn't wait while the player has nothing else to work for.
OrderPtr CreateWhenIdle(int slot, const OrderRandom& kind) {
  auto& onBoard = MergeManager::Instance().GetMergeItemCounts(MergeBoardEnum::Main);
  auto isWork = [&](const OrderPtr& order) {
    return order->slot <= SlotType::Slot7 &&
           !std::ranges::all_of(order->needItemIds, [&](int item) { return onBoard.contains(item); });
  };
  if (std::ranges::any_of(Orders().CurrentOrders(), isWork)) return CreateAfterWait(slot, kind);
  Timers().Set(std::to_string(slot), kOrderMade);
  return CreatorCommon::TryCreateOrder(kind, slot);
}

// The items of which the player has too many, beyond what open orders ask for.
std::vector<const OrderItem*> Piles(int slot) {
  auto asked = CreatorCommon::GetCurrentOrderItemMap();
  std::vector<const OrderItem*> piles;
  for (auto& [id, count] : MergeManager::Instance().GetCodeCountMap({.inBag = true})) {
    auto* row = Tables().GetOrderItemConfig(id);
    if (!row || row->RecommendedNumber <= 0 || count - asked[id] < row->TiggerNumber) continue;
    if (!row->RecommendedSlots || row->RecommendedSlots.Has(slot)) piles.push_back(row);
  }
  return piles;
}

// A wait that is over stays so until there is a pile. Mostly there is none, and then the save isn't touched.
OrderPtr CreateRecycle(int slot, const OrderRandom& kind) {
  const auto key = std::to_string(slot);
  const auto piles = Piles(slot);
  const bool isWaitOver = Timers().Get(key) != kOrderMade && HasWaited(key, kind.RefreshTime);
  if (isWaitOver && piles.empty()) return nullptr;
  if (!PassTimer(key, kind.RefreshTime) || piles.empty()) return nullptr;
  auto& pile = *Random::Pick(piles);
  return Orders().GenerateOrder(
      {.needs = std::vector(static_cast<std::size_t>(pile.RecommendedNumber), pile.Id), .type = kind.Id, .slot = slot});
}

struct RandomSlot {
  int slot, type;
  OrderPtr (*create)(int slot, const OrderRandom& kind);
};
constexpr RandomSlot kRandomSlots[] = {
    {SlotType::Slot1, OrderType::Random1, &CreateInWave},    {SlotType::Slot2, OrderType::Random1, &CreateInWave},
    {SlotType::Slot3, OrderType::Random2, &CreateWhenIdle},  {SlotType::Slot4, OrderType::Random3, &CreateAfterWait},
    {SlotType::Slot5, OrderType::Random5, &CreateAfterWait},  // these two cross, in tables and saves alike
    {SlotType::Slot6, OrderType::Random4, &CreateAfterWait}, {SlotType::Slot7, OrderType::Random6, &CreateRecycle},
};

OrderPtr CreateRandom(int slot) {
  auto* found = std::ranges::find(kRandomSlots, slot, &RandomSlot::slot);
  auto* kind = found != std::end(kRandomSlots) ? Tables().OrderRandomList.Find(found->type) : nullptr;
  return kind && Level() >= kind->UnlockLevel ? found->create(slot, *kind) : nullptr;
}

}  // namespace

OrderPtr CreateOrder(int slot, const OrderPtr& finished) {
  for (auto* create : {&CreateFixed, &CreateFree, &CreateRandom})
    if (auto order = create(slot)) return order;
  return OrderHooks::Instance().creators[slot].First(finished);
}

int DrawCustomer(int type) {
  std::vector<int> waiting;
  for (auto& order : Orders().CurrentOrders()) waiting.push_back(order->headId);
  return Tables().RandomHeadId(type, waiting);
}
