#pragma once
// One run of a gift chain: the gifts that came with a bought pack and weren't fetched yet.
#include "sdk/save/Stored.h"

struct StorageGiftChainRun {
  Stored<std::int64_t> endTime;                  // end of the run, server time in milliseconds
  Stored<int> looseGifts;                        // free packs that wait right behind a bought one
  StorageDictionary<int, int> unCollectRewards;  // what is in them; key: id; value: count
  FIELDS(StorageGiftChainRun, endTime, looseGifts, unCollectRewards)
};
