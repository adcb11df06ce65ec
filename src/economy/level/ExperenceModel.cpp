/*
 * Answers questions about the player's level from the save and the level table, and carries out a
 * level-up. Nothing is kept here, so each answer follows the stored values at once. The total of
 * -1 at the top level is what makes the share zero and a further level-up impossible. LevelUp
 * gains one level per call, so several due levels need several calls.
 */
#include "economy/level/ExperenceModel.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "config/tables/MergeConfigManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {
StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
}  // namespace

// A save that holds no level yet counts as level 1.
int ExperenceModel::GetLevel() const { return std::max(1, Home().level()); }

int ExperenceModel::GetExp() const { return Home().exp; }

// The number of rows is taken as the highest level, so the table has to run from 1 without gaps.
bool ExperenceModel::IsMaxLevel() const {
  return GetLevel() >= static_cast<int>(MergeConfigManager::Instance().LevelList.size());
}

int ExperenceModel::GetCurrentLevelTotalExp() const {
  const auto* row = IsMaxLevel() ? nullptr : GetCurrentLevelConfigByLevel(GetLevel());
  return row ? row->Xp : -1;
}

float ExperenceModel::GetPercentExp() const {
  const int total = GetCurrentLevelTotalExp();
  return total > 0 ? static_cast<float>(GetExp()) / static_cast<float>(total) : 0;
}

bool ExperenceModel::IsCanLevelUp() const {
  const int total = GetCurrentLevelTotalExp();
  // Without the first check, any experience would exceed the -1 of the top level.
  return total >= 0 && GetExp() >= total;
}

const Merge::Level* ExperenceModel::GetCurrentLevelConfigByLevel(int level) const {
  return MergeConfigManager::Instance().LevelList.First([=](const Merge::Level& row) { return row.Lv == level; });
}

std::vector<ResData> ExperenceModel::RewardsForLeaving(int level) const {
  std::vector<ResData> rewards;
  // Ids and amounts are paired by position; what one list has beyond the other is ignored.
  if (const auto* row = GetCurrentLevelConfigByLevel(level))
    for (std::size_t i = 0; i < std::min(row->Reward.size(), row->Amount.size()); ++i)
      rewards.push_back({row->Reward[i], row->Amount[i]});
  return rewards;
}

void ExperenceModel::LevelUp() {
  if (!IsCanLevelUp()) return;
  const int left = GetLevel();
  // Price and rewards belong to the level being left, so both are settled before the level is
  // raised. With 100 needed and 103 owned, 3 remain. Pay also reports the old level for this
  // reason.
  UserData::Instance().ConsumeRes(ResourceId::Exp, GetCurrentLevelTotalExp(), ItemChangeReason::LevelUp);
  for (auto& reward : RewardsForLeaving(left)) Pay(reward);
  Home().level = left + 1;

  auto& events = EventDispatcher::Instance();
  // Listeners of OnLevelUp run inside this call and already find the new level stored. The refresh
  // is queued and reaches its listeners later.
  events.DispatchEventImmediately(EventEnum::OnLevelUp, {left + 1});
  events.DispatchEvent(EventEnum::DO_REFRESH_EXPERENCE, {true});
  GameBIManager::Instance().SendReachLevelThirdBI(left + 1);
  SceneHooks::Instance().orders.AutoTryCreateOrder();
}

// The reward box shows new items when they have flown there.
void ExperenceModel::Pay(const ResData& reward) const {
  const bool isResource = UserData::IsResource(reward.id);
  UserData::Instance().AddRes(reward, ItemChangeReason::LevelUp, isResource);
  const auto* item = isResource ? nullptr : MergeConfigManager::Instance().GetItemConfig(reward.id);
  // One event is sent for each piece that is payable, and none for resources.
  const int pieces = item ? UserData::Payable(reward).count : 0;
  for (int i = 0; i < pieces; ++i)
    GameBIManager::Instance().SendMergeEvent({.type = MergeEventType::MergeItemChangeLevelUp,
                                              .itemAId = item->Id,
                                              .itemALevel = item->Level,
                                              .isChange = true,
                                              .extras = {{"level", std::to_string(GetLevel())}}});
}
