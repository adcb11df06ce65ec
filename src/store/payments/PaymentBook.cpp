#include "store/payments/PaymentBook.h"

#include "engine/core/Json.h"
#include "sdk/Utils.h"

namespace {

constexpr std::string_view kDeliveredKey = "delivered_transactions";
constexpr std::size_t kTransactionsKept = 32;

template <class T> void Read(std::string_view key, T& value) {
  try {
    if (const auto text = Utils::ReadFromLocal(key); !text.empty()) ReadJson(text, value);
  } catch (const std::exception& error) {
    Log::Error("\"{0}\" can't be read: {1}", key, error.what());
  }
}

}  // namespace

void PaymentBook::Load() {
  Read(UNFULFILLED_PAYMENTS_KEY, records_);
  Read(kDeliveredKey, delivered_);
  std::erase_if(records_, [](auto& entry) { return !entry.second; });
}

void PaymentBook::Save() const {
  Utils::SaveToLocal(UNFULFILLED_PAYMENTS_KEY, WriteJson(records_));
  Utils::SaveToLocal(kDeliveredKey, WriteJson(delivered_));
}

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
  if (Find(record->ProductId) != record) return;
  records_.erase(record->ProductId);
  Save();
}

bool PaymentBook::WasDelivered(const std::string& transactionId) const {
  const auto isIt = [&](const Record& record) {
    return record->TransactionId == transactionId && record->Status == PaymentStatus::DELIVERED;
  };
  return std::ranges::count(delivered_, transactionId) > 0 || std::ranges::any_of(All(), isIt);
}

void PaymentBook::MarkDelivered(const Record& record) {
  record->Status = PaymentStatus::DELIVERED;
  record->pending = false;
  delivered_.push_back(record->TransactionId);
  if (delivered_.size() > kTransactionsKept) delivered_.erase(delivered_.begin());
  Save();
}
