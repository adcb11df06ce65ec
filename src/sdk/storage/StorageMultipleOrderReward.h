#pragma once
// The order-reward coupons, which multiply order rewards while they run.
#include "sdk/save/Stored.h"

// One coupon.
struct StorageMultipleOrderRewardItem {
  Stored<int> couponId;             // configured coupon id (a row of the order-reward coupon table)
  Stored<int> dayId;                // day on which the coupon was granted; a coupon of another day has no time left
  Stored<std::uint64_t> startTime;  // server time in milliseconds when the coupon was started
  Stored<std::uint64_t> endTime;    // server time in milliseconds when the coupon ends
  Stored<bool> isStart;             // true once the coupon was started
  FIELDS(StorageMultipleOrderRewardItem, couponId, dayId, startTime, endTime, isStart)
};

struct StorageMultipleOrderReward {
  StorageList<StorageMultipleOrderRewardItem> freeCouponList;  // waiting to be used on the same day
  StorageList<StorageMultipleOrderRewardItem> payCouponList;   // coupons whose configuration keeps them (CanKeep)
  StorageList<StorageMultipleOrderRewardItem> curCouponList;   // started coupons
  FIELDS(StorageMultipleOrderReward, freeCouponList, payCouponList, curCouponList)
};
