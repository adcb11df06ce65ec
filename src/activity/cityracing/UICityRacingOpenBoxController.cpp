/*
 * Shows the player's place and box, plays the opening, and on a tap sends the rewards flying and
 * closes. The back key, the mask and the button all lead to Collect, and close->interactable is
 * the gate for the three: it is false while the box opens and again after the first tap. hold_
 * keeps the rewards back from the currency display until then. OnClosed does the final work,
 * whichever way the window went.
 */
#include "activity/cityracing/UICityRacingOpenBoxController.h"

#include "activity/cityracing/CityRacingViews.h"
#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/events/EventDispatcher.h"
#include "ui/UIManager.h"

namespace {

constexpr int kOpeningSound = 40, kPlainestBox = 3;
constexpr double kRattleSeconds = 1.75, kRevealSeconds = 0.5;  // as the box's clip has them

}  // namespace

bool UICityRacingOpenBoxController::OnBack() {
  Collect();
  return true;
}

void UICityRacingOpenBoxController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(close, &UICityRacingOpenBoxController::Collect);
}

void UICityRacingOpenBoxController::OnOpenWindow(const Args& args) {
  const auto won = args.Get<CityRacingBox>(0);
  closed_ = won.closed;
  WhenClosed({this, &UICityRacingOpenBoxController::OnClosed});
  hold_ = CurrencyGroupManager::Instance().HoldBack(won.rewards);

  text->SetTerm("ui_cityracing_place", {won.rank});
  head->SetSprite(HeadIconUtils::GetMyHead());
  ShowCityRacingMedal(*medal, won.rank);
  // Places 1 and 2 have their own skins, and from 3 on all share one: place 7 gives box3.
  box->SetSkin("box" + std::to_string(std::min(won.rank, kPlainestBox)));
  box->GetNode()->SetActive(!won.rewards.empty());
  noBox->SetActive(won.rewards.empty());
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::REWARD_POPUP);
  Run(OpenBox(won.rewards));
}

// Takes the rewards by value, since it is still running after OnOpenWindow has returned and its
// own copy is gone.
Task<> UICityRacingOpenBoxController::OpenBox(std::vector<ResData> rewards) {
  close->interactable = false;
  AudioManager::Instance().PlaySound("sfx_race_arrives");
  co_await Seconds(kRattleSeconds);
  if (!rewards.empty()) AudioManager::Instance().PlaySound(kOpeningSound);
  cards.Show(rewards);
  co_await Seconds(kRevealSeconds);
  // Taps count from 2.25 seconds after the opening: 1.75 of rattling and 0.5 of revealing.
  close->interactable = true;
}

void UICityRacingOpenBoxController::Collect() {
  if (!close->interactable) return;
  close->interactable = false;
  animator->Play(UIAnimationConst::DisAppear);
  if (auto* track = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UICityRacingMain))
    track->AnimCloseWindow();
  hold_ = nullptr;
  FlyGameObjectManager::Instance().FlyObject(std::vector(cards.begin(), cards.end()),
                                             {this, [this] { CloseWindowWithinUIMgr(true); }});
}

void UICityRacingOpenBoxController::OnClosed() {
  // Still set if the window was closed without Collect; the amounts must not stay held back.
  hold_ = nullptr;
  auto& events = EventDispatcher::Instance();
  events.DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
  events.DispatchEvent(EventEnum::UserDataUpdate);
  // closed_ is emptied before the call, so a second closing finds nothing to run.
  Guarded("end of a box", std::exchange(closed_, nullptr));
  CommonRewardManager::Instance().PopupCacheReward();
}
