#pragma once
// The multiple gift offer of an event.
#include "sdk/save/Stored.h"

struct StorageThreeGift {
  Stored<std::string> activityId;  // id of the event this record belongs to
  Stored<bool> isPurchase;         // true once the gift was bought during the event
  Stored<int> groupId;             // configuration group of the gift
  FIELDS(StorageThreeGift, activityId, isPurchase, groupId)
};
