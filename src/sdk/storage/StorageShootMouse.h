#pragma once
// One shoot-mouse event.
#include "sdk/save/Stored.h"

struct StorageShootMouse {
  Stored<bool> isStart;  // true once the event's start view has been shown
  StorageDictionary<int, int> collectRewards;
  StorageList<int> unSetItems;             // event items waiting to be placed on the event board
  Stored<std::int64_t> startActivityTime;  // start of the event, server time in milliseconds
  Stored<std::int64_t> activityEndTime;    // end of the event window, server time in milliseconds
  Stored<int> dayProductCount;             // read to choose the day's production attenuation
  Stored<int> dayId;                       // day of the last production; a different current day resets dayProductCount
  Stored<int> maxUnlockLevel;              // index into the configured order of the current random line
  Stored<int> level;                       // levels completed
  StorageList<int> claimedItem;            // indexes of the rewards claimed in the current level
  Stored<int> randomLine;                  // id of the randomly chosen reward line of the current level
  Stored<int> stage;                       // index of the current stage reward
  Stored<int> stageStore;  // score collected towards the current stage; raised by one per use of an event item
  FIELDS(StorageShootMouse, isStart, collectRewards, unSetItems, startActivityTime, activityEndTime, dayProductCount,
         dayId, maxUnlockLevel, level, claimedItem, randomLine, stage, stageStore)
};
