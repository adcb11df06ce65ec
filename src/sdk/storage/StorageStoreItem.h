#pragma once
// Purchases of one item of the shop or of a sale.
#include "sdk/save/Stored.h"

struct StorageStoreItem {
  Stored<std::int64_t> buyTime;
  Stored<int> buyCount;   // purchases of the item (today, for the daily shop items)
  Stored<int> itemId;     // merge item sold (sale lists)
  Stored<int> price;      // base price of a sale item
  Stored<int> priceAdd;   // price rise accumulated today
  Stored<int> rvWatched;  // rewarded videos watched for the item today or towards a video-priced sale item
  Stored<int> site;
  Stored<int> canBuyCount;     // how many times a sale item can be bought
  Stored<int> priceType;       // price kind of a sale item
  StorageList<int> priceIdex;  // price percentages of a pig-sale item by purchase number; past its end the price is 0
  Stored<int> totalBuyCount;
  FIELDS(StorageStoreItem, buyTime, buyCount, itemId, price, priceAdd, rvWatched, site, canBuyCount, priceType,
         priceIdex, totalBuyCount)
};
