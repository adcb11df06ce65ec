/*
 * Sends events to the analytics service and adds up ad revenue to fire milestone events.
 * Initialize creates the component that prepares the service, and until that sets the shared
 * Initialized flag, events and exceptions are dropped. The revenue sums live in the preferences,
 * so they grow even before the service is ready and survive a restart. A milestone goes to the
 * analytics service and also to the SDK's data provider.
 */
#include "ads/plugins/FirebasePlugin.h"

#include "ads/hub/SDK.h"
#include "ads/plugins/CrashlyticsInit.h"
#include "config/ChangeableConfig.h"
#include "engine/io/Preferences.h"
#include "sdk/Utils.h"

namespace {

constexpr std::string_view kDaySumKey = "taichi_ac_25_ad_revenue_per_day";
constexpr std::string_view kDayKey = "taichi_ac_25_ad_revenue_date";
constexpr std::string_view kTotalKey = "taichi_ac_30_ad_revenue";
constexpr std::array kDayEvents{"AdLTV_OneDay_Top10Percent", "AdLTV_OneDay_Top20Percent", "AdLTV_OneDay_Top30Percent",
                                "AdLTV_OneDay_Top40Percent", "AdLTV_OneDay_Top50Percent"};
constexpr float kTotalThreshold = 0.01f;  // US dollars

bool IsReady() { return FirebaseState::Instance().Initialized; }
// Sums are added up as double but stored as float.
void KeepSum(std::string_view key, double sum) { Preferences::SetReal(key, static_cast<float>(sum)); }

}  // namespace

void FirebasePlugin::Initialize() {
  FirebaseState::Instance().Initialized = false;
  auto* node = Node::Create("CrashlyticsInitializer");
  // The component waits for callbacks and retries, so it must outlive the scene it was created in.
  node->KeepAcrossScenes();
  node->Add<CrashlyticsInit>()->Begin(service_);
}

void FirebasePlugin::TrackEvent(const std::string& eventName, std::int64_t, const std::string& info) {
  TrackEvent(eventName, {{"param", info}});
}

void FirebasePlugin::TrackEvent(const std::string& eventName, const Json::Object& parameters) {
  if (!IsReady()) return;
  auto known = parameters;
  // Only texts and numbers go on. A boolean or a nested object is removed, and the rest of the
  // event is still sent.
  std::erase_if(known, [](auto& entry) { return !entry.second.IsText() && !entry.second.IsNumber(); });
  service_->LogEvent(eventName, known);
}

void FirebasePlugin::TrackAdRevenue(const AdInfo& ad) {
  // A negative revenue stays out of both sums, but the impression is still reported.
  if (ad.revenue >= 0) {
    TrackRunningTotal(ad.revenue);
    TrackDailyThresholds(ad.revenue);
  }
  TrackEvent("ad_impression", {{"ad_platform", "AppLovin"},
                               {"ad_source", ad.networkName},
                               {"ad_unit_name", ad.adUnitId},
                               {"ad_format", ad.adFormat},
                               {"value", ad.revenue},
                               {"currency", "USD"}});
}

void FirebasePlugin::RecordException(const std::string& type, const std::string& message) {
  if (IsReady()) service_->RecordException(type, message);
}

void FirebasePlugin::TrackRunningTotal(double revenue) {
  const double total = Preferences::GetReal(kTotalKey) + revenue;
  Log::Note("taichi 3.0 current value: {0}", total);
  const bool fires = total >= kTotalThreshold && IsReady();
  // The sum starts over only when the event fires. With 0.006 stored and 0.005 earned, the total
  // of 0.011 is sent and 0 is kept. If the service isn't ready, 0.011 is kept and a later ad fires
  // it.
  KeepSum(kTotalKey, fires ? 0 : total);
  if (fires) FireMilestone("Total_Ads_Revenue_001", "3.0", total);
}

void FirebasePlugin::TrackDailyThresholds(double revenue) {
  const auto today = Utils::GetTimeStampDateString(Clock::UtcMs(), "yyyyMMdd");
  // A stored date other than today's starts the sum at zero.
  const double before = Preferences::GetText(kDayKey) == today ? Preferences::GetReal(kDaySumKey) : 0;
  const double after = before + revenue;
  Preferences::SetText(kDayKey, today);
  KeepSum(kDaySumKey, after);
  Log::Note("taichi 2.5 current value: {0}", after);
  if (!IsReady()) return;
  const auto thresholds = ChangeableConfig::Instance().GetTaichiAC25Config().thresholds;
  for (std::size_t i = 0; i < std::min(thresholds.size(), kDayEvents.size()); ++i)
    if (before < thresholds[i] && after >= thresholds[i]) FireMilestone(kDayEvents[i], "2.5", thresholds[i]);
}

void FirebasePlugin::FireMilestone(const std::string& event, std::string_view version, double value) {
  TrackEvent(event, {{"currency", "USD"}, {"value", value}});
  Log::Note("taichi {0} event fired: {1}", version, event);
  auto* attribution = SDK::Instance().dataProvider;
  if (!attribution) return;
  const Json info = Json::Object{{"fb_content_type", "ad_revenue"},
                                 {"fb_content_id", Format("taichi_{0}", {version})},
                                 {"_valueToSum", value},
                                 {"fb_currency", "USD"}};
  // The provider takes its parameters as JSON text, so the values are written out here.
  attribution->TrackEvent(event, 0, info.Write());
}
