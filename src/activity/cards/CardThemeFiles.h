#pragma once
// CardThemeFiles knows whether the two bundles of a theme, its atlas and its windows, are on the device, and fetches
// them. What came with the game counts as there.

#include "decoration/map/AssetCheckManager.h"

class CardThemeFiles : public Manager<CardThemeFiles> {
 public:
  static std::vector<AssetGroup> GetDownloadAssetGroups(int themeId);
  bool IsResReady(int themeId);

  // Nothing is called when the theme is ready already. Else `onFinish` comes when its files have come, or one has
  // failed; a later call then tries again. Two calls share the same downloads.
  void TryDownloadRes(int themeId, AssetCheckManager::OnProgress onProgress = {},
                      Callback<void(bool success)> onFinish = {});

 private:
  Task<> Download(int themeId, AssetCheckManager::OnProgress onProgress, Callback<void(bool)> onFinish);

  std::set<int> ready_;  // the event asks in every frame, and the check reads the disk
};
