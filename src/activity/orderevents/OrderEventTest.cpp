/*
 * Plays the three order events the way a player would and checks their orders, cards, windows and
 * payments. Most tests start a run with rows given as JSON or with the shipped ones, then come to
 * the board, where the join window opens and the order already stands in its slot. Orders are
 * handed in by a tap on the card or straight through the order manager, while the clock is moved
 * by hand. The models are singletons, so inside a test each step builds on what the steps before
 * it left. The last test runs against a test server instead.
 */
#include "activity/ActivityFixture.h"
#include "activity/ActivityManager.h"
#include "activity/orderevents/CrazeOrderModel.h"
#include "activity/orderevents/EventOrderCreator.h"
#include "activity/orderevents/LimitOrderLineModel.h"
#include "activity/orderevents/LimitTimeOrderModel.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "engine/ui/Controls.h"
#include "orders/BaseOrderController.h"
#include "orders/OrderConfigManager.h"
#include "testing/OnlineTest.h"

namespace {

constexpr std::string_view kExpressWindow = UINameConst::UIPopupLimitedTimeOrder;
constexpr std::string_view kLineWindow = UINameConst::UIPopupLimitOrderLine;
constexpr std::string_view kCrazeWindow = UINameConst::UICrazeOrderMain;

// The cart goes to cell 29, so the items that an order needs are laid from cell 30 on and don't
// land on it.
constexpr int kFlowerCart = 100004, kFreeCell = 30;

// Rows 502 and 503 share level 15, so 503 must never be offered. Row 502 asks for two items, of
// difficulty 4 and 8, and pays seven of item 101, which the tests count as diamonds.
constexpr const char* kExpress = R"({"limittimeordersetting": [{"Id": 1, "OpenTime": 30}], "limittimeorderconfig": [
  {"Id": 501, "Level": 5, "MinDifficulty": [2], "MaxDifficulty": [2], "RewardIds": [101], "RewardNums": [1]},
  {"Id": 502, "Level": 15, "MinDifficulty": [4, 8], "MaxDifficulty": [4, 8], "RewardIds": [101], "RewardNums": [7]},
  {"Id": 503, "Level": 15, "MinDifficulty": [2], "MaxDifficulty": [2], "RewardIds": [101], "RewardNums": [2]}]})";

// Tests that join expect group 2, which serves levels 9 to 13 here: orders of 60, 60 and 120
// minutes, then nine of item 101. Groups 1 and 3 are there for the choice by level.
constexpr const char* kLine = R"({"timeorderlinegroup": [
  {"Id": 1, "Level": 8, "OrderIds": [551]},
  {"Id": 2, "Level": 13, "OrderIds": [551, 552, 553], "RewardIds": [101, 102], "RewardNums": [9, 500]},
  {"Id": 3, "Level": 15, "OrderIds": [553]}], "timeorderlineconfig": [
  {"Id": 551, "MinDifficulty": [2], "MaxDifficulty": [4], "OpenTime": 60},
  {"Id": 552, "MinDifficulty": [2], "MaxDifficulty": [4], "OpenTime": 60},
  {"Id": 553, "MinDifficulty": [2], "MaxDifficulty": [4], "OpenTime": 120}]})";

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }
int DifficultyOf(int item) { return OrderConfigManager::Instance().GetOrderItemDifficulty(item); }

// The player has found the first generator.
class OrderEventTest : public Playing<GameTest> {
 protected:
  // Orders are drawn from what the player can make. Without the cart unlocked, none of the events
  // would find an item to ask for, and no window would open.
  OrderEventTest() { PutItem(29, kFlowerCart); }

  // Join windows open on the way to the board, so a player who stands there already is sent home
  // first. The wait lets the window come up.
  void EnterBoard() {
    GoHome();
    GoToBoard();
    Pass(1.2);
  }
  // The order exists as soon as the window shows; the tap merely closes the window, so that the
  // card can be reached.
  void Join(std::string_view type, std::string tables = {}) {
    StartEvent(type, 1, 48, std::move(tables));
    EnterBoard();
    Tap("Root/Button");
  }
  static OrderPtr OrderOf(int type) {
    const auto found = std::ranges::find_if(Orders().CurrentOrders(), [&](auto& order) { return order->slot == type; });
    return found != Orders().CurrentOrders().end() ? *found : nullptr;
  }
  // Null when no card stands in the slot, so a call without a part asks whether there is a card.
  static Node* OnCard(int type, std::string_view part = {}) {
    auto* card = BaseOrderController::Instance()->GetTaskItemByType(type);
    return card ? card->Find(part).get() : nullptr;
  }
  // An order for two items fills cells 30 and 31. ASSERT_TRUE leaves just this function; a caller
  // that must stop too wraps the call in ASSERT_NO_FATAL_FAILURE.
  void PutNeeds(int type) {
    const auto order = OrderOf(type);
    ASSERT_TRUE(order) << type;
    for (int cell = kFreeCell; int item : order->needItemIds) PutItem(cell++, item);
  }
  // With a finger, and until the next card stands.
  void Give(int type) {
    ASSERT_NO_FATAL_FAILURE(PutNeeds(type));
    Pass(0.1);
    Tap(OnCard(type, "Button"));
    Pass(3);
  }
  // Goes past the card and its animations. The order is looked up anew in each round, because
  // handing one in puts the next in its place.
  void GiveAtOnce(int type, int count) {
    for (int i = 0; i < count; ++i) {
      ASSERT_NO_FATAL_FAILURE(PutNeeds(type));
      ASSERT_TRUE(Orders().FinishOrder(OrderOf(type)));
    }
  }
};

// --- What all three do ---

TEST_F(OrderEventTest, APlayerJoinsOnlyWhileTheRunOutlastsTheOrders) {
  // "minutes" is the time that the orders need together; for the line that is the sum over group
  // 2, 240 minutes. A run that ends exactly then is refused, and one millisecond more is enough.
  struct Case {
    ActivityEntityBase& event;
    const char* tables;
    std::int64_t minutes;
  };
  for (auto [event, tables, minutes] :
       {Case{LimitTimeOrderModel::Instance(), kExpress, 30},
        Case{LimitOrderLineModel::Instance(), kLine, 60 + 60 + 120}, Case{CrazeOrderModel::Instance(), "", 24 * 60}}) {
    // The refusal comes first: a join would leave an order in the slot, and the check for none
    // would then fail.
    for (const int spare : {0, 1}) {
      // This run would end right now, so what is added to its end is exactly the time left to the
      // player.
      auto run = ActivityRun::Around(event.Guid(), 1, 0);
      run.endTime += minutes * 60'000 + spare;
      run.config = tables;
      ActivityManager::Instance().StartByHand(run);
      EXPECT_EQ(event.TryPopup(event.Info().popups[0].step).has_value(), spare > 0) << event.Guid();
      EXPECT_EQ(OrderOf(*event.Info().owns.orderSlot) != nullptr, spare > 0) << event.Guid();
    }
  }
}

TEST_F(OrderEventTest, AnOrderLeavesWhenItsTimeIsUpWithOrWithoutItsCard) {
  Join("LIMIT_TIME_ORDER", kExpress);
  Join("LIMIT_ORDER_LINE", kLine);
  Skip(600);
  // The countdown must go on from the saved end: 30 minutes less the 10 skipped leaves just under
  // 20.
  Restart();
  Pass(1);
  EXPECT_TRUE(TextOf(OnCard(OrderType::LimitTime, "TimeGroup/TimeText")).starts_with("00:19:"));
  Skip(1200);
  Pass(2);
  EXPECT_FALSE(OrderOf(OrderType::LimitTime) || OnCard(OrderType::LimitTime));
  ASSERT_TRUE(OrderOf(OrderType::LimitLine));

  GoHome();
  Skip(1800);
  Pass(1.1);
  EXPECT_FALSE(OrderOf(OrderType::LimitLine));
  EnterBoard();
  EXPECT_FALSE(Shows(kExpressWindow) || Shows(kLineWindow)) << "nobody joins twice";
}

TEST_F(OrderEventTest, AnOrderIsNotHandedInOnceItsEventWouldNotHearOfIt) {
  Join("LIMIT_ORDER_LINE", kLine);
  ASSERT_NO_FATAL_FAILURE(PutNeeds(OrderType::LimitLine));
  Skip(kHour);  // its card still stands
  // Row 551 gives 60 minutes, and they are over. Nothing has taken the order away yet, so the
  // refusal has to come from the hand-in itself.
  EXPECT_FALSE(Orders().FinishOrder(OrderOf(OrderType::LimitLine)));
}

// One order is handed in before the second run starts. The line has then moved on to row 552, so
// finding 551 again proves that its progress was reset, and the express order has to come back
// although it was already paid.
TEST_F(OrderEventTest, ANewRunTakesTheOldOrderAwayAndOffersTheSameRowsAgain) {
  struct Case {
    const char *type, *tables;
    int slot;
    std::string_view window, row;
  };
  for (auto& [type, tables, slot, window, row] :
       {Case{"LIMIT_TIME_ORDER", kExpress, OrderType::LimitTime, kExpressWindow, "502"},
        Case{"LIMIT_ORDER_LINE", kLine, OrderType::LimitLine, kLineWindow, "551"}}) {
    Join(type, tables);
    GiveAtOnce(slot, 1);
    StartEvent(type, 0.5, 48, tables);
    // Checked before the player returns to the board: the start of the run alone has to clear the
    // slot.
    EXPECT_FALSE(OrderOf(slot)) << type;
    EnterBoard();
    ASSERT_TRUE(Shows(window)) << type;
    ASSERT_TRUE(OrderOf(slot)) << type;
    EXPECT_EQ(OrderOf(slot)->orgId(), row);
    Tap("Root/Button");
  }
  EXPECT_EQ(TextOf(OnCard(OrderType::LimitLine, "Person/Series/Slider/Text")), "0/3");
}

// No item has difficulty 5, and the range 5 to 5 must reach up to 8 rather than down to 4. For 64
// to 64 there is nothing harder, and then each of the four will do.
TEST_F(OrderEventTest, ARangeWithoutAnItemIsWidened) {
  Home().level = 3;  // the cart gives difficulties 1, 2, 4 and 8
  struct Case {
    int min, max;
    std::set<int> allowed;
  };
  for (auto& [min, max, allowed] : {Case{4, 4, {4}}, Case{5, 5, {8}}, Case{64, 64, {1, 2, 4, 8}}}) {
    const auto needs = EventOrderCreator{.type = OrderType::LimitLine}.DrawNeeds({min}, {max});
    ASSERT_EQ(needs.size(), 1u) << min;
    EXPECT_TRUE(allowed.contains(DifficultyOf(needs[0]))) << min;
  }
  // A range of 0 to 0 finds nothing, and the caller gets an empty list. With takesAnyAtLast the
  // same range still yields one item.
  EXPECT_TRUE(EventOrderCreator{.type = OrderType::LimitLine}.DrawNeeds({0}, {0}).empty());
  EXPECT_EQ((EventOrderCreator{.type = OrderType::LimitTime, .takesAnyAtLast = true}.DrawNeeds({0}, {0}).size()), 1u);
}

// A run that can't make an order must not use up the player's one chance to join: the same run
// opens its window at the next visit, once the cart is unlocked.
TEST_F(OrderEventTest, APlayerJoinsOnceAnOrderCanBeMade) {
  struct Case {
    const char *type, *tables;
    int slot;
    std::string_view window;
  };
  for (auto& [type, tables, slot, window] : {Case{"LIMIT_TIME_ORDER", kExpress, OrderType::LimitTime, kExpressWindow},
                                             Case{"LIMIT_ORDER_LINE", kLine, OrderType::LimitLine, kLineWindow},
                                             Case{"CRAZE_ORDER", "", OrderType::CrazeOrder, kCrazeWindow}}) {
    // Needed in each round, as the round before has unlocked the cart again.
    MergeManager::Instance().RemoveUnLockMergeItem(kFlowerCart);
    StartEvent(type, 1, 48, tables);
    EnterBoard();
    EXPECT_FALSE(OrderOf(slot) || Shows(window)) << type;
    MergeManager::Instance().AddUnlockMergeItem(kFlowerCart);
    EnterBoard();
    EXPECT_TRUE(OrderOf(slot) && Shows(window)) << type;
    Tap("Root/Button");
  }
}

TEST_F(OrderEventTest, AJoinWaitsForTheMessageOfACouponThatStartsOnTheSameWayToTheBoard) {
  StartEvent("LIMIT_TIME_ORDER", 1, 48, kExpress);
  GoHome();
  // Gained between home and board, so that its message and the join window both want to open on
  // the same visit.
  Gain(ResourceId::ExtraOrderRewardCouponCoin1_5Free_30, 1);
  GoToBoard();
  Pass(1.2);
  EXPECT_FALSE(Shows(kExpressWindow));
  // Closes the coupon's message; the join window follows without another visit to the board.
  Tap("Root/Buttons/Button");
  EXPECT_TRUE(Shows(kExpressWindow));
}

// The first row in table order whose level is at least the player's is taken, without sorting.
// With craze levels 30, 10, 20 a player of level 9 gets 30, since that row comes first. Level 40
// is beyond them all and gets the last row's level, 20. For the express order the last level is
// 15, and of its two rows 502 wins.
TEST_F(OrderEventTest, RowsAreChosenByTheFirstLevelThatReachesThePlayers) {
  auto& express = LimitTimeOrderConfigManager::Instance();
  auto& lines = LimitOrderLineConfigManager::Instance();
  auto& craze = CrazeOrderConfigManager::Instance();
  express.InitConfig(kExpress);
  lines.InitConfig(kLine);
  craze.InitConfig();
  craze.InitConfig(R"({"crazeordersetting": [], "crazestageconfig": [],
    "crazeorderconfig": [{"Id": 1, "Level": 30}, {"Id": 2, "Level": 10}, {"Id": 3, "Level": 20}]})");
  struct Case {
    int level, express, line, craze;
  };
  for (auto& expected : {Case{5, 501, 1, 30}, Case{9, 502, 2, 30}, Case{15, 502, 3, 30}, Case{40, 502, 3, 20}}) {
    EXPECT_EQ(express.OfferFor(expected.level)->Id, expected.express) << expected.level;
    EXPECT_EQ(lines.LineFor(expected.level)->Id, expected.line) << expected.level;
    EXPECT_EQ(craze.AdaptOrderLevel(expected.level), expected.craze) << expected.level;
  }
}

// Five orders fill the first shipped stage, so the rise in energy shows that its gift was paid.
// Clearing the event lets the player join the same run again, which is otherwise refused.
TEST_F(OrderEventTest, TheDebugPanelEndsAndResetsAnEvent) {
  Join("CRAZE_ORDER");
  const int energy = Has(Energy);
  Option("订单狂热", "crazeNum", "5");
  EXPECT_GT(Has(Energy), energy);
  Option("订单狂热", "CrazeOrderSetEnd");
  Skip(10);
  Pass(1.1);
  EXPECT_FALSE(OrderOf(OrderType::CrazeOrder));
  Option("订单狂热", "ClearCrazeOrder");
  EXPECT_TRUE(CrazeOrderModel::Instance().CanShowJoin());
}

// --- Each of them ---

TEST_F(OrderEventTest, AnExpressOrderPaysItsGiftOnce) {
  StartEvent("LIMIT_TIME_ORDER", 1, 1, kExpress);
  EnterBoard();
  ASSERT_TRUE(Shows(kExpressWindow));
  // The window shows the whole time of the order, not a countdown, so the text is exact even a
  // second after it opened.
  EXPECT_EQ(TextAt("Root/ItemContent/Right/NumText") + " " + TextAt("Root/TimeGroup/TimeText"), "7 00:30:00");
  Tap("Root/Button");
  const auto order = OrderOf(OrderType::LimitTime);
  ASSERT_TRUE(order);
  EXPECT_EQ(order->orgId(), "502");
  // The sum over both needed items of row 502.
  EXPECT_EQ(CommonUtils::GetTaskGetDifficulty(order.get()), 4 + 8);
  EXPECT_EQ(BaseOrderController::Instance()->GetOrderAreaByIndex(0)->Order(), order);

  const int diamonds = Has(Diamond);
  Give(OrderType::LimitTime);
  EXPECT_EQ(Has(Diamond), diamonds + 7);
  EnterBoard();
  EXPECT_FALSE(Shows(kExpressWindow) || OrderOf(OrderType::LimitTime));
}

// Each order's time starts when the one before is handed in. After 50 of the second order's 60
// minutes the third still shows almost its full 120.
TEST_F(OrderEventTest, ALineGivesEachOrderItsTimeAndPaysOnceAfterTheLast) {
  Join("LIMIT_ORDER_LINE", kLine);
  Give(OrderType::LimitLine);
  Skip(3000);
  Give(OrderType::LimitLine);
  EXPECT_EQ(TextOf(OnCard(OrderType::LimitLine, "Person/Series/Slider/Text")), "2/3");
  EXPECT_TRUE(TextOf(OnCard(OrderType::LimitLine, "TimeGroup/TimeText")).starts_with("01:59:"));

  Pointer::Press(OnCard(OrderType::LimitLine, "Person/Series"));
  // The window rests for half a second before the bottles move, so at 0.6 the first is on its way
  // and the tap on the button must do nothing.
  Pass(0.6);
  Tap("Root/Button");
  ASSERT_TRUE(Shows(kLineWindow)) << "its bottles are still being answered";
  // The count is saved after the last new bottle has moved, which makes it a sign that the
  // catching up is over.
  ASSERT_TRUE(PassUntil([] { return LimitOrderLineModel::Instance().Saved().animNum == 2; }));
  // The line has three orders, so the fourth bottle is hidden. The button over the whole screen
  // waits for the last order.
  EXPECT_FALSE(Find("Root/Content/4")->Active() || Find("Root/keydown")->Active());
  Tap("Root/Button");
  EXPECT_FALSE(Shows(kLineWindow) || Shows(UINameConst::UIPopupReward));

  const int diamonds = Has(Diamond);
  PutNeeds(OrderType::LimitLine);
  Pass(0.1);
  Tap(OnCard(OrderType::LimitLine, "Button"));
  // The gift is paid with the hand-in itself, before any window opens. What follows only shows it,
  // and the same sum after TakeRewards proves that it isn't paid twice.
  EXPECT_EQ(Has(Diamond), diamonds + 9);
  Pointer::Press(OnCard(OrderType::LimitLine, "Person/Series"));
  Pass(1);
  EXPECT_FALSE(Shows(kLineWindow)) << "it would hide the rest of the hand-in";
  // The nine are owned already, but the bar must not count them until they have been shown.
  EXPECT_EQ(CurrencyGroupManager::Instance().HeldBack(ResourceId::Diamond), 9);
  Pass(3);
  Tap("Root/keydown");
  TakeRewards();
  EXPECT_EQ(Has(Diamond), diamonds + 9);
  EXPECT_EQ(TextAt("Root/ResourcesGroup/CurrencyBarGroup0/Text"), std::to_string(Has(Coin)));
  EXPECT_FALSE(OrderOf(OrderType::LimitLine));
}

// Stage totals are cumulative, so the order whose number equals a stage's OrderNum is the one that
// fills it and carries its gifts; the others carry none. Each stage is reported once, as it fills.
TEST_F(OrderEventTest, ACrazeClimbsThroughItsStagesWithinOneTime) {
  std::string reported;
  GameBIManager::Instance().onGameEvent += [&](GameEventType type, auto& stage, auto&, auto&) {
    if (type == GameEventType::GameEventOrederTask) reported += stage;
  };
  Join("CRAZE_ORDER");
  auto& tables = CrazeOrderConfigManager::Instance();
  const std::int64_t end = CrazeOrderModel::Instance().Saved().joinEndTime;
  for (int number = 1; number <= tables.TotalOrderNum(); ++number) {
    const auto order = OrderOf(OrderType::CrazeOrder);
    ASSERT_TRUE(order) << number;
    auto* fills = tables.CrazeStageConfigList.First([&](auto& stage) { return stage.OrderNum == number; });
    EXPECT_EQ(order->extraRewardIds(), fills ? fills->RewardIds : ListColumn<int>()) << number;
    EXPECT_GT(order->rewardNums[0], OrderConfigManager::Instance().GetOrderItemPrice(order->needItemIds[0])) << number;
    // Handing in must not extend the time, unlike in the line.
    EXPECT_EQ(CrazeOrderModel::Instance().Saved().joinEndTime, end);
    // Nine are handed in by now. The first stage took 5 and the second ends at 13, so the card
    // reads 9 - 5 of 13 - 5.
    if (number == 10) {
      Pass(2);
      EXPECT_EQ(TextOf(OnCard(OrderType::CrazeOrder, "Person/Series/Slider/Text")), "4/8");
    }
    GiveAtOnce(OrderType::CrazeOrder, 1);
  }
  EXPECT_EQ(reported, "12345");
  EXPECT_FALSE(OrderOf(OrderType::CrazeOrder));
  ASSERT_TRUE(PassUntil([this] { return Shows(kCrazeWindow); }));
  EXPECT_TRUE(PassUntil([this] { return Find("Root/RewardGroup/5/Reward/Item1/Tick")->Active(); }));
  End();
}

TEST_F(OrderEventTest, TheCrazesBarMovesOnFromWhereItWasLastSeen) {
  Join("CRAZE_ORDER");
  GiveAtOnce(OrderType::CrazeOrder, 7);
  Home().crazeOrder.animStage = 3;
  CrazeOrderModel::Instance().OpenWindow();
  const auto bar = Find("Root/RewardGroup/Slider")->Get<Slider>();
  Pass(0.4);
  EXPECT_EQ(bar->value, 3);
  EXPECT_FALSE(Find("Root/RewardGroup/1/Finish")->Active());
  Pass(0.4);
  Press("20,20");
  // Saved before the bar moves, so it reads 7 although the bar is still on its way.
  EXPECT_EQ(Home().crazeOrder.animStage, 7);
  Pass(0.6);
  ASSERT_TRUE(Shows(kCrazeWindow));
  EXPECT_FLOAT_EQ(bar->value, 7);
  EXPECT_TRUE(Find("Root/RewardGroup/1/Finish")->Active());
  EXPECT_FALSE(Find("Root/RewardGroup/2/Finish")->Active());
  Press("20,20");
  Pass(0.4);
  EXPECT_FALSE(Shows(kCrazeWindow));
}

// --- With the server ---

using OrderEventOnline = Playing<OnlineTest>;

TEST_F(OrderEventOnline, ALineWaitsOutAStartWithoutANetworkAndWithAWrongClock) {
  const auto now = Clock::ServerMs();
  const Json run = Json::Object{{"ActivityType", "OPS_EVENT_TYPE_LIMIT_ORDER_LINE"},
                                {"StartTime", now - kHour * 1000},
                                {"EndTime", now + 4 * kDay * 1000},
                                {"Config", Json::Parse(R"({"timeorderlinegroup": []})")}};  // gives way to the shipped
  server.Enter("activities/line.json", run.Write());
  Start();
  PutItem(29, kFlowerCart);
  Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::LimitOrderLine);
  EnergyTorrentModel::Instance().RecordShowStart();  // the frenzy's introduction would come first
  Option("1_界面", "UpdateActivity");                // asks the server again
  GoHome();
  GoToBoard();
  ASSERT_TRUE(PassUntil([this] { return Shows(kLineWindow); }));
  auto hasCard = [] { return BaseOrderController::Instance()->GetTaskItemByType(OrderType::LimitLine) != nullptr; };
  EXPECT_TRUE(PassUntil(hasCard));

  Device::Get().reachability = Reachability::None;
  // The clock goes on by a day while the server is set back by one, so by the server's time hardly
  // anything has passed and the order is still open.
  Skip(kDay);
  server.aheadMs = -kDay * 1000;
  Restart();
  // Without a network the time can't be confirmed, and the card must stay away rather than be
  // judged by the device's clock.
  EXPECT_FALSE(PassUntil(hasCard, 2));
  Device::Get().reachability = Reachability::Local;
  EXPECT_TRUE(PassUntil(hasCard, 90));
}

}  // namespace
