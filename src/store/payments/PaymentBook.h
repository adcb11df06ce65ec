#pragma once
// PaymentBook keeps the open payment of each product on this device, and knows which receipts have been delivered. The
// first lies in the preferences, which go to the disk in one step with the save. The mark of a delivery lies in the
// save itself: wherever the goods go, it goes with them, and where they are missing, it is missing too.

#include "engine/core/Schema.h"

enum class PaymentStatus {
  PREPARED = 0,   // the server has opened it
  DELIVERED = 2,  // the goods are in the save, and the server has yet to hear of it
  FULFILLED = 4,  // never stored: such a record is removed
};

struct UnfulfilledPayment {
  std::string PaymentId;  // the server's; empty for a receipt that came without a record
  std::string ProductId;
  std::string TransactionId;
  PaymentStatus Status = PaymentStatus::PREPARED;
  std::string Receipt;
  std::string UserData;  // the buyer's: the shop row
  bool pending = false;  // the store has answered, or will, while nobody waits for it
  std::string Source, ActivityId;
  int PackId = 0;
  std::string Goods, Gifts;  // of the pack as it was sold: "101,50;102,10"
  FIELDS(UnfulfilledPayment, PaymentId, ProductId, TransactionId, Status, Receipt, UserData, pending, Source,
         ActivityId, PackId, Goods, Gifts)

  // Known only in the session that has prepared it.
  std::string priceUS;
  bool isTest = false;
};

class PaymentBook {
 public:
  using Record = std::shared_ptr<UnfulfilledPayment>;
  static constexpr std::string_view UNFULFILLED_PAYMENTS_KEY = "unfulfilled_payments";

  void Load();        // what can't be read is logged and left out
  void Save() const;  // into the preferences; the caller sees to the disk

  Record Find(const std::string& productId) const;
  std::vector<Record> All() const;
  void Put(const Record& record);     // in place of its product's
  void Remove(const Record& record);  // unless another has taken its place

  static bool WasDelivered(const std::string& transactionId);  // into the save that is loaded now
  void MarkDelivered(const Record& record);

 private:
  std::map<std::string, Record> records_;  // by product
};
