#pragma once
// DecoNode is a building point: it unlocks, is paid for, gets its first design and with that its rewards, and may
// change its design ever after. These are the rules; what the player sees of them is its DecoNodeGraphic.
//   const bool isOwned = node.Purchase();
//   if (isOwned) node.BuyFirstItem(itemId);

#include "decoration/DecoItem.h"
#include "decoration/world/DecoNodeGraphic.h"
#include "framework/ResData.h"

class DecoArea;
class DecoStage;
class DecoWorld;
struct DecoLibrary;
struct StorageNode;

// What the first design of a building point has brought.
struct DecoRewards {
  std::vector<ResData> rewards;  // its own, then those of the day's step
  bool isNewDay = false;
};

class DecoNode : public DecoGraphicHost<DecoNodeGraphic> {
 public:
  enum Status { Lock, Unlock, Owned, Finish };  // never goes back

  DecoNode(const Decoration::Nodes& config, std::shared_ptr<StorageNode> storage, DecoStage& stage);

  int Id() const { return config_.Id; }
  const Decoration::Nodes& Config() const { return config_; }
  DecoStage& Stage() const { return stage_; }
  DecoArea& Area() const;
  DecoWorld& World() const;
  DecoLibrary& Library() const;

  Status GetStatus() const;
  bool Locked() const { return GetStatus() == Lock; }
  bool UnLocked() const { return GetStatus() == Unlock; }
  bool IsOwned() const { return GetStatus() >= Owned; }
  bool IsFinish() const { return GetStatus() >= Finish; }
  bool SuggestTest() const;  // the player can go on here
  bool CanPassTest() const;  // its stage may finish without it
  bool CostsCoins() const;   // it belongs to the main progress
  int Price() const;         // below 0: it is owned as soon as it unlocks
  bool CanAfford() const;    // or has paid already
  std::vector<ResData> Rewards() const;

  const std::vector<std::unique_ptr<DecoItem>>& Items() const { return items_; }  // the default one first
  DecoItem* FindItem(int itemId) const;
  DecoItem* CurrentItem() const;  // or what stands in for it while only newer content has it
  DecoItem* DefaultItem() const { return FindItem(config_.DefaultItem); }
  int SelectItemIndex(int itemId) const;  // in the table's list of designs, or -1
  DecoNode* Follower() const;             // the point whose design goes with this one's

  // --- Unlocking ---
  void NoDependenceTest();
  bool DependenceTest();

  // --- What the player does ---
  bool Purchase();  // takes the price; false when it isn't for sale or too dear
  void Buy();       // without payment
  // Places the first design, finishes the point and pays, all in one step of the save. Nothing for a finished point.
  DecoRewards BuyFirstItem(int itemId);
  // Opens whatever waited for this point, and may be repeated. True when its stage is finished.
  bool UnlockNextAfterFirstBuy();
  void ReplaceItem(int itemId);        // and its follower's
  void ChangeItemSilence(int itemId);  // this one's alone
  // The point that this one follows takes the design at the same place. None when there is no such point.
  DecoNode* LeadDependedNode(int itemId);

  // A point with one design needs no choice: when the game ended after its purchase, it is finished now.
  void FixWrongState();

 private:
  bool IsCurrentItemAway() const;
  void AddItem(int itemId);
  void FixCurrentItem();
  void Open();
  DecoItem* FollowerItem() const;

  const Decoration::Nodes& config_;
  std::shared_ptr<StorageNode> storage_;
  DecoStage& stage_;
  std::vector<std::unique_ptr<DecoItem>> items_;
};
