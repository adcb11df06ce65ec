/*
 * Opening lays the cards out hidden and starts an animation, whose end mark starts Reveal. Reveal
 * shows the cards one by one and then sets canClaim_, which lets a tap or the back key claim. The
 * claim runs the caller's callback, gives up the hold on the currency display and closes the
 * window once the cards have flown. OnClosed then informs the rest of the game and asks
 * CommonRewardManager for rewards that are still waiting.
 */
#include "economy/rewards/UIPopupRewardController.h"

#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "economy/bar/BarLift.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "framework/events/EventDispatcher.h"

namespace {

constexpr int kOpeningSound = 30;
constexpr Vec2 kCardStep{176, 200};

std::string_view OpeningOf(ShowRewardType type) {
  switch (type) {
    case ShowRewardType::RoomBox: return "appear";
    case ShowRewardType::TaskBox: return "appearCommon02";
    default: return "appearCommon";
  }
}

}  // namespace

void UIPopupRewardController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(claim, &UIPopupRewardController::OnClickGetReward);
  animator->onEvent += {this, [this](const std::string& mark) {
                          if (mark == "OnAnimationFinished") Run(Reveal());
                        }};
}

void UIPopupRewardController::OnOpenWindow(const Args& args) {
  popup_ = args.Get<RewardPopup>(0);
  hold_ = CurrencyGroupManager::Instance().HoldBack(popup_.rewards);
  WhenClosed({this, &UIPopupRewardController::OnClosed});
  cards.Show(popup_.rewards);
  Arrange();
  animator->Play(OpeningOf(popup_.type));
  AudioManager::Instance().PlaySound(kOpeningSound);
  if (cards.size() > 0) EventDispatcher::Instance().DispatchEventImmediately(EventEnum::REWARD_POPUP);
}

// Up to four in a row; more in two rows, of which the upper is the longer.
void UIPopupRewardController::Arrange() {
  // Five cards give rows of 3 and 2, seven give 4 and 3. The heights of 0.5 and -0.5 are one card
  // step apart.
  const std::size_t count = cards.size(), upper = count <= 4 ? count : (count + 1) / 2;
  if (upper == count) return ArrangeRow(0, count, 0);
  ArrangeRow(0, upper, 0.5f);
  ArrangeRow(upper, count, -0.5f);
}

void UIPopupRewardController::ArrangeRow(std::size_t first, std::size_t end, float height) {
  // Centres the row on zero: three cards start at (1 - 3) / 2 = -1 and take columns -1, 0 and 1;
  // two take -0.5 and 0.5. The cast comes before the subtraction, as an unsigned 1 - 3 would wrap.
  float column = (1 - static_cast<float>(end - first)) / 2;
  for (std::size_t i = first; i < end; ++i, ++column) {
    auto* card = cards[i].GetNode();
    card->SetAnchoredPosition(kCardStep * Vec2{column, height});
    card->SetActive(false);
  }
}

Task<> UIPopupRewardController::Reveal() {
  if (cards.size() > 0) ShakeManager::Instance().ShakeMedium();
  for (auto& card : cards) {
    card->GetNode()->SetActive(true);
    co_await Seconds(0.05);
  }
  // Eight cards can be claimed after 8 * 0.05 + 0.1 = 0.5 seconds; an empty popup at once.
  if (cards.size() > 0) co_await Seconds(0.1);
  canClaim_ = true;
}

// Back takes the same path as a tap, so it can't skip the claim or come before the reveal is over.
bool UIPopupRewardController::OnBack() {
  claim->Click();
  return true;
}

void UIPopupRewardController::OnClickGetReward() {
  if (!canClaim_) return;
  // Cleared before anything else, so that a second tap during the flight doesn't claim again.
  canClaim_ = false;
  AudioManager::Instance().PlaySound("sfx_reward");
  claim->GetNode()->SetActive(false);
  animator->Play(UIAnimationConst::DisAppear);
  Guarded("claim of a reward", popup_.claimed);
  hold_ = nullptr;
  BarLift::WhileShown(*this, {});
  FlyGameObjectManager::Instance().FlyObject(std::vector(cards.begin(), cards.end()),
                                             {this, [this] { CloseWindowWithinUIMgr(true); }});
}

void UIPopupRewardController::OnClosed() {
  // A window closed without a claim still has its hold here; after a claim this changes nothing.
  hold_ = nullptr;
  auto& events = EventDispatcher::Instance();
  events.DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
  events.DispatchEvent(EventEnum::UserDataUpdate);
  // The callback leaves popup_ before it runs, so a repeated OnClosed can't run it twice. The
  // waiting rewards come after it, so the caller has finished before the next popup can open.
  Guarded("end of a reward", std::exchange(popup_.closed, nullptr));
  CommonRewardManager::Instance().PopupCacheReward();
}
