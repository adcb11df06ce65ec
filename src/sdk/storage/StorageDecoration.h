#pragma once
// The decoration worlds: what is unlocked, bought and finished.
#include "sdk/save/Stored.h"

// One item choice of a node.
struct StorageItem {
  Stored<int, SaveNow> status;  // item status: 0 locked, 1 unlocked, 2 owned (bought)
  FIELDS(StorageItem, status)
};

// One building point of a stage.
struct StorageNode {
  Stored<int, SaveNow> id;             // node id (the same as the key under which the node is stored)
  Stored<int, SaveNow> status;         // node status: 0 locked, 1 unlocked, 2 owned (bought), 3 finished
  Stored<int, SaveNow> currentItemId;  // id of the item placed on the node; 0 when none is chosen yet
  StorageDictionary<int, StorageItem> itemsData{SaveNow};  // item choices of the node; key: item id
  FIELDS(StorageNode, id, status, currentItemId, itemsData)
};

// One stage of an area.
struct StorageStage {
  StorageDictionary<int, StorageNode> nodesData;  // building points of the stage; key: node id
  Stored<int, SaveNow> state;  // stage status: 0 locked, 1 unlocked, 2 finished. Unlocking sets 1 only from 0
  FIELDS(StorageStage, nodesData, state)
};

// One area of a world.
struct StorageArea {
  StorageDictionary<int, StorageStage> stagesData;  // stages of the area; key: stage id
  Stored<int, SaveNow> state;                       // area status: 0 locked, 1 unlocked, 2 mask removed, 3 complete
  Stored<int> themeId;
  Stored<bool, SaveNow> isGetReward;
  FIELDS(StorageArea, stagesData, state, themeId, isGetReward)
};

// One decoration world.
struct StorageWorld {
  Stored<int, SaveNow> state;                     // world status: 0 locked, 1 unlocked
  StorageDictionary<int, StorageArea> areasData;  // areas of the world; key: area id
  StorageDictionary<std::string, std::string> worldNpcStoryDict;
  StorageList<std::string> worldNpcStoryList;
  FIELDS(StorageWorld, state, areasData, worldNpcStoryDict, worldNpcStoryList)
};

// The day progression of the decoration world.
struct StorageDays {
  Stored<bool> initDays;     // true once the day progression has been computed for this save
  Stored<int> dayNum;        // index of the current day in the days table
  Stored<int> dayStep;       // position within the current day
  Stored<int> totalNodeNum;  // number of finished nodes of the current world, counted over its areas and stages
  StorageDictionary<std::string, bool> getRewardState;  // day-step rewards already granted
  FIELDS(StorageDays, initDays, dayNum, dayStep, totalNodeNum, getRewardState)
};

struct StorageDecoration {
  StorageDictionary<int, StorageWorld> worldMap;         // one world record per decoration world; key: world id
  StorageDays days;                                      // day-by-day progression over the finished nodes
  StorageDictionary<int, std::string> interactElements;  // interactive scene elements; key: element id
  StorageDictionary<int, int> extendArea;  // areas that share one place on the map; key: the show-area number
  FIELDS(StorageDecoration, worldMap, days, interactElements, extendArea)
};

extern template const Schema& engine::GetSchema<StorageDecoration>();
