#pragma once
// OrderConfigManager knows which items customers may order, what they pay, and who the customers are.

#include "config/tables/OrderTables.h"

class OrderConfigManager : public TableTrimSingleton<OrderConfigManager> {
 public:
  OrderConfigManager();
  ~OrderConfigManager() override;

  Table<OrderFix> OrderFixList{this, "orderfix"};
  Table<OrderRandom> OrderRandomList{this, "orderrandom"};
  Table<OrderFilter> OrderFilterList{this, "orderfilter"};
  Table<OrderItem> OrderItemList{this, "orderitem"};
  Table<OrderExtend> OrderExtendList{this, "orderextend"};
  Table<OrderWeight> OrderWeightList{this, "orderweight"};
  Table<OrderHead> OrderHeadList{this, "orderhead"};

  const OrderItem* GetOrderItemConfig(int itemId) const { return OrderItemList.Find(itemId); }
  bool IsOrderItem(int itemId) const { return GetOrderItemConfig(itemId) != nullptr; }
  int GetOrderItemPrice(int itemId) const;
  int GetOrderItemDifficulty(int itemId) const;

  const OrderHead* GetOrderHeadConfig(int id) const { return OrderHeadList.Find(id); }
  std::vector<const OrderHead*> GetHeadConfigByType(int type) const;
  // A customer of this type, if possible one that no open order shows. 0 when there is none of the type.
  int RandomHeadId(int type, const std::vector<int>& shown) const;
  enum HeadAnimation { Spine = 0, Normal = 1, Happy = 2 };
  std::string GetSpineName(int id, HeadAnimation which) const;
};
