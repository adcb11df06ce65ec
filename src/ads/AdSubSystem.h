#pragma once
// AdSubSystem is the game's policy for ads: where and how often one may show, and what a video pays. The limits are the
// rows of Configs/UserGroup/Ad.json that fit the player. Features below this folder reach it through AdHooks.
//   if (AdSubSystem::Instance().CanPlayRV(placement)) AdSubSystem::Instance().PlayRV(placement, onResult, false);

#include "ads/EarnedVideos.h"
#include "engine/core/Json.h"
#include "framework/ResData.h"
#include "framework/Singleton.h"

class AdSubSystem : public Manager<AdSubSystem> {
 public:
  using Placement = const std::string&;
  using Result = Callback<void(bool)>;
  enum class Playing { Nothing, Video, Interstitial };

  void Init();  // whenever the tables and a save are there
  Playing PlayingAdState() const { return playing_; }

  // --- Rewarded videos ---
  bool CanPlayRV(Placement placement) const;            // a refusal is reported
  bool CanPlayRVFilterFill(Placement placement) const;  // whether one has arrived or not
  bool IsRVPlacementEnable(Placement placement) const;
  bool IsRVReady() const;
  // Checks no rule. The callback hears exactly once whether the video was watched: false at once when none is ready or
  // another ad plays, and true only after the popup of a bonus. With `outer_reward` no bonus is paid, and the
  // subject is kept for AdHooks::latePayers.
  void PlayRV(Placement placement, Result callback, bool outer_reward, Json subject = {});

  int GetCurrentPlayCount(Placement placement) const;  // videos towards the next reward
  int GetSuccessGetRewardCount(Placement placement) const;
  int GetNeedPlayCount(Placement placement) const;
  std::string GetRvText(Placement placement) const;  // "1/3"; empty when one video is enough
  void ADPlayRecord(Placement placement);
  std::vector<ResData> CountWatched(const RewardedVideo& video);  // the bonus that it completes, if it does
  void ADClearRecord(Placement placement);

  // --- Interstitials ---
  bool CanPlayInterstitial(Placement placement) const;
  void PlayInterstital(Placement placement, Result callback = {});  // checks no rule; hears once whether it was shown
  void OfferInterstitial(Placement placement);    // if one is due, once what the caller is doing has settled
  void SkipAPauseInt() { skipPauseInt_ = true; }  // none at the next return from the background

  // --- Free of interstitials ---
  bool IsBuyNoAds() const;
  bool IsInNoAdsTime() const;
  int GetNoAdsLeftTime() const;  // seconds
  std::string GetNoAdsLeftTimeString() const;
  void DebugSetNoAddTime(int seconds);

 protected:
  void OnPause(bool paused) override;

 private:
  void RegAdManager();
  bool IsFailedByInterstitalShareCDOK(Placement placement) const;

  void Begin(Playing ad);
  void End();
  void PayLateVideo();
  Task<> PlayWhenSettled(std::string placement);

  bool isInitialized_ = false;
  Playing playing_ = Playing::Nothing;
  EarnedVideos videos_;
  std::int64_t lastINAdTime_ = 0;  // of this run
  bool isPlayRv_ = false;          // since the last return from the background
  bool skipPauseInt_ = false;
};
