#pragma once
// The tables of the watermelon summer. A run may bring its own.

#include "activity/ActivityTables.h"
#include "config/tables/MergeTables.h"
#include "config/tables/TableLoading.h"

namespace SummerWatermelonThree {

// Only the first row counts.
struct SummerWatermelonThreeConfig : TableBase {
  int Id = 0;
  int LineId = 0;             // the melons
  int LineIdChild = 0;        // the cool treats that merging them gives
  ListColumn<int> InitItems;  // levels of melons, with which a run begins
  // The book's rewards: for both lines, for the melons and for the treats.
  ListColumn<int> RewardIdAll, RewardNumAll, RewardIdMain, RewardNumMain, RewardIdSecond, RewardNumSecond;
  FIELDS(SummerWatermelonThreeConfig, Id, LineId, LineIdChild, InitItems, RewardIdAll, RewardNumAll, RewardIdMain,
         RewardNumMain, RewardIdSecond, RewardNumSecond)
};

// One for each item of the two lines. An item with such a row is never paid out at the end.
struct SummerWatermelonThreeFirstTimeRewardConfig : TableBase {
  int Id = 0;  // the item
  int Level = 0;
  ListColumn<int> RewardId, RewardNum;          // when it first comes onto the board
  int UnlockRewardId = 0, UnlockRewardNum = 0;  // in the book
  FIELDS(SummerWatermelonThreeFirstTimeRewardConfig, Id, Level, RewardId, RewardNum, UnlockRewardId, UnlockRewardNum)
};

struct SummerWatermelonThreeMergeRewardConfig : TableBase {
  int Id = 0;  // the item that a merge has made
  int Level = 0;
  ListColumn<int> RewardId, RewardNum;  // items that fall beside it
  FIELDS(SummerWatermelonThreeMergeRewardConfig, Id, Level, RewardId, RewardNum)
};

struct SummerWatermelonThreePackageConfig : TableBase {
  int Id = 0;
  int Group = 0;  // of players; the first row serves a group without one
  int ShopId = 0;
  ListColumn<int> RewardId, RewardNum;
  ListColumn<int> RewardIdFree, RewardNumFree;  // may be taken once it is bought
  FIELDS(SummerWatermelonThreePackageConfig, Id, Group, ShopId, RewardId, RewardNum, RewardIdFree, RewardNumFree)

  std::vector<ResData> FreeGoods() const { return RewardsOf(RewardIdFree, RewardNumFree); }
};

// The cells at the start, from the lower left.
using BigBoardGridThree = Merge::BoardGrid;

struct OrderRewardThree : TableBase {
  int Id = 0;
  int SlotId = 0;
  ListColumn<int> OrderPriceMax;  // rising; an order belongs to the last one that its difficulty exceeds
  ListColumn<int> RewardCardId, RewardCardNumber;  // for each of these: which melon, and how many
  FIELDS(OrderRewardThree, Id, SlotId, OrderPriceMax, RewardCardId, RewardCardNumber)
};

}  // namespace SummerWatermelonThree

class SummerWatermelonThreeConfigManager : public TableTrimSingleton<SummerWatermelonThreeConfigManager> {
 public:
  SummerWatermelonThreeConfigManager() : TableTrimSingleton("Configs/SummerWatermelonThree/summerwatermelonthree") {}

  Table<SummerWatermelonThree::SummerWatermelonThreeConfig> SummerWatermelonThreeConfigList{
      this, "summerwatermelonthreeconfig"};
  Table<SummerWatermelonThree::SummerWatermelonThreeFirstTimeRewardConfig>
      SummerWatermelonThreeFirstTimeRewardConfigList{this, "summerwatermelonthreefirsttimerewardconfig"};
  Table<SummerWatermelonThree::SummerWatermelonThreeMergeRewardConfig> SummerWatermelonThreeMergeRewardConfigList{
      this, "summerwatermelonthreemergerewardconfig"};
  Table<SummerWatermelonThree::SummerWatermelonThreePackageConfig> SummerWatermelonThreePackageConfigList{
      this, "summerwatermelonthreepackageconfig"};
  Table<SummerWatermelonThree::BigBoardGridThree> BigBoardGridThreeList{this, "bigboardgridthree"};
  Table<SummerWatermelonThree::OrderRewardThree> OrderRewardThreeList{this, "orderrewardthree"};

  const auto& Settings() const { return FirstRowOf(SummerWatermelonThreeConfigList); }
};
