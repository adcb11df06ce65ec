#pragma once
// The chapter mode: its chapters and the mini games played from them.
#include "sdk/save/Stored.h"
#include "sdk/storage/StorageAsmrLevelInfo.h"

// Progress of one chapter of the chapter mode.
struct StoragePlotChapter {
  StorageList<int> finishNodes;        // ids of the chapter's decoration nodes already finished
  StorageList<int> rewardNodes;        // ids of the nodes whose node reward has been collected
  StorageList<int> paidNodes;          // ids of the nodes already paid for with clovers
  StorageList<int> finishPlot;         // ids of the chapter's plot groups (stories) already played
  Stored<bool> finishAnimationPlayed;  // true once the chapter-finished animation has been shown
  Stored<bool> isFinished;             // true once the chapter's last node is finished
  Stored<bool> rewardClaimed;          // true once the chapter reward has been granted
  Stored<bool> hasShowHelp;            // true once the help of the chapter has been shown
  FIELDS(StoragePlotChapter, finishNodes, rewardNodes, paidNodes, finishPlot, finishAnimationPlayed, isFinished,
         rewardClaimed, hasShowHelp)
};

struct StoragePlot {
  StorageDictionary<int, StoragePlotChapter> plotStorage;         // chapter progress; key: chapter id
  StorageList<int> finishMiniGameLevel;                           // ids of the mini games finished from chapter nodes
  StorageDictionary<int, StorageAsmrLevelInfo> aSMRLevelStorage;  // levels played from the chapters; key: their id
  Stored<int> chapterOrderVersion;                                // price version of the chapter nodes
  Stored<bool> playStartCG;  // true once the opening video of the chapter mode has played to its end
  FIELDS(StoragePlot, plotStorage, finishMiniGameLevel, aSMRLevelStorage, chapterOrderVersion, playStartCG)
};

extern template const Schema& engine::GetSchema<StoragePlot>();
