#pragma once
// The tables of the pond cleanup. A run may bring its own.

#include "activity/ActivityTables.h"
#include "config/tables/TableLoading.h"

namespace FishPondCleanup {

// A row for each board. The window shows the first of each kind of reward.
struct Config : TableBase {
  int Id = 0;
  int Level = 0;                              // 0, 1, 2 ... in the order of the rows
  ListColumn<int> RowReward, RowRewardCount;  // for each row and each column
  ListColumn<int> DiagonalsReward, DiagonalsRewardCount;
  ListColumn<int> FullReward, FullRewardCount;
  ListColumn<int> UnlockConsume;  // the second number is the board's price in diamonds; without one it is free
  FIELDS(Config, Id, Level, RowReward, RowRewardCount, DiagonalsReward, DiagonalsRewardCount, FullReward,
         FullRewardCount, UnlockConsume)
};

// A row for each cell, 25 for a board.
struct Board : TableBase {
  int Id = 0;
  int Index = 0;  // 0 to 24, row by row from the upper left
  int ItemId = 0;
  int Level = 0;
  ListColumn<int> UnlockReward, UnlockRewardCount;
  int Fishpondtoken = 0;  // its price without the item
  FIELDS(Board, Id, Index, ItemId, Level, UnlockReward, UnlockRewardCount, Fishpondtoken)
};

}  // namespace FishPondCleanup

class FishPondCleanupConfigManager : public TableTrimSingleton<FishPondCleanupConfigManager> {
 public:
  FishPondCleanupConfigManager() : TableTrimSingleton("Configs/FishPondCleanup/FishPondCleanup") {}

  Table<FishPondCleanup::Config> FishPondCleanupConfigList{this, "fishpondcleanupconfig"};
  Table<FishPondCleanup::Board> FishPondCleanupBoardList{this, "fishpondcleanupboard"};
};
