/*
 * Fills the slots of the star store from the offers of the theme in use and sells a package at a
 * tap. A purchase goes from Buy to the album model, then to the window that opens the package, and
 * ends in a Refresh, so that the star count and the colours of the prices match what is left.
 */
#include "activity/cards/windows/UICardGiftController.h"

#include "activity/cards/windows/UIOpenCardController.h"
#include "app/UserData.h"
#include "economy/PriceLabel.h"

namespace {
CardBookModel& Album() { return CardBookModel::Instance(); }
}  // namespace

// The slots are "1", "2" and so on. An offer without a slot isn't sold.
void UICardGiftController::Refresh() {
  starCount->SetText(Album().GetTotalStarCount());
  const auto theme = Album().ThemeInUse();
  // Without a theme in use the shelf disappears and only the star count is shown.
  shelf->SetActive(theme.has_value());
  if (!theme) return;
  themeName->SetText(TermOf(theme->Config().Name));
  const auto offers = theme->StarStoreOffers();
  // The loop ends at the first number that has no slot. With four slots and three offers, slot "4"
  // is hidden; offers beyond the last slot are not shown.
  for (std::size_t i = 0; const auto slot = shelf->Find(std::to_string(i + 1)); ++i) {
    slot->SetActive(i < offers.size());
    if (slot->Active()) ShowOffer(*slot, *offers[i]);
  }
}

void UICardGiftController::ShowOffer(Node& slot, const Cards::CardCollectionCardPackage& offer) {
  const bool canPay = Album().GetTotalStarCount() >= offer.Cost;
  const auto button = GetItem<Button>("Button", &slot);
  const auto price = GetItem<Text>("Button/Text", &slot);
  const int envelope = CardBookModel::ResourceOf(offer);
  // Something else may come in place of the envelope. A different id then brings its own icon and
  // a count, which an envelope doesn't show.
  const auto comes = UserData::Instance().InPlaceOf({envelope, 1});
  const bool isEnvelope = comes.id == envelope;
  GetItem<Image>("Icon", &slot)
      ->SetSprite(isEnvelope ? CardBookUtils::GetCardPackageSprite(offer)
                             : UserData::GetResourceIcon(comes.id, UserData::Big));
  const auto count = GetItem<Text>("Count", &slot);
  count->GetNode()->SetActive(!isEnvelope);
  count->SetText(comes.count);
  price->SetText(offer.Cost);
  PriceLabel::ColorButton(*price, canPay);
  Bind(button, [this, &offer] { Buy(offer); });
}

void UICardGiftController::Buy(const Cards::CardCollectionCardPackage& offer) {
  // Checked before paying, so that a tap during an opening costs no stars.
  if (UIOpenCardController::IsOpening()) return;
  const bool isBought = Album().BuyCardPackage(offer);
  tooFewStars->SetActive(false);  // so that it plays from its start
  tooFewStars->SetActive(!isBought);
  if (isBought) UIOpenCardController::TryOpenSingleCardPackage(offer.Id);
  Refresh();
}
