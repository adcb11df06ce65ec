/*
 * Keeps the player's place in the table of days: which day it is, which step was built last and
 * which rewards were paid. All of it lives in StorageDays within the save, so the manager holds no
 * state of its own. OwnNode moves the step on, GetDayStepReward pays for the step just reached,
 * and NewDay closes a full day, so the reward has to be fetched before NewDay resets the step.
 * HaveRetrieveReward sets the same fields for a save that has no days yet.
 */
#include "decoration/DaysManager.h"

#include "app/UserData.h"
#include "decoration/DecorationConfigManager.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"

namespace {

// Takes both separators: "101;102" and "101,102" give the same two numbers.
std::vector<int> Numbers(std::string list) {
  std::ranges::replace(list, ';', ',');
  return CommonUtils::StringToIntList(list);
}

void Pay(const std::vector<ResData>& rewards) {
  for (auto& reward : rewards) {
    UserData::Instance().AddRes(reward, ItemChangeReason::Debug, false);
    // Merge items are reported as a merge event too, resources are not.
    if (!UserData::IsResource(reward.id))
      GameBIManager::Instance().SendMergeEvent({.itemAId = reward.id, .isChange = true});
  }
}

}  // namespace

StorageDays& DaysManager::Storage() const { return StorageManager::Instance().GetStorage<StorageDecoration>().days; }
const Table<Decoration::Days>& DaysManager::DaysConfigs() { return DecorationConfigManager::Instance().DaysList; }
int DaysManager::DayNum() const { return Storage().dayNum; }
int DaysManager::DayStep() const { return Storage().dayStep; }
int DaysManager::TotalNodeNum() const { return Storage().totalNodeNum; }
bool DaysManager::InitDays() const { return Storage().initDays; }

const Decoration::Days* DaysManager::GetDayConfig() const {
  return DayNum() >= 0 && DayNum() < std::ssize(DaysConfigs()) ? DaysConfigs().begin() + DayNum() : nullptr;
}

// With days of 3, 4 and 5 points and DayNum 2 this gives 7. Past the last day it is the sum of the
// whole table.
int DaysManager::GetDayTotalNodes() const {
  int nodes = 0;
  for (int day = 0; auto& row : DaysConfigs()) {
    if (day < DayNum()) nodes += row.NodeNumber;
    ++day;
  }
  return nodes;
}

void DaysManager::OwnNode() {
  ++Storage().totalNodeNum;
  ++Storage().dayStep;
  if (auto* day = GetDayConfig(); day && DayStep() >= day->NodeNumber) StartNextDay();
}

std::vector<ResData> DaysManager::GetDayStepReward(bool autoAdd) {
  auto* day = GetDayConfig();
  auto rewards = day ? GetDayStepRewardByIndex(*day, DayStep()) : std::vector<ResData>();
  const auto key = Format("{0}_{1}", {DayNum(), DayStep()});
  // The key is day and step, such as "2_0". The rewards are returned even when they were paid
  // before, so a caller can show them without paying.
  if (autoAdd && !rewards.empty() && !Storage().getRewardState.Contains(key)) {
    Storage().getRewardState.Add(key, true);
    Pay(rewards);
  }
  return rewards;
}

bool DaysManager::NewDay() {
  auto* day = GetDayConfig();
  // Steps count from 0, so a day of 3 points is full at step 2.
  if (!day || DayStep() < day->NodeNumber - 1) return false;
  StartNextDay();
  return true;
}

std::vector<ResData> DaysManager::GetDayStepRewardByIndex(const Decoration::Days& day, int step) {
  std::vector<ResData> rewards;
  for (std::size_t i = 0; i < std::min({day.RewardIndex.size(), day.RewardId.size(), day.RewardNum.size()}); ++i) {
    // The table counts steps from 1: step 0 matches an index of 1. Before the first building there
    // is no reward.
    if (step < 0 || day.RewardIndex[i] != step + 1) continue;
    const auto ids = Numbers(day.RewardId[i]), counts = Numbers(day.RewardNum[i]);
    // Ids and counts pair up by position: "101;102" with "1;5" gives one of 101 and five of 102.
    for (std::size_t k = 0; k < std::min(ids.size(), counts.size()); ++k) rewards.push_back({ids[k], counts[k]});
  }
  return rewards;
}

std::vector<ResData> DaysManager::HaveRetrieveReward(int builtNodes) {
  if (InitDays()) return {};
  // Marked before anything is paid, so a second call returns nothing.
  Storage().initDays = true;
  Storage().totalNodeNum = builtNodes;
  CalculationDays();
  // If the built points just fill a day, the next one begins first, and the full day then counts
  // as passed.
  NewDay();
  auto rewards = CalculationRetrieveReward();
  Pay(rewards);
  return rewards;
}

void DaysManager::StartNextDay() {
  ++Storage().dayNum;
  Storage().dayStep = -1;
}

// Whoever has built more than all days hold begins with the first again.
void DaysManager::CalculationDays() {
  Storage().dayNum = 0;
  Storage().dayStep = -1;
  if (TotalNodeNum() == 0 || DaysConfigs().empty()) return;
  int sum = 0;
  for (auto& day : DaysConfigs()) {
    sum += day.NodeNumber;
    if (sum < TotalNodeNum()) continue;
    Storage().dayNum = static_cast<int>(&day - DaysConfigs().begin());
    break;
  }
  // With days of 3 and 4 points and 5 built, sum is 7 and the step 4 - 7 - 1 + 5 = 1, the second
  // point of the second day.
  Storage().dayStep = GetDayConfig()->NodeNumber - sum - 1 + TotalNodeNum();
}

// Days before today give all their retrieve rewards, today gives only those of the step last
// built. A day without RewardIndex gives none.
std::vector<ResData> DaysManager::CalculationRetrieveReward() const {
  std::vector<ResData> rewards;
  auto* today = GetDayConfig();
  for (auto* day = DaysConfigs().begin(); today && day <= today; ++day) {
    const auto count = std::min(day->RetrieveRewardId.size(), day->RetrieveRewardNum.size());
    for (std::size_t i = 0; i < count && !day->RewardIndex.empty(); ++i)
      if (day < today || (i < day->RewardIndex.size() && day->RewardIndex[i] == DayStep() + 1))
        rewards.push_back({day->RetrieveRewardId[i], day->RetrieveRewardNum[i]});
  }
  return rewards;
}
