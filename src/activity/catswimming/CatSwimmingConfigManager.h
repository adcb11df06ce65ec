#pragma once
// The tables of cat swimming. A run may bring its own.

#include "activity/leaderboard/LeaderBoardTables.h"
#include "config/tables/TableLoading.h"

namespace CatSwimming {

// A level. The rows stand in the order of their levels.
struct Config : TableBase {
  int Id = 0;
  int Level = 0;
  int Score = 0;  // all that it takes, counted from the start
  ListColumn<int> RewardId, RewardNum;
  int RewardShowIndex = 0;  // the id whose icon the order strip shows
  FIELDS(Config, Id, Level, Score, RewardId, RewardNum, RewardShowIndex)
};

// What a paid tap on a generator may drop.
struct ProductConfig : TableBase {
  int Id = 0;
  int ItemId = 0;          // the generator
  ListColumn<int> OutPut;  // one below 0 is nothing
  ListColumn<int> Weight;
  int MaxWeight = 0;  // what the weights leave of it is nothing too
  FIELDS(ProductConfig, Id, ItemId, OutPut, Weight, MaxWeight)

  // The item for a draw from 0 up to MaxWeight; below 0 for none.
  int OutputAt(int draw) const {
    for (std::size_t i = 0; i < std::min(OutPut.size(), Weight.size()); ++i) {
      if (draw < Weight[i]) return OutPut[i];
      draw -= std::max(0, Weight[i]);
    }
    return -1;
  }
};

}  // namespace CatSwimming

class CatSwimmingConfigManager : public TableTrimSingleton<CatSwimmingConfigManager> {
 public:
  CatSwimmingConfigManager() : TableTrimSingleton("Configs/CatSwimming/catswimming") {}

  Table<CatSwimming::Config> CatSwimmingConfigList{this, "catswimmingconfig"};
  Table<CatSwimming::ProductConfig> CatSwimmingProductConfigList{this, "catswimmingproductconfig"};
  Table<LeaderBoard::GlobalConfig> CatSwimmingGlobalConfigList{this, "catswimmingglobalconfig"};
  Table<LeaderBoard::RewardConfig> CatSwimmingLeaderBoardRewardConfigList{this, "catswimmingleaderboardrewardconfig"};
};
