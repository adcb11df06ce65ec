#include "app/SubSystems.h"

#include "assets/ResourcesManager.h"
#include "assets/download/DownloadManager.h"
#include "assets/versions/VersionManager.h"
#include "engine/io/Device.h"
#include "sdk/device/QualityManager.h"
#include "sdk/save/StorageManager.h"
#include "ui/UIManager.h"

void StorageSubSystem::Init() { StorageManager::Instance().SetLocalInterval(5); }

void NetworkSubSystem::Init() {
  useNetwork_ = Device::Get().reachability != Reachability::None;
  Log::Note("use network : {0}", useNetwork_);
  if (!useNetwork_) Tasks::Start(this, Poll());
}

Task<> NetworkSubSystem::Poll() {
  while (Device::Get().reachability == Reachability::None) co_await Seconds(3);
  VersionManager::Instance().LoadVersionFile({this, [this](bool success) { useNetwork_ = success; }});
}

void UISubSystem::Init() { UIManager::Instance().Init(); }

void SDKManagerPack::Init() {
  auto& resources = ResourcesManager::Instance();
  resources.SetBundleCacheDuration(2);
  resources.UseSDAtlas(QualityManager::IsLowPowerDevice());
  DownloadManager::Instance().SetMaxDownloadsCount(1);
  Engine::onLowMemory += {&resources, &ResourcesManager::Clear};
}

void SDKManagerPack::Start() {
  if (!NetworkSubSystem::Instance().UseNetwork()) VersionManager::Instance().StartOfflineMode();
}

int DownloadRecorder::GetDownloadTime(const std::string& key) const {
  const auto started = startTimes_.find(key);
  return started == startTimes_.end() ? 0 : Now() - started->second;
}

int DownloadRecorder::End(const std::string& key) {
  const int seconds = GetDownloadTime(key);
  startTimes_.erase(key);
  return seconds;
}
