#pragma once
// State of the gift-bag link event.
#include "sdk/storage/StorageGiftChainRun.h"

struct StorageGiftBagLink {
  StorageDictionary<std::string, int> giftBagLinkIds;        // gift-chain group chosen for the activity
  StorageDictionary<std::string, int> giftBagLinkiIndexs;    // index of the current gift in the chain, 0 for the first
  StorageDictionary<std::string, StorageGiftChainRun> runs;  // all three have the activity's storage key
  FIELDS(StorageGiftBagLink, giftBagLinkIds, giftBagLinkiIndexs, runs)
};
