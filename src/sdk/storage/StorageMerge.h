#pragma once
// Every merge board, and the items discovered so far.
#include "sdk/save/Stored.h"

// One item on a board, in a bag or in the reward box: element of StorageMergeBoard.items, bags, buildingBags, vipBags
// and rewards.
struct StorageMergeItem {
  Stored<int> id;                        // item id from the merge item table; -1 for an empty cell or slot
  Stored<int> state;                     // cell state
  Stored<int> unlockState;               // state a box takes when it is opened
  Stored<std::uint64_t> productTime;     // server time in seconds of the last production that counted against the store
  Stored<std::uint64_t> timProductTime;  // server time in seconds of the last automatic (timed) production
  Stored<int> productCount;              // productions in the current store cycle
  Stored<int> timeProductCount;          // automatic productions in the current cycle
  Stored<std::uint64_t> openTime;        // server time in seconds when it was placed open
  StorageList<int> productItems;         // produced by itself and waiting inside
  Stored<int> storeMax;                  // productions left in the generator's store
  Stored<int> timeStoreMax;              // automatic productions left in the current cycle
  Stored<std::uint64_t> inCdTime;        // server time in seconds when the current store was filled
  Stored<int> bubbleType;                // kind of bubble the item is in
  Stored<std::uint64_t> activeTime;      // server time in seconds when a timed activation started
  Stored<bool> isPause;                  // true while the item's countdown is paused
  Stored<int> pauseCDTime;               // countdown seconds left at the moment of pausing
  StorageDictionary<int, int> dropIntervalDic;  // productions since each output last dropped; key: output item id
  Stored<int> playRvNum;      // rewarded videos watched to speed this generator up; reset when it produces
  Stored<int> productWheel;   // number of production cycles of the generator, used to tell an exhausted generator
  Stored<int> boosterFactor;  // charges left on a booster item; lowered by one at each use
  Stored<std::uint64_t> bsRefreshTime;  // server time in milliseconds of the day on which bsIndex counts
  Stored<int> bsIndex;                  // number of building speed-ups bought today; selects the next speed-up price
  StorageDictionary<int, int> eatBuildingDic;  // items fed to a building; key: the fed item id
  FIELDS(StorageMergeItem, id, state, unlockState, productTime, timProductTime, productCount, timeProductCount,
         openTime, productItems, storeMax, timeStoreMax, inCdTime, bubbleType, activeTime, isPause, pauseCDTime,
         dropIntervalDic, playRvNum, productWheel, boosterFactor, bsRefreshTime, bsIndex, eatBuildingDic)
};

// One merge board.
struct StorageMergeBoard {
  Stored<int> width;                           // number of columns
  Stored<int> height;                          // number of rows
  StorageList<StorageMergeItem> items;         // the cells; index = column + row * width
  StorageList<StorageMergeItem> bags;          // items stored in the bag, in slot order
  Stored<int> bagCapacity;                     // number of bag slots
  StorageList<StorageMergeItem> buildingBags;  // items stored in the building bag, in slot order
  Stored<int> buildingBagCapacity;             // number of building-bag slots
  StorageList<StorageMergeItem> rewards;    // items waiting in the reward box; the player takes them out onto the board
  StorageDictionary<int, int> mergeCounts;  // number of merges done; key: the id of the merged items
  StorageDictionary<int, int> lineProducts;     // number of items produced per merge chain
  StorageList<StorageMergeItem> vipBags;        // items in the extra (VIP) bag slots
  Stored<int> todayBubbleCount;                 // bubbles created today; reset to 0 on the first bubble of a new day
  Stored<std::uint64_t> lastProductBubbleTime;  // server time in seconds when the last bubble was created
  StorageDictionary<int, int> todayBubbleInfo;  // bubbles created today per item; key: item id
  Stored<std::int64_t> unlimtProductEndTime;    // server time in milliseconds when the unlimited-production period ends
  FIELDS(StorageMergeBoard, width, height, items, bags, bagCapacity, buildingBags, buildingBagCapacity, rewards,
         mergeCounts, lineProducts, vipBags, todayBubbleCount, lastProductBubbleTime, todayBubbleInfo,
         unlimtProductEndTime)
};

// Discovery record of the merge items.
struct StorageMergeUnlockItem {
  StorageList<int> unlockIds;    // ids of the merge items the player has discovered, each once, in order of discovery
  StorageList<int> unlockLines;  // ids of the merge chains (lines) of discovered items, each once
  StorageList<int> galleryAwarded;     // ids of discovered items whose gallery reward has been collected
  StorageDictionary<int, int> getIds;  // items the player has held open on the board at least once
  FIELDS(StorageMergeUnlockItem, unlockIds, unlockLines, galleryAwarded, getIds)
};

struct StorageMerge {
  StorageDictionary<int, StorageMergeBoard> mergeBoards;  // one board record per board
  StorageMergeUnlockItem mergeUnlockItem;                 // items and chains discovered
  FIELDS(StorageMerge, mergeBoards, mergeUnlockItem)
};

extern template const Schema& engine::GetSchema<StorageMerge>();
