#pragma once
// The season pass comes in three editions, which are three live events of one design. A BattlePassEdition is all that
// differs between them in the code; their looks differ in their templates, and their numbers in their tables.

#include "config/tables/StoreTables.h"
#include "economy/level/FunctionUnlock.h"
#include "protocol/AnalyticsEnums.h"
#include "sdk/storage/StorageHome.h"

struct BattlePassEdition {
  using Records = StorageDictionary<std::string, StorageBattlePass>;

  struct Reasons {
    ItemChangeReason wallet;
    MergeEventType items;
  };
  struct Windows {
    std::string start, main, taskList, score, tiers, upgrade, addDay, end, endBuy;
  };
  struct Events {
    std::string deed;      // from the game: a TaskType, an id and an amount
    std::string progress;  // of a task: its row, its count, its goal and the amount
    std::string newTasks;
    std::string score;  // the points that the player has just been shown
    std::string purchase, box;
  };
  // Where a buy button sat, for the analytics.
  struct Sources {
    std::string_view tier, upgrade, endBuy;
  };

  std::string name;    // in the keys of its entries and popups
  std::string mark;    // in the names of its events and debug rows
  std::string folder;  // of its templates
  std::string_view guid;
  FuncUnlockType unlock;
  ShopProductType product;
  Records StorageHome::*records;
  std::string_view document;   // its shipped tables
  std::string endBuyKey;       // the global number that names the product which is sold after the end
  std::string upgradeCooling;  // the upgrade offers itself once a day
  std::string_view shopCell;
  std::string_view debugPage;
  Reasons reasons;  // of free rewards, boxes and purchases
  Sources sources;

  // The rest follows from the above.
  Windows windows = WindowsIn(folder);
  Events events = EventsOf(mark);
  std::string homeKey = "Dc_Home" + name;
  std::string tileKey = "Dc_Game" + name;
  std::string homeEntry = folder + "/DynamicHome_BattlePass";
  std::string tileEntry = folder + "/DynamicGame_BattlePass";
  std::string taskStep = name + ".BattlePassModel.CanShowRefresh";
  std::string endStep = name + ".BattlePassModel.CheckActivityEnd";
  std::string secondTaskStep = name + ".UIPopupBattlePassRefreshController.CanShow";
  std::string startStep = name + ".BattlePassModel.CanShow";

 private:
  static Windows WindowsIn(const std::string& folder);
  static Events EventsOf(const std::string& mark);
};

const std::array<BattlePassEdition, 3>& BattlePassEditions();
