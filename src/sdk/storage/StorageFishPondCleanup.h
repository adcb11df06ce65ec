#pragma once
// One fish-pond cleanup event.
#include "sdk/save/Stored.h"

// One cell of a fish-pond board.
struct StorageFishPondCleanupBoardItem {
  Stored<int> id;     // item id of the cell, from the board configuration
  Stored<int> state;  // cell state
  FIELDS(StorageFishPondCleanupBoardItem, id, state)
};

// One board of the fish-pond cleanup.
struct StorageFishPondCleanupBoard {
  StorageList<StorageFishPondCleanupBoardItem> items;  // the board's cells in configuration order
  Stored<bool> isReveal;                               // true once the board has been revealed
  Stored<bool> isStart;                                // true once the board has been started (unlocked)
  FIELDS(StorageFishPondCleanupBoard, items, isReveal, isStart)
};

struct StorageFishPondCleanup {
  Stored<int> level;  // index of the current board; raised by one when a board is finished
  StorageList<StorageFishPondCleanupBoard> boards;  // the event's boards, one per configured level, in level order
  Stored<bool> isShowStart;                         // true once the start popup has been shown
  Stored<bool> isActivityEnd;                       // true once the event has been ended
  Stored<std::int64_t> endTime;                     // end of the event
  Stored<int> packBuyCount;                         // number of the event's packs bought; raised by one per purchase
  FIELDS(StorageFishPondCleanup, level, boards, isShowStart, isActivityEnd, endTime, packBuyCount)
};
