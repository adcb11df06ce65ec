/*
 * Keeps plain saved values for a mystery gift, with no logic of its own; FIELDS names every member
 * again, so both lists must change together.
 */
#pragma once
// A mystery gift.
#include "sdk/save/Stored.h"

struct StorageMysteryGift {
  Stored<int> mySteryPayShowCount;
  Stored<int> mySteryPayCount;
  Stored<int> mysteryGiftShowLimitCount;
  Stored<std::int64_t> mySteryLastShowTime;
  Stored<int> mySteryGiftShopID;
  Stored<int> mysteryGiftCompTaskCount;
  Stored<int> mysteryGiftShowCount;
  FIELDS(StorageMysteryGift, mySteryPayShowCount, mySteryPayCount, mysteryGiftShowLimitCount, mySteryLastShowTime,
         mySteryGiftShopID, mysteryGiftCompTaskCount, mysteryGiftShowCount)
};
