#pragma once
// Daily plays of the lucky balloon on the merge board.
#include "sdk/save/Stored.h"

struct StorageLuckBallRecord {
  Stored<int> playCount;              // lucky-balloon plays today, compared with the configured daily limit of plays
  Stored<std::int64_t> lastPlayTime;  // device time in milliseconds of the last play
  FIELDS(StorageLuckBallRecord, playCount, lastPlayTime)
};
