/*
 * Simulates a player move by move on the game's own models, and books the results on one diary
 * page per level. A move reads the board anew, does the first deed that succeeds and then lets the
 * clock run on. The deeds report success as a bool, so their order in Move is the player's
 * priority, with tapping a generator last.
 */
#include "testing/DiligentPlayer.h"

#include "app/UserData.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "economy/energy/EnergyModel.h"
#include "economy/level/ExperenceModel.h"
#include "orders/BaseOrderManager.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
constexpr int kCells = MergeManager::BOARD_WIDTH * MergeManager::BOARD_HEIGHT;

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }

}  // namespace

// Today is looked up at each use because LevelUp may change the page in mid-move: the time goes to
// the old level, what the deed earns to the new one.
void DiligentPlayer::Move() {
  sense_.emplace(kMain);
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
  // The max keeps a level without orders or energy from dividing by zero. Only coins per energy
  // keeps a fraction: 250 coins for 3 orders and 100 energy give 83 and 2.5.
  for (auto& [level, page] : diary)
    table += Format("{0,5} {1,6} {2,11} {3,6} {4,12:F1} {5,7} {6,7} {7,4} {8,6} {9,5}\n",
                    {level, page.orders, page.coins / std::max(1, page.orders), page.energy,
                     1.0 * page.coins / std::max(1, page.energy), page.repairs, page.seconds / 60,
                     page.idleSeconds / 60, page.breaks, page.coinsAtEnd});
  return table;
}

bool DiligentPlayer::HandIn() {
  // Walks a copy, so that finishing an order can't disturb the loop.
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
    // Purchase stands last because it acts, while the tests before it only ask.
    if (!node || !node->UnLocked() || !node->CanAfford() || !node->Purchase()) continue;
    node->BuyFirstItem(node->Items().back()->Id());
    node->UnlockNextAfterFirstBuy();
    ++Today().repairs;
    return true;
  }
  return false;
}

bool DiligentPlayer::Merge() {
  const auto pair = sense_->PairToMerge();
  if (pair) rules_.MergeCells(pair->from, pair->to);
  return pair.has_value();
}

// Bubbles burst meanwhile.
bool DiligentPlayer::Collect() {
  // Bubbles behind the first item that yields something stay until a later move.
  for (int cell = 0; cell < kCells; ++cell) {
    if (boards_.IsBubble(cell, kMain)) boards_.RemoveBoardItem(cell, kMain);
    if (sense_->IsWorthUsing(cell) && rules_.Use(cell).id != 0) return true;
  }
  return false;
}

bool DiligentPlayer::OpenChest() {
  for (int cell = 0; cell < kCells; ++cell) {
    if (deals_.CanStart(cell)) {
      deals_.Start(cell);
      return true;
    }
    auto* item = sense_->OpenAt(cell);
    auto* choices = item ? MergeConfigManager::Instance().GetChoiceChest(item->Id) : nullptr;
    if (choices) return deals_.Choose(cell, choices->Item[0]);
  }
  return false;
}

// Boxes on the board come before queued rewards. The comparison relies on the order of TapResult:
// Replaced and whatever follows it count as success.
bool DiligentPlayer::Unpack() {
  for (int cell = 0; cell < kCells; ++cell)
    if (auto* item = sense_->OpenAt(cell);
        item && item->Type == MergeItemType::box && rules_.Tap(cell) >= TapResult::Replaced)
      return true;
  const int cell = boards_.FindEmptyGrid(kCells / 2, kMain);
  if (cell < 0 || boards_.GetRewardCount(kMain) == 0) return false;
  boards_.SetNewBoardItem(cell, boards_.RemoveRewardItem(0, kMain)->id, MergeItemStatus::open,
                          RefreshItemSource::rewards, kMain);
  return true;
}

// For the order whose missing items are the easiest.
bool DiligentPlayer::Produce() {
  auto& energy = EnergyModel::Instance();
  const auto generators = sense_->GeneratorsForOrders();
  if (std::ranges::count(generators, -1) > 0)
    throw std::runtime_error(Format("nothing on the board gives item {0}, which an order asks for\n{1}",
                                    {sense_->ItemsThatNothingGives().at(0), Curve()}));
  for (int generator : generators) {
    const int before = energy.EnergyNumber();
    const auto result = rules_.Tap(generator);
    // Booked before the break, so that refilled energy isn't taken off what was spent.
    Today().energy += before - energy.EnergyNumber();
    if (result == TapResult::NoEnergy) {
      ++Today().breaks;
      Wait(energy.MilisecondsBeforeEnergyFull() / 1000);
    }
    // Only a recharging generator passes the turn to the next one. After a break the move ends,
    // and a later move taps again.
    if (result != TapResult::Recharging) return true;
  }
  return false;
}

void DiligentPlayer::MakeRoom() {
  if (const int cell = sense_->CellToSell(); cell >= 0) deals_.Sell(cell);
}

// The calendar goes on with every move, the game with one frame each half minute.
void DiligentPlayer::Wait(std::int64_t seconds) {
  Clock::SetUtcMs(Clock::UtcMs() + seconds * 1000);
  // At 2 seconds a move, every 15th move gets a frame. The count restarts at 0 and keeps no rest,
  // so a break of an hour gives one frame, not 120.
  sinceFrame_ += static_cast<int>(seconds);
  if (sinceFrame_ < 30) return;
  sinceFrame_ = 0;
  Orders().AutoTryCreateOrder();
  Engine::Step(0);
}

// A level met for the first time gets an empty page here.
DiligentPlayer::Page& DiligentPlayer::Today() { return diary[ExperenceModel::Instance().GetLevel()]; }
