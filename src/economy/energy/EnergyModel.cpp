/*
 * Keeps the player's energy: refills it with time, takes it when spent, and lets it cost nothing
 * while unlimited time runs. The amount, the start of the current refill interval and the end of
 * unlimited energy lie in StorageHome, so time that passed while the game was closed counts as
 * well. Update() adds what is due and tells when unlimited energy begins or ends. Adding and
 * spending both go through SetEnergy(), which starts the interval when energy drops below the cap.
 */
#include "economy/energy/EnergyModel.h"

#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

std::int64_t RefillTime() { return GlobalConfigManager::Instance().GetNumValue("EnergyRefillTime") * 1000LL; }

void Tell(bool unlimited, int energy, int change) {
  EventDispatcher::Instance().DispatchEvent(EventEnum::EnergyChanged, {unlimited, energy, change});
}

}  // namespace

StorageHome& EnergyModel::Home() const { return StorageManager::Instance().GetStorage<StorageHome>(); }

int EnergyModel::MaxEnergyNum() {
  // Read once and then kept; a configured 0 or a missing value gives 100. A pass raises the kept
  // value to 150, and nothing here lowers it again.
  if (maxEnergyNum_ < 1) {
    const int configured = GlobalConfigManager::Instance().GetNumValue("MaxUserEnergy");
    maxEnergyNum_ = configured ? configured : 100;
  }
  if (std::ranges::any_of(isPassBought, [](auto& bought) { return bought(); })) maxEnergyNum_ = 150;
  return maxEnergyNum_;
}

int EnergyModel::EnergyNumber() const { return Home().energy; }

// --- Refill ---

void EnergyModel::Update() {
  // Until MaxEnergyNum() has been called there is no cap to refill to.
  if (maxEnergyNum_ < 1) return;
  if (EnergyNumber() < maxEnergyNum_) AutoAddEnergy();
  if (const bool unlimited = IsEnergyUnlimited(); unlimited != unlimitedState_) {
    unlimitedState_ = unlimited;
    Tell(unlimited, EnergyNumber(), 0);
  }
}

void EnergyModel::AutoAddEnergy() {
  auto& home = Home();
  const auto now = Clock::ServerMs(), interval = RefillTime();
  // A clock that was ahead when the interval began would hold up the refill until it is that time again.
  if (home.lastAddEnergyTime < 1 || home.lastAddEnergyTime > now) home.lastAddEnergyTime = now;
  // Whole intervals only, and none when the configured time is 0, which would otherwise divide by
  // zero.
  const auto intervals = interval > 0 ? (now - home.lastAddEnergyTime) / interval : 0;
  if (intervals < 1) return;
  const auto amount = intervals * GlobalConfigManager::Instance().GetNumValue("EnergyRefillAmount");
  // With 98 of 100 and five points due, only 2 are added and the start becomes now, so no time is
  // saved up at the cap.
  const int missing = maxEnergyNum_ - EnergyNumber();
  // Below the cap the interval that has begun goes on.
  home.lastAddEnergyTime = amount < missing ? home.lastAddEnergyTime + intervals * interval : now;
  AddEnergy(static_cast<int>(std::min<std::int64_t>(amount, missing)), ItemChangeReason::TimeEnergy);
}

std::int64_t EnergyModel::LeftAutoAddEnergyTime() const {
  return std::max<std::int64_t>(0, Home().lastAddEnergyTime + RefillTime() - Clock::ServerMs());
}

std::int64_t EnergyModel::MilisecondsBeforeEnergyFull() {
  if (IsEnergyFull()) return 0;
  // Reckons one point for each interval. The one that is running brings the first, hence the -1.
  return LeftAutoAddEnergyTime() + (MaxEnergyNum() - EnergyNumber() - 1) * RefillTime();
}

// --- Changes ---

bool EnergyModel::SetEnergy(int num, bool isEvent) {
  if (num < 0) return false;
  auto& home = Home();
  const int before = home.energy;
  // Spending while already below the cap leaves the start alone, or each purchase would put off
  // the next point.
  if (before >= MaxEnergyNum() && num < MaxEnergyNum()) home.lastAddEnergyTime = Clock::ServerMs();
  home.energy = num;
  if (isEvent) Tell(IsEnergyUnlimited(), num, num - before);
  return true;
}

void EnergyModel::SetEnergyFull() {
  if (!IsEnergyFull()) SetEnergy(MaxEnergyNum(), true);
}

bool EnergyModel::AddEnergy(int addNum, const ItemChangeReasonArgs& reason, bool ignoreBi, bool isEvent) {
  if (addNum < 1) return false;
  // Added in 64 bits, so a full purse stays at INT_MAX; analytics and tasks still get the whole
  // addNum.
  const auto sum = std::min<std::int64_t>(std::int64_t{EnergyNumber()} + addNum, INT_MAX);
  SetEnergy(static_cast<int>(sum), isEvent);
  if (!ignoreBi) GameBIManager::Instance().SendItemChangeEvent(ResourceId::Energy, addNum, EnergyNumber(), reason);
  RefreshBattlePassTasks(TaskType::GetRes, ResourceId::Energy, addNum);
  return true;
}

bool EnergyModel::CostEnergy(int costNum, const ItemChangeReasonArgs& reason) {
  if (costNum < 1) return false;
  // Comes before the test of the amount, so even a player with 0 energy can go on. Nothing is
  // taken and nobody is told.
  if (IsEnergyUnlimited()) return true;
  if (EnergyNumber() < costNum) return false;
  RefreshBattlePassTasks(TaskType::Consume, ResourceId::Energy, costNum);
  SetEnergy(EnergyNumber() - costNum, true);
  GameBIManager::Instance().SendItemChangeEvent(ResourceId::Energy, -costNum, EnergyNumber(), reason);
  return true;
}

// --- Unlimited energy ---

std::int64_t EnergyModel::EnergyUnlimitedLeftTime() const {
  return std::max<std::int64_t>(0, Home().unlimitEnergyEndUTCTimeInSeconds * 1000 - Clock::ServerMs());
}

std::int64_t EnergyModel::EnergyUnlimitedLeftShowTime() const {
  return std::max<std::int64_t>(0, EnergyUnlimitedLeftTime() - unlimitedDelayShowTime_);
}

void EnergyModel::AddEnergyUnlimitedTime(std::int64_t milliseconds, const ItemChangeReasonArgs& reason, bool ignoreBi) {
  // New time is added to what is left, and starts from now when nothing is.
  SetEnergyUnlimitedTimeDirectly(EnergyUnlimitedLeftTime() + milliseconds);
  if (!ignoreBi)
    GameBIManager::Instance().SendItemChangeEvent(ResourceId::Infinity_Energy, milliseconds, EnergyUnlimitedLeftTime(),
                                                  reason);
}

void EnergyModel::SetEnergyUnlimitedTimeDirectly(std::int64_t milliseconds) {
  // Rounded down to whole seconds, so 0 ends unlimited energy at once. A negative time is ignored.
  if (milliseconds >= 0) Home().unlimitEnergyEndUTCTimeInSeconds = (Clock::ServerMs() + milliseconds) / 1000;
}
