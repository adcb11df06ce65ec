#pragma once
// The tables of the coin rush. A run may bring its own.

#include "activity/ActivityTables.h"
#include "config/tables/TableLoading.h"

namespace CoinCollect {

enum TaskTargetType { Add, Consume, Special };
enum SpecialCollectType { GetCoin = -3, FlashSale, Bubble };  // only coins are counted

struct TaskConfig : TableBase {
  int Id = 0;
  int CollectType = 0;  // a resource, or a SpecialCollectType
  int TargetType = 0;   // a TaskTargetType
  int CollectCount = 0;
  ListColumn<int> RewardId, RewardNum;  // the task's card shows the first
  std::string LabelText;                // a text key; "{0}" is the count
  FIELDS(TaskConfig, Id, CollectType, TargetType, CollectCount, RewardId, RewardNum, LabelText)
};

// Of this table and the next, only the first row counts.
struct PreheatConfig : TableBase {
  int Id = 0;
  int PreheatTime = 0;  // hours
  FIELDS(PreheatConfig, Id, PreheatTime)
};

struct LastRewardConfig : TableBase {
  int Id = 0;
  std::string Name;
  ListColumn<int> RewardId, RewardNum;
  FIELDS(LastRewardConfig, Id, Name, RewardId, RewardNum)
};

}  // namespace CoinCollect

class CoinCollectConfigManager : public TableTrimSingleton<CoinCollectConfigManager> {
 public:
  CoinCollectConfigManager() : TableTrimSingleton("Configs/CoinCollect/coincollect") {}

  Table<CoinCollect::TaskConfig> CoinCollectTaskConfigList{this, "coincollecttaskconfig"};
  Table<CoinCollect::PreheatConfig> PreheatConfigList{this, "preheatconfig"};
  Table<CoinCollect::LastRewardConfig> LastRewardConfigList{this, "lastrewardconfig"};
};
