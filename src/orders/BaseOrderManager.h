#pragma once
// BaseOrderManager is the model of the orders: it fills the empty slots, knows how far each order is met, and settles a
// hand-in in one step. It needs no view; the strip shows what has happened.
//   auto& orders = BaseOrderManager::Instance();
//   for (auto order : OrderList(orders.CurrentOrders()))
//     if (orders.Progress(*order).isComplete) orders.FinishOrder(order);

#include <set>

#include "framework/events/EventDispatcher.h"
#include "orders/Order.h"

namespace Merge {
struct MergeItem;
}

// An order that came from a row was handed in.
struct EventFinishOrder : BaseEvent {
  explicit EventFinishOrder(OrderPtr order = nullptr)
      : BaseEvent(EventEnum::FINISH_ORDER_EVENT), OrderItem(std::move(order)) {}
  OrderPtr OrderItem;
};

// What has happened in a hand-in.
struct OrderHandIn {
  struct Taken {
    int cell, id;
  };
  OrderPtr order;
  std::vector<Taken> fromBoard;
  std::vector<ResData> rewards, extraRewards;  // as they were paid
  OrderList created;
};

class BaseOrderManager : public Manager<BaseOrderManager> {
 public:
  BaseOrderManager();

  // --- Open and finished orders ---
  StorageOrder& Record() const { return save_; }
  const OrderList& CurrentOrders() const { return save_.orders(); }  // the oldest first
  OrderPtr GetOrderItem(std::string_view id) const;
  bool HaveOrder(int orgId) const;
  bool IsFinishOrder(int orgId) const { return save_.finishOrderIds.Contains(std::to_string(orgId)); }
  int FinishOrderCount() const { return save_.finishOrderCount; }
  int GetCurMaxTaskID() const;  // of old saves, whose orders have numbers for ids; else -1
  bool CanCreateOrderUI(int type) const;
  Callback<bool(const StorageOrderItem&)> hasCard;  // the strip answers while it is on the screen

  // --- What they need ---
  static OrderedMap<int, int> GetOrderRequirementMap(const StorageOrderItem& order);
  static const Merge::MergeItem* GetOrderMaxPriceItem(const StorageOrderItem& order);
  OrderProgress Progress(const StorageOrderItem& order) const;
  // `checkUI` counts only the orders that have a card, or would have one.
  bool ItemIsOrderRequired(int item, bool checkUI) const;
  bool IsOrderRequirementItem(int item) const { return ItemIsOrderRequired(item, true); }
  bool IsFinishAndOrderRequirement(int item) const;  // such an order could be handed in now

  // --- Coming ---
  void Init();                // from now on slots whose wait is over fill by themselves
  void AutoTryCreateOrder();  // fills the empty slots and announces the new orders
  OrderList TryCreateOrder(const OrderPtr& finished = nullptr);
  OrderPtr GenerateOrder(const OrderDraft& draft);
  void Announce(OrderList orders);  // to the strip

  // --- Going ---
  // Takes the items, fills the slots and pays. Nothing happens to an order that isn't open, isn't complete, or is
  // hidden by its event. `from` is where its card stands in the world.
  std::optional<OrderHandIn> FinishOrder(OrderPtr order, const Vec3& from = {});
  float RewardFactor(int resource) const;
  void TryRemoveOrder(int orgId);
  void TryRemoveOrder(OrderType::Id type);
  void TryRemoveFinishOrderId(int orgId) { save_.finishOrderIds.Remove(std::to_string(orgId)); }

  // --- Debug panel ---
  bool IsOpenDebugModule = false;             // cards show their orders' data
  std::set<std::string> DebugFinishOrderIds;  // complete without their items
  bool IsDebugFinishOrder(const std::string& id) const { return DebugFinishOrderIds.contains(id); }

 private:
  bool IsShown(const StorageOrderItem& order) const;
  void OnTimer();
  void RecordFinish(const OrderPtr& order);
  std::vector<ResData> AddReward(const StorageOrderItem& order, const StorageList<int>& ids,
                                 const StorageList<int>& counts) const;
  void Withdraw(const Callback<bool(const StorageOrderItem&)>& goes);

  StorageOrder& save_;
};
