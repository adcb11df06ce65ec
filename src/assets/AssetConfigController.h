#pragma once
// The settings of the bundles: which folders become bundles, in which groups, and which of them come with the game.

#include "engine/core/Schema.h"

struct BundleState {
  std::string Path;  // the bundle's folder, below that of the content
  bool InInitialPacket = false;
  // From a library that several games share: its name, group and path there.
  bool FromOutside = false;
  std::string NameOutside;
  std::string GroupOutside;
  std::string PathOutside;
  std::string PathAddress;  // where it is stored and fetched; empty is the path
  FIELDS(BundleState, Path, InInitialPacket, FromOutside, NameOutside, GroupOutside, PathOutside, PathAddress)

  std::string Address() const;  // in lower case
};

struct BundleGroup {
  std::string GroupName;
  std::string Version;
  int GroupIndex = 0;
  std::vector<BundleState> Paths;
  bool UpdateWholeAB = false;
  FIELDS(BundleGroup, GroupName, Version, GroupIndex, Paths, UpdateWholeAB)

  std::vector<std::string> GetBundlePaths(bool inside) const;
  // Of a bundle by its name, in lower case with ".ab" at its end.
  std::string GetPathAddress(std::string_view path) const;
  bool IsInInitialPacket(std::string_view path) const;
  // The paths and addresses of what came with the game, in lower case. A path that stands twice throws.
  std::map<std::string, std::string> GetInInitialPacketPaths(bool inside) const;
  std::vector<BundleState> GetOutsideBundles() const;
  std::vector<BundleState> GetInInitialPacketOutsideBundles() const;
  const BundleState* GetBundleByPathOutside(std::string_view path) const;

 private:
  const BundleState* Find(std::string_view path) const;
};

struct AssetConfigController {
  std::string RootVersion = "v1_0_0";
  std::string IOSRootVersion = "v1_0_0";
  std::string VersionCode = "1";  // names the server's version file
  std::string IOSVersionCode = "1";
  bool UseAssetBundle = false;
  bool CopyBundleToDownloadPath = false;
  bool ResPubLibraryUseAssetBundle = true;
  std::vector<BundleGroup> Groups;
  std::vector<std::string> ActivityResPaths;  // folders that make no bundles
  std::string EnhancedEncryptionSecret;       // opens enciphered bundles
  std::string TextKey;                        // 16 characters, for enciphered texts
  FIELDS(AssetConfigController, RootVersion, IOSRootVersion, VersionCode, IOSVersionCode, UseAssetBundle,
         CopyBundleToDownloadPath, ResPubLibraryUseAssetBundle, Groups, ActivityResPaths, EnhancedEncryptionSecret,
         TextKey)

  static AssetConfigController& Instance();
  bool LocalMode() const { return CopyBundleToDownloadPath; }
  bool BundleMode() const { return !CopyBundleToDownloadPath || UseAssetBundle; }
  bool IsPathsNoRepetition() const;
};
