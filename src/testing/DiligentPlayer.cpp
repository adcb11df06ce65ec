#include "testing/DiligentPlayer.h"

#include "app/UserData.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "economy/energy/EnergyModel.h"
#include "economy/level/ExperenceModel.h"
#include "orders/BaseOrderManager.h"
#include "orders/CreatorCommon.h"
#include "orders/OrderConfigManager.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
constexpr int kCells = MergeManager::BOARD_WIDTH * MergeManager::BOARD_HEIGHT;

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }
OrderConfigManager& OrderTables() { return OrderConfigManager::Instance(); }
const MergeItem& Row(int item) { return MergeConfigManager::Instance().MergeItemList.Get(item); }

}  // namespace

void DiligentPlayer::Move() {
  wanted_ = CreatorCommon::GetCurrentOrderItemMap();
  Today().seconds += kMoveSeconds;
  if (Orders().CurrentOrders().empty()) Today().idleSeconds += kMoveSeconds;
  Today().coinsAtEnd = UserData::Instance().GetRes(ResourceId::Coin);
  ExperenceModel::Instance().LevelUp();
  if (boards_.MergeBoardIsFull(kMain) && !Merge()) MakeRoom();
  HandIn() || Build() || Merge() || Collect() || OpenChest() || Unpack() || Produce();
  Wait(kMoveSeconds);
}

std::string DiligentPlayer::Curve() const {
  std::string table = "level orders coins/order energy coins/energy repairs minutes idle breaks purse\n";
  for (auto& [level, page] : diary)
    table += Format("{0,5} {1,6} {2,11} {3,6} {4,12:F1} {5,7} {6,7} {7,4} {8,6} {9,5}\n",
                    {level, page.orders, page.coins / std::max(1, page.orders), page.energy,
                     1.0 * page.coins / std::max(1, page.energy), page.repairs, page.seconds / 60,
                     page.idleSeconds / 60, page.breaks, page.coinsAtEnd});
  return table;
}

bool DiligentPlayer::HandIn() {
  for (auto& order : OrderList(Orders().CurrentOrders()))
    if (Orders().FinishOrder(order)) {
      ++Today().orders;
      Today().coins += order->rewardNums[0];
      return true;
    }
  return false;
}

bool DiligentPlayer::Build() {
  for (auto& row : DecorationConfigManager::Instance().NodesList) {
    auto* node = DecoManager::Instance().FindNode(row.Id);
    if (!node || !node->UnLocked() || !node->CanAfford() || !node->Purchase()) continue;
    node->BuyFirstItem(node->Items().back()->Id());
    node->UnlockNextAfterFirstBuy();
    ++Today().repairs;
    return true;
  }
  return false;
}

// Webbed items first. What orders want stays as it is.
bool DiligentPlayer::Merge() {
  std::map<int, std::vector<int>> open, webbed;
  for (int cell = 0; cell < kCells; ++cell)
    if (const auto item = boards_.GetBoardItem(cell, kMain);
        item->id > 0 && !boards_.IsBox(*item) && !boards_.IsBubble(*item))
      (boards_.IsOpen(*item) ? open : webbed)[item->id].push_back(cell);
  for (auto* targets : {&webbed, &open})
    for (auto& [id, cells] : *targets) {
      auto& sources = open[id];
      if (std::ssize(sources) - wanted_[id] < (targets == &open ? 2 : 1) ||
          !rules_.CanMerge(sources.back(), cells.front()))
        continue;
      rules_.MergeCells(sources.back(), cells.front());
      return true;
    }
  return false;
}

// Coins, energy and experience once they have grown a little, and the bubbles that have burst.
bool DiligentPlayer::Collect() {
  for (int cell = 0; cell < kCells; ++cell) {
    if (boards_.IsBubble(cell, kMain)) boards_.RemoveBoardItem(cell, kMain);
    auto* item = OpenAt(cell);
    if (!item || item->Value < 1 || (item->Type == MergeItemType::exp && item->Level < 3)) continue;
    if (rules_.Use(cell).id != 0) return true;
  }
  return false;
}

bool DiligentPlayer::OpenChest() {
  for (int cell = 0; cell < kCells; ++cell) {
    if (deals_.CanStart(cell)) {
      deals_.Start(cell);
      return true;
    }
    auto* item = OpenAt(cell);
    auto* choices = item ? MergeConfigManager::Instance().GetChoiceChest(item->Id) : nullptr;
    if (choices) return deals_.Choose(cell, choices->Item[0]);
  }
  return false;
}

bool DiligentPlayer::Unpack() {
  for (int cell = 0; cell < kCells; ++cell)
    if (auto* item = OpenAt(cell); item && item->Type == MergeItemType::box && rules_.Tap(cell) >= TapResult::Replaced)
      return true;
  const int cell = boards_.FindEmptyGrid(kCells / 2, kMain);
  if (cell < 0 || boards_.GetRewardCount(kMain) == 0) return false;
  boards_.SetNewBoardItem(cell, boards_.RemoveRewardItem(0, kMain)->id, MergeItemStatus::open,
                          RefreshItemSource::rewards, kMain);
  return true;
}

// For the order whose missing items are the easiest.
bool DiligentPlayer::Produce() {
  std::map<int, int> generators;  // by that difficulty
  for (auto& order : Orders().CurrentOrders()) {
    int missing = 0, generator = -1;
    for (auto& need : Orders().Progress(*order).needs) {
      if (need.IsMet()) continue;
      missing += OrderTables().GetOrderItemDifficulty(need.id);
      if ((generator = GeneratorOf(need.id)) < 0)
        throw std::runtime_error(Format("nothing gives {0} for {1}\n{2}", {need.id, order->id, Curve()}));
    }
    generators[missing] = generator;
  }
  auto& energy = EnergyModel::Instance();
  for (auto [missing, generator] : generators) {
    const int before = energy.EnergyNumber();
    const auto result = rules_.Tap(generator);
    Today().energy += before - energy.EnergyNumber();
    if (result == TapResult::NoEnergy) {
      ++Today().breaks;
      Wait(energy.MilisecondsBeforeEnergyFull() / 1000);
    }
    if (result != TapResult::Recharging) return true;
  }
  return false;
}

// Sells the cheapest item that the nearest order has no use for. What any order asks for goes last.
void DiligentPlayer::MakeRoom() {
  const auto lacking = LackingChains();
  const auto worth = [&](int cell) {
    auto& item = *OpenAt(cell);
    return std::tuple(wanted_[item.Id] > 0, lacking.contains(item.In_line), item.Price);
  };
  std::vector<int> forSale;
  for (int cell = 0; cell < kCells; ++cell)
    if (OpenAt(cell) && deals_.CanSell(cell)) forSale.push_back(cell);
  if (!forSale.empty()) deals_.Sell(std::ranges::min(forSale, {}, worth));
}

std::set<int> DiligentPlayer::LackingChains() const {
  std::map<int, std::set<int>> chains;  // by the difficulty of what an order lacks
  for (auto& order : Orders().CurrentOrders()) {
    int missing = 0;
    std::set<int> lacking;
    for (auto& need : Orders().Progress(*order).needs) {
      if (need.IsMet()) continue;
      missing += OrderTables().GetOrderItemDifficulty(need.id);
      lacking.insert(Row(need.id).In_line);
    }
    chains[missing] = lacking;
  }
  return chains.empty() ? std::set<int>() : chains.begin()->second;
}

// The calendar goes on with every move, the game with one frame each half minute.
void DiligentPlayer::Wait(std::int64_t seconds) {
  Clock::SetUtcMs(Clock::UtcMs() + seconds * 1000);
  if ((sinceFrame_ += static_cast<int>(seconds)) < 30) return;
  sinceFrame_ = 0;
  Orders().AutoTryCreateOrder();
  Engine::Step(0);
}

const MergeItem* DiligentPlayer::OpenAt(int cell) const {
  const auto item = boards_.GetBoardItem(cell, kMain);
  return item->id > 0 && boards_.IsOpen(*item) ? boards_.Row(*item) : nullptr;
}

int DiligentPlayer::GeneratorOf(int item) const {
  int best = -1;
  for (int cell = 0; cell < kCells; ++cell)
    if (auto* row = OpenAt(cell); row && row->Output.Has(Row(item).In_line))
      if (best < 0 || row->Level > OpenAt(best)->Level) best = cell;
  return best;
}

DiligentPlayer::Page& DiligentPlayer::Today() { return diary[ExperenceModel::Instance().GetLevel()]; }
