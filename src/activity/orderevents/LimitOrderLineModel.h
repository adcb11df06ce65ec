#pragma once
// LimitOrderLineModel is "Bottle Post": a line of orders, one after the other and each with a time of its own. The last
// one pays the line's rewards; one that expires ends the line.

#include "activity/orderevents/OrderEventModel.h"
#include "activity/orderevents/OrderEventTables.h"
#include "sdk/storage/StorageLimitOrderLine.h"

class LimitOrderLineModel : public OrderEventModel<StorageLimitOrderLine, &StorageLimitOrderLine::orderId>,
                            public Singleton<LimitOrderLineModel> {
 public:
  LimitOrderLineModel();

  const OrderEvents::TimeOrderLineGroup* GetGroupConfig() const;  // the player's line; none before joining
  Progress GetProgress() const;                                   // orders handed in, of all of the line
  void MarkShown();                                               // the window has shown all that were handed in

 private:
  std::optional<std::int64_t> MinutesNeeded() const override;
  void ForgetFinishedOrders() override;
  OrderPtr Begin() override;
  OrderPtr GoOn(const StorageOrderItem& finished) override;
  OrderCardInfo::Series Series() const override;

  OrderPtr Offer(int orderId);
  void Complete(const OrderEvents::TimeOrderLineGroup& line);
};
