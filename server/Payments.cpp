// Payments: the game opens one before it goes to the phone's store, and closes it when the goods are delivered. No
// message carries a receipt, so this server can't check one, and calls every payment a test.

#include "Service.h"
#include "protocol/payment.pb.h"

namespace {

constexpr std::size_t kLongestProductId = 255;

// Fills in all but the status, which FulfillPayment sets afterwards. A product without a readable
// file from the staff gets an empty price, and the payment goes on.
void Describe(const Visit& visit, const std::string& id, const std::string& product, Payment& payment) {
  payment.set_payment_id(id);
  payment.set_player_id(visit.player);
  payment.set_product_id(product);
  const auto readPrice = [](const Json& entered) { return entered["PriceUS"].Get<std::string>(); };
  payment.set_price_u_s(visit.Entered("products", product, readPrice).value_or(""));
  payment.set_is_test(true);
}

void PreparePayment(Visit& visit, const CPreparePayment& request, SPreparePayment& reply) {
  auto& product = request.product_id();
  if (product.empty() || product.size() > kLongestProductId) throw Refusal{PARAMETER_ERROR, "that is no product"};
  // The database makes the id from 12 random bytes, which gives 24 hex digits, and RETURNING hands
  // it back without a second query.
  const auto opened = visit.db.Run(
      "INSERT INTO payments (id, player, product, prepared_at) VALUES (lower(hex(randomblob(12))), ?, ?, ?)"
      " RETURNING id",
      {visit.player, product, visit.now});
  Describe(visit, opened.Get<std::string>(0), product, *reply.mutable_payment());
}

void FulfillPayment(Visit& visit, const CFulfillPayment& request, SFulfillPayment& reply) {
  auto& id = request.payment_id();
  // The player is part of the condition, so another player's payment looks like one that doesn't
  // exist. The second column is 0 while fulfilled_at is null and 1 afterwards.
  const auto known = visit.db.Run("SELECT product, fulfilled_at IS NOT NULL FROM payments WHERE id = ? AND player = ?",
                                  {id, visit.player});
  if (!known) throw Refusal{PAYMENT_NOT_EXISTS_ERROR, "the player has no such payment"};
  if (known.Get<int>(1) != 0) throw Refusal{PAYMENT_ALREADY_FULFILLED_ERROR, "the payment is fulfilled already"};
  // From here on the check above refuses the same id, so a payment is fulfilled once. Handle runs
  // both statements in one transaction, so nothing comes between them.
  visit.db.Run("UPDATE payments SET fulfilled_at = ? WHERE id = ?", {visit.now, id});
  Describe(visit, id, known.Get<std::string>(0), *reply.mutable_payment());
  reply.mutable_payment()->set_status(Payment::FULFILLED);
}

}  // namespace

void ServePayments(Service& service) {
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS payments (id TEXT PRIMARY KEY, player INTEGER NOT NULL REFERENCES players ON DELETE"
      " CASCADE, product TEXT NOT NULL, prepared_at INTEGER NOT NULL, fulfilled_at INTEGER)");
  service.On(&PreparePayment);
  service.On(&FulfillPayment);
}
