/*
 * Decides whether an ad may be shown at a placement, shows it through AdsManager and reports both
 * to the analytics. InitImmediately must run first: it makes a row of checks for each type of ad,
 * which RegisterFailDelegate then fills. The ShouldShow methods only ask these checks, PlayRV and
 * PlayInterstital show without asking, and the TryShow methods ask and then show. The caller's
 * callback is wrapped, so that the outcome is reported before the caller hears of it. Two
 * background jobs run beside this: one checks the placement monitors, the other holds back the
 * loading of interstitials.
 */
#include "ads/AdLogicManager.h"

#include "ads/AdPlacementMonitor.h"
#include "ads/mediation/AdsManager.h"
#include "config/ad/AdConfigHandle.h"
#include "config/ad/UserGroupManager.h"
#include "net/BIManager.h"
#include "net/NetHooks.h"
#include "net/ThirdPartyTracking.h"
#include "sdk/Utils.h"
#include "sdk/background/DelayActionManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"

namespace {

using enum AdFailReason;

// A limit for the log only: monitors beyond it are still kept and checked.
constexpr std::size_t kMostMonitors = 15;
constexpr float kMonitorInterval = 0.1f, kInterstitialLoadInterval = 2;

// Milliseconds of quiet before a refusal is reported. Those for other reasons are reported at once.
using Delays = std::map<AdFailReason, int>;
// A video refused for AdNofill is reported after 5200 ms of quiet; one refused for AdPaid, which
// isn't listed, has a delay of 0.
const Delays kVideoDelays{{AdNewuserlevel, 5100}, {AdOverdisplay, 5100}, {AdSeperateCooldown, 5100}, {AdNofill, 5200}};
const Delays kInterstitialDelays{
    {AdPaid, 1000}, {AdNewuserlevel, 1000}, {AdSeperateCooldown, 1000}, {AdNofill, 1000}, {AdMysteryPower, 1000}};

struct Milestone {
  int videos;
  const char* event;
  int bit;  // of adCountStageState
};
// The bits are written in hexadecimal, one digit for each stage: after 20 videos the state is
// 0x11. They are saved, so a changed bit would be misread in a state already stored.
constexpr Milestone kMilestones[] = {{.videos = 15, .event = "RV_DIDREWARD_STAGE_1", .bit = 0x1},
                                     {.videos = 20, .event = "RV_DIDREWARD_STAGE_2", .bit = 0x10},
                                     {.videos = 30, .event = "RV_DIDREWARD_STAGE_3", .bit = 0x100},
                                     {.videos = 50, .event = "RV_DIDREWARD_STAGE_4", .bit = 0x1000}};

// What the log calls the types of ad that aren't a video or an interstitial.
const std::map<AD_Type, const char*> kOtherTypes{
    {AD_Type::Banner, "banner"}, {AD_Type::Mrec, "Mrec"}, {AD_Type::OfferWall, "OfferWall"}};

std::string UserGroup() { return UserGroupManager::Instance().GetPlatformUserGroupString(); }

void ReportRefusal(AdEvent event, const std::string& placement, AdFailReason reason, const Delays& delays) {
  const int delay = delays.contains(reason) ? delays.at(reason) : 0;
  // The placement is the key, so refusals that follow each other within the delay end in one
  // report, with the last reason. A screen may therefore ask again and again without flooding the
  // analytics.
  DelayActionManager::DebounceInMainThread(placement, delay, [=] { SendAdEvent(event, placement, {}, reason); });
}

// The phone may end the game while an ad covers it.
void ReportDisplay(AdEvent event, const std::string& placement, const std::vector<std::string>& parameters) {
  SendAdEvent(event, placement, parameters);
  BIManager::Instance().LocalBackupImmediately();
}

// "Trying to show ...".
void NoteAttempt(std::string_view kind, const std::string& placement) {
  Log::Note("尝试展示{0} ：{1}", kind, placement);
}
constexpr std::string_view kVideo = "激励视频", kInterstitial = "插屏广告";

}  // namespace

// Before InitImmediately there are no rows, and a check that comes too early is logged and
// dropped. A second check for the same reason replaces the first.
void AdLogicManager::RegisterFailDelegate(AD_Type type, AdFailReason reason, FailDelegate check) {
  if (!fails_.contains(type)) return Log::Error("还没支持这种类型");  // "this type isn't supported yet"
  fails_[type][static_cast<std::size_t>(reason)] = std::move(check);
}

// Without withBI a refusal leaves no trace in the analytics.
bool AdLogicManager::ShouldShowRV(Placement placement, bool withBI) const {
  const auto failure = FirstFailure(AD_Type::RewardVideo, placement);
  if (failure && withBI) ReportRefusal(AdEvent::RewardVideoShouldNotDisplay, placement, *failure, kVideoDelays);
  return !failure;
}

bool AdLogicManager::ShouldShowInterstitial(Placement placement, bool withBI) const {
  // This check is asked ahead of its turn. If AdPaid and AdMysteryPower both forbid the ad, the
  // report says AdMysteryPower, though AdPaid has the lower number.
  const bool isPaying = Fails(AD_Type::Interstitial, AdMysteryPower, placement);
  const auto failure = isPaying ? AdMysteryPower : FirstFailure(AD_Type::Interstitial, placement);
  if (!failure) return true;
  if (withBI) ReportRefusal(AdEvent::InterstitialAdShouldNotDisplay, placement, *failure, kInterstitialDelays);
  // "No interstitial can be shown at this placement, because".
  Log::Warning("不能曝光插屏{0}广告位，原因是：{1}", placement, EnumName(*failure));
  return false;
}

// Only for the types in kOtherTypes: at would throw for a refused video or interstitial. These
// refusals go to the log, not to the analytics.
bool AdLogicManager::ShouldShowOther(AD_Type type, Placement placement) const {
  const auto failure = FirstFailure(type, placement);
  // "None of this type can be shown at this placement, because".
  if (failure) Log::Warning("不能曝{0}{1}广告位，原因是：{2}", kOtherTypes.at(type), placement, EnumName(*failure));
  return !failure;
}

// Asks no checks, so the caller should have called ShouldShowRV. Nor does it add to the watch
// count, as TryShowRewardedVideoInternal does.
void AdLogicManager::PlayRV(Placement placement, Result watched) {
  NoteAttempt(kVideo, placement);
  auto& requests = StorageManager::Instance().GetStorage<StorageHome>().sendBiIndex;
  // Raised before it is read: with 6 saved, this display is sent as the user group followed by
  // "_7".
  ++requests;
  const Parameters atDisplay{Format("{0}_{1}", {UserGroup(), requests()})};
  const Parameters atSuccess{UserGroup(), std::to_string(AdConfigHandle::Instance().GetCommonID())};
  ShowVideo(placement, atDisplay, atSuccess, std::move(watched));
}

void AdLogicManager::PlayInterstital(Placement placement, Result shown) {
  NoteAttempt(kInterstitial, placement);
  ShowInterstitial(placement, {UserGroup()}, std::move(shown));
}

bool AdLogicManager::TryShowRewardedVideoInternal(Placement placement, Result watched) {
  NoteAttempt(kVideo, placement);
  // A refused video isn't reported from here, whereas TryShowInterstitialInternal does report its
  // refusals.
  if (!ShouldShowRV(placement, false)) return false;
  ShowVideo(placement, {}, {}, {this, [this, watched](bool wasWatched) {
                                  // Counted before the caller hears of it, so a milestone is
                                  // reported before the reward is handed out.
                                  if (wasWatched) AddRewardWatchCount();
                                  watched(wasWatched);
                                }});
  return true;
}

bool AdLogicManager::TryShowInterstitialInternal(Placement placement, Result shown) {
  NoteAttempt(kInterstitial, placement);
  if (!ShouldShowInterstitial(placement, true)) return false;
  ShowInterstitial(placement, {}, std::move(shown));
  return true;
}

bool AdLogicManager::TryShowBannerInternal(Placement placement) {
  NoteAttempt("Banner", placement);
  if (!ShouldShowOther(AD_Type::Banner, placement)) return false;
  // Without a mediation nothing appears, yet the answer is still true: it says that the checks
  // allowed the banner. The Mrec below does the same.
  if (auto* mediation = AdsManager::Instance().Mediation()) mediation->ShowBanner();
  return true;
}

bool AdLogicManager::TryShowMrecrInternal(Placement placement) {
  NoteAttempt("Mrec", placement);
  if (!ShouldShowOther(AD_Type::Mrec, placement)) return false;
  if (auto* mediation = AdsManager::Instance().Mediation()) mediation->ShowMRec();
  return true;
}

bool AdLogicManager::TryShowOfferWallInternal(Placement placement, const std::string& name,
                                              int wait_request_millisecond, Result show_pre_callback,
                                              Result show_post_callback) {
  NoteAttempt("OfferWall", placement);
  if (!ShouldShowOther(AD_Type::OfferWall, placement)) return false;
  // Reported before ShowOfferwall has answered, so a display is on record even if the result
  // returned below is false.
  ReportDisplay(AdEvent::OfferwallAdDisplay, placement, {});
  auto onClosed = [placement, show_post_callback](bool wasShown) {
    if (wasShown) SendAdEvent(AdEvent::OfferwallAdDisplaySuccess, placement);
    show_post_callback(wasShown);
  };
  return AdsManager::Instance().ShowOfferwall(name, wait_request_millisecond, std::move(show_pre_callback), onClosed);
}

void AdLogicManager::AddRewardWatchCount() {
  auto& common = StorageManager::Instance().GetStorage<StorageCommon>();
  // The reset time is in seconds, the clock in milliseconds. Once it has passed, count and stages
  // start afresh before this video is added, which makes it the first of the new day.
  if (common.adCountResetTime < Clock::UtcMs() / 1000) {
    common.adCountResetTime = Utils::GetTomorrowTimestamp();
    common.adCountStageState = 0;
    common.adRewardWatchedCount = 0;
  }
  ++common.adRewardWatchedCount;
  for (auto& milestone : kMilestones) {
    // The bit lets each stage through once a day. With a count of 20 and a state of 0x1, the first
    // stage is skipped as sent, the second is sent and makes the state 0x11, and the others are
    // still out of reach.
    if (common.adRewardWatchedCount < milestone.videos || (common.adCountStageState & milestone.bit)) continue;
    common.adCountStageState = common.adCountStageState | milestone.bit;
    NetHooks::Instance().trackers.facebook(milestone.event, {});
    ThirdPartyTracking::Instance().ThirdPartyTrack(milestone.event);
  }
}

void AdLogicManager::RegisterPlacementMonitor(AdPlacementMonitor& monitor) {
  // Monitors that are gone have become null; they are cleared here so that the size below counts
  // only living ones.
  std::erase(monitors_, nullptr);
  monitors_.emplace_back(&monitor);
  // "More than 15 placements are monitored at once; check for misuse".
  if (monitors_.size() > kMostMonitors) Log::Error("$同时监控的广告位数量超过15个，请检测是否存在滥用！！！");
}

void AdLogicManager::InitImmediately() {
  // Fails looks the rows up with at, which throws for a type without one, so they must exist
  // before the first question.
  for (const auto type :
       {AD_Type::RewardVideo, AD_Type::Interstitial, AD_Type::Banner, AD_Type::Mrec, AD_Type::OfferWall})
    fails_.try_emplace(type);
  Every(kMonitorInterval, &AdLogicManager::CheckMonitorPlacement);
  Run(CheckInterstitialLoad());
}

// True means that this check forbids the ad.
bool AdLogicManager::Fails(AD_Type type, AdFailReason reason, Placement placement) const {
  return fails_.at(type)[static_cast<std::size_t>(reason)](placement);
}

// Asks in the order of the enum and stops at the first that forbids. If AdPaid (2) and AdNofill
// (7) both apply, the answer is AdPaid and AdNofill is never asked.
std::optional<AdFailReason> AdLogicManager::FirstFailure(AD_Type type, Placement placement) const {
  for (std::size_t number = 0; number < kReasons; ++number)
    if (const auto reason = static_cast<AdFailReason>(number); Fails(type, reason, placement)) return reason;
  return std::nullopt;
}

void AdLogicManager::ShowVideo(Placement placement, const Parameters& atDisplay, const Parameters& atSuccess,
                               Result watched) {
  ReportDisplay(AdEvent::RewardVideoDisplay, placement, atDisplay);
  // Runs after this method has returned, so it keeps its own copies. Each video ends in exactly
  // one of the two reports, and then the caller is told.
  auto onEnd = [placement, atSuccess, watched](bool wasWatched) {
    if (wasWatched) {
      Log::Note("激励视频播放成功");  // "the video was watched"
      SendAdEvent(AdEvent::RewardVideoDisplaySuccess, placement, atSuccess);
    } else {
      Log::Note("激励视频播放取消");  // "the video was cancelled"
      SendAdEvent(AdEvent::RewardVideoUserCanceled, placement);
    }
    watched(wasWatched);
  };
  AdsManager::Instance().PlayReward({this, onEnd}, placement);
}

void AdLogicManager::ShowInterstitial(Placement placement, const Parameters& parameters, Result shown) {
  ReportDisplay(AdEvent::InterstitialAdDisplay, placement, parameters);
  auto onEnd = [placement, parameters, shown](bool wasShown) {
    // Unlike a video, an interstitial that wasn't shown sends no second event; only the caller
    // learns of it.
    if (wasShown) SendAdEvent(AdEvent::InterstitialAdDisplaySuccess, placement, parameters);
    shown(wasShown);
  };
  AdsManager::Instance().PlayInterstitial({this, onEnd}, placement);
}

void AdLogicManager::CheckMonitorPlacement() {
  // Works on a copy, since a check may register another monitor and so change the list under the
  // loop. A monitor that goes away meanwhile turns null in the copy too, hence the test in the
  // loop.
  const auto current = monitors_;
  for (auto& monitor : current)
    if (monitor) Guarded("placement monitor", [&] { monitor->Check(); });
}

// A player who has paid to be rid of interstitials isn't made to download them.
Task<> AdLogicManager::CheckInterstitialLoad() {
  // Waits before it asks, which leaves two seconds for the checks to be registered. While AdPaid
  // applies it asks again every two seconds; once it doesn't, loading is started a single time and
  // the task ends.
  do co_await Seconds(kInterstitialLoadInterval);
  while (Fails(AD_Type::Interstitial, AdPaid, ""));
  AdsManager::Instance().HandleLoad(AD_Type::Interstitial);
}
