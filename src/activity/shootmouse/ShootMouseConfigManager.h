#pragma once
// The tables of the butterfly workshop. A run may bring its own.

#include "activity/ActivityTables.h"
#include "config/tables/TableLoading.h"

namespace ShootMouse {

// Only the first row counts.
struct ShootMouseConfig : TableBase {
  int Id = 0;
  int LineId = 0;                       // the merge line that ends in the butterfly
  ListColumn<int> InitItems;            // levels of that line, with which a run begins
  ListColumn<int> OutPut, Weight;       // what a paid tap may bring; a negative id is nothing
  int MaxWeight = 0;                    // what the weights leave of it is the chance of nothing
  ListColumn<int> RewardId, RewardNum;  // one prize for each mouse; their slots count from 1
  FIELDS(ShootMouseConfig, Id, LineId, InitItems, OutPut, Weight, MaxWeight, RewardId, RewardNum)
};

// A group of mice. Its id gives their bows and their butterflies a colour.
struct ShootMouseRewardConfig : TableBase {
  int Id = 0;
  ListColumn<int> Reward;  // slots
  FIELDS(ShootMouseRewardConfig, Id, Reward)
};

// One of these is drawn for each round.
struct ShootMouseRandomConfig : TableBase {
  int Id = 0;             // never 0
  ListColumn<int> Order;  // the group of each shot
  FIELDS(ShootMouseRandomConfig, Id, Order)
};

struct StageRewardConfig : TableBase {
  int Id = 0;
  int Score = 0;                        // shots
  ListColumn<int> RewardId, RewardNum;  // one item of the first id joins the queue
  bool Loop = false;                    // these rows repeat after the last
  FIELDS(StageRewardConfig, Id, Score, RewardId, RewardNum, Loop)
};

// A run's tables must have it, though no draw depends on it.
struct ShootMouseProductConfig : TableBase {
  int Id = 0;
  int ProductCount = 0;
  float TotalWeightMulti = 1;
  FIELDS(ShootMouseProductConfig, Id, ProductCount, TotalWeightMulti)
};

// The first three are on offer.
struct ShootMousePackageConfig : TableBase {
  int Id = 0;
  ListColumn<int> RewardId, RewardCount;
  int ShopId = 0;
  FIELDS(ShootMousePackageConfig, Id, RewardId, RewardCount, ShopId)

  std::vector<ResData> Goods() const { return RewardsOf(RewardId, RewardCount); }
};

}  // namespace ShootMouse

class ShootMouseConfigManager : public TableTrimSingleton<ShootMouseConfigManager> {
 public:
  ShootMouseConfigManager() : TableTrimSingleton("Configs/ShootMouse/shootmouseconfig") {}

  Table<ShootMouse::ShootMouseConfig> ShootMouseConfigList{this, "shootmouseconfig"};
  Table<ShootMouse::ShootMouseRewardConfig> ShootMouseRewardConfigList{this, "shootmouserewardconfig"};
  Table<ShootMouse::ShootMouseRandomConfig> ShootMouseRandomConfigList{this, "shootmouserandomconfig"};
  Table<ShootMouse::StageRewardConfig> StageRewardConfigList{this, "stagerewardconfig"};
  Table<ShootMouse::ShootMouseProductConfig> ShootMouseProductConfigList{this, "shootmouseproductconfig"};
  Table<ShootMouse::ShootMousePackageConfig> ShootMousePackageConfigList{this, "shootmousepackageconfig"};
};
