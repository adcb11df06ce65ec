#pragma once
// BuyResourceManager answers a shortage: with the offer of energy, or with how many diamonds are missing and the way to
// the shop. It also keeps and delivers the packs of one resource that are sold for money.
//   if (!wallet.CanAfford(price)) BuyResourceManager::Instance().TryShowBuyResource(price.id, price.count, "bag");

#include "economy/StoreHooks.h"

class BuyResourceManager : public Singleton<BuyResourceManager> {
 public:
  // `needed` is the whole price, `source` the place for the shop's analytics. Coins are earned, so their shortage shows
  // nothing; false for every resource but energy, diamonds and coins.
  bool TryShowBuyResource(int id, int needed, std::string_view source);
  // Coins for a repair are missing: tells how to earn them, and leads to the board.
  void ShowNoMoney(int id);

  // --- Packs ---

  struct Pack {
    int shopId = 0, count = 0;
    std::string icon;
  };
  void InitResData(int id, int rowId);  // the packs of that row are on offer, from the first
  // Each bought pack leads to the next, and the last repeats. None while no row is on offer.
  std::optional<Pack> GetBuyResourceData(int id) const;
  void SetResCloseData(int id, bool isDeclined);
  static std::vector<ResData> GoodsOf(int shopId);
  Delivery PurchaseSuccess(const Purchase& paid);
};
