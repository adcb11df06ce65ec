/*
 * Pairs the first fitting diamond row with its price of the moment and sells it at that price, so
 * an offer has to be asked for anew after each purchase.
 */
#include "economy/energy/EnergyOffer.h"

#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "economy/DailyPurchases.h"
#include "economy/energy/EnergyModel.h"

namespace {

constexpr int kForDiamonds = 4;  // the row's type

}  // namespace

std::optional<EnergyOffer> EnergyOffer::Today() {
  for (auto* row : AdConfigHandle::Instance().GetEnergyShops())
    if (row->Type == kForDiamonds && row->Price.size() > 1) return EnergyOffer{row, DailyPurchases::PriceOf(*row)};
  return std::nullopt;
}

void EnergyOffer::Buy() const {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventLackEnergyGem);
  // Precondition: the player can pay, since nothing here looks at the balance first.
  UserData::Instance().ConsumeRes(ResourceId::Diamond, price, ItemChangeReason::ShopBuyEnergy);
  EnergyModel::Instance().AddEnergy(row->ItemCount, ItemChangeReason::ShopBuyEnergy, /*ignoreBi=*/false,
                                    /*isEvent=*/false);
  DailyPurchases::AddItemCount(row->Id, row->Price_idex);
}
