#pragma once
// An order is a villager's wish: up to three items, for coins. Each open order stands in a slot of its own.

#include "framework/ResData.h"
#include "sdk/storage/StorageOrder.h"

using OrderPtr = std::shared_ptr<StorageOrderItem>;
using OrderList = std::vector<OrderPtr>;

namespace SlotType {
enum Id {
  Slot1 = 1,
  Slot2,
  Slot3,
  Slot4,
  Slot5,
  Slot6,
  Slot7,
  LimitTime = 50,
  LimitLine = 55,
  CrazeOrder = 60,
  Special = 100
};
}

// The values are those of the table "orderrandom" and of saved orders.
namespace OrderType {
enum Id {
  None = -1,
  Fix = 0,
  Random1 = 1,
  Random2 = 5,
  Random3 = 6,
  Random4 = 7,
  Random5 = 10,
  Random6 = 15,  // asks for what the player has piled up
  Free = 30,     // asks for something that is on the board already
  LimitTime = 50,
  LimitLine = 55,
  CrazeOrder = 60,
};
}

// What a creator wants of a new order.
struct OrderDraft {
  int orgId = -1;  // the row that it comes from
  std::vector<int> needs;
  int type = OrderType::None, slot = 0;
  int headId = 0;                // 0: a villager who isn't waiting already
  std::vector<ResData> rewards;  // none: the price of the items, in coins
  std::vector<ResData> extraRewards;
  int coinFactor = 0;  // percent of that price; 0 leaves it as it is
};

// How far the main board and its bags meet an order.
struct OrderProgress {
  struct Need {
    int id, count;
    int have;  // what the needs before it have left
    bool IsMet() const { return have >= count; }
  };
  std::vector<Need> needs;
  std::vector<int> fromBag;  // the items that the board can't give, one entry for each
  bool isComplete = false;
  bool isBegun = false;  // at least one need is met
};
