#pragma once
// MultipleGiftModel sells Three Parcels: one of three, or all three for less, once a run. The pay level at the run's
// beginning chooses which three.
//   if (auto* offer = MultipleGiftModel::Instance().Offer()) ShowDiscount(offer->Discount);

#include "activity/ActivityOf.h"
#include "activity/gifts/GiftTables.h"
#include "sdk/storage/StorageThreeGift.h"

class MultipleGiftModel : public ActivityOf<StorageThreeGift, OneRecord>, public Singleton<MultipleGiftModel> {
 public:
  using Level = MultipleGift::ThreeGiftLevelConfig;
  using Parcel = MultipleGift::ThreeGiftConfig;

  MultipleGiftModel();

  const Level* Offer() const;                                       // none when the table lacks the player's group
  static std::vector<const Parcel*> ParcelsOf(const Level& level);  // none unless the table has all three

  std::optional<PackGoods> PackOf(int shopId, const Origin& origin) const override;
  Delivery PurchaseSuccess(const Purchase& paid) override;
  void AddDebugRows() override;

 private:
  bool IsReady() const override;
  void OnPeriodBegun(StorageThreeGift& record) override;
  bool OpenPopup(const Popup& popup) override;
};
