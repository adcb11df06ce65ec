// Coupons, which the staff enters as files. Each player can claim each of them once.

#include "Service.h"
#include "protocol/coupon.pb.h"

namespace {

// With "./" in it, one file would be many coupons.
bool IsCouponId(const std::string& id) {
  auto isPlain = [](unsigned char letter) { return std::isalnum(letter) || letter == '-' || letter == '_'; };
  return !id.empty() && std::ranges::all_of(id, isPlain);
}

void ClaimCoupon(Visit& visit, const CClaimCoupon& request, SClaimCoupon& reply) {
  auto& id = request.coupon_id();
  const auto entered = IsCouponId(id) ? visit.Entered("coupons", id) : Json();
  if (entered.IsNull()) throw Refusal{COUPON_NOT_EXISTS_ERROR, "there is no such coupon"};
  Coupon coupon;
  FromJson(entered, coupon);
  coupon.set_coupon_id(id);
  if (visit.db.Run("SELECT 1 FROM coupon_claims WHERE coupon = ? AND player = ?", {id, visit.player}))
    throw Refusal{COUPON_ALREADY_CLAIMED_ERROR, "the player has had it"};
  if (coupon.expire() != 0 && coupon.expire() <= static_cast<std::uint64_t>(visit.now))
    throw Refusal{COUPON_EXPIRE_ERROR, "its time is over"};
  const auto claims = visit.db.Run("SELECT count(*) FROM coupon_claims WHERE coupon = ?", {id}).Get<std::int64_t>(0);
  if (const auto limit = entered["Limit"].TryGet<std::int64_t>(); limit && claims >= *limit)
    throw Refusal{COUPON_NO_MORE_ERROR, "all of them are taken"};
  visit.db.Run("INSERT INTO coupon_claims VALUES (?, ?)", {id, visit.player});
  *reply.mutable_coupon() = coupon;
}

}  // namespace

// The claim of a deleted player loses its name, and still counts against the limit.
void ServeCoupons(Service& service) {
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS coupon_claims (coupon TEXT NOT NULL,"
      " player INTEGER REFERENCES players ON DELETE SET NULL, UNIQUE (coupon, player))");
  service.On(&ClaimCoupon);
}
