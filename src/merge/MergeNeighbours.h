#pragma once
// MergeNeighbours are what the boards ask of the features built on top of them, and what they tell them. Each feature
// fills in its own when it is registered; until then every question is answered with no.
//   MergeNeighbours::Instance().isOrdered = [](int item) { return Orders().IsOrderRequirementItem(item); };

#include "engine/core/Math.h"
#include "framework/Hook.h"
#include "framework/ResData.h"

enum class MergeItemType;

struct MergeTap {
  int index = 0;  // of the tapped generator
  int producerId = 0;
  int boardId = 0;
  int doubleEnergyTimes = 0;  // the energy frenzy: 0, 1 for x2, 2 for x4
  bool ignoreUse = false;     // a feature has put its own item on the tapped cell
};

struct MergeNeighbours : Singleton<MergeNeighbours> {
  // --- Orders ---
  Hook<bool(int item)> isOrderItem;  // orders may ask for it
  Hook<bool(int item)> isOrdered;
  Hook<bool(int item)> isOrderComplete;  // an order for it could be handed in now
  Hook<bool(int order)> isOrderFinished;
  Hook<std::vector<ResData>()> orderNeeds;  // of all open orders, one after the other

  // --- Tutorial ---
  enum class Moment { Selected, Dragged, Merged, Produced, Released, ItemsChanged, RewardTaken };
  Hooks<void(Moment, int)> onMoment;  // with the item that it happened to

  // --- Live events ---
  Hooks<void(MergeTap&)> onPaidTap;       // a product was paid with energy
  Hooks<bool(int item)> isCollected;      // a running event wants the item
  Hooks<bool(MergeItemType)> takesItems;  // a running event has a use for them: a tap takes one off its cell
  Hooks<void(int item, int index)> onItemTaken;
};
