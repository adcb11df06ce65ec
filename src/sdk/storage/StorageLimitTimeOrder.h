#pragma once
// The limited-time order event.
#include "sdk/save/Stored.h"

struct StorageLimitTimeOrder {
  Stored<std::string> activityId;          // id of the event this record belongs to
  Stored<bool> isJoin;                     // true once the player has joined the event from its join popup
  Stored<std::int64_t> startActivityTime;  // start of the event, server time in milliseconds
  Stored<std::int64_t> activityEndTime;    // end of the event window, server time in milliseconds
  Stored<std::int64_t> joinStartTime;      // server time in milliseconds when the player joined
  Stored<std::int64_t> joinEndTime;        // end of the joined period
  Stored<std::string> orderConfig;
  Stored<int> orderId;  // configured order id of the event's order; 0 when none
  FIELDS(StorageLimitTimeOrder, activityId, isJoin, startActivityTime, activityEndTime, joinStartTime, joinEndTime,
         orderConfig, orderId)
};
