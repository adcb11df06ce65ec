/*
 * Works out the bundles that areas need, compares them with the remote version and downloads what
 * is missing. An area id becomes a list of AssetGroups, ResDownloadFitter turns that into file
 * names with their sums, and DownloadFiles fetches these as one batch. GetNeedDownloadFiles runs
 * the first two steps for the areas the save has reached and merges the results. The code keeps no
 * state of its own between calls; tables, save and versions are read anew.
 */
#include "decoration/map/AssetCheckManager.h"

#include "assets/AtlasConfigController.h"
#include "assets/ResourcesManager.h"
#include "assets/versions/VersionManager.h"
#include "decoration/DecoArea.h"
#include "decoration/DecoWorld.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/map/MapAssets.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"

namespace AssetCheckManager {

namespace {

constexpr int kAreaWithVideo = 106;
constexpr int kActivityAreas[] = {888, 999};  // of live events, which no save has to reach

auto& Tables() { return DecorationConfigManager::Instance(); }

// A weak phone takes the small pictures, where there are any.
std::string_view Quality(int areaId) {
  const auto* atlas = AtlasConfigController::Instance().GetAtlasPath(MapAssets::BuildAtlas(areaId));
  // On the small variant this gives "Sd" unless the area's atlas entry has the same path for both;
  // an area without an entry gets "Sd" too.
  return ResourcesManager::Instance().IsSdVariant() && !(atlas && atlas->SdPath == atlas->HdPath) ? "Sd" : "Hd";
}

void Merge(FileSums& files, const FileSums& more) {
  for (auto& [file, md5] : more) files.try_emplace(file, md5);
}

std::vector<int> AreasReached() {
  std::vector<int> areas;
  for (auto& [worldId, world] : StorageManager::Instance().GetStorage<StorageDecoration>().worldMap)
    for (auto& [areaId, area] : world->areasData) {
      // Past the first world a locked area counts as well, as long as its world is unlocked.
      if (world->state == DecoWorld::Unlock && (area->state != DecoArea::Lock || worldId > DecoWorld::kFirst))
        areas.push_back(areaId);
      // A finished area brings the next one along, even while that is still locked.
      if (auto* row = Tables().GetAreaConfig(areaId); row && area->state == DecoArea::Complete)
        areas.push_back(row->NextAreaId);
    }
  // A newcomer's save has no records yet.
  for (auto& row : Tables().AreasList)
    if (row.IsDefaultUnlock > 0) areas.push_back(row.Id);
  areas.insert(areas.end(), std::begin(kActivityAreas), std::end(kActivityAreas));
  return areas;
}

}  // namespace

std::vector<AssetGroup> GetResRequired(int areaId) {
  const Decoration::Worlds* world = nullptr;
  for (auto& row : Tables().WorldsList)
    if (!world && std::ranges::count(row.AreaIds, areaId)) world = &row;
  if (!world) {
    Log::Note("worldConfig == null , areaId = {0}", areaId);
    return {};
  }
  std::vector<AssetGroup> groups;
  const auto add = [&](const char* group, const std::string& folder) {
    groups.push_back({group, ToLower(folder) + ".ab"});
  };
  // {0} is the world's path, {1} the area and {2} "Sd" or "Hd"; add then lowers the case and
  // appends ".ab", so the first becomes "decoration/animations.ab".
  for (auto* folder : {"Decoration/Animations", "{0}/Brush", "{0}/Prefabs/Area", "{0}/SpriteAtlas/World/{2}",
                       "{0}/Prefabs/Map", "{0}/SpriteAtlas/Area{1}/{2}", "{0}/SpriteAtlas/Build{1}/{2}"})
    add("Decoration", Format(folder, {MapAssets::PathWorld(world->Id), areaId, Quality(areaId)}));
  if (areaId == kAreaWithVideo)
    add("Building", Format("{0}/Prefabs/Building/{1}/video", {MapAssets::PathWorld(world->Id), areaId}));
  const auto addItem = [&](int itemId) {
    if (itemId > 0) add("Building", MapAssets::PathPrefabBuilding(world->Id, areaId, itemId));
  };
  for (auto* node : Tables().GetNodesByAreaID(areaId)) {
    addItem(node->DefaultItem);
    std::ranges::for_each(node->ItemList, addItem);
  }
  return groups;
}

FileSums ResDownloadFitter(const std::vector<AssetGroup>& groups) {
  auto& versions = VersionManager::Instance();
  const auto remote = versions.GetRemoteVersion();
  FileSums files;
  if (!remote) return files;
  for (auto& [group, path] : groups) {
    Merge(files, versions.GetUpdateFilesDict(group, path));
    // Nothing more to do for a file that the update list has named or the device has, nor for any
    // in offline mode.
    if (files.contains(path) || versions.OfflineMode() || versions.HasBundleFile(path)) continue;
    if (const auto* offered = remote->Find(path); offered && !offered->Md5.empty())
      files[path] = offered->Md5;
    else
      // "The asset check has no sum for".
      Log::Error("资源检查Md5为null, remoteName:{0} group.resPath:{1}", offered ? offered->AssetBundleName : "", path);
  }
  return files;
}

FileSums GetAreaResNeedToDownload(int areaId) { return ResDownloadFitter(GetResRequired(areaId)); }

FileSums GetNeedDownloadFiles() {
  FileSums files;
  // AreasReached can name an area twice, for instance as the next of a finished one and by its own
  // record.
  std::set<int> seen;
  for (int areaId : AreasReached())
    if (seen.insert(areaId).second) Merge(files, GetAreaResNeedToDownload(areaId));
  return files;
}

// A file that is on its way already is shared with whoever asked first.
Downloads DownloadFiles(const FileSums& files, Callback<void(bool)> onFinished) {
  struct Batch {
    std::size_t outstanding;
    bool success = true;
  };
  const auto batch = std::make_shared<Batch>(Batch{files.size()});
  Downloads downloads;
  for (auto& [file, md5] : files)
    downloads.push_back(
        DownloadManager::Instance().DownloadInSeconds(file, md5, [=, file = file](DownloadInfo& download) {
          // The local version is refreshed before the count falls, so it is done by the time
          // onFinished runs. A forced abort lowers the count without marking the batch as failed.
          if (download.result == DownloadResult::Success)
            VersionManager::Instance().RefreshRemoteToLocal({file});
          else if (download.result != DownloadResult::ForceAbort)
            batch->success = false;
          --batch->outstanding;
          if (batch->outstanding == 0) onFinished(batch->success);
        }));
  // Without files no download would ever bring the count to zero.
  if (files.empty()) onFinished(true);
  return downloads;
}

void UpdateProgressFromDownloadInfoList(const Downloads& downloads, const OnProgress& onProgress) {
  constexpr double kMebibyte = 1024 * 1024;
  double there = 0, total = 0;
  for (auto& download : downloads)
    if (download->downloadSize >= download->downloadedSize) {
      there += download->downloadedSize;
      total += download->downloadSize;
    }
  if (total <= 0) return;
  onProgress(static_cast<float>(there / total), Format("{0:N1}M/{1:N1}M", {there / kMebibyte, total / kMebibyte}));
}

}  // namespace AssetCheckManager
