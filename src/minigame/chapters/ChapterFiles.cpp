/*
 * Works out which bundles a chapter or a single node needs, keeps those the device lacks, and
 * downloads them while the caller's callback follows the progress. Both forms of Missing send a
 * list of groups through the same filter, and the result is what Fetch takes. Fetch is a coroutine
 * that polls: the download's callback writes the outcome, and the loop looks for it between two
 * reports.
 */
#include "minigame/chapters/ChapterFiles.h"

#include "app/localisation/LocalizationManager.h"
#include "engine/io/Device.h"
#include "framework/helpers/CommonUtils.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/chapters/PlotView.h"
#include "minigame/handgames/HandGames.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace ChapterFiles {

namespace {

// A chapter's own folders, and the pictures of the theatre in which all of them play.
constexpr std::string_view kBundles[] = {"Prefabs/{0}/Chapter{1}/Prefab.ab", "Audios/{0}/Chapter{1}/Audio.ab",
                                         "Prefabs/{0}/Chapter{1}Node.ab", "SpriteAtlas/MiniGame/Theatre.ab"};

// Empty for a node that isn't a hand game, so such a node adds nothing to its chapter's list.
std::vector<AssetGroup> GroupsOf(const ChapterNode& node) {
  if (KindOf(node) != ChapterNodeType::MiniGame) return {};
  return HandGames::GetDownloadAssetGroups(node.ASMRLevelId);
}

void TellNoInternet() {
  NoticeUIData notice;
  notice.DescString = LocalizationManager::Instance().GetLocalizedString("UI_no_internet_tips");
  CommonUtils::OpenCommonConfirmWindow(notice);
}

// "0M/5.0M": the total in whole megabytes.
std::string TextAtStart(const AssetCheckManager::Downloads& downloads) {
  constexpr std::int64_t kMegabyte = 1 << 20;
  std::int64_t bytes = 0;
  for (auto& file : downloads) bytes += static_cast<std::int64_t>(file->downloadSize);
  // The division is one of integers and drops the rest: 5,767,168 bytes are 5.5 megabytes and show
  // as 5.0M.
  return Format("0M/{0:N1}M", {bytes / kMegabyte});
}

}  // namespace

std::vector<AssetGroup> GetDownloadAssetGroups(const MiniGame::Chapter& chapter) {
  std::vector<AssetGroup> groups;
  for (auto bundle : kBundles)
    groups.push_back({"MiniGame", ToLower(Format(bundle, {ChapterIds::kPlotChapterPath, chapter.ChapterId}))});
  for (int nodeId : chapter.DecoNodeIds)
    if (auto* node = PlotSys::Instance().GetNodeInfo(nodeId))
      std::ranges::copy(GroupsOf(*node), std::back_inserter(groups));
  return groups;
}

FileSums Missing(const MiniGame::Chapter& chapter) {
  return AssetCheckManager::ResDownloadFitter(GetDownloadAssetGroups(chapter));
}
FileSums Missing(const ChapterNode& node) { return AssetCheckManager::ResDownloadFitter(GroupsOf(node)); }

Task<> Fetch(FileSums files, AssetCheckManager::OnProgress onProgress, double pollSeconds) {
  if (Device::Get().reachability == Reachability::None) co_return TellNoInternet();
  // Shared with the callback, so it lives until both sides are done with it. Without a value the
  // download is still running.
  const auto outcome = std::make_shared<std::optional<bool>>();
  const auto downloads = AssetCheckManager::DownloadFiles(files, [outcome](bool success) { *outcome = success; });
  onProgress(0, TextAtStart(downloads));
  while (!outcome->has_value()) {
    AssetCheckManager::UpdateProgressFromDownloadInfoList(downloads, onProgress);
    co_await Seconds(pollSeconds);
  }
  // Failures of other kinds get the same notice as a missing network.
  if (!outcome->value()) TellNoInternet();
}

}  // namespace ChapterFiles
