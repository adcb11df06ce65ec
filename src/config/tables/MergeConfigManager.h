#pragma once
// MergeConfigManager knows every item of the merge boards and draws what producers give.
//   auto* item = MergeConfigManager::Instance().GetItemConfig(id);      none when there is no such item

#include "config/tables/MergeTables.h"

namespace engine {
struct Sprite;
}

class MergeConfigManager : public TableTrimSingleton<MergeConfigManager> {
 public:
  MergeConfigManager();
  ~MergeConfigManager() override;

  Table<MergeLine> MergeLineList{this, "mergeline"};
  Table<MergeItem> MergeItemList{this, "mergeitem"};
  Table<Merge::Level> LevelList{this, "level"};
  Table<Merge::BoardGrid> BoardGridList{this, "boardgrid"};
  Table<Merge::Bag> BagList{this, "bag"};
  Table<Merge::BagBuilding> BagBuildingList{this, "bagbuilding"};
  Table<Merge::ChoiceChest> ChoiceChestList{this, "choicechest"};

  const MergeItem* GetItemConfig(int id) const { return MergeItemList.Find(id); }
  const MergeLine* GetMergeLine(int id) const { return MergeLineList.Find(id); }
  const Merge::ChoiceChest* GetChoiceChest(int id) const { return ChoiceChestList.Find(id); }

  using Items = std::vector<const MergeItem*>;
  // The items of a chain by level, and the special items of all chains around it by price. Empty for other ids.
  const Items& GetMergeInLineItems(int line) const;
  const Items& GetMergeResources(int line) const;
  // The item's line and those that share a group with it, once for each such group.
  std::vector<int> GetMergeReLine(const MergeItem* item) const;
  // The line that an item belongs to, by the line's own list.
  const MergeLine* GetMergeLineByOutput(int id) const;
  int GetMergeLineById(int id) const;                     // 0 without one
  const MergeItem* GetLastLevelItemConfig(int id) const;  // the item before it in the chain
  const MergeItem* GetXpItem(int level) const;
  const MergeItem* GetLevelItem(MergeItemType type, int next) const;  // next is -1 for the end of the type's chain
  // What gives the first item of the id's chain.
  Items GetProductParent(int id) const;
  // A picture of the items' atlas, such as an item's Image.
  std::shared_ptr<Sprite> mergeIcon(const std::string& name) const;

  MergeItemType GetItemType(int id) const;
  int GetItemLevel(int id) const;  // -1 for an unknown item
  bool IsMagicWand(int id) const { return GetItemType(id) == MergeItemType::MagicWand; }
  bool IsOmnipoten(int id) const { return GetItemType(id) == MergeItemType::universal; }
  bool IsSplit(int id) const { return GetItemType(id) == MergeItemType::split; }
  bool IsOpenRvSpeedUp(int id) const;
  bool IsCanSplit(int id) const;
  bool IsCanMergeItem(int id) const;
  ActiveCostType GetActiveCostType(int id) const;
  bool IsHaveGalleryAwards(int id) const;
  bool IsMaxLevel(int id) const;  // at the end of its chain

  // These take a row or none.
  bool IsCanProductItem(const MergeItem* item) const;
  bool IsEnergyProductItem(const MergeItem* item) const;  // a tap on it costs energy
  bool IsTimeProductItem(const MergeItem* item) const;
  bool IsEnergyTorrentProduct(const MergeItem* item) const { return item && item->Energy_frenzy; }
  bool IsStoreItem(const MergeItem* item) const { return item && item->Max_output_amount > 0; }
  bool IsTimeStoreItem(const MergeItem* item) const { return item && item->Time_max_output_amount > 0; }
  bool IsMaxEnergy(const MergeItem* item) const;
  bool IsCanShowStar(const MergeItem* item) const { return item && item->Next_level < 1; }
  bool IsCanOmnipoten(const MergeItem* item) const;
  // Unlimited production does not spare these: their outputs are counted all the same.
  bool IsLimitNoCdProductItem(const MergeItem* item) const;
  // Whether the producer has used up its charges. With checkOut only one that leaves something behind counts.
  bool IsDeathProductItem(const MergeItem* item, int productWheel, bool checkOut) const;
  bool IsDeathBoxItem(const MergeItem* item, int productWheel) const;

  // What a producer gives next; -1 for nothing.
  int GetOneOutput(const MergeItem& item) const;
  int GetOneTimeOutput(const MergeItem& item) const;
  int GetOneOutputByLimit(const MergeItem& item, int playerLevel) const;
  // Here some outputs wait until enough others came since their last drop, which `drops` counts, and a producer may
  // give less of the one chain that open orders ask for: `isOrdered` tells whether an order needs an item.
  int GetOneOutputByLimitDynamicPower(const MergeItem& item, const std::function<int(int output)>& drops,
                                      const std::function<bool(int item)>& isOrdered) const;
  // The fixed first outputs of a line's producers by the line's production count; 0 when the draws decide.
  int GetMergeLineProductItemId(int id, int productCount) const;

 private:
  void Trim() override;

  std::unordered_map<int, Items> itemsInLine_;
  std::unordered_map<int, Items> sourceItems_;
};
