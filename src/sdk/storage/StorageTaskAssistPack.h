/*
 * Keeps a list of pack records, each with its own end time and remaining purchase count, beside a
 * separate list of ints.
 */
#pragma once
// Task assist packs.
#include "sdk/save/Stored.h"

// One task assist pack.
struct StorageTaskAssistPackItem {
  Stored<int> packId;
  Stored<std::int64_t> endTime;
  Stored<int> leftBuyCount;
  FIELDS(StorageTaskAssistPackItem, packId, endTime, leftBuyCount)
};

struct StorageTaskAssistPack {
  StorageList<StorageTaskAssistPackItem> taskAssistPacks;
  StorageList<int> finishTaskList;
  FIELDS(StorageTaskAssistPack, taskAssistPacks, finishTaskList)
};
