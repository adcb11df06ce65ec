#pragma once
// Played stories.
#include "sdk/save/Stored.h"

struct StorageStoryData {
  StorageList<int> finishedId{SaveNow};     // ids of the finished stories
  StorageDictionary<int, int> skipInfoDic;  // dialogues only; key: the first step
  FIELDS(StorageStoryData, finishedId, skipInfoDic)
};
