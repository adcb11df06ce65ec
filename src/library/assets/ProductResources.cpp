/*
 * Builds the addresses and records of bundles that sibling products publish. MakeInfo composes a
 * record from the folder and the version code, RefreshMd5 fills in the sums from a version file's
 * items, and GetDownLoadUrl turns the record into an address. The settings themselves are assets,
 * reached through each Instance.
 */
#include "library/assets/ProductResources.h"

#include <filesystem>

#include "engine/io/Assets.h"
#include "engine/io/Files.h"
#include "framework/SettingsAsset.h"
#include "sdk/ConfigurationController.h"

const std::string& ProductResources::ResServerURL() const {
  // Every status other than RELEASE uses the beta server.
  return ConfigurationController::Instance().version == VersionStatus::RELEASE ? Res_Server_URL_Release
                                                                               : Res_Server_URL_Beta;
}

std::string ProductResources::GetDownLoadUrl(const ResFakeInfo& bundle) const {
  // The path is put in lower case here, while the record keeps its spelling. "android" is appended
  // to the server address without a slash, so the configured address has to end in one.
  return AssetBundleDownloadPath() + "/" + ToLower(bundle.DownloadABPath);
}
std::string ProductResources::GetDownLoadUrlForInitial(const ResFakeInfo& bundle) const {
  return Res_Server_URL_Beta + "android/" + ToLower(bundle.DownloadABPath);
}

const ResFakeInfo* ProductResources::GetRoomResInfoByABPath(std::string_view path) const {
  const auto found =
      std::ranges::find_if(FakeVersionInfos, [&](auto& info) { return CompareNames(info.LocalABPath, path) == 0; });
  // Points into FakeVersionInfos, so it is valid only until that vector is changed. Null when no
  // bundle matches.
  return found != FakeVersionInfos.end() ? &*found : nullptr;
}

void ProductResources::RefreshMd5(const OrderedMap<std::string, BaseVersionFileItem>& items, bool isIos) {
  for (auto& info : FakeVersionInfos) {
    // Both the version code and the target path have to match, as the same path may exist under
    // several codes. A bundle without a match keeps the sum it had.
    const auto item = std::ranges::find_if(items, [&](auto& entry) {
      return entry.second.versionCode == info.VersionCode &&
             CompareNames(entry.second.targetPath, info.TargetPath) == 0;
    });
    if (item != items.end()) (isIos ? info.Md5Ios : info.Md5) = item->second.md5;
  }
}

ResFakeInfo TollanGameConfigController::MakeInfo(bool inInitialPacket, const std::string& localPath,
                                                 const std::string& remotePath) const {
  // With version code 7, the remote path "map/1" gives "7/map/1.ab". The local path gets the
  // extension but no code.
  const auto remote = std::to_string(ResVersionCode) + "/" + remotePath + ".ab";
  return {.DownloadABPath = remote,
          .LocalABPath = localPath + ".ab",
          .InInitialPacket = inInitialPacket,
          .VersionCode = ResVersionCode,
          .TargetPath = remote};
}

ResFakeInfo MarrowickConfigController::MakeInfo(const RoomFolderInfo& folder, const std::string& itemName) const {
  // With version code 7, folder "Rooms/3" and item "Item", local is "Rooms/3/Item.ab" and remote
  // is "7/Rooms/3/Item.ab".
  const auto local = folder.Path + "/" + itemName + ".ab", remote = std::to_string(ResVersionCode) + "/" + local;
  ResFakeInfo info{.DownloadABPath = remote,
                   .LocalABPath = local,
                   .InInitialPacket = folder.InInitialPacket,
                   .VersionCode = ResVersionCode,
                   .TargetPath = remote};
  // A room needs its items, and both one material.
  const auto kind = ToLower(itemName);
  // Compared in lower case, so "Room" counts as "room". In folder "Rooms/3" it depends on
  // "dummymaterial.ab" and then "rooms/3/item.ab"; "2DRes" gets no dependencies.
  if (kind == "item" || kind == "room") info.DependenciesBundleNames.push_back("dummymaterial.ab");
  if (kind == "room") info.DependenciesBundleNames.push_back(ToLower(folder.Path) + "/item.ab");
  return info;
}

TollanGameConfigController& TollanGameConfigController::Instance() {
  return SettingsAsset<TollanGameConfigController>("Settings/TollanGameConfigController");
}
MarrowickConfigController& MarrowickConfigController::Instance() {
  return SettingsAsset<MarrowickConfigController>("Settings/MarrowickConfigController");
}
ResPublicLibraryController& ResPublicLibraryController::Instance() {
  return SettingsAsset<ResPublicLibraryController>("Settings/ResPublicLibraryController");
}

void CommonResUtils::AddPlaceholderFile(const std::string& folder) {
  if (std::filesystem::create_directories(folder)) Log::Error("成功创建{0}", folder);  // "created"
  const auto file = folder + "/placeholder.txt";
  // An existing placeholder isn't rewritten, so repeated calls leave it untouched.
  if (!std::filesystem::exists(file)) Files::Write(file, "this is a placeholder_file for buildAssetBundles\n");
}
