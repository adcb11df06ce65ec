#pragma once
// OrderConfigManager knows which items customers may order, what they pay, and who the customers are.

#include "orders/OrderTables.h"

class OrderConfigManager : public TableTrimSingleton<OrderConfigManager> {
 public:
  OrderConfigManager();
  ~OrderConfigManager() override;

  Table<Order::OrderFix> OrderFixList{this, "orderfix"};
  Table<Order::OrderRandom> OrderRandomList{this, "orderrandom"};
  Table<Order::OrderFilter> OrderFilterList{this, "orderfilter"};
  Table<Order::OrderItem> OrderItemList{this, "orderitem"};
  Table<Order::OrderExtend> OrderExtendList{this, "orderextend"};
  Table<Order::OrderWeight> OrderWeightList{this, "orderweight"};
  Table<Order::OrderHead> OrderHeadList{this, "orderhead"};

  const Order::OrderItem* GetOrderItemConfig(int itemId) const { return OrderItemList.Find(itemId); }
  bool IsOrderItem(int itemId) const { return GetOrderItemConfig(itemId) != nullptr; }
  int GetOrderItemPrice(int itemId) const;
  int GetOrderItemDifficulty(int itemId) const;

  const Order::OrderHead* GetOrderHeadConfig(int id) const { return OrderHeadList.Find(id); }
  std::vector<const Order::OrderHead*> GetHeadConfigByType(int type) const;
  // A customer of this type, if possible one that no open order shows. 0 when there is none of the type.
  int RandomHeadId(int type, const std::vector<int>& shown) const;
  enum HeadAnimation { Spine = 0, Normal = 1, Happy = 2 };
  std::string GetSpineName(int id, HeadAnimation which) const;
};

struct StorageOrderItem;

namespace CommonUtils {
int GetTaskGetDifficulty(const StorageOrderItem* order);  // of all its items; 0 without an order
}
