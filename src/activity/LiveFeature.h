#pragma once
// LiveFeature is something that takes part in the game for a while. It overrides the hooks for what it wants to hear,
// and ActivityManager::Connect lays the wires. Features hear in the order of their registration, each seeing what the
// earlier ones did; a hook that throws costs its own feature alone.
//   void OnPaidTap(MergeTap& tap) override { ++Edit().buckets; }

#include "engine/Math.h"

enum class OrderStep;
struct MergeTap;
struct OrderCardInfo;
struct StorageOrderItem;

class LiveFeature : public Object {
 public:
  // Hooks are called only while this holds, unless they say "always".
  virtual bool IsListening() const { return true; }
  virtual void OnSecond() {}  // always

  // --- Wallet. A sale on the board tells nobody. ---
  virtual void OnCoins(int /*count*/) {}               // inside the grant
  virtual void OnGained(int /*id*/, int /*count*/) {}  // a frame later; coins too
  virtual void OnSpent(int /*id*/, int /*count*/) {}   // a frame later

  // --- Board ---
  virtual void OnPaidTap(MergeTap&) {}
  virtual bool WantsItem(int /*item*/) const { return false; }  // its cells get a mark

  // --- Orders ---
  virtual void OnOrderMade(StorageOrderItem&, int /*price*/) {}  // always: the order may be there when the event begins
  virtual void OnOrderDone(const StorageOrderItem&, OrderStep, const Vec3& /*from*/) {}
  virtual float RewardFactor(int /*resource*/) const { return 1; }
  virtual void FillCard(const StorageOrderItem&, OrderCardInfo&) const {}
  // A feature with orders of its own names their slot, and is asked whenever that is empty: see OrderHooks.
  virtual std::optional<int> OrderSlot() const { return std::nullopt; }
  virtual std::shared_ptr<StorageOrderItem> NextOrder(const std::shared_ptr<StorageOrderItem>& /*finished*/) {
    return nullptr;
  }
};
