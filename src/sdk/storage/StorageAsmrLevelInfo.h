#pragma once
// Progress of one ASMR mini-game level.
#include "sdk/save/Stored.h"

struct StorageAsmrLevelInfo {
  Stored<int> id;           // level id
  Stored<bool> isFinished;  // true once the last step of the level is done
  Stored<bool> isPaid;
  Stored<int> maxComplete;  // best completion in percent, 0 to 100
  StorageList<int> getRewardId;
  Stored<int> passTime;
  Stored<int> enterCount;  // number of times the level has been loaded; raised by one on each load
  Stored<bool> rewardClaimed;
  Stored<int> quitLevelCount;
  FIELDS(StorageAsmrLevelInfo, id, isFinished, isPaid, maxComplete, getRewardId, passTime, enterCount, rewardClaimed,
         quitLevelCount)
};
