#pragma once
// PaymentBook is what the device remembers of payments: the open one of each product, and the last transactions whose
// goods are in the save. It lies in the preferences, which go to the disk in one step with the save.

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
  FIELDS(UnfulfilledPayment, PaymentId, ProductId, TransactionId, Status, Receipt, UserData, pending, Source,
         ActivityId, PackId)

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

  bool WasDelivered(const std::string& transactionId) const;
  void MarkDelivered(const Record& record);

 private:
  std::map<std::string, Record> records_;
  std::vector<std::string> delivered_;  // the oldest first
};
