#pragma once
// StoreHooks are what the game asks of the shop, and what the shop delivers through. Without a shop every question is
// answered with no, and the buttons that would lead there are hidden.
//   StoreHooks::Instance().open(ShowArea::Gem, "diamond_game");

#include "config/tables/StoreTables.h"
#include "framework/Hook.h"

enum class ShowArea { none = -1, Gem = 1, Flash = 2, Energy = 3 };

// A payment is confirmed to the phone's store only when its goods are in the save.
enum class Delivery { Pending, Done };

struct StoreHooks : Singleton<StoreHooks> {
  bool HasShop() const { return static_cast<bool>(open); }
  bool TakesMoney() const { return static_cast<bool>(purchase); }

  Hook<bool(ShowArea area, std::string_view source)> open;
  Hook<std::string(int shopId)> price;  // as the player reads it
  Hook<bool(int shopId)> purchase;      // true when it has begun
  Hook<bool(int item)> hasFlashItem;    // the flash sale has it now
  Hook<int(int item)> flashPrice;       // in diamonds; 0 when it isn't sold for them
  Hook<void(int item)> bookFlashItem;   // the caller has paid for one, and hands it over
  Hook<bool()> hasFreeItem;
  Hook<bool()> offerNewbieGift;   // opens its window when it is due
  Hooks<void()> onPurchaseShown;  // the rewards of a purchase have flown

  // Who delivers each kind of product.
  std::map<ShopProductType, Hook<Delivery(const Global::Shop&)>> deliveries;
  Delivery Deliver(const Global::Shop& product) const {
    const auto taker = deliveries.find(product.ProductType);
    return taker == deliveries.end() ? Delivery::Pending : taker->second(product);
  }
};
