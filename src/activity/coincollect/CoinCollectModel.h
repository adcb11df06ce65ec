#pragma once
// CoinCollectModel is the coin rush: a list of tasks, each to gain or to spend an amount of a resource. A task pays
// when it is done; all of them together earn a last reward, and collecting that ends the event for the player.

#include "activity/ActivityOf.h"
#include "activity/coincollect/CoinCollectConfigManager.h"
#include "sdk/storage/StorageCoinCollect.h"

class CoinCollectModel : public ActivityOf<StorageCoinCollect>, public Singleton<CoinCollectModel> {
 public:
  using TaskRow = CoinCollect::TaskConfig;

  CoinCollectModel();

  const Table<TaskRow>& TaskRows() const { return CoinCollectConfigManager::Instance().CoinCollectTaskConfigList; }
  int GetTaskCollectCount(const TaskRow& task) const;  // tasks of one kind share it, so it may be more than one needs
  bool IsDone(const TaskRow& task) const { return Saved().alreadyCollectLevels.Contains(task.Id); }
  Progress TasksDone() const;
  bool IsMaxLevel() const { return !TaskRows().empty() && TasksDone().IsFull(); }
  std::vector<ResData> FinialRewards() const;

  void CollectLastReward();  // once all tasks are done, and until the end
  void AddDebugRows() override;

  // The wallet tells these by itself.
  void OnGained(int id, int count) override { Count(Edit().targetCollectState, id, count); }
  void OnSpent(int id, int count) override { Count(Edit().targetConsumeState, id, count); }

  // Before its rewards are paid, so that whoever shows them can hold them back. With the count before this change.
  Event<const TaskRow&, int> onTaskDone;

 private:
  void OnCoins(int count) override { Count(Edit().specialTargetState, CoinCollect::GetCoin, count); }
  void Count(StorageDictionary<int, int>& counters, int key, int count);
  void Pay(const TaskRow& task, int lastAddValue);

  int PreheatHours() const override;
  void OnOwedPaid(StorageCoinCollect& record) override;
  bool IsReady() const override { return !Saved().isCollectFinalReward; }
  EntryState Entry(const ActivityInfo::Entry&) const override;
  void OnEntryTap(const ActivityInfo::Entry&) override;
  void OnEntryClaim() override { CollectLastReward(); }
};
