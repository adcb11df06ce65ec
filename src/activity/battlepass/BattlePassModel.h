#pragma once
// BattlePassModel is one edition of the season pass. Tasks bring points, points reach levels, and each level has a
// reward for everybody and one for those who have bought the pass. README.md tells the whole course.
//   for (auto& edition : BattlePassEditions()) BattlePassModel::Of(edition).OpenWindow();

#include "activity/ActivityOf.h"
#include "activity/battlepass/BattlePassEdition.h"
#include "activity/battlepass/BattlePassTaskModel.h"
#include "activity/battlepass/BattlePassUtils.h"
#include "economy/Offered.h"

enum class BuyType { Copper, Golden, Ultimate };  // Copper: nothing is bought
enum class EndBuyOpenType { EndBuy, Receive };    // an ended pass is offered, or what it owes is listed

// Where a window was opened from, for the analytics.
namespace BattlePassSource {
inline constexpr int kUsual = 1, kBoard = 2, kShop = 2;
}

class BattlePassModel : public ActivityOf<StorageBattlePass> {
 public:
  using Config = BattlePass::BattlePassConfig;
  using Line = BattlePassUtils::Line;
  static constexpr int kEndBuyEnergy = 150;  // comes on top with a purchase after the end

  static BattlePassModel& Of(const BattlePassEdition& edition);
  static BattlePassModel& OfWindow(std::string_view path);  // throws std::out_of_range for one of no edition
  explicit BattlePassModel(const BattlePassEdition& edition);

  const BattlePassEdition& Edition() const { return edition_; }
  const BattlePassConfigManager& Tables() const { return tables_; }
  const Config& BattlePassActiveConfig() const;  // all zero while the tables have none
  BattlePassTaskModel& Tasks() { return tasks_; }

  // --- Playing ---
  bool IsJoined() const override { return Saved().isShowStart; }
  void Join() override;
  int Score() const { return Saved().activityScore; }
  void AddScore(int points);             // as long as the pass has its record
  void GetReward(int index, Line line);  // of the level at that place, if it can be claimed
  void CollectLoopReward();              // one box, if one is ready

  // --- Buying (BattlePassPurchases.cpp) ---
  static std::vector<ResData> PerksOf(const Config& config, BuyType tier);  // goods, and those of BattlePass::Perk
  bool IsPurchase() const { return Saved().isPurchase; }
  // Where nothing is sold, only an earlier buyer sees it.
  bool HasBuyersLine() const { return IsPurchase() || EditionHas(Service::Store); }
  bool IsLocalPurchasing() const;  // by the save alone: a pass is bought and hasn't ended
  bool IsOnSale() const;
  // A payment for the run waits for somebody's approval, or its answer is long in coming. Nothing more is sold for it
  // then.
  static bool AwaitsPayment(std::string_view activityId);
  void Sell(int shopId, Origin origin) const;  // begins a payment, or tells of the one that is under way
  bool CanShowUltimatePurchase() const;
  static bool IsSold(int shopId);     // the shop has that product, and the phone a store
  int GetShopId(BuyType tier) const;  // -1 when the tier has no product
  int EndBuyShopId() const;
  void CountOffer(int source);  // the tiers have been shown
  void OfferUpgrade();          // once a local day

  // --- After the end (BattlePassPurchases.cpp). These name their run, which may be an earlier one. ---
  void DeclineEndBuy(const std::string& activityId);
  void PayWhatIsLeft(const std::string& activityId);

  // --- For the debug panel (BattlePassDebugRows.cpp) ---
  void Clear() override;
  void AddDebugRows() override;

 private:
  bool IsReady() const override;
  void OnRunBegun() override;
  void OnTimesChanged(StorageBattlePass& pass) override;
  void OnSecond() override { tasks_.Refresh(); }

  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  void OnEntryTap(const ActivityInfo::Entry& entry) override;
  void AddShopCells(Node& parent) override;
  bool IsDue(const Popup& popup) const override;
  bool OpenPopup(const Popup& popup) override;
  bool OpenStart();
  std::optional<std::vector<ResData>> PrizesOf(const Poster& poster) const override;
  void AfterPoster(const Poster& poster, bool byButton) override;

  Delivery PurchaseSuccess(const Purchase& purchase) override;
  bool IsEndBuy(int shopId) const;
  bool IsUpgrade(int shopId) const { return shopId == BattlePassActiveConfig().UltimateShopId; }
  StorageBattlePass* PassOf(const Purchase& purchase) const;
  void DeliverTo(BattlePassModel& owner, StorageBattlePass& pass, int shopId);
  void PayGoods(const std::vector<ResData>& goods, BattlePassModel& owner) const;
  std::vector<ResData> Grant(StorageBattlePass& pass, int shopId) const;
  void TellOfPurchase();

  bool IsSettled(const StorageBattlePass& pass) const override;
  bool ShowEnd() override;
  void LeaveEnd();
  void Settle(StorageBattlePass& pass, std::vector<ResData> rewards = {});

  const BattlePassEdition& edition_;
  const BattlePassConfigManager& tables_;
  BattlePassTaskModel tasks_{*this};
  std::string endShown_;  // the run of which the end poster tells
};
