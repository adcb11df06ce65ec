#pragma once
// The two tables that every event with a leaderboard has in its document.

#include "activity/ActivityTables.h"

namespace LeaderBoard {

// The first row counts.
struct GlobalConfig : TableBase {
  int Id = 0;
  int MaxPlayerCount = 0;        // how many entries the server is asked for
  int LeastEnterBoardScore = 0;  // with which the player joins
  FIELDS(GlobalConfig, Id, MaxPlayerCount, LeastEnterBoardScore)
};

// The first row that covers a rank pays it.
struct RewardConfig : TableBase {
  int Id = 0;
  int RankMin = 0, RankMax = 0;  // both are included
  ListColumn<int> RewardId, RewardNum;
  FIELDS(RewardConfig, Id, RankMin, RankMax, RewardId, RewardNum)
};

}  // namespace LeaderBoard
