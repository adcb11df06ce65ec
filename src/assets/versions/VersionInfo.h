#pragma once
// VersionInfo is a version file: every bundle, in groups, with its hash, its sum and what it depends on. Three such
// files exist: the one that came with the game, the one of the bundles on this device, and the one of the server.

#include "framework/OrderedMap.h"

enum class AssetState { NotExist, ExistInDownLoad };

struct AssetBundleInfo {
  std::string AssetBundleName;
  std::vector<std::string> DependenciesBundleNames;
  std::string HashString;  // of the content
  std::string Md5;         // of the file, in lower case
  std::uint32_t Crc = 0;
  AssetState State = AssetState::NotExist;
  // A bundle of a library that several games share: its commit's name, its group and its path there.
  bool FromOutside = false;
  std::string AssetBundleNameOutside;
  std::string AssetBundleGroupOutside;
  std::string AssetBundlePathOutside;
  std::string AssetBundlePathAddress;  // where it is stored, below the folder of bundles
  FIELDS(AssetBundleInfo, AssetBundleName, DependenciesBundleNames, HashString, Md5, Crc, State, FromOutside,
         AssetBundleNameOutside, AssetBundleGroupOutside, AssetBundlePathOutside, AssetBundlePathAddress)
};

struct VersionItemInfo {
  OrderedMap<std::string, AssetBundleInfo> AssetBundles;
  std::string Version;
  bool UpdateWholeGroup = false;  // all its changed bundles are fetched together
  FIELDS(VersionItemInfo, AssetBundles, Version, UpdateWholeGroup)

  void Add(const std::string& key, const AssetBundleInfo& value);      // an entry that is there stays
  void Refresh(const std::string& key, const AssetBundleInfo& value);  // and here it is replaced
  const AssetBundleInfo* Find(std::string_view name) const;
};

struct ResPublicLibraryCommit {
  std::string CustomName;
  std::string Res_Server_URL_Release;
  std::string Res_Server_URL_Beta;
  std::string Commit;
  FIELDS(ResPublicLibraryCommit, CustomName, Res_Server_URL_Release, Res_Server_URL_Beta, Commit)

  std::string GetVersionFileUrl(bool forceBeta) const;
  std::string GetResServerURL(bool forceBeta) const;

 private:
  std::string Folder(bool forceBeta) const;
};

struct VersionInfo {
  std::string Version;  // such as v1_0_2; on the server also the folder of its bundles
  OrderedMap<std::string, std::shared_ptr<VersionItemInfo>> ResGroups;
  std::string UniqueID;  // of the build that made the file
  std::string UnityVersion;
  std::vector<std::shared_ptr<ResPublicLibraryCommit>> ResPublicLibraryCommits;
  FIELDS(VersionInfo, Version, ResGroups, UniqueID, UnityVersion, ResPublicLibraryCommits)

  std::shared_ptr<VersionInfo> Clone() const;  // shares the groups
  void Add(const std::string& key, std::shared_ptr<VersionItemInfo> value);
  void Refresh(const std::string& key, const std::shared_ptr<VersionItemInfo>& value);
  // One bundle of another file's group, which is begun here if need be.
  void Take(const std::string& key, const VersionItemInfo& from, const AssetBundleInfo& entry);
  std::shared_ptr<VersionItemInfo> GetVersionItemInfo(std::string_view key) const;
  std::vector<std::string> GetAssetBundlesByKey(std::string_view key) const;

  // Of a bundle in one group. What is missing is logged and gives an empty text, or the name as its address.
  std::string GetAssetBundleByKeyAndName(std::string_view key, std::string_view name) const;
  std::string GetAssetBundleHash(std::string_view key, std::string_view name) const;
  std::string GetAssetBundleMd5(std::string_view key, std::string_view name) const;
  std::string GetAssetBundlePathAddress(std::string_view key, std::string_view name) const;

  // Of a bundle in the first group that has it.
  const AssetBundleInfo* Find(std::string_view name) const;
  bool GetAssetBundleFromOutside(std::string_view name) const;
  std::string GetAssetBundleNameOutside(std::string_view name) const;

 private:
  const AssetBundleInfo* Entry(std::string_view operation, std::string_view key, std::string_view name) const;
};
