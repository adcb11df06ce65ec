#pragma once
// The tables of conch music. A run may bring its own.

#include "activity/leaderboard/LeaderBoardTables.h"
#include "config/tables/TableLoading.h"

namespace ConchMusic {

// A stage. They are numbered from 1, in the order of the rows.
struct Reward : TableBase {
  int Id = 0;
  int Score = 0;  // all that it takes, counted from the start
  ListColumn<int> RewardId, RewardNum;
  FIELDS(Reward, Id, Score, RewardId, RewardNum)
};

// How many dog biscuits an order brings. The last row also serves all dearer orders.
struct Exchange : TableBase {
  int Id = 0;
  int Max_value = 0;  // of the order's price in coins; it rises from row to row
  int Output = 0;
  FIELDS(Exchange, Id, Max_value, Output)
};

}  // namespace ConchMusic

class ConchMusicConfigManager : public TableTrimSingleton<ConchMusicConfigManager> {
 public:
  ConchMusicConfigManager() : TableTrimSingleton("Configs/Activity/ConchMusic/conchmusic") {}

  Table<ConchMusic::Reward> ConchMusicRewardList{this, "conchmusicreward"};
  Table<ConchMusic::Exchange> ConchMusicExchangeList{this, "conchmusicexchange"};
  Table<LeaderBoard::GlobalConfig> ConchMusicGlobalConfigList{this, "conchmusicglobalconfig"};
  Table<LeaderBoard::RewardConfig> ConchMusicLeaderBoardRewardConfigList{this, "conchmusicleaderboardrewardconfig"};
};
