#pragma once
// Billing is the phone's store: it knows the products and their local prices, takes the money, and keeps a receipt
// until the game confirms it. It answers only from inside Poll, and so never from inside the call that asked.

#include "framework/text/Enum.h"

NAMED_ENUM(enum class, EProductType, UNKNOWN = -1, CONSUMABLE, NONCONSUMABLE, SUBSCRIPTION)
NAMED_ENUM(enum class, InitializationFailureReason, PurchasingUnavailable, NoProductsAvailable, AppNotKnown)
NAMED_ENUM(enum class, PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
           SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)

class Billing {
 public:
  // A product as the game's tables have it.
  struct Ware {
    std::string id;
    EProductType type = EProductType::CONSUMABLE;
    std::string name;  // a text key
    float dollars = 0;
  };
  using Catalogue = std::vector<Ware>;

  // A product as the store sells it.
  struct Product {
    std::string id;
    bool availableToPurchase = true;
    bool hasReceipt = false;
    double localizedPrice = 0;
    std::string localizedPriceString, isoCurrencyCode;
  };

  struct Receipt {
    std::string productId, transactionId, payload;
  };

  class Listener {
   public:
    // The receipts that were never confirmed follow in the same Poll.
    virtual void OnInitialized(std::vector<Product> products) = 0;
    virtual void OnInitializeFailed(InitializationFailureReason reason) = 0;
    virtual void ProcessPurchase(const Receipt& receipt) = 0;   // at any time, and perhaps more than once
    virtual void OnDeferred(const std::string& productId) = 0;  // somebody else has to approve it
    virtual void OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason,
                                  const std::string& description) = 0;

   protected:
    ~Listener() = default;
  };

  virtual ~Billing() = default;
  virtual void Init(Catalogue catalogue) = 0;
  virtual void Buy(const std::string& productId) = 0;
  virtual void Confirm(const std::string& transactionId) = 0;  // the player has the goods; a second time does no harm
  virtual void Poll(Listener& listener) = 0;                   // once a frame
  virtual bool TakesRealMoney() const = 0;
};
