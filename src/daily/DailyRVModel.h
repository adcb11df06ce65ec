#pragma once
// DailyRVModel runs the video shop: each of the player's days brings a list of gifts, which are taken in their order,
// each for a video, for diamonds, coins or money, or for nothing. Which list comes depends on the level, and on a tier
// that follows what the player has bought.
//   if (model.IsRVShopOpen()) model.TakeOffer();

#include "config/tables/AdTables.h"
#include "economy/StoreHooks.h"
#include "engine/core/Json.h"
#include "framework/ResData.h"
#include "sdk/storage/StorageAd.h"

class DailyRVModel : public Singleton<DailyRVModel> {
 public:
  using Entry = AdConfigExtend::RVshopResource;
  enum ConsumeType { Video = 1, Diamonds, Free, Money, Coins };

  // --- The day's list ---

  static bool IsUnLock();                                            // the shop may stand in the order strip
  bool IsRVShopInCd() const { return record_.curRVShopListID > 0; }  // there is a list, finished or not
  bool IsRVShopOpen();
  std::vector<const Entry*> GetCurRVShopList();
  int CurRvShopElementIdx() const { return record_.curRVShopListIndex; }
  std::int64_t ListOpenedAt() const { return record_.rVShopOpenTime; }  // tells one day's list from another's
  std::string GetCurRVShopListRestTimeString() const;                   // until the player's midnight

  void LevelPassed4RVShop();  // an order was handed in: that begins the very first list
  void UpdateRVShopState();   // begins the next one after midnight
  void RefreshRVShopList();
  bool Time2PopUpRVShop();  // true once in every cool-down, at home

  // --- Taking ---

  // Asks for the price of the entry on offer, and pays its rewards when that is given.
  void TakeOffer();
  bool IsTaking() const { return isTaking_; }  // its video plays, or its rewards are shown
  void EndTake();                              // a return to login ends it too
  void PayVideoLate(const Json& subject);
  std::vector<ResData> GoodsOf(int shopId);
  Delivery PurchaseSuccess(const Purchase& paid);
  static ResData PriceOf(const Entry& entry);  // nothing unless it costs diamonds or coins

  Event<> onTakeEnded;  // the rewards have been shown, or the video was skipped

 private:
  // An entry with its place in one day's list. A video or a payment may outlast that list.
  struct Offer {
    const Entry* entry = nullptr;
    int index = 0;
    std::int64_t listOpenedAt = 0;
  };
  static StorageAdData& Record();
  Offer OnOffer();  // without an entry when the shop isn't open
  const Entry* SoldAs(int shopId);
  const AdConfigExtend::RVshopList* GetRvShopList();
  const AdConfigExtend::RvShopPriceRules* MatchPriceRules();
  void TakeForAVideo(const Offer& offer);
  void TakeForItsPrice(const Offer& offer);
  void RVShopFinishItem(const Offer& offer);
  void Grant(const Offer& offer);

  StorageAdData& record_ = Record();
  bool isTaking_ = false;
};
