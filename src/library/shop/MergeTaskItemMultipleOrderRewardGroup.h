#pragma once
// MergeTaskItemMultipleOrderRewardGroup lists what the running coupon adds to one order, a line for each kind of
// reward: "+7". Its template has a line "Default" with "Icon" and "Text". The game's card shows the factor instead, and
// doesn't carry it; a card that does refreshes it every second.

#include "activity/orderevents/coupons/MultipleOrderRewardModel.h"
#include "engine/ui/Image.h"
#include "orders/Order.h"
#include "ui/View.h"

class MergeTaskItemMultipleOrderRewardGroup : public View {
 public:
  void Init(OrderPtr order) { order_ = std::move(order); }
  void RefreshCoin();
  void RefreshDogHope();  // biscuits count while conch music has its tile in the strip

 private:
  Part<Node> pattern{this, "Default"};

  void PrivateAwake() override { pattern->SetActive(false); }
  void ShowExtra(MultipleOrderRewardType type, int amount, std::shared_ptr<Sprite> icon);
  void RemoveItem(MultipleOrderRewardType type);

  OrderPtr order_;
  std::map<MultipleOrderRewardType, Ref<Node>> lines_;
};
