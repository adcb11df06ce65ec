/*
 * Tells whether a theme's bundles are on the device and fetches what is lacking. The fixed pair of
 * bundles is filtered down to what still has to be downloaded; when nothing remains, the theme
 * goes into `ready_`, and the filter isn't asked about it again. Otherwise a coroutine downloads
 * the remainder, reports on it, and ends with the same question.
 */
#include "activity/cards/CardThemeFiles.h"

namespace {

constexpr double kReportSeconds = 0.1;

FileSums GetNeedDownloadAssets(int themeId) {
  return AssetCheckManager::ResDownloadFitter(CardThemeFiles::GetDownloadAssetGroups(themeId));
}

}  // namespace

std::vector<AssetGroup> CardThemeFiles::GetDownloadAssetGroups(int themeId) {
  return {{.groupName = "CardBook", .resPath = Format("spriteatlas/cardbook{0}atlas.ab", {themeId})},
          {.groupName = "CardBook", .resPath = Format("prefabs/cardbook{0}.ab", {themeId})}};
}

bool CardThemeFiles::IsResReady(int themeId) {
  if (!ready_.contains(themeId) && GetNeedDownloadAssets(themeId).empty()) ready_.insert(themeId);
  return ready_.contains(themeId);
}

void CardThemeFiles::TryDownloadRes(int themeId, AssetCheckManager::OnProgress onProgress,
                                    Callback<void(bool)> onFinish) {
  if (!IsResReady(themeId)) Run(Download(themeId, std::move(onProgress), std::move(onFinish)));
}

Task<> CardThemeFiles::Download(int themeId, AssetCheckManager::OnProgress onProgress, Callback<void(bool)> onFinish) {
  const Signal ended;
  // The callback completes a copy of `ended`, and the loop below sees it because copies of a
  // signal share their state.
  const auto downloads =
      AssetCheckManager::DownloadFiles(GetNeedDownloadAssets(themeId), [ended](bool) { ended.Complete(); });
  const AssetCheckManager::OnProgress report = [themeId, onProgress](float part, const std::string& text) {
    Log::Warning("卡册主题[{0}], 下载进度:{1:F2}%, {2}", themeId, part * 100, text);  // theme, progress of its download
    onProgress(part, text);
  };
  while (!ended.Completed()) {
    AssetCheckManager::UpdateProgressFromDownloadInfoList(downloads, report);
    co_await Seconds(kReportSeconds);
  }
  // The flag of the download itself is ignored; a new check of the files decides.
  onFinish(IsResReady(themeId));
}
