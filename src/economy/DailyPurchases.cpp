/*
 * Keeps a saved record of purchases for each shop row and starts it afresh when its day is over.
 * Reads and writes go through GetStorageItem, so no count or price rise of an earlier day is used.
 */
#include "economy/DailyPurchases.h"

#include "app/ServerDay.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace DailyPurchases {

StorageStoreItem& GetStorageItem(int shopId) {
  auto& record = *StorageManager::Instance().GetStorage<StorageHome>().storeItems.GetOrAdd(shopId);
  const int day = CommonUtils::GetTotalDays(record.buyTime);
  if (ServerDay::IsImpossible(day)) record.buyTime = Clock::ServerMs();
  if (ServerDay::IsOver(day)) {
    record.buyCount = 0;
    record.priceAdd = 0;
    record.rvWatched = 0;
  }
  return record;
}

int GetTodayBuyCount(int shopId) { return GetStorageItem(shopId).buyCount; }

int PriceOf(const AdConfigExtend::EnergyShop& row) {
  return (row.Price.size() > 1 ? row.Price[1] : 0) + GetStorageItem(row.Id).priceAdd;
}

// The count before this purchase picks the rise. With rises {10, 20}, priceAdd goes from 0 to 10,
// then to 30, and stays there.
void AddItemCount(int shopId, const std::vector<int>& priceRises) {
  auto& record = GetStorageItem(shopId);
  if (const auto bought = static_cast<std::size_t>(record.buyCount()); bought < priceRises.size())
    record.priceAdd += priceRises[bought];
  ++record.buyCount;
  record.buyTime = Clock::ServerMs();
}

}  // namespace DailyPurchases
