/*
 * Takes play requests and answers them when the provider reports back. Load reports from the SDK's
 * dispatcher fill two ready lists, one for videos and one for interstitials. A request takes the
 * best unit out of its list, stores the caller's callback and hands the unit to the provider that
 * the unit names. The answer comes with a later report: an interstitial's with the end of its
 * play, a video's with the report that it was watched. Offerwalls use neither list and carry their
 * own callbacks.
 */
#include "ads/mediation/AdsManager.h"

#include "ads/hub/SDK.h"
#include "ads/mediation/AdConfig.h"
#include "ads/mediation/MaxPlugin.h"
#include "ads/plugins/FacebookSDKPlugin.h"
#include "app/audio/AudioManager.h"
#include "engine/io/Device.h"
#include "platform/OutsideServices.h"
#include "sdk/SDKEvents.h"

namespace {

bool HasNetwork() { return Device::Get().reachability != Reachability::None; }

// Writes at most one line for a network, however many kinds weigh it. A network missing from a
// table has weight 0 there.
void NoteHeavyNetworks() {
  auto& config = AdConfig::Instance();
  for (auto* name : {Constants::TessaryAds, Constants::AppLovin, Constants::AdColony, Constants::Chartboost}) {
    auto isWeighed = [&](AdConfig::Kind kind) { return config.GetWeightByPluginName(kind, name) > 0; };
    if (isWeighed(AdConfig::Rewarded) || isWeighed(AdConfig::Interstitial) || isWeighed(AdConfig::Offerwall))
      Log::Note("AdManager 低端机型 不初始化{0}平台", name);  // "a weak device doesn't start this network"
  }
}

}  // namespace

void AdsManager::Initialize(bool isLowPowerDevice) {
  InitializeAllPlugins(isLowPowerDevice);
  // The listeners must be in place before loading begins, or a load reported at once would go
  // unheard and never reach a ready list.
  InitListeners();
  LoadAllAds();
}

// The dispatcher belongs to the SDK and would go on calling this object. Each line here undoes one
// in InitListeners, so a listener added there needs its counterpart here.
void AdsManager::Clear() {
  auto& reports = SDK::Instance().m_AdsDispather;
  reports.onAdsLoadFinish -= {this, &AdsManager::OnAdsLoadFinish};
  reports.onAdsPlayFinish -= {this, &AdsManager::OnAdsPlayFinish};
  reports.onAdsAvailabilityChanged -= {this, &AdsManager::OnAdsAvailabilityChanged};
  reports.onAdsWatched -= {this, &AdsManager::OnAdsWatched};
  reports.onAdsClick -= {this, &AdsManager::OnAdsClick};
  reports.onAdsImpression -= {this, &AdsManager::OnAdsImpression};
}

bool AdsManager::HasService() const { return Mediation() && Mediation()->IsWorking(); }

void AdsManager::PlayReward(Callback<void(bool)> callback, const std::string& placement) {
  // Checked before the callback is stored, so that a request that can't be served doesn't replace
  // a callback that is still waiting.
  if (!IsRewardReady()) return;
  playRewardCallback_ = std::move(callback);
  // The unit has left the list, and the temporary pointer holds it only until this statement ends.
  // A provider that needs it for longer must copy it.
  Play(*AdDispatcher::PickAdsUnitDefine(rewardReady_, true), placement);
}

void AdsManager::PlayInterstitial(Callback<void(bool)> callback, const std::string& placement) {
  if (interstitialReady_.empty()) return;
  playInterstitialCallback_ = std::move(callback);
  Play(*AdDispatcher::PickAdsUnitDefine(interstitialReady_, true), placement);
}

void AdsManager::HandleLoad(AD_Type type) {
  if (Mediation()) Mediation()->HandleLoad(type);
}

bool AdsManager::IsOfferwallReady(const std::string& name) const {
  return HasNetwork() && Provider(name) && Provider(name)->IsAdsReady(AD_Type::OfferWall);
}

bool AdsManager::ShowOfferwall(const std::string& name, int wait_request_millisecond,
                               Callback<void(bool)> show_pre_callback, Callback<void(bool)> show_post_callback) {
  if (!IsOfferwallReady(name)) {
    // A refusal is told at once through the first callback, and the second isn't called.
    show_pre_callback(false);
    return false;
  }
  const AdsUnitDefine unit{.m_Type = AD_Type::OfferWall,
                           .show_pre_callback = std::move(show_pre_callback),
                           .show_post_callback = std::move(show_post_callback),
                           .m_wait_request_millisecond = wait_request_millisecond};
  // The unit is a local, so the provider must copy whatever it needs after the call. The result
  // isn't looked at: true below means that the offerwall was asked for.
  Provider(name)->PlayAds(unit, "");
  return true;
}

bool AdsManager::IsBannerReady() const { return HasNetwork() && Mediation() && Mediation()->BannerIsReady(); }

void AdsManager::SpendCurrency() {
  for (auto& [name, provider] : pluginsMap_) provider->SpendCurrency();
}

void AdsManager::SetTestDeviceAdvertisingIdentifiers(const std::string& adid) {
  if (adid.empty()) return;
  for (auto& [name, provider] : pluginsMap_) provider->SetTestDeviceAdvertisingIdentifiers(adid);
}

// All networks are reached through the one mediation, so none has a provider of its own.
void AdsManager::InitializeAllPlugins(bool isLowPowerDevice) {
  AdConfig::Instance();
  if (isLowPowerDevice) NoteHeavyNetworks();
  // Without a service the map stays empty. Mediation() is then null, HasService() is false, and
  // the ready checks all say no.
  if (const auto service = OutsideServices::Instance().mediation)
    pluginsMap_.try_emplace(Constants::MAX, std::make_shared<MaxPlugin>(service, SDK::Instance().m_AdsDispather));
  for (auto& [name, provider] : pluginsMap_) {
    // The guard is inside the loop, so one provider's failure doesn't keep the next from starting.
    // The one that failed stays in the map. MaxPlugin, for one, then says through IsWorking that
    // it isn't working.
    try {
      provider->Initialize();
    } catch (const std::exception& error) {
      // "An ad provider has failed to start", and where.
      Log::Warning("[广告]存在广告初始化异常，异常为{0}. \n堆栈: {1}", error.what(), name);
    }
  }
}

void AdsManager::InitListeners() {
  auto& reports = SDK::Instance().m_AdsDispather;
  reports.onAdsLoadFinish += {this, &AdsManager::OnAdsLoadFinish};
  reports.onAdsPlayFinish += {this, &AdsManager::OnAdsPlayFinish};
  reports.onAdsAvailabilityChanged += {this, &AdsManager::OnAdsAvailabilityChanged};
  reports.onAdsWatched += {this, &AdsManager::OnAdsWatched};
  reports.onAdsClick += {this, &AdsManager::OnAdsClick};
  reports.onAdsImpression += {this, &AdsManager::OnAdsImpression};
}

void AdsManager::LoadAllAds() {
  rewardReady_.clear();
  interstitialReady_.clear();
  // MaxPlugin keeps the empty default of PreloadAds, since its own loads begin when the service
  // reports that it has started.
  for (auto& [name, provider] : pluginsMap_) provider->PreloadAds();
}

IAdsProvider* AdsManager::Provider(const std::string& name) const {
  return pluginsMap_.contains(name) ? pluginsMap_.at(name).get() : nullptr;
}

// The list and the service must agree. A unit may still be listed here when the service no longer
// has its ad ready, and then the answer is no.
bool AdsManager::IsReady(AD_Type type, const Units& ready) const {
  return HasNetwork() && !ready.empty() && Mediation() && Mediation()->IsAdsReady(type);
}

std::string AdsManager::Status(const Units& ready) {
  std::string text;
  for (auto& unit : ready) text += Format("{0} | {1} | {2}\n", {unit->m_PluginName, unit->m_EcpmFloor, unit->m_Weight});
  return text;
}

// Null for types that have no list, such as offerwalls, so callers must check the result.
AdsManager::Units* AdsManager::ReadyList(AD_Type type) {
  if (type == AD_Type::RewardVideo) return &rewardReady_;
  return type == AD_Type::Interstitial ? &interstitialReady_ : nullptr;
}

void AdsManager::Play(const AdsUnitDefine& unit, const std::string& placement) {
  auto* provider = Provider(unit.m_PluginName);
  if (!provider) return;
  provider->PlayAds(unit, placement);
  LogSocialAdEvent(unit.m_Type, AD_Event_Type::Impression);
}

void AdsManager::OnAdsLoadFinish(const AdsUnit& unit, const SDKError& error) {
  // A delayed load counts as a success here. Any other error adds nothing to the lists and sends
  // only the failure event.
  if (error.err != Constants::kErrorSuccess && error.err != Constants::kErrorDelayed)
    return EventBus::Send(AdsLoadFailEvent{});
  if (!unit) return Log::Note("the coming unit is nulllllllllllll");
  if (auto* ready = ReadyList(unit->m_Type)) {
    ready->push_back(unit);
    AdDispatcher::SortAdUnits(*ready);
  }
  // Sent after the unit is in its list, so that a listener can already count it. The leading
  // colons choose the event type of that name over this method.
  EventBus::Send(::OnAdsLoadFinish{unit});
}

// A callback is taken out before it is called, since it may start the next ad.
void AdsManager::OnAdsPlayFinish(const AdsUnit& unit, const SDKError& error) {
  const bool wasShown = error.err == Constants::kErrorSuccess;
  if (!wasShown) Log::Warning(error.ToString());
  if (unit->m_DestorySelf) {
    // Erasing compares pointers, so only this very unit can go. One that was started by PlayReward
    // or PlayInterstitial left the list when it was picked.
    if (auto* ready = ReadyList(unit->m_Type)) std::erase(*ready, unit);
    // A video's callback isn't called here but in OnAdsWatched, which MaxPlugin triggers right
    // after this report. The music is therefore back before the caller hears of the reward.
    if (unit->m_Type == AD_Type::RewardVideo) AudioManager::Instance().ResumeAllMusic();
    if (unit->m_Type == AD_Type::Interstitial)
      Guarded("end of an interstitial", [&] { std::exchange(playInterstitialCallback_, {})(wasShown); });
  }
  // Guarded apart from the callback above, so the event still goes out if that callback throws.
  Guarded("OnAdsPlayFinish", [&] { EventBus::Send(::OnAdsPlayFinish{unit}); });
}

void AdsManager::OnAdsAvailabilityChanged(const AdsUnit& unit, bool isAvailable) {
  Log::Note("ad {0} is available: {1}", unit->m_PluginParam, isAvailable);
}

void AdsManager::OnAdsWatched(const AdsUnit& unit) {
  if (auto* ready = ReadyList(unit->m_Type); ready && unit->m_DestorySelf) std::erase(*ready, unit);
  // The caller hears whether the reward was earned, not whether the video was shown: a video
  // closed too early gives false.
  if (unit->m_Type == AD_Type::RewardVideo)
    Guarded("end of a video", [&] { std::exchange(playRewardCallback_, {})(unit->m_Need_Reward); });
}

void AdsManager::OnAdsClick(const AdsUnit& unit) {
  Log::Note("ad of {0} is clicked", unit->m_PluginName);
  LogSocialAdEvent(unit->m_Type, AD_Event_Type::Click);
}

void AdsManager::OnAdsImpression(const AdsUnit& unit) {
  Log::Note("ad of {0} is seen", unit->m_PluginName);
  LogSocialAdEvent(unit->m_Type, AD_Event_Type::Impression);
}

void LogSocialAdEvent(AD_Type type, AD_Event_Type event) {
  // This is called in the middle of handling a show, so an exception from the social plug-in must
  // not get out and cut that short.
  if (auto& social = SDK::Instance().loginService) Guarded("social ad event", [&] { social->LogAdEvent(type, event); });
}
