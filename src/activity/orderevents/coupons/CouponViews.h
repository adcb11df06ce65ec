#pragma once
// What the board shows of the coupons: the badge of the running one, the tile that holds the pay coupons, and the
// message that tells of a coupon.

#include "activity/orderevents/coupons/MultipleOrderRewardModel.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "home/Aux_ItemBase.h"

// What the coupon does and how long it has left. It takes the place of an earlier message.
void ShowCouponMessage(const CouponPtr& coupon);

// The badge lies below the order strip while a coupon runs. A tap opens the coupon's message.
class MergeMultipleOrderRewardShowView : public Aux_ItemBase {
 public:
  void UpdateUI() override;

 private:
  Part<Image> icon{this, "Icon"};
  Part<Text> timeLeft{this, "TimeText"};

  void PrivateAwake() override;
  void OnButtonClick() override;
};

// The tile shows the pay coupon that a tap uses, how many are held, and when they lapse.
class Game_MultipleOrderReward : public Aux_ItemBase {
 public:
  void UpdateUI() override;

 private:
  Part<Image> icon{this, "Person/Icon"};
  Part<Text> count{this, "RedPoint/Label"}, timeLeft{this, "TimeGroup/TimeText"};

  void PrivateAwake() override;
  void OnButtonClick() override;
};
