#pragma once
// SummerWatermelonModel is the watermelon summer. Every order brings melon seeds for the event's own board. Each new
// size of melon pays once, and merges drop cool treats, a second line, and items of energy and diamonds. What is left
// of those on the board is paid after the end. A book collects both lines, and there is one parcel to buy.

#include "activity/kit/BoardActivity.h"
#include "activity/kit/LooseGifts.h"
#include "activity/watermelon/SummerWatermelonThreeConfigManager.h"
#include "sdk/storage/StorageSummerWatermelonTwo.h"

struct CellChange;

enum class MelonLine { Main, Second };
enum class SummerWatermelonTwoGiftStatus { Lock, HaveBuy, Finish };

class SummerWatermelonModel : public BoardActivity<StorageSummerWatermelonTwo>,
                              public Singleton<SummerWatermelonModel> {
 public:
  using Record = StorageSummerWatermelonTwo;
  using Package = SummerWatermelonThree::SummerWatermelonThreePackageConfig;
  using GiftStatus = SummerWatermelonTwoGiftStatus;
  static constexpr MelonLine kLines[] = {MelonLine::Main, MelonLine::Second};

  // What an item has won by coming onto the board. It is paid.
  struct Find {
    bool isNewLevel = false;
    std::vector<ResData> rewards = {};
  };

  SummerWatermelonModel();

  int LineId() const override { return GetLineId(MelonLine::Main); }
  static int GetLineId(MelonLine line);
  static const MergeConfigManager::Items& ItemsOf(MelonLine line);  // by level
  std::vector<int> Waiting() const override;                        // drops that found no room come first
  bool IsJoined() const override { return Saved().isStart; }        // has seen the poster; orders count before that too
  bool IsListening() const override { return IsRunning(); }

  // --- Orders and board ---
  static ResData GetOrderRewardCardId(const StorageOrderItem& order);  // its melons; a count of 0 for none
  Find OnNewItem(int item);
  void DropMergeRewards(int cell, int made);

  // --- The book: SummerWatermelonBook.cpp ---
  static Progress GetLineUnLockProgress(MelonLine line);  // how many of its items the player has had
  static Progress GetIllustratedProgress();               // of both lines
  static bool CanClaimItem(int item);
  static std::vector<ResData> LineRewards(MelonLine line);
  static std::vector<ResData> BookRewards();
  bool IsLineClaimed(MelonLine line) const;
  bool ShowIllRed() const;
  std::optional<ResData> ClaimItem(int item);  // pays its reward; none when that can't be claimed
  void CheckFinishRewards();                   // pays and shows what full lines and the full book have earned

  // --- The parcel: SummerWatermelonGift.cpp ---
  const Package* GetCurrentPackage() const;  // none while the event doesn't run
  bool OffersPackage() const;
  GiftStatus GetGiftStatus() const { return static_cast<GiftStatus>(Saved().giftStatus()); }
  bool OpenGiftPopup() const;
  void PurchasePackage();
  void TakeFreeGift();
  std::vector<ResData> LooseGift(const Record& record) const;  // nobody fetched it, and the run is over

 private:
  static bool IsOfSecondLine(int item);
  std::vector<ResData> PayFirstTimeReward(int item);
  void CountRewardsOnBoard(const CellChange* change);
  bool HasBoard(const Record& record) const;
  std::vector<ResData> Leftovers() const;

  bool CanClaimTargetLineReward(MelonLine line) const;
  bool CanClaimBookReward() const;
  void ResetIllustrated();

  void DropNext() override;
  void OnPeriodBegun(Record& record) override;
  void FillCard(const StorageOrderItem& order, OrderCardInfo& card) const override;
  void OnOrderDone(const StorageOrderItem& order, OrderStep step, const Vec3& from) override;
  std::optional<PackGoods> PackOf(int shopId, const Origin&) const override;
  Delivery PurchaseSuccess(const Purchase& purchase) override;

  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  void OnEntryTap(const ActivityInfo::Entry& entry) override;
  bool OpenPopup(const Popup& popup) override;
  void OnPosterSeen(const Poster& poster) override;
  std::optional<std::vector<ResData>> PrizesOf(const Poster& poster) const override;
  void AfterPoster(const Poster& poster, bool byButton) override;

  void OnPhase(Phase before, Phase now) override;
  bool ShowEnd() override;
  std::vector<ResData> Owed(const Record& record) const override;
  void OnOwedPaid(Record& record) override;
  bool IsSettled(const Record& record) const override;

  void Clear() override;
  void AddDebugRows() override;

  const LooseGifts gifts_{Guid()};
};
