#pragma once
// One coin-competition event.
#include "sdk/save/Stored.h"

struct StorageCoinCompetition {
  Stored<bool> isPreOpen;
  Stored<std::int64_t> preOpenTime;
  Stored<std::int64_t> startActivityTime;  // start of the event
  Stored<std::int64_t> activityEndTime;    // end of the event
  Stored<int> curIndex;                    // id of the reward claimed last
  Stored<int> totalScore;                  // score earned in the event
  Stored<bool> isShowStartView;            // true once the start popup has been shown
  Stored<bool> isShowEndView;              // true once the end popup has been shown
  Stored<bool> isManualActivity;
  StorageDictionary<int, bool> reward;           // rewards claimed; key: reward id; value: true
  Stored<bool> isPlayEntendAppear;               // the extra rewards behind the tenth have appeared
  Stored<bool> isShowPreheat;                    // true once the warm-up popup has been shown
  StorageDictionary<int, int> unCollectRewards;  // rewards claimed and not yet handed out; key: item or resource id
  StorageDictionary<int, bool> collectRewardsLevelList;  // reward levels whose items have been handed out
  FIELDS(StorageCoinCompetition, isPreOpen, preOpenTime, startActivityTime, activityEndTime, curIndex, totalScore,
         isShowStartView, isShowEndView, isManualActivity, reward, isPlayEntendAppear, isShowPreheat, unCollectRewards,
         collectRewardsLevelList)
};
