#pragma once
// The subsystems that only start something else, or are small enough to be read in one glance.

#include "engine/io/Assets.h"
#include "framework/SubSystem.h"

void StartNativeBridge();  // before anything asks the phone

// Opens the save.
class StorageSubSystem : public SubSystem, public IInitable {
 public:
  void Init() override;
  void Release() override {}
};

// Knows whether the game has a network to rely on. Without one at the start it looks every three seconds, and asks the
// server for its version file once there is one.
class NetworkSubSystem : public GlobalSystem<NetworkSubSystem>, public IInitable {
 public:
  void Init() override;
  void Release() override {}
  bool UseNetwork() const { return useNetwork_; }

 private:
  Task<> Poll();
  bool useNetwork_ = false;
};

// Opens the window manager.
class UISubSystem : public GlobalSystem<UISubSystem>, public IInitable {
 public:
  void Init() override;
  void Release() override {}
};

// Measures downloads in whole seconds.
class DownloadRecorder : public GlobalSystem<DownloadRecorder> {
 public:
  void Start(const std::string& key) { startTimes_[key] = Now(); }
  int GetDownloadTime(const std::string& key) const;  // 0 for one that hasn't begun
  int End(const std::string& key);

 private:
  static int Now() { return static_cast<int>(Clock::RealTime()); }
  std::map<std::string, int> startTimes_;
};

// The shop's cells, kept loaded once somebody has put them here.
class PreloadSubSystem : public GlobalSystem<PreloadSubSystem>, public IInitable {
 public:
  enum PrefabName {
    UIShopBaseBundleItem,
    UIShopBaseCommodityItem,
    UIShopBaseCommodityAbbreviationItem,
    UIShopBaseBundleCommodityItem1,
    UIShopTimeLimitedActivityBundleItem1,
    UIShopTimeLimitedActivityBundleItem2
  };
  std::map<PrefabName, std::shared_ptr<NodeTemplate>> PreloadPrefabs;

  void Init() override {}
  void Release() override { PreloadPrefabs.clear(); }
  std::shared_ptr<NodeTemplate> GetPrefab(PrefabName name) const {
    const auto found = PreloadPrefabs.find(name);
    return found == PreloadPrefabs.end() ? nullptr : found->second;
  }
  int ExceptTag() const;  // kept among the preferences
  void SetExceptTag(int tag);

 private:
  static constexpr std::string_view kExceptTagKey = "PlayerPrefs_TimeLimit_ExceptTag";
};

// Opens the game's assets.
class SDKManagerPack : public GlobalSystem<SDKManagerPack>, public IInitable, public IStart {
 public:
  void Init() override;
  void Start() override;
  void Release() override {}
};

class AppleAccountSubSystem : public GlobalSystem<AppleAccountSubSystem> {
 public:
  bool SupportAppleLogin() const { return false; }
};
