/*
 * Keeps the saved list of open orders, and with it what is needed, taken and paid for them.
 * GenerateOrder adds to the list, RecordFinish and Withdraw take from it, and the queries read it
 * as it stands. Progress and TakeItems both go through NeedsOf, so an item that is waived for one
 * is waived for the other. FinishOrder depends on its sequence: the order leaves the list, its
 * items are taken, the empty slots are filled, and then the rewards are paid between two calls to
 * the hooks.
 */
#include "orders/BaseOrderManager.h"

#include <charconv>

#include "app/UserData.h"
#include "merge/MergeManager.h"
#include "orders/OrderConfigManager.h"
#include "orders/OrderCreators.h"
#include "orders/OrderHooks.h"
#include "sdk/save/ContentVersion.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
// TryCreateOrder goes through the slots in this sequence. A slot that isn't listed is not filled
// by it.
constexpr int kSlots[] = {SlotType::Slot1,     SlotType::Slot2,      SlotType::Slot3,  SlotType::Slot4,
                          SlotType::Slot5,     SlotType::Slot6,      SlotType::Slot7,  SlotType::LimitTime,
                          SlotType::LimitLine, SlotType::CrazeOrder, SlotType::Special};

OrderHooks& Above() { return OrderHooks::Instance(); }
EventDispatcher& Events() { return EventDispatcher::Instance(); }

// A count that is missing stands for 1: with ids {7, 9} and counts {3}, item 7 is needed three
// times and item 9 once.
int CountAt(const StorageList<int>& counts, std::size_t index) { return index < counts.size() ? counts[index] : 1; }

int CountOf(const MergeManager::Counts& counts, int id) {
  const auto found = counts.find(id);
  return found != counts.end() ? found->second : 0;
}

// An item that an update has taken out of the game is waived: the order would hold its slot for good, and with it
// whatever waits for its hand-in. So is one that only a newer game has, while an older one opens its save.
bool CanBeServed(int item) {
  auto& items = MergeConfigManager::Instance().MergeItemList;
  return ContentVersion::Instance().IsOlderThanSave() ? items.Find(item) != nullptr : items.MayHave(item);
}

// Waived items drop out here, yet the index still runs over the saved lists, so the counts stay
// with their ids. An item that is listed twice stays two needs.
std::vector<ResData> NeedsOf(const StorageOrderItem& order) {
  std::vector<ResData> needs;
  for (std::size_t i = 0; i < order.needItemIds.size(); ++i)
    if (CanBeServed(order.needItemIds[i])) needs.push_back({order.needItemIds[i], CountAt(order.needItemNums, i)});
  return needs;
}

// Ids and counts are parallel lists: both must grow together, or later counts would belong to the
// wrong rewards.
void Store(const std::vector<ResData>& rewards, StorageList<int>& ids, StorageList<int>& counts) {
  for (auto& reward : rewards) {
    ids.Add(reward.id);
    counts.Add(reward.count);
  }
}

// --- Analytics ---

void ReportNew(const StorageOrderItem& order) {
  std::string needs;
  for (int id : order.needItemIds) needs += Format("{0}:1 ", {id});
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventAppearTask,
                                          Format("{0}_{1}", {order.orgId, order.type}), needs);
}

void ReportFinished(const OrderHandIn& handIn, int finishCount) {
  auto& order = *handIn.order;
  std::string created, needs;
  for (auto& next : handIn.created) created += (created.empty() ? "" : "_") + next->id();
  for (int id : order.needItemIds) needs += Format(needs.empty() ? "{0}:1" : ",{0}:1", {id});
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventFinishTask, Format("{0}_{1}", {order.id, order.type}),
                                          created, std::to_string(finishCount), {{"OrderItemNum", needs}});
}

void ReportTaken(const StorageOrderItem& order, int item) {
  auto* row = MergeConfigManager::Instance().GetItemConfig(item);
  GameBIManager::Instance().SendMergeEvent({.type = MergeEventType::MergeItemChangeMainTaskUse,
                                            .itemAId = item,
                                            .itemALevel = row ? row->Level : 0,
                                            .isChange = true,
                                            .extras = {{"task_id", order.id}}});
}

// Gives those from the board: none when the debug panel finishes an order whose items aren't there.
std::vector<OrderHandIn::Taken> TakeItems(const StorageOrderItem& order) {
  auto& boards = MergeManager::Instance();
  const auto needs = BaseOrderManager::GetOrderRequirementMap(order);
  std::vector<OrderHandIn::Taken> fromBoard;
  // The board search gets a copy, because `needs` must still be whole for the reports and for
  // taking the items.
  auto unserved = needs;
  // Cells and ids are noted before ConsumeRequirement, while the items still stand on the board.
  for (int cell : boards.GetBoardItemIndex(unserved, kMain))
    fromBoard.push_back({cell, boards.GetBoardItem(cell, kMain)->id});
  for (auto& [id, count] : needs) ReportTaken(order, id);
  if (!boards.ConsumeRequirement(needs, kMain)) return {};
  return fromBoard;
}

}  // namespace

BaseOrderManager::BaseOrderManager() : save_(StorageManager::Instance().GetStorage<StorageOrder>()) {}

// --- Open and finished orders ---

OrderPtr BaseOrderManager::GetOrderItem(std::string_view id) const {
  const auto found = std::ranges::find_if(CurrentOrders(), [&](auto& order) { return order->id == id; });
  return found != CurrentOrders().end() ? *found : nullptr;
}

// Orders without a row keep an empty orgId, so no number finds them, not even 0 or -1.
bool BaseOrderManager::HaveOrder(int orgId) const {
  return std::ranges::any_of(CurrentOrders(), [&](auto& order) { return order->orgId == std::to_string(orgId); });
}

int BaseOrderManager::GetCurMaxTaskID() const {
  int highest = -1;
  for (auto& order : CurrentOrders()) {
    auto* end = order->id().data() + order->id().size();
    // The whole id has to be a number: "417" gives 417, while "Key_41_7" fails at its first letter
    // and is passed over. An empty or overflowing id leaves `number` at -1, which changes nothing.
    if (int number = -1; std::from_chars(order->id().data(), end, number).ptr == end)
      highest = std::max(highest, number);
  }
  return highest;
}

bool BaseOrderManager::CanCreateOrderUI(int type) const { return !Above().hidesCards.Any(type); }

// --- What they need ---

OrderedMap<int, int> BaseOrderManager::GetOrderRequirementMap(const StorageOrderItem& order) {
  // Repeated needs are added up: item 7 listed twice with a count of 1 becomes 7 → 2.
  OrderedMap<int, int> needs;
  for (auto& need : NeedsOf(order)) needs[need.id] += need.count;
  return needs;
}

// Of equal prices the first wins. Items without a row or with a price of 0 don't count, so the
// result can be null.
const MergeItem* BaseOrderManager::GetOrderMaxPriceItem(const StorageOrderItem& order) {
  const MergeItem* dearest = nullptr;
  for (int id : order.needItemIds)
    if (auto* row = MergeConfigManager::Instance().GetItemConfig(id);
        row && row->Price > (dearest ? dearest->Price : 0))
      dearest = row;
  return dearest;
}

// Needs are served in their order, and each claims its count before the next one looks, so that
// one item can't meet two needs.
OrderProgress BaseOrderManager::Progress(const StorageOrderItem& order) const {
  auto& boards = MergeManager::Instance();
  const auto& onBoard = boards.GetMergeItemCounts(kMain);
  const auto inBag = boards.GetBagItemCounts(kMain), inVipBag = boards.GetBagItemCounts(kMain, BagType::Vip);
  OrderProgress progress;
  std::map<int, int> claimed;
  for (auto& need : NeedsOf(order)) {
    const int id = need.id, count = need.count;
    // Yields what earlier needs for this item have claimed, and adds this need's count in the same
    // step. An unmet need claims its count too.
    const int before = std::exchange(claimed[id], claimed[id] + count);
    const int held = CountOf(onBoard, id) + CountOf(inBag, id) + CountOf(inVipBag, id);
    // The need is listed before it is tested, so unmet needs show up in the result as well.
    if (!progress.needs.emplace_back(OrderProgress::Need{id, count, std::max(0, held - before)}).IsMet()) continue;
    progress.isBegun = true;
    // The board gives first, the bags the rest. With item 7 needed twice, one on the board and one
    // in a bag, the first need adds nothing; the second starts at max(1, 1) = 1, ends before 2,
    // and adds one 7.
    for (int n = std::max(before, CountOf(onBoard, id)); n < before + count; ++n) progress.fromBag.push_back(id);
  }
  // An order whose needs are all waived has an empty list here, which counts as met, so it can be
  // handed in.
  progress.isComplete =
      std::ranges::all_of(progress.needs, &OrderProgress::Need::IsMet) || IsDebugFinishOrder(order.id);
  return progress;
}

bool BaseOrderManager::ItemIsOrderRequired(int item, bool checkUI) const {
  return std::ranges::any_of(
      CurrentOrders(), [&](auto& order) { return order->needItemIds.Contains(item) && (!checkUI || IsShown(*order)); });
}

// Progress counts the board and both bags, so it runs just for shown orders that name the item.
bool BaseOrderManager::IsFinishAndOrderRequirement(int item) const {
  return std::ranges::any_of(CurrentOrders(), [&](auto& order) {
    return order->needItemIds.Contains(item) && IsShown(*order) && Progress(*order).isComplete;
  });
}

// While no strip is there to answer, the order's type decides.
bool BaseOrderManager::IsShown(const StorageOrderItem& order) const {
  return hasCard.Alive() ? hasCard(order) : CanCreateOrderUI(order.type);
}

// --- Coming ---

void BaseOrderManager::Init() {
  // Without this, a second Init would leave two timers running.
  CancelRepeats();
  Every(30, &BaseOrderManager::OnTimer, 10);
}

// No order comes by itself while the player is on the board of a live event.
void BaseOrderManager::OnTimer() {
  if (MergeManager::Instance().MergeBoardID1() == kMain) AutoTryCreateOrder();
}

// FinishOrder calls TryCreateOrder directly instead, and returns the new orders in its hand-in
// without announcing them.
void BaseOrderManager::AutoTryCreateOrder() { Announce(TryCreateOrder()); }

OrderList BaseOrderManager::TryCreateOrder(const OrderPtr& finished) {
  OrderList created;
  for (int slot : kSlots) {
    // The list is read afresh for each slot, so it includes orders made earlier in this loop.
    if (std::ranges::any_of(CurrentOrders(), [&](auto& order) { return order->slot == slot; })) continue;
    if (auto order = CreateOrder(slot, finished)) created.push_back(order);
  }
  return created;
}

// The new order is already saved and reported when it is returned; a creator must not add it
// again.
OrderPtr BaseOrderManager::GenerateOrder(const OrderDraft& draft) {
  auto& tables = OrderConfigManager::Instance();
  auto order = std::make_shared<StorageOrderItem>();
  const int number = ++save_.onlyId;
  // With number 41, a draft from row 7 gets "Key_41_7", and one without a row "Key_41_41". The
  // counter is saved, which keeps the ids distinct.
  order->id = Format("Key_{0}_{1}", {number, draft.orgId < 0 ? number : draft.orgId});
  order->orgId = draft.orgId > 0 ? std::to_string(draft.orgId) : "";
  order->type = draft.type;
  order->slot = draft.slot;
  order->headId = draft.headId > 0 ? draft.headId : DrawCustomer();

  int price = 0;
  for (int id : draft.needs) {
    if (id <= 0) continue;
    order->needItemIds.Add(id);
    // Each entry asks for one piece; a draft that wants two of an item names it twice.
    order->needItemNums.Add(1);
    price += tables.GetOrderItemPrice(id);
  }
  // The fraction is cut off, but at least one coin remains: 10 percent of 3 is 0.3, which becomes
  // 0 and then 1.
  if (draft.coinFactor > 0)
    price = std::max(1, static_cast<int>(static_cast<float>(draft.coinFactor) / 100 * static_cast<float>(price)));
  const std::vector<ResData> coins{{.id = ResourceId::Coin, .count = price}};
  Store(draft.rewards.empty() ? coins : draft.rewards, order->rewardIds, order->rewardNums);
  Store(draft.extraRewards, order->extraRewardIds, order->extraRewardNums);

  // The hooks come before saving and reporting, so both see the order as the hooks leave it. They
  // get the price even when the draft's own rewards replace the coins.
  Above().onMade(*order, price);
  save_.orders.Add(order);
  ReportNew(*order);
  return order;
}

void BaseOrderManager::Announce(OrderList orders) {
  if (!orders.empty()) Events().DispatchEvent(EventEnum::TRY_CREATE_ORDER_REFRESH, {std::move(orders)});
}

// --- Going ---

std::optional<OrderHandIn> BaseOrderManager::FinishOrder(OrderPtr order, const Vec3& from) {
  // A second hand-in of the same order ends here, as the first has taken it off the list.
  const bool isOpen = save_.orders.Contains(order) && CanCreateOrderUI(order->type);
  if (!isOpen || !Progress(*order).isComplete) return std::nullopt;
  OrderHandIn handIn{.order = order};

  RefreshBattlePassTasks(TaskType::Serve, 1, 1);
  // Must come before TryCreateOrder: until the order is off the list its slot counts as taken, and
  // creators look up the slot's last order to avoid its items.
  RecordFinish(order);
  handIn.fromBoard = TakeItems(*order);
  handIn.created = TryCreateOrder(order);  // some ask for what the player still has
  ReportFinished(handIn, save_.finishOrderCount);

  // Counts the coins as the order lists them, before RewardFactor: 100 coins paid double add 100.
  for (std::size_t i = 0; i < order->rewardIds.size(); ++i)
    if (order->rewardIds[i] == ResourceId::Coin)
      StorageManager::Instance().GetStorage<StorageHome>().totalDecoCoin += CountAt(order->rewardNums, i);
  Above().onDone(*order, OrderStep::BeforeRewards, from);
  handIn.rewards = AddReward(*order, order->rewardIds, order->rewardNums);
  handIn.extraRewards = AddReward(*order, order->extraRewardIds, order->extraRewardNums);
  Above().onDone(*order, OrderStep::AfterRewards, from);
  // Sent last, when items, new orders and rewards are settled.
  Events().DispatchEvent(EventEnum::ORDER_REFRESH, {kMain});
  return handIn;
}

void BaseOrderManager::RecordFinish(const OrderPtr& order) {
  save_.orders.Remove(order);
  ++save_.finishOrderCount;
  save_.lastFinishOrder.Set(order->slot, order);
  // An order without a row has no number to remember, and sends no event.
  if (order->orgId().empty()) return;
  save_.finishOrderIds.Set(order->orgId, order->orgId);
  Guarded(EventEnum::FINISH_ORDER_EVENT, [&] { Events().SendEventImmediately(EventFinishOrder(order)); });
}

std::vector<ResData> BaseOrderManager::AddReward(const StorageOrderItem& order, const StorageList<int>& ids,
                                                 const StorageList<int>& counts) const {
  ItemChangeReasonArgs reason = ItemChangeReason::MainTaskReward;
  reason.data1 = order.id;
  std::vector<ResData> earned;
  // Fractions are cut off: 5 at a factor of 1.5 pays 7. An id without a count, or the reverse, is
  // left out.
  for (std::size_t i = 0; i < std::min(ids.size(), counts.size()); ++i)
    earned.push_back({.id = ids[i], .count = static_cast<int>(RewardFactor(ids[i]) * static_cast<double>(counts[i]))});
  // The exchange may alter the list, so its result is what is both paid and returned.
  const auto paid = UserData::Instance().AfterExchange(earned);
  for (auto& reward : paid) UserData::Instance().AddRes(reward, reason, false);
  return paid;
}

// Factors multiply, and those of 0 or less are ignored: 2, 0 and 1.5 make 3. With no answers the
// factor is 1.
float BaseOrderManager::RewardFactor(int resource) const {
  float product = 1;
  for (float factor : Above().rewardFactors.Answers(resource))
    if (factor > 0) product *= factor;
  return product;
}

void BaseOrderManager::TryRemoveOrder(int orgId) {
  Withdraw([&](const StorageOrderItem& order) { return order.orgId == std::to_string(orgId); });
}

void BaseOrderManager::TryRemoveOrder(OrderType::Id type) {
  Withdraw([&](const StorageOrderItem& order) { return order.type == type; });
}

// Withdrawn orders pay nothing and aren't recorded as finished. Their slots stay empty until the
// next TryCreateOrder.
void BaseOrderManager::Withdraw(const Callback<bool(const StorageOrderItem&)>& goes) {
  std::vector<std::string> ids;
  // The loop runs over a copy, because Remove changes the list; the copy also keeps the order
  // alive while it is removed.
  for (auto& order : OrderList(CurrentOrders())) {
    if (!goes(*order)) continue;
    ids.push_back(order->id);
    save_.orders.Remove(order);
  }
  Events().DispatchEvent(EventEnum::ORDER_REMOVE_REFRESH, {std::move(ids)});
}
