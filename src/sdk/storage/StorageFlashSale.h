#pragma once
// State of the shop's flash sale.
#include "sdk/save/Stored.h"
#include "sdk/storage/StorageStoreItem.h"

struct StorageFlashSale {
  Stored<std::uint64_t> refreshTime;            // server time in seconds of the last daily refresh
  Stored<std::uint64_t> diamongs_refresh_time;  // server time in seconds of the last refresh bought with diamonds
  Stored<int> refreshCount_diamonds;            // refreshes bought with diamonds
  Stored<std::uint64_t> rv_refresh_time;  // server time in seconds of the last refresh bought with a rewarded video
  Stored<int> refreshCount_Rv;            // refreshes bought with rewarded videos
  StorageList<StorageStoreItem> items;    // the items on offer
  Stored<int> refreshCount;               // counter of extra refreshes; the daily refresh does not change it
  Stored<int> forceRefresh;               // set to 1 when the sale has been generated once
  Stored<int> totalRefreshCount;          // total number of refreshes
  Stored<int> curConfigGroup;             // configuration group in use
  FIELDS(StorageFlashSale, refreshTime, diamongs_refresh_time, refreshCount_diamonds, rv_refresh_time, refreshCount_Rv,
         items, refreshCount, forceRefresh, totalRefreshCount, curConfigGroup)
};
