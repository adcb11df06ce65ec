#pragma once
// The rules of one round of the city race: the player and some robots fill the same bar of stars, and the player's
// place at the moment of filling it chooses the box. The ranking follows from the record alone, so it is the same after
// a restart and weeks later.

#include "framework/ResData.h"
#include "sdk/storage/StorageCityRacing.h"

struct CityRacingPlayer {
  std::size_t seat = 0;  // 0 is the player; the robots follow in the order of their list
  int stars = 0;
  std::uint64_t updateTime = 0;  // of two with equal stars the earlier is ahead

  bool IsMe() const { return seat == 0; }
};

namespace CityRacingUtils {

using Round = StorageCityRacingRound;

// With its robots, and not started. None when the table has no round of this number.
std::shared_ptr<Round> NewRound(int number, std::int64_t endTime);
std::string GetRoundString(const Round& round);  // "2/5"

void CollectStar(Round& round, int count);  // a full bar puts the box of the player's place into the record
void UpdateAll(Round& round);               // the robots catch up with the clock
inline bool IsFull(const Round& round) { return round.score >= round.maxScore; }

std::vector<CityRacingPlayer> Players(const Round& round);  // the best first
int MyRank(const Round& round);                             // from 1
std::vector<ResData> GetRewardsByRank(const Round& round, int rank);

}  // namespace CityRacingUtils
