#pragma once
// AssetCheckManager knows which bundles an area needs and which of them the device lacks, and fetches a set of files as
// one. Other features use it with groups of their own.
//   auto running = AssetCheckManager::DownloadFiles(AssetCheckManager::GetAreaResNeedToDownload(102), onFinished);

#include "assets/download/DownloadManager.h"

struct AssetGroup {
  std::string groupName, resPath;  // in the version file
};

namespace AssetCheckManager {

using Downloads = std::vector<DownloadManager::Download>;

std::vector<AssetGroup> GetResRequired(int areaId);  // nothing for an area of no world
FileSums ResDownloadFitter(const std::vector<AssetGroup>& groups);
FileSums GetAreaResNeedToDownload(int areaId);
FileSums GetNeedDownloadFiles();  // for every area that the save has reached

// Tells once, after the last file, whether all have come; at once when there is none.
Downloads DownloadFiles(const FileSums& files, Callback<void(bool success)> onFinished);

// Tells the part that has come, and a text such as "3.5M/12.0M". Nothing before any size is known.
using OnProgress = Callback<void(float part, const std::string& text)>;
void UpdateProgressFromDownloadInfoList(const Downloads& downloads, const OnProgress& onProgress);

}  // namespace AssetCheckManager
