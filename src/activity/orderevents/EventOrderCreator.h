#pragma once
// EventOrderCreator makes the orders of the order events: an item for each range of difficulty, drawn evenly from what
// the player can make. A range without such an item is widened upwards, then downwards.
//   constexpr EventOrderCreator kCreator{.type = OrderType::LimitLine};
//   kCreator.Create(row.Id, kCreator.DrawNeeds(row.MinDifficulty, row.MaxDifficulty));

#include "orders/Order.h"

struct EventOrderCreator {
  static constexpr int kNeighbour = 0, kGuest = 1;  // "Type" of the table "orderhead"

  OrderType::Id type;  // also its slot
  int headType = kNeighbour;
  bool takesAnyAtLast = false;  // the last try has no upper bound either

  // A range for which nothing is found is left out.
  std::vector<int> DrawNeeds(const std::vector<int>& mins, const std::vector<int>& maxes) const;
  // None without needs: it would pay for nothing.
  OrderPtr Create(int orgId, std::vector<int> needs, std::vector<ResData> extraRewards = {}, int coinFactor = 0) const;
  static bool WasMade(int orgId);  // that row's order is open, or was handed in
};
