#pragma once
// Purchases that last.
#include "sdk/save/Stored.h"

struct StorageShop {
  Stored<double> lastPurchase;
  StorageList<int> purchasedSpecialList;
  Stored<bool> gotNoAds;  // true once a restored purchase turned out to be the no-ads product
  StorageList<int> purchasedShopItemList;
  Stored<bool> energyShopUseNew;
  FIELDS(StorageShop, lastPurchase, purchasedSpecialList, gotNoAds, purchasedShopItemList, energyShopUseNew)
};
