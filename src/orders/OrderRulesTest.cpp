/*
 * Plays the rules of orders from their making to their hand-in, without looking at a card. A test
 * loads its tables with Use, fills slots through the creators (Slots) or directly (Ask), and
 * settles orders through HandIn or FinishOrder. Creators and hand-ins both change timers and
 * counters in the save, so the steps within a test build on each other and can't be reordered.
 * Skip moves the clock, which lets waits of hours be checked to the second.
 */
#include "app/UserData.h"
#include "merge/MergeManager.h"
#include "orders/BaseOrderManager.h"
#include "orders/CreatorCommon.h"
#include "orders/OrderConfigManager.h"
#include "orders/OrderHooks.h"
#include "sdk/save/ContentVersion.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
constexpr int kFlower = 101100, kVegetable = 101200, kBread = 111100;  // plus the level
constexpr int kCart = 100004;
using Texts = std::vector<std::string>;

// An empty board, no orders, and tables of the test's own. Items 1 to 6 of two chains may be ordered: each is as
// difficult as its level, and pays 15 coins a level.
class OrderRules : public GameTest {
 protected:
  OrderRules() {
    for (int cell = 0; cell < 63; ++cell) PutItem(cell, -1);
    ClearStorage(Orders().Record());
  }

  // Each list in tables replaces the default list of that name as a whole and isn't merged with
  // it: a test that brings its own "orderitem" has only those items.
  void Use(const char* tables) {
    std::string items;
    for (int chain : {kFlower, kVegetable})
      for (int level = 1; level <= 6; ++level)
        items += Format(R"({{"Id": {0}, "Difficulty": {1}, "Price": {2}, "Weight": 2, "WeightMultiple": 1,
                             "TiggerNumber": 4, "RecommendedNumber": 3}},)",
                        {chain + level, level, 15 * level});
    items.pop_back();
    auto document = Json::Parse(R"({"orderfix": [], "orderrandom": [], "orderextend": [], "orderhead": [],
        "orderfilter": [{"Id": 1, "FirstMin": -1, "FirstMax": -1, "SecondMax": -1, "ThirdMax": -1}],
        "orderweight": [{"Id": 1, "Level": 1, "OneItemWeight": 1}], "orderitem": [)" +
                                items + "]}");
    const auto own = Json::Parse(tables);
    for (auto* table : OrderConfigManager::Instance().Tables())
      if (own[table->key].IsList()) document.Set(table->key, own[table->key]);
    Write("configs/order/orderconfig", document.Write());
    OrderConfigManager::Instance().InitConfig();
  }

  static BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }
  static StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
  static int Coins() { return UserData::Instance().GetRes(ResourceId::Coin); }
  static OrderPtr Ask(std::vector<int> needs, int slot = SlotType::Special) {
    return Orders().GenerateOrder({.needs = std::move(needs), .type = OrderType::Fix, .slot = slot});
  }
  static OrderPtr InSlot(int slot) {
    for (auto& order : Orders().CurrentOrders())
      if (order->slot == slot) return order;
    return nullptr;
  }
  // The slots that a run of the creators fills.
  static std::vector<int> Slots(const OrderList& created = Orders().TryCreateOrder()) {
    // The default argument is evaluated at each call, so a bare Slots() runs the creators and
    // moves their timers.
    std::vector<int> slots;
    for (auto& order : created) slots.push_back(order->slot);
    return slots;
  }
  // Lays out the needed items from cell 60 on, so at most three fit, and returns the slots that
  // the hand-in itself refilled. The slot must hold an order, and value() throws when FinishOrder
  // refuses.
  std::vector<int> HandIn(int slot) {
    for (int cell = 60; int item : InSlot(slot)->needItemIds) PutItem(cell++, item);
    return Slots(Orders().FinishOrder(InSlot(slot)).value().created);
  }
  static void Bag(int item, BagType bag = BagType::Normal) {
    MergeManager::Instance().AddBagItem(MergeManager::GetEmptyItem(item, MergeItemStatus::open), kMain, bag);
  }
  const std::vector<int> kNone;
};

// All slots share one place in the table, fixIndex. So row 9, which needs level 5, also keeps back
// row 10, although that one needs no level and slot 5 is empty.
TEST_F(OrderRules, FixedOrdersComeInTheirOrderAndOneThatWaitsHoldsBackTheRest) {
  Use(R"({"orderfix": [{"Id": 7, "Slots": [1], "Requirements": [101102, 0]}, {"Id": 8, "Slots": [2], "Requirements": [101203]},
                       {"Id": 9, "Slots": [3, 4], "UnlockLevel": 5, "Requirements": [101101]},
                       {"Id": 10, "Slots": [5], "Requirements": [101101]},
                       {"Id": 11, "Slots": [6], "UnlockLevel": 8, "Requirements": [101101]},
                       {"Id": 12, "Slots": [6], "UnlockLevel": 20, "Requirements": [101101]}],
          "orderrandom": [{"Id": 5, "Filters": [1]}]})");
  EXPECT_EQ(Slots(), (std::vector{1, 2, 3}));
  EXPECT_EQ(InSlot(1)->id(), "Key_1_7");
  EXPECT_EQ(InSlot(1)->needItemIds(), std::vector{kFlower + 2});
  EXPECT_EQ(InSlot(2)->id(), "Key_2_8");
  EXPECT_EQ(InSlot(3)->id() + InSlot(3)->orgId(), "Key_3_3") << "a drawn one";
  Home().level = 5;
  EXPECT_EQ(Slots(), (std::vector{4, 5}));
  EXPECT_TRUE(Orders().HaveOrder(10));
  // HasOutgrown drops row 11, as 8 + 5 = 13 is below 20. Row 12 unlocks at exactly 20 and takes
  // slot 6.
  Home().level = 20;
  Slots();
  EXPECT_FALSE(Orders().HaveOrder(11)) << "it is for newcomers";
  EXPECT_TRUE(Orders().HaveOrder(12));
}

TEST_F(OrderRules, AVillagerWhoIsWaitingAlreadySendsAnother) {
  Use(R"({"orderfix": [{"Id": 7, "Slots": [1], "Requirements": [101102], "HeadId": 2},
                       {"Id": 8, "Slots": [2], "Requirements": [101203], "HeadId": 2}],
          "orderhead": [{"Id": 1}, {"Id": 2}]})");
  // An order joins the open ones as it is made, so row 8 already finds villager 2 waiting.
  // CreateFixed passes 0 instead, and 1 is the only other villager.
  Slots();
  EXPECT_EQ(InSlot(1)->headId(), 2);
  EXPECT_EQ(InSlot(2)->headId(), 1);
}

TEST_F(OrderRules, AHandInSettlesEverythingInOneStep) {
  Use(R"({"orderfix": [{"Id": 7, "Slots": [1], "Requirements": [101102, 101203]}, {"Id": 8, "Slots": [1], "Requirements": [101101]}]})");
  const auto order = Orders().TryCreateOrder().at(0);
  PutItem(5, kFlower + 2);
  EXPECT_FALSE(Orders().FinishOrder(order)) << "one of two items isn't enough";
  EXPECT_EQ(Coins() + Orders().FinishOrderCount(), 0);

  PutItem(3, kVegetable + 3);
  Texts told;
  auto& hooks = OrderHooks::Instance();
  // The order is worth 2 * 15 + 3 * 15 = 75 coins. The factor makes that 112.5, of which 112 are
  // paid, while totalDecoCoin grows by the plain 75.
  hooks.rewardFactors += [](int resource) { return resource == ResourceId::Coin ? 1.5f : 1; };
  hooks.onMade += [&](StorageOrderItem&, int price) {
    told.push_back(Format("made for {0} at {1}", {price, Coins()}));
  };
  hooks.onDone += [] { throw std::runtime_error("an event is broken"); };
  hooks.onDone += [&](const StorageOrderItem&, OrderStep step, const Vec3&) {
    told.push_back(Format("step {0} at {1}", {step, Coins()}));
  };
  GameBIManager::Instance().onGameEvent += [&](GameEventType type, auto& first, auto& second, auto& third) {
    if (type == GameEventType::GameEventFinishTask) told.push_back(first + " " + second + " " + third);
  };
  ASSERT_TRUE(Orders().FinishOrder(order));
  EXPECT_FALSE(Orders().FinishOrder(order));
  // The next order is made while the player still has 0 coins, and only AfterRewards finds the
  // pay. The listener that throws doesn't silence the one added after it.
  EXPECT_EQ(told, (Texts{"made for 15 at 0", "Key_1_7_0 Key_2_8 1", "step 0 at 0", "step 1 at 112"}));

  Pass(Pointer::kFrame);
  Kill();
  EXPECT_EQ(Coins(), 112);
  EXPECT_EQ(Home().totalDecoCoin, 75);
  EXPECT_EQ(MergeManager::Instance().GetLeftEmptyGridCount(kMain), 63);
  EXPECT_EQ(Orders().FinishOrderCount(), 1);
  EXPECT_TRUE(Orders().IsFinishOrder(7));
  EXPECT_EQ(Orders().Record().lastFinishOrder[1]->id(), "Key_1_7");
  EXPECT_EQ(InSlot(1)->id(), "Key_2_8");
}

TEST_F(OrderRules, BoardAndBagsMeetAnOrderTogether) {
  Use("{}");
  const int a = kFlower + 1, b = kFlower + 2, c = kFlower + 3, webbed = kFlower + 4;
  PutItem(0, a);
  Bag(a);
  Bag(b);
  Bag(b, BagType::Vip);
  PutItem(1, c);
  MergeManager::Instance().SetNewBoardItem(2, webbed, MergeItemStatus::locked, RefreshItemSource::none, kMain);
  // What an earlier need takes is gone for the later ones, so {a, a} finds 2 and then 1. The board
  // gives before the bags: only the second a comes out of a bag, but both b do, one from each. A
  // locked item counts as 0, and an order without needs is complete though not begun.
  struct {
    std::vector<int> needs, have, fromBag;
    bool isBegun, isComplete;
  } cases[] = {{{a, c}, {2, 1}, {}, true, true},           {{a, a}, {2, 1}, {a}, true, true},
               {{b, c, b}, {2, 1, 1}, {b, b}, true, true}, {{c, c}, {1, 0}, {}, true, false},
               {{webbed}, {0}, {}, false, false},          {{}, {}, {}, false, true}};
  for (auto& [needs, have, fromBag, isBegun, isComplete] : cases) {
    SCOPED_TRACE(testing::PrintToString(needs));
    const auto progress = Orders().Progress(*Ask(needs));
    for (std::size_t i = 0; i < have.size(); ++i) EXPECT_EQ(progress.needs.at(i).have, have[i]);
    EXPECT_EQ(progress.fromBag, fromBag);
    EXPECT_EQ(progress.isBegun, isBegun);
    EXPECT_EQ(progress.isComplete, isComplete);
  }
  EXPECT_TRUE(Orders().FinishOrder(Ask({}))) << "an order without needs doesn't block its slot";
  EXPECT_TRUE(Orders().FinishOrder(Ask({b, b})));
  EXPECT_EQ(MergeManager::Instance().GetBagCount(kMain) + MergeManager::Instance().GetBagCount(kMain, BagType::Vip), 1);
}

TEST_F(OrderRules, AnItemThatTheGameLacksIsWaived) {
  Use("{}");
  const auto order = Ask({424242, kFlower + 2});
  EXPECT_FALSE(Orders().FinishOrder(order));
  PutItem(0, kFlower + 2);
  EXPECT_TRUE(Orders().FinishOrder(order));
  EXPECT_EQ(MergeManager::Instance().GetLeftEmptyGridCount(kMain), 63);
  EXPECT_TRUE(Orders().FinishOrder(Ask({424242})));

  StorageManager::Instance().OwnRecord<StorageContentVersion>().highest = "v999_0_0";
  EXPECT_TRUE(Orders().FinishOrder(Ask({424242}))) << "a newer game will have it";
  EXPECT_FALSE(Orders().FinishOrder(Ask({kFlower + 2})));
}

TEST_F(OrderRules, ASlotWaitsFromItsHandInAlsoOverARestartOrAWrongClock) {
  Use(R"({"orderrandom": [{"Id": 6, "Filters": [1], "RefreshTime": 600}]})");
  EXPECT_EQ(Slots(), std::vector{4});
  // The hand-in runs the creators, which find the slot empty and start its 600 seconds. The very
  // first order had no timer and didn't wait.
  EXPECT_EQ(HandIn(4), kNone);
  const auto handedIn = Clock::UtcMs();
  Restart();
  Clock::SetUtcMs(handedIn + 599'000);
  EXPECT_EQ(Slots(), kNone);
  Skip(1);
  EXPECT_EQ(Slots(), std::vector{4});

  Skip(365 * 86400);
  HandIn(4);
  // The wait now begins a year in the future. HasWaited notices and starts it afresh, so the slot
  // is ready in 600 seconds and not in a year.
  Skip(-365 * 86400);
  EXPECT_EQ(Slots(), kNone);
  Skip(600);
  EXPECT_EQ(Slots(), std::vector{4});
}

// Both slots draw on one counter. Slot 1 begins a wave of 3 and leaves 2; slot 2 counts 3 - 1 = 2
// and leaves 1; the hand-in in slot 2 spends that last one. So slot 1 then gets nothing and starts
// its 240 seconds.
TEST_F(OrderRules, TheFirstTwoSlotsShareAWave) {
  Use(R"({"orderrandom": [{"Id": 1, "Filters": [1], "RefreshTime": 240, "Point": 3}]})");
  EXPECT_EQ(Slots(), (std::vector{1, 2}));
  EXPECT_EQ(HandIn(2), std::vector{2});
  EXPECT_EQ(HandIn(1), kNone);
  Skip(239);
  EXPECT_EQ(Slots(), kNone);
  Skip(1);
  // The new wave is 3 - 1 = 2, as slot 2 still has an open order: one now, one at the next
  // hand-in.
  EXPECT_EQ(Slots(), std::vector{1});
  EXPECT_EQ(HandIn(1), std::vector{1}) << "the wave is smaller by the order that was still open";
  EXPECT_EQ(HandIn(1), kNone);
}

TEST_F(OrderRules, TheThirdSlotWaitsOnlyWhileThereIsOtherWork) {
  Use(R"({"orderrandom": [{"Id": 5, "Filters": [1], "RefreshTime": 180}]})");
  Slots();
  EXPECT_EQ(HandIn(3), std::vector{3});
  // Only orders in slots up to 7 count as work, hence Slot1. Once the bread is on the board the
  // order is no work any more, and slot 3 fills without time passing.
  Ask({kBread + 1}, SlotType::Slot1);
  EXPECT_EQ(HandIn(3), kNone);
  PutItem(0, kBread + 1);
  EXPECT_EQ(Slots(), std::vector{3});
}

TEST_F(OrderRules, AFreeOrderAsksForTheBestSmallItemEveryEightHoursFromTheSecondDay) {
  Use(R"({"orderitem": [{"Id": 101108}, {"Id": 101106, "Price": 84}, {"Id": 101103}]})");
  PutItem(0, kFlower + 8);
  PutItem(1, kFlower + 3);
  PutItem(2, kFlower + 6);
  // At 14 + 9 = 23 hours the first day still forbids the order. At 24 hours the wait begins, and 8
  // hours later it is reached but not exceeded: one second is missing.
  for (int hours : {14, 9, 1, 8}) {
    Skip(hours * 3600);
    EXPECT_EQ(Slots(), kNone) << hours;
  }
  Skip(1);
  // The three slots share one timer, which the order in slot 1 restarts, so slots 2 and 3 stay
  // empty. Level 8 is too precious, which leaves level 6.
  EXPECT_EQ(Slots(), std::vector{1});
  EXPECT_EQ(InSlot(1)->needItemIds(), std::vector{kFlower + 6});
  EXPECT_EQ(HandIn(1), kNone);

  Ask({kFlower + 6}, SlotType::Slot1);
  Skip(8 * 3600 + 1);
  EXPECT_EQ(Slots(Orders().FinishOrder(InSlot(1)).value().created), std::vector{1});
  EXPECT_EQ(InSlot(1)->needItemIds(), std::vector{kFlower + 3}) << "the larger one has just been given away";
}

TEST_F(OrderRules, APileIsAskedForAsSoonAsThereIsOne) {
  Use(R"({"orderrandom": [{"Id": 15, "RefreshTime": 900}]})");
  Ask({kFlower + 2});
  for (int cell = 0; cell < 4; ++cell) PutItem(cell, kFlower + 2);
  for (int run = 0; run < 3; ++run, Skip(900)) EXPECT_EQ(Slots(), kNone) << "one of the four is spoken for";
  Skip(-900);
  const auto version = StorageManager::Instance().LocalVersion();
  EXPECT_EQ(Slots(), kNone);
  EXPECT_EQ(StorageManager::Instance().LocalVersion(), version) << "to ask again is nothing to save";
  // With the bag there are 5 - 1 = 4, which reaches TiggerNumber. The order asks for
  // RecommendedNumber, 3, and pays 3 * 30 = 90.
  Bag(kFlower + 2);
  EXPECT_EQ(Slots(), std::vector{7});
  EXPECT_EQ(InSlot(7)->needItemIds(), std::vector(3, kFlower + 2));
  EXPECT_EQ(InSlot(7)->rewardNums(), std::vector{90});
}

TEST_F(OrderRules, TheDrawFavoursTheNextStepOfAChainThatNobodyAsksFor) {
  Use(R"({"orderextend": [{"Id": 100004, "ExtendMergeLines": [101101, 101201]}]})");
  // Each state builds on those before it. The figures are multiples of the table's Weight of 2, so
  // 10000 means a weight of 20000; 0 also covers an item that isn't in the list.
  auto expect = [](const char* state, std::map<int, int> multiples) {
    const auto items = CreatorCommon::GetAvailableItems(SlotType::Slot1);
    for (auto [id, multiple] : multiples) {
      const auto found = std::ranges::find(items, id, &CreatorCommon::AvailableItem::id);
      EXPECT_EQ(found == items.end() ? 0 : found->weight, 2 * multiple) << id << " with " << state;
    }
  };
  PutItem(0, kFlower + 5);
  Bag(kFlower + 3);
  expect("two flowers", {{kFlower + 3, 1000}, {kFlower + 4, 10000}, {kVegetable + 4, 1000}});
  PutItem(1, kCart);
  expect("their generator", {{kFlower + 3, 1000}, {kVegetable + 1, 10000}});
  Ask({kFlower + 5});
  expect("an order that is met", {{kFlower + 5, 0}, {kFlower + 4, 100}, {kVegetable + 1, 10000}});
  Ask({kFlower + 6});
  expect("one that isn't", {{kFlower + 6, 0}, {kFlower + 4, 1}});
}

// The rows with Weight 9 must all stay out, and their weight makes a broken rule likely to show.
// Filter 9 has no row and 2 starts at level 2, which leaves 3 with its FirstMax of 4. Only
// vegetable 1 fits that; when the slot has just had it, the bound widens to admit a difficulty of
// 10, but not 11.
TEST_F(OrderRules, TheDrawLeavesOutWhatTheTablesForbidAndWidensItsBoundWhenNothingIsLeft) {
  Use(R"({"orderrandom": [{"Id": 6, "Filters": [9, 2, 3], "RefreshTime": -1}],
          "orderfilter": [{"Id": 2, "PlayerMin": 2, "FirstMax": -1}, {"Id": 3, "PlayerMax": 1, "FirstMax": 4, "FilterMergeLine": [111101]}],
          "orderitem": [{"Id": 101101, "Weight": 9, "UnlockLevel": 2}, {"Id": 101102, "Weight": 9, "ForbiddenSlot": [4]},
                        {"Id": 101103, "Weight": 9, "Generators": [130004]}, {"Id": 101104, "Weight": 9, "DiscardBuilds": [100004]},
                        {"Id": 101110, "Weight": 9, "ProgressUnlock": 1}, {"Id": 101106, "Weight": 9, "CompleteOrderId": 3},
                        {"Id": 101107, "Weight": 9, "IsRecyle": true}, {"Id": 111101, "Weight": 9}, {"Id": 77, "Weight": 9},
                        {"Id": 101201, "Weight": 1, "Difficulty": 4}, {"Id": 101202, "Weight": 1, "Difficulty": 10},
                        {"Id": 101203, "Weight": 9, "Difficulty": 11}]})");
  PutItem(0, kCart);
  Ask({kVegetable + 1});
  std::vector<int> asked;
  for (int round = 0; round < 6; ++round) {
    // A RefreshTime of -1 means no wait, yet the run inside the hand-in only turns the timer from
    // "order made" to "waiting". It takes this second run to fill the slot.
    ASSERT_EQ(Slots(), std::vector{4});
    asked.push_back(InSlot(4)->needItemIds[0] - kVegetable);
    HandIn(4);
  }
  EXPECT_EQ(asked, (std::vector{1, 2, 1, 2, 1, 2})) << "never what the slot has just had";
}

TEST_F(OrderRules, AnEventContinuesItsOwnSlotAndWithdrawsItsOrders) {
  Use("{}");
  OrderHooks::Instance().hidesCards = {};  // the test plays the event itself
  auto make = [](int row) {
    return Orders().GenerateOrder({.orgId = row,
                                   .needs = {kFlower + 2, kFlower + 3},
                                   .type = OrderType::CrazeOrder,
                                   .slot = SlotType::CrazeOrder,
                                   .extraRewards = {{ResourceId::Diamond, 4}},
                                   .coinFactor = 150});
  };
  // A creator is also asked when nothing was handed in. This one then answers with none, so the
  // event has to make its first order, 501, itself.
  OrderHooks::Instance().AddCreator(SlotType::CrazeOrder, [&](const OrderPtr& finished) {
    return finished && finished->type == OrderType::CrazeOrder ? make(502) : nullptr;
  });
  EXPECT_EQ(Slots(), kNone);
  make(501);
  const int diamonds = UserData::Instance().GetRes(ResourceId::Diamond);
  EXPECT_EQ(HandIn(60), std::vector{60});
  EXPECT_EQ(Coins(), 112);
  EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Diamond), diamonds + 4);

  Ask({kFlower + 1});
  Orders().TryRemoveOrder(OrderType::CrazeOrder);
  Orders().TryRemoveFinishOrderId(501);
  EXPECT_EQ(Orders().CurrentOrders().size(), 1u);
  EXPECT_FALSE(Orders().HaveOrder(502) || Orders().IsFinishOrder(501));
}

}  // namespace
