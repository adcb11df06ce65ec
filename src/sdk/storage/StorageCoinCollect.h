#pragma once
// One coin-collect event.
#include "sdk/save/Stored.h"

struct StorageCoinCollect {
  Stored<bool> isPreOpen;
  Stored<std::int64_t> preOpenTime;
  Stored<std::int64_t> startActivityTime;          // start of the event
  Stored<std::int64_t> activityEndTime;            // end of the event
  StorageDictionary<int, int> targetCollectState;  // amounts gained while the event is open; key: resource id
  StorageDictionary<int, int> targetConsumeState;  // amounts spent while the event is open; key: resource id
  Stored<bool> isCollectFinalReward;               // true once the final reward has been collected
  StorageList<int> alreadyCollectLevels;           // task levels whose rewards have been collected
  StorageDictionary<int, int> unCollectRewards;    // rewards earned and not yet collected; key: item or resource id
  StorageDictionary<int, int> specialTargetState;  // special targets
  FIELDS(StorageCoinCollect, isPreOpen, preOpenTime, startActivityTime, activityEndTime, targetCollectState,
         targetConsumeState, isCollectFinalReward, alreadyCollectLevels, unCollectRewards, specialTargetState)
};
