/*
 * Ties the race's tables to their names in the config and deals out robot names from a pool, which
 * is filled from the name table whenever it has run dry.
 */
#include "activity/cityracing/CityRacingConfigManager.h"

#include "config/tables/TableLoading.h"
#include "engine/core/Random.h"

CityRacingConfigManager::CityRacingConfigManager()
    : TableTrimSingleton("Configs/CityRacing/cityracing"),
      CityRacingPreheatConfigList(this, "cityracingpreheatconfig"),
      CityRacingRoundConfigList(this, "cityracingroundconfig"),
      CityRacingRewardConfigList(this, "cityracingrewardconfig"),
      CityRacingRobotConfigList(this, "cityracingrobotconfig"),
      CityRacingRobotNameConfigList(this, "cityracingrobotnameconfig") {}

std::string CityRacingConfigManager::DrawRobotName() {
  if (namesLeft_.empty())
    for (auto& row : CityRacingRobotNameConfigList) namesLeft_.push_back(row.Name);
  // Still empty after the refill means a table without rows, from which nothing can be drawn.
  if (namesLeft_.empty()) return {};
  const auto drawn = namesLeft_.begin() + Random::Range(0, static_cast<int>(namesLeft_.size()));
  // Moved out before the erase, which destroys the element and ends the iterator's validity.
  auto name = std::move(*drawn);
  namesLeft_.erase(drawn);
  return name;
}
