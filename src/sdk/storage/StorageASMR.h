#pragma once
// ASMR levels as other clients of the same profile keep them.
#include "sdk/save/Stored.h"

// One level of StorageASMR.
struct StorageASMRLevel {
  Stored<int> id;
  Stored<bool> isFinished;
  Stored<int> maxComplete;
  StorageList<int> getRewardId;
  Stored<int> passTime;
  FIELDS(StorageASMRLevel, id, isFinished, maxComplete, getRewardId, passTime)
};

struct StorageASMR {
  Stored<std::uint64_t> startTime;
  Stored<bool> isPopGuide;
  StorageList<StorageASMRLevel> levelInfos;
  Stored<std::uint32_t> todayRewardCount;
  Stored<int> rewardAvatarTimes;
  Stored<int> dropWeigthIndex;
  Stored<int> freePlayCount;
  FIELDS(StorageASMR, startTime, isPopGuide, levelInfos, todayRewardCount, rewardAvatarTimes, dropWeigthIndex,
         freePlayCount)
};

extern template const Schema& engine::GetSchema<StorageASMR>();
