// The version manager's work at a start: the download folder is made to fit the app that is installed now.

#include <cstdio>

#include "assets/AssetConfigController.h"
#include "assets/AssetUtils.h"
#include "assets/FilePathTools.h"
#include "assets/download/DownloadManager.h"
#include "assets/versions/VersionManager.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "sdk/ConfigurationController.h"

namespace {

constexpr auto* kExported = "InInitialPacketExported";  // the UniqueID of the last app whose bundles were all copied

using EngineVersion = std::array<int, 3>;
constexpr EngineVersion kNewBundleFormat{2020, 3, 34};

EngineVersion GetUnityVersion(const VersionInfo& file) {  // "2019.4.40f1"
  EngineVersion version{};
  std::sscanf(file.UnityVersion.c_str(), "%9d.%9d.%9d", &version[0], &version[1], &version[2]);
  return version;
}

bool CanBeRead(EngineVersion stored, EngineVersion mine) {
  return stored[0] == mine[0] && !(stored < kNewBundleFormat && mine >= kNewBundleFormat);
}

// Marks the stored bundles that are those of the new app too, and deletes the others.
void KeepWhatFits(const VersionInfo& stored, VersionInfo& mine, std::string& log) {
  for (auto& [groupName, group] : mine.ResGroups)
    for (auto& [name, entry] : group->AssetBundles) {
      if (!FilePathTools::IsFileExists(entry.AssetBundlePathAddress)) continue;
      const auto file = FilePathTools::GetBundleLoadPath(entry.AssetBundlePathAddress);
      const auto storedGroup = stored.GetVersionItemInfo(groupName);
      const auto* old = storedGroup ? storedGroup->Find(name) : nullptr;
      if (old && !old->HashString.empty() ? old->HashString == entry.HashString
                                          : AssetUtils::BuildFileMd5(file) == entry.Md5) {
        entry.State = AssetState::ExistInDownLoad;
      } else {
        log += Format("PatchVersionAfterOverLayInstall delete : {0} group : {1} ,because with different md5\n",
                      {name, groupName});
        Guarded(name, [&] { std::filesystem::remove(file); });
      }
    }
}

}  // namespace

bool VersionManager::IsNeedPatchVersionAfterOverLayInstall() const {
  const auto stored = LoadVersionFileInDownloadPath();
  return !stored || stored->UniqueID != builtIn_->UniqueID;
}

Task<> VersionManager::PatchVersionAfterOverLayInstall() {
  const auto folder = FilePathTools::persistentDataPath_Platform();
  local_ = ReadBuiltIn();
  std::string log;
  if (!IsFirstInstall()) {
    const auto stored = LoadVersionFileInDownloadPath();
    log = Format("PatchVersionAfterOverLayInstall download : {0}, local : {1}\n",
                 {stored ? stored->UnityVersion : "", local_->UnityVersion});
    if (stored && !stored->UniqueID.empty() && CanBeRead(GetUnityVersion(*stored), GetUnityVersion(*local_))) {
      KeepWhatFits(*stored, *local_, log);
    } else {
      Guarded(folder, [&] { AssetUtils::Empty(folder); });
      log +=
          "PatchVersionAfterOverLayInstall clear persistentDataPath_Platform because overlayinstall in old version.\n";
    }
  }
  SaveVersionFile();
  Files::Write(folder + "/PatchLog.txt", log);
  co_await CheckInInitialPacketExport(true);
}

Task<> VersionManager::CheckInInitialPacketExport(bool forceExport) {
  // Without a server nothing ever takes a bundle's place, and the game reads those that came with it.
  if (ConfigurationController::Instance().ResServerURL().empty()) co_return;
  if (!forceExport && Preferences::GetText(kExported) == builtIn_->UniqueID) co_return;
  // What lies there already is a whole copy, or a newer bundle from the server.
  std::vector<std::string> missing;
  for (auto& group : AssetConfigController::Instance().Groups)
    for (const bool inside : {true, false})
      for (auto& [path, address] : group.GetInInitialPacketPaths(inside))
        if (IsShipped(path + ".ab") && !FilePathTools::IsFileExists(address + ".ab"))
          missing.push_back(address + ".ab");

  auto copying = DownloadManager::CopyBundleToDownloadFolder(FilePathTools::streamingAssetsPath_Platform(), missing);
  const auto errors = co_await copying;
  if (errors.empty()) SetInitialPacketExported();
  if (std::ranges::any_of(errors, [](auto error) { return error == std::errc::no_space_on_device; }))
    EventBus::Send(ConfirmWindowEvent{"&key.UI_storagefull_notice_text"});
}

void VersionManager::SetInitialPacketExported() { Preferences::SetText(kExported, builtIn_->UniqueID); }
