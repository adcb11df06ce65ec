/*
 * Connects the store to the rest of the game by putting its functions into shared hooks, so that
 * other features can ask for a price, a purchase or a flash item without including the store's
 * classes. RegisterStore runs the parts in turn; most of what they set up is called later, while
 * loading or from a window.
 */
#include "store/Register.h"

#include "app/SceneHooks.h"
#include "config/ad/ADConstDefine.h"
#include "economy/AdHooks.h"
#include "economy/level/FunctionUnlock.h"
#include "framework/DebugRows.h"
#include "platform/OutsideServices.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "store/PayLevelModel.h"
#include "store/packs/PayRebateLocalModel.h"
#include "store/packs/Register.h"
#include "store/payments/StoreModel.h"
#include "store/shop/FlashSale.h"
#include "store/shop/UIStoreController.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

namespace {

void RegisterPayments() {
  RegisterPlainProducts();
  SceneHooks::Instance().loading.onServices += &StoreModel::InitIAP;

  auto& store = StoreHooks::Instance();
  store.price = &StoreModel::GetPrice;
  // The price hook is already set here, so prices can be asked for even without billing. The hooks
  // below then keep what they held before.
  if (!OutsideServices::Instance().billing) return;
  store.purchase = [](int shopId, Origin origin) { return StoreModel::Instance().Purchase(shopId, std::move(origin)); };
  store.isPaying = &StoreModel::IsPaying;
  store.hasOpenPayment = [](std::string_view activityId) { return IAPManager::Instance().HasOpenPayment(activityId); };
}

void RegisterShop() {
  ServeWindow<UIStoreController>(UINameConst::UIStore);
  for (const auto area : {ShowArea::Gem, ShowArea::Flash})
    WindowSamples::Instance().Add(UINameConst::UIStore, [area] {
      auto& level = StorageManager::Instance().GetStorage<StorageHome>().level;
      // The sample borrows the level at which the flash sale unlocks. level is a reference into
      // the save, so the old value is copied first and put back once the window has been opened.
      const int before = level;
      level = FunctionUnlock::GetUnlockValue(FuncUnlockType::FlashSale);
      UIStoreController::OpenUI("sample", area);
      level = before;
    });
  SceneHooks::Instance().loading.onServices += [] { FlashSale::GetFlashSaleItems(); };

  auto& store = StoreHooks::Instance();
  store.open = [](ShowArea area, std::string_view source) { return UIStoreController::OpenUI(source, area); };
  store.hasFlashItem = &FlashSale::IsHaveFlashItem;
  store.flashPrice = [](int item) {
    const auto offer = FlashSale::GetStorageStoreItem(item);
    // 0 stands both for an item that isn't on offer and for one that isn't sold for diamonds.
    return offer && offer->priceType == FlashSale::ForDiamonds ? FlashSale::GetFlashSaleItemPrice(*offer) : 0;
  };
  store.bookFlashItem = [](int item) {
    // The offer is looked up at the time of booking; an item that has left the sale is passed
    // over.
    if (const auto offer = FlashSale::GetStorageStoreItem(item)) FlashSale::BuyFlashSaleItem(*offer);
  };
  store.hasFreeItem = [] { return FlashSale::IsCanBuyFreeStoreItem().has_value(); };
  // Replaces whatever was entered under this key, and books the refresh as paid with a video.
  AdHooks::Instance().latePayers[ADConstDefine::RV_FLASH_REFRESH] = [] {
    FlashSale::RefreshFlashShop(FlashSale::RefreshPaidWith::Video);
  };

  const DebugRows::Category page{"1_界面"};  // general
  page.Command("RefreshFlashShop", "清闪购数据",
               [] { ClearStorage(StorageManager::Instance().GetStorage<StorageHome>().flashSale); });
}

}  // namespace

void RegisterStore() {
  RegisterPayments();
  RegisterShop();
  RegisterPacks();
  RegisterPayRebate();
  AddPayLevelDebugRows();
}
