/*
 * Decides whether to ask the player for a review or a like, and records the outcome. Two guards
 * hold each window back: a cool-down stamped whenever it opens, and a finished flag in the home
 * save, set by any answer. CanShowUI tests both and opens the window itself, so its true means
 * that a window is now open. Each button goes through Answer, which sets the flag, reports the
 * event and closes the window.
 */
#include "daily/support/OpinionWindows.h"

#include "ads/GooglePlayReviewManager.h"
#include "app/CoolingTimeManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/level/FunctionUnlock.h"
#include "economy/rewards/CommonRewardManager.h"
#include "economy/rewards/RewardWindows.h"
#include "engine/io/Device.h"
#include "platform/OutsideServices.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

namespace {

const std::string kRateUsTime = "RateUsTime", kLikeUsTime = "LikeUsTime";

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

// Must use the same kind of cool-down and the same key as NoteShown, or the stamp would not be
// found.
bool WasShownToday(const std::string& key) {
  return CoolingTimeManager::Instance().IsCooling(CoolingTimeManager::OtherDay, key);
}
void NoteShown(const std::string& key) {
  CoolingTimeManager::Instance().UpdateCoolTime(CoolingTimeManager::OtherDay, key, Clock::UtcMs());
}

std::string Setting(const std::string& key) {
  return GlobalConfigManager::Instance().GetGlobal_Config_Number_Value(key);
}
std::string PageToLike() { return Setting("like_us_facebook_url"); }
// Read from the configuration at each use, so the label and the payment go by the same setting.
std::optional<std::vector<ResData>> LikeRewards() { return RewardModal::ParseReward(Setting("LikeUs_reward")); }

}  // namespace

// --- A review ---

bool UIPopupRateUsController::CanShowUI() {
  if (!OutsideServices::Instance().review) return false;
  if (!FunctionUnlock::IsOpen(FuncUnlockType::RateUs) || Home().rateUsFinish || WasShownToday(kRateUsTime))
    return false;
  UIManager::Instance().OpenWindow(UINameConst::UIPopupRateUs);
  Home().rateUsData.lastPopUpTime = Clock::UtcMs();
  return true;
}

void UIPopupRateUsController::PrivateAwake() {
  Bind(stars, [this] {
    // The answer is recorded first, so the question counts as settled whatever becomes of the
    // store's review.
    Answer(GameEventType::GameEventRateUs5);
    GooglePlayReviewManager::Instance().OpenReview();
  });
  Bind(write, [this] {
    Answer(GameEventType::GameEventRateUs4);
    UIManager::Instance().OpenWindow(UINameConst::UIContactUs, {false});
  });
  Bind(close, [this] { Answer(GameEventType::GameEventRateUsClose); });
}

void UIPopupRateUsController::OnOpenWindow(const Args&) {
  // Stamped here and not in CanShowUI, so an opening by another way, such as a debug row, uses up
  // the day too.
  NoteShown(kRateUsTime);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventRateUsPop);
  GooglePlayReviewManager::Instance().Prepare();
}

void UIPopupRateUsController::Answer(GameEventType answer) {
  Home().rateUsFinish = true;
  GameBIManager::Instance().SendGameEvent(answer);
  AnimCloseWindow();
}

// --- A like ---

bool UIPopupLikeUsController::CanShowUI() {
  if (PageToLike().empty()) return false;
  if (!FunctionUnlock::IsOpen(FuncUnlockType::LikeUs) || Home().likeUsFinish || WasShownToday(kLikeUsTime))
    return false;
  UIManager::Instance().OpenWindow(UINameConst::UIPopupLikeUs);
  return true;
}

void UIPopupLikeUsController::PrivateAwake() {
  Bind(like, &UIPopupLikeUsController::Like);
  Bind(later, [this] { Answer(GameEventType::GameEventLikeUsLater, "later"); });
  // Closing reports the same event as "later"; only the added word tells the two apart.
  Bind(close, [this] { Answer(GameEventType::GameEventLikeUsLater, "quit"); });
}

void UIPopupLikeUsController::OnOpenWindow(const Args&) {
  NoteShown(kLikeUsTime);
  // Shows the count of the first reward, while Like pays the whole list. Without rewards the label
  // is left as it is.
  if (const auto rewards = LikeRewards()) rewardCount->SetText(rewards->front().count);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventLikeUsPop);
}

// Nothing can tell whether the page was liked, so the press pays.
void UIPopupLikeUsController::Like() {
  // Marks the save before paying, so that CanShowUI does not offer the reward again.
  Answer(GameEventType::GameEventLikeUsLike, "likeusnow");
  if (const auto rewards = LikeRewards())
    CommonRewardManager::Instance().PopCommonReward(*rewards, ItemChangeReason::LikeUs);
  // Comes last because it can take the player out of the game; by then the flag is set and the
  // reward handed over.
  Device::OpenUrl(PageToLike());
}

void UIPopupLikeUsController::Answer(GameEventType answer, const std::string& how) {
  Home().likeUsFinish = true;
  GameBIManager::Instance().SendGameEvent(answer, how);
  AnimCloseWindow();
}
