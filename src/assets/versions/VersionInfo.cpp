/*
 * Answers questions about a version file held in memory and edits it. Groups are found by key and
 * bundles by name inside a group, so a lookup goes through GetVersionItemInfo first and then the
 * group's own Find. The results of Find and Entry point into the maps and are no copies. Add
 * leaves what is there, Refresh replaces it, and Take does the same for a single bundle of another
 * file.
 */
#include "assets/versions/VersionInfo.h"

#include "sdk/ConfigurationController.h"

void VersionItemInfo::Add(const std::string& key, const AssetBundleInfo& value) {
  // "Two bundles have this name".
  if (!AssetBundles.try_emplace(key, value).second) Log::Note("AssetBundle重名:{0}", key);
}

void VersionItemInfo::Refresh(const std::string& key, const AssetBundleInfo& value) {
  AssetBundles.insert_or_assign(key, value);
}

const AssetBundleInfo* VersionItemInfo::Find(std::string_view name) const {
  const auto found = AssetBundles.find(name);
  return found != AssetBundles.end() ? &found->second : nullptr;
}

// A library keeps all its versions; games take the one with this number.
std::string ResPublicLibraryCommit::GetVersionFileUrl(bool forceBeta) const {
  return Folder(forceBeta) + "/Version.10000.txt";
}
std::string ResPublicLibraryCommit::GetResServerURL(bool forceBeta) const { return Folder(forceBeta) + "/v10000_0_1"; }

std::string ResPublicLibraryCommit::Folder(bool forceBeta) const {
  // Any status but RELEASE leads to the beta server; forceBeta can only turn a release build to
  // beta, not the other way round.
  const bool beta = forceBeta || ConfigurationController::Instance().version != VersionStatus::RELEASE;
  return (beta ? Res_Server_URL_Beta : Res_Server_URL_Release) + "/android/" + Commit;
}

// Only the map of pointers is copied: a Refresh of a group in the clone shows in the original too.
std::shared_ptr<VersionInfo> VersionInfo::Clone() const { return std::make_shared<VersionInfo>(*this); }

void VersionInfo::Add(const std::string& key, std::shared_ptr<VersionItemInfo> value) {
  // "Two groups have this name".
  if (!ResGroups.try_emplace(key, std::move(value)).second) Log::Note("资源组重名:{0}", key);
}

void VersionInfo::Refresh(const std::string& key, const std::shared_ptr<VersionItemInfo>& value) {
  // A new group is stored as the very object passed in, so both files share it afterwards. A known
  // group is merged bundle by bundle: bundles that value lacks stay, and so do the group's own
  // Version and UpdateWholeGroup.
  const auto group = GetVersionItemInfo(key);
  if (!group)
    Add(key, value);
  else
    for (auto& [name, entry] : value->AssetBundles) group->Refresh(name, entry);
}

void VersionInfo::Take(const std::string& key, const VersionItemInfo& from, const AssetBundleInfo& entry) {
  // The index operator puts a null pointer under a new key, which must be filled before use. The
  // new group gets the source's version and flag but none of its bundles.
  auto& group = ResGroups[key];
  if (!group) group = std::make_shared<VersionItemInfo>(VersionItemInfo{{}, from.Version, from.UpdateWholeGroup});
  // Filed under the entry's own name, whatever key it had in the source.
  group->Refresh(entry.AssetBundleName, entry);
}

std::shared_ptr<VersionItemInfo> VersionInfo::GetVersionItemInfo(std::string_view key) const {
  const auto found = ResGroups.find(key);
  return found != ResGroups.end() ? found->second : nullptr;
}

std::vector<std::string> VersionInfo::GetAssetBundlesByKey(std::string_view key) const {
  std::vector<std::string> names;
  if (const auto group = GetVersionItemInfo(key))
    for (auto& [name, entry] : group->AssetBundles) names.push_back(name);
  return names;
}

std::string VersionInfo::GetAssetBundleByKeyAndName(std::string_view key, std::string_view name) const {
  const auto group = GetVersionItemInfo(key);
  const auto* entry = group ? group->Find(name) : nullptr;
  return entry ? entry->AssetBundleName : "";
}

const AssetBundleInfo* VersionInfo::Entry(std::string_view operation, std::string_view key,
                                          std::string_view name) const {
  const auto group = GetVersionItemInfo(key);
  const bool known = group && !name.empty();
  const auto* entry = known ? group->Find(name) : nullptr;
  // "error2" means that the group is there but lacks the bundle; "error" alone means an unknown
  // group or an empty name.
  if (!entry) Log::Error("{0} error{1}:{2}->{3}", operation, known ? "2" : "", key, name);
  return entry;
}

std::string VersionInfo::GetAssetBundleHash(std::string_view key, std::string_view name) const {
  const auto* entry = Entry("GetAssetBundleHash", key, name);
  return entry ? entry->HashString : "";
}

std::string VersionInfo::GetAssetBundleMd5(std::string_view key, std::string_view name) const {
  const auto* entry = Entry("GetAssetBundleMd5", key, name);
  return entry ? entry->Md5 : "";
}

std::string VersionInfo::GetAssetBundlePathAddress(std::string_view key, std::string_view name) const {
  const auto* entry = Entry("GetAssetBundlePathAddress", key, name);
  return entry ? entry->AssetBundlePathAddress : std::string(name);
}

const AssetBundleInfo* VersionInfo::Find(std::string_view name) const {
  // If two groups hold the same name, the one that comes first in ResGroups wins.
  for (auto& [key, group] : ResGroups)
    if (const auto* entry = group->Find(name)) return entry;
  return nullptr;
}

bool VersionInfo::GetAssetBundleFromOutside(std::string_view name) const {
  const auto* entry = Find(name);
  return entry && entry->FromOutside;
}

std::string VersionInfo::GetAssetBundleNameOutside(std::string_view name) const {
  if (const auto* entry = Find(name)) return entry->AssetBundleNameOutside;
  Log::Error("can not find : {0} in GetAssetBundleNameOutside", name);
  return "";
}
