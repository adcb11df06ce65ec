#pragma once
// ExperenceModel is the player's level, and the experience towards the next one.
//   if (ExperenceModel::Instance().GetLevel() >= row.UnlockLevel) ...
// Experience arrives through the wallet. Levels are gained by the level-up window, which
// CurrencyGroupManager::CheckLevelUp opens when one is due.

#include "framework/ResData.h"
#include "framework/Singleton.h"

namespace Merge {
struct Level;
}

class ExperenceModel : public Singleton<ExperenceModel> {
 public:
  int GetLevel() const;  // from 1
  int GetExp() const;
  bool IsMaxLevel() const;
  int GetCurrentLevelTotalExp() const;  // what finishes this level; -1 when there is no next one
  float GetPercentExp() const;          // of that; above 1 while a level is due, 0 when there is no next one
  bool IsCanLevelUp() const;

  const Merge::Level* GetCurrentLevelConfigByLevel(int level) const;
  std::vector<ResData> RewardsForLeaving(int level) const;

  // One level, when it is due: spends its experience and pays its rewards.
  void LevelUp();

 private:
  void Pay(const ResData& reward) const;
};
