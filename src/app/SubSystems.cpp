#include "app/SubSystems.h"

#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "engine/Device.h"
#include "framework/CoroutineManager.h"
#include "sdk/StorageManager.h"
#include "ui/UIManager.h"

void StorageSubSystem::Init() { StorageManager::Instance().SetLocalInterval(5); }

void NetworkSubSystem::Init() {
  useNetwork_ = Device::Get().reachability != Reachability::None;
  Log::Note("use network : {0}", useNetwork_);
  if (!useNetwork_) CoroutineManager::Instance().StartCoroutine(Poll());
}

Task<> NetworkSubSystem::Poll() {
  while (Device::Get().reachability == Reachability::None) co_await Seconds(3);
  VersionManager::Instance().LoadVersionFile({this, [this](bool success) { useNetwork_ = success; }});
}

void UISubSystem::Init() { UIManager::Instance().Init(); }

void SDKManagerPack::Init() {
  // A weak phone gets smaller pictures. 0 is a size that it doesn't tell.
  const auto& device = Device::Get();
  auto below = [](int value, int limit) { return value > 0 && value < limit; };
  const bool isWeak = device.operatingSystem.starts_with("Android") &&
                      (below(device.memoryMb, 3000) || below(device.processorMhz, 1250));
  auto& resources = ResourcesManager::Instance();
  resources.SetBundleCacheDuration(2);
  resources.UseSDAtlas(isWeak);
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
