#pragma once
// One card-collection activity.
#include "sdk/save/Stored.h"

struct StorageCardCollectionActivity {
  Stored<std::string> activityId;        // the activity id (also the map key)
  Stored<bool> isStart;                  // false when created; true once the activity's start popup has been shown
  Stored<std::int64_t> startTime;        // start of the activity when the record is created
  Stored<std::int64_t> endTime;          // end of the activity when the record is created
  Stored<int> themeId;                   // theme of the activity
  Stored<std::int64_t> freeWeightTime1;  // the weights of card drops change then
  FIELDS(StorageCardCollectionActivity, activityId, isStart, startTime, endTime, themeId, freeWeightTime1)
};
