#pragma once
// State of the energy package offer that pops up when the player runs out of energy.
#include "sdk/save/Stored.h"

struct StorageEnergyPackage {
  Stored<int> popTimes;               // offers shown in the current cycle
  Stored<int> onPackPopTimes;         // shows of the offer while it is still running (before its time is up)
  Stored<std::int64_t> lastInCdTime;  // server time in milliseconds at which the current cool-down started
  Stored<bool> isPurchase;            // true once the package has been bought
  FIELDS(StorageEnergyPackage, popTimes, onPackPopTimes, lastInCdTime, isPurchase)
};
