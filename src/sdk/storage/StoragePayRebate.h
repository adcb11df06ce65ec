#pragma once
// The local pay rebate offer, a reward that can be claimed after a purchase made within its time window.
#include "sdk/save/Stored.h"

struct StoragePayRebate {
  Stored<bool> isCliam;  // true once the rebate was claimed
  Stored<bool> isAutoPop;
  Stored<bool> isPurchase;        // true once a purchase was made while the rebate ran
  Stored<std::uint64_t> endTime;  // server time in milliseconds when the rebate ends
  FIELDS(StoragePayRebate, isCliam, isAutoPop, isPurchase, endTime)
};
