#pragma once
// CrazeOrderModel is "Order Craze": each hand-in brings the next order at once, all within one time. The orders climb
// through stages, and the one that fills a stage pays its rewards.

#include "activity/orderevents/OrderEventModel.h"
#include "activity/orderevents/OrderEventTables.h"
#include "sdk/storage/StorageCrazeOrder.h"

class CrazeOrderModel : public OrderEventModel<StorageCrazeOrder, &StorageCrazeOrder::groupId>,
                        public Singleton<CrazeOrderModel> {
 public:
  CrazeOrderModel();

  const OrderEvents::CrazeStageConfig* GetStageConfig() const;  // none before joining, and after the last
  Progress GetProgress() const;                                 // within that stage
  void MarkShown();                                             // the window shows all orders that were handed in

  void AddDebugRows() override;

 private:
  std::optional<std::int64_t> MinutesNeeded() const override;
  OrderPtr Begin() override;
  OrderPtr GoOn(const StorageOrderItem& finished) override;
  OrderCardInfo::Series Series() const override;

  OrderPtr Offer(const OrderEvents::CrazeOrderConfig& row);
  void SetCompleteNum(int count);
};
