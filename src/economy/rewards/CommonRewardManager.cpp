/*
 * Cuts a list of rewards into popups of at most eight, pays the whole list at once and queues the
 * popups one behind the other. PopReward does the paying and queueing; the calls for common, task
 * box and room box rewards just fill in its struct. PopupCacheReward then opens what waits, one
 * window at a time. What an event still owes and the tip bypass the queue and go straight to their
 * own windows.
 */
#include "economy/rewards/CommonRewardManager.h"

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "ui/UIManager.h"

void CommonRewardManager::PopReward(RewardPopup popup) {
  const auto all = UserData::Instance().AfterExchange(popup.rewards);
  std::size_t next = 0;
  // Runs at least once, so that an empty list still gets a popup and its callbacks. Nine rewards
  // make two pages, 0 to 8 and 8 to 9; `claimed` goes with the first and `closed` with the last.
  do {
    const auto first = std::exchange(next, std::min(next + kRewardsInAPopup, all.size()));
    RewardPopup page{.rewards = {all.begin() + std::ptrdiff_t(first), all.begin() + std::ptrdiff_t(next)},
                     .type = popup.type,
                     .closed = next == all.size() ? popup.closed : nullptr,
                     .claimed = first == 0 ? popup.claimed : nullptr};
    // Held back before the payment below, or the bar could show the new amounts ahead of their
    // popup.
    waiting_.push_back({page, CurrencyGroupManager::Instance().HoldBack(page.rewards)});
  } while (next < all.size());

  // A reward that can't be paid doesn't keep the player from those after it.
  if (popup.pay)
    for (auto& reward : all)
      if (reward.count > 0) Guarded("reward", [&] { UserData::Instance().AddRes(reward, *popup.pay, false); });
  PopupCacheReward();
}

void CommonRewardManager::PopCommonReward(std::vector<ResData> rewards, const Reason& reason, Callback<void()> closed) {
  PopReward({.rewards = std::move(rewards), .pay = reason, .closed = std::move(closed)});
}

void CommonRewardManager::PopTaskBoxReward(std::vector<ResData> rewards, const Reason& reason,
                                           Callback<void()> closed) {
  PopReward(
      {.rewards = std::move(rewards), .pay = reason, .type = ShowRewardType::TaskBox, .closed = std::move(closed)});
}

void CommonRewardManager::PopRoomBoxReward(std::vector<ResData> rewards, Callback<void()> closed) {
  PopReward({.rewards = std::move(rewards), .type = ShowRewardType::RoomBox, .closed = std::move(closed)});
}

void CommonRewardManager::PopupCacheReward() {
  // The visit ends, and all windows with it. What waits is paid already.
  if (SceneFsm::Instance().GetCurrSceneType() == StatusType::BackLogin) waiting_.clear();
  auto& windows = UIManager::Instance();
  while (!waiting_.empty() && !windows.GetOpenedWindowByPath(UINameConst::UIPopupReward)) {
    const auto popup = std::move(waiting_.front().popup);
    // The entry's hold goes with it. A popup that can't open counts as closed, and the loop tries
    // the next one.
    waiting_.pop_front();
    if (!windows.OpenWindow(UINameConst::UIPopupReward, {popup})) popup.closed();
  }
}

void CommonRewardManager::PopActivityUnCollectReward(std::vector<ResData> rewards, const Reason& reason,
                                                     Callback<void()> closed, Callback<void()> collected) {
  UIManager::Instance().OpenWindow(UINameConst::UIPopupActivityUnCollectReward, {rewards, reason, closed, collected});
}

void CommonRewardManager::ShowNormalBoxReward(Vec3 at, std::vector<ResData> rewards, TipDirection direction) {
  UIManager::Instance().OpenWindow(UINameConst::UICommonNormalBox, {rewards, at, direction});
}
