#pragma once
// The treasure hunt.
#include "sdk/save/Stored.h"

struct StorageTreasureHunt {
  Stored<std::string> activityId;  // id of the event this record belongs to
  Stored<bool> isStart;            // true once the player has started the event
  Stored<int> energyCost;          // energy spent on the board since the last hammer grant
  Stored<int> hammer;              // hammers owned; each break costs one
  Stored<int> level;               // index of the current level; raised by one when a level is cleared
  Stored<int> storeLevel;
  Stored<int> breakCount;         // breaks done in the current level; 0 at each new level
  StorageList<int> breakItems;    // cell indexes broken in the current level; cleared at each new level
  StorageList<int> randomReward;  // indexes of the level's random rewards already given; cleared at each new level
  Stored<bool> isFinish;          // true once the last configured level has been cleared
  Stored<int> taskHummer;         // number of hammer grants earned by spending energy
  FIELDS(StorageTreasureHunt, activityId, isStart, energyCost, hammer, level, storeLevel, breakCount, breakItems,
         randomReward, isFinish, taskHummer)
};
