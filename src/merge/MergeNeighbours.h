#pragma once
// MergeNeighbours are what the boards ask of the features built on top of them, and what they tell them. Each feature
// fills in its own when it is registered; until then every question is answered with no.
//   MergeNeighbours::isOrdered = [](int item) { return BaseOrderManager::Instance().IsOrderRequirementItem(item); };

#include "engine/Callback.h"

struct MergeTap {
  int index = 0;  // of the tapped generator
  int producerId = 0;
  int boardId = 0;
  int doubleEnergyTimes = 0;  // the energy frenzy: 0, 1 for x2, 2 for x4
  bool ignoreUse = false;     // a feature has put its own item on the tapped cell
};

namespace MergeNeighbours {

// --- Orders ---
inline Callback<bool(int item)> isOrdered;
inline Callback<bool(int item)> isOrderComplete;  // an order for it could be handed in now
inline Callback<bool(int order)> isOrderFinished;

// --- Live events ---
inline Event<MergeTap&> onPaidTap;  // a product was paid with energy

}  // namespace MergeNeighbours
