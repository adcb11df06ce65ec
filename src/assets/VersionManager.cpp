/*
 * Knows which bundles the device has and which ones the server offers, and works out from the
 * difference what must be downloaded. Three version files take part: builtIn_ is what came with
 * the game, local_ begins as a second reading of it and is saved to the download folder, and
 * remote_ is the server's. The update lists compare remote_ with local_. Once files have arrived,
 * RefreshRemoteToLocal copies their entries into local_ and saves it. InitImmediately has to come
 * first, as lookups such as GetAssetBundleInfo use local_ without a check.
 */
#include "assets/VersionManager.h"

#include "assets/AssetConfigController.h"
#include "assets/FilePathTools.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "framework/StringUtils.h"

namespace {

// None, after a log line, for a text that is no version file.
std::shared_ptr<VersionInfo> Parse(std::string_view text, std::string_view where) {
  // JsonError ends here and becomes a null, so callers test a pointer and need no catch. A text
  // that parses but holds no groups is refused too. The second argument serves only the log lines.
  auto version = std::make_shared<VersionInfo>();
  try {
    ReadJson(text, *version);
    if (!version->ResGroups.empty()) return version;
    Log::Error("{0} lists no bundles", where);
  } catch (const JsonError& error) {
    Log::Error("{0} is no version file: {1}", where, error.what());
  }
  return nullptr;
}

std::string BuiltInText() {
  const auto text = LoadBuiltIn<TextAsset>("versionfile/Version");
  return text ? text->text : "";
}

}  // namespace

void VersionManager::InitImmediately() {
  // Two readings and not one shared object: RefreshRemoteToLocal changes local_, while builtIn_
  // has to go on telling what shipped, or IsUpToDate would compare a download with itself.
  builtIn_ = ReadBuiltIn();
  local_ = ReadBuiltIn();
}

// --- Files ---

std::string VersionManager::LocalFile() { return FilePathTools::GetBundleLoadPath("Version.txt"); }

std::shared_ptr<VersionInfo> VersionManager::ReadBuiltIn() {
  // The result is never null. An unreadable file gives an empty VersionInfo, which is why builtIn_
  // and local_ can be dereferenced after InitImmediately.
  auto version = Parse(BuiltInText(), "The version file that came with the game");
  return version ? version : std::make_shared<VersionInfo>();
}

void VersionManager::SaveVersionFile() {
  // Writes the whole of local_. A failure is only logged, and memory then stays ahead of the disk
  // until a later save succeeds.
  if (!Files::Write(LocalFile(), WriteJson(*local_) + "\n")) Log::Error("{0} can't be written", LocalFile());
}

// Stores the shipped text unparsed; local_ is neither read nor changed.
void VersionManager::SaveInitialVersionFileToDownloadPath() { Files::Write(LocalFile(), BuiltInText() + "\n"); }

std::shared_ptr<VersionInfo> VersionManager::LoadVersionFileInDownloadPath() const {
  // Null for a file that can't be read as well as for one that Parse refuses;
  // IsNeedCopyFilesToDownloadPath treats both alike.
  const auto text = Files::Read(LocalFile());
  return text ? Parse(*text, LocalFile()) : nullptr;
}

bool VersionManager::IsNeedCopyFilesToDownloadPath() const {
  // Versions are compared for equality, not for order: with 1.2 stored and 1.1 built in the answer
  // is true, just as with nothing stored.
  const auto stored = LoadVersionFileInDownloadPath();
  return !stored || stored->Version != builtIn_->Version;
}

// Looks only whether the file is there. A damaged one is no first install, though
// IsNeedCopyFilesToDownloadPath still asks for a copy then.
bool VersionManager::IsFirstInstall() const { return !FilePathTools::IsFileExists("Version.txt"); }

// --- Bundles on this device ---

AssetBundleInfo VersionManager::GetAssetBundleInfo(std::string_view name) const {
  // The entry is returned by value, so a later refresh doesn't change what the caller holds. An
  // unknown name gives a default entry and no error.
  const auto* entry = local_->Find(name);
  return entry ? *entry : AssetBundleInfo();
}

std::string VersionManager::GetBundleFile(std::string_view address) const {
  // A file in the download folder goes before the one that came with the game. The second path is
  // given without a look at the disk; HasBundleFile is the one that checks.
  if (FilePathTools::IsFileExists(address)) return FilePathTools::GetBundleLoadPath(address);
  return FilePathTools::streamingAssetsPath_Platform() + "/" + std::string(address);
}

bool VersionManager::HasBundleFile(std::string_view address) const { return std::filesystem::exists(GetBundleFile(address)); }

std::shared_ptr<VersionItemInfo> VersionManager::GetGroupVersion(std::string_view groupName) const {
  // Hands out the stored group and no copy: the second RefreshRemoteToLocal edits the group
  // through this pointer and then saves local_.
  return local_->GetVersionItemInfo(groupName);
}

std::vector<std::string> VersionManager::GetFilesInGroup(std::string_view groupName) const {
  if (!GetGroupVersion(groupName)) Log::Error("grounName {0}, Not Exsits!", groupName);
  return local_->GetAssetBundlesByKey(groupName);
}

// --- What must be downloaded ---

bool VersionManager::BothLoaded() const {
  // Callers answer false with an empty list or no change, so an empty update list can also mean
  // that a version file isn't loaded.
  if (!local_ || !remote_) Log::Error("Version文件出错");
  return local_ && remote_;
}

// Equal hashes count only while the file is there: a downloaded one, or the one that came with the game as long as the
// local file still means that one.
bool VersionManager::IsUpToDate(const VersionItemInfo& localGroup, const AssetBundleInfo& remote) const {
  const auto* mine = localGroup.Find(remote.AssetBundleName);
  // Trimming keeps a stray blank or line break around a hash from causing a download. A bundle
  // that the local group doesn't list is out of date.
  if (!mine || StringUtils::Trim(mine->HashString) != StringUtils::Trim(remote.HashString)) return false;
  if (FilePathTools::IsFileExists(remote.AssetBundlePathAddress)) return true;
  // Without a downloaded file the shipped one may serve, if local_ still records its hash. Say the
  // game came with hash A and a download brought B: when that file is gone, B isn't A and the
  // bundle is wanted again.
  const auto* shipped = builtIn_->Find(remote.AssetBundleName);
  return shipped && shipped->HashString == mine->HashString && HasBundleFile(shipped->AssetBundlePathAddress);
}

OrderedMap<std::string, std::string> VersionManager::FilesOnlyRemote(std::string_view group, std::string_view bundle) const {
  OrderedMap<std::string, std::string> files;
  // The local file lacks the group, so there are no hashes to compare and entries are taken as
  // they are. In a group of a and b, asking for b gives b alone, or both when the remote group
  // updates as a whole.
  const auto remote = remote_->GetVersionItemInfo(group);
  if (!remote) Log::Error("远端和本地的version文件都不包含:{0}", group);
  else for (auto& [name, entry] : remote->AssetBundles)
    if (remote->UpdateWholeGroup || name == bundle) files[name] = entry.Md5;
  return files;
}

OrderedMap<std::string, std::string> VersionManager::GetUpdateFilesDict(std::string_view group, std::string_view bundle) const {
  OrderedMap<std::string, std::string> files;
  if (!BothLoaded()) return files;
  const auto local = local_->GetVersionItemInfo(group), remote = remote_->GetVersionItemInfo(group);
  if (!local) return FilesOnlyRemote(group, bundle);
  // A group that the server doesn't list has nothing to fetch.
  if (!remote) return files;
  // HashString decides whether a bundle is wanted, while the Md5 that goes into the result is what
  // the downloaded bytes are checked against.
  for (auto& [name, entry] : remote->AssetBundles)
    if ((local->UpdateWholeGroup || name == bundle) && !IsUpToDate(*local, entry)) files[name] = entry.Md5;
  return files;
}

std::vector<std::string> VersionManager::GetUpdateFiles(std::string_view group, std::string_view bundle) const {
  std::vector<std::string> names;
  for (auto& [name, md5] : GetUpdateFilesDict(group, bundle)) names.push_back(name);
  return names;
}

OrderedMap<std::string, std::string> VersionManager::GenerateUpdateFileList(std::string_view group, std::string_view bundle) const {
  OrderedMap<std::string, std::string> files;
  if (!BothLoaded()) return files;
  const auto local = local_->GetVersionItemInfo(group), remote = remote_->GetVersionItemInfo(group);
  // The bundle argument matters only on this path. Below, the packet settings choose.
  if (!local) return FilesOnlyRemote(group, bundle);
  if (!remote) return files;
  auto comesLater = [&](const std::string& name) {  // not with the game, but when a player gets there
    // The first path that begins the name decides, so the order of Paths counts, and a name that
    // fits none is due now. With Configs in the initial packet and Maps not, configs/well.ab is
    // listed and maps/a.ab is left out.
    for (auto& settings : AssetConfigController::Instance().Groups) {
      if (settings.GroupName != group) continue;
      for (auto& state : settings.Paths)
        if (name.starts_with(ToLower(state.Path))) return !state.InInitialPacket;
    }
    return false;
  };
  // UpdateWholeGroup overrides the settings: then the bundles that would come later are listed
  // too.
  for (auto& [name, entry] : remote->AssetBundles)
    if ((local->UpdateWholeGroup || !comesLater(name)) && !IsUpToDate(*local, entry)) files[name] = entry.Md5;
  return files;
}

std::string VersionManager::GetRemoteAssetBundleUrl(std::string_view name) const {
  // Needs remote_ to be set. An empty result means that no address is known, and
  // BreakPointDownloader fails such a download at once.
  const auto* entry = remote_->Find(name);
  if (!entry) return "";
  // Version 1.2 and the name a.ab give the download path followed by /1.2/a.ab.
  if (!entry->FromOutside)
    return FilePathTools::AssetBundleDownloadPath() + "/" + remote_->Version + "/" + std::string(name);
  // For a bundle from outside, the commit whose CustomName matches supplies the server, and the
  // entry's own outside path replaces the name.
  for (auto& commit : remote_->ResPublicLibraryCommits)
    if (commit->CustomName == entry->AssetBundleNameOutside)
      return commit->GetResServerURL(false) + "/" + entry->AssetBundlePathOutside;
  return "";
}

std::string VersionManager::GetRemoteAssetBundlePathAddress(std::string_view name) const {
  const auto* entry = remote_->Find(name);
  // An unlisted name counts as its own address, so a file that the version file doesn't know still
  // gets a place.
  return entry ? entry->AssetBundlePathAddress : std::string(name);
}

void VersionManager::RefreshRemoteToLocal(const std::vector<std::string>& files) {
  if (!BothLoaded()) return;
  // Goes through the server's groups and not through the given names, because the group of each
  // entry is needed. Names that the server doesn't list are passed over.
  for (auto& [groupName, remote] : remote_->ResGroups)
    for (auto& [name, entry] : remote->AssetBundles) {
      if (std::ranges::find(files, name) == files.end()) continue;
      // The index operator adds an empty pointer for a group that local_ lacks, so it has to be
      // filled before Refresh. A new group gets only the bundles that have arrived, not the
      // server's whole list.
      auto& local = local_->ResGroups[groupName];
      if (!local) {
        local = std::make_shared<VersionItemInfo>();
        local->Version = remote->Version;
        local->UpdateWholeGroup = remote->UpdateWholeGroup;
      }
      local->Refresh(name, entry);
    }
  SaveVersionFile();
}

void VersionManager::RefreshRemoteToLocal(std::string_view groupName, std::string_view bundle) {
  if (!BothLoaded()) return;
  const auto local = GetGroupVersion(groupName), remote = remote_->GetVersionItemInfo(groupName);
  // Unlike the overload above, this one doesn't create a missing group.
  if (!local) return;
  const auto* entry = remote ? remote->Find(bundle) : nullptr;
  // Replacing the whole list also drops entries that the server no longer has. In that case the
  // bundle argument isn't looked at.
  if (remote && local->UpdateWholeGroup) local->AssetBundles = remote->AssetBundles;
  else if (entry) local->Refresh(std::string(bundle), *entry);
  else return Log::Error("远端没有资源:{0}", bundle);
  SaveVersionFile();
}

// --- Versions ---

std::string VersionManager::RemoteVersionFileName() const {
  return "Version." + AssetConfigController::Instance().VersionCode + ".txt";
}

int VersionManager::GetVersionCode() const {
  const auto& code = AssetConfigController::Instance().VersionCode;
  // A code that is no whole number gives 0 and a warning.
  const auto number = StringUtils::ReadWhole<int>(code);
  if (!number) Log::Warning("version is not in proper format. err = {0}", code);
  return number.value_or(0);
}

std::string VersionManager::GetResDesplayVersion() const {
  if (!remote_) return "v0.0.0";
  // Has to be a copy: the replacement works in place, and remote_->Version is part of the download
  // addresses. 1_2_3 is shown as 1.2.3.
  auto version = remote_->Version;
  std::ranges::replace(version, '_', '.');
  return version;
}
