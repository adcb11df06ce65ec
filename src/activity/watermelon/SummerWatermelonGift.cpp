// The melon parcel: bought once in a run, and followed by a gift.
#include "activity/watermelon/SummerWatermelonModel.h"
#include "ui/UINameConst.h"

namespace {

constexpr auto kReason = ItemChangeReason::MergeactPackageSuccess;

auto& Packages() { return SummerWatermelonThreeConfigManager::Instance().SummerWatermelonThreePackageConfigList; }

}  // namespace

const SummerWatermelonModel::Package* SummerWatermelonModel::GetCurrentPackage() const {
  if (!IsRunning() || Packages().empty()) return nullptr;
  // A record whose group has no row gets the first row. A package without goods counts as none, so
  // callers need to check for null alone.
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
  // The status leaves Lock in PurchaseSuccess, when the payment arrives, and not here.
  if (!package || GetGiftStatus() != GiftStatus::Lock) return;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMergeactTwoPackagePurchase);
  Buy(package->ShopId);
}

void SummerWatermelonModel::TakeFreeGift() {
  auto* package = GetCurrentPackage();
  if (!package || GetGiftStatus() != GiftStatus::HaveBuy) return;
  // The status and the kept gift are changed before the goods are handed over. A second tap then
  // finds Finish, and LooseGift has nothing left to pay for this run after its end.
  Edit().giftStatus = static_cast<int>(GiftStatus::Finish);
  gifts_.Keep(ActivityId(), {});
  GameBIManager::Instance().SendMergeEvent(package->FreeGoods(), Info().owed.itemEvent);
  HandOver(package->FreeGoods(), &Edit(), kReason);
}

std::optional<PackGoods> SummerWatermelonModel::PackOf(int shopId, const Origin&) const {
  // The search goes by shop id alone, so it also works when no run is on. An unknown id gives
  // empty goods, not nullopt.
  auto* package = Packages().First([=](auto& row) { return row.ShopId == shopId; });
  return package ? PackGoods{.goods = RewardsOf(*package), .gifts = package->FreeGoods()} : PackGoods();
}

// Every payment brings the paid goods, also a second one. After the end of its run nobody can come for the gift, so
// that comes along.
Delivery SummerWatermelonModel::PurchaseSuccess(const Purchase& purchase) {
  auto& pack = purchase.origin.pack;
  auto goods = pack.goods;
  // This is the record of the run in which the parcel was ordered, which may not be the current
  // one. It is null when that record is gone.
  auto* sold = RecordOf(purchase.origin.activityId);
  if (!sold || Clock::ServerMs() >= sold->activityEndTime()) {
    std::ranges::copy(pack.gifts, std::back_inserter(goods));
  } else if (sold->giftStatus == static_cast<int>(GiftStatus::Lock)) {
    // Only the first payment unlocks the gift. One that comes while the status is HaveBuy or
    // Finish brings its goods but leaves status and gift as they are.
    sold->giftStatus = static_cast<int>(GiftStatus::HaveBuy);
    gifts_.Keep(IdOf(*sold), pack.gifts);
  }
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMergeactTwoPackageSuccess);
  GameBIManager::Instance().SendMergeEvent(goods, Info().owed.itemEvent);
  // The goods are moved away here, so the event that reports them has to be sent before. The
  // record may be null at this point.
  HandOver(std::move(goods), sold, kReason);
  return Delivery::Done;
}

// Melons would lapse, since their board has ended.
std::vector<ResData> SummerWatermelonModel::LooseGift(const Record& record) const {
  auto gift = gifts_.Of(IdOf(record));
  for (auto& good : gift)
    if (IsOfLine(good.id)) good = EnergyFor(good);
  return gift;
}
