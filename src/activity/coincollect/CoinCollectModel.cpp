/*
 * Counts what the player gains and spends, and pays the tasks of the coin rush. Gains, spending
 * and coins each have their own counters but all go through Count, which marks the finished tasks,
 * records the last reward once every task is marked, and only then pays. CollectLastReward settles
 * that record and hands out the reward, after which IsReady is false. The other methods answer
 * what the shared activity code asks about the entry, the preheat and the owed reward.
 */
#include "activity/coincollect/CoinCollectModel.h"

#include "app/UserData.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/DebugRows.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UINameConst.h"

namespace {

ActivityInfo Row() {
  return {.guid = "OPS_EVENT_TYPE_COIN_COLLECT",
          .unlock = FuncUnlockType::CoinCollect,
          .tables = &CoinCollectConfigManager::Instance(),
          .mainWindow = UINameConst::UICoinCollectMain,
          .entries = {{.key = "Dc_GameCoinCollect",
                       .place = EntryPlace::Strip,
                       .path = "Activity/CoinCollect/DynamicGame_CoinCollect"}},
          .popups = {{.step = "CoinCollectModel.CanShowMainPopup",
                      .path = UINameConst::UICoinCollectMain,
                      .onceADay = "CoinCollect"}},
          .owed = {.step = "CoinCollectModel.CanShowUnCollectRewardsUI",
                   .reason = ItemChangeReason::CoinrushMission,
                   .itemEvent = MergeEventType::MergeChangeReasonCoinrushMission,
                   .tellsOnlyIds = true},
          .debug = {.category = "金币收集",
                    .reset = {.name = "ResetCoinRush", .label = "重置金币收集"},
                    .end = {.name = "CoinRushSetEnd", .label = "活动倒计时10秒"},
                    .console = {.name = "Console_CoinCollect", .label = "控制台输出", .closes = false}}};
}

}  // namespace

CoinCollectModel::CoinCollectModel()
    : ActivityOf(StorageManager::Instance().GetStorage<StorageHome>().coinCollect, Row()) {}

// TargetType picks the counters and CollectType the key in them. An unknown TargetType reads as 0,
// so a task with a positive CollectCount is not reached.
int CoinCollectModel::GetTaskCollectCount(const TaskRow& task) const {
  switch (task.TargetType) {
    case CoinCollect::Add: return Saved().targetCollectState.Get(task.CollectType);
    case CoinCollect::Consume: return Saved().targetConsumeState.Get(task.CollectType);
    case CoinCollect::Special: return Saved().specialTargetState.Get(task.CollectType);
    default: return 0;
  }
}

// Goes by the saved marks and not by the counters, so a task stays done whatever its counter says
// later.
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
  // The record is settled before the payment, so that the same reward is not left standing as
  // owed. The rewards come from the table and can still be read after the clearing.
  OnOwedPaid(Edit());
  CommonRewardManager::Instance().PopCommonReward(FinialRewards(), Info().owed.reason);
  ReportItemIds(FinialRewards(), Info().owed.itemEvent);
  onChanged();
}

// A tester names a resource and an amount, and has them counted as spent or as gained.
void CoinCollectModel::AddDebugRows() {
  ActivityOf::AddDebugRows();
  const DebugRows::Category page{std::string(Info().debug.category)};
  const auto id = page.Input<int>("CoinRushCollectType", "类型");
  const auto count = page.Input<int>("CoinRushCollectCount", "数量");
  // The inputs are read when the command is tapped. The wallet is left alone, but a task completed
  // this way pays as usual.
  auto spend = [=, this] {
    if (IsListening()) OnSpent(*id, *count);
  };
  auto gain = [=, this] {
    if (IsListening()) OnGained(*id, *count);
  };
  page.Command("CoinRushConsume", "消耗", {this, spend});
  page.Command("CoinRushAddRes", "获得", {this, gain});
}

// --- Counting ---

// A reward may be coins, which are counted in turn: all that is due is marked before anything is paid.
void CoinCollectModel::Count(StorageDictionary<int, int>& counters, int key, int count) {
  counters.Set(key, CountedOn(counters.Get(key), count));
  std::vector<const TaskRow*> done;
  for (auto& task : TaskRows()) {
    // Each task is measured by its own counter: when 5 of a resource are spent, a task to gain
    // that resource is looked at too, but against what was gained.
    if (task.CollectType != key || IsDone(task) || GetTaskCollectCount(task) < task.CollectCount) continue;
    Edit().alreadyCollectLevels.Add(task.Id);
    done.push_back(&task);
  }
  // Recorded before the payments, so that the last reward is known even if the game stops during
  // them. The check for an empty record keeps it from being entered twice.
  if (IsMaxLevel() && Saved().unCollectRewards.empty()) RewardBook::Enter(Edit().unCollectRewards, FinialRewards());
  // Paying may call Count again from within. The tasks of this round are marked by now, so the
  // inner call passes over them and can only finish others.
  for (auto* task : done) Pay(*task, count);
  onChanged();
}

void CoinCollectModel::Pay(const TaskRow& task, int lastAddValue) {
  // Listeners get CollectCount less the change, but not below 0: a task of 350 finished by a
  // change of 100 is told 250, and a task of 100 finished by 300 is told 0.
  Guarded(Guid(), [&] { onTaskDone(task, std::max(0, task.CollectCount - lastAddValue)); });
  for (auto& reward : RewardsOf(task)) UserData::Instance().AddRes(reward, {}, /*isEvent=*/false);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventCoinrushMission, std::to_string(task.Id));
  ReportItemIds(RewardsOf(task), MergeEventType());
}

// --- Hooks ---

int CoinCollectModel::PreheatHours() const {
  auto& rows = CoinCollectConfigManager::Instance().PreheatConfigList;
  // Without a row there is no preheat.
  return rows.empty() ? 0 : rows[0].PreheatTime;
}

void CoinCollectModel::OnOwedPaid(StorageCoinCollect& record) {
  record.isCollectFinalReward = true;
  record.unCollectRewards.Clear();
}

EntryState CoinCollectModel::Entry(const ActivityInfo::Entry&) const {
  const auto last = FinialRewards();
  const int reward = last.empty() ? 0 : last.front().id;
  // With all tasks done the bar is left out and the entry offers the claim instead.
  if (IsMaxLevel()) return {.reward = reward, .canClaim = true};
  return {.bar = TasksDone(), .reward = reward};
}

void CoinCollectModel::OnEntryTap(const ActivityInfo::Entry&) {
  // The last reward is claimed right from the strip, without opening the window.
  if (IsMaxLevel())
    CollectLastReward();
  else
    OpenWindow();
}
