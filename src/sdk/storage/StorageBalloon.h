#pragma once
// State of the lucky balloon of the merge board, which offers an item for a rewarded video or, every so often, for
// purchase.
#include "sdk/save/Stored.h"

struct StorageBalloon {
  Stored<int> showCount;              // number of balloon shows
  Stored<int> shopID;                 // id of the balloon pack last offered for purchase
  Stored<int> payShowCount;           // purchase offers shown on the day of lastShowTime; 0 on a new local day
  Stored<int> payCount;               // purchases made on the day of lastShowTime; 0 on a new local day
  Stored<std::int64_t> lastShowTime;  // time of the last balloon show
  FIELDS(StorageBalloon, showCount, shopID, payShowCount, payCount, lastShowTime)
};
