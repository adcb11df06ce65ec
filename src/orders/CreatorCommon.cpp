/*
 * Turns the table of order items into a weighted draw. Rows that pass MayBeOrdered get their
 * weight multiplied by the state of their merge chain, are narrowed to a range of difficulty, and
 * are then drawn at random. TryCreateOrder does this for up to three positions and hands the draft
 * to BaseOrderManager. Nothing is kept between calls, so a draw reflects the orders and items of
 * that moment.
 */
#include "orders/CreatorCommon.h"

#include "economy/level/ExperenceModel.h"
#include "engine/core/Random.h"
#include "merge/MergeManager.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderConfigManager.h"

namespace CreatorCommon {

namespace {

// What an item's weight is multiplied with.
enum MultipleType {
  NoMultiple = 1,    // orders want its chain, and the player still works for them
  Enough = 100,      // orders want its chain, and the player has what they want
  NoExitMap = 1000,  // no order wants its chain
  LevelUp = 10000,   // nor that, and it stands above the lowest that the player has of the chain
};

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }
int Level() { return ExperenceModel::Instance().GetLevel(); }
OrderConfigManager& Tables() { return OrderConfigManager::Instance(); }
MergeManager& Boards() { return MergeManager::Instance(); }
const MergeItem* ItemOf(int id) { return MergeConfigManager::Instance().GetItemConfig(id); }

bool MayBeOrdered(const Order::OrderItem& row, int slot) {
  auto isFound = [](int item) { return Boards().IsUnLockMergeItem(item); };
  // Rows without an item must go here, since the weighing and the difficulty filter use ItemOf
  // without a check.
  if (row.IsRecyle || row.Weight < 1 || !ItemOf(row.Id) || Level() < row.UnlockLevel) return false;
  if (row.ProgressUnlock == 1 && !isFound(row.Id)) return false;
  if (row.CompleteOrderId > 0 && !Orders().IsFinishOrder(row.CompleteOrderId)) return false;
  // One found item of DiscardBuilds bars the row, while one found item of Generators is enough to
  // admit it.
  if (row.ForbiddenSlot.Has(slot) || std::ranges::any_of(row.DiscardBuilds, isFound)) return false;
  if (!row.Generators.empty() && std::ranges::none_of(row.Generators, isFound)) return false;
  // Keeps a slot from asking for the same item twice in a row.
  const auto last = Orders().Record().lastFinishOrder.Get(slot);
  return !last || !last->needItemIds.Contains(row.Id);
}

// Where the player stands with one chain.
struct Chain {
  std::optional<int> lowestHeld;  // a level; 0 for a generator alone
  bool isAsked = false, isLacking = false;

  // With level 3 as the lowest held, level 4 gets LevelUp and level 3 NoExitMap. A chain of which
  // nothing is held gets NoExitMap throughout.
  MultipleType MultipleOf(int level) const {
    if (isAsked) return isLacking ? NoMultiple : Enough;
    return lowestHeld && *lowestHeld < level ? LevelUp : NoExitMap;
  }
};

// `asked` is a copy on purpose: the lookups below insert zeros, and in the caller's map those
// would make every row look asked for.
std::map<int, Chain> Chains(std::map<int, int> asked) {
  std::map<int, Chain> chains;
  auto held = Boards().GetCodeCountMap({.inBag = true, .ignoreOrder = true});
  for (auto& row : Tables().OrderItemList) {
    auto* item = ItemOf(row.Id);
    if (!item) continue;
    auto& chain = chains[item->In_line];
    const int have = held.contains(row.Id) ? held[row.Id] : 0;
    // Rows with another WeightMultiple still count as lacking, but the lines below leave them out
    // of isAsked and lowestHeld.
    chain.isLacking |= have < asked[row.Id];
    if (row.WeightMultiple != 1) continue;
    chain.isAsked |= asked[row.Id] > 0;
    if (have > 0) chain.lowestHeld = std::min(item->Level, chain.lowestHeld.value_or(item->Level));
  }
  // Has to follow the loop above: a 0 set earlier would win against the levels of items that are
  // held.
  for (auto& row : Tables().OrderExtendList)
    if (held.contains(row.Id))
      for (int line : row.ExtendMergeLines) chains[line].lowestHeld = chains[line].lowestHeld.value_or(0);
  return chains;
}

AvailableItems Within(AvailableItems items, const Difficulty& range) {
  std::erase_if(items, [&](auto& item) {
    const int difficulty = Tables().GetOrderItemDifficulty(item.id);
    // Both bounds are inclusive, and a negative maximum means no upper limit.
    return difficulty < range.min || (range.max >= 0 && difficulty > range.max) ||
           std::ranges::count(range.withoutLines, ItemOf(item.id)->In_line);
  });
  return items;
}

// The first matching row in the kind's own sequence wins. A PlayerMax below 1 leaves the range
// open at the top.
const Order::OrderFilter* GetOrderFilterConfig(const Order::OrderRandom& kind) {
  const int level = Level();
  for (int id : kind.Filters)
    if (auto* row = Tables().OrderFilterList.Find(id))
      if (level >= row->PlayerMin && (row->PlayerMax < 1 || level <= row->PlayerMax)) return row;
  return nullptr;
}

// Takes the last row that the level reaches, so the table must rise by level: with rows for 1, 10
// and 20, level 14 gets the row for 10.
const Order::OrderWeight* GetOrderWeightConfig() {
  const Order::OrderWeight* reached = nullptr;
  for (auto& row : Tables().OrderWeightList)
    if (row.Level <= Level()) reached = &row;
  return reached;
}

}  // namespace

AvailableItems GetAvailableItems(int slot) {
  const auto asked = GetCurrentOrderItemMap();
  auto chains = Chains(asked);
  auto items = GetDefaultAvailableItems(slot);
  std::erase_if(items, [&](auto& item) { return asked.contains(item.id); });
  // The factors outweigh the table: a weight of 5 becomes 5, 500, 5000 or 50000.
  for (auto& [id, weight] : items) weight *= chains[ItemOf(id)->In_line].MultipleOf(ItemOf(id)->Level);
  return items;
}

AvailableItems GetDefaultAvailableItems(int slot) {
  AvailableItems items;
  for (auto& row : Tables().OrderItemList)
    if (MayBeOrdered(row, slot)) items.push_back({row.Id, row.Weight});
  return items;
}

AvailableItems FilterAvailableItems(const AvailableItems& items, Difficulty range, int slot) {
  auto fitting = Within(items, range);
  if (!fitting.empty()) return fitting;
  const auto defaults = GetDefaultAvailableItems(slot);
  // The first bound is kept, as range.max is overwritten: a maximum of 8 tries 8, 10, 12 and so on
  // up to 20. The minimum and the excluded chains stay as they are.
  const double max = range.max;
  for (int step = 0; step <= 6 && fitting.empty(); ++step) {
    range.max = static_cast<int>(std::min<double>((1 + 0.25 * step) * max, INT_MAX));
    fitting = Within(defaults, range);
  }
  return fitting;
}

int RandomAvailableItemId(const AvailableItems& items) {
  std::int64_t sum = 0;
  for (auto& item : items) sum += item.weight;
  // With weights 3 and 7, a unit of 0.25 draws 2 and picks the first item; 0.5 draws 5, leaves 2
  // after the first, and picks the second.
  auto drawn = static_cast<std::int64_t>(Random::Unit() * static_cast<double>(sum));
  for (auto& item : items) {
    drawn -= item.weight;
    if (drawn < 0) return item.id;
  }
  return -1;
}

OrderPtr TryCreateOrder(const Order::OrderRandom& kind, int slot) {
  auto* filter = GetOrderFilterConfig(kind);
  auto* weights = GetOrderWeightConfig();
  if (!filter || !weights) return nullptr;
  const auto all = GetAvailableItems(slot);
  auto within = [&](int min, int max) {
    return FilterAvailableItems(all, {min, max, {filter->FilterMergeLine.begin(), filter->FilterMergeLine.end()}},
                                slot);
  };
  const AvailableItems lists[] = {within(filter->FirstMin, filter->FirstMax), within(-1, filter->SecondMax),
                                  within(-1, filter->ThirdMax)};
  // Here the id is a number of items, so the same weighted draw can choose how many to ask for.
  AvailableItems counts{{1, weights->OneItemWeight}, {2, weights->TwoItemWeight}, {3, weights->ThreeItemWeight}};
  // A number is ruled out when the list of its last position is empty: without third items, 3
  // can't be drawn.
  std::erase_if(counts, [&](auto& count) { return lists[count.id - 1].empty(); });

  OrderDraft draft{.type = kind.Id, .slot = slot};
  // An empty list in between is skipped, so a draw of 3 may give two needs. If no number is left,
  // the draw is -1 and the loop doesn't run.
  for (int i = 0, count = RandomAvailableItemId(counts); i < count; ++i)
    if (!lists[i].empty()) draft.needs.push_back(RandomAvailableItemId(lists[i]));
  return draft.needs.empty() ? nullptr : Orders().GenerateOrder(draft);
}

std::map<int, int> GetCurrentOrderItemMap() {
  std::map<int, int> asked;
  for (auto& order : Orders().CurrentOrders())
    for (int item : order->needItemIds) ++asked[item];
  return asked;
}

}  // namespace CreatorCommon
