/*
 * Plays the coupons through the whole game: wallet, board, badge, tile, message and analytics. The
 * fixture starts in the morning and moves the clock by skipping, while passing time lets the
 * game's own updates run. Coins are measured as the change in the wallet after serving an order,
 * so a test sees the factor as a player would.
 */
#include "activity/ActivityFixture.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "library/shop/MergeTaskItemMultipleOrderRewardGroup.h"
#include "orders/BaseOrderController.h"

namespace {

constexpr int kHalfMore = ResourceId::ExtraOrderRewardCouponCoin1_5Free_30;
constexpr int kDouble = ResourceId::ExtraOrderRewardCouponCoin2Free_60;
constexpr int kKept = ResourceId::ExtraOrderRewardCouponCoin2Pay_30;
constexpr std::string_view kMessage = UINameConst::UIMultipleOrderRewardGet, kTile = "Dc_GameMultipleOrderReward";

MultipleOrderRewardModel& Model() { return MultipleOrderRewardModel::Instance(); }

class OrderCoupons : public Playing<GameTest> {
 protected:
  // Nine o'clock leaves fifteen hours of the day, so coupons of 30 or 60 minutes aren't cut short
  // by midnight unless a test asks for it.
  OrderCoupons() { SkipTo(9 * kHour); }

  // To that second of tomorrow, UTC.
  void SkipTo(std::int64_t second) { Skip(kDay - Clock::ServerMs() / 1000 % kDay + second); }
  // An id of 0 stands for no running coupon.
  static int Running() { return Model().RunningCoupon() ? Model().RunningCoupon()->couponId() : 0; }
  static int PayFor(int coins) {
    const int before = Has(Coin);
    Serve(coins);
    return Has(Coin) - before;
  }
  static Node* Badge() { return BaseOrderController::Instance()->Find("ExtraOrderRewardCoupon").get(); }
  // A failed assertion leaves this helper but not the test that called it.
  void CloseMessage() {
    ASSERT_TRUE(Shows(kMessage));
    Pass(0.5);
    Tap("Root/Buttons/Button");
  }
  void RunOut() {
    // The division rounds down, so one second is added to get past the end: 1,799,500 ms left
    // gives 1799 + 1 = 1800 seconds.
    Skip(MultipleOrderRewardUtils::GetLeftTime(*Model().RunningCoupon()) / 1000 + 1);
    // Skipping only moves the clock. A little over a second must pass for the model's update each
    // second to end the coupon.
    Pass(1.1);
  }
};

TEST_F(OrderCoupons, ACouponRaisesTheCoinsOfOrdersUntilItsTimeIsUp) {
  Gain(kHalfMore, 1);
  EXPECT_EQ(TextOf(Badge()->Find("TimeText").get()), "30:00");
  Pass(0.1);
  EXPECT_EQ(TextAt("Root/Value/Text"), "00:29:59");
  CloseMessage();
  const auto mark = BaseOrderController::Instance()->GetOrderAreaByIndex(0)->Find("StartGroup/Start0/Double");
  EXPECT_TRUE(mark->ActiveInScene());
  EXPECT_EQ(TextOf(mark.get()), "X1.5");
  // 15 coins times 1.5 are 22.5, and the half coin is dropped.
  EXPECT_EQ(PayFor(15), 22);
  EXPECT_EQ(BaseOrderManager::Instance().RewardFactor(Energy), 1);

  // The running coupon is in the save, so its factor and its end survive a restart.
  Restart();
  EXPECT_EQ(PayFor(15), 22);
  Tap(Badge());
  CloseMessage();
  RunOut();
  EXPECT_EQ(PayFor(15), 15);
  EXPECT_FALSE(Badge()->Active());
}

TEST_F(OrderCoupons, FreeCouponsWaitForTheBoardAndRunOneAfterTheOther) {
  GoHome();
  Gain(kDouble, 1);
  Gain(kHalfMore, 1);
  Pass(2);
  EXPECT_EQ(Running(), 0);
  // The wallet counts coupons that haven't started, so this falls to 0 as soon as the coupon runs.
  EXPECT_EQ(Has(kDouble), 1);
  GoToBoard();
  EXPECT_EQ(Running(), kDouble);
  EXPECT_EQ(Has(kDouble), 0);
  EXPECT_EQ(PayFor(10), 20);

  RunOut();  // under the message of the first
  // The update that ends the first coupon also starts the next, in the order in which they were
  // given.
  EXPECT_EQ(Running(), kHalfMore);
  EXPECT_TRUE(TextAt("Root/Value/Text").starts_with("00:29") || TextAt("Root/Value/Text") == "00:30:00");
  CloseMessage();
  // The second coupon took over the open message, so closing it once is enough.
  EXPECT_FALSE(Shows(kMessage));
}

TEST_F(OrderCoupons, PayCouponsAreHeldOnTheirTileUntilATapUsesOne) {
  CommonRewardManager::Instance().PopCommonReward({{kKept, 2}}, {});
  Pass(1);
  TakeRewards();
  EXPECT_EQ(Running(), 0);
  EXPECT_EQ(TextOf(OnEntry(kTile, "RedPoint/Label")), "2");
  Tap(OnEntry(kTile));
  CloseMessage();
  EXPECT_EQ(Running(), kKept);

  // This tap moves the last pay coupon behind the running one. The tile goes because its list is
  // empty, but nothing new starts.
  Tap(OnEntry(kTile));
  EXPECT_FALSE(OnEntry(kTile));
  EXPECT_FALSE(Shows(kMessage)) << "the second waits";
  EXPECT_EQ(PayFor(10), 20);
  RunOut();
  EXPECT_TRUE(Shows(kMessage));
  EXPECT_EQ(PayFor(10), 20);
}

TEST_F(OrderCoupons, NoCouponOutlastsItsDay) {
  SkipTo(kDay - 600);
  // Three coupons are given: one free coupon starts at once, the other free one and the pay coupon
  // wait.
  Gain(kHalfMore, 2);
  Gain(kKept, 1);
  // Ten minutes before midnight, a coupon of 30 minutes is cut to 10 and ends exactly on the day's
  // boundary.
  EXPECT_EQ(Model().RunningCoupon()->endTime % (kDay * 1000), 0);
  // The waiting coupons now belong to a later day than the clock shows, which doesn't count as
  // lapsed.
  Skip(-2 * kDay);
  Pass(1.1);
  EXPECT_EQ(Has(kHalfMore) + Has(kKept), 2) << "a clock that falls back takes none";
  Skip(2 * kDay);
  // This crosses midnight. The second free coupon is dropped before it could follow the first.
  RunOut();
  EXPECT_EQ(Running(), 0);
  EXPECT_EQ(Has(kHalfMore) + Has(kKept), 0);

  const CouponRow fromEight{.EachDayRefreshTime = 8};
  // It is just past midnight, so a day that begins at eight has eight hours left and still carries
  // the previous day's id. The tolerance covers the seconds since midnight.
  EXPECT_NEAR(MultipleOrderRewardUtils::GetCurDayLeftTime(fromEight), 8 * kHour * 1000, 5000);
  EXPECT_EQ(MultipleOrderRewardUtils::GetDayId(fromEight), MultipleOrderRewardUtils::GetDayId({}) - 1);
}

TEST_F(OrderCoupons, ACouponWithoutARowChangesNothingAndIsDropped) {
  auto& save = Home().multipleOrderReward;
  for (auto* list : {&save.freeCouponList, &save.payCouponList, &save.curCouponList}) {
    // Puts an id without a row straight into each list, past the check in AddCoupon.
    list->AddNew()->couponId = 899;
    (*list)[0]->endTime = static_cast<std::uint64_t>(Clock::ServerMs() + kHour * 1000);
  }
  EXPECT_EQ(PayFor(15), 15);
  const LogRecorder log;
  Model().AddCoupon(899, 1, "Debug");
  EXPECT_EQ(log.errors, 1);
  Pass(1.1);
  EXPECT_TRUE(save.freeCouponList.empty() && save.payCouponList.empty() && save.curCouponList.empty());
}

TEST_F(OrderCoupons, TheLinesOfExtraRewardsComeAndGoWithTheCoupon) {
  const auto group = LoadAsset<NodeTemplate>("Activity/MultipleOrderReward/ExtraRewards")
                         ->Create(Badge()->Parent().get())
                         ->Add<MergeTaskItemMultipleOrderRewardGroup>();
  // The order pays 15 coins, of which a factor of 1.5 adds 7 after rounding down.
  group->Init(BaseOrderManager::Instance().GenerateOrder({.slot = SlotType::Special, .rewards = {{Coin, 15}}}));
  auto lines = [&] {
    group->RefreshCoin();
    group->RefreshDogHope();
    std::string shown;
    for (auto* text : group->GetNode()->AllBelow<Text>(false)) shown += text->text;
    return shown;
  };
  StartEvent("DOG_HOPE");
  Gain(kHalfMore, 1);
  EXPECT_EQ(lines(), "+7");
  // A second refresh must not add the line again.
  EXPECT_EQ(lines(), "+7");
  RunOut();
  EXPECT_EQ(lines(), "");
}

TEST_F(OrderCoupons, AnalyticsHearOfGrantStartAndOrder) {
  std::string heard;
  GameBIManager::Instance().onGameEvent += [&](GameEventType type, auto& first, auto& second, auto&) {
    // Ten characters keep "startTime:" and cut off the time itself, so the expected text doesn't
    // depend on the clock.
    if (EnumName(type).starts_with("GameEventMultipleCoupon")) heard += first + "|" + second.substr(0, 10) + "\n";
  };
  UserData::Instance().AddRes(kHalfMore, 1, ItemChangeReason::MainTaskReward);
  auto& orders = BaseOrderManager::Instance();
  orders.DebugFinishOrderIds.insert(orders.CurrentOrders()[0]->id);
  orders.FinishOrder(orders.CurrentOrders()[0]);
  EXPECT_EQ(heard, "couponId:851 count:1|MainTaskRe\ncouponId:851|startTime:\n851|startTime:\n");
  End();
}

}  // namespace
