#pragma once
// PigBankModel drops diamonds into Finn's pig for every order. From the bank's first stage on they can be bought, up to
// its second; then the next bank of the run's list begins, and the last one comes again and again.
//   if (PigBankModel::Instance().IsCanBuy()) PigBankModel::Instance().BuyBank();
// The banks are rows of "pigbank". The pay level at the run's beginning lists them.

#include "activity/ActivityEntityBase.h"
#include "config/tables/AdTables.h"

struct StoragePigBank;

class PigBankModel : public ActivityEntityBase, public Singleton<PigBankModel> {
 public:
  using Bank = AdConfigExtend::PigBank;
  static constexpr std::string_view kFullText = "&key.UI_store_energy_full_text";

  PigBankModel();

  int GetCurIndex() const;
  const Bank* GetAdPigBankTable() const { return BankOf(StorageKey()); }  // none when list or table lack it
  int GetCurCollectValue() const;                                         // goes on growing in a full bank
  int GetCanCollectValue() const { return DiamondsFor(StorageKey()); }    // what a purchase pays
  bool IsFull() const;
  bool IsCanBuy() const;
  int Look() const;  // 1 to 3, by the bank's place in the list
  std::string SmallPicture() const { return Format("PigBoxAtlas/Dynamic_PigBox_{0}", {Look()}); }

  void AddCollectValue();  // what one order brings
  void BuyBank() const;    // from its own window; the shop sells it as any product

  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  void OnEntryTap(const ActivityInfo::Entry&) override { OpenFromEntry(); }
  void OnEntryClaim() override { OpenFromEntry(); }
  void OnOrderDone(const StorageOrderItem& order, OrderStep step, const Vec3& from) override;
  std::optional<PackGoods> PackOf(int shopId, const Origin& sale) const override;
  Delivery PurchaseSuccess(const Purchase& paid) override;
  void AddShopCells(Node& parent) override;
  void AddDebugRows() override;

  Event<const Vec3&> onFed;  // by an order, whose card stood there

 private:
  bool IsReady() const override { return StoreHooks::Instance().TakesMoney(); }
  bool HasRecordOf(const std::string& activityId) const override;
  void OnRunBegun() override;
  void ReleaseAllRecords() override;
  bool IsDue(const Popup& popup) const override;
  bool OpenPopup(const Popup& popup) override;

  const Bank* BankOf(const std::string& key) const;
  int DiamondsFor(const std::string& key) const;
  std::optional<std::string> KeyOfPaidBank(const Purchase& paid) const;
  void Empty(const std::string& key);
  void CleanStorage();
  void OpenFromEntry() const;

  StoragePigBank& record_;
  std::optional<int> chancesLeft_;  // until a full bank opens by itself once more; drawn once at each start
  bool keepsTile_ = false;          // in the order strip, for the empty bank that follows a purchase
};
