#include "economy/AdHooks.h"

#include "framework/helpers/CommonUtils.h"

RewardedButton& RewardedButton::Create(Ref<Button> button, Offer offer) {
  auto& rewarded = *button->GetNode()->GetOrAdd<RewardedButton>();
  rewarded.offer_ = std::move(offer);
  button->onClick.Clear();
  button->onClick += {&rewarded, &RewardedButton::Play};
  rewarded.Refresh();
  return rewarded;
}

bool RewardedButton::CanPlay() const {
  return (!offer_.check || offer_.check()) && AdHooks::Instance().canPlay(offer_.placement);
}

void RewardedButton::Refresh() {
  const bool canPlay = CanPlay();
  if (offer_.style == Hide) return GetNode()->SetActive(canPlay);
  Get<Button>()->interactable = canPlay;
  if (offer_.style == DisableAndGray) CommonUtils::SetGray(GetNode(), !canPlay);
}

void RewardedButton::Play() {
  const Ref<RewardedButton> alive = this;
  const auto offer = offer_;
  auto& ads = AdHooks::Instance();
  offer.onClick();
  if (ads.canPlay(offer.placement))
    ads.play(offer.placement, offer.onResult);
  else
    offer.onResult(false);
  if (alive) Refresh();
}
