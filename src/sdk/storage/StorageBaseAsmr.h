#pragma once
// The levels of the ASMR mini game in the order in which they were first entered.
#include "sdk/save/Stored.h"
#include "sdk/storage/StorageAsmrLevelInfo.h"

struct StorageBaseAsmr {
  Stored<std::uint64_t> startTime;
  Stored<bool> isPopGuide;
  StorageList<StorageAsmrLevelInfo> levelInfos;  // one entry per level entered, in order
  Stored<bool> closeShort;                       // no short closing sequence
  Stored<bool> isFirstChoice;
  Stored<int> freePlayCount;
  FIELDS(StorageBaseAsmr, startTime, isPopGuide, levelInfos, closeShort, isFirstChoice, freePlayCount)
};

extern template const Schema& engine::GetSchema<StorageBaseAsmr>();
