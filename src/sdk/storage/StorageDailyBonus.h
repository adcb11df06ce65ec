#pragma once
// State of the seven-day sign-in bonus.
#include "sdk/save/Stored.h"

struct StorageDailyBonus {
  Stored<int> lastLoginDay;               // day number (local clock) of the last consecutive-login check
  Stored<int> consecutiveLoginDays;       // consecutive days with a login
  Stored<int> lastClaimDailyBonusDay;     // day number of the last claim, from server time
  Stored<int> totalClaimDailyBonusDay;    // total number of bonus claims, raised by 1 per claim
  Stored<int> alreadyClaimDailyBonusDay;  // claims in the current seven-day cycle
  FIELDS(StorageDailyBonus, lastLoginDay, consecutiveLoginDays, lastClaimDailyBonusDay, totalClaimDailyBonusDay,
         alreadyClaimDailyBonusDay)
};
