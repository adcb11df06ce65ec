#pragma once
// The rules of a pass's levels and boxes. They ask its record alone, which has its own copy of both, and so serve a
// pass that ended long ago as they do the running one.
//   if (BattlePassUtils::CanClaim(pass, *pass.reward[0], Line::Free)) ...

#include "activity/ActivityEntityBase.h"
#include "sdk/storage/StorageBattlePass.h"

class BattlePassConfigManager;

namespace BattlePassUtils {

using Pass = StorageBattlePass;
using Level = StorageBattlePassRewardConfig;
enum class Line { Free, Buyers };  // each level has a reward on both

// Gives the record what it lacks of levels and boxes. What it has stays, whatever the tables say now.
void CopyTables(Pass& pass, const BattlePassConfigManager& tables);

// --- Levels ---
int LevelAt(const Pass& pass, int score);  // how many that score reaches
inline int LevelOf(const Pass& pass) { return LevelAt(pass, pass.activityScore); }
// The way to the next level, whose id is its stage; none when that score reaches all of them.
std::optional<Progress> WayToLevel(const Pass& pass, int score);
int ScoreAfterSkip(const Pass& pass, int levels);  // past the last level, a box counts as one
int WithBonus(const Pass& pass, int points);

std::vector<ResData> RewardsOf(const Level& level, Line line);
bool IsClaimed(const Level& level, Line line);
bool CanClaim(const Pass& pass, const Level& level, Line line);
void MarkClaimed(Level& level, Line line);

// --- The boxes that a buyer fills after the last level ---
bool LoopRewardIsOpened(const Pass& pass);       // it is bought, and each of its boxes has a price and something in it
Progress WayToBox(const Pass& pass, int score);  // to the first unopened one; more than full while that waits
int BoxesReady(const Pass& pass);
// Boxes count from 0, and take their contents from the list in turn. The pass has to have some.
std::vector<ResData> BoxNumber(const Pass& pass, int number);
std::vector<ResData> GetCurLoopRewards(const Pass& pass);  // of the first unopened one

// --- All that waits ---
int CanGetRewardCount(const Pass& pass);            // rewards of levels, and boxes
std::vector<ResData> Due(const Pass& pass);         // level by level, then the boxes
std::vector<ResData> DueToBuyer(const Pass& pass);  // if it were bought
std::vector<ResData> TakeDue(Pass& pass);           // marks it as paid

}  // namespace BattlePassUtils
