/*
 * Decides which file a bundle is read from, which bundles must be downloaded and whether the app
 * itself is too old. It compares three version files: builtIn_ came with the game, local_ is what
 * this device should use, and remote_ is what the server offers. InitImmediately must run first,
 * as the others read builtIn_ and local_; LoadVersionFile then fills remote_. The update lists
 * come from comparing local_ with remote_, and RefreshRemoteToLocal carries fetched entries over
 * and saves them. Two time stamps keep the server from being asked again within a day, and
 * damaged_ holds the paths that must not be read.
 */
#include "assets/versions/VersionManager.h"

#include "assets/AssetConfigController.h"
#include "assets/FilePathTools.h"
#include "assets/download/Requests.h"
#include "engine/core/Json.h"
#include "engine/io/Assets.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "framework/text/StringUtils.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/ConfigServer.h"
#include "sdk/ConfigurationController.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/ContentVersion.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

// None, after a log line, for a text that is no version file.
std::shared_ptr<VersionInfo> Parse(std::string_view text, std::string_view where) {
  auto version = std::make_shared<VersionInfo>();
  try {
    ReadJson(text, *version);
    for (auto& [key, group] : version->ResGroups)
      for (auto entry = group->AssetBundles.begin(); entry != group->AssetBundles.end();) {
        // Addresses are later joined to the download folder, for reading and for writing, so an
        // entry whose address climbs out of it is dropped here; the rest of the file stays in use.
        if (Files::Below("", entry->second.AssetBundlePathAddress)) {
          ++entry;
        } else {
          Log::Error("{0}: the bundle {1} leads out of its folder", where, entry->first);
          // erase gives the next entry, so only the other branch steps on.
          entry = group->AssetBundles.erase(entry);
        }
      }
    // Groups are counted, not bundles: one whose entries were all dropped above still makes the
    // file count.
    if (!version->ResGroups.empty()) return version;
    Log::Error("{0} lists no bundles", where);
  } catch (const JsonError& error) {
    Log::Error("{0} is no version file: {1}", where, error.what());
  }
  return nullptr;
}

// The stored file has no checksum, so it is believed only about what was downloaded. A wrong letter there makes a
// bundle wanted again; anywhere else it would hide one that came with the game for good.
void TakeDownloads(const VersionInfo& stored, VersionInfo& local) {
  for (auto& [groupName, group] : stored.ResGroups)
    for (auto& [name, entry] : group->AssetBundles) {
      // Take files an entry under its own name, so one whose key differs would land on another
      // bundle.
      if (entry.AssetBundleName != name) continue;
      // With hash A shipped, a stored A changes nothing and the shipped entry stays, a stored B is
      // taken, and so is a bundle that the game did not ship.
      const auto* shipped = local.Find(name);
      if (!shipped || shipped->HashString != entry.HashString) local.Take(groupName, *group, entry);
    }
}

// With groups of its own.
std::shared_ptr<VersionInfo> CopyOf(const VersionInfo& version) {
  // Clone shares the groups. Without the copies below, a Refresh of local_ would change builtIn_
  // as well, and IsShipped would take a downloaded bundle for the shipped one.
  auto copy = version.Clone();
  for (auto& [name, group] : copy->ResGroups) group = std::make_shared<VersionItemInfo>(*group);
  return copy;
}

std::string BuiltInText() {
  const auto text = LoadBuiltIn<TextAsset>("versionfile/Version");
  return text ? text->text : "";
}

}  // namespace

void VersionManager::InitImmediately() {
  // ReadLocal starts from a copy of builtIn_, so this comes first.
  builtIn_ = ReadBuiltIn();
  ReadLocal();
  // A finished download puts a new file in the old one's place, so the mark against that path is
  // lifted. The path is built from the server's address for the bundle, as that is where the
  // download belongs.
  EventBus::Register<DownloadFileEvent>(
      {this, [this](const DownloadFileEvent& event) {
         if (event.stage == "finish")
           damaged_.erase(FilePathTools::GetBundleLoadPath(GetRemoteAssetBundlePathAddress(event.name)));
       }});
}

// --- Files ---

std::string VersionManager::LocalFile() { return FilePathTools::GetBundleLoadPath("Version.txt"); }

std::shared_ptr<VersionInfo> VersionManager::ReadBuiltIn() {
  // An unreadable file gives an empty version instead of null, since builtIn_ is used everywhere
  // without a check.
  auto version = Parse(BuiltInText(), "The version file that came with the game");
  return version ? version : std::make_shared<VersionInfo>();
}

void VersionManager::ReadLocal() {
  local_ = CopyOf(*builtIn_);
  const auto stored = LoadVersionFileInDownloadPath();
  if (stored && stored->UniqueID == builtIn_->UniqueID) TakeDownloads(*stored, *local_);  // not an older game's
}

void VersionManager::SaveVersionFile() {
  if (!Files::Write(LocalFile(), WriteJson(*local_) + "\n")) Log::Error("{0} can't be written", LocalFile());
}

// Forgets all downloads in memory and in the stored file; the bundles themselves stay on the disk.
void VersionManager::UseShipped() {
  local_ = CopyOf(*builtIn_);
  SaveVersionFile();
}

// Writes the shipped text as it is; local_ is neither used nor changed.
void VersionManager::SaveInitialVersionFileToDownloadPath() { Files::Write(LocalFile(), BuiltInText() + "\n"); }

std::shared_ptr<VersionInfo> VersionManager::LoadVersionFileInDownloadPath() const {
  const auto text = Files::Read(LocalFile());
  return text ? Parse(*text, LocalFile()) : nullptr;
}

bool VersionManager::IsNeedCopyFilesToDownloadPath() const {
  // Compares the content's Version, while IsNeedPatchVersionAfterOverLayInstall compares the
  // build's UniqueID. A stored file that is absent or can't be parsed counts as different.
  const auto stored = LoadVersionFileInDownloadPath();
  return !stored || stored->Version != builtIn_->Version;
}

bool VersionManager::IsFirstInstall() const { return !FilePathTools::IsFileExists("Version.txt"); }

// --- The server's file ---

namespace {
constexpr double kDay = 86400;
// A stamp of zero or less means "not yet", however small the clock's value is. A stamp of 1000
// holds at 87399 and is over at 87400.
bool WithinADay(double since) { return since > 0 && Clock::Time() - since < kDay; }
}  // namespace

bool VersionManager::IsVersionInfoValid() const { return local_ && remote_ && WithinADay(fetchedRemoteFile_); }

void VersionManager::LoadVersionFile(Callback<void(bool)> onComplete) {
  if (IsVersionInfoValid()) return onComplete(true);
  // local_ is built anew from the disk, so changes that were not saved are lost here.
  ReadLocal();
  if (offline_ || ConfigurationController::Instance().ResServerURL().empty()) {
    // With nobody to ask, the device's own file stands in for the server's, so no hash can differ.
    // The time stamp stays as it was, and the next call comes through here again.
    remote_ = CopyOf(*local_);
    return onComplete(true);
  }
  const auto request = Requests::Get(FilePathTools::AssetBundleDownloadPath() + "/" + RemoteVersionFileName());
  request->onDone += {this, [this, onComplete](HttpRequest& done) { OnRemoteFile(done, onComplete); }};
  Http::Send(request);
}

void VersionManager::OnRemoteFile(HttpRequest& request, const Callback<void(bool)>& onComplete) {
  if (const auto failure = Requests::FailureOf(request))
    Log::Error(*failure);
  else if (auto fetched = Parse(request.reply, request.url)) {
    // An older game's content may lack what this one needs.
    if (ContentVersion::IsBefore(fetched->Version, builtIn_->Version)) {
      Log::Note("{0} is of {1}, so this game keeps its own content", request.url, fetched->Version);
      // The shipped file then serves as the server's, and the fetch still counts as a success: it
      // is stamped and not repeated for a day.
      fetched = CopyOf(*builtIn_);
    }
    remote_ = std::move(fetched);
    StorageManager::Instance().GetStorage<StorageCommon>().resVersion = remote_->Version;
    fetchedRemoteFile_ = Clock::Time();
    return onComplete(true);
  }
  // A failed request and an unreadable reply both end here. The game goes on with what it has, and
  // as no stamp is set, the next LoadVersionFile asks again.
  remote_ = CopyOf(*local_);
  onComplete(false);
}

void VersionManager::StartOfflineMode() {
  // While this is set, LoadVersionFile sends no request and no app check is due.
  offline_ = true;
  Run(WatchNetwork());
}

Task<> VersionManager::WatchNetwork() {
  // Offline mode lasts at least ten seconds, even if the network is back sooner; after that it is
  // looked at once a second.
  co_await Seconds(10);
  while (Device::Get().reachability == Reachability::None) co_await Seconds(1);
  offline_ = false;
}

void VersionManager::StartProtectAndMergeDownloadedVersions(const std::shared_ptr<VersionInfo>& downloaded) {
  // At least 1, because WithinADay takes zero for "not yet".
  checkedApp_ = fetchedRemoteFile_ = std::max(Clock::Time(), 1.0);  // nothing is due for a day
  // Read twice on purpose: each file gets groups of its own.
  local_ = ReadBuiltIn();
  remote_ = ReadBuiltIn();
  if (downloaded)
    for (auto& [name, group] : downloaded->ResGroups) {
      // A group that the game doesn't ship is taken whole, and both files then hold the same
      // object.
      if (!local_->GetVersionItemInfo(name)) {
        local_->Add(name, group);
        remote_->Add(name, group);
        continue;
      }
      // In a group that the game ships too, its own entries win and only unknown bundles are
      // added. Both files get the same ones, so their hashes agree and only a missing file can
      // still be wanted.
      for (auto& [bundle, entry] : group->AssetBundles)
        for (auto& file : {local_, remote_})
          if (!file->GetVersionItemInfo(name)->Find(bundle)) file->GetVersionItemInfo(name)->Add(bundle, entry);
    }
  SaveVersionFile();
  protect_ = true;
}

void VersionManager::EndProtect() {
  // A negative stamp fails WithinADay at once, so both the version file and the app check are due
  // again.
  checkedApp_ = fetchedRemoteFile_ = -kDay;
  offline_ = protect_ = false;
}

// --- The app itself ---

namespace {

constexpr auto* kWaitTime = "CheckAppVersionWaitTime";

// Whoever answers first is heard, the others not.
Callback<void(AppUpdateResult)> Once(Callback<void(AppUpdateResult)> callback) {
  // The timer and the server's reply each hold a copy of this function, so the callback sits
  // behind a shared pointer. It is taken out before it is called; a later answer, even one given
  // during that call, finds it gone.
  return [callback = std::make_shared<Callback<void(AppUpdateResult)>>(std::move(callback))](AppUpdateResult result) {
    std::exchange(*callback, nullptr)(result);
  };
}

// {"google": 120, "force": {"google": true}}: the oldest version that will do, and whether an older one must update.
AppUpdateResult CompareVersions(const std::string& reply) {
  if (reply.empty()) return AppUpdateResult::Newest;  // the server asks for no version
  int wanted = 0;
  bool force = false;
  try {
    const auto json = Json::Parse(reply);
    wanted = json["google"].Get<int>();
    const auto& forced = json["force"];
    // "force" may be an object or a text that holds the same JSON, such as "{\"google\": true}".
    force = (forced.IsText() ? Json::Parse(forced.Get<std::string>()) : forced)["google"].Get<bool>();
  } catch (const JsonError& error) {
    // Reading goes on with what was set so far. force is assigned last, so a broken reply can at
    // most suggest an update: with "google" read as 120 and "force" unreadable, version 119 gets
    // Suggested.
    Log::Error("The server's versions can't be read: {0}", error.what());
  }
  const int mine = WrenlyNativeBridge::GetVersionCode();
  Log::Note("localVersionCode : {0}   remoteVersionCode : {1}", mine, wanted);
  if (mine >= wanted) return AppUpdateResult::Newest;
  return force ? AppUpdateResult::Force : AppUpdateResult::Suggested;
}

}  // namespace

bool VersionManager::IsAppCheckDue() { return !offline_ && !WithinADay(checkedApp_); }

void VersionManager::CheckAppVersion(Callback<void(AppUpdateResult)> callback, double waitTimeWhenForce) {
  if (!IsAppCheckDue()) return callback(appStatus_);
  const auto answer = Once(std::move(callback));
  // The wait is the one stored after the last answer: waitTimeWhenForce if that was Force,
  // otherwise 0. So a player who had to update before is held until the server answers or that
  // time is over, and others hardly wait. The timer gives the status known by then.
  Run(AnswerAfter(Preferences::GetReal(kWaitTime), answer));
  AskForAppVersion(answer, waitTimeWhenForce);
}

void VersionManager::CheckAppVersionSync(Callback<void(AppUpdateResult)> callback) {
  if (!IsAppCheckDue()) return callback(appStatus_);
  // No timer runs here, so the callback waits for the server's reply, and the stored wait time is
  // left alone.
  AskForAppVersion(std::move(callback), std::nullopt);
}

Task<> VersionManager::AnswerAfter(double seconds, Callback<void(AppUpdateResult)> answer) {
  co_await RealSeconds(seconds);
  answer(appStatus_);
}

void VersionManager::AskForAppVersion(Callback<void(AppUpdateResult)> answer, std::optional<double> waitTimeWhenForce) {
  // Stamped before the reply is there: a second check in the meantime gets the present appStatus_
  // at once instead of sending another request. A failed check keeps the stamp too.
  checkedApp_ = Clock::Time();
  SendCommonGameEvent(CommonGameEventType::CheckUpdateStart);
  ConfigServer::Ask("minSupportAppVer", [this, alive = Ref<VersionManager>(this), answer,
                                         waitTimeWhenForce](const ConfigReply& reply) {
    // The reply may arrive after the manager is gone, and then no field may be touched.
    if (!alive) return;
    if (!reply.error.empty()) {
      Log::Note("check version get config failed with errno = {0} errmsg = {1}", reply.error, reply.message);
      // A server that can't be reached must not lock a player out, so this also replaces an
      // earlier Force.
      appStatus_ = AppUpdateResult::Newest;
      SendCommonGameEvent(CommonGameEventType::CheckUpdateFailure, {reply.error, reply.message});
      return answer(appStatus_);
    }
    appStatus_ = CompareVersions(reply.json);
    // The result's number is the index, so the names must stay in the order of AppUpdateResult.
    constexpr const char* names[] = {"Newest", "Suggested", "Force"};
    EventBus::Send(CheckUpdateEvent{CheckUpdateEvent::CHECK_UPDATE_EVENT_TYPE_FINISH, appStatus_, ""});
    SendCommonGameEvent(CommonGameEventType::CheckUpdateSuccess, {names[static_cast<int>(appStatus_)]});
    if (waitTimeWhenForce)
      Preferences::SetReal(kWaitTime, appStatus_ == AppUpdateResult::Force ? *waitTimeWhenForce : 0);
    answer(appStatus_);
  });
}

// --- Bundles on this device ---

AssetBundleInfo VersionManager::GetAssetBundleInfo(std::string_view name) const {
  const auto* entry = local_->Find(name);
  return entry ? *entry : AssetBundleInfo();
}

bool VersionManager::IsShipped(std::string_view name) const {
  // The hash decides, not the place: once local_ holds an entry with another hash, the shipped
  // file is out of date.
  const auto *mine = local_->Find(name), *shipped = builtIn_->Find(name);
  return mine && shipped && mine->HashString == shipped->HashString;
}

bool VersionManager::IsUsable(const std::string& file) const {
  // With an error code, a path that can't be examined counts as no file instead of throwing.
  std::error_code error;
  return !damaged_.contains(file) && std::filesystem::is_regular_file(file, error);
}

// Downloads of an older game may still lie here: they come first only where the local file means another bundle than
// the one that came with the game.
std::string VersionManager::GetBundleFile(std::string_view name) const {
  auto addressIn = [name](const VersionInfo& file) {
    const auto* entry = file.Find(name);
    return entry && !entry->AssetBundlePathAddress.empty() ? entry->AssetBundlePathAddress : std::string(name);
  };
  const auto shipped = FilePathTools::streamingAssetsPath_Platform() + "/" + addressIn(*builtIn_);
  // The shipped file comes first while its hash is the wanted one. If it is unusable or another
  // bundle is wanted, the download folder is tried. If that fails too, the shipped path is
  // returned unchecked, so callers that need a real file ask HasBundleFile.
  if (IsShipped(name) && IsUsable(shipped)) return shipped;
  // Checked again because addressIn may fall back to the bare name, which Parse has not looked at.
  const auto stored = Files::Below(FilePathTools::persistentDataPath_Platform(), addressIn(*local_));
  return stored && IsUsable(*stored) ? *stored : shipped;
}

bool VersionManager::HasBundleFile(std::string_view name) const { return IsUsable(GetBundleFile(name)); }

std::optional<std::string> VersionManager::FindMissingBundle() const {
  // With a server, a missing bundle can still be downloaded, so only a game without one reports
  // it.
  if (!ConfigurationController::Instance().ResServerURL().empty()) return std::nullopt;
  for (auto& group : AssetConfigController::Instance().Groups)
    for (auto& bundle : group.Paths) {
      const auto name = ToLower(bundle.Path) + ".ab";
      if (bundle.InInitialPacket && !HasBundleFile(name)) return name;
    }
  return std::nullopt;
}

bool VersionManager::DropDamagedFile(std::string_view name) {
  const auto file = GetBundleFile(name);
  const bool isThere = IsUsable(file), isStored = file.starts_with(FilePathTools::persistentDataPath_Platform());
  // A downloaded file is deleted. A shipped one, or one that can't be deleted, is put on the
  // damaged list instead, which makes IsUsable refuse it.
  if (std::error_code error; isThere && (!isStored || !std::filesystem::remove(file, error))) damaged_.insert(file);
  // GetBundleFile now chooses anew: after a bad download is deleted, an intact shipped file may
  // take over, and nothing is lost.
  if (HasBundleFile(name)) return true;
  auto ships = [name](const BundleGroup& group) { return group.IsInInitialPacket(name); };
  // A bundle that was simply not downloaded yet is not reported as lost; it must have been there
  // or belong to the initial packet.
  if (isThere || std::ranges::any_of(AssetConfigController::Instance().Groups, ships))
    EventBus::Send(BundleLostEvent{std::string(name)});
  return false;
}

bool VersionManager::IsLatest(std::string_view name) const {
  if (ConfigurationController::Instance().ResServerURL().empty()) return true;
  // Without a server file from the last day nothing is known to be the latest, so the answer is
  // false.
  const auto* offered = IsVersionInfoValid() ? remote_->Find(name) : nullptr;
  return offered && IsUpToDate(local_->Find(name), *offered);
}

std::shared_ptr<VersionItemInfo> VersionManager::GetGroupVersion(std::string_view groupName) const {
  return local_->GetVersionItemInfo(groupName);
}

std::vector<std::string> VersionManager::GetFilesInGroup(std::string_view groupName) const {
  if (!GetGroupVersion(groupName)) Log::Error("grounName {0}, Not Exsits!", groupName);
  return local_->GetAssetBundlesByKey(groupName);
}

// --- What must be downloaded ---

bool VersionManager::BothLoaded() const {
  if (!local_ || !remote_) Log::Error("Version文件出错");  // "Faulty version file"
  return local_ && remote_;
}

// Equal hashes count only while the file is there: a downloaded one, or the one that came with the game as long as the
// local file still means that one.
bool VersionManager::IsUpToDate(const AssetBundleInfo* mine, const AssetBundleInfo& remote) const {
  // Trimmed, so that a stray space or line end in one file doesn't cause a download.
  if (!mine || StringUtils::Trim(mine->HashString) != StringUtils::Trim(remote.HashString)) return false;
  if (IsShipped(remote.AssetBundleName)) return HasBundleFile(remote.AssetBundleName);
  // The same content under a new address is fetched again, because it will be looked for at the
  // new place.
  return mine->AssetBundlePathAddress == remote.AssetBundlePathAddress &&
         IsUsable(FilePathTools::GetBundleLoadPath(remote.AssetBundlePathAddress));
}

OrderedMap<std::string, std::string> VersionManager::FilesOnlyRemote(std::string_view group,
                                                                     std::string_view bundle) const {
  OrderedMap<std::string, std::string> files;
  // This device has no such group, so there is nothing to compare, and the server's own
  // UpdateWholeGroup decides between all its bundles and the one asked for.
  const auto remote = remote_->GetVersionItemInfo(group);
  if (!remote)
    Log::Error("远端和本地的version文件都不包含:{0}",
               group);  // "Neither the server's version file nor the local one has"
  else
    for (auto& [name, entry] : remote->AssetBundles)
      if (remote->UpdateWholeGroup || name == bundle) files[name] = entry.Md5;
  return files;
}

OrderedMap<std::string, std::string> VersionManager::GetUpdateFilesDict(std::string_view group,
                                                                        std::string_view bundle) const {
  OrderedMap<std::string, std::string> files;
  if (!BothLoaded()) return files;
  const auto local = local_->GetVersionItemInfo(group), remote = remote_->GetVersionItemInfo(group);
  if (!local) return FilesOnlyRemote(group, bundle);
  if (!remote) return files;
  // In a whole-group update, asking for one bundle gives every outdated one of the group: if only
  // a and c of a, b and c have changed, asking for b gives a and c. Otherwise the result is the
  // bundle itself or nothing. Bundles that only the local file has are not listed.
  for (auto& [name, entry] : remote->AssetBundles)
    if ((local->UpdateWholeGroup || name == bundle) && !IsUpToDate(local->Find(name), entry)) files[name] = entry.Md5;
  return files;
}

std::vector<std::string> VersionManager::GetUpdateFiles(std::string_view group, std::string_view bundle) const {
  std::vector<std::string> names;
  for (auto& [name, md5] : GetUpdateFilesDict(group, bundle)) names.push_back(name);
  return names;
}

OrderedMap<std::string, std::string> VersionManager::GenerateUpdateFileList(std::string_view group,
                                                                            std::string_view bundle) const {
  OrderedMap<std::string, std::string> files;
  if (!BothLoaded()) return files;
  const auto local = local_->GetVersionItemInfo(group), remote = remote_->GetVersionItemInfo(group);
  if (!local) return FilesOnlyRemote(group, bundle);
  if (!remote) return files;
  // The first path that the name starts with decides: "Maps/Two" covers "maps/two.ab" and
  // "maps/two_b.ab". A bundle that no path covers counts as one that comes with the game.
  auto comesLater = [&](const std::string& name) {  // not with the game, but when a player gets there
    for (auto& settings : AssetConfigController::Instance().Groups) {
      if (settings.GroupName != group) continue;
      for (auto& state : settings.Paths)
        if (name.starts_with(ToLower(state.Path))) return !state.InInitialPacket;
    }
    return false;
  };
  // Unlike GetUpdateFilesDict, this gathers all outdated bundles of the group, leaving out the
  // later ones unless the group is updated whole. The bundle argument matters only when the group
  // is new to this device.
  for (auto& [name, entry] : remote->AssetBundles)
    if ((local->UpdateWholeGroup || !comesLater(name)) && !IsUpToDate(local->Find(name), entry))
      files[name] = entry.Md5;
  return files;
}

std::string VersionManager::GetRemoteAssetBundleUrl(std::string_view name) const {
  const auto* entry = remote_ ? remote_->Find(name) : nullptr;
  if (!entry) return "";
  // The game's own bundles lie in a folder named after the version, as in v1_0_2/maps/two.ab. A
  // library's bundle lies on the server of the commit with the matching CustomName; without such a
  // commit the address is empty.
  if (!entry->FromOutside)
    return FilePathTools::AssetBundleDownloadPath() + "/" + remote_->Version + "/" + std::string(name);
  for (auto& commit : remote_->ResPublicLibraryCommits)
    if (commit->CustomName == entry->AssetBundleNameOutside)
      return commit->GetResServerURL(false) + "/" + entry->AssetBundlePathOutside;
  return "";
}

std::string VersionManager::GetRemoteAssetBundlePathAddress(std::string_view name) const {
  const auto* entry = remote_ ? remote_->Find(name) : nullptr;
  return entry ? entry->AssetBundlePathAddress : std::string(name);
}

void VersionManager::RefreshRemoteToLocal(const std::vector<std::string>& files) {
  if (!BothLoaded()) return;
  for (auto& [groupName, remote] : remote_->ResGroups)
    for (auto& [name, entry] : remote->AssetBundles) {
      // From here on local_ means the server's bundle, and GetBundleFile looks for it in the
      // download folder. Names that the server's file lacks are passed over.
      if (std::ranges::find(files, name) != files.end()) local_->Take(groupName, *remote, entry);
    }
  SaveVersionFile();
}

void VersionManager::RefreshRemoteToLocal(std::string_view groupName, std::string_view bundle) {
  if (!BothLoaded()) return;
  const auto local = GetGroupVersion(groupName), remote = remote_->GetVersionItemInfo(groupName);
  // A group unknown to this device is left alone here, while the other overload begins it through
  // Take.
  if (!local) return;
  const auto* entry = remote ? remote->Find(bundle) : nullptr;
  // The whole map is replaced, so bundles that the server no longer lists vanish from the local
  // group as well.
  if (remote && local->UpdateWholeGroup)
    local->AssetBundles = remote->AssetBundles;
  else if (entry)
    local->Refresh(std::string(bundle), *entry);
  else
    return Log::Error("远端没有资源:{0}", bundle);  // "The server lacks"
  SaveVersionFile();
}

// --- Versions ---

std::string VersionManager::RemoteVersionFileName() const {
  return "Version." + AssetConfigController::Instance().VersionCode + ".txt";
}

int VersionManager::GetVersionCode() const {
  const auto& code = AssetConfigController::Instance().VersionCode;
  const auto number = StringUtils::ReadWhole<int>(code);
  // A code that is no number gives 0 after the warning.
  if (!number) Log::Warning("version is not in proper format. err = {0}", code);
  return number.value_or(0);
}

std::string VersionManager::GetResDesplayVersion() const {
  if (!remote_) return "v0.0.0";
  // A copy, as remote_->Version also names the server's folder and must keep its underscores:
  // v1_0_2 is shown as v1.0.2.
  auto version = remote_->Version;
  std::ranges::replace(version, '_', '.');
  return version;
}
