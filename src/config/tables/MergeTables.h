#pragma once
// What can lie on a merge board, the board that a new player finds, the bags and the player levels.

#include "config/tables/Table.h"

enum class MergeItemType {
  none = 0,
  item = 1,
  box = 2,       // a producer that ends after Onelife charges
  diamonds = 3,  // this and the next three turn into the resource when collected
  energy = 4,
  decoCoin = 5,
  exp = 6,
  timeBooster = 10,
  dailyBox = 11,
  flashsaleBox = 13,
  activityExp = 14,
  activityKey = 15,
  broom = 16,
  battlepassExp = 17,
  universal = 18,  // merges with any ordinary item
  split = 19,
  dogCookies = 20,
  choiceChest = 21,
  easter = 22,
  CatSwimming = 23,
  battlepassIIExp = 24,
  battlepassIIIExp = 25,
  SpeedUp = 30,
  EnergyUnlimited = 31,
  NoCd = 32,
  MagicWand = 33,
  ButterFly = 34,
  eatBuild = 99,  // is fed with other items
  hamaster = 100,
  ActivitySurpriseBox = 1001,
  LocalSurpriseBox = 1002,
};

enum class MergeItemStatus { box = -1, locked = 0, open = 1, bubble = 2, time = 3 };
enum class SubType { None, Matreshkas, Count };
enum class ActiveCostType { none, diamonds, coin, time_active, time_inactive };

namespace Merge {

struct MergeLine : TableBase {
  int Id = 0;
  std::string Name;
  int Type = 0;
  int Group = 0;
  bool CustomSort = false;  // the information popup keeps the line's own order
  int Amount = 0;
  ListColumn<int> Output;            // item ids of the chain
  ListColumn<int> Re_line;           // group numbers; two lines that share a number are related
  ListColumn<int> PresetDropQueue;   // what the line's producers give first, by the line's production count
  ListColumn<int> PresetDropQueue1;  // what follows on PresetDropQueue
  bool Sales_Protect = false;
  FIELDS(MergeLine, Id, Name, Type, Group, CustomSort, Amount, Output, Re_line, PresetDropQueue, PresetDropQueue1,
         Sales_Protect)
};

struct MergeItem : TableBase {
  int Id = 0;
  std::string Name_key;    // text key
  std::string Image;       // sprite in MergeIconAtlas
  std::string Image_full;  // sprite of an eat-build item that has eaten all its food
  float OffsetY = 0;       // of the picture in an order
  MergeItemType Type{};
  ::SubType SubType{};        // Matreshkas offer no link to where they come from
  bool ShowText = false;      // the information popup shows the description text
  std::string ShowAnimAsset;  // shown in the information popup
  int Level = 0;              // in its chain, from 1
  int In_line = 0;            // the MergeLine that it belongs to
  ListColumn<int> Re_line;    // items that this one comes from, as the information popup lists them
  ListColumn<int> ReSp_line;  // items to look for on the board and in the bags instead
  bool Order_possible = false;
  std::string Item_des;                // text key
  int Pre_level = 0;                   // the item that a split gives
  int Next_level = 0;                  // the item that a merge gives; -1 at the end of the chain
  int Sold_gold = 0;                   // coins for selling it; negative: it cannot be sold
  int Output_lock = 0;                 // 1: what it produces appears locked
  bool Energy_frenzy = false;          // the energy frenzy raises its output and its cost
  bool Is_product_all_cd = false;      // a store producer cools down from its last output on, not from its last refill
  float Cd_time = 0;                   // minutes that a producer cools down
  ListColumn<int> OutputLimit;         // per output, the lowest player level at which it may be drawn
  ListColumn<int> OutputLimitByTimes;  // per output, the drop count that it must have reached to be drawn
  ListColumn<int> DynamicPowerItem;    // entries of Output that open orders steer; each is a MergeLine too
  int DynamicPower = 0;                // percent by which their weights change
  ListColumn<int> Active_cost;         // [ActiveCostType, amount or minutes] that opens a box
  ListColumn<int> Produce_cost;        // shown in the tip; two entries or more hide the link to where it comes from
  bool IsIgnoreCd = false;             // an eat-build item that is fed is full again at once
  ListColumn<int> Cdspeed_cost;        // [resource, amount] that ends the cool-down
  ListColumn<int> Output_cost;         // [kind, amount] of one tap; kind 1 is energy
  ListColumn<int> Output;              // what the producer can give
  ListColumn<int> Power;               // weights of Output
  int Output_amount = 0;               // outputs a charge; producers have at least one
  int Max_output_amount = 0;           // most outputs that a store producer keeps; above 0 makes it one
  ListColumn<int> Time_cdspeed_cost;   // [resource, amount] that ends the wait for timed outputs
  ListColumn<int> TimeOutput_cost;     // [2, seconds] of one cycle
  ListColumn<int> TimeOutput;          // what a timed producer gives
  ListColumn<int> TimeOutputPower;     // weights of TimeOutput
  int Time_output_amount = 0;          // timed outputs added each cycle
  int Time_max_output_amount = 0;      // most timed outputs kept; above 0 makes it a timed store producer
  ListColumn<int> Max_Drop_Interval;   // per output, how many others may come before it is due; 0: it never is
  ListColumn<int> Show_power;
  int Onelife = 0;                      // charges after which a producer dies; 0: never
  int Out_death = 0;                    // the item that a dying producer leaves behind; 0: none
  int Value = 0;                        // how much a resource item pays
  ListColumn<int> Bubble_rate;          // first entry: percent chance of a copy in a bubble
  ListColumn<int> Unlcok_power_bubble;  // weights of the kinds of bubble
  int Unlcok_cost_bubble = 0;           // diamonds that open its bubble
  int Day_bubble_count = 0;             // most bubbles of it a day
  int Unlcok_cost_net = 0;              // diamonds that free it from a web
  int Booster_factor = 0;               // given to its cell when it is placed
  int Gem_split = 0;
  bool Rv_speedup = false;        // a rewarded video may speed it up
  bool Sold_confirm = false;      // selling asks first; the flash shop shows it as rare
  int Rv_speed_count = 0;         // timed outputs after a rewarded video; 0: Time_output_amount
  int Original_count = 0;         // outputs that a store producer starts with; 0: Output_amount
  int Time_original_count = 0;    // timed outputs that a timed producer starts with
  ListColumn<int> Gallery_award;  // [resource, amount] for finding it
  int Price = 0;                  // how much it counts when orders are compared
  bool IsSpecial = false;         // listed among the special items of its chain's sources
  int Output_rules_task = 0;      // an order that must be finished before it produces; 0: none
  bool Master_card_undo = false;
  int Merge_output = 0;                // an extra item that its merge gives; 0: none
  int Merge_effect_index = 0;          // the effect of its merge, from 1; 0: none
  ListColumn<int> Output_probability;  // per output, as the information popup shows it
  ListColumn<int> Big_smale_cd;        // minutes of cool-downs that take turns, instead of Cd_time
  std::string Big_smale_cdspeed;       // Cdspeed_cost of each turn: "101,5;101,10"
  int Recovery_item = 0;               // what it turns into when its line is retired; 0: nothing
  ListColumn<int> Level_box_produce;   // fixed outputs of a charge in their order; 0: drawn
  bool IsBuildingBag = false;
  FIELDS(MergeItem, Id, Name_key, Image, Image_full, OffsetY, Type, SubType, ShowText, ShowAnimAsset, Level, In_line,
         Re_line, ReSp_line, Order_possible, Item_des, Pre_level, Next_level, Sold_gold, Output_lock, Energy_frenzy,
         Is_product_all_cd, Cd_time, OutputLimit, OutputLimitByTimes, DynamicPowerItem, DynamicPower, Active_cost,
         Produce_cost, IsIgnoreCd, Cdspeed_cost, Output_cost, Output, Power, Output_amount, Max_output_amount,
         Time_cdspeed_cost, TimeOutput_cost, TimeOutput, TimeOutputPower, Time_output_amount, Time_max_output_amount,
         Max_Drop_Interval, Show_power, Onelife, Out_death, Value, Bubble_rate, Unlcok_power_bubble, Unlcok_cost_bubble,
         Day_bubble_count, Unlcok_cost_net, Booster_factor, Gem_split, Rv_speedup, Sold_confirm, Rv_speed_count,
         Original_count, Time_original_count, Gallery_award, Price, IsSpecial, Output_rules_task, Master_card_undo,
         Merge_output, Merge_effect_index, Output_probability, Big_smale_cd, Big_smale_cdspeed, Recovery_item,
         Level_box_produce, IsBuildingBag)
};

struct Level : TableBase {
  int Id = 0;
  int Lv = 0;              // the level
  int Xp = 0;              // experience that finishes the level
  ListColumn<int> Reward;  // resource or item ids
  ListColumn<int> Amount;  // of each reward
  FIELDS(Level, Id, Lv, Xp, Reward, Amount)
};

struct BoardGrid : TableBase {
  int Id = 0;
  int ItemId = 0;
  MergeItemStatus State{};
  FIELDS(BoardGrid, Id, ItemId, State)
};

struct Bag : TableBase {
  int Id = 0;
  int CointType = 0;  // resource id of the slot's price
  int CointCost = 0;  // below 1: free from the start
  FIELDS(Bag, Id, CointType, CointCost)
};

struct BagBuilding : TableBase {
  int Id = 0;
  int CointType = 0;  // resource id of the slot's price
  int CointCost = 0;  // below 1: free from the start
  FIELDS(BagBuilding, Id, CointType, CointCost)
};

struct ChoiceChest : TableBase {
  int Id = 0;
  ListColumn<int> Item;  // the player takes one of them
  FIELDS(ChoiceChest, Id, Item)
};

}  // namespace Merge

// These two are the everyday words of the whole game.
using Merge::MergeItem;
using Merge::MergeLine;
