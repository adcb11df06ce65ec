/*
 * Turns named game events into calls on the attribution service and caches what the service
 * reports back. Initialize has to come first, since it copies the configuration in which tokens
 * are looked up and then starts the service. TrackEvent finds a token by the event's name, reads
 * the JSON info into parameters and sends both together. Ids and attribution arrive later through
 * callbacks on the main thread, which fill the fields that the getters return.
 */
#include "ads/plugins/AdjustPlugin.h"

#include "engine/io/Assets.h"
#include "net/ThirdPartyTracking.h"
#include "platform/MediationService.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

using Outcome = AttributionService::Outcome;

// The pairs hold references, so the strings only have to live through the call. Empty ones are
// left out of the log.
void NotePresent(std::initializer_list<std::pair<const char*, const std::string&>> values) {
  for (auto& [label, value] : values)
    if (!value.empty()) Log::Note("{0}: {1}", label, value);
}

void NoteOutcome(std::string_view subject, const Outcome& outcome) {
  Log::Note(outcome.succeeded ? "{0} tracked successfully!" : "{0} tracking failed!", subject);
  NotePresent({{"Message", outcome.message},
               {"Timestamp", outcome.timestamp},
               {"Adid", outcome.adid},
               {"EventToken", outcome.eventToken},
               {"CallbackId", outcome.callbackId},
               {"JsonResponse", outcome.jsonResponse}});
  if (!outcome.succeeded) Log::Note("WillRetry: {0}", outcome.willRetry);
}

void NoteDeferredLink(const std::string& link) {
  Log::Note("Deferred deeplink reported!");
  Log::Note(link.empty() ? "Deeplink URL is null!" : "Deeplink URL: {0}", link);
}

// Text comes back without quotes, booleans with a capital, and the rest as its JSON. From {"name":
// "a", "level": 3, "won": true} the values become a, 3 and True.
std::string AsText(const Json& value) {
  if (value.IsText()) return value.Get<std::string>();
  const auto written = value.Write();
  if (written == "true") return "True";
  return written == "false" ? "False" : written;
}

const Json& Required(const Json& info, std::string_view member) {
  if (!info.Has(member)) throw JsonError(Format("\"{0}\" is missing", {member}));
  return info[member];
}

// Changes the event only after all checks have passed. A bad purchase throws JsonError, which
// TrackEvent catches to drop the whole event.
void AddRevenue(AttributionService::Event& event, const Json& purchase) {
  const auto price = Required(purchase, "price").TryGet<double>();
  const auto currency = AsText(Required(purchase, "currency"));
  const auto transactionId = AsText(Required(purchase, "transactionId"));
  // AsText turns a JSON true into "True", so lowering the case lets the boolean and texts such as
  // "true" or "TRUE" pass the same check.
  const auto isTest = ToLower(AsText(Required(purchase, "isTest")));
  if (!price) throw JsonError("\"price\" is no number");
  if (isTest != "true" && isTest != "false") throw JsonError("\"isTest\" is neither true nor false");
  // A test purchase is still sent with its parameters, but its revenue, currency and transaction
  // fields stay unset.
  if (isTest == "true") return;
  event.revenue = price;
  event.currency = currency;
  event.transactionId = transactionId;
}

}  // namespace

AdjustPlugin::~AdjustPlugin() {
  // Another instance may have become current in the meantime, and its pointer must stay.
  if (current == this) current = nullptr;
}

void AdjustPlugin::Initialize() {
  auto* config = PluginsInfoManager::Instance().GetPluginConfig<AdjustConfigInfo>(Constants::Adjust);
  if (!config) throw std::runtime_error("it has no configuration");
  configInfo_ = *config;
  m_PluginDefine = {.m_PluginParam = config->appToken, .m_PluginName = Constants::Adjust, .m_PluginVersion = "1.0"};
  // The loggers need no plugin and are passed as they are. The attribution callback changes this
  // plugin's fields, so it is bound to the plugin and goes through OnMainThread.
  service_->Start(
      {.appToken = config->appToken,
       .isProduction = true,
       .logsInformation = true,
       .opensDeferredLinks = true,
       .onEvent = [](const Outcome& outcome) { NoteOutcome("Event", outcome); },
       .onSession = [](const Outcome& outcome) { NoteOutcome("Session", outcome); },
       .onDeferredLink = &NoteDeferredLink,
       .onAttribution = OnMainThread<const AdjustAttribution&>({this, &AdjustPlugin::OnAttributionChanged})});
  PreFetchIds();
  // Set near the end, so that a missing configuration or an exception from the service leaves the
  // previous value in place.
  current = this;
  Log::Note("AdjustPlugin.Initialize ----> the adjust appId is {0}", config->appToken.empty() ? "missing" : "set");
}

void AdjustPlugin::TrackEvent(const std::string& eventName, std::int64_t, const std::string& info) {
  AttributionService::Event event{.token = GetTrackerToken(eventName)};
  if (event.token.empty()) return Log::Warning("config not contain the event : {0}", eventName);
  try {
    const auto parameters = Json::Parse(info);
    if (!parameters.IsObject()) throw JsonError("it is no object");
    // Each member goes along as a partner parameter, so a purchase carries its price here as well
    // as in the revenue that AddRevenue sets.
    for (auto& [name, value] : parameters.Members()) event.partnerParameters.emplace_back(name, AsText(value));
    if (eventName == "purchase") AddRevenue(event, parameters);
  } catch (const JsonError& error) {
    Log::Warning("adjust send event invalid json");
    Log::Warning("Error is {0}", error.what());
    // Nothing has reached the service yet, so one bad value stops the event as a whole.
    return;
  }
  // A playerId of 0 counts as no id, and the event then goes out without it.
  if (const std::uint64_t player = StorageManager::Instance().GetStorage<StorageCommon>().playerId; player != 0)
    event.callbackParameters.emplace_back("playerId", std::to_string(player));
  service_->TrackEvent(event);
}

void AdjustPlugin::TrackAdRevenue(const AdInfo& ad) {
  // Zero revenue is still sent as one impression. Only a negative amount is dropped.
  if (ad.revenue < 0) return;
  service_->TrackAdRevenue({.source = "applovin_max_sdk",
                            .revenue = ad.revenue,
                            .currency = "USD",
                            .impressions = 1,
                            .network = ad.networkName,
                            .unit = ad.adUnitId,
                            .placement = ad.placement});
}

// The first source with a token that isn't empty wins: the tokens of the plugin's configuration,
// then its general values, then the shared tracking table. An empty result tells TrackEvent to
// skip the event.
std::string AdjustPlugin::GetTrackerToken(const std::string& name) const {
  if (auto token = configInfo_.GetTrackerToken(name); !token.empty()) return token;
  if (auto token = configInfo_.GetValue(name); !token.empty()) return token;
  auto* tracked = ThirdPartyTracking::Instance().GetThirdPartyTrackingConfig(name);
  return tracked ? tracked->adjustEventToken : "";
}

std::string AdjustPlugin::GetTrackerUrl(const std::string& name) const {
  // For a name without a token the result is the bare prefix.
  return configInfo_.trackerUrlPrefix + GetTrackerToken(name);
}

// The save and the login call these three in the middle of their own work, which a failing service must not cut short.
void AdjustPlugin::SetPartnerParameter(const std::string& key, const std::string& value) {
  Guarded("attribution", [&] { service_->AddGlobalPartnerParameter(key, value); });
}

void AdjustPlugin::SetSessionParameter(const std::string& key, const std::string& value) {
  Guarded("attribution", [&] { service_->AddGlobalCallbackParameter(key, value); });
}

void AdjustPlugin::SetPushToken(const std::string& token) {
  // An empty token is ignored, so it can't replace one that was set before.
  if (!token.empty()) Guarded("attribution", [&] { service_->SetPushToken(token); });
}

void AdjustPlugin::PreFetchIds() {
  // The ADID is requested once, and the flag is set without waiting for the answer. The IDFA is
  // requested again on each call, and OnIdfa overwrites the cached one.
  if (!isAdidRequested_) service_->GetAdid(OnMainThread<const std::string&>({this, &AdjustPlugin::OnAdid}));
  isAdidRequested_ = true;
  service_->GetIdfa(OnMainThread<const std::string&>({this, &AdjustPlugin::OnIdfa}));
}

void AdjustPlugin::OnAdid(const std::string& adid) {
  cachedAdid_ = adid;
  Log::Note("[AdjustPlugin] Cached ADID: {0}", adid);
}

void AdjustPlugin::OnIdfa(const std::string& idfa) {
  cachedIdfa_ = idfa;
  Log::Note("[AdjustPlugin] Cached IDFA: {0}", idfa);
}

void AdjustPlugin::OnAttributionChanged(const AdjustAttribution& attribution) {
  Log::Note("Attribution changed!");
  attributionData_ = attribution;
  NotePresent({{"Tracker name", attribution.TrackerName},
               {"Tracker token", attribution.TrackerToken},
               {"Network", attribution.Network},
               {"Campaign", attribution.Campaign},
               {"Adgroup", attribution.Adgroup},
               {"Creative", attribution.Creative},
               {"Click label", attribution.ClickLabel}});
  Log::Note("ADID: {0}", GetTrackeeID());
  // A code that was found once stays: a later attribution from another tracker, or one without a
  // click label, doesn't clear it.
  if (attribution.TrackerName == "Invite" && !attribution.ClickLabel.empty()) inviteCode_ = attribution.ClickLabel;
  // Listeners get the ADID that OnAdid has cached by now, as the attribution isn't the source of
  // it.
  SendCommonGameEvent(CommonGameEventType::AdjustIdUpdated, {GetTrackeeID()});
}
