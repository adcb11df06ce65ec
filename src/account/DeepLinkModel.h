#pragma once
// DeepLinkModel claims the coupon of a link from the server, and pays it.
//   quillbarrow://open?route=coupon&couponId=WELCOME
// The link lasts over a restart until the server has paid it or refused it for good.

#include "framework/OrderedMap.h"
#include "framework/Singleton.h"
#include "protocol/Protocol.h"

struct APIError;
struct DeepLinkEvent;

struct CouponData {
  std::string id, title, desc;
  OrderedMap<int, int> Items;  // amounts by resource or item
};

class DeepLinkModel : public Object, public Singleton<DeepLinkModel> {
 public:
  void OnWorking(const DeepLinkEvent& link);
  void OnLoading() { isDue_ = true; }
  // The server is asked once after each loading and each link, when the player is logged in.
  void TryClaimCoupon();

 private:
  void OnClaimed(const std::string& id, const Protocol::SClaimCoupon& reply);
  void OnRefused(const std::string& id, const APIError& error);
  void Forget(const std::string& id);
  static void GiveCoupon(const CouponData& coupon);

  std::string couponId_;  // that waits to be claimed
  bool isDue_ = false, isAsking_ = false;
  bool isFromThisRun_ = false;  // and so the player is waiting for an answer
};
