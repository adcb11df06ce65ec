#pragma once
// The tables of the city race. A run may bring its own.

#include "activity/ActivityTables.h"

namespace CityRacing {

enum RobotType { Normal = 1, Limit = 2 };

struct PreheatConfig : TableBase {
  int Id = 0;
  int PreheatTime = 0;  // hours; the first row counts
  FIELDS(PreheatConfig, Id, PreheatTime)
};

// Rounds are numbered from 1, and end before the first number that is missing.
struct RoundConfig : TableBase {
  int Id = 0;
  int MaxScore = 0;                // the stars that fill its bar
  ListColumn<int> RobotConfigId;   // one rival each
  ListColumn<int> RewardConfigId;  // the boxes by place; a place beyond them earns nothing
  FIELDS(RoundConfig, Id, MaxScore, RobotConfigId, RewardConfigId)
};

struct RewardConfig : TableBase {
  int Id = 0;
  ListColumn<int> RewardId, RewardNum;
  FIELDS(RewardConfig, Id, RewardId, RewardNum)
};

struct RobotConfig : TableBase {
  int Id = 0;
  int RobotType = Normal;
  float ScoreGrowSpeed = 0;     // stars a minute
  int AddScoreMinInterval = 0;  // it moves only by more stars than these
  float ScoreLimit = 0;         // a Limit robot never has more than so many times the player's stars
  FIELDS(RobotConfig, Id, RobotType, ScoreGrowSpeed, AddScoreMinInterval, ScoreLimit)
};

struct RobotNameConfig : TableBase {
  int Id = 0;
  std::string Name;
  FIELDS(RobotNameConfig, Id, Name)
};

}  // namespace CityRacing

class CityRacingConfigManager : public TableTrimSingleton<CityRacingConfigManager> {
 public:
  CityRacingConfigManager();

  Table<CityRacing::PreheatConfig> CityRacingPreheatConfigList;
  Table<CityRacing::RoundConfig> CityRacingRoundConfigList;
  Table<CityRacing::RewardConfig> CityRacingRewardConfigList;
  Table<CityRacing::RobotConfig> CityRacingRobotConfigList;
  Table<CityRacing::RobotNameConfig> CityRacingRobotNameConfigList;

  // No name comes twice until all have come, or the tables are loaded again. Empty when the table is.
  std::string DrawRobotName();

 private:
  void Trim() override { namesLeft_.clear(); }

  std::vector<std::string> namesLeft_;
};
