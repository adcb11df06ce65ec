#pragma once
// State of the craze-order event.
#include "sdk/save/Stored.h"

struct StorageCrazeOrder {
  Stored<std::string> activityId;  // id of the activity this record belongs to
  Stored<bool> isJoin;             // true while the player has joined; set when joining, cleared when the event resets
  Stored<std::int64_t> startActivityTime;  // start of the activity
  Stored<std::int64_t> activityEndTime;    // end of the activity
  Stored<std::int64_t> joinStartTime;      // server time of joining; 0 after a reset
  Stored<std::int64_t> joinEndTime;        // end of the joined period
  Stored<int> animStage;    // completed-order count up to which the main window's progress bar has been animated
  Stored<int> stage;        // current stage; 1 when joining, 0 after a reset
  Stored<int> completeNum;  // orders completed in the current stage; 0 after a reset
  Stored<int> groupId;      // level group chosen for the player when joining; 0 after a reset
  FIELDS(StorageCrazeOrder, activityId, isJoin, startActivityTime, activityEndTime, joinStartTime, joinEndTime,
         animStage, stage, completeNum, groupId)
};
