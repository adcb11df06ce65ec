#pragma once
// Counters of the offers shown where no rewarded video can play.
#include "sdk/save/Stored.h"

// Counters of one consume-extend place.
struct StorageConsumeExtendRecord {
  Stored<int> playCount;              // uses on the local day of lastPlayTime
  Stored<std::int64_t> lastPlayTime;  // time of the last use
  FIELDS(StorageConsumeExtendRecord, playCount, lastPlayTime)
};

struct StorageConsumeExtend {
  StorageDictionary<std::string, StorageConsumeExtendRecord> consumeRecords;  // key
  FIELDS(StorageConsumeExtend, consumeRecords)
};
