/*
 * Follows downloads by tag and reports their mean progress on every update, until the whole group
 * is finished or the tag is removed.
 */
#include "library/assets/MapDownloadMgr.h"

void MapDownloadMgr::AddTask(const std::string& tag, std::vector<Download> downloads,
                             Callback<void(float)> onProgress) {
  groups_.try_emplace(tag, Group{std::move(downloads), std::move(onProgress)});
}

void MapDownloadMgr::RemoveTask(const std::string& tag) {
  auto found = groups_.find(tag);
  if (found == groups_.end()) return;
  // The group leaves the map before the aborts, so whatever they trigger finds the tag gone.
  const auto downloads = std::move(found->second.downloads);
  groups_.erase(found);
  for (auto& download : downloads)
    if (!download->isFinished) DownloadManager::Instance().AbortDownloadTask(download->fileName);
}

void MapDownloadMgr::Update() {
  std::vector<std::string> tags;
  // Callbacks may add or remove groups, so the loop walks a copy of the tags and looks each up
  // again.
  for (auto& [tag, group] : groups_) tags.push_back(tag);
  for (auto& tag : tags) {
    auto found = groups_.find(tag);
    if (found == groups_.end() || found->second.downloads.empty()) continue;
    // A copy, because the erase below would destroy the callback before its last call. Progress of
    // 1 and 0.5 is told as 0.75.
    const auto group = found->second;
    float sum = 0;
    for (auto& download : group.downloads) sum += download->currProgress;
    if (std::ranges::all_of(group.downloads, &DownloadInfo::isFinished)) groups_.erase(found);
    Guarded("progress of " + tag, [&] { group.onProgress(sum / static_cast<float>(group.downloads.size())); });
  }
}
