#pragma once
// State of the gift-bag link event.
#include "sdk/save/Stored.h"

struct StorageGiftBagLink {
  StorageDictionary<std::string, int> giftBagLinkIds;      // gift-chain group chosen for the activity
  StorageDictionary<std::string, int> giftBagLinkiIndexs;  // index of the current gift in the chain, 0 for the first
  FIELDS(StorageGiftBagLink, giftBagLinkIds, giftBagLinkiIndexs)
};
