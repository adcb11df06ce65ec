#pragma once
// PluginsInfoManager knows which plug-ins this game uses, and their keys and placements. They are written in
// content/Resources/Settings/PluginsConfig.json, and ship enciphered.
//   if (auto* max = PluginsInfoManager::Instance().GetPluginConfig<MAXConfigInfo>(Constants::MAX)) ...

#include "engine/core/Schema.h"
#include "framework/Singleton.h"

struct KVPair {
  std::string key, value;
  FIELDS(KVPair, key, value)
};
using KVPairs = std::vector<KVPair>;

struct PluginsInfoBase {
  virtual ~PluginsInfoBase() = default;
  std::string pluginName;
  FIELDS(PluginsInfoBase, pluginName)
};

// An ad network. A placement is its id and, as text, the least that it must pay.
struct AdsPluginInfoBase : PluginsInfoBase {
  int adsWeight = 0;  // among the networks for rewarded videos
  int interstitialWeight = 0;
  KVPairs iOSInterstitialPlacementsWithEcpmFloor, AndroidInterstitialPlacementsWithEcpmFloor;
  KVPairs iOSRewardedPlacementsWithEcpmFloor, AndroidRewardedPlacementsWithEcpmFloor;
  KVPairs iOSOfferWallPlacements, AndroidOfferWallPlacements;
  KVPairs iOSBannerPlacementsWithEcpmFloor, AndroidBannerPlacementsWithEcpmFloor;
  KVPairs iOSMRECPlacementsWithEcpmFloor, AndroidMRECPlacementsWithEcpmFloor;
  FIELDS_MORE(AdsPluginInfoBase, PluginsInfoBase, adsWeight, interstitialWeight, iOSInterstitialPlacementsWithEcpmFloor,
              AndroidInterstitialPlacementsWithEcpmFloor, iOSRewardedPlacementsWithEcpmFloor,
              AndroidRewardedPlacementsWithEcpmFloor, iOSOfferWallPlacements, AndroidOfferWallPlacements,
              iOSBannerPlacementsWithEcpmFloor, AndroidBannerPlacementsWithEcpmFloor, iOSMRECPlacementsWithEcpmFloor,
              AndroidMRECPlacementsWithEcpmFloor)
};

struct MAXConfigInfo : AdsPluginInfoBase {
  std::string SDKKey;
  FIELDS_MORE(MAXConfigInfo, AdsPluginInfoBase, SDKKey)
};

struct AdjustConfigInfo : PluginsInfoBase {
  std::string appToken;
  KVPairs events, trackers;  // names and their tokens
  std::string trackerUrlPrefix;
  FIELDS_MORE(AdjustConfigInfo, PluginsInfoBase, appToken, events, trackers, trackerUrlPrefix)

  // Empty for a name that isn't there.
  std::string GetValue(std::string_view key) const;
  std::string GetTrackerToken(std::string_view name) const;
};

struct FacebookConfigInfo : PluginsInfoBase {
  std::string AppID, ClientToken;
  std::string Nonce;  // of the limited login
  FIELDS_MORE(FacebookConfigInfo, PluginsInfoBase, AppID, ClientToken, Nonce)
};

class PluginsInfoManager : public Singleton<PluginsInfoManager> {
 public:
  static std::optional<std::string> ShippedText();  // still enciphered; none when it didn't come with the game
  void LoadPluginConfig(const std::optional<std::string>& enciphered);  // throws when it is damaged

  // Both throw while there is no configuration.
  bool UsePlugin(std::string_view pluginName) const { return Map().contains(pluginName); }
  template <class T> const T* GetPluginConfig(std::string_view pluginName) const {
    return dynamic_cast<const T*>(Find(pluginName));
  }

 private:
  using Records = std::map<std::string, std::unique_ptr<PluginsInfoBase>, std::less<>>;
  const Records& Map() const;
  const PluginsInfoBase* Find(std::string_view pluginName) const;

  std::optional<Records> map_;
};
