#pragma once
// MaxPlugin adapts the mediation service. It keeps one video and one interstitial loaded, and turns whatever the
// service says of a show, be it late, twice or nothing at all, into exactly one end.

#include "ads/mediation/IAdsProvider.h"

class MaxPlugin : public IAdsProvider {
 public:
  // How long the service may be silent, in seconds of frames. A phone's game has none while an ad covers it.
  static constexpr float kSecondsToAppear = 15, kSecondsToEnd = 120;

  MaxPlugin(std::shared_ptr<MediationService> service, AdsEventDispatcher& reports)
      : service_(std::move(service)), reports_(reports) {}

  void Initialize() override;
  bool IsWorking() const override { return isWorking_; }
  bool PlayAds(const AdsUnitDefine& unit, const std::string& placement) override;
  bool IsAdsReady(AD_Type type) const override;
  void HandleLoad(AD_Type type) override;

  void SetMuted(bool isMuted) override { service_->SetMuted(isMuted); }
  bool IsMuted() const override { return service_->IsMuted(); }
  void SetTestDeviceAdvertisingIdentifiers(const std::string& adid) override;

  void ShowBanner() override { SetVisible(MediationService::Banner, true); }
  void HideBanner() override { SetVisible(MediationService::Banner, false); }
  Rect GetBannerLayout() const override;
  bool BannerIsReady() const override { return bannerReady_; }
  void UpdateBannerPosition(float x, float y) override { Move(MediationService::Banner, {x, y}); }
  void SetBannerWidth(float width) override;
  void ShowMRec() override { SetVisible(MediationService::Mrec, true); }
  void HideMRec() override { SetVisible(MediationService::Mrec, false); }
  void UpdateMRECPosition(float x, float y) override { Move(MediationService::Mrec, {x, y}); }

 private:
  using AdFormat = MediationService::Format;
  struct Showing {
    AdFormat format;
    AdInfo info;
    float secondsLeft = kSecondsToAppear;
    bool wasDisplayed = false, needReward = false;
  };

  void OnStarted();
  void Tick();
  void GiveUserId();
  void Load(AdFormat format);
  void LoadNow(AdFormat format);
  void SetVisible(AdFormat format, bool isVisible);
  void Move(AdFormat format, Vec2 position);

  void OnReport(AdFormat format, MediationService::Report report, const AdInfo& info);
  void OnLoad(AdFormat format, bool isLoaded, const AdInfo& info);
  void OnShowReport(MediationService::Report report, const AdInfo& info);
  void OnLateReward();
  void EndShow(bool wasShown);
  static void ReportRevenue(const AdInfo& info);
  AdsUnit NewUnit(AdFormat format, const AdInfo& info) const;

  const std::shared_ptr<MediationService> service_;
  AdsEventDispatcher& reports_;
  std::array<std::string, 4> adUnitIds_;  // by format; empty when none is configured
  bool isWorking_ = false, hasStarted_ = false, wantsInterstitial_ = false, userIdSet_ = false, bannerReady_ = false;
  int shows_ = 0;
  std::optional<int> unrewardedShow_;  // the last video that has ended without its reward
  std::optional<Showing> showing_;
};
