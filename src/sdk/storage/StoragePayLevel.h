#pragma once
// The player's payer level, which selects offers.
#include "sdk/save/Stored.h"

struct StoragePayLevel {
  Stored<int> dayId;              // day number at the last update of the payer level
  Stored<int> payLevel;           // current payer level (a row of the pay-level table)
  Stored<int> continuePayDays;    // consecutive past days with a purchase
  Stored<int> continueUnPayDays;  // consecutive past days without a purchase
  Stored<float> curDayPayValue;   // sum of the prices paid on the current day; cleared at each day change
  Stored<bool> hasPay;            // true once the player has made any purchase with a price above 0
  Stored<int> groupId;            // group of the pay-level global configuration
  FIELDS(StoragePayLevel, dayId, payLevel, continuePayDays, continueUnPayDays, curDayPayValue, hasPay, groupId)
};
