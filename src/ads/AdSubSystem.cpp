/*
 * Decides when a rewarded video or an interstitial may show, plays one at a time, and keeps the
 * counts and times on which the decisions rest. Init must come first: it registers the checks with
 * the AdLogicManager, which asks them when an ad is wanted. `playing_` is set from the start of an
 * ad to its end and bars a second one. The end of a video goes to `videos_`, which answers the
 * caller, while an interstitial is counted here. The limits come from config rows that fit the
 * player's group, the counts from the save.
 */
#include "ads/AdSubSystem.h"

#include "ads/AdLogicManager.h"
#include "ads/Interruption.h"
#include "ads/mediation/AdsManager.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/SettingManager.h"
#include "app/audio/AudioPlayer.h"
#include "config/ad/AdConfigHandle.h"
#include "config/ad/UserGroupManager.h"
#include "economy/StoreHooks.h"
#include "economy/level/ExperenceModel.h"
#include "engine/scene/Input.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageHome.h"

namespace {

using Placement = AdSubSystem::Placement;
using enum AdFailReason;

constexpr int kInterstitialDayBegins = 3;  // o'clock, on the player's calendar
constexpr float kSecondsToSettle = 3;

StorageAdData& Record() { return StorageManager::Instance().GetStorage<StorageAd>().adData; }
int Group() { return UserGroupManager::Instance().SubUserGroup(); }
const Ad::Common* CommonRow() { return AdConfigHandle::Instance().GetCommon(); }
const Ad::RVAd* VideoRow(Placement placement) { return AdConfigHandle::Instance().GetRvAd(Group(), placement); }
const Ad::InterstitialAd* InterstitialRow(Placement placement) {
  return AdConfigHandle::Instance().GetInterstitialAd(Group(), placement);
}

// Of a clock that was ahead the day counts as over too, or its limits would hold until it comes.
bool IsToday(std::int64_t time) { return CommonUtils::IsSameDayWithToday(time); }

// A clock that was set back counts as too soon as well.
bool IsWithin(std::int64_t time, int seconds) { return std::abs(Clock::UtcMs() - time) < seconds * 1000LL; }

// The counts of a placement's videos, which begin anew each day.
StorageAdPlayRecord& VideosToday(Placement placement) {
  // The counts are cleared while the last video is of another day. ADPlayRecord moves that time,
  // so asking repeatedly before the day's first video changes nothing more.
  auto& record = *Record().adPlayRecords.GetOrAdd(placement);
  if (!IsToday(record.lastPlayTime)) {
    record.playCount = 0;
    record.currentPlayCount = 0;
    record.successGetRewardCount = 0;
  }
  return record;
}

StorageAdPlayRecord& InterstitialsToday(Placement placement) {
  auto& record = *Record().interstitalPlayRecords.GetOrAdd(placement);
  if (!IsToday(record.lastPlayTime)) record.playCount = 0;
  return record;
}

// --- The checks. A video without its row is let through; an interstitial without its row never shows. ---

bool IsFailedByRvConfiged(Placement placement) {
  auto* row = VideoRow(placement);
  if (!row) Log::Error("IsFailedByRvConfiged: no row fits the player at {0}", placement);
  return row && row->IfOpen == 0;
}

bool IsFailedByRvReached(Placement placement) {
  auto* common = CommonRow();
  if (!common) Log::Error("IsFailedByRvReached: no settings fit the player at {0}", placement);
  return common && ExperenceModel::Instance().GetLevel() < common->RvUnlock;
}

bool IsFailedByRVWithinLimit(Placement placement) {
  auto* row = VideoRow(placement);
  // Every video counts here, not every reward: with a limit of 3 the third video makes 3 >= 3 and
  // closes the placement for the day.
  return row && VideosToday(placement).playCount >= row->LimitPerDay;
}

bool IsFailedByRVCDOK(Placement placement) {
  auto* row = VideoRow(placement);
  const auto record = Record().adPlayRecords.Get(placement);
  return row && record && IsWithin(record->lastPlayTime, row->ShowInterval);
}

bool IsFailedByInterstitalConfiged(Placement placement) {
  auto* row = InterstitialRow(placement);
  if (!row) Log::Note("IsFailedByInterstitalConfiged: no row fits the player at {0}", placement);
  // A missing row passes here, but IsFailedByInterstitialLevelReached catches it and reports it as
  // AdNewuserlevel.
  return row && row->IfOpen == 0;
}

bool IsFailedByInterstitialLevelReached(Placement placement) {
  auto* common = CommonRow();
  return !common || !InterstitialRow(placement) || ExperenceModel::Instance().GetLevel() < common->InterstitialUnlock;
}

bool IsFailedByInterstitalLoginTimeOK() {
  auto* common = CommonRow();
  return !common || IsWithin(Record().loginTime, common->AdOpenTime);
}

// The day ends at three o'clock local time on the date reached 24 hours after its stamp. A stamp
// of noon on 4 May leads to noon on 5 May, hence to 5 May 03:00.
std::int64_t EndOfInterstitialDay() {
  constexpr std::int64_t kDayMs = 86'400'000;
  const auto next = Clock::Local(Record().interstitalDayTimestamp + kDayMs);
  return Clock::FromLocal({.year = next.year, .month = next.month, .day = next.day, .hour = kInterstitialDayBegins});
}

// The check itself starts a new day when the old one is over or the clock is behind its stamp, so
// the total is read only after that. The placement's own count follows IsToday instead of the
// three o'clock boundary.
bool IsReachInterstitialDailyLimit(Placement placement) {
  auto* common = CommonRow();
  if (!common) return true;
  const auto now = Clock::UtcMs();
  if (now >= EndOfInterstitialDay() || now < Record().interstitalDayTimestamp) {
    Record().interstitalDayTimestamp = now;
    Record().playedInterstitalToday = 0;
  }
  if (Record().playedInterstitalToday >= common->IntTotalPerDay) return true;
  auto* row = InterstitialRow(placement);
  return row && InterstitialsToday(placement).playCount >= row->LimitPerDay;
}

std::string GroupName() {
  return Format("{0}_{1}",
                {UserGroupManager::Instance().UserGroup(), EnumName(static_cast<CommercialUserType>(Group()))});
}

}  // namespace

void AdSubSystem::Init() {
  // Stands before the guard because Init may be called again, and a call on a new day must restart
  // the quiet time that AdOpenTime measures from here.
  if (!IsToday(Record().loginTime)) Record().loginTime = Clock::UtcMs();
  if (isInitialized_) return;
  isInitialized_ = true;
  RegAdManager();
  videos_.Open();
  SceneHooks::Instance().onBackLogin += {&videos_, &EarnedVideos::AnswerAll};
  Every(1, &AdSubSystem::PayLateVideo);
}

// --- Rewarded videos ---

bool AdSubSystem::CanPlayRV(Placement placement) const {
  return isInitialized_ && AdLogicManager::Instance().ShouldShowRV(placement, true);
}

bool AdSubSystem::CanPlayRVFilterFill(Placement placement) const {
  // Asks the four rules directly, so nothing is reported and a video that has not loaded is no
  // refusal. A new rule for videos in RegAdManager has to be added here as well.
  return isInitialized_ && !IsFailedByRVCDOK(placement) && !IsFailedByRVWithinLimit(placement) &&
         !IsFailedByRvReached(placement) && !IsFailedByRvConfiged(placement);
}

bool AdSubSystem::IsRVPlacementEnable(Placement placement) const {
  auto* row = VideoRow(placement);
  return row && row->LimitPerDay > 0;
}

bool AdSubSystem::IsRVReady() const { return AdsManager::Instance().IsRewardReady(); }

void AdSubSystem::PlayRV(Placement placement, Result callback, bool outer_reward, Json subject) {
  if (playing_ != Playing::Nothing || !IsRVReady()) return callback(false);
  Begin(Playing::Video);
  videos_.Begin({.placement = placement, .outer_reward = outer_reward, .subject = subject.Write()});
  isPlayRv_ = true;
  SkipAPauseInt();
  auto onEnd = [this, callback](bool wasWatched) {
    // End comes first, so that the callback finds the music as the player set it and `playing_`
    // free for another ad.
    End();
    videos_.End(wasWatched, callback);
  };
  AdLogicManager::Instance().PlayRV(placement, {this, onEnd});
}

int AdSubSystem::GetCurrentPlayCount(Placement placement) const { return VideosToday(placement).currentPlayCount; }

int AdSubSystem::GetSuccessGetRewardCount(Placement placement) const {
  return VideosToday(placement).successGetRewardCount;
}

int AdSubSystem::GetNeedPlayCount(Placement placement) const {
  auto* row = VideoRow(placement);
  if (!row) return 1;
  const std::vector<int>& prices = row->Price_idex;
  if (prices.empty()) return 1;
  // Past the end of the list the last price stays: with {1, 2, 3} the rewards cost 1, 2, 3, 3 and
  // so on.
  return prices[std::min(static_cast<std::size_t>(GetSuccessGetRewardCount(placement)), prices.size() - 1)];
}

std::string AdSubSystem::GetRvText(Placement placement) const {
  const int needed = GetNeedPlayCount(placement);
  return needed == 1 ? "" : Format("{0}/{1}", {GetCurrentPlayCount(placement), needed});
}

void AdSubSystem::ADPlayRecord(Placement placement) {
  // The record is fetched before its time is stamped, since VideosToday compares the old time. The
  // other way round yesterday's counts would carry over.
  auto& record = VideosToday(placement);
  record.lastPlayTime = Clock::UtcMs();
  ++record.playCount;
  ++record.currentPlayCount;
}

std::vector<ResData> AdSubSystem::CountWatched(const RewardedVideo& video) {
  ADPlayRecord(video.placement);
  auto& record = VideosToday(video.placement);
  // With prices {1, 2} the first video pays and resets the count to 0, the second makes 1 < 2 and
  // pays nothing, and the third makes 2 and pays. A caller that pays by itself gets an empty list,
  // and its videos stay in the count.
  if (video.outer_reward || record.currentPlayCount < GetNeedPlayCount(video.placement)) return {};
  record.currentPlayCount = 0;
  ++record.successGetRewardCount;
  return AdConfigHandle::Instance().GetBonus(video.placement, /*isUpdateIndex=*/true);
}

void AdSubSystem::ADClearRecord(Placement placement) { Record().adPlayRecords.Remove(placement); }

// --- Interstitials ---

bool AdSubSystem::CanPlayInterstitial(Placement placement) const {
  auto refuse = [&](AdFailReason reason, const std::vector<std::string>& parameters) {
    SendAdEvent(AdEvent::InterstitialAdShouldNotDisplay, placement, parameters, reason);
    return false;
  };
  if (!isInitialized_) return false;
  if (StoreHooks::Instance().isPaying()) return refuse(AdMysteryPower, {});
  // Unlike the refusals around it, a busy moment is not reported.
  if (playing_ != Playing::Nothing || !MayInterruptPlayer()) return false;
  // The daily limits of interstitials are not among the checks of RegAdManager, so this is where
  // they apply.
  if (IsReachInterstitialDailyLimit(placement)) return refuse(AdOverdisplay, {GroupName()});
  if (IsBuyNoAds()) return refuse(AdPaid, {"RV_NO_INT"});
  if (IsInNoAdsTime()) return refuse(AdDailyStartCooldown, {"RV_NO_INT"});
  const bool canPlay = AdLogicManager::Instance().ShouldShowInterstitial(placement, true);
  Log::Note("Can PlayInterstitial {0}", canPlay);
  return canPlay;
}

void AdSubSystem::PlayInterstital(Placement placement, Result callback) {
  if (playing_ != Playing::Nothing || !AdsManager::Instance().IsInterstitialReady()) return callback(false);
  Begin(Playing::Interstitial);
  // `placement` is copied into the callback, as the caller's string may be gone when the ad
  // closes. An ad that failed to show leaves counts and times alone, so it starts no interval.
  auto onEnd = [this, placement, callback](bool wasShown) {
    End();
    if (wasShown) {
      auto& record = InterstitialsToday(placement);
      lastINAdTime_ = Clock::UtcMs();
      record.lastPlayTime = lastINAdTime_;
      ++record.playCount;
      ++Record().playedInterstitalToday;
    }
    callback(wasShown);
  };
  AdLogicManager::Instance().PlayInterstital(placement, {this, onEnd});
}

void AdSubSystem::OfferInterstitial(Placement placement) { Run(PlayWhenSettled(placement)); }

// --- Free of interstitials ---

bool AdSubSystem::IsBuyNoAds() const { return StorageManager::Instance().GetStorage<StorageHome>().shopData.gotNoAds; }
bool AdSubSystem::IsInNoAdsTime() const { return Record().noADEndTime >= Clock::UtcMs(); }

int AdSubSystem::GetNoAdsLeftTime() const {
  return IsInNoAdsTime() ? static_cast<int>((Record().noADEndTime - Clock::UtcMs()) / 1000) : 0;
}

std::string AdSubSystem::GetNoAdsLeftTimeString() const {
  const int seconds = GetNoAdsLeftTime();
  // 3601 seconds give "01h00m", while exactly 3600 still take the other form and give "60:00".
  if (seconds > 3600) return Format("{0:D2}h{1:D2}m", {seconds / 3600, seconds % 3600 / 60});
  return Format("{0:D2}:{1:D2}", {seconds / 60, seconds % 60});
}

void AdSubSystem::DebugSetNoAddTime(int seconds) {
  if (ConfigurationController::Instance().version != VersionStatus::RELEASE)
    Record().noADEndTime = Clock::UtcMs() + seconds * 1000LL;
}

// The return from the background is a place for an interstitial, but not on the board.
void AdSubSystem::OnPause(bool paused) {
  if (paused) return;
  const bool returnsFromVideo = std::exchange(isPlayRv_, false);
  auto& scenes = SceneFsm::Instance();
  if (returnsFromVideo || !scenes.ClientInited || !scenes.ClientLogin) return;
  const std::string placement(ADConstDefine::IN_BackGround);
  if (!CanPlayInterstitial(placement) || scenes.GetCurrSceneType() == StatusType::Game) return;
  // Reached only when an interstitial is due and the player is off the board, so returns that end
  // earlier leave `skipPauseInt_` set.
  const bool isSkipped = std::exchange(skipPauseInt_, false);
  if (!isSkipped) PlayInterstital(placement);
}

void AdSubSystem::RegAdManager() {
  // The order of these lines doesn't matter, as the AdLogicManager walks the reasons in their own
  // order.
  auto& logic = AdLogicManager::Instance();
  auto video = [&](AdFailReason reason, AdLogicManager::FailDelegate check) {
    logic.RegisterFailDelegate(AD_Type::RewardVideo, reason, std::move(check));
  };
  video(AdConfigDisable, &IsFailedByRvConfiged);
  video(AdNewuserlevel, &IsFailedByRvReached);
  video(AdOverdisplay, &IsFailedByRVWithinLimit);
  video(AdSeperateCooldown, &IsFailedByRVCDOK);
  video(AdNofill, [] { return !AdsManager::Instance().IsRewardReady(); });

  auto interstitial = [&](AdFailReason reason, AdLogicManager::FailDelegate check) {
    logic.RegisterFailDelegate(AD_Type::Interstitial, reason, std::move(check));
  };
  interstitial(AdConfigDisable, &IsFailedByInterstitalConfiged);
  interstitial(AdPaid, {this, &AdSubSystem::IsBuyNoAds});
  interstitial(AdNewuserlevel, &IsFailedByInterstitialLevelReached);
  interstitial(AdCommonCooldown, {this, &AdSubSystem::IsFailedByInterstitalShareCDOK});
  interstitial(AdNofill, [] { return !AdsManager::Instance().IsInterstitialReady(); });
  interstitial(AdDailyStartCooldown, &IsFailedByInterstitalLoginTimeOK);
}

bool AdSubSystem::IsFailedByInterstitalShareCDOK(Placement placement) const {
  auto* common = CommonRow();
  auto* row = InterstitialRow(placement);
  if (!common || !row) return true;
  const auto record = Record().interstitalPlayRecords.Get(placement);
  // Two waits apply: AdsMinInterval since an interstitial at any placement, known only for this
  // run, and Interval since the last one at this placement, which is in the save.
  return IsWithin(lastINAdTime_, common->AdsMinInterval) || (record && IsWithin(record->lastPlayTime, row->Interval));
}

void AdSubSystem::Begin(Playing ad) {
  playing_ = ad;
  Audio::AudioManager::Instance().SetMusicClose(true);
}

void AdSubSystem::End() {
  // The music returns to the player's setting, not to its state before the ad, so a change of the
  // setting in the meantime holds.
  playing_ = Playing::Nothing;
  Audio::AudioManager::Instance().SetMusicClose(SettingManager::Instance().MusicClose());
}

void AdSubSystem::PayLateVideo() {
  if (playing_ == Playing::Nothing && videos_.HasLate() && MayInterruptPlayer()) videos_.PayLate();
}

// The caller may still hold the touches, or be about to start a step of the tutorial.
Task<> AdSubSystem::PlayWhenSettled(std::string placement) {
  // The coroutine owns its copy of the placement, since it resumes after OfferInterstitial has
  // returned. It waits at least one frame, and about three seconds of unscaled time at most while
  // input is blocked. The rules are asked only afterwards, because the situation may have changed
  // by then.
  const double until = Clock::UnscaledTime() + kSecondsToSettle;
  do co_await NextFrame();
  while (InputBlock::Any() && Clock::UnscaledTime() < until);
  if (CanPlayInterstitial(placement)) PlayInterstital(placement);
}
