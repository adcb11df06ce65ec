/*
 * Adds a cell to the shop for each product of the pond's type that has a bundle. From then on a
 * cell looks after itself: a timer renews the time left and destroys the cell once the pond has
 * stopped running, and a tap starts the payment.
 */
#include "activity/fishpond/UIStoreFishPondCleanBundleItem.h"

#include "activity/ActivityEntityBase.h"
#include "activity/ActivityTables.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/PriceLabel.h"
#include "store/shop/UIStoreController.h"

void UIStoreFishPondCleanBundleItem::AddAll(Node& parent, const ActivityEntityBase& pond) {
  auto& tables = GlobalConfigManager::Instance();
  for (auto* product : tables.GetTableShopByType(ShopProductType::FishPondCleanBundle)) {
    auto* bundle = tables.GetTableBundleByShopID(product->Id);
    if (!bundle) continue;
    const auto cell = LoadAsset<NodeTemplate>("Prefabs/Shop/FishBundle")->Create(&parent);
    cell->SetName(Format("FishBundle{0}", {product->Id}));
    cell->Add<UIStoreFishPondCleanBundleItem>()->Init(*bundle, pond);
  }
}

void UIStoreFishPondCleanBundleItem::Init(const Global::Bundle& bundle, const ActivityEntityBase& pond) {
  pond_ = &pond;
  title->SetTerm(bundle.Name);
  goods.Show(RewardsOf(bundle.BundleItemList, bundle.BundleItemCountList));
  PriceLabel::Show(price, bundle.ShopItemId);
  Bind(buy, [this, shopId = bundle.ShopItemId] { OnClickBuy(shopId); });
  Every(1, &UIStoreFishPondCleanBundleItem::UpdateTimeText, 1);
  // Fills in the time without waiting for the timer, and drops the cell at once if the pond isn't
  // running.
  UpdateTimeText();
}

void UIStoreFishPondCleanBundleItem::UpdateTimeText() {
  timeLeft->SetText(pond_->GetActivityLeftTimeString());
  if (!pond_->IsRunning()) GetNode()->Destroy();
}

void UIStoreFishPondCleanBundleItem::OnClickBuy(int shopId) {
  auto* shop = UIStoreController::Instance();
  // A tap can come after the pond has stopped but before the timer has removed the cell, so both
  // are asked again.
  if (!shop || !pond_->IsRunning()) return;
  pond_->Buy(shopId, {.source = shop->Source(), .packId = shopId, .from = GetNode()->Position()});
}
