#pragma once
// ProductResources are the settings of bundles that come from the resource servers of the game's sibling products.
// Those servers have no version file of the usual kind: each bundle is fetched by a fixed version code.

#include "assets/versions/VersionInfo.h"

struct BaseVersionFileItem {
  std::string batchName, sourcePath, targetPath, md5;
  int versionCode = 0;
  FIELDS(BaseVersionFileItem, batchName, sourcePath, targetPath, md5, versionCode)
};

// One bundle of a product.
struct ResFakeInfo {
  std::string DownloadABPath, LocalABPath;
  bool InInitialPacket = false;
  int VersionCode = 0;
  std::string Md5, Md5Ios;
  std::string TargetPath;
  std::vector<std::string> DependenciesBundleNames;
  FIELDS(ResFakeInfo, DownloadABPath, LocalABPath, InInitialPacket, VersionCode, Md5, Md5Ios, TargetPath,
         DependenciesBundleNames)
};

struct ProductResources {
  std::string VersionFileName;
  std::string Res_Server_URL_Release, Res_Server_URL_Beta;
  int ResVersionCode = 0;
  std::vector<ResFakeInfo> FakeVersionInfos;
  FIELDS(ProductResources, VersionFileName, Res_Server_URL_Release, Res_Server_URL_Beta, ResVersionCode,
         FakeVersionInfos)

  const std::string& ResServerURL() const;
  std::string AssetBundleDownloadPath() const { return ResServerURL() + "android"; }
  std::string GetDownLoadUrl(const ResFakeInfo& bundle) const;
  std::string GetDownLoadUrlForInitial(const ResFakeInfo& bundle) const;  // always from the beta server
  const ResFakeInfo* GetRoomResInfoByABPath(std::string_view path) const;
  void RefreshMd5(const OrderedMap<std::string, BaseVersionFileItem>& items, bool isIos);
};

struct TollanGameConfigController : ProductResources {
  struct FolderInfo {
    std::string LocalPath, RemotePath;
    FIELDS(FolderInfo, LocalPath, RemotePath)
  };
  struct MapInfo {
    int LocalId = 0, RemoteId = 0;
    bool InInitialPacket = false;
    FIELDS(MapInfo, LocalId, RemoteId, InInitialPacket)
  };
  std::vector<FolderInfo> FolderPaths;
  std::vector<MapInfo> MapInfos;
  FIELDS_MORE(TollanGameConfigController, ProductResources, FolderPaths, MapInfos)

  TollanGameConfigController() { VersionFileName = "pathfile/pathfile_tollan.json"; }
  static TollanGameConfigController& Instance();
  ResFakeInfo MakeInfo(bool inInitialPacket, const std::string& localPath, const std::string& remotePath) const;
};

struct MarrowickConfigController : ProductResources {
  struct RoomFolderInfo {
    std::string Path;
    bool InInitialPacket = false;
    FIELDS(RoomFolderInfo, Path, InInitialPacket)
  };
  std::vector<RoomFolderInfo> RoomFolderInfos;
  std::vector<std::string> RoomChildFolders{"2DRes", "Item", "Room"};
  bool UseCommonAnimator = false;
  FIELDS_MORE(MarrowickConfigController, ProductResources, RoomFolderInfos, RoomChildFolders, UseCommonAnimator)

  MarrowickConfigController() { VersionFileName = "pathfile/pathfile_scene.json"; }
  static MarrowickConfigController& Instance();
  ResFakeInfo MakeInfo(const RoomFolderInfo& folder, const std::string& itemName) const;
};

// The commits of the shared library that a build for each platform uses.
struct ResPublicLibraryController {
  std::vector<ResPublicLibraryCommit> Commit_Android, Commit_iOS, Commit_Mac, Commit_Win;
  FIELDS(ResPublicLibraryController, Commit_Android, Commit_iOS, Commit_Mac, Commit_Win)
  static ResPublicLibraryController& Instance();
};

namespace CommonResUtils {
// Makes a folder with a file in it, so that the folder has a bundle even without content.
void AddPlaceholderFile(const std::string& folder);
}  // namespace CommonResUtils
