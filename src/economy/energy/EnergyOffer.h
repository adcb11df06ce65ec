#pragma once
// EnergyOffer is energy for diamonds. Its price rises with each purchase, and is back the next day.
//   if (auto offer = EnergyOffer::Today(); offer && wallet.CanAfford(ResourceId::Diamond, offer->price)) offer->Buy();

#include "config/tables/AdTables.h"

struct EnergyOffer {
  static std::optional<EnergyOffer> Today();  // none when the player's group has no such row

  void Buy() const;  // the bar learns of the energy when it has flown there

  const AdConfigExtend::EnergyShop* row = nullptr;
  int price = 0;
};
