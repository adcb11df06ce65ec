/*
 * Drives the mediation service through loading, showing and ending ads. Once the service reports
 * its start, loads are scheduled, and each finished load goes to the dispatcher as a new unit.
 * PlayAds gives the show a number and records it in showing_, and later reports count for it only
 * if they carry that number. A show ends when it is hidden, fails, runs out of time or is pushed
 * out by the next one, and EndShow then schedules a new load and tells the listeners. The
 * service's reports are passed through OnMainThread, and the state here has no lock.
 */
#include "ads/mediation/MaxPlugin.h"

#include "ads/hub/SDK.h"
#include "ads/mediation/AdsManager.h"
#include "ads/plugins/AdjustPlugin.h"
#include "ads/plugins/FirebasePlugin.h"
#include "sdk/SDKEvents.h"
#include "sdk/background/DelayActionManager.h"
#include "sdk/background/TimerManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

using enum MediationService::Format;
using enum MediationService::Report;

constexpr int kLoadDelayMs = 2000;  // which is also the pause after a load that has failed

// Only the first configured placement is used. An empty result means that the format isn't
// configured, and the methods for views then do nothing.
std::string FirstUnit(const KVPairs& placements) { return placements.empty() ? "" : placements.front().key; }
// Whatever isn't a video counts as an interstitial, so banners and rectangles must be sorted out
// before, as OnLoad does.
AD_Type TypeOfAd(MediationService::Format format) {
  return format == Rewarded ? AD_Type::RewardVideo : AD_Type::Interstitial;
}
std::optional<MediationService::Format> FullScreenFormat(AD_Type type) {
  if (type == AD_Type::RewardVideo) return Rewarded;
  if (type == AD_Type::Interstitial) return Interstitial;
  return std::nullopt;
}
SDKError Failure(MediationService::Format format, std::string_view step) {
  return {.err = Constants::kErrorUnknown,
          .errmsg = Format("max {0} {1} fail", {format == Rewarded ? "rewarded" : "interstitial", step})};
}

}  // namespace

void MaxPlugin::Initialize() {
  auto* config = PluginsInfoManager::Instance().GetPluginConfig<MAXConfigInfo>(Constants::MAX);
  if (!config) return Log::Error("MAX config is null. please check SDKEditor");
  m_PluginDefine = {.m_PluginParam = config->SDKKey, .m_PluginName = Constants::MAX, .m_PluginVersion = "1.0"};
  adUnitIds_[Rewarded] = FirstUnit(config->AndroidRewardedPlacementsWithEcpmFloor);
  adUnitIds_[Interstitial] = FirstUnit(config->AndroidInterstitialPlacementsWithEcpmFloor);
  adUnitIds_[Banner] = FirstUnit(config->AndroidBannerPlacementsWithEcpmFloor);
  adUnitIds_[Mrec] = FirstUnit(config->AndroidMRECPlacementsWithEcpmFloor);
  // Thrown before the service is started. AdsManager catches it and keeps this provider, with
  // isWorking_ still false.
  if (adUnitIds_[Rewarded].empty() || adUnitIds_[Interstitial].empty())
    throw std::runtime_error("a rewarded and an interstitial placement are needed");
  const auto onReport = OnMainThread<AdFormat, MediationService::Report, const AdInfo&>({this, &MaxPlugin::OnReport});
  // The ad unit ids must be filled in by now, because OnStarted loads by them.
  service_->Start(config->SDKKey, {.onStarted = OnMainThread<>({this, &MaxPlugin::OnStarted}), .onReport = onReport});
  isWorking_ = true;
}

bool MaxPlugin::PlayAds(const AdsUnitDefine& unit, const std::string& placement) {
  const auto format = FullScreenFormat(unit.m_Type);
  if (!format) return false;
  // There is room for one show only. An old one that never reported its end gets it here, before
  // its record is overwritten.
  if (showing_) EndShow(showing_->wasDisplayed);
  ++shows_;
  // Recorded before the service is asked, so that even an immediate report finds its show.
  showing_ = Showing{.format = *format, .info = {.showNumber = shows_}};
  bool hasBegun = false;
  // An ad that isn't ready and a service that throws both leave hasBegun false. Tick then ends the
  // show as a failure, and the caller gets the same report as for any other show.
  Guarded("showing an ad", [&] {
    if (!IsAdsReady(unit.m_Type)) return;
    service_->Show(*format, adUnitIds_[*format], placement, shows_);
    hasBegun = true;
  });
  if (!hasBegun) showing_->secondsLeft = 0;  // it ends in the next frame
  return hasBegun;
}

bool MaxPlugin::IsAdsReady(AD_Type type) const {
  const auto format = FullScreenFormat(type);
  // The order matters: the service isn't asked before it has started, and format is read only when
  // it holds a value.
  return hasStarted_ && format && service_->IsReady(adUnitIds_[*format]);
}

void MaxPlugin::HandleLoad(AD_Type type) {
  if (type != AD_Type::Interstitial) return;
  // Interstitials aren't loaded until somebody asks for them. A wish that comes before the start
  // is remembered here and met by OnStarted; videos are loaded from the start without asking.
  wantsInterstitial_ = true;
  if (hasStarted_) Load(Interstitial);
}

void MaxPlugin::SetTestDeviceAdvertisingIdentifiers(const std::string& adid) {
  if (!adid.empty()) service_->SetTestDevices({adid});
}

Rect MaxPlugin::GetBannerLayout() const {
  return adUnitIds_[Banner].empty() ? Rect() : service_->ViewLayout(adUnitIds_[Banner]);
}

void MaxPlugin::SetBannerWidth(float width) {
  if (!adUnitIds_[Banner].empty()) service_->SetViewWidth(adUnitIds_[Banner], width);
}

void MaxPlugin::OnStarted() {
  // A second start report would add a second timer listener, and every show would then run out of
  // time twice as fast.
  if (hasStarted_) return;
  hasStarted_ = true;
  Log::Note("Max SDK init successfully");
  // The timer's other listeners go on whatever happens in here.
  TimerManager::Instance().AddDelegate({this, [this] { Guarded("ad mediation", [this] { Tick(); }); }});
  for (const auto format : {Rewarded, Banner, Mrec}) Load(format);
  if (wantsInterstitial_) Load(Interstitial);
  service_->SetVerboseLogging(false);
}

void MaxPlugin::Tick() {
  // Unscaled time, so slowing or pausing the game's clock doesn't stretch the wait. A show has 15
  // seconds to appear; once displayed it gets 120 more, and if no end is reported by then, it ends
  // as shown.
  if (showing_) showing_->secondsLeft -= Clock::UnscaledDelta();
  if (showing_ && showing_->secondsLeft <= 0) EndShow(showing_->wasDisplayed);
  if (!userIdSet_) GiveUserId();
}

void MaxPlugin::GiveUserId() {
  const std::uint64_t player = StorageManager::Instance().GetStorage<StorageCommon>().playerId;
  // The player has no id yet. Tick asks again in the next frame.
  if (player == 0) return;
  // Set before the call, so that a service that throws isn't asked again in every frame.
  userIdSet_ = true;
  service_->SetUserId(std::to_string(player));
}

void MaxPlugin::Load(AdFormat format) {
  auto& unit = adUnitIds_[format];
  if (unit.empty()) return;
  if (format == Banner) Log::Note("MaxPlugin : plan to load banner adUnit {0}.", unit);
  if (format == Mrec) Log::Note("MaxPlugin : plan to load mrec adUnit {0}.", unit);
  // The ad unit id is the key of the debounce, so requests for one unit that follow each other
  // closely become a single load. This is why a retry and a new wish for the same ad don't load it
  // twice.
  DelayActionManager::DebounceInMainThread(unit, kLoadDelayMs, {this, [this, format] { LoadNow(format); }});
}

// A service that throws has failed to load, and is asked again.
void MaxPlugin::LoadNow(AdFormat format) {
  auto& unit = adUnitIds_[format];
  bool hasBegun = false;
  Guarded("loading an ad", [&] {
    if (format == Rewarded || format == Interstitial)
      service_->Load(format, unit);
    else
      service_->CreateView(format, unit);
    if (format == Banner) service_->SetViewBackground(unit, Color{0, 0, 0, 0});
    hasBegun = true;
  });
  // Takes the same path as a failure reported by the service, so a video or an interstitial is
  // scheduled again.
  if (!hasBegun) OnLoad(format, /*isLoaded=*/false, {.adUnitId = unit});
}

void MaxPlugin::SetVisible(AdFormat format, bool isVisible) {
  if (!adUnitIds_[format].empty()) service_->SetViewVisible(adUnitIds_[format], isVisible);
}

void MaxPlugin::Move(AdFormat format, Vec2 position) {
  if (!adUnitIds_[format].empty()) service_->MoveView(adUnitIds_[format], position);
}

// Revenue and loads don't depend on the current show and are handled first. The rest must carry
// the number of a show: if video 3 ran out of time and 4 is now on the screen, a "hidden" for 3 is
// dropped, but a reward for 3 still counts as late. That lasts until another video ends without
// its reward and takes the place of 3.
void MaxPlugin::OnReport(AdFormat format, MediationService::Report report, const AdInfo& info) {
  if (report == RevenuePaid)
    ReportRevenue(info);
  else if (report == Loaded || report == LoadFailed)
    OnLoad(format, report == Loaded, info);
  else if (showing_ && showing_->info.showNumber == info.showNumber)
    OnShowReport(report, info);
  else if (report == RewardReceived && unrewardedShow_ == info.showNumber)
    OnLateReward();
}

void MaxPlugin::OnLoad(AdFormat format, bool isLoaded, const AdInfo& info) {
  if (format == Banner) bannerReady_ = isLoaded;
  // Views aren't played from a ready list, so the manager isn't told of them.
  if (format == Banner || format == Mrec) return;
  // Through the delay in Load, this becomes a retry about two seconds later, for as long as
  // loading fails.
  if (!isLoaded) Load(format);
  reports_.onAdsLoadFinish(NewUnit(format, info), isLoaded ? SDKError() : Failure(format, "load"));
}

void MaxPlugin::OnShowReport(MediationService::Report report, const AdInfo& info) {
  auto& show = *showing_;
  show.info = info;
  if (report == Hidden || report == DisplayFailed) {
    // EndShow empties showing_, so the reference show must not be used after this call.
    EndShow(report == Hidden);
  } else if (report == Clicked) {
    LogSocialAdEvent(TypeOfAd(show.format), AD_Event_Type::Click);
  } else if (report == Displayed && !show.wasDisplayed) {
    // Marks the show before anyone is told, so a repeated report changes nothing. It also decides
    // that a later timeout counts as shown.
    show.wasDisplayed = true;
    show.secondsLeft = kSecondsToEnd;
    LogSocialAdEvent(TypeOfAd(show.format), AD_Event_Type::Impression);
    EventBus::Send(OnAdsPlayStart{NewUnit(show.format, info)});
  } else if (report == RewardReceived && !show.needReward) {
    show.needReward = true;
    reports_.onRewardEarned();
  }
}

void MaxPlugin::OnLateReward() {
  // Cleared first, so that a repeated report can't give the reward again.
  unrewardedShow_.reset();
  reports_.onRewardLate();
}

void MaxPlugin::EndShow(bool wasShown) {
  // Requires a show to be present. It is taken out before any listener hears of the end, because a
  // listener may call PlayAds, which must not find the old show and end it twice.
  const auto show = *std::exchange(showing_, std::nullopt);
  // Remembered in case the reward arrives after the end, which OnReport recognises by this number.
  if (show.format == Rewarded && !show.needReward) unrewardedShow_ = show.info.showNumber;
  Load(show.format);
  const auto unit = NewUnit(show.format, show.info);
  unit->m_Need_Reward = show.needReward;
  reports_.onAdsPlayFinish(unit, wasShown ? SDKError() : Failure(show.format, "display"));
  // Comes after the finish report, on which AdsManager resumes the music. Both reports share one
  // unit, whose reward flag is already set.
  if (show.format == Rewarded) reports_.onAdsWatched(unit);
}

void MaxPlugin::ReportRevenue(const AdInfo& info) {
  auto& hub = SDK::Instance();
  if (hub.dataProvider) Guarded("ad revenue", [&] { hub.adjustPlugin->TrackAdRevenue(info); });
  if (hub.firebasePlugin) hub.firebasePlugin->TrackAdRevenue(info);
}

// Floor and weight stay 0, so these units tie when sorted and the one loaded first is played
// first.
AdsUnit MaxPlugin::NewUnit(AdFormat format, const AdInfo& info) const {
  return std::make_shared<AdsUnitDefine>(AdsUnitDefine{.m_PluginParam = m_PluginDefine.m_PluginParam,
                                                       .m_PluginName = Constants::MAX,
                                                       .m_Type = TypeOfAd(format),
                                                       .AdInfo = info});
}
