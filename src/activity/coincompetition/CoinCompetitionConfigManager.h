#pragma once
// The tables of the coin competition. A run may bring its own.

#include "activity/ActivityTables.h"
#include "config/tables/TableLoading.h"

namespace CoinCompetition {

struct Config : TableBase {
  int Id = 0;
  int PreheatTime = 0;  // hours; the first row counts
  FIELDS(Config, Id, PreheatTime)
};

// A level. They are numbered from 1, and those behind the tenth are challenges.
struct Reward : TableBase {
  int Id = 0;
  int Score = 0;  // all the coins that it takes, counted from the start
  ListColumn<int> RewardId, RewardNum;
  int RewardShowIndex = 0;  // the one of its ids that the order strip shows
  FIELDS(Reward, Id, Score, RewardId, RewardNum, RewardShowIndex)

  bool IsChallenge() const { return Id > 10; }
};

}  // namespace CoinCompetition

class CoinCompetitionConfigManager : public TableTrimSingleton<CoinCompetitionConfigManager> {
 public:
  CoinCompetitionConfigManager() : TableTrimSingleton("Configs/Activity/CoinCompetition/coincompetition") {}

  Table<CoinCompetition::Config> CoinCompetitionConfigList{this, "coincompetitionconfig"};
  Table<CoinCompetition::Reward> CoinCompetitionRewardList{this, "coincompetitionreward"};
};
