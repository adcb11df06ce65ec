#pragma once
// MultipleOrderRewardModel keeps the coupons, "Good Mood": while one runs, orders pay more. They come through the
// wallet like any reward, and need no run of the server.
//   UserData::Instance().AddRes(ResourceId::ExtraOrderRewardCouponCoin2Free_30, 1, reason);
// Free coupons start by themselves, one after the other, while the player is on the board. Pay coupons are held until
// the player uses one, which then waits behind the free ones. No coupon outlasts the day on which it was given.

#include "activity/LiveFeature.h"
#include "config/tables/NumberTables.h"
#include "framework/events/EventDispatcher.h"
#include "sdk/storage/StorageMultipleOrderReward.h"

struct EventEnterFsmState;
struct EventFinishOrder;

using CouponRow = Global::MultipleOrderRewardConfig;
using CouponPtr = std::shared_ptr<StorageMultipleOrderRewardItem>;

// The values of the column "MultiType". Only coins are paid by their factor.
enum class MultipleOrderRewardType { ClimbTree = 1, Coin, DogHope, SnakeLadder, ThemeDecoration };

// These three are heard at once.
struct EventMultipleOrderRewardStart : BaseEvent {
  explicit EventMultipleOrderRewardStart(CouponPtr coupon = nullptr)
      : BaseEvent(EventEnum::EXTRA_ORDER_REWARD_COUPON_START), StorageItem(std::move(coupon)) {}
  CouponPtr StorageItem;
};

// A coupon has run out, or a pay coupon was used.
struct EventMultipleOrderRewardEnd : BaseEvent {
  explicit EventMultipleOrderRewardEnd(const CouponRow* row = nullptr)
      : BaseEvent(EventEnum::EXTRA_ORDER_REWARD_COUPON_END), Config(row) {}
  const CouponRow* Config;
};

struct EventMultipleOrderRewardGetNewCoupon : BaseEvent {
  explicit EventMultipleOrderRewardGetNewCoupon(const CouponRow* row = nullptr)
      : BaseEvent(EventEnum::EXTRA_ORDER_REWARD_COUPON_GET_NEW_COUPON), Config(row) {}
  const CouponRow* Config;
};

// Each row has days of its own, which begin at its "EachDayRefreshTime". Times are milliseconds.
namespace MultipleOrderRewardUtils {

int GetDayId(const CouponRow& row);
std::int64_t GetCurDayLeftTime(const CouponRow& row);
std::int64_t GetLeftTime(const StorageMultipleOrderRewardItem& coupon);  // until it ends or lapses; never below 0

}  // namespace MultipleOrderRewardUtils

class MultipleOrderRewardModel : public LiveFeature, public Singleton<MultipleOrderRewardModel> {
 public:
  MultipleOrderRewardModel();

  static const CouponRow* Config(int id);  // none for what is no coupon
  static bool IsCouponId(int id) { return Config(id) != nullptr; }
  static bool IsPayCouponId(int id) { return IsCouponId(id) && Config(id)->CanKeep; }
  static bool IsFreeCouponId(int id) { return IsCouponId(id) && !Config(id)->CanKeep; }

  const StorageMultipleOrderReward& Storage() const { return save_; }
  CouponPtr RunningCoupon() const;
  CouponPtr NextPayCoupon() const;  // the one that was given last
  bool ShowEntrance() const { return !save_.payCouponList.empty(); }
  int GetLeftCoupon(int id) const;  // those that haven't started
  float GetMultiValue(MultipleOrderRewardType type) const;

  void AddCoupon(int id, int count, const std::string& reason);
  void UsePayCoupon();
  void UpdateStorage();  // drops what has lapsed or run out, and starts the next

 private:
  void OnSecond() override;
  float RewardFactor(int resource) const override;
  void AddDebugRows() override;

  void EndExpired();
  void StartCoupon(const CouponPtr& coupon, const CouponRow& row);
  void AutoStartFreeCoupon(const EventEnterFsmState* entered);
  void SendCompleteTaskBi(const EventFinishOrder* finished);

  StorageMultipleOrderReward& save_;
};
