#pragma once
// What customers order, who they are, and how hard their orders may be.

#include "config/tables/Table.h"

namespace Order {

struct OrderFix : TableBase {
  int Id = 0;
  ListColumn<int> Slots;         // slots in which it may appear
  int UnlockLevel = 0;           // of the player
  ListColumn<int> Requirements;  // merge items
  int HeadId = 0;                // the customer
  FIELDS(OrderFix, Id, Slots, UnlockLevel, Requirements, HeadId)
};

struct OrderRandom : TableBase {
  int Id = 0;               // the order type: 1 for the first random kind, 5 for the second
  int UnlockLevel = 0;      // of the player
  ListColumn<int> Filters;  // OrderFilter ids; the first whose player range fits counts
  int RefreshTime = 0;      // seconds that an empty slot waits; negative: no wait
  int Point = 0;            // how many orders the first random kind makes at once
  FIELDS(OrderRandom, Id, UnlockLevel, Filters, RefreshTime, Point)
};

struct OrderFilter : TableBase {
  int Id = 0;
  int PlayerMin = 0;                // level from which it counts; 0: any
  int PlayerMax = 0;                // level up to which it counts; 0: any
  int FirstMin = 0;                 // lowest Difficulty of the first item; negative: any
  int FirstMax = 0;                 // highest Difficulty of the first item; negative: any
  int SecondMax = 0;                // of the second item; negative: any
  int ThirdMax = 0;                 // of the third item; negative: any
  ListColumn<int> FilterMergeLine;  // merge lines that it leaves out
  FIELDS(OrderFilter, Id, PlayerMin, PlayerMax, FirstMin, FirstMax, SecondMax, ThirdMax, FilterMergeLine)
};

struct OrderItem : TableBase {
  int Id = 0;                        // a merge item
  int Difficulty = 0;                // compared with the bounds of OrderFilter
  int UnlockLevel = 0;               // of the player
  int Price = 0;                     // coins that an order pays for it
  int Weight = 0;                    // in the draw of what is ordered
  int WeightMultiple = 0;            // 1: items on the board and in other orders change the weight of its chain
  int ProgressUnlock = 0;            // 1: ordered only once the player has found it
  int TiggerNumber = 0;              // spare ones on the board that make the recycle creator order it
  int RecommendedNumber = 0;         // how many the recycle creator orders; 0: none
  ListColumn<int> RecommendedSlots;  // where the recycle creator may order it; absent: anywhere
  ListColumn<int> ForbiddenSlot;     // slots in which it is never ordered
  ListColumn<int> Generators;        // producers; the player must have found one of them
  ListColumn<int> DiscardBuilds;     // items; once the player has found one of them it is ordered no more
  int CompleteOrderId = 0;           // an order that must be finished first; 0: none
  bool IsRecyle = false;             // only the recycle creator orders it
  FIELDS(OrderItem, Id, Difficulty, UnlockLevel, Price, Weight, WeightMultiple, ProgressUnlock, TiggerNumber,
         RecommendedNumber, RecommendedSlots, ForbiddenSlot, Generators, DiscardBuilds, CompleteOrderId, IsRecyle)
};

struct OrderExtend : TableBase {
  int Id = 0;  // a merge item; while it lies on the board, these lines count for the weighting of chains
  ListColumn<int> ExtendMergeLines;
  FIELDS(OrderExtend, Id, ExtendMergeLines)
};

struct OrderWeight : TableBase {
  int Id = 0;
  int Level = 0;          // player level from which the row counts
  int OneItemWeight = 0;  // of an order for one item
  int TwoItemWeight = 0;
  int ThreeItemWeight = 0;
  FIELDS(OrderWeight, Id, Level, OneItemWeight, TwoItemWeight, ThreeItemWeight)
};

struct OrderHead : TableBase {
  int Id = 0;
  std::string SpineName;  // skeleton of the portrait
  int Type = 0;           // 0 for ordinary orders, 1 for those of live events; any other never orders
  std::string NormalAnim;
  std::string HappyAnim;  // when the order is handed in
  FIELDS(OrderHead, Id, SpineName, Type, NormalAnim, HappyAnim)
};

}  // namespace Order
