#pragma once
// The open orders and what their creators remember.
#include "sdk/save/Stored.h"

// One order: element of StorageOrder.orders while open, and value of StorageOrder.lastFinishOrder once finished.
struct StorageOrderItem {
  Stored<std::string> id;            // "Key_", a serial number and the configured id
  Stored<std::string> orgId;         // configured order id as text; empty when the configured id is below 1
  Stored<int> slot;                  // order slot
  Stored<int> headId;                // portrait shown with the order
  Stored<int> type;                  // order type
  StorageList<int> needItemIds;      // item ids the order asks for, one entry per required item
  StorageList<int> needItemNums;     // count per entry of needItemIds (1 for generated orders)
  StorageList<int> rewardIds;        // reward resource ids; when the creator gives none, one coin reward (102)
  StorageList<int> rewardNums;       // reward counts per entry of rewardIds
  StorageList<int> extraRewardIds;   // extra reward resource ids, paid with the rewards (shown on limited-time orders)
  StorageList<int> extraRewardNums;  // counts per entry of extraRewardIds
  Stored<int> dogCookiesNum;         // points of the conch-music event
  FIELDS(StorageOrderItem, id, orgId, slot, headId, type, needItemIds, needItemNums, rewardIds, rewardNums,
         extraRewardIds, extraRewardNums, dogCookiesNum)
};

struct StorageOrder {
  Stored<int> onlyId;    // serial number of orders; raised by one for each new order, and part of its id
  Stored<int> fixIndex;  // index of the next fixed order in the fixed-order table
  StorageDictionary<std::string, std::int64_t> orderRefreshTime;  // waiting starts of the order creators
  StorageDictionary<int, StorageOrderItem> lastFinishOrder;       // last order finished in each slot; key: slot number
  Stored<int> finishOrderCount;                                   // orders finished so far; sent with analytics events
  StorageDictionary<std::string, std::string> finishOrderIds;     // configured orders already finished
  StorageList<StorageOrderItem> orders;                           // open orders, in creation order
  FIELDS(StorageOrder, onlyId, fixIndex, orderRefreshTime, lastFinishOrder, finishOrderCount, finishOrderIds, orders)
};

extern template const Schema& engine::GetSchema<StorageOrder>();
