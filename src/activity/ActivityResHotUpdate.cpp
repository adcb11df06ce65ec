/*
 * Turns the lists of bundles that the server sends for its runs into downloads, and decides when a
 * run has its files. SetActivityResList stores a list, TryPullActivityRes asks for what is
 * missing, and OnDownloaded leaves a marker file and has the runs checked again. They share runs_,
 * where areThere is a stored answer, renewed when a list is set or the runs are checked. Entries
 * are parsed in BundleOf alone; one that it refuses counts as missing, which keeps its run from
 * being ready.
 */
#include "activity/ActivityResHotUpdate.h"

#include "assets/FilePathTools.h"
#include "assets/download/DownloadManager.h"
#include "assets/versions/VersionManager.h"
#include "engine/io/Files.h"
#include "framework/text/StringUtils.h"

namespace {

constexpr std::string_view kEnding = ".ab";

bool IsPlainName(std::string_view name) {
  using namespace std::string_view_literals;
  // The sv suffix matters: the set contains a zero character, which would end a plain literal
  // there.
  return !name.empty() && name != "." && name != ".." && name.find_first_of("/\\:\0"sv) == name.npos;
}

struct Bundle {
  std::string path, version;
  std::string Marker() const { return path + "." + version; }
};

std::optional<Bundle> BundleOf(std::string_view entry) {
  if (!entry.ends_with(kEnding)) return std::nullopt;
  const auto parts = StringUtils::Split(entry.substr(0, entry.size() - kEnding.size()), '_');
  if (parts.size() < 3 || !std::ranges::all_of(parts, &IsPlainName)) return std::nullopt;
  Bundle bundle{std::string(parts.front()), std::string(parts[parts.size() - 2])};
  // The last two parts are the version and the sum. "x_1_9f.ab" has one part left and becomes
  // "x.ab", which is why there must be at least three.
  for (std::size_t i = 1; i < parts.size() - 2; ++i) (bundle.path += '/') += parts[i];
  bundle.path += kEnding;
  return bundle;
}

}  // namespace

bool ActivityResHotUpdate::IsActivityResourcesDownloaded(const std::string& activityId) const {
  const auto run = runs_.find(activityId);
  return run != runs_.end() && run->second.areThere;
}

std::vector<std::string> ActivityResHotUpdate::GetActivityMd5List(const std::string& activityId) const {
  const auto run = runs_.find(activityId);
  return run != runs_.end() ? run->second.entries : std::vector<std::string>();
}

float ActivityResHotUpdate::GetActivityResourcesDownloadProgress(const std::string& activityId) const {
  const auto run = runs_.find(activityId);
  if (run == runs_.end()) return 0;
  auto& [entries, areThere, asked] = run->second;
  if (areThere || asked.empty()) return areThere;
  float done = 0;
  // An entry that wasn't asked for counts as whole. With two such entries, one that is done and
  // one half there, the result is 3.5 / 4 = 0.875. An empty list can't reach the division, as it
  // makes areThere true.
  for (auto& entry : entries) done += asked.contains(entry) ? asked.at(entry)->currProgress : 1;
  return done / static_cast<float>(entries.size());
}

std::string ActivityResHotUpdate::GetFilePath(std::string_view entry) {
  return BundleOf(entry).value_or(Bundle()).path;
}

// A bundle that came with the game is read in any case.
bool ActivityResHotUpdate::IsFileNeedDownload(std::string_view entry) {
  const auto bundle = BundleOf(entry);
  return !bundle ||
         !(FilePathTools::IsFileExists(bundle->Marker()) || VersionManager::Instance().IsShipped(bundle->path));
}

bool ActivityResHotUpdate::CheckResExist(const std::vector<std::string>& paths) {
  return std::ranges::all_of(paths, [](auto& path) { return VersionManager::Instance().HasBundleFile(path); });
}

void ActivityResHotUpdate::SetActivityResList(const std::string& activityId, std::vector<std::string> entries) {
  if (activityId.empty()) return;
  auto& files = runs_[activityId];
  files.entries = std::move(entries);
  files.areThere = std::ranges::none_of(files.entries, &IsFileNeedDownload);
}

void ActivityResHotUpdate::CheckActivityResState() {
  for (auto& [id, files] : runs_) files.areThere = std::ranges::none_of(files.entries, &IsFileNeedDownload);
}

void ActivityResHotUpdate::TryPullActivityRes() {
  for (auto& [id, files] : runs_) {
    for (auto& entry : files.entries) {
      const bool isOnItsWay = files.asked.contains(entry) && !files.asked[entry]->isFinished;
      if (isOnItsWay || !IsFileNeedDownload(entry)) continue;
      if (!IsPlainName(id) || !BundleOf(entry)) {
        Log::Error("can not download : {0}/{1}", id, entry);
        continue;
      }
      // The callback copies entry, since a new list may replace the stored one before the download
      // ends.
      files.asked[entry] = DownloadManager::Instance().DownloadInSeconds(
          id, entry, ActivityResType::Activity,
          [this, entry](DownloadInfo& download) { OnDownloaded(entry, download); });
    }
  }
}

void ActivityResHotUpdate::OnDownloaded(const std::string& entry, const DownloadInfo& download) {
  if (download.result == DownloadResult::ForceAbort) return;
  if (download.result != DownloadResult::Success) return Log::Error("can not download : {0}", download.url);
  // BundleOf can't fail here, as only entries it accepts were asked for. The marker must be
  // written before the check, which looks for it.
  engine::Files::Write(FilePathTools::GetBundleLoadPath(BundleOf(entry)->Marker()), "");
  CheckActivityResState();
}
