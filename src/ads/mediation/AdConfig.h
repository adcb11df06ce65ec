#pragma once
// AdConfig weighs the ad networks against each other. The weights come from the plug-in configuration once, and from
// the device ever after.
// AdDispatcher chooses among ads that are loaded.

#include "ads/hub/PluginsInfoManager.h"
#include "ads/mediation/IAdsProvider.h"
#include "framework/OrderedMap.h"

// The least that each placement must pay for a thousand views.
class AdsPlacementEcpmMap {
 public:
  void Put(const std::string& placement, float ecpm);
  float GetEcpmFloor(const std::string& placement) const;  // 0 for an unknown one

 private:
  std::map<std::string, float> floors_;
};

class AdConfig : public Singleton<AdConfig> {
 public:
  enum Kind { Rewarded, Interstitial, Offerwall, KindCount };
  using Weights = OrderedMap<std::string, int>;  // by network; all above 0

  AdConfig() { ReloadConfigs(); }

  const Weights& GetWeights(Kind kind) const { return weights_[kind]; }
  int GetWeightByPluginName(Kind kind, const std::string& name) const;
  float GetEcpmFloorByAdPlacementID(const std::string& placement) const { return floors_.GetEcpmFloor(placement); }

  void UpdateConfig(Kind kind, const Weights& weights);  // changes nothing unless one of them is above 0
  void ReloadConfigs();
  void SyncAdConfig() const;

 private:
  bool Take(Kind kind, const Weights& weights);
  bool ReadStored(Kind kind);
  void ReadConfigured(Kind kind);
  void ProcessEcpmInfo(const AdsPluginInfoBase& network);

  std::array<Weights, KindCount> weights_;
  AdsPlacementEcpmMap floors_;
};

namespace AdDispatcher {

void SortAdUnits(std::vector<AdsUnit>& units);  // the highest floor first, and among equals the highest weight
AdsUnit PickAdsUnitDefine(std::vector<AdsUnit>& units, bool removeOriginAdsUnit);  // none of an empty list

}  // namespace AdDispatcher
