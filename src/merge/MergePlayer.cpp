/*
 * Answers the boards' questions about the player straight from the home storage and the global
 * numbers, keeping nothing of its own.
 */
#include "merge/MergePlayer.h"

#include "config/tables/GlobalConfigManager.h"
#include "sdk/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace MergePlayer {

int Level() { return std::max(1, StorageManager::Instance().GetStorage<StorageHome>().level()); }

bool IsUnlocked(const std::string& key) { return Level() >= GlobalConfigManager::Instance().GetNumValue(key); }

int EnergyMultiplier() {
  auto& frenzy = StorageManager::Instance().GetStorage<StorageHome>().energyTorrent;
  // A stored multiplier above 0 wins; without one, an open frenzy counts as 2.
  return frenzy.multiply > 0 ? frenzy.multiply() : frenzy.isOpen ? 2 : 1;
}

}  // namespace MergePlayer
