#pragma once
// LimitTimeOrderModel is "Express Order": one order, which pays a gift beside its coins if it is handed in in time.

#include "activity/orderevents/OrderEventModel.h"
#include "sdk/storage/StorageLimitTimeOrder.h"

class LimitTimeOrderModel : public OrderEventModel<StorageLimitTimeOrder, &StorageLimitTimeOrder::orderId>,
                            public Singleton<LimitTimeOrderModel> {
 public:
  LimitTimeOrderModel();

  OrderPtr Order() const;  // none while it has no card

 private:
  std::optional<std::int64_t> MinutesNeeded() const override;
  void ForgetFinishedOrders() override;
  OrderPtr Begin() override;
  OrderPtr GoOn(const StorageOrderItem& finished) override;
};
