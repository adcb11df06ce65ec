#pragma once
// One battle pass.
#include "sdk/save/Stored.h"

// One level of a pass with its two reward tracks.
struct StorageBattlePassRewardConfig {
  Stored<int> id;              // level id
  Stored<bool> isNormalGet;    // true once the free reward of the level has been collected
  Stored<bool> isPurchaseGet;  // true once the paid reward of the level has been collected
  StorageList<int> getRewardIndex;
  StorageList<int> purchaseRewardIds;     // item or resource ids of the paid reward, parallel to purchaseRewardCounts
  StorageList<int> purchaseRewardCounts;  // counts of the paid reward
  StorageList<int> normalRewardIds;       // item or resource ids of the free reward, parallel to normalRewardCounts
  StorageList<int> normalRewardCounts;    // counts of the free reward
  Stored<int> unlockScore;                // score at which the level is reached
  FIELDS(StorageBattlePassRewardConfig, id, isNormalGet, isPurchaseGet, getRewardIndex, purchaseRewardIds,
         purchaseRewardCounts, normalRewardIds, normalRewardCounts, unlockScore)
};

// One task of a pass.
struct StorageBattlePassTaskInfo {
  Stored<int> id;           // task id from the task configuration
  Stored<int> totalNum;     // target count of the task
  Stored<bool> isComplete;  // true once the task is completed
  Stored<int> completeNum;  // progress towards totalNum
  Stored<bool> isShow;      // show tag of a completed task
  FIELDS(StorageBattlePassTaskInfo, id, totalNum, isComplete, completeNum, isShow)
};

// A list of tasks of one kind.
struct StorageBattlePassTaskData {
  StorageList<StorageBattlePassTaskInfo> taskInfos;  // the tasks in display order
  FIELDS(StorageBattlePassTaskData, taskInfos)
};

// The tasks of one pass.
struct StorageBattlePassTask {
  Stored<std::int64_t> refreshTime;           // when the daily tasks are next refreshed
  Stored<std::int64_t> getRewardTime;         // copy of refreshTime taken when the tasks were last refreshed
  StorageDictionary<int, int> completeDatas;  // key: task id
  StorageBattlePassTaskData dailyTask;        // daily tasks
  StorageBattlePassTaskData challengeTask;    // challenge tasks
  StorageBattlePassTaskData fixationTask;     // fixed tasks; the task model sets up the tasks when this list is empty
  FIELDS(StorageBattlePassTask, refreshTime, getRewardTime, completeDatas, dailyTask, challengeTask, fixationTask)
};

struct StorageBattlePass {
  Stored<int> activityScore;        // score earned in this pass
  Stored<int> buyType;              // which purchase was bought
  Stored<bool> isShowStart;         // true once the pass's start popup has been shown
  Stored<bool> isPurchase;          // true once the pass has been bought (the paid track is open)
  Stored<bool> isGoldPurchase;      // true once a purchase that adds score has been made
  Stored<bool> isUltimatePurchase;  // true once the ultimate purchase has been made
  Stored<bool> manualEnd;           // the activity's manual-end flag
  Stored<std::int64_t> startTime;   // start of the activity (server time)
  Stored<std::int64_t> endTime;     // end of the activity (server time)
  Stored<bool> isGetAllReward;      // true once the rewards still open at the end of the pass have been handed out
  Stored<int> shopId;
  Stored<int> scoreMultiple;                          // extra score in percent, set by a purchase that grants it
  Stored<std::int64_t> purchaseTime;                  // server time of the first purchase of the pass
  StorageList<StorageBattlePassRewardConfig> reward;  // the levels of the pass
  Stored<int> noProductCount;                         // A counter the pass models can raise by one, reset and read
  StorageBattlePassTask battlePassTask;               // the pass's tasks
  Stored<bool> isBuyDays;
  Stored<std::int64_t> extraDaysBuyTime;
  Stored<int> purchasePopCount;                // number of times the purchase popup has been opened
  Stored<bool> isShowEnd;                      // true once the pass's end popup has been shown
  Stored<int> loopRewardScore;                 // score needed for each loop reward after the last level
  StorageList<int> loopRewardList;             // the loop reward items
  Stored<int> loopRewardCollectTimes;          // loop rewards collected so far
  Stored<std::string> loopRewardConfigToJson;  // the configured list, as JSON
  FIELDS(StorageBattlePass, activityScore, buyType, isShowStart, isPurchase, isGoldPurchase, isUltimatePurchase,
         manualEnd, startTime, endTime, isGetAllReward, shopId, scoreMultiple, purchaseTime, reward, noProductCount,
         battlePassTask, isBuyDays, extraDaysBuyTime, purchasePopCount, isShowEnd, loopRewardScore, loopRewardList,
         loopRewardCollectTimes, loopRewardConfigToJson)
};
