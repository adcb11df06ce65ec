/*
 * Connects the economy to the rest of the game through hooks and registries. The wallet hands two
 * resource ids over to EnergyModel, component and window types are registered, and the shop learns
 * who delivers two kinds of product and what they contain. The handlers look up their managers
 * when they are called, not here.
 */
#include "economy/Register.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "economy/Offered.h"
#include "economy/Windows.h"
#include "economy/bar/CurrencyBar.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/energy/EnergyModel.h"
#include "economy/energy/EnergyPackageModel.h"
#include "economy/level/ExperienceProgress.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/scene/Template.h"
#include "ui/UIRoot.h"

// What the economy adds to the wallet, the windows, the shop and the scenes.
void RegisterEconomy() {
  using Reason = const ItemChangeReasonArgs&;
  auto energy = []() -> EnergyModel& { return EnergyModel::Instance(); };
  // Shared by both energy ids, so consuming either one ends in CostEnergy.
  auto cost = [=](int, int count, Reason reason) { energy().CostEnergy(count, reason); };
  auto& wallet = UserData::Instance();
  wallet.RegisterOwner(
      ResourceId::Energy, ResourceId::Energy,
      {.get = [=](int) { return energy().EnergyNumber(); },
       .add = [=](int, int count, Reason reason, bool isEvent) { energy().AddEnergy(count, reason, false, isEvent); },
       .consume = cost});
  // The time left is a 64-bit number and the wallet's an int, so it is capped at INT_MAX instead
  // of wrapping. Adding takes seconds and multiplies in 64 bits: 30 days are 2,592,000 seconds,
  // and their 2,592,000,000 milliseconds wouldn't fit an int.
  wallet.RegisterOwner(
      ResourceId::Infinity_Energy, ResourceId::Infinity_Energy,
      {.get =
           [=](int) { return static_cast<int>(std::min<std::int64_t>(energy().EnergyUnlimitedLeftTime(), INT_MAX)); },
       .add = [=](int, int seconds, Reason reason, bool) { energy().AddEnergyUnlimitedTime(seconds * 1000LL, reason); },
       .consume = cost});

  Components::Register<CurrencyBar>();
  Components::Register<EnergyBar>();
  Components::Register<ExperienceProgress>();
  Components::Register<Offered>();
  UIWindows::Register<UICurrencyGroupController>();
  RegisterFrenzyWindows();
  RegisterLevelWindows();
  RegisterRewardWindows();
  RegisterShortageWindows();
  auto& store = StoreHooks::Instance();
  store.deliveries[ShopProductType::EnergyPack] = [](const Purchase& paid) {
    return EnergyPackageModel::Instance().PurchaseSuccess(paid);
  };
  store.deliveries[ShopProductType::BuyResources] = [](const Purchase& paid) {
    return BuyResourceManager::Instance().PurchaseSuccess(paid);
  };
  // Belongs with the deliveries above: StoreHooks::Deliver fills an empty pack from here before it
  // asks the taker, and leaves the payment pending if the pack is still empty.
  store.goods[ShopProductType::EnergyPack] = &EnergyPackageModel::GoodsOf;
  store.goods[ShopProductType::BuyResources] = &BuyResourceManager::GoodsOf;
  // The bar is the same at home and on the board, and has its shop button on both.
  SceneHooks::Instance().home.UpdateShowType = [] {
    // The scene may ask while no bar is open, hence the test.
    if (auto* bar = CurrencyGroupManager::Instance().GetCurrencyUseController()) bar->HideShopButton(true);
  };
}
