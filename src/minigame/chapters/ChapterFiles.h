#pragma once
// The bundles of chapters and of their hand games that the device lacks, and their download.
//   co_await ChapterFiles::Fetch(ChapterFiles::Missing(chapter), {this, &UIChapterCell::OnDownloadProgress}, 0.05);

#include "decoration/map/AssetCheckManager.h"
#include "minigame/chapters/PlotSys.h"

namespace ChapterFiles {

std::vector<AssetGroup> GetDownloadAssetGroups(const MiniGame::Chapter& chapter);  // with those of its nodes
FileSums Missing(const MiniGame::Chapter& chapter);
FileSums Missing(const ChapterNode& node);

// Tells of its progress every `pollSeconds`. Without a network, and when it fails, the player gets a notice.
Task<> Fetch(FileSums files, AssetCheckManager::OnProgress onProgress, double pollSeconds);

}  // namespace ChapterFiles
