/*
 * Most of these subsystems set up a manager that lives elsewhere and keep nothing themselves. The
 * exception that matters to others is the network flag: NetworkSubSystem sets it in Init, and
 * SDKManagerPack reads it in Start to choose offline mode, so the network system has to be added
 * before the start.
 */
#include "app/SubSystems.h"

#include "assets/EncryptDecrypt.h"
#include "assets/ResourcesManager.h"
#include "assets/download/DownloadManager.h"
#include "assets/versions/VersionManager.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "net/APIManager.h"
#include "sdk/TableManager.h"
#include "sdk/device/QualityManager.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "ui/UIManager.h"

void StartNativeBridge() {
  std::string adUnits;
  if (const auto enciphered = LoadBuiltIn<TextAsset>("Settings/AdUnits"))
    Guarded("the ad units", [&] { adUnits = EncryptDecrypt::Decrypt(enciphered->text); });
  // The bridge is initialised even when there is no such asset, then with an empty string.
  WrenlyNativeBridge::Initialize(adUnits);
}

void StorageSubSystem::Init() { StorageManager::Instance().SetLocalInterval(5); }

void NetworkSubSystem::Init() {
  useNetwork_ = Device::Get().reachability != Reachability::None;
  Log::Note("use network : {0}", useNetwork_);
  if (!useNetwork_) Tasks::Start(this, Poll());
}

Task<> NetworkSubSystem::Poll() {
  while (Device::Get().reachability == Reachability::None || APIManager::Instance().isSilent) co_await Seconds(3);
  // The flag follows the success of the version file, not mere reachability. The file is asked for
  // once, after the loop has ended.
  VersionManager::Instance().LoadVersionFile({this, [this](bool success) { useNetwork_ = success; }});
}

void UISubSystem::Init() { UIManager::Instance().Init(); }

int PreloadSubSystem::ExceptTag() const { return static_cast<int>(Preferences::GetInt(kExceptTagKey)); }
void PreloadSubSystem::SetExceptTag(int tag) { Preferences::SetInt(kExceptTagKey, tag); }

void SDKManagerPack::Init() {
  auto& resources = ResourcesManager::Instance();
  resources.SetBundleCacheDuration(2);
  resources.UseSDAtlas(QualityManager::IsLowPowerDevice());
  TableManager::Instance().InitLocation("configs/room");
  DownloadManager::Instance().SetMaxDownloadsCount(1);
  Engine::onLowMemory += {&resources, &ResourcesManager::Clear};
}

void SDKManagerPack::Start() {
  if (!NetworkSubSystem::Instance().UseNetwork()) VersionManager::Instance().StartOfflineMode();
}

int DownloadRecorder::GetDownloadTime(const std::string& key) const {
  const auto started = startTimes_.find(key);
  // Both times are cut to whole seconds before they are subtracted, so a download from 1.9 to 2.1
  // counts as 1.
  return started == startTimes_.end() ? 0 : Now() - started->second;
}

int DownloadRecorder::End(const std::string& key) {
  const int seconds = GetDownloadTime(key);
  // The entry is forgotten after it is read, so a second End for the same key gives 0.
  startTimes_.erase(key);
  return seconds;
}
