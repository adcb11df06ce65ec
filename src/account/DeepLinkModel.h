#pragma once
// DeepLinkModel claims the coupon of a link from the server, and pays it.
//   quillbarrow://open?route=coupon&couponId=WELCOME
// The link lasts over a restart until its coupon is paid or refused for good. README.md tells how it is paid only once.

#include "framework/OrderedMap.h"
#include "framework/Singleton.h"
#include "protocol/Protocol.h"

struct DeepLinkEvent;

struct CouponData {
  std::string id, title, desc;
  OrderedMap<int, int> Items;  // amounts by resource or item
};

class DeepLinkModel : public Object, public Singleton<DeepLinkModel> {
 public:
  void OnWorking(const DeepLinkEvent& link);
  void OnLoading() { isDue_ = true; }
  // After each loading and each link the server is asked once for each coupon, when the player is logged in.
  void TryClaimCoupon();

 private:
  void Claim(const std::string& id);
  void OnClaimed(const std::string& id, const Protocol::SClaimCoupon& reply);
  void OnRefused(const std::string& id, Protocol::ErrorCode error);
  void Forget(const std::string& id);
  static void GiveCoupon(const CouponData& coupon);

  std::string couponId_;              // of the last link, until that is settled
  std::vector<std::string> waiting_;  // ids that are asked for next, the last one first
  bool isDue_ = false, isAsking_ = false;
  bool isFromThisRun_ = false;  // and so the player is waiting for an answer
};
