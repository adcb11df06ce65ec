#pragma once
// An ice-breaking pack.
#include "sdk/save/Stored.h"

struct StorageIceBreakPack {
  Stored<int> popTimes;                // number of times the pack was shown
  Stored<std::int64_t> lastPopUpTime;  // device time in milliseconds of the last showing
  Stored<bool> isFinish;               // true once a pack item was bought or the pack's time ran out
  Stored<std::int64_t> startTime;      // device time in seconds of the first showing
  StorageList<int> gotShopItem;        // shop ids bought from the pack, each once
  Stored<int> curConfigGroup;          // configuration group of the pack, chosen by the ad configuration when still 0
  Stored<int> curShowIndex;
  Stored<std::int64_t> finishTime;  // device time in seconds when the pack finished (bought or expired)
  FIELDS(StorageIceBreakPack, popTimes, lastPopUpTime, isFinish, startTime, gotShopItem, curConfigGroup, curShowIndex,
         finishTime)
};
