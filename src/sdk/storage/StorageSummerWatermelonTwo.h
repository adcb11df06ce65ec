#pragma once
// One summer-watermelon event.
#include "sdk/save/Stored.h"

struct StorageSummerWatermelonTwo {
  Stored<bool> isStart;                          // true once the event's start view has been shown
  Stored<int> maxUnlockLevel;                    // highest item level reached on the event boards
  StorageList<int> unSetRewards;                 // reward item ids earned and not yet paid
  StorageDictionary<int, int> unCollectRewards;  // rewards to pay after the event; key: reward item id; value: count
  StorageList<int> unSetItems;                   // event items waiting to be placed on the event boards
  Stored<std::int64_t> startActivityTime;        // start of the event, server time in milliseconds
  Stored<std::int64_t> activityEndTime;          // end of the event window, server time in milliseconds
  StorageDictionary<int, int> buyPackageShopIdDictionary;
  Stored<int> dayProductCount;
  Stored<int> dayId;
  StorageDictionary<int, bool> packageEnableStateDictionary;
  Stored<bool> isShowEnd;  // true once the end-of-event popup was shown or the remaining rewards were collected
  Stored<bool> isOpenBigBoard;
  StorageDictionary<int, bool> claimedFirstRwards;  // first-time rewards already claimed; key: item id; value: true
  StorageList<int> mergeItems;       // item ids of the first-time reward table, entered when the record is created
  Stored<std::int64_t> giftBuyTime;  // only the debug tools set it (to the server time minus one day)
  Stored<int> giftBuyNum;
  Stored<int> oneByOneIndex;
  Stored<bool> isABTest;               // set when the record is created
  StorageList<int> noRecycleItems;     // item ids the end-of-event collection does not recycle
  Stored<int> giftStatus;              // number of event packages bought (raised by one per package reward)
  Stored<bool> haveCliamMainReward;    // true once the reward of the main item line was claimed
  Stored<bool> haveCliamSecondReward;  // true once the reward of the second item line was claimed
  Stored<bool> haveCliamAllReward;     // true once the all-lines reward was claimed
  Stored<int> group;  // configuration group; set to 1 the first time the event initialises (while still 0)
  FIELDS(StorageSummerWatermelonTwo, isStart, maxUnlockLevel, unSetRewards, unCollectRewards, unSetItems,
         startActivityTime, activityEndTime, buyPackageShopIdDictionary, dayProductCount, dayId,
         packageEnableStateDictionary, isShowEnd, isOpenBigBoard, claimedFirstRwards, mergeItems, giftBuyTime,
         giftBuyNum, oneByOneIndex, isABTest, noRecycleItems, giftStatus, haveCliamMainReward, haveCliamSecondReward,
         haveCliamAllReward, group)
};
