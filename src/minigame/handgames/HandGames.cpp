#include "minigame/handgames/HandGames.h"

#include "engine/core/Log.h"

Task<bool> HandGames::Play(int, Options) {
  Log::Error("LevelConfig is Null");
  co_return true;
}

std::vector<AssetGroup> HandGames::GetDownloadAssetGroups(int) { return {}; }

void RegisterHandGames() {}
