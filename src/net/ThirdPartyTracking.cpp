/*
 * Looks events up in a table read from the settings and passes them to the trackers that their row
 * switches on; an event without a row is dropped silently. TrackIAPLTV first decides whether a
 * purchase counts and with what value, then goes the same way.
 */
#include "net/ThirdPartyTracking.h"

#include "framework/SettingsAsset.h"
#include "net/NetHooks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

struct TrackingSettings {
  std::vector<ThirdPartyTrackingConfig> rows;
  FIELDS(TrackingSettings, rows)
};

// Rows are stored and looked up by this key, so both sides must go through it.
std::string Normalised(std::string_view name) {
  std::string key;
  for (unsigned char letter : name)
    if (letter != '_') key += static_cast<char>(std::tolower(letter));
  return key;
}

}  // namespace

ThirdPartyTracking::ThirdPartyTracking() {
  // The first row of a name is kept; a later one is only logged.
  for (auto& row : SettingsAsset<TrackingSettings>("Settings/ThirdPartyTracking").rows)
    if (!rows_.emplace(Normalised(row.eventName), row).second) Log::Error("{0} is tracked twice", row.eventName);
}

const ThirdPartyTrackingConfig* ThirdPartyTracking::GetThirdPartyTrackingConfig(std::string_view event) const {
  const auto found = rows_.find(Normalised(event));
  return found == rows_.end() ? nullptr : &found->second;
}

void ThirdPartyTracking::ThirdPartyTrack(const std::string& event, const Json& parameters) const {
  auto* row = GetThirdPartyTrackingConfig(event);
  if (!row) return;
  auto& trackers = NetHooks::Instance().trackers;
  if (row->enableFirebase) trackers.firebase(event, parameters);
  if (row->enableAdjust && !row->adjustEventToken.empty()) trackers.adjust(event, parameters.Members());
  if (row->enableFacebook) trackers.facebook(event, parameters);
}

void ThirdPartyTracking::TrackIAPLTV(const std::string& event, std::uint64_t revenue, std::uint64_t threshold,
                                     int days) const {
  const auto& common = StorageManager::Instance().GetStorage<StorageCommon>();
  const std::uint64_t total = common.revenueUSDCents;
  // A total below the revenue would make the subtraction below wrap round.
  if (common.updatedAt >= common.installedAt + days * 86'400'000ULL || total < threshold || total < revenue) return;
  // With a threshold of 1000, a purchase of 300 that brings the total to 1200 crosses it (900
  // before) and reports all 12.00. The next 300 reports just 3.00, so the reported sum matches the
  // total.
  const bool crossesNow = total - revenue < threshold;
  ThirdPartyTrack(
      event, Json::Object{{"value", static_cast<double>(crossesNow ? total : revenue) / 100}, {"currency", "USD"}});
}
