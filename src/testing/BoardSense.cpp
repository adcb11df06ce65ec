/*
 * Answers questions about a merge board by scanning its cells anew on each call. Demand comes from
 * two sources: wanted_ is counted once in the constructor, while Lacks reads the progress of the
 * orders when called, so an object should not outlive a change of the orders. PairToMerge and
 * CellToSell ask Wanted what to hold back; the generator methods ask GeneratorOf which open item
 * gives a line.
 */
#include "testing/BoardSense.h"

#include "merge/MergeNeighbours.h"
#include "merge/bar/MergeDeals.h"
#include "orders/BaseOrderManager.h"
#include "orders/CreatorCommon.h"
#include "orders/OrderConfigManager.h"

namespace {

int LineOf(int item) { return MergeConfigManager::Instance().MergeItemList.Get(item).In_line; }

// The items that each open order lacks, by their difficulty in all. An order against the clock comes first.
std::map<int, std::vector<int>> Lacks() {
  auto& orders = BaseOrderManager::Instance();
  std::map<int, std::vector<int>> lacks;
  for (auto& order : orders.CurrentOrders()) {
    int difficulty = 0;
    std::vector<int> items;
    for (auto& need : orders.Progress(*order).needs) {
      if (need.IsMet()) continue;
      difficulty += OrderConfigManager::Instance().GetOrderItemDifficulty(need.id);
      items.push_back(need.id);
    }
    // Relies on the order of the OrderType enum. The key 0 puts an order against the clock at the
    // front of the map; an order with nothing lacking gets no entry.
    const bool isTimed = order->type >= OrderType::LimitTime && order->type <= OrderType::CrazeOrder;
    if (!items.empty()) lacks[isTimed ? 0 : difficulty] = items;
  }
  return lacks;
}

}  // namespace

BoardSense::BoardSense(int boardId) : boardId_(boardId), wanted_(CreatorCommon::GetCurrentOrderItemMap()) {}

std::optional<BoardSense::Pair> BoardSense::PairToMerge() const {
  std::map<int, std::vector<int>> open, webbed;
  for (int cell = 0; cell < Cells(); ++cell)
    if (const auto item = boards_.GetBoardItem(cell, boardId_);
        item->id > 0 && !boards_.IsBox(*item) && !boards_.IsBubble(*item))
      (boards_.IsOpen(*item) ? open : webbed)[item->id].push_back(cell);
  for (auto* targets : {&webbed, &open})
    for (auto& [id, cells] : *targets) {
      auto& sources = open[id];
      // An open target is itself one of the sources, so two must be to spare; a webbed target
      // takes one. With 3 open and 2 wanted, 1 is spare: enough for a web, not for an open pair.
      const bool hasEnough = std::ssize(sources) - Wanted(id) >= (targets == &open ? 2 : 1);
      // hasEnough is asked first, as back() needs a list that isn't empty. Two open cells or more
      // make back and front different cells.
      if (hasEnough && MergeRules(boardId_).CanMerge(sources.back(), cells.front()))
        return Pair{sources.back(), cells.front()};
    }
  return std::nullopt;
}

bool BoardSense::IsWorthUsing(int cell) const {
  auto* item = OpenAt(cell);
  if (!item) return false;
  switch (item->Type) {
    case MergeItemType::exp: return item->Level >= 3;
    case MergeItemType::diamonds:
    case MergeItemType::energy:
    case MergeItemType::decoCoin:
    case MergeItemType::EnergyUnlimited:
    case MergeItemType::NoCd:
    case MergeItemType::ButterFly: return true;
    // A negative Next_level means that it can't be merged any further.
    case MergeItemType::timeBooster: return item->Next_level < 0;
    default: return MergeNeighbours::Instance().takesItems.Any(item->Type);
  }
}

// The scan runs to the end, so the last broom and the last web make the pair.
std::optional<BoardSense::Pair> BoardSense::WebToSweep() const {
  int broom = -1, web = -1;
  for (int cell = 0; cell < Cells(); ++cell) {
    if (auto* item = OpenAt(cell); item && item->Type == MergeItemType::broom) broom = cell;
    if (boards_.IsLockWeb(cell, boardId_)) web = cell;
  }
  return broom >= 0 && web >= 0 ? std::optional(Pair{broom, web}) : std::nullopt;
}

std::vector<int> BoardSense::GeneratorsForOrders() const {
  std::vector<int> generators;
  for (auto& [difficulty, items] : Lacks()) {
    // One item that nothing gives makes the whole order -1, since the order couldn't be finished.
    // Otherwise the last lacking item decides which generator is named.
    const bool canBeMade = std::ranges::all_of(items, [this](int item) { return GeneratorOf(item) >= 0; });
    generators.push_back(canBeMade ? GeneratorOf(items.back()) : -1);
  }
  return generators;
}

std::vector<int> BoardSense::ItemsThatNothingGives() const {
  std::vector<int> missing;
  for (auto& [difficulty, items] : Lacks())
    std::ranges::copy_if(items, std::back_inserter(missing), [this](int item) { return GeneratorOf(item) < 0; });
  return missing;
}

std::vector<int> BoardSense::GeneratorsForEvents() const {
  std::set<int> held;
  for (int cell = 0; cell < Cells(); ++cell)
    if (auto* item = OpenAt(cell)) held.insert(item->Id);
  std::map<int, int> generators;  // by the item's level
  for (auto& item : MergeConfigManager::Instance().MergeItemList) {
    if (held.contains(item.Id) || !MergeNeighbours::Instance().isCollected.Any(item.Id)) continue;
    // The map sorts by level, and try_emplace keeps the first generator found for a level, so a
    // level yields at most one cell.
    if (const int generator = GeneratorOf(item.Id); generator >= 0) generators.try_emplace(item.Level, generator);
  }
  std::vector<int> easiestFirst;
  for (auto& [level, generator] : generators) easiestFirst.push_back(generator);
  return easiestFirst;
}

int BoardSense::CellToSell() const {
  std::set<int> lacking;  // the lines of the order that is nearest to its end
  if (const auto lacks = Lacks(); !lacks.empty())
    for (int item : lacks.begin()->second) lacking.insert(LineOf(item));
  std::map<int, int> counts;  // of the open items, by their id
  for (int cell = 0; cell < Cells(); ++cell)
    if (auto* item = OpenAt(cell)) ++counts[item->Id];
  // Tuples compare from the left and false comes before true: first what isn't needed, then what
  // is outside the lacking lines, then the lowest price. With 2 wanted and 2 on the board both
  // count as needed; with a third, none of them does.
  const auto worth = [&](int cell) {
    auto& item = *OpenAt(cell);
    const bool isNeeded = Wanted(item.Id) >= counts[item.Id];
    return std::tuple(isNeeded, lacking.contains(item.In_line), item.Price);
  };
  std::vector<int> forSale;
  for (int cell = 0; cell < Cells(); ++cell)
    if (OpenAt(cell) && MergeDeals(boardId_).CanSell(cell)) forSale.push_back(cell);
  return forSale.empty() ? -1 : std::ranges::min(forSale, {}, worth);
}

// Null for a cell that is empty or whose item isn't open, so callers test the result before they
// read the row.
const MergeItem* BoardSense::OpenAt(int cell) const {
  const auto item = boards_.GetBoardItem(cell, boardId_);
  return item->id > 0 && boards_.IsOpen(*item) ? boards_.Row(*item) : nullptr;
}

int BoardSense::Wanted(int item) const {
  const int byOrders = wanted_.contains(item) ? wanted_.at(item) : 0;
  // The extra one keeps an item for the event back from merging and puts it late in the sale.
  return MergeNeighbours::Instance().isCollected.Any(item) ? byOrders + 1 : byOrders;
}

int BoardSense::GeneratorOf(int item) const {
  int best = -1;
  for (int cell = 0; cell < Cells(); ++cell)
    if (auto* row = OpenAt(cell); row && row->Output.Has(LineOf(item)))
      if (best < 0 || row->Level > OpenAt(best)->Level) best = cell;
  return best;
}
