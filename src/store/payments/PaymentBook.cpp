/*
 * Keeps one payment record per product in local storage, and apart from it a list of delivered
 * transactions inside the player's save. Changes to the records are stored at once, while the list
 * reaches the disk with the save, so the goods and the note that they were given stay together.
 */
#include "store/payments/PaymentBook.h"

#include "engine/core/Json.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

constexpr std::size_t kDeliveriesKept = 100;  // more than there are products, each of which may lack its confirmation

constexpr std::string_view kDelivered = "payments:delivered";  // transactions, the oldest first

auto& Notes() { return StorageManager::Instance().GetStorage<StorageCommon>().extensions; }

std::vector<std::string> Delivered() {
  std::vector<std::string> transactions;
  const auto note = Notes().Get(std::string(kDelivered));
  if (!note.empty()) Guarded(kDelivered, [&] { ReadJson(note, transactions); });
  return transactions;
}

}  // namespace

void PaymentBook::Load() {
  try {
    const auto text = Utils::ReadFromLocal(UNFULFILLED_PAYMENTS_KEY);
    if (!text.empty()) ReadJson(text, records_);
  } catch (const std::exception& error) {
    Log::Error("\"{0}\" can't be read: {1}", UNFULFILLED_PAYMENTS_KEY, error.what());
  }
  // Users of the records follow the pointers without a test, so empty entries are dropped here.
  std::erase_if(records_, [](auto& entry) { return !entry.second; });
}

void PaymentBook::Save() const { Utils::SaveToLocal(UNFULFILLED_PAYMENTS_KEY, WriteJson(records_)); }

PaymentBook::Record PaymentBook::Find(const std::string& productId) const {
  const auto found = records_.find(productId);
  return found == records_.end() ? nullptr : found->second;
}

std::vector<PaymentBook::Record> PaymentBook::All() const {
  std::vector<Record> all;
  for (auto& [product, record] : records_) all.push_back(record);
  return all;
}

void PaymentBook::Put(const Record& record) {
  records_[record->ProductId] = record;
  Save();
}

void PaymentBook::Remove(const Record& record) {
  // Records are compared by identity, so a late call for an old record can't erase a newer one of
  // the same product.
  if (Find(record->ProductId) != record) return;
  records_.erase(record->ProductId);
  Save();
}

bool PaymentBook::WasDelivered(const std::string& transactionId) {
  return std::ranges::count(Delivered(), transactionId) > 0;
}

void PaymentBook::MarkDelivered(const Record& record) {
  record->Status = PaymentStatus::DELIVERED;
  record->pending = false;
  auto delivered = Delivered();
  delivered.push_back(record->TransactionId);
  // The 101st transaction pushes out the oldest.
  if (delivered.size() > kDeliveriesKept) delivered.erase(delivered.begin());
  Notes().Set(std::string(kDelivered), WriteJson(delivered));
  Save();
}
