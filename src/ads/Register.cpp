/*
 * Plugs the ads into the game by filling the hook tables of AdHooks and NetHooks with lambdas, so
 * that callers there need not include the ad classes. RegisterAds drives it all: it starts the
 * hub, hands the hub's plug-ins to the trackers, offers the ads if there is a service for them,
 * and adds the debug rows.
 */
#include "ads/Register.h"

#include "ads/AdLogicManager.h"
#include "ads/AdPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "ads/hub/SDK.h"
#include "ads/mediation/AdsManager.h"
#include "ads/plugins/AdjustPlugin.h"
#include "ads/plugins/FacebookSDKPlugin.h"
#include "ads/plugins/FirebasePlugin.h"
#include "ads/plugins/SmallPlugins.h"
#include "app/SceneHooks.h"
#include "economy/AdHooks.h"
#include "engine/scene/Template.h"
#include "framework/DebugRows.h"
#include "net/NetHooks.h"

namespace {

using Name = std::string_view;
using Text = const std::string&;

AdSubSystem& Rules() { return AdSubSystem::Instance(); }

// Runs only when the mediation has a service; otherwise none of these hooks is set here. The rules
// themselves are not started now but when the scenes report that they are ready.
void OfferAds() {
  SceneHooks::Instance().onReady += [] { Rules().Init(); };
  auto& ads = AdHooks::Instance();
  ads.canPlay = [](Name placement) { return Rules().CanPlayRV(std::string(placement)); };
  ads.canPlayFilterFill = [](Name placement) { return Rules().CanPlayRVFilterFill(std::string(placement)); };
  // True when the rules allow the placement and only the video is lacking. A placement that the
  // rules refuse gives false, even while no video is ready, so a refusal doesn't look like
  // loading.
  ads.isLoading = [](Name placement) {
    return Rules().CanPlayRVFilterFill(std::string(placement)) && !Rules().IsRVReady();
  };
  // The placement arrives as a view and is copied into a string of its own; the callback and the
  // subject are moved on, as the video was passed by value.
  ads.play = [](AdHooks::Video video, Callback<void(bool)> done) {
    Rules().PlayRV(std::string(video.placement), std::move(done), video.outer_reward, std::move(video.subject));
  };
  ads.recordPlay = [](Name placement) { Rules().ADPlayRecord(std::string(placement)); };
  ads.playInterstitial = [](Name placement) { Rules().OfferInterstitial(std::string(placement)); };
  ads.views = [](Name name) {
    const std::string placement(name);
    return AdHooks::Views{.watched = Rules().GetCurrentPlayCount(placement),
                          .needed = Rules().GetNeedPlayCount(placement)};
  };
  ads.monitor = [](Node& button, Name placement, Callback<bool()> check) {
    AdPlacementMonitor::Bind(button, AD_Type::RewardVideo, std::string(placement), std::move(check));
  };
}

// Connects each tracker only if the hub holds its plug-in at this moment; the others are left
// untouched. The lambdas capture the bare plug-in pointer, and the same pointer is stored beside
// them as the first half of the entry.
void ConnectTrackers() {
  auto& hub = SDK::Instance();
  auto& trackers = NetHooks::Instance().trackers;
  if (auto* adjust = hub.dataProvider) {
    // This plug-in gets the values as one JSON text, while the two below get the members
    // themselves.
    auto track = [adjust](Text event, const Json& values) {
      adjust->TrackEvent(event, 0, Json(values.Members()).Write());
    };
    trackers.adjust = {adjust, track};
  }
  if (auto* firebase = hub.firebasePlugin.get()) {
    auto track = [firebase](Text event, const Json& values) { firebase->TrackEvent(event, values.Members()); };
    trackers.firebase = {firebase, track};
    trackers.RecordException = {firebase, &FirebasePlugin::RecordException};
  }
  if (auto* social = hub.loginService.get()) {
    auto track = [social](Text event, const Json& values) { social->LogAppEvent(event, values.Members()); };
    auto logPurchase = [social](double price, Text currency, const Json& purchase) {
      social->LogPurchase(price, currency, purchase.Members());
    };
    trackers.facebook = {social, track};
    trackers.logPurchase = {social, logPurchase};
  }
}

// If the three calls gave 1, 0 and 3, the row would read "chaping:1,video:0_3": interstitial
// status, then video status and the number of buffered videos.
std::string GetAdBufferStatus() {
  auto& ads = AdsManager::Instance();
  return Format("chaping:{0},video:{1}_{2}",
                {ads.InterstitialStatus(), ads.RewardVideoStatus(), ads.RewardBufferCount()});
}

// These play an ad past all rules, and grant nothing.
void AddDebugRows() {
  const DebugRows::Category page{"广告"};  // "ads"
  page.Command("TryShowInterstitial", "插屏广告",
               [] {
                 AdsManager::Instance().PlayInterstitial(
                     [] { Log::Note("TryShowInterstitial: PlayInterstitial is showing"); }, "");
               })
      .closes = true;
  page.Command("TryShowRewardedVideo", "奖励视频",
               [] {
                 AdsManager::Instance().PlayReward([] { Log::Note("TryShowRewardedVideo: PlayReward is showing"); },
                                                   "");
               })
      .closes = true;
  page.Value<std::string>("GetAdBufferStatus", "广告情况", &GetAdBufferStatus);  // "the ads that are loaded"
  page.Value<int>("ValidShouleTotalCnt", "广告位曝光次数",
                  [] { return AdLogicManager::Instance().ValidShouleTotalCnt; });
}

}  // namespace

// The hub must be initialized before ConnectTrackers, which reads the plug-ins from it once and
// skips those that are null. The trackers and the debug rows are set up even when there is no ad
// service.
void RegisterAds() {
  Components::Register<OpenLinkBehaviour>();
  SDK::Instance().Initialize(false);
  ConnectTrackers();
  if (AdsManager::Instance().HasService()) OfferAds();
  AddDebugRows();
}
