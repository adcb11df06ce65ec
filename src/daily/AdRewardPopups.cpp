/*
 * Decides whether the daily popup may open, fills both popups with the first reward of their
 * placement's bonus and passes taps on to the ads. CanShowUI checks and opens the daily window,
 * whose PrivateAwake then looks up the reward and shows either the video button or the free one.
 * The free path pays from here, while the video path only starts the ad.
 */
#include "daily/AdRewardPopups.h"

#include "app/CoolingTimeManager.h"
#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "config/ad/UserGroupManager.h"
#include "economy/AdHooks.h"
#include "economy/rewards/CommonRewardManager.h"
#include "ui/UIManager.h"

namespace {

const std::string kDaily(ADConstDefine::RV_DAILY_BONUS), kBalloon(ADConstDefine::RV_BALLOON);

bool IsDailyFree() { return AdConfigHandle::Instance().GetDailyRewardType() != 0; }

// Empty when the placement has no row, its Bonus is zero or less, or the bonus lists no rewards.
// Only the last is logged, because there the row names a bonus that yields nothing. Callers get
// what InPlaceOf returns, not the raw entry.
std::optional<ResData> FirstRewardOf(const std::string& placement) {
  const int group = UserGroupManager::Instance().SubUserGroup();
  const auto* row = AdConfigHandle::Instance().GetRvAd(group, placement);
  if (!row || row->Bonus <= 0) return std::nullopt;
  const auto rewards = AdConfigHandle::GetBonus(row->Bonus, false);
  if (!rewards.empty()) return UserData::Instance().InPlaceOf(rewards.front());
  Log::Error("bonus is null {0}\t{1}", group, placement);
  return std::nullopt;
}

}  // namespace

// --- The daily one ---

bool UIPopupDailyController::CanShowUI() {
  auto& cooling = CoolingTimeManager::Instance();
  if (cooling.IsCooling(CoolingTimeManager::OtherDay, kDaily)) return false;
  auto& ads = AdHooks::Instance();
  const bool isAllowed = IsDailyFree() ? ads.canPlayFilterFill(kDaily) : ads.canPlay(kDaily);
  if (!isAllowed) return false;
  ShowUI();
  // The cooling starts when the window opens, so declining uses up the day as well. A refused
  // check above leaves it untouched.
  cooling.UpdateCoolTime(CoolingTimeManager::OtherDay, kDaily, Clock::UtcMs());
  return true;
}

void UIPopupDailyController::ShowUI() { UIManager::Instance().OpenWindow(UINameConst::UIPopupDaily); }

// Serves the close button too. The first tap swaps the persons, and a tap while the second one
// shows closes the window.
void UIPopupDailyController::ClickUIMask() {
  if (!canClickMask) return;
  if (secondPerson->Active()) return UIWindow::ClickUIMask();
  firstPerson->SetActive(false);
  secondPerson->SetActive(true);
}

void UIPopupDailyController::PrivateAwake() {
  Bind(close, &UIPopupDailyController::ClickUIMask);
  Bind(watch, &UIPopupDailyController::Watch);
  Bind(takeFree, &UIPopupDailyController::TakeFree);
  AdHooks::Instance().monitor(*watch->GetNode(), kDaily, {});
  watch->GetNode()->SetActive(!IsDailyFree());
  takeFree->GetNode()->SetActive(IsDailyFree());

  reward_ = FirstRewardOf(kDaily);
  if (!reward_) return;
  // Both texts get the count, but only the group that matches the id is shown: 20 Energy hides the
  // Diamond group.
  diamonds->SetText(reward_->count);
  energy->SetText(reward_->count);
  diamonds->GetNode()->Parent()->SetActive(reward_->id == ResourceId::Diamond);
  energy->GetNode()->Parent()->SetActive(reward_->id == ResourceId::Energy);
}

void UIPopupDailyController::Watch() {
  AnimCloseWindow();  // from here on the window takes no second tap
  AdHooks::Instance().play({.placement = kDaily}, {});
}

void UIPopupDailyController::TakeFree() {
  ItemChangeReasonArgs reason = ItemChangeReason::Adv;
  reason.data1 = "Free";
  reason.data2 = kDaily;
  // Copied before the window closes, so that nothing after the closing reads a member of it.
  const auto reward = reward_;
  CloseWindowWithinUIMgr(true);
  if (reward) CommonRewardManager::Instance().PopCommonReward({*reward}, reason);
  // The free path never goes through play, so the use is recorded here, with or without a reward.
  AdHooks::Instance().recordPlay(kDaily);
}

// --- The balloon's ---

void UIPopupDiamondRewardController::ShowUI() { UIManager::Instance().OpenWindow(UINameConst::UIPopupDiamondReward); }

void UIPopupDiamondRewardController::PrivateAwake() {
  BindClose(close);
  auto closeIfWatched = [this](bool watched) {
    // Without a watched video the window stays open and the offer stands.
    if (watched) CloseWindowWithinUIMgr(true);
  };
  RewardedButton::Create(watch,
                         {.placement = kBalloon, .style = RewardedButton::Disable, .onResult = {this, closeIfWatched}});
  if (const auto reward = FirstRewardOf(kBalloon)) {
    icon->SetSprite(UserData::GetResourceIcon(reward->id, UserData::Small));
    count->SetText(reward->count);
  }
}
