#pragma once
// LuckyBalloon decides whether a balloon comes and what it carries: if it can, a piece that makes a pair on the way to
// an open order. The player takes that for a video or for diamonds; now and then it is a parcel for money instead.
//   if (auto offer = LuckyBalloon::Instance().Check()) balloon->TryShow(*offer);

#include "config/tables/AdTables.h"
#include "economy/StoreHooks.h"
#include "engine/core/Json.h"
#include "framework/ResData.h"

struct BalloonOffer {
  std::vector<ResData> rewards;
  const AdConfigExtend::BalloonPack* pack = nullptr;  // of one for money
  static BalloonOffer Of(const AdConfigExtend::BalloonPack& pack);

  // Its rewards, as the subject of a video.
  Json AsSubject() const;
  static BalloonOffer OfSubject(const Json& subject);
};

class LuckyBalloon : public Singleton<LuckyBalloon> {
 public:
  // Once one may come, the wait for the next begins, also when there is nothing to offer. `isDebug` needs no leave.
  std::optional<BalloonOffer> Check(bool isDebug = false);

  std::optional<int> DiamondPrice() const;  // none while diamonds can't stand in for the video
  bool TakeForDiamonds(const BalloonOffer& offer);
  void Take(const BalloonOffer& offer);
  void Purchase(const AdConfigExtend::BalloonPack& pack);
  static std::vector<ResData> GoodsOf(int shopId);
  Delivery PurchaseSuccess(const ::Purchase& paid);  // also in a later session
  Event<> onTaken;

 private:
  bool CanShowUI();
  bool IsFreeOfferPossible() const;
};
