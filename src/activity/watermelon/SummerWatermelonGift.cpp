// The melon parcel: bought once in a run, and followed by a gift.
#include "activity/watermelon/SummerWatermelonModel.h"
#include "ui/UINameConst.h"

namespace {

constexpr auto kReason = ItemChangeReason::MergeactPackageSuccess;

auto& Packages() { return SummerWatermelonThreeConfigManager::Instance().SummerWatermelonThreePackageConfigList; }

}  // namespace

const SummerWatermelonModel::Package* SummerWatermelonModel::GetCurrentPackage() const {
  if (!IsRunning() || Packages().empty()) return nullptr;
  auto* own = Packages().First([this](auto& row) { return row.Group == Saved().group; });
  auto* package = own ? own : &Packages()[0];
  return RewardsOf(*package).empty() ? nullptr : package;
}

bool SummerWatermelonModel::OffersPackage() const { return GetCurrentPackage() && StoreHooks::Instance().TakesMoney(); }

bool SummerWatermelonModel::OpenGiftPopup() const {
  if (!OffersPackage()) return false;
  return Open(UINameConst::UIPopupSummerWatermelonThreeGift) != nullptr;
}

void SummerWatermelonModel::PurchasePackage() {
  auto* package = GetCurrentPackage();
  if (!package || GetGiftStatus() != GiftStatus::Lock) return;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMergeactTwoPackagePurchase);
  Buy(package->ShopId);
}

void SummerWatermelonModel::TakeFreeGift() {
  auto* package = GetCurrentPackage();
  if (!package || GetGiftStatus() != GiftStatus::HaveBuy) return;
  Edit().giftStatus = static_cast<int>(GiftStatus::Finish);
  GameBIManager::Instance().SendMergeEvent(package->FreeGoods(), Info().owed.itemEvent);
  HandOver(package->FreeGoods(), &Edit(), kReason);
}

// Every payment brings the paid goods, also a second one and one that ends after its run.
Delivery SummerWatermelonModel::PurchaseSuccess(const Purchase& purchase) {
  auto* package = Packages().First([&](auto& row) { return row.ShopId == purchase.row.Id; });
  if (!package || RewardsOf(*package).empty()) {
    Log::Error("no melon parcel has the shop row {0}", purchase.row.Id);
    return Delivery::Pending;
  }
  auto* sold = RecordOf(purchase.origin.activityId);
  if (sold) sold->giftStatus = std::max(sold->giftStatus(), static_cast<int>(GiftStatus::HaveBuy));
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMergeactTwoPackageSuccess);
  GameBIManager::Instance().SendMergeEvent(RewardsOf(*package), Info().owed.itemEvent);
  HandOver(RewardsOf(*package), sold, kReason);
  return Delivery::Done;
}
