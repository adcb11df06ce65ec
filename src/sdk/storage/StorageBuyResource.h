#pragma once
// State of the popups that offer resources for purchase when the player runs short.
#include "sdk/save/Stored.h"

struct StorageBuyResource {
  Stored<int> buyResourcesId;                         // configuration in use; below 1 there are no offers
  StorageDictionary<int, std::int64_t> popupResTime;  // key: resource id
  StorageDictionary<int, bool> isCloseResView;        // key: resource id
  StorageDictionary<int, int> buyResIndex;            // key: resource id
  FIELDS(StorageBuyResource, buyResourcesId, popupResTime, isCloseResView, buyResIndex)
};
