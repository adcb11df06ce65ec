#pragma once
// AdsManager keeps the ads that are loaded, and plays the best of them. It knows none of the game's rules: features ask
// through AdHooks.
//   if (AdsManager::Instance().IsRewardReady()) AdsManager::Instance().PlayReward(onResult, placement);

#include "ads/mediation/IAdsProvider.h"
#include "framework/OrderedMap.h"

class AdsManager : public Object, public Singleton<AdsManager> {
 public:
  void Initialize(bool isLowPowerDevice);
  void Clear();  // it hears no more reports
  bool HasService() const;

  // No ad is ready without a network.
  bool IsRewardReady() const { return IsReady(AD_Type::RewardVideo, rewardReady_); }
  bool IsInterstitialReady() const { return IsReady(AD_Type::Interstitial, interstitialReady_); }
  int RewardBufferCount() const { return static_cast<int>(rewardReady_.size()); }
  int InterstitialBufferCount() const { return static_cast<int>(interstitialReady_.size()); }
  std::string RewardVideoStatus() const { return Status(rewardReady_); }  // a line for each ad
  std::string InterstitialStatus() const { return Status(interstitialReady_); }

  // The callback hears in a later frame whether the reward was earned, or the interstitial was shown. With no ad ready
  // nothing happens, and it hears nothing.
  void PlayReward(Callback<void(bool)> callback, const std::string& placement);
  void PlayInterstitial(Callback<void(bool)> callback, const std::string& placement);
  void HandleLoad(AD_Type type);

  bool IsOfferwallReady(const std::string& name) const;
  bool ShowOfferwall(const std::string& name, int wait_request_millisecond, Callback<void(bool)> show_pre_callback,
                     Callback<void(bool)> show_post_callback);

  // The provider of banners, rectangles (MREC) and the mute switch. None before the start.
  IAdsProvider* Mediation() const { return Provider(Constants::MAX); }
  bool IsBannerReady() const;
  void SpendCurrency();
  void SetTestDeviceAdvertisingIdentifiers(const std::string& adid);

 private:
  using Units = std::vector<AdsUnit>;

  void InitializeAllPlugins(bool isLowPowerDevice);
  void InitListeners();
  void LoadAllAds();

  IAdsProvider* Provider(const std::string& name) const;
  bool IsReady(AD_Type type, const Units& ready) const;
  static std::string Status(const Units& ready);
  Units* ReadyList(AD_Type type);
  void Play(const AdsUnitDefine& unit, const std::string& placement);

  void OnAdsLoadFinish(const AdsUnit& unit, const SDKError& error);
  void OnAdsPlayFinish(const AdsUnit& unit, const SDKError& error);
  void OnAdsAvailabilityChanged(const AdsUnit& unit, bool isAvailable);
  void OnAdsWatched(const AdsUnit& unit);
  void OnAdsClick(const AdsUnit& unit);
  void OnAdsImpression(const AdsUnit& unit);

  OrderedMap<std::string, std::shared_ptr<IAdsProvider>> pluginsMap_;
  Units rewardReady_, interstitialReady_;
  Callback<void(bool)> playRewardCallback_, playInterstitialCallback_;
};

// Tells the social network's plug-in, if there is one.
void LogSocialAdEvent(AD_Type type, AD_Event_Type event);
