#pragma once
// One conch-music event.
#include "sdk/save/Stored.h"

// The weekly server leaderboard of one conch-music event.
struct StorageConchMusicLeaderBoard {
  Stored<bool> isStart;
  Stored<bool> isFinish;
  Stored<int> starCount;
  Stored<std::uint64_t> starUpdateTime;
  Stored<int> maxPlayerCount;
  Stored<std::string> leaderBoardId;  // given by the server; empty until then
  Stored<bool> isUpdateFinalData;
  Stored<std::string> jsonRecoverCoinRewardConfig;  // the reward configuration, as JSON
  Stored<std::int64_t> startTime;
  Stored<std::int64_t> endTime;
  Stored<std::string> activityId;
  StorageList<std::string> activityResList;  // as in the event's record
  FIELDS(StorageConchMusicLeaderBoard, isStart, isFinish, starCount, starUpdateTime, maxPlayerCount, leaderBoardId,
         isUpdateFinalData, jsonRecoverCoinRewardConfig, startTime, endTime, activityId, activityResList)
};

struct StorageConchMusic {
  Stored<bool> isPreOpen;
  Stored<std::int64_t> preOpenTime;
  Stored<int> curIndex;           // index of the current reward stage in the event's reward configuration
  Stored<int> totalScore;         // score earned in the event
  Stored<bool> isShowStartView;   // true once the start popup has been shown
  Stored<bool> isShowEndView;     // true once the end popup has been shown; ending the event sets it back to false
  Stored<bool> isManualActivity;  // set when the event is ended: true when the player ended it by hand
  StorageConchMusicLeaderBoard leaderBoardStorage;  // the event's leaderboard state
  Stored<std::string> activityId;                   // the activity id (also the map key)
  StorageList<std::string> activityResList;         // paths of the event's downloaded resources
  Stored<std::int64_t> startTime;                   // start of the event
  Stored<std::int64_t> endTime;                     // end of the event
  FIELDS(StorageConchMusic, isPreOpen, preOpenTime, curIndex, totalScore, isShowStartView, isShowEndView,
         isManualActivity, leaderBoardStorage, activityId, activityResList, startTime, endTime)
};
