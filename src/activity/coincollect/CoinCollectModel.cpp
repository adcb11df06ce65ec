#include "activity/coincollect/CoinCollectModel.h"

#include "app/UserData.h"
#include "economy/rewards/CommonRewardManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"

namespace {

ActivityInfo Row() {
  return {.guid = "OPS_EVENT_TYPE_COIN_COLLECT",
          .unlock = FuncUnlockType::CoinCollect,
          .tables = &CoinCollectConfigManager::Instance(),
          .mainWindow = UINameConst::UICoinCollectMain,
          .entries = {{"Dc_GameCoinCollect", EntryPlace::Strip, "Activity/CoinCollect/DynamicGame_CoinCollect"}},
          .popups = {{.step = "CoinCollectModel.CanShowMainPopup",
                      .path = UINameConst::UICoinCollectMain,
                      .onceADay = "CoinCollect"}},
          .owed = {"CoinCollectModel.CanShowUnCollectRewardsUI", ItemChangeReason::CoinrushMission,
                   MergeEventType::MergeChangeReasonCoinrushMission}};
}

}  // namespace

CoinCollectModel::CoinCollectModel()
    : ActivityOf(StorageManager::Instance().GetStorage<StorageHome>().coinCollect, Row()) {}

int CoinCollectModel::GetTaskCollectCount(const TaskRow& task) const {
  switch (task.TargetType) {
    case CoinCollect::Add: return Saved().targetCollectState.Get(task.CollectType);
    case CoinCollect::Consume: return Saved().targetConsumeState.Get(task.CollectType);
    case CoinCollect::Special: return Saved().specialTargetState.Get(task.CollectType);
    default: return 0;
  }
}

Progress CoinCollectModel::TasksDone() const {
  const auto done = std::ranges::count_if(TaskRows(), [this](auto& task) { return IsDone(task); });
  return {.have = static_cast<int>(done), .need = static_cast<int>(TaskRows().size())};
}

std::vector<ResData> CoinCollectModel::FinialRewards() const {
  auto& rows = CoinCollectConfigManager::Instance().LastRewardConfigList;
  return rows.empty() ? std::vector<ResData>() : RewardsOf(rows[0]);
}

void CoinCollectModel::CollectLastReward() {
  if (!IsRunning() || !IsMaxLevel()) return;
  OnOwedPaid(Edit());
  CommonRewardManager::Instance().PopCommonReward(FinialRewards(), Info().owed.reason);
  GameBIManager::Instance().SendMergeEvent(FinialRewards(), Info().owed.itemEvent);
  onChanged();
}

// --- Counting ---

// A reward may be coins, which are counted in turn: all that is due is marked before anything is paid.
void CoinCollectModel::Count(StorageDictionary<int, int>& counters, int key, int count) {
  counters.Set(key, CountedOn(counters.Get(key), count));
  std::vector<const TaskRow*> done;
  for (auto& task : TaskRows()) {
    if (task.CollectType != key || IsDone(task) || GetTaskCollectCount(task) < task.CollectCount) continue;
    Edit().alreadyCollectLevels.Add(task.Id);
    done.push_back(&task);
  }
  if (IsMaxLevel() && Saved().unCollectRewards.empty()) RewardBook::Enter(Edit().unCollectRewards, FinialRewards());
  for (auto* task : done) Pay(*task, count);
  onChanged();
}

void CoinCollectModel::Pay(const TaskRow& task, int lastAddValue) {
  Guarded(Guid(), [&] { onTaskDone(task, std::max(0, task.CollectCount - lastAddValue)); });
  for (auto& reward : RewardsOf(task)) UserData::Instance().AddRes(reward, {}, false);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventCoinrushMission, std::to_string(task.Id));
  GameBIManager::Instance().SendMergeEvent(RewardsOf(task), MergeEventType());
}

// --- Hooks ---

int CoinCollectModel::PreheatHours() const {
  auto& rows = CoinCollectConfigManager::Instance().PreheatConfigList;
  return rows.empty() ? 0 : rows[0].PreheatTime;
}

void CoinCollectModel::OnOwedPaid(StorageCoinCollect& record) {
  record.isCollectFinalReward = true;
  record.unCollectRewards.Clear();
}

EntryState CoinCollectModel::Entry(const ActivityInfo::Entry&) const {
  const auto last = FinialRewards();
  const int reward = last.empty() ? 0 : last.front().id;
  if (IsMaxLevel()) return {.reward = reward, .canClaim = true};
  return {.bar = TasksDone(), .reward = reward};
}

void CoinCollectModel::OnEntryTap(const ActivityInfo::Entry&) {
  if (IsMaxLevel())
    CollectLastReward();
  else
    OpenWindow();
}
