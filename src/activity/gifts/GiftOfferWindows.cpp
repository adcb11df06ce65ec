/*
 * Feeds two offer windows from their models: each lists its packs, tells the time left, passes a
 * choice on and says when the offer is over. Take reads its index as a place in the list that
 * Packs builds, so the order there and the lookup in Take have to change together.
 */
#include "activity/gifts/GiftOfferWindows.h"

#include "activity/gifts/GiftChainModel.h"
#include "activity/gifts/MultipleGiftModel.h"
#include "engine/ui/Text.h"
#include "net/GameBIManager.h"

namespace {

constexpr int kSendOnePacks = 2;

GiftChainModel& SendOne() { return GiftBagSendOneModel::Instance(); }
MultipleGiftModel& Three() { return MultipleGiftModel::Instance(); }

// While the position is 0, the paid pack there is ForSale and the free one at 1 is Locked. After
// the purchase the position is 1, and they are Bought and Free. A pack of any other kind stays
// Locked even when it is next.
Pack::State StateOf(const GiftBag::Resource& pack, int position) {
  const int current = SendOne().GetCurIndex();
  if (position < current) return Pack::Bought;
  if (pack.IsPaid()) return position == current ? Pack::ForSale : Pack::LockedForSale;
  return position == current && pack.IsFree() ? Pack::Free : Pack::Locked;
}

}  // namespace

// --- One and One ---

void UIPopupGiftBagSendOneController::OnOpenWindow(const Args& args) {
  OfferWindow::OnOpenWindow(args);
  auto* chain = SendOne().Chain();
  if (chain && !chain->Row().LabelText.empty()) caption->SetPlainText(chain->Row().LabelText);
}

std::vector<Pack> UIPopupGiftBagSendOneController::Packs() const {
  std::vector<Pack> packs;
  // A chain has no gaps, so a pack's place in this list is also its position in the chain, as Take
  // assumes.
  for (int position = 0; position < kSendOnePacks; ++position)
    if (auto* pack = SendOne().PackAt(position))
      packs.push_back({.shopId = pack->ConsumeAmount, .goods = pack->Goods(), .state = StateOf(*pack, position)});
  return packs;
}

std::int64_t UIPopupGiftBagSendOneController::TimeLeft() const { return SendOne().GetActivityLeftTime(); }

void UIPopupGiftBagSendOneController::Take(std::size_t index, const Pack&) {
  SendOne().GetReward(static_cast<int>(index));
}

bool UIPopupGiftBagSendOneController::IsOver() const {
  // A chain may go on behind the two packs that are shown, but the window is done once both are
  // passed.
  return SendOne().IsOver() || SendOne().GetCurIndex() >= kSendOnePacks;
}

// --- Three Parcels ---

std::vector<Pack> UIPopupThreeGiftController::Packs() const {
  auto* offer = Three().Offer();
  if (!offer) return {};
  std::vector<Pack> packs;
  for (auto* parcel : MultipleGiftModel::ParcelsOf(*offer))
    packs.push_back({.shopId = parcel->ShopId, .goods = parcel->Goods()});
  // The offer for all parcels together comes last, so its index equals the number of parcels.
  if (!packs.empty()) packs.push_back({.shopId = offer->ShopId, .discount = offer->Discount});
  return packs;
}

std::int64_t UIPopupThreeGiftController::TimeLeft() const { return Three().GetActivityLeftTime(); }

void UIPopupThreeGiftController::Take(std::size_t index, const Pack& pack) {
  auto& offer = *Three().Offer();
  const auto parcels = MultipleGiftModel::ParcelsOf(offer);
  // With three parcels, indexes 0 to 2 name a parcel, and 3 names the row of the whole offer.
  Three().Buy(pack.shopId, {.packId = index < parcels.size() ? parcels[index]->Id : offer.Id});
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventOneorallDealsPurchase, std::to_string(pack.shopId));
}

bool UIPopupThreeGiftController::IsOver() const { return !Three().IsRunning(); }
