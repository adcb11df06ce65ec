#pragma once
// The limited order line event.
#include "sdk/save/Stored.h"

struct StorageLimitOrderLine {
  Stored<std::string> activityId;          // id of the event this record belongs to
  Stored<bool> isJoin;                     // true once the player has joined the event from its join popup
  Stored<std::int64_t> startActivityTime;  // start of the event, server time in milliseconds
  Stored<std::int64_t> activityEndTime;    // end of the event window, server time in milliseconds
  Stored<std::int64_t> joinStartTime;      // server time in milliseconds when the player joined
  Stored<std::int64_t> joinEndTime;        // end of the joined period
  Stored<std::string> orderConfig;
  Stored<int> orderId;      // configured order id of the line's current order; 0 when none
  Stored<int> animNum;      // number of completed orders already shown by the progress animation
  Stored<int> completeNum;  // orders of the line completed
  Stored<int> groupId;      // configuration group of the line, chosen when the player joins
  FIELDS(StorageLimitOrderLine, activityId, isJoin, startActivityTime, activityEndTime, joinStartTime, joinEndTime,
         orderConfig, orderId, animNum, completeNum, groupId)
};
