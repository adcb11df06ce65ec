#pragma once
// LiveFeature is something that takes part in the game for a while. It overrides the hooks for what it wants to hear,
// and ActivityManager::Connect lays the wires. Features hear in the order of their registration, each seeing what the
// earlier ones did; a hook that throws costs its own feature alone.
//   void OnPaidTap(MergeTap& tap) override { ++Edit().buckets; }

#include "economy/StoreHooks.h"
#include "engine/core/Math.h"

enum class MergeItemType;
enum class OrderStep;
struct ItemChangeReasonArgs;
struct MergeTap;
struct OrderCardInfo;
struct StorageOrderItem;

// What in the game is one feature's alone. The hooks for these hear of nothing else.
struct Belongings {
  std::optional<MergeItemType> itemType = {};
  std::optional<int> orderSlot = {};
  std::vector<int> resources = {};
  std::vector<ShopProductType> products = {};
};

class LiveFeature : public Object {
 public:
  // Hooks are called only while this holds, unless they say "always".
  virtual bool IsListening() const { return true; }
  virtual void OnSecond() {}  // always

  // --- Wallet. A sale on the board tells nobody. ---
  virtual void OnCoins(int /*count*/) {}               // inside the grant
  virtual void OnGained(int /*id*/, int /*count*/) {}  // a frame later; coins too
  virtual void OnSpent(int /*id*/, int /*count*/) {}   // a frame later

  // --- Its own resources, which it keeps for the wallet. Always. ---
  virtual int GetRes(int /*id*/) const { return 0; }
  virtual void ChangeRes(int /*id*/, int /*by*/, const ItemChangeReasonArgs&) {}  // never to below 0
  virtual Ref<Node> FlyTarget(int /*id*/) const { return nullptr; }

  // --- Board ---
  virtual void OnPaidTap(MergeTap&) {}
  virtual bool WantsItem(int /*item*/) const { return false; }  // its cells get a mark
  virtual void OnItemUsed(int /*item*/, int /*cell*/) {}        // one of its own, which has left the cell

  // --- Orders ---
  virtual void OnOrderMade(StorageOrderItem&, int /*price*/) {}  // always: the order may be there when the event begins
  virtual void OnOrderDone(const StorageOrderItem&, OrderStep, const Vec3& /*from*/) {}
  virtual float RewardFactor(int /*resource*/) const { return 1; }
  virtual void FillCard(const StorageOrderItem&, OrderCardInfo&) const {}
  // Whenever its own slot is empty: see OrderHooks.
  virtual std::shared_ptr<StorageOrderItem> NextOrder(const std::shared_ptr<StorageOrderItem>& /*finished*/) {
    return nullptr;
  }
  virtual bool ShowsOrder() const { return IsListening(); }  // always; without its card the order can't be handed in

  // --- Its own products. Always: what was paid is delivered after the end too. ---
  virtual bool PrepareDelivery(Purchase&) { return true; }  // false lets the payment wait
  // What a pack brings by the tables as they are now; without goods when they don't sell it. It is asked when a payment
  // begins, which keeps the answer, and later only for a receipt that has lost its record. Features whose products are
  // no packs answer with none, and find out at the delivery.
  virtual std::optional<PackGoods> PackOf(int /*shopId*/, const Origin&) const { return std::nullopt; }
  // Looks up first and pays last. The origin names the run under which the payment began, and holds the pack.
  virtual Delivery PurchaseSuccess(const Purchase&) { return Delivery::Pending; }
  virtual void PurchaseFailed(const Purchase&) {}
  virtual void AddShopCells(Node& /*parent*/) {}  // whenever the shop fills its list of gems

  virtual void AddDebugRows() {}  // to DebugRows, once
};
