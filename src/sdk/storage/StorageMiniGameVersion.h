#pragma once
// Chapters and levels of the mini-game mode in a second form, set by the debug panel.
#include "sdk/save/Stored.h"

// One level of a StorageChapter.
struct StorageLevel {
  Stored<int> id;
  Stored<bool> claimed;
  Stored<bool> isBuy;
  FIELDS(StorageLevel, id, claimed, isBuy)
};

// One chapter of StorageMiniGameVersion.
struct StorageChapter {
  Stored<int> id;
  StorageDictionary<int, StorageLevel> levelsDic;  // key: level id
  Stored<bool> claimed;
  Stored<bool> storyPlayed;
  FIELDS(StorageChapter, id, levelsDic, claimed, storyPlayed)
};

struct StorageMiniGameVersion {
  StorageDictionary<int, StorageChapter> chapters;  // key: chapter id
  Stored<int> lastEnterUnlockLevelId;
  Stored<std::string> abGroup;
  Stored<int> currentLevel;
  Stored<int> currentChapter;  // chapter id set by the debug option
  FIELDS(StorageMiniGameVersion, chapters, lastEnterUnlockLevelId, abGroup, currentLevel, currentChapter)
};

extern template const Schema& engine::GetSchema<StorageMiniGameVersion>();
