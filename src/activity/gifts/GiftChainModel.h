#pragma once
// GiftChainModel hands out a chain of free and paid packs, one after the other. The Gift Chain (GiftBagLink) is a long
// one, One and One (GiftBagSendOne) a paid pack and a free one. For each run the save keeps the group, which the pay
// level chooses once, the position of the next pack, and the gifts: free packs right behind a bought one, which are
// owed when the run ends before they are fetched.
//   auto& chain = GiftBagLinkModel::Instance();
//   chain.GetReward(chain.GetCurIndex());

#include "activity/ActivityEntityBase.h"
#include "activity/gifts/GiftTables.h"
#include "activity/kit/LooseGifts.h"
#include "sdk/save/Stored.h"

class GiftChainModel : public ActivityEntityBase {
 public:
  int GetCurActiveId() const { return kind_.groups.Get(StorageKey()); }  // the group; 0 while there is none
  int GetCurIndex() const { return kind_.indices.Get(StorageKey()); }
  void SetCurIndex(int index);
  const GiftChain* Chain() const { return kind_.tables.ChainOf(GetCurActiveId()); }
  const GiftBag::Resource* PackAt(int position) const { return Chain() ? Chain()->At(position) : nullptr; }
  // All is taken, or the time is up. A free pack that has come loose can still be taken in a window that is open.
  bool IsOver() const;

  // Grants a free pack, or begins the payment of a paid one. A position that is passed gives nothing.
  void GetReward(int index);

  std::optional<PackGoods> PackOf(int shopId, const Origin& origin) const override;
  Delivery PurchaseSuccess(const Purchase& paid) override;
  EntryState Entry(const ActivityInfo::Entry&) const override;
  void AddDebugRows() override;

 protected:
  // What differs between the two events, beside their rows.
  struct Kind {
    const GiftChainTables& tables;
    StorageDictionary<std::string, int>& groups;  // both by StorageKey
    StorageDictionary<std::string, int>& indices;
    int Global::PayLevelConfig::*groupOfPayLevel;
    std::string_view debugName;
  };
  GiftChainModel(ActivityInfo info, Kind kind) : ActivityEntityBase(std::move(info)), kind_(kind), gifts_(Guid()) {}

 private:
  bool IsReady() const override;
  bool HasRecordOf(const std::string& activityId) const override {
    return kind_.groups.Contains(StorageKeyOf(activityId));
  }
  void KeepRecord(bool mayBegin) override;
  void ReleaseAllRecords() override;
  void OnPhase(Phase before, Phase now) override;
  std::vector<EndedRun> EndedRuns() const override;
  void MarkPaid(const std::string& activityId) override;

  std::string KeyOf(const Origin& sale) const {
    return StorageKeyOf(sale.activityId.empty() ? ActivityId() : sale.activityId);
  }
  void KeepGifts();
  void Grant(int packId, std::vector<ResData> goods, Callback<void()> shown);

  const Kind kind_;
  const LooseGifts gifts_;
};

class GiftBagLinkModel : public GiftChainModel, public Singleton<GiftBagLinkModel> {
 public:
  GiftBagLinkModel();
};

class GiftBagSendOneModel : public GiftChainModel, public Singleton<GiftBagSendOneModel> {
 public:
  GiftBagSendOneModel();
};
