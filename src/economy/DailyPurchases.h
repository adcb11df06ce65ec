#pragma once
// DailyPurchases counts how often a row of the energy shop was bought today, and by how much its price has risen. The
// shop and the offer of energy share it. A day is the server's, in UTC.

#include "config/tables/AdTables.h"

struct StorageStoreItem;

namespace DailyPurchases {

StorageStoreItem& GetStorageItem(int shopId);
int GetTodayBuyCount(int shopId);
int PriceOf(const AdConfigExtend::EnergyShop& row);                 // of the next purchase
void AddItemCount(int shopId, const std::vector<int>& priceRises);  // one rise for each purchase; none past their end

}  // namespace DailyPurchases
