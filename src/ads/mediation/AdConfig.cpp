/*
 * Keeps one table of network weights for each kind of ad, and ranks the ads that are loaded. A
 * reload looks for each table in the JSON saved on the device, turns to the plug-in configuration
 * if there is none, and then saves the tables again under the same keys. An update from outside
 * passes through the same filter as stored text, so a table holds nothing but positive weights.
 * The dispatcher functions at the end keep no state and work on the caller's list.
 */
#include "ads/mediation/AdConfig.h"

#include "engine/core/Json.h"
#include "sdk/Utils.h"

namespace {

using namespace Constants;

// Where the weights of one kind are kept, and where they first come from.
struct Source {
  const char* key;
  std::vector<const char*> networks;
  int AdsPluginInfoBase::*weight;
};

// Must stay above kSources, which copies it: globals of one file are initialised from top to
// bottom.
const std::vector<const char*> kNetworks{Admob, Chartboost, IronSource, TessaryAds, AdColony, Audience, AppLovin};
// Indexed by Kind, so the rows must keep the order of that enum. A key also names the saved text,
// so weights stored under an old key are no longer found once it changes.
const Source kSources[AdConfig::KindCount] = {
    {.key = "ad/global", .networks = kNetworks, .weight = &AdsPluginInfoBase::adsWeight},
    {.key = "ad/globalinterstitial", .networks = kNetworks, .weight = &AdsPluginInfoBase::interstitialWeight},
    {.key = "ad/globalofferwall", .networks = {Tapjoy, IronSource}, .weight = &AdsPluginInfoBase::adsWeight},
};

}  // namespace

void AdsPlacementEcpmMap::Put(const std::string& placement, float ecpm) {
  if (!placement.empty() && placement != "0") floors_[placement] = ecpm;
}

float AdsPlacementEcpmMap::GetEcpmFloor(const std::string& placement) const {
  return floors_.contains(placement) ? floors_.at(placement) : 0;
}

int AdConfig::GetWeightByPluginName(Kind kind, const std::string& name) const {
  return weights_[kind].contains(name) ? weights_[kind].at(name) : 0;
}

void AdConfig::UpdateConfig(Kind kind, const Weights& weights) {
  const bool isTaken = Take(kind, weights);
  if (isTaken) SyncAdConfig();
}

void AdConfig::ReloadConfigs() {
  for (const Kind kind : {Rewarded, Interstitial, Offerwall}) {
    const bool wasStored = ReadStored(kind);
    if (!wasStored) ReadConfigured(kind);
  }
  SyncAdConfig();
}

void AdConfig::SyncAdConfig() const {
  for (const Kind kind : {Rewarded, Interstitial, Offerwall})
    Utils::SaveToLocal(kSources[kind].key, WriteJson(weights_[kind]));
}

// Replaces the whole table or leaves it alone. With {Admob: 3, AppLovin: 0} only Admob remains,
// and AppLovin then reads as 0; with {Admob: 0} the old table stays and the answer is false.
bool AdConfig::Take(Kind kind, const Weights& weights) {
  Weights positive;
  for (auto& [network, weight] : weights)
    if (weight > 0) positive.try_emplace(network, weight);
  if (positive.empty()) return false;
  weights_[kind] = std::move(positive);
  return true;
}

bool AdConfig::ReadStored(Kind kind) try {
  const auto text = Utils::ReadFromLocal(kSources[kind].key);
  if (text.empty()) return false;
  Weights stored;
  ReadJson(text, stored);
  Take(kind, stored);
  return true;
} catch (const std::exception& error) {
  // Text that can't be parsed counts as not stored, so ReloadConfigs goes on to the configuration.
  Log::Error(error.what());
  return false;
}

void AdConfig::ReadConfigured(Kind kind) {
  auto& config = PluginsInfoManager::Instance();
  auto& source = kSources[kind];
  // Without this, try_emplace below would keep the weights of an earlier load.
  weights_[kind].clear();
  for (auto* name : source.networks) {
    auto* network = config.UsePlugin(name) ? config.GetPluginConfig<AdsPluginInfoBase>(name) : nullptr;
    if (!network || network->*source.weight <= 0) continue;
    weights_[kind].try_emplace(name, network->*source.weight);
    if (kind != Offerwall) ProcessEcpmInfo(*network);
  }
}

void AdConfig::ProcessEcpmInfo(const AdsPluginInfoBase& network) {
  for (auto& [placement, text] : network.AndroidInterstitialPlacementsWithEcpmFloor) {
    if (const auto floor = Json(text).TryGet<float>())
      floors_.Put(placement, *floor);
    else
      Log::Error("placement {0} ecpm value format error. value is {1}. error is {2}", placement, text, "no number");
  }
}

void AdDispatcher::SortAdUnits(std::vector<AdsUnit>& units) {
  // Pairs compare by their first member, then by their second: floor 2 with weight 1 goes before
  // floor 1 with weight 9. The sort is stable, so full equals stay in the order of loading.
  auto worth = [](const AdsUnit& unit) { return std::pair(unit->m_EcpmFloor, unit->m_Weight); };
  std::ranges::stable_sort(units, std::greater(), worth);
}

AdsUnit AdDispatcher::PickAdsUnitDefine(std::vector<AdsUnit>& units, bool removeOriginAdsUnit) {
  if (units.empty()) return nullptr;
  SortAdUnits(units);
  // This copy of the shared pointer keeps the ad alive when its entry is erased.
  auto best = units.front();
  if (removeOriginAdsUnit) units.erase(units.begin());
  return best;
}
