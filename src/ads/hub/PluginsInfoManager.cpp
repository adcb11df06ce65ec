/*
 * Turns the enciphered configuration into one typed record for each plug-in it names, and looks
 * these records up by name. LoadPluginConfig deciphers and parses the text, then lets the kReaders
 * table choose the record type. Lookups go through Map, which throws until a load has succeeded.
 */
#include "ads/hub/PluginsInfoManager.h"

#include "ads/hub/HubRecords.h"
#include "assets/EncryptDecrypt.h"
#include "engine/core/Json.h"
#include "engine/io/Assets.h"

namespace {

// Returns the base type whatever the record is, so that the readers share one signature and fit
// into one table. GetPluginConfig finds the real type again with a dynamic_cast.
template <class Record> std::unique_ptr<PluginsInfoBase> Read(const char* name, const Json& json) {
  auto record = std::make_unique<Record>();
  record->pluginName = name;
  ReadJson(json, *record);
  return record;
}

// Of a network without an adapter of its own only the weights and placements are read.
constexpr std::pair<const char*, std::unique_ptr<PluginsInfoBase> (*)(const char*, const Json&)> kReaders[] = {
    {Constants::Admob, &Read<AdsPluginInfoBase>},      {Constants::Adjust, &Read<AdjustConfigInfo>},
    {Constants::AdColony, &Read<AdsPluginInfoBase>},   {Constants::Audience, &Read<AdsPluginInfoBase>},
    {Constants::FireBase, &Read<PluginsInfoBase>},     {Constants::FaceBook, &Read<FacebookConfigInfo>},
    {Constants::Chartboost, &Read<AdsPluginInfoBase>}, {Constants::IronSource, &Read<AdsPluginInfoBase>},
    {Constants::TessaryAds, &Read<AdsPluginInfoBase>}, {Constants::OneSignal, &Read<PluginsInfoBase>},
    {Constants::AppLovin, &Read<AdsPluginInfoBase>},   {Constants::MAX, &Read<MAXConfigInfo>},
    {Constants::Tapjoy, &Read<AdsPluginInfoBase>},     {Constants::APT, &Read<PluginsInfoBase>},
};

// Of several pairs with the same key, the first counts.
std::string ValueOf(const KVPairs& pairs, std::string_view key) {
  const auto found = std::ranges::find(pairs, key, &KVPair::key);
  return found == pairs.end() ? "" : found->value;
}

}  // namespace

std::string AdjustConfigInfo::GetValue(std::string_view key) const { return ValueOf(events, key); }
std::string AdjustConfigInfo::GetTrackerToken(std::string_view name) const { return ValueOf(trackers, name); }

std::optional<std::string> PluginsInfoManager::ShippedText() {
  const auto asset = LoadBuiltIn<TextAsset>("Settings/PluginsConfig");
  if (!asset) return std::nullopt;
  return asset->text;
}

void PluginsInfoManager::LoadPluginConfig(const std::optional<std::string>& enciphered) {
  if (!enciphered) {
    Log::Error("the PluginConfig.txt file is not exist!!");
    Log::Warning("Load Plugin Config Failed!!");
    return;
  }
  const auto document = Json::Parse(EncryptDecrypt::Decrypt(*enciphered));
  // Filled aside and moved into map_ at the end, so a reader that throws leaves the earlier
  // records untouched.
  Records records;
  // The table drives the loop: a name in the document that has no row here is ignored.
  for (auto [name, read] : kReaders)
    if (auto* json = document["m_Map"].Find(name)) records.emplace(name, read(name, *json));
  map_ = std::move(records);
  Log::Note("Load PluginConfig.txt from Resources Complete!");
}

// Having no configuration differs from having one that names no plug-in: the second gives an empty
// map and no exception.
const PluginsInfoManager::Records& PluginsInfoManager::Map() const {
  if (!map_) throw std::runtime_error("no plug-in configuration is loaded");
  return *map_;
}

const PluginsInfoBase* PluginsInfoManager::Find(std::string_view pluginName) const {
  const auto found = Map().find(pluginName);
  if (found != Map().end()) return found->second.get();
  Log::Error("Don't contain the plugin config : {0}", pluginName);
  return nullptr;
}
