/*
 * Carries a purchase from the server's preparation through the store to the save, then closes it
 * with both. PurchaseProduct sets the attempt, the server's reply puts its record in the book, and
 * the store's receipt lands in paid_ during a poll, from where Update hands it to the buyer. The
 * store is sent a confirmation only after the save has reached the disk, and closing with the
 * server is tried again each minute. The transactions noted in the save decide what in paid_ is
 * still owed, so a repeated receipt doesn't bring the goods twice.
 */
#include "store/payments/IAPManager.h"

#include <charconv>

#include "config/ad/UserGroupManager.h"
#include "engine/io/Preferences.h"
#include "framework/helpers/CommonUtils.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "net/BIManager.h"
#include "net/NetHooks.h"
#include "net/ThirdPartyTracking.h"
#include "platform/OutsideServices.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/payment.pb.h"
#include "sdk/SDKEvents.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "store/payments/IAPUtils.h"

namespace {

using Reason = PurchaseFailureReason;
using Step = Protocol::BiEventCommon;

constexpr double kInitInterval = 5, kCheckInterval = 60;  // seconds

void Report(Step::IapStep step, const UnfulfilledPayment& payment, std::string_view data = {}) {
  Step::IapDetail detail;
  detail.set_iap_step(step);
  detail.set_product_id(payment.ProductId);
  detail.set_payment_id(payment.PaymentId);
  detail.set_transaction_id(payment.TransactionId);
  detail.set_data(std::string(data));
  BIManager::Instance().SendCommonEvent(detail);
}

// This relies on the order of PaymentStatus: whatever is below DELIVERED still owes the goods.
bool IsOpen(const UnfulfilledPayment& payment) { return payment.Status < PaymentStatus::DELIVERED; }

}  // namespace

void IAPManager::InitImmediately() {
  billing_ = OutsideServices::Instance().billing;
  // The book is loaded even without a store, so HasOpenPayment can still answer from it. The
  // timers below need the store.
  book_.Load();
  if (!billing_) return;
  Every(kInitInterval, &IAPManager::TryInit, kInitInterval);
  Every(1, &IAPManager::TellOfWaiting);
  Every(kCheckInterval, &IAPManager::CloseDelivered, kCheckInterval);
}

// What the store tells is only noted inside its call, and acted on here.
void IAPManager::Update() {
  if (!billing_) return;
  // Comparing the sizes shows whether the poll brought a receipt. One for goods that were
  // delivered earlier is then confirmed now, and doesn't wait for the minute timer.
  const auto told = paid_.size();
  billing_->Poll(*this);
  if (paid_.size() > told) ConfirmSaved();
  if (!attempt_) return;
  const auto product = attempt_->payment->ProductId;
  // The book holds this very record only once OnPrepared has put it there. Until then the attempt
  // fails when its 30 seconds are over; afterwards it stays, because the store may still answer.
  const bool isWithTheStore = book_.Find(product) == attempt_->payment;
  if (const auto payment = Paid(product)) {
    // The attempt is cleared before the buyer is called. Otherwise a purchase started from onEnd
    // would be refused as a duplicate.
    const auto buyer = std::exchange(attempt_, {})->buyer;
    Complete(payment, buyer);
  } else if (!isWithTheStore && !IsPurchaseInProgress()) {
    Fail(Reason::ProductUnavailable);  // the server is too slow
  }
}

// --- The store ---

void IAPManager::Init(Billing::Catalogue catalogue) {
  if (!billing_ || isInitialized_) return;
  catalogue_ = std::move(catalogue);
  const auto count = [this](EProductType type) { return std::ranges::count(catalogue_, type, &Billing::Ware::type); };
  isInitializing_ = true;
  if (count(EProductType::CONSUMABLE) > 0) billing_->Init(catalogue_);
  Report(Step::IAP_STEP_INITIALIZE, {},
         Format("consumableProductIdsCount = {0} nonconsumableProductIdsCount = {1}",
                {count(EProductType::CONSUMABLE), count(EProductType::NONCONSUMABLE)}));
}

void IAPManager::TryInit() {
  // Init takes its list by value, so handing it catalogue_ itself passes a copy that is then moved
  // back.
  if (!catalogue_.empty() && !isInitializing_ && Device::Get().reachability != Reachability::None) Init(catalogue_);
}

void IAPManager::OnInitialized(std::vector<Billing::Product> products) {
  isInitializing_ = false;
  isInitialized_ = true;
  products_ = std::move(products);
  if (!products_.empty()) IAPUtils::Instance().TakeCurrencyOf(products_.front());
  EventBus::Send(IAPInitialized{});
  Report(Step::IAP_STEP_INITIALIZE_SUCCESS, {});
}

void IAPManager::OnInitializeFailed(InitializationFailureReason reason) {
  // Clearing the flag lets TryInit ask again at its next turn.
  isInitializing_ = false;
  Report(Step::IAP_STEP_INITIALIZE_FAILURE, {}, EnumName(reason));
}

// The pointer leads into products_ and is good only until OnInitialized replaces that list. An
// unknown product gives null.
const Billing::Product* IAPManager::GetProduct(const std::string& productId) const {
  const auto found = std::ranges::find(products_, productId, &Billing::Product::id);
  return found == products_.end() ? nullptr : &*found;
}

// The type comes from the catalogue, not from the store's answer, so it is known before the store
// has started.
EProductType IAPManager::GetProductTypeByProductId(const std::string& productId) const {
  const auto found = std::ranges::find(catalogue_, productId, &Billing::Ware::id);
  return found == catalogue_.end() ? EProductType::UNKNOWN : found->type;
}

// --- Buying ---

void IAPManager::PurchaseProduct(UnfulfilledPayment order, Buyer buyer) {
  Report(Step::IAP_STEP_START, order);
  // This holds order and buyer by reference, so it may only be used before they are moved into the
  // attempt below.
  const auto refuse = [&](Reason reason) { buyer.onEnd(order, {PurchaseResult::Failed, reason}); };
  if (!isInitialized_) return refuse(Reason::PurchasingUnavailable);
  if (IsPurchaseInProgress()) return refuse(Reason::DuplicateTransaction);
  // What is paid comes before the product lookup, so its goods arrive even if the store no longer
  // sells the product.
  if (CompleteUnfulfilledPayment(order.ProductId, buyer)) return;
  auto* product = GetProduct(order.ProductId);
  if (!product || !product->availableToPurchase) return refuse(Reason::ProductUnavailable);

  const auto earlier = book_.Find(order.ProductId);
  const auto payment = std::make_shared<UnfulfilledPayment>(std::move(order));
  // An attempt begun at game time 100 stops blocking other purchases at 130.
  attempt_ = Attempt{.payment = payment, .buyer = std::move(buyer), .overdueAt = Clock::Time() + kPatience};
  if (!earlier || IsOpen(*earlier)) return Prepare(payment);

  // The new record would take the place of one that the server still waits for.
  if (!ConfirmSaved()) return Fail(Reason::ExistingPurchasePending);
  Fulfill(earlier, [this, payment](bool isClosed) {
    // The answer may come after this attempt has failed or given way to another. Records are
    // compared by identity, so a second try for the same product isn't mistaken for the first.
    if (!IsAttempt(payment)) return;
    if (isClosed)
      Prepare(payment);
    else
      Fail(Reason::ProductUnavailable);
  });
}

void IAPManager::Prepare(const Record& payment) {
  Protocol::CPreparePayment request;
  request.set_product_id(payment->ProductId);
  // A reply for an attempt that is no longer current is dropped before anything reaches the book
  // or the store, so nothing is charged for it.
  const auto onReply = [this, payment](const Protocol::SPreparePayment& reply) {
    if (IsAttempt(payment)) OnPrepared(payment, reply.payment());
  };
  const auto onError = [this, payment](const APIError& error) {
    Log::Warning("the payment of {0} can't be prepared: {1}", payment->ProductId, error.Name());
    Report(Step::IAP_STEP_PREPARE, *payment, error.message);
    if (IsAttempt(payment)) Fail(Reason::ProductUnavailable);
  };
  APIManager::Instance().Send(request, {this, onReply}, {this, onError});
}

void IAPManager::OnPrepared(const Record& payment, const Protocol::Payment& prepared) {
  // This is checked before the record enters the book, so failing here leaves the product's
  // earlier record untouched.
  if (!billing_->TakesRealMoney() && !prepared.is_test()) {
    Log::Error("the server expects real money for {0}, and this store takes none", payment->ProductId);
    return Fail(Reason::PurchasingUnavailable);
  }
  payment->PaymentId = prepared.payment_id();
  payment->priceUS = prepared.price_u_s();
  payment->isTest = prepared.is_test();
  // The earlier record has to be fetched before Put, which overwrites the product's only place in
  // the book.
  attempt_->replaced = book_.Find(payment->ProductId);
  book_.Put(payment);
  Preferences::Flush();  // the payment may outlast the game
  Report(Step::IAP_STEP_PREPARE, *payment, "success");
  // Buying comes after the record is stored, because ProcessPurchase finds the payment by its
  // product in the book.
  billing_->Buy(payment->ProductId);
  Report(Step::IAP_STEP_INITIATE, *payment);
}

// Needs a current attempt. It is cleared first, so onEnd may start another purchase. If the server
// hadn't prepared the payment yet, the book doesn't hold it and Remove does nothing.
void IAPManager::Fail(Reason reason) {
  const auto attempt = *std::exchange(attempt_, {});
  book_.Remove(attempt.payment);
  if (attempt.replaced) {
    book_.Put(attempt.replaced);
    Preferences::Flush();  // it may outlast the game too
  }
  attempt.buyer.onEnd(*attempt.payment, {PurchaseResult::Failed, reason});
}

void IAPManager::ProcessPurchase(const Billing::Receipt& receipt) {
  const UnfulfilledPayment told{
      .ProductId = receipt.productId, .TransactionId = receipt.transactionId, .Receipt = receipt.payload};
  Report(Step::IAP_STEP_CALLBACK, told, told.Receipt);
  if (told.TransactionId.empty() || told.Receipt.empty())
    return OnPurchaseFailed(told.ProductId, Reason::Unknown, "the receipt is empty");
  // The store may tell of a transaction again while it is unconfirmed; one entry in paid_ is
  // enough.
  if (std::ranges::count(paid_, told.TransactionId, &UnfulfilledPayment::TransactionId) > 0) return;

  // A receipt that fits no record is delivered all the same, by its product alone.
  const bool isDelivered = PaymentBook::WasDelivered(told.TransactionId);
  auto payment = book_.Find(told.ProductId);
  // A record without a transaction takes the first receipt for its product, say A. In a later
  // session A fits again by its equal id, while B gets a record of its own and leaves A's alone. A
  // transaction delivered before can't claim a record that still waits for its receipt.
  const bool isNew = payment && payment->TransactionId.empty() && !isDelivered;
  const bool fits = isNew || (payment && payment->TransactionId == told.TransactionId);
  if (!fits) payment = std::make_shared<UnfulfilledPayment>(told);
  // Delivered ones are listed too, since ConfirmSaved confirms to the store only what it finds
  // here.
  paid_.push_back(payment);
  if (isDelivered) return;
  payment->TransactionId = told.TransactionId;
  payment->Receipt = told.Receipt;
  // Without an attempt for this product nobody is waiting for the goods, so the payment is marked
  // to be picked up later.
  payment->pending = !IsAttemptOf(told.ProductId);
  book_.Save();
  SetOwned(told.ProductId, true);
  if (!payment->pending) return;
  Report(Step::IAP_STEP_CALLBACK, told,
         attempt_
             ? Format("purchasingProductId:{0} not equal productId:{1}", {attempt_->payment->ProductId, told.ProductId})
             : "purchase_not_in_progress");
}

void IAPManager::OnDeferred(const std::string& productId) {
  Log::Note("the payment of {0} waits for approval", productId);
  if (!IsAttemptOf(productId)) return;
  const auto attempt = *std::exchange(attempt_, {});
  // The attempt ends, but its record stays in the book for the receipt that may follow. The mark
  // keeps HasOpenPayment true after the store has started.
  attempt.payment->pending = true;
  book_.Save();
  Preferences::Flush();
  attempt.buyer.onEnd(*attempt.payment, {PurchaseResult::Deferred});
}

void IAPManager::OnPurchaseFailed(const std::string& productId, Reason reason, const std::string& description) {
  const auto line = Format("OnPurchaseFailed product = {0} reason = {1} description = {2}",
                           {productId, EnumName(reason), description});
  Log::Note("{0}", line);
  Report(Step::IAP_STEP_FAILURE, {.ProductId = productId},
         std::string(EnumName(reason)) + (reason == Reason::Unknown ? line : ""));
  // The store may have missed a confirmation. Only one that it was given before is repeated.
  if (reason == Reason::DuplicateTransaction && confirmed_.contains(productId)) {
    billing_->Confirm(confirmed_[productId]);
    Report(Step::IAP_STEP_FAILURE, {.ProductId = productId}, "duplicate_transaction_not_owned_confirm");
  }
  if (IsAttemptOf(productId)) {
    // If a receipt is waiting, the failure doesn't end the attempt, and Update completes it with
    // what was paid.
    if (!Paid(productId)) Fail(reason);
  } else if (const auto declined = book_.Find(productId); declined && declined->TransactionId.empty()) {
    book_.Remove(declined);
  }
}

// --- What is paid ---

// Asked anew each time, since another save may have come, with the goods or without them.
std::vector<IAPManager::Record> IAPManager::Undelivered() const {
  // This filters a copy. paid_ keeps the delivered ones until ConfirmSaved has dealt with them.
  auto waiting = paid_;
  std::erase_if(waiting, [](const Record& payment) { return PaymentBook::WasDelivered(payment->TransactionId); });
  return waiting;
}

IAPManager::Record IAPManager::Paid(const std::string& productId) const {
  const auto waiting = Undelivered();
  const auto found = std::ranges::find(waiting, productId, &UnfulfilledPayment::ProductId);
  return found == waiting.end() ? nullptr : *found;
}

bool IAPManager::IsProductAlreadyOwned(const std::string& productId) const { return Paid(productId) != nullptr; }

bool IAPManager::CompleteUnfulfilledPayment(const std::string& productId, const Buyer& buyer) {
  const auto payment = Paid(productId);
  if (!payment || IsPurchaseInProgress()) return false;
  Complete(payment, buyer);
  return true;
}

bool IAPManager::HasOpenPayment(std::string_view activityId) const {
  if (attempt_ && attempt_->payment->ActivityId == activityId) return true;
  // A record of an earlier session is given up once the store has started without a receipt for it.
  return std::ranges::any_of(book_.All(), [&](const Record& payment) {
    return payment->ActivityId == activityId && IsOpen(*payment) && (payment->pending || !isInitialized_);
  });
}

// Goods, revenue and the mark of delivery reach the disk in one write. No frame may pass in here.
void IAPManager::Complete(const Record& payment, const Buyer& buyer) {
  // When the goods can't be given yet, nothing is counted or marked. The payment stays in paid_,
  // is announced every second, and can be completed by a later call.
  if (buyer.deliver(*payment) == Delivery::Pending) {
    payment->pending = true;
    book_.Save();
    return buyer.onEnd(*payment, {PurchaseResult::Postponed});
  }
  CountRevenue(*payment);
  // The mark has to precede ConfirmSaved, which writes the save only when it finds something
  // delivered in paid_. If the write fails, the record stays marked and CloseDelivered tries
  // again.
  book_.MarkDelivered(payment);
  if (ConfirmSaved()) Fulfill(payment);
  storageChanges.uploadNow = true;
  buyer.onEnd(*payment, {PurchaseResult::Delivered});
  TellTrackers(*payment);
}

void IAPManager::CountRevenue(const UnfulfilledPayment& payment) const {
  const auto ware = std::ranges::find(catalogue_, payment.ProductId, &Billing::Ware::id);
  const float listed = ware == catalogue_.end() ? 0 : ware->dollars;
  float dollars = listed;
  // from_chars leaves the listed price in place when the text holds no number. "4.99" gives 499
  // cents, an empty text the catalogue's price, and "nan" or "-1" is put back to that price below.
  std::from_chars(payment.priceUS.data(), payment.priceUS.data() + payment.priceUS.size(), dollars);
  if (!std::isfinite(dollars) || dollars < 0) dollars = listed;
  // Rounding matters, since a price such as 4.99 has no exact float and cutting off could lose a
  // cent.
  const auto cents = static_cast<std::uint64_t>(std::nearbyint(dollars * 100));

  auto& common = StorageManager::Instance().GetStorage<StorageCommon>();
  common.revenueUSDCents += cents;
  common.activeData.activeRevenueUSDCents += cents;
  common.lastRevenueTime = Clock::UtcMs();
  ++common.revenueCount;
  // The groups are told last, when the new totals are in place.
  UserGroupManager::Instance().OnRevenueCounted();
}

void IAPManager::TellTrackers(const UnfulfilledPayment& payment) const {
  auto* product = GetProduct(payment.ProductId);
  // Price and currency come from the store's product, so without one no tracker is told.
  if (!product) return;
  const bool isTest = payment.isTest || !billing_->TakesRealMoney();
  const Json purchase = Json::Object{{"price", product->localizedPrice},
                                     {"currency", product->isoCurrencyCode},
                                     {"transactionId", payment.TransactionId},
                                     {"isTest", isTest},
                                     {"productId", product->id}};
  auto& trackers = NetHooks::Instance().trackers;
  trackers.adjust("purchase", purchase);
  trackers.firebase("purchase", purchase);
  // Test payments reach the two trackers above with their mark, but are kept out of logPurchase.
  if (!isTest)
    trackers.logPurchase(product->localizedPrice, product->isoCurrencyCode,
                         Json::Object{{"transactionId", payment.TransactionId}, {"productId", product->id}});
  ThirdPartyTracking::Instance().ThirdPartyTrack(product->id);
}

// False while the disk doesn't take the save.
bool IAPManager::ConfirmSaved() {
  const auto waiting = Undelivered();
  // Equal sizes mean that nothing delivered awaits confirmation, so no write is needed. With three
  // receipts of which one is delivered, it is 2 against 3: the save is written and that one is
  // confirmed.
  if (waiting.size() == paid_.size()) return true;
  // A failed write leaves paid_ as it was, so the next call finds the same payments and tries
  // again.
  if (!StorageManager::Instance().SaveToLocal(true)) return false;
  for (auto& payment : std::exchange(paid_, waiting)) {
    if (std::ranges::count(waiting, payment) > 0) continue;
    billing_->Confirm(payment->TransactionId);
    confirmed_[payment->ProductId] = payment->TransactionId;
    // A consumable is used up once confirmed, so its receipt no longer counts as owned. Other
    // types keep theirs.
    if (GetProductTypeByProductId(payment->ProductId) == EProductType::CONSUMABLE) SetOwned(payment->ProductId, false);
  }
  return true;
}

void IAPManager::Fulfill(const Record& payment, Callback<void(bool)> done) {
  // Without a payment id there is nothing to close with the server, as for a record made from a
  // receipt alone.
  if (payment->PaymentId.empty()) {
    book_.Remove(payment);
    return done(true);
  }
  Protocol::CFulfillPayment request;
  request.set_payment_id(payment->PaymentId);
  const auto finish = [this, payment, done](bool isClosed, std::string_view answer) {
    Report(Step::IAP_STEP_FULFILL, *payment, answer);
    if (isClosed) book_.Remove(payment);
    done(isClosed);
  };
  const auto onError = [finish](const APIError& error) {
    // The server may have closed the payment while its reply got lost, so this error counts as
    // success. After other errors, except an unknown payment, the record stays for CloseDelivered.
    if (error.code == Protocol::PAYMENT_ALREADY_FULFILLED_ERROR) return finish(true, "success");
    // Asking again about a payment that the server doesn't know would never end.
    finish(error.code == Protocol::PAYMENT_NOT_EXISTS_ERROR, error.message);
  };
  APIManager::Instance().Send(request, {this, [finish] { finish(true, "success"); }}, {this, onError});
}

void IAPManager::TellOfWaiting() {
  // The loop runs over its own list, so a listener may complete a payment during the event.
  for (auto& payment : Undelivered()) EventBus::Send(UnfulfilledPaymentPending{payment});
}

void IAPManager::CloseDelivered() {
  // The save comes first here as well, so the server isn't asked to close a delivery that could
  // still be lost.
  if (!ConfirmSaved() || !AccountManager::Instance().HasLogin()) return;
  for (auto& payment : book_.All())
    if (!IsOpen(*payment)) Fulfill(payment);
}

// --- What the store has a receipt of ---

void IAPManager::SetOwned(const std::string& productId, bool isOwned) {
  for (auto& product : products_)
    if (product.id == productId) product.hasReceipt = isOwned;
}

bool IAPManager::HasOwnedProduct(const std::string& productId) const {
  auto* product = GetProduct(productId);
  return product && product->hasReceipt;
}

std::map<std::string, EProductType> IAPManager::GetOwnedProducts() const {
  std::map<std::string, EProductType> owned;
  for (auto& product : products_)
    if (product.hasReceipt) owned[product.id] = GetProductTypeByProductId(product.id);
  return owned;
}

std::string IAPManager::GetOwnedProductsFormatString() const {
  std::string lines;
  for (auto& [id, type] : GetOwnedProducts()) lines += Format("{0} : {1}\n", {id, EnumName(type)});
  return lines;
}

void IAPManager::RestorePurchases(Callback<void(std::vector<std::string>)> done) {
  // The list is made now and handed over a frame later, so done doesn't run inside this call.
  std::vector<std::string> lasting;
  for (auto& [id, type] : GetOwnedProducts())
    if (type == EProductType::NONCONSUMABLE || type == EProductType::SUBSCRIPTION) lasting.push_back(id);
  Run(CommonUtils::DelayWorkFrame(1, [done, lasting] { done(lasting); }));
}
