#pragma once
// VersionManager knows which bundles exist: those on this device from the local version file, those of the server from
// the remote one. The file that came with the game stands in for the local one, and that one for the server's: without
// a server nothing is newer than what is here. It tells what must be downloaded, and takes what has come into the local
// file.

#include <set>

#include "assets/versions/VersionInfo.h"
#include "engine/io/Http.h"
#include "framework/Singleton.h"
#include "sdk/SDKEvents.h"

// Neither what came with the game nor the download folder has a sound file of this bundle.
struct BundleLostEvent {
  std::string name;
};

class VersionManager : public Manager<VersionManager> {
 public:
  // --- Files ---
  std::shared_ptr<VersionInfo> GetLocalVersion() const { return local_; }
  std::shared_ptr<VersionInfo> GetRemoteVersion() const { return remote_; }
  void SetRemoteVersion(std::shared_ptr<VersionInfo> version) { remote_ = std::move(version); }
  void SaveVersionFile();
  void UseShipped();  // of what was downloaded, nothing counts until it is taken over anew
  void SaveInitialVersionFileToDownloadPath();
  std::shared_ptr<VersionInfo> LoadVersionFileInDownloadPath() const;  // none without a file that can be read
  bool IsNeedCopyFilesToDownloadPath() const;
  bool IsFirstInstall() const;

  // At the first start of an app: what an older one has downloaded stays only where it is this one's too. Then the
  // bundles that came with the app are copied into the download folder, where they stand in for damaged ones.
  bool IsNeedPatchVersionAfterOverLayInstall() const;
  Task<> PatchVersionAfterOverLayInstall();
  Task<> CheckInInitialPacketExport(bool forceExport);  // tried at each start until all are there
  void SetInitialPacketExported();

  // Reads the local file and fetches the remote one, unless that was done within the last day. Without a server, or
  // with one that sends no version file, the answer is false and the local file stands in.
  void LoadVersionFile(Callback<void(bool success)> onComplete);
  bool IsVersionInfoValid() const;

  // Without a network nothing is asked of the server. It ends by itself when the network is back.
  void StartOfflineMode();
  bool OfflineMode() const { return offline_; }
  // The file that came with the game counts for both, so that the start needs no server; with bundles that an older
  // version of the game has downloaded.
  void StartProtect() { StartProtectAndMergeDownloadedVersions(nullptr); }
  void StartProtectAndMergeDownloadedVersions(const std::shared_ptr<VersionInfo>& downloaded);
  void EndProtect();
  bool ProtectMode() const { return protect_; }

  // --- The app itself ---
  // Tells whether the server wants a newer app. It is asked once a day, and the start doesn't wait for it longer than
  // after the last answer: not at all, or `waitTimeWhenForce` seconds when the app had to be updated.
  void CheckAppVersion(Callback<void(AppUpdateResult)> callback, double waitTimeWhenForce);
  void CheckAppVersionSync(Callback<void(AppUpdateResult)> callback);  // waits for the server

  // --- Bundles on this device ---
  AssetBundleInfo GetAssetBundleInfo(std::string_view name) const;  // empty when nobody knows it
  // Where a bundle is read: from the downloads or, when it isn't there, from what came with the game.
  std::string GetBundleFile(std::string_view name) const;
  bool HasBundleFile(std::string_view name) const;
  // One that should have come with the game, while no server could send it.
  std::optional<std::string> FindMissingBundle() const;
  bool IsShipped(std::string_view name) const;  // the local file means the bundle that came with the game
  // That file is damaged: it is not read again, and counts as missing. True when there is another one to try.
  bool DropDamagedFile(std::string_view name);
  // Surely no newer one exists: the server has said so, or there is no server.
  bool IsLatest(std::string_view name) const;
  std::shared_ptr<VersionItemInfo> GetGroupVersion(std::string_view groupName) const;
  std::vector<std::string> GetFilesInGroup(std::string_view groupName) const;

  // --- What must be downloaded: bundles of a group with the sums of their new files ---
  // A group that is kept whole gives all its changed bundles, any other one the named bundle if it has changed.
  OrderedMap<std::string, std::string> GetUpdateFilesDict(std::string_view group, std::string_view bundle = {}) const;
  std::vector<std::string> GetUpdateFiles(std::string_view group, std::string_view bundle = {}) const;
  // Every changed bundle of the group, but of one that isn't kept whole only those that come with the game.
  OrderedMap<std::string, std::string> GenerateUpdateFileList(std::string_view group,
                                                              std::string_view bundle = {}) const;
  std::string GetRemoteAssetBundleUrl(std::string_view name) const;  // empty when the remote file doesn't list it
  std::string GetRemoteAssetBundlePathAddress(std::string_view name) const;
  // Takes downloaded bundles over into the local file.
  void RefreshRemoteToLocal(const std::vector<std::string>& files);
  void RefreshRemoteToLocal(std::string_view groupName, std::string_view bundle);

  // --- Versions ---
  std::string RemoteVersionFileName() const;
  int GetVersionCode() const;
  std::string GetResRootVersion() const { return remote_ ? remote_->Version : ""; }
  std::string GetResDesplayVersion() const;  // "v1.2.3"

 protected:
  void InitImmediately() override;

 private:
  static std::string LocalFile();
  static std::shared_ptr<VersionInfo> ReadBuiltIn();
  void ReadLocal();
  bool IsUsable(const std::string& file) const;
  bool BothLoaded() const;
  bool IsUpToDate(const AssetBundleInfo* mine, const AssetBundleInfo& remote) const;
  OrderedMap<std::string, std::string> FilesOnlyRemote(std::string_view group, std::string_view bundle) const;

  void OnRemoteFile(HttpRequest& request, const Callback<void(bool)>& onComplete);
  Task<> WatchNetwork();
  bool IsAppCheckDue();
  void AskForAppVersion(Callback<void(AppUpdateResult)> answer, std::optional<double> waitTimeWhenForce);
  Task<> AnswerAfter(double seconds, Callback<void(AppUpdateResult)> answer);

  std::shared_ptr<VersionInfo> builtIn_, local_, remote_;
  std::set<std::string> damaged_;  // files that could not be deleted
  bool offline_ = false, protect_ = false;
  // In game time; a day later it is time again.
  double fetchedRemoteFile_ = -1, checkedApp_ = -1;
  AppUpdateResult appStatus_ = AppUpdateResult::Newest;
};
