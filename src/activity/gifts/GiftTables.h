#pragma once
// The tables of the two gift chains and of the three parcels. A run may bring its own.

#include "activity/ActivityTables.h"

namespace GiftBag {

enum ConsumeType { Free = 1, Paid };  // a pack of any other kind can't be taken

struct List : TableBase {
  int Id = 0;
  int UserGroup = 0;       // a pay level names it; of the rows with one group the first counts
  int RepeatPosition = 0;  // from this place of ListData on the chain goes round for ever; outside of it, never
  ListColumn<int> ListData;
  std::string LabelText;  // One and One shows it in place of Mabel's line, untranslated
  FIELDS(List, Id, UserGroup, RepeatPosition, ListData, LabelText)
};

struct Resource : TableBase {
  int Id = 0;
  ListColumn<int> RewardID, Amount;
  int ConsumeType = 0;
  int ConsumeAmount = 0;  // the row of the shop that sells a paid pack
  FIELDS(Resource, Id, RewardID, Amount, ConsumeType, ConsumeAmount)

  std::vector<ResData> Goods() const { return RewardsOf(RewardID, Amount); }
  bool IsFree() const { return ConsumeType == Free; }
  bool IsPaid() const { return ConsumeType == Paid; }
  bool IsSoldAs(int shopId) const { return IsPaid() && ConsumeAmount == shopId; }
};

}  // namespace GiftBag

// The packs of one group, in the order of taking. Ids without a pack are left out.
class GiftChain {
 public:
  using Packs = std::vector<const GiftBag::Resource*>;

  GiftChain(const GiftBag::List& row, const Table<GiftBag::Resource>& packs);

  const GiftBag::List& Row() const { return *row_; }
  const GiftBag::Resource* At(int position) const;  // none outside of the chain
  // The packs from a position on: to the chain's end, or in one that repeats, until all that can still come have come.
  Packs From(int position) const;
  Packs FreeFrom(int position) const;  // those before the next that costs money

 private:
  const GiftBag::List* row_;
  Packs head_, round_;  // first the one, then the other again and again
};

class GiftChainTables : public TableFamily {
 public:
  const GiftChain* ChainOf(int group) const;  // valid until the tables are loaded again

  Table<GiftBag::List> Lists;
  Table<GiftBag::Resource> Resources;

 protected:
  GiftChainTables(std::string_view path, std::string_view listKey, std::string_view resourceKey);

 private:
  void Trim() override;

  std::map<int, GiftChain> chains_;  // by group
};

class GiftBagLinkConfigManager : public GiftChainTables, public Singleton<GiftBagLinkConfigManager> {
 public:
  GiftBagLinkConfigManager();
};

class GiftBagSendOneConfigManager : public GiftChainTables, public Singleton<GiftBagSendOneConfigManager> {
 public:
  GiftBagSendOneConfigManager();
};

namespace MultipleGift {

struct ThreeGiftLevelConfig : TableBase {
  int Id = 0;  // a pay level names it
  ListColumn<int> PackageList;
  int ShopId = 0;    // sells the three together
  int Discount = 0;  // percent that this saves
  FIELDS(ThreeGiftLevelConfig, Id, PackageList, ShopId, Discount)
};

struct ThreeGiftConfig : TableBase {
  int Id = 0;
  int ShopId = 0;
  ListColumn<int> Contain, ContainCount;
  FIELDS(ThreeGiftConfig, Id, ShopId, Contain, ContainCount)

  std::vector<ResData> Goods() const { return RewardsOf(Contain, ContainCount); }
};

}  // namespace MultipleGift

class MultipleGiftConfigManager : public TableTrimSingleton<MultipleGiftConfigManager> {
 public:
  MultipleGiftConfigManager();

  Table<MultipleGift::ThreeGiftLevelConfig> ThreeGiftLevelConfigList;
  Table<MultipleGift::ThreeGiftConfig> ThreeGiftConfigList;
};

// The row that is sold: the one that the purchase names, or else, for a receipt without its record, the first with its
// product. None when none has it.
template <class Row, class Sells> const Row* PaidRow(const Table<Row>& table, int packId, Sells sells) {
  auto* named = table.Find(packId);
  return named && sells(*named) ? named : table.First(sells);
}
