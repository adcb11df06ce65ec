#include "economy/energy/EnergyOffer.h"

#include "app/UserData.h"
#include "config/ad/AdConfigHandle.h"
#include "economy/energy/EnergyModel.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

constexpr int kForDiamonds = 4;  // the row's type

StorageStoreItem& TodaysPurchases(int id) {
  auto& record = *StorageManager::Instance().GetStorage<StorageHome>().storeItems.GetOrAdd(id);
  if (!CommonUtils::IsSameDayWithToday(record.buyTime)) {
    record.buyCount = 0;
    record.priceAdd = 0;
    record.rvWatched = 0;
  }
  return record;
}

}  // namespace

std::optional<EnergyOffer> EnergyOffer::Today() {
  for (auto* row : AdConfigHandle::Instance().GetEnergyShops())
    if (row->Type == kForDiamonds && row->Price.size() > 1)
      return EnergyOffer{row, row->Price[1] + TodaysPurchases(row->Id).priceAdd};
  return std::nullopt;
}

void EnergyOffer::Buy() const {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventLackEnergyGem);
  UserData::Instance().ConsumeRes(ResourceId::Diamond, price, ItemChangeReason::ShopBuyEnergy);
  EnergyModel::Instance().AddEnergy(row->ItemCount, ItemChangeReason::ShopBuyEnergy, false, false);
  auto& purchases = TodaysPurchases(row->Id);
  if (const auto bought = static_cast<std::size_t>(purchases.buyCount()); bought < row->Price_idex.size())
    purchases.priceAdd += row->Price_idex[bought];
  ++purchases.buyCount;
  purchases.buyTime = Clock::ServerMs();
}
