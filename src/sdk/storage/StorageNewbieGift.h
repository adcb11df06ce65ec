#pragma once
// The newbie gift pack offer.
#include "sdk/save/Stored.h"

struct StorageNewbieGift {
  Stored<int> popTimes;                // number of times the pack was shown
  Stored<std::int64_t> lastPopUpTime;  // device time in milliseconds of the last showing
  Stored<bool> isFinish;               // true once a pack item was bought or the pack's time ran out
  Stored<std::int64_t> startTime;      // device time in seconds of the first showing
  Stored<std::int64_t> finishTime;     // device time in seconds when the pack finished (bought or expired)
  StorageList<int> gotShopItem;        // shop ids bought from the pack, each once
  Stored<int> curConfigGroup;
  Stored<std::int64_t> lastGotRewardTime;
  FIELDS(StorageNewbieGift, popTimes, lastPopUpTime, isFinish, startTime, finishTime, gotShopItem, curConfigGroup,
         lastGotRewardTime)
};
