#pragma once
// Cool-down stamps of the cool-down manager.
#include "sdk/save/Stored.h"

struct StorageCoolTime {
  StorageDictionary<std::string, std::int64_t> otherDay;      // stamps that cool until their day is over
  StorageDictionary<std::string, std::int64_t> lossTime;      // stamps that cool for their intervalTime
  StorageDictionary<std::string, std::int64_t> intervalTime;  // milliseconds
  FIELDS(StorageCoolTime, otherDay, lossTime, intervalTime)
};
