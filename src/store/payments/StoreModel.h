#pragma once
// StoreModel is the one way to buy something for money. It keeps the player company while the payment runs, tells how
// it went, and has the goods delivered by whoever takes their kind. Features reach it through StoreHooks.
//   StoreModel::Instance().Purchase(row.Id, {.source = "shop", .from = cell->Position()});

#include "framework/ResData.h"
#include "store/payments/IAPManager.h"

struct UnfulfilledPaymentPending;

class StoreModel : public Manager<StoreModel> {
 public:
  static void InitIAP();  // hands the products of the tables to the store

  bool Purchase(int shopId, Origin origin);  // true when it has begun
  static bool IsPaying() { return IAPManager::Instance().IsPurchaseInProgress(); }
  static std::string GetPrice(int shopId);  // the store's own text once it has started; before that, dollars
  void RestorePurchase();

  // --- For the takers of bundles ---
  static std::vector<ResData> GoodsOfBundle(int shopId);  // none when no bundle has this product
  static void HandOverBundle(std::vector<ResData> goods);

 protected:
  void InitImmediately() override;

 private:
  void OnPaymentPending(const UnfulfilledPaymentPending& waiting);
  Delivery GetIPAReward(const UnfulfilledPayment& payment);
  void OnPurchased(const UnfulfilledPayment& payment, PurchaseResult result);  // the player waits for it
  void Announce(const UnfulfilledPayment& payment, PurchaseResult result);
  void Report(int type, int reason, std::vector<std::string> more) const;

  // What the analytics are told with each step of a purchase.
  struct IAPBIPara {
    std::string data1, data2, data3;
    std::string productId;  // of the last result
  } analytics_;
  std::optional<Vec3> nowItemPos_;          // of the purchase that the player waits for
  std::map<std::string, double> askAgain_;  // by transaction, in real seconds: when its taker is asked again
};

// The takers of diamonds, bundles and the end of the ads.
void RegisterPlainProducts();
