#pragma once
// State of the send-one gift event.
#include "sdk/storage/StorageGiftChainRun.h"

struct StorageGiftBagSendOne {
  StorageDictionary<std::string, int> giftBagSendOneIds;      // gift group chosen for the activity
  StorageDictionary<std::string, int> giftBagSendOneiIndexs;  // current gift of the group
  StorageDictionary<std::string, StorageGiftChainRun> runs;   // all three have the activity's storage key
  FIELDS(StorageGiftBagSendOne, giftBagSendOneIds, giftBagSendOneiIndexs, runs)
};
