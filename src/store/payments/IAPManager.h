#pragma once
// IAPManager takes a payment from the server, which opens it, through the phone's store to the save, and closes it with
// both. Whatever cuts it short, the goods arrive once: ../README.md tells why. It shows nothing to the player.

#include "economy/StoreHooks.h"
#include "platform/Billing.h"
#include "store/payments/PaymentBook.h"

namespace WrenlyU3DSDK::Network::API::Protocol {
class Payment;
}

struct PurchaseResult {
  enum Outcome {
    Delivered,
    Postponed,  // it is paid, and the goods will follow
    Deferred,   // somebody else has to approve it
    Failed,     // nothing was charged
  };
  Outcome outcome = Failed;
  PurchaseFailureReason reason = PurchaseFailureReason::Unknown;
};

class IAPManager : public Manager<IAPManager>, private Billing::Listener {
 public:
  struct Buyer {
    Callback<Delivery(const UnfulfilledPayment&)> deliver;  // changes the save, and doesn't write it
    Callback<void(const UnfulfilledPayment&, PurchaseResult)> onEnd;
  };

  // --- The store ---
  void Init(Billing::Catalogue catalogue);  // tries again by itself, until the store has answered
  bool IsInitialized() const { return isInitialized_; }
  const std::vector<Billing::Product>& GetAllProductInfo() const { return products_; }
  const Billing::Product* GetProduct(const std::string& productId) const;
  EProductType GetProductTypeByProductId(const std::string& productId) const;

  // --- Buying ---
  // `order` names the product and carries what the buyer wants back. The buyer hears of one end, a refusal perhaps
  // inside this call. What is paid already is completed instead.
  void PurchaseProduct(UnfulfilledPayment order, Buyer buyer);
  // For so many seconds at most. The store's answer counts later too, but another purchase may take this one's place.
  static constexpr float kPatience = 30;
  bool IsPurchaseInProgress() const { return attempt_ && Clock::Time() < attempt_->overdueAt; }

  // --- What is paid and not yet delivered. UnfulfilledPaymentPending tells of each every second. ---
  bool IsProductAlreadyOwned(const std::string& productId) const;
  // False when the product has no such payment, or a purchase is in progress.
  bool CompleteUnfulfilledPayment(const std::string& productId, const Buyer& buyer);
  bool HasOpenPayment(std::string_view activityId) const;  // also one that may yet be paid

  // --- What the store has a receipt of ---
  bool HasOwnedProduct(const std::string& productId) const;
  std::map<std::string, EProductType> GetOwnedProducts() const;
  std::string GetOwnedProductsFormatString() const;
  // In the next frame, those of them that aren't used up.
  void RestorePurchases(Callback<void(std::vector<std::string> productIds)> done);

 protected:
  void InitImmediately() override;
  void Update() override;

 private:
  using Record = PaymentBook::Record;
  struct Attempt {
    Record payment;
    Buyer buyer;
    double overdueAt = 0;  // game time
    Record replaced = {};  // the product's earlier record, which is back when this attempt fails
  };

  void TryInit();
  void OnInitialized(std::vector<Billing::Product> products) override;
  void OnInitializeFailed(InitializationFailureReason reason) override;
  void ProcessPurchase(const Billing::Receipt& receipt) override;
  void OnDeferred(const std::string& productId) override;
  void OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason,
                        const std::string& description) override;

  void Prepare(const Record& payment);
  void OnPrepared(const Record& payment, const WrenlyU3DSDK::Network::API::Protocol::Payment& prepared);
  void Fail(PurchaseFailureReason reason);
  bool IsAttempt(const Record& payment) const { return attempt_ && attempt_->payment == payment; }
  bool IsAttemptOf(const std::string& productId) const { return attempt_ && attempt_->payment->ProductId == productId; }

  std::vector<Record> Undelivered() const;
  Record Paid(const std::string& productId) const;  // the product's first that isn't delivered
  void Complete(const Record& payment, const Buyer& buyer);
  void CountRevenue(const UnfulfilledPayment& payment) const;
  void TellTrackers(const UnfulfilledPayment& payment) const;
  bool ConfirmSaved();
  void Fulfill(const Record& payment, Callback<void(bool)> done = {});
  void TellOfWaiting();
  void CloseDelivered();
  void SetOwned(const std::string& productId, bool isOwned);

  std::shared_ptr<Billing> billing_;
  Billing::Catalogue catalogue_;
  std::vector<Billing::Product> products_;
  bool isInitializing_ = false, isInitialized_ = false;

  PaymentBook book_;
  std::optional<Attempt> attempt_;
  std::vector<Record> paid_;                      // as the store of this session has told, and not yet confirmed
  std::map<std::string, std::string> confirmed_;  // the last transaction of each product
};
