#pragma once
// One city-racing event.
#include "sdk/save/Stored.h"

// One robot opponent of a round.
struct StorageCityRacingRobot {
  Stored<int> robotConfigId;        // robot configuration id
  Stored<int> score;                // the robot's current score in the round
  Stored<std::string> playerName;   // name shown for the robot
  Stored<int> avatarIconId;         // head icon id shown for the robot, 0 to 5
  Stored<int> robotType;            // robot type
  Stored<float> scoreGrowSpeed;     // score growth speed
  Stored<int> addScoreMinInterval;  // least interval between two score additions,
  Stored<float> scoreLimit;         // score limit of the robot,
  FIELDS(StorageCityRacingRobot, robotConfigId, score, playerName, avatarIconId, robotType, scoreGrowSpeed,
         addScoreMinInterval, scoreLimit)
};

// One round of a race.
struct StorageCityRacingRound {
  Stored<int> roundConfigId;                      // round configuration id (equal to the round number)
  Stored<std::int64_t> startTime;                 // server time at which the round was created or started
  Stored<std::int64_t> endTime;                   // end of the round: the event's end; moved by the debug options panel
  Stored<int> score;                              // the player's score in the round
  Stored<std::uint64_t> scoreUpdateTime;          // server time of the last change of score; 0 until the first
  Stored<int> maxScore;                           // score that completes the round, from the round's configuration
  StorageDictionary<int, int> unCollectRewards;   // rewards won and not yet collected; key: resource id
  StorageList<StorageCityRacingRobot> robotList;  // in the order of the configuration
  Stored<bool> isFinish;                          // true once the round has been finished
  Stored<bool> isStart;                           // true once the round has started
  FIELDS(StorageCityRacingRound, roundConfigId, startTime, endTime, score, scoreUpdateTime, maxScore, unCollectRewards,
         robotList, isFinish, isStart)
};

struct StorageCityRacing {
  Stored<std::string> activityId;                                      // the activity id (also the map key)
  StorageList<std::string> activityResList;                            // paths of the event's downloaded resources
  StorageDictionary<int, StorageCityRacingRound> cityRacingRoundList;  // the rounds
  Stored<int> currencyRoundIndex;            // number of the current round; 0 before the first round
  Stored<std::int64_t> startTime;            // start of the event
  Stored<std::int64_t> preheatCompleteTime;  // end of the warm-up period: the start plus the configured warm-up time
  Stored<std::int64_t> endTime;              // end of the event
  Stored<bool> isFinish;                     // true once the event has been finished
  FIELDS(StorageCityRacing, activityId, activityResList, cityRacingRoundList, currencyRoundIndex, startTime,
         preheatCompleteTime, endTime, isFinish)
};
