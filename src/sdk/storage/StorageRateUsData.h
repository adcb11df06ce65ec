#pragma once
// Timing of the rate-us popup.
#include "sdk/save/Stored.h"

struct StorageRateUsData {
  Stored<std::int64_t> lastPopiOSTime;
  Stored<int> popTimesiOS;
  Stored<std::int64_t> lastPopUpTime;  // device time in milliseconds when the rate-us popup was last shown
  FIELDS(StorageRateUsData, lastPopiOSTime, popTimesiOS, lastPopUpTime)
};
