#pragma once
// The pig sale of the shop.
#include "sdk/save/Stored.h"
#include "sdk/storage/StorageStoreItem.h"

struct StoragePigSale {
  Stored<std::uint64_t> refreshTime;    // server time in seconds of the last refresh of the pig sale
  StorageList<StorageStoreItem> items;  // items of the current pig sale
  Stored<int> forceRefresh;       // set to 1 at the first generation; while it is 0, asking for the sale regenerates it
  Stored<int> totalRefreshCount;  // number of times the pig sale was generated
  Stored<int> curConfigGroup;
  FIELDS(StoragePigSale, refreshTime, items, forceRefresh, totalRefreshCount, curConfigGroup)
};
