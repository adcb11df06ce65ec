#pragma once
// One cat-swimming event.
#include "sdk/save/Stored.h"

// The weekly server leaderboard of one cat-swimming event.
struct StorageCatSwimmingLeaderBoard {
  Stored<bool> isStart;                  // true once the leaderboard has been set up
  Stored<bool> isFinish;                 // true once the leaderboard's final reward has been settled
  Stored<int> starCount;                 // the player's score as shown and sent to the server leaderboard
  Stored<std::uint64_t> starUpdateTime;  // server time of the last change of starCount
  Stored<int> maxPlayerCount;            // number of players on the leaderboard, from the leaderboard model
  Stored<std::string> leaderBoardId;     // given by the server; empty until then
  Stored<bool> isUpdateFinalData;  // true once the final standings have been fetched from the server after the end
  Stored<std::string> jsonRecoverCoinRewardConfig;  // the reward configuration, as JSON
  Stored<std::int64_t> startTime;                   // start of the event record
  Stored<std::int64_t> endTime;                     // end of the event record
  Stored<std::string> activityId;                   // the activity id
  StorageList<std::string> activityResList;         // as in the event's record
  FIELDS(StorageCatSwimmingLeaderBoard, isStart, isFinish, starCount, starUpdateTime, maxPlayerCount, leaderBoardId,
         isUpdateFinalData, jsonRecoverCoinRewardConfig, startTime, endTime, activityId, activityResList)
};

struct StorageCatSwimming {
  Stored<bool> isPreOpen;  // true once the pre-start popup has been shown
  Stored<int> lastScore;   // score up to which the level rewards have been collected
  Stored<int> totalScore;  // score earned in the event
  Stored<bool> isShowEndView;
  Stored<bool> isShowStartView;                  // true once the start popup has been shown
  Stored<bool> isManualActivity;                 // true once the event has been completed on the player's side
  StorageDictionary<int, int> unCollectRewards;  // rewards earned and not yet collected; key: item or resource id
  StorageList<int> unCollectLevels;  // levels reached whose rewards are not yet collected, in the order reached
  StorageCatSwimmingLeaderBoard leaderBoardStorage;  // the event's leaderboard state
  Stored<std::string> activityId;                    // the activity id (also the map key)
  StorageList<std::string> activityResList;          // paths of the event's downloaded resources
  Stored<std::int64_t> startTime;                    // start of the event
  Stored<std::int64_t> endTime;                      // end of the event
  FIELDS(StorageCatSwimming, isPreOpen, lastScore, totalScore, isShowEndView, isShowStartView, isManualActivity,
         unCollectRewards, unCollectLevels, leaderBoardStorage, activityId, activityResList, startTime, endTime)
};
