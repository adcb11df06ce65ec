#pragma once
// The tables of the treasure hunt. A run may bring its own.

#include "activity/ActivityTables.h"
#include "config/tables/TableLoading.h"

namespace TreasureHunt {

// Only the first row counts.
struct ActivityConfig : TableBase {
  int Id = 0;
  float PreheatTime = 0;          // not used: the hunt begins at once
  int HammerCount = 0;            // of one award
  ListColumn<int> Reward, Count;  // for the last key
  ListColumn<int> Energy;         // that an award takes,
  ListColumn<int> Limit;          // from so many earlier awards on; ascending
  FIELDS(ActivityConfig, Id, PreheatTime, HammerCount, Reward, Count, Energy, Limit)
};

// The levels are played in the order of their rows.
struct LevelConfig : TableBase {
  int Id = 0;
  int Level = 0;                                    // not used
  int ItemCount = 0;                                // cells
  int UnderLimit = 0;                               // the first blow that may find the key
  ListColumn<int> RandomReward, RandomRewardCount;  // each is found once at most
  ListColumn<int> FinishReward, FinishRewardCount;  // for the key
  FIELDS(LevelConfig, Id, Level, ItemCount, UnderLimit, RandomReward, RandomRewardCount, FinishReward,
         FinishRewardCount)
};

// The offer shows the first three rows.
struct StoreConfig : TableBase {
  int Id = 0;
  ListColumn<int> RewardId, RewardCount;  // the hammers first
  int ShopId = 0;
  FIELDS(StoreConfig, Id, RewardId, RewardCount, ShopId)
};

}  // namespace TreasureHunt

class TreasureHuntConfigManager : public TableTrimSingleton<TreasureHuntConfigManager> {
 public:
  TreasureHuntConfigManager() : TableTrimSingleton("Configs/Activity/TreasureHunt/config") {}

  Table<TreasureHunt::ActivityConfig> TreasureHuntActivityConfigList{this, "treasurehuntactivityconfig"};
  Table<TreasureHunt::LevelConfig> TreasureHuntLevelConfigList{this, "treasurehuntlevelconfig"};
  Table<TreasureHunt::StoreConfig> TreasureHuntStoreConfigList{this, "treasurehuntstoreconfig"};
};
