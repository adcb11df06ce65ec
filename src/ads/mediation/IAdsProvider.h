#pragma once
// IAdsProvider is the adapter of one ad network. The AdsManager asks it, and hears its reports through the hub's
// AdsEventDispatcher.

#include "ads/hub/ServiceProvider.h"
#include "platform/MediationService.h"

// One ad, from its loading to its end.
struct AdsUnitDefine {
  std::string m_PluginParam;  // the provider's own id
  std::string m_PluginName;
  std::string m_Placement;
  AD_Type m_Type = AD_Type::Unknown;
  bool m_DestorySelf = true;  // it leaves its ready list when its play ends
  float m_EcpmFloor = 0;
  int m_Weight = 0;
  bool m_Need_Reward = false;                                  // the viewer has earned the reward
  Callback<void(bool)> show_pre_callback, show_post_callback;  // of an offerwall
  int m_wait_request_millisecond = 0;
  ::AdInfo AdInfo;
};
using AdsUnit = std::shared_ptr<AdsUnitDefine>;

struct AdsEventDispatcher {
  Event<const AdsUnit&, const SDKError&> onAdsLoadFinish;
  Event<const AdsUnit&, const SDKError&> onAdsPlayFinish;  // with an error when it was never shown
  Event<const AdsUnit&, bool> onAdsAvailabilityChanged;
  Event<const AdsUnit&> onAdsImpression, onAdsClick;
  Event<const AdsUnit&> onAdsWatched;  // a video has ended, with its reward or without
  Event<> onRewardEarned;              // while the video is still on the screen
  Event<> onRewardLate;                // of the last video that has ended without one
};

class IAdsProvider : public IServiceProvider {
 public:
  virtual void Initialize() = 0;
  virtual bool IsWorking() const = 0;  // it has a service, and has started it
  // False when the show couldn't begin. Its end is reported in either case, once, and never inside the call.
  virtual bool PlayAds(const AdsUnitDefine& unit, const std::string& placement) = 0;
  virtual bool IsAdsReady(AD_Type type) const = 0;
  virtual void HandleLoad(AD_Type type) = 0;
  virtual void PreloadAds() {}
  virtual void SpendCurrency() {}

  virtual void SetMuted(bool isMuted) = 0;
  virtual bool IsMuted() const = 0;
  virtual void SetTestDeviceAdvertisingIdentifiers(const std::string& adid) = 0;

  virtual void ShowBanner() = 0;
  virtual void HideBanner() = 0;
  virtual Rect GetBannerLayout() const = 0;
  virtual bool BannerIsReady() const = 0;
  virtual void UpdateBannerPosition(float x, float y) = 0;
  virtual void SetBannerWidth(float width) = 0;
  virtual void ShowMRec() = 0;
  virtual void HideMRec() = 0;
  virtual void UpdateMRECPosition(float x, float y) = 0;
};
