#pragma once
// EnergyPackageModel offers parcels of energy for money to a player who has declined to buy some with diamonds. An
// offer lasts a while; some of them make a cycle, with a short break between them and a long one after it or after a
// purchase.
//   if (!EnergyPackageModel::Instance().CanShow()) OfferSomethingElse();
// Times are milliseconds of the server's clock.

#include "economy/StoreHooks.h"

class EnergyPackageModel : public Singleton<EnergyPackageModel> {
 public:
  bool IsUnlock() const;   // by level, and only where the shop takes money
  bool IsCanShow() const;  // an offer is running
  std::int64_t GetPackageLeftTime() const;
  std::string GetGetPackageLeftTimeString() const;

  bool CanShow();  // opens the window when an offer is running or due
  void Purchase(int shopId);
  static std::vector<ResData> GoodsOf(int shopId);
  Delivery PurchaseSuccess(const ::Purchase& paid);

 private:
  void BeginOffer();
  void Show();
};
