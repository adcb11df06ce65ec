#pragma once
// CreatorCommon draws what an order asks for: items that the player can make, above all those of chains that no other
// order wants and that lie a step beyond what is on the board. Live events draw their orders from the same lists.
//   auto easy = CreatorCommon::FilterAvailableItems(CreatorCommon::GetAvailableItems(slot), {.max = 8}, slot);

#include "orders/Order.h"
#include "orders/OrderTables.h"

namespace CreatorCommon {

struct AvailableItem {
  int id;
  std::int64_t weight;
};
using AvailableItems = std::vector<AvailableItem>;

// Without what open orders ask for, and what the slot's last order did.
AvailableItems GetAvailableItems(int slot);
// With what open orders ask for, and with the table's plain weights.
AvailableItems GetDefaultAvailableItems(int slot);

struct Difficulty {
  int min = -1, max = -1;  // below 0: any
  std::vector<int> withoutLines;
};
// When none fits, the default items are tried, with an upper bound that grows to two and a half times its own.
AvailableItems FilterAvailableItems(const AvailableItems& items, Difficulty range, int slot);
int RandomAvailableItemId(const AvailableItems& items);  // by weight; -1 from none

// One to three items, within the filter of the player's level. None when the tables allow nothing.
OrderPtr TryCreateOrder(const Order::OrderRandom& kind, int slot);

std::map<int, int> GetCurrentOrderItemMap();  // how often open orders ask for each item

}  // namespace CreatorCommon
