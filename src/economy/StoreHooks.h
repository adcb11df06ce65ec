#pragma once
// StoreHooks are what the game asks of the shop, and what the shop delivers through. Without a shop every question is
// answered with no, and the buttons that would lead there are hidden.
//   StoreHooks::Instance().open(ShowArea::Gem, "diamond_game");
//   StoreHooks::Instance().purchase(row.ShopId, {.source = "well", .activityId = run.id});

#include "config/tables/StoreTables.h"
#include "framework/Hook.h"
#include "framework/ResData.h"

enum class ShowArea { none = -1, Gem = 1, Flash = 2, Energy = 3 };

// What a pack brings.
struct PackGoods {
  std::vector<ResData> goods = {};
  std::vector<ResData> gifts = {};  // can be fetched free of charge once the pack is bought
};

// Where a purchase began. All but `from` is kept with the payment, and so is known in a later session too.
struct Origin {
  std::string source = {};        // where the button sat
  std::string activityId = {};    // the run that sold it; empty: the current one
  int packId = 0;                 // tells packs apart that share a product
  PackGoods pack = {};            // as it was sold, whatever the tables say later
  std::optional<Vec3> from = {};  // where the goods fly from
};

struct Purchase {
  const Global::Shop& row;
  Origin origin = {};
};

// A payment is confirmed to the phone's store only when its goods are in the save.
enum class Delivery {
  Pending,  // nothing was changed, since the tables aren't here yet; the taker is asked again later
  Done,
};

struct StoreHooks : Singleton<StoreHooks> {
  bool HasShop() const { return static_cast<bool>(open); }
  bool TakesMoney() const { return static_cast<bool>(purchase); }

  Hook<bool(ShowArea area, std::string_view source)> open;
  Hook<std::string(int shopId)> price;      // as the player reads it; it may change at the event IAPInitialized
  Hook<bool(int shopId, Origin)> purchase;  // true when it has begun; never for a product without a taker
  Hook<bool()> isPaying;                    // from the tap until the goods or the refusal
  Hook<bool(std::string_view activityId)> hasOpenPayment;  // that run may still get one
  Hook<bool(int item)> hasFlashItem;                       // the flash sale has it now
  Hook<int(int item)> flashPrice;                          // in diamonds; 0 when it isn't sold for them
  Hook<void(int item)> bookFlashItem;                      // the caller has paid for one, and hands it over
  Hook<bool()> hasFreeItem;
  Hook<bool()> offerNewbieGift;  // opens its window when it is due
  Hooks<void(const Purchase&)> onFailed;
  Hooks<void()> onPurchaseShown;       // the rewards of a purchase have flown
  Hooks<void(Node& parent)> addCells;  // the events' own cells, above the shop's diamonds

  // Who delivers each kind of product. A taker looks up first and pays last, and leaves the saving to the shop. It may
  // be asked long after the offer has run out, with none of its windows open.
  std::map<ShopProductType, Hook<Delivery(const Purchase&)>> deliveries;
  Delivery Deliver(Purchase paid) const {
    const auto taker = deliveries.find(paid.row.ProductType);
    return taker != deliveries.end() && NameGoods(paid.row, paid.origin.pack) ? taker->second(paid) : Delivery::Pending;
  }

  // What a product brings by the tables of today. The shop asks at the sale, and again when a receipt has lost the
  // record of that, so the takers of these kinds always find the goods in the Origin.
  std::map<ShopProductType, Hook<std::vector<ResData>(int shopId)>> goods;
  // False when the tables don't know the product, which then is neither sold nor delivered.
  bool NameGoods(const Global::Shop& row, PackGoods& pack) const {
    const auto found = goods.find(row.ProductType);
    if (found == goods.end()) return true;
    if (pack.goods.empty()) pack.goods = found->second(row.Id);
    return !pack.goods.empty();
  }
};
