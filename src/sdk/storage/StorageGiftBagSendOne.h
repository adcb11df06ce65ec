#pragma once
// State of the send-one gift event.
#include "sdk/save/Stored.h"

struct StorageGiftBagSendOne {
  StorageDictionary<std::string, int> giftBagSendOneIds;      // gift group chosen for the activity
  StorageDictionary<std::string, int> giftBagSendOneiIndexs;  // current gift of the group
  FIELDS(StorageGiftBagSendOne, giftBagSendOneIds, giftBagSendOneiIndexs)
};
