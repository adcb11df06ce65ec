#pragma once
// State of the daily pack offer.
#include "sdk/save/Stored.h"

// One pack of the day.
struct StorageDailyPackItem {
  StorageList<int> id;     // item or resource ids of the pack's contents, parallel to count
  StorageList<int> count;  // counts of the pack's contents
  Stored<int> shopid;      // shop id under which the pack is sold
  Stored<float> labelNum;  // label number shown on the pack, from the package configuration
  Stored<int> packId;      // id of the pack level configuration the pack came from
  Stored<int> packInfoId;  // id of the package configuration
  Stored<int> discount;
  FIELDS(StorageDailyPackItem, id, count, shopid, labelNum, packId, packInfoId, discount)
};

struct StorageDailyPack {
  Stored<int> popTimes;                // times the pack popup has been shown on the UTC day of lastPopUpTime
  Stored<std::int64_t> lastPopUpTime;  // time of the last popup in milliseconds (local clock)
  Stored<bool> isFinish;               // true once every pack of the day has been bought; false after a refresh
  Stored<std::int64_t> startTime;      // time of the last refresh in seconds (local clock)
  StorageList<int> gotShopItem;        // shop ids of the packs bought since the last refresh
  Stored<int> currentTaskRecouseID;
  Stored<int> curConfigGroup;
  Stored<int> lastPriceChange;
  Stored<int> lastDisCountChange;
  Stored<std::int64_t> lastPayTime;
  Stored<int> payTime;
  Stored<int> currentPrice;  // index into the levels of the price group
  Stored<int> currentDisCount;
  Stored<int> currentType;
  Stored<int> unPayDays;
  StorageList<StorageDailyPackItem> packInfo;  // the packs of the day
  Stored<bool> isInit;
  Stored<bool> buyFlag;  // true once a pack has been bought
  FIELDS(StorageDailyPack, popTimes, lastPopUpTime, isFinish, startTime, gotShopItem, currentTaskRecouseID,
         curConfigGroup, lastPriceChange, lastDisCountChange, lastPayTime, payTime, currentPrice, currentDisCount,
         currentType, unPayDays, packInfo, isInit, buyFlag)
};
