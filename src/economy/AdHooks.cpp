/*
 * Makes a button play a rewarded video. Create stores the offer and sets Play as the click action;
 * Refresh hides, disables or grays the button by CanPlay, which joins the offer's own check with
 * the answer of the ad hooks. That answer is kept by placement for the current frame, and Play
 * drops it because playing may have changed it.
 */
#include "economy/AdHooks.h"

#include "framework/helpers/CommonUtils.h"

namespace {

// All buttons of a placement share one answer in a frame.
struct Answers : Singleton<Answers> {
  struct Answer {
    std::int64_t frame = -1;
    bool canPlay = false;
  };
  std::map<std::string, Answer> byPlacement;

  bool CanPlay(const std::string& placement) {
    auto& answer = byPlacement[placement];
    if (answer.frame != Clock::Frame())
      answer = {.frame = Clock::Frame(), .canPlay = AdHooks::Instance().canPlay(placement)};
    return answer.canPlay;
  }
};

}  // namespace

RewardedButton& RewardedButton::Create(Ref<Button> button, Offer offer) {
  const bool isNew = !button->GetNode()->Get<RewardedButton>();
  auto& rewarded = *button->GetNode()->GetOrAdd<RewardedButton>();
  rewarded.offer_ = std::move(offer);
  button->onClick.Clear();
  button->onClick += {&rewarded, &RewardedButton::Play};
  // Create may run again on the same button with another offer; monitoring starts once, so the
  // button isn't reported twice.
  if (isNew) {
    const Callback<bool()> check{&rewarded, &RewardedButton::CanPlay};
    AdHooks::Instance().monitor(*button->GetNode(), rewarded.offer_.placement,
                                rewarded.offer_.style == Hide ? nullptr : check);
  }
  rewarded.Refresh();
  return rewarded;
}

bool RewardedButton::CanPlay() const {
  return (!offer_.check || offer_.check()) && Answers::Instance().CanPlay(offer_.placement);
}

void RewardedButton::Refresh() {
  const bool canPlay = CanPlay();
  if (offer_.style == Hide) return GetNode()->SetActive(canPlay);
  Get<Button>()->interactable = canPlay;
  if (offer_.style == DisableAndGray) CommonUtils::SetGray(GetNode(), !canPlay);
}

void RewardedButton::Play() {
  // The callbacks may destroy this component or give it another offer, so the rest works on a
  // copy, and Refresh runs only if the component still exists.
  const Ref<RewardedButton> alive = this;
  const auto offer = offer_;
  // The hook is asked directly below, not through Answers, since onClick may have changed what can
  // play within this frame.
  auto& ads = AdHooks::Instance();
  offer.onClick();
  if (ads.canPlay(offer.placement))
    ads.play({.placement = offer.placement, .outer_reward = offer.outer_reward, .subject = offer.subject()},
             offer.onResult);
  else
    offer.onResult(false);
  Answers::Instance().byPlacement.erase(offer.placement);
  if (alive) Refresh();
}
