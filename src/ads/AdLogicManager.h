#pragma once
// AdLogicManager stands between the game's rules and the AdsManager. It walks the checks that the rules have
// registered, in the order of their reasons, and tells the analytics of every ad that is refused, shown or finished.
//   AdLogicManager::Instance().RegisterFailDelegate(AD_Type::RewardVideo, AdFailReason::AdNofill, isUnfilled);

#include "ads/AdEvents.h"
#include "ads/hub/HubRecords.h"
#include "framework/Singleton.h"

class AdPlacementMonitor;

class AdLogicManager : public Manager<AdLogicManager> {
 public:
  using Placement = const std::string&;
  using FailDelegate = Callback<bool(Placement)>;  // true: the ad may not show
  using Result = Callback<void(bool)>;

  void RegisterFailDelegate(AD_Type type, AdFailReason reason, FailDelegate check);  // replaces the one before
  // With `withBI` a refusal is reported, most of them only once their placement has been quiet for a while.
  bool ShouldShowRV(Placement placement, bool withBI) const;
  bool ShouldShowInterstitial(Placement placement, bool withBI) const;
  bool ShouldShowOther(AD_Type type, Placement placement) const;  // a banner, a rectangle (MREC) or an offerwall

  // These check nothing. With no ad ready the result never comes. Whoever pays for the video counts it.
  void PlayRV(Placement placement, Result watched);
  void PlayInterstital(Placement placement, Result shown);

  // These check first, and are false when refused.
  bool TryShowRewardedVideoInternal(Placement placement, Result watched);
  bool TryShowInterstitialInternal(Placement placement, Result shown);
  bool TryShowBannerInternal(Placement placement);
  bool TryShowMrecrInternal(Placement placement);
  bool TryShowOfferWallInternal(Placement placement, const std::string& name, int wait_request_millisecond,
                                Result show_pre_callback, Result show_post_callback);

  void AddRewardWatchCount();  // counts the videos of the UTC day, and reports the milestones

  void RegisterPlacementMonitor(AdPlacementMonitor& monitor);  // until it is destroyed
  int ValidShouleTotalCnt = 0;                                 // how often a monitored button has come into view

 protected:
  void InitImmediately() override;

 private:
  using Parameters = std::vector<std::string>;
  static constexpr std::size_t kReasons = static_cast<std::size_t>(AdFailReason::AdCustom) + 1;

  bool Fails(AD_Type type, AdFailReason reason, Placement placement) const;
  std::optional<AdFailReason> FirstFailure(AD_Type type, Placement placement) const;
  void ShowVideo(Placement placement, const Parameters& atDisplay, const Parameters& atSuccess, Result watched);
  void ShowInterstitial(Placement placement, const Parameters& parameters, Result shown);
  void CheckMonitorPlacement();
  Task<> CheckInterstitialLoad();

  std::map<AD_Type, std::array<FailDelegate, kReasons>> fails_;
  std::vector<Ref<AdPlacementMonitor>> monitors_;
};
