// Coupons, which the staff enters as files. Each player can have each of them once.

#include "Service.h"
#include "framework/text/StringUtils.h"
#include "protocol/coupon.pb.h"

namespace {

// With "./" in it, one file would be many coupons.
bool IsCouponId(const std::string& id) {
  auto isPlain = [](unsigned char letter) { return std::isalnum(letter) || letter == '-' || letter == '_'; };
  return !id.empty() && std::ranges::all_of(id, isPlain);
}

struct EnteredCoupon {
  Coupon coupon;
  std::int64_t limit = INT64_MAX;
};

EnteredCoupon Read(const Json& entered) {
  auto coupon = Visit::AsMessage<Coupon>(entered);
  const auto isReadable = [](const Coupon::Reward& reward) {
    return StringUtils::ReadWhole<int>(reward.reward_type()) && std::in_range<int>(reward.reward_value());
  };
  if (std::ranges::none_of(coupon.rewards(), isReadable)) throw JsonError("the game can read none of its rewards");
  return {.coupon = std::move(coupon), .limit = entered["Limit"].Get<std::int64_t>(INT64_MAX)};
}

void TakeOne(Visit& visit, const EnteredCoupon& entered, const std::string& id) {
  if (const auto end = entered.coupon.expire(); end != 0 && std::cmp_less_equal(end, visit.now))
    throw Refusal{COUPON_EXPIRE_ERROR, "its time is over"};
  const auto claims = visit.db.Run("SELECT count(*) FROM coupon_claims WHERE coupon = ?", {id}).Get<std::int64_t>(0);
  if (claims >= entered.limit) throw Refusal{COUPON_NO_MORE_ERROR, "all of them are taken"};
  visit.db.Run("INSERT INTO coupon_claims VALUES (?, ?)", {id, visit.player});
}

// A player who claims it again gets the same answer, for the first may have been lost. The save knows what was paid.
void ClaimCoupon(Visit& visit, const CClaimCoupon& request, SClaimCoupon& reply) {
  auto& id = request.coupon_id();
  if (!IsCouponId(id) || std::ranges::count(visit.NamesIn("coupons"), id) == 0)
    throw Refusal{COUPON_NOT_EXISTS_ERROR, "there is no such coupon"};
  const auto entered = visit.Entered("coupons", id, &Read);
  if (!entered) throw Refusal{UNKNOWN_ERROR, "the coupon is damaged"};  // until the staff has mended it
  const bool isTheirs = static_cast<bool>(
      visit.db.Run("SELECT 1 FROM coupon_claims WHERE coupon = ? AND player = ?", {id, visit.player}));
  if (!isTheirs) TakeOne(visit, *entered, id);
  *reply.mutable_coupon() = entered->coupon;
  reply.mutable_coupon()->set_coupon_id(id);
}

}  // namespace

// The claim of a deleted player loses its name, and still counts against the limit.
void ServeCoupons(Service& service) {
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS coupon_claims (coupon TEXT NOT NULL,"
      " player INTEGER REFERENCES players ON DELETE SET NULL, UNIQUE (coupon, player))");
  service.On(&ClaimCoupon);
}
