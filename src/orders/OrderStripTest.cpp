/*
 * Plays the strip of order cards in the running game through presses, drags and passing time. Ask
 * makes an order, announces it to the strip and lets its card arrive; Give presses the button on
 * that card. The coins are settled at the press, while the bar, the cards and the buttons follow
 * over the next seconds, so the tests compare Coins() with Bar() and the open orders with Shown().
 * The lengths of Pass therefore matter: they choose the moment within a hand-in that is looked at.
 */
#include "app/UserData.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "engine/core/Random.h"
#include "engine/testing/LogRecorder.h"
#include "merge/MergeManager.h"
#include "orders/BaseOrderController.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderConfigManager.h"
#include "orders/OrderHooks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"
#include "ui/Entries.h"
#include "ui/UIManager.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
constexpr int kFlower = 101100, kVegetable = 101200;  // plus the level

// An empty board, and only the orders that the test makes.
class OrderStrip : public GameTest {
 protected:
  OrderStrip() {
    for (int cell = 0; cell < 63; ++cell) PutItem(cell, -1);
    // With the index past the last row CreateFixed has nothing more to make. The fixed orders that
    // are open already have to be removed as well.
    Orders().Record().fixIndex = static_cast<int>(OrderConfigManager::Instance().OrderFixList.size());
    Orders().TryRemoveOrder(OrderType::Fix);
    OrderHooks::Instance().hidesCards = {};  // the tests play the live events themselves
    Pass(0.5);
  }

  static BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }
  static BaseOrderController& Strip() { return *BaseOrderController::Instance(); }
  static int Coins() { return UserData::Instance().GetRes(ResourceId::Coin); }
  // Announce is needed because GenerateOrder is called here directly and not by a run of the
  // creators that the strip started. The extra time lets the card take its place before a test
  // looks at it.
  OrderPtr Ask(std::vector<int> needs, int type = OrderType::Fix, std::vector<ResData> extra = {}) {
    auto order = Orders().GenerateOrder({.needs = std::move(needs), .type = type, .slot = 100, .extraRewards = extra});
    Orders().Announce({order});
    Pass(0.7);
    return order;
  }
  // From left to right, as the player sees them.
  static OrderList Shown() {
    auto cards = Strip().GetNode()->AllBelow<BaseOrderArea>(false);
    // Sorted by position on the screen, since the order of the nodes needn't match it.
    std::ranges::sort(cards, {}, [](auto* card) { return card->GetNode()->Position().x; });
    OrderList orders;
    for (auto* card : cards) orders.push_back(card->Order());
    return orders;
  }
  static Node* On(const OrderPtr& order, std::string_view path) {
    return &*Strip().GetTaskItem(order->id())->Find(path);
  }
  static std::string TextOn(const OrderPtr& order, std::string_view path) { return On(order, path)->Get<Text>()->text; }
  static void Give(const OrderPtr& order) { Pointer::Press(On(order, "Button")); }
  std::string Bar() const { return Find("Root/ResourcesGroup/CurrencyBarGroup0/Text")->Get<Text>()->text; }
  bool SaysNoOrders() const { return Strip().Find("Viewport/Content/MergeHeroine")->Active(); }
};

TEST_F(GameTest, TheFirstOrderIsHandedInFromWhatTheFirstGeneratorGives) {
  auto& strip = *BaseOrderController::Instance();
  ASSERT_EQ(strip.Cards().size(), 3u);
  Drag("cell 30", "cell 31");
  Pass(0.5);
  Drag("cell 31", "cell 32");
  Pass(0.7);
  for (int tap = 0; tap < 2; ++tap, Pass(0.8)) Press("cell 32");
  // Ids in a chain rise by one with each level, so two items of wanted - 1 merge into the one that
  // the first card asks for.
  const int wanted = strip.GetOrderAreaByIndex(0)->GetFirstNeedItemId();
  std::vector<std::string> seeds;
  for (int cell = 0; cell < 63; ++cell)
    if (auto item = MergeManager::Instance().GetBoardItem(cell, kMain); item->id == wanted - 1)
      seeds.push_back("cell " + std::to_string(cell));
  ASSERT_EQ(seeds.size(), 2u);
  Drag(seeds[0], seeds[1]);
  Pass(0.5);
  Pointer::Press(strip.GetOrderAreaByIndex(0)->Guide());
  Pass(3.5);
  EXPECT_GT(UserData::Instance().GetRes(ResourceId::Coin), 0);
  EXPECT_EQ(strip.Cards().size(), 3u) << "the next neighbour has come";
}

TEST_F(OrderStrip, CardsStandByHowNearTheyAreAndANewlyCompleteOneComesIntoView) {
  PutItem(0, kFlower + 2);
  PutItem(1, kVegetable + 2);
  const auto untouched = Ask({kFlower + 5}), half = Ask({kFlower + 2, kFlower + 3}), other = Ask({kFlower + 6}),
             complete = Ask({kVegetable + 2});
  EXPECT_EQ(Shown(), (OrderList{complete, half, untouched, other}));
  EXPECT_TRUE(On(half, "RewardList/MergeTaskRewardItem0/Done")->Active());
  EXPECT_FALSE(On(half, "RewardList/MergeTaskRewardItem1/Done")->Active() || On(half, "Button")->Active());

  PutItem(1, -1);
  // Scrolls the strip to the left until its first card is out of reach. Otherwise the last check
  // would pass even if the strip never moved back to the newly complete card.
  Pointer::Drag(On(untouched, "BG"), On(complete, "BG"));
  Pass(1);
  ASSERT_EQ(Shown().front(), half);
  ASSERT_FALSE(Pointer::Reaches(On(half, "RewardList/MergeTaskRewardItem0")));
  PutItem(2, kFlower + 6);
  Pass(0.1);
  EXPECT_EQ(On(other, "")->Get<Animator>()->Current(), "Finish_01");
  Pass(0.6);
  // Cards that are equally near keep the places they had: the former complete one still stands
  // before untouched, although it was asked for later.
  EXPECT_EQ(Shown(), (OrderList{other, half, complete, untouched}));
  EXPECT_TRUE(Pointer::Reaches(On(other, "Button")));
}

TEST_F(OrderStrip, AHandInIsPaidAtOnceShownStepByStepAndAlone) {
  PutItem(0, kFlower + 2);
  PutItem(1, kFlower + 2);
  PutItem(2, kVegetable + 2);
  const auto first = Ask({kFlower + 2, kFlower + 2}), second = Ask({kVegetable + 2});
  OrderPtr next;
  // The follow-up wants the same vegetable as second, and the board has only one. Whichever is
  // handed in first therefore takes the item from the other, whose button has to go.
  OrderHooks::Instance().AddCreator(SlotType::LimitLine, [&](const OrderPtr& finished) {
    return finished == first ? next = Orders().GenerateOrder({.needs = {kVegetable + 2}, .slot = 55}) : nullptr;
  });
  OrderHooks::Instance().canBuild = [] { return Coins() > 0; };
  const LogRecorder log;
  Give(first);
  const int pay = first->rewardNums[0];
  EXPECT_EQ(Coins(), pay);
  // This press falls into the hand-in of first and must have no effect: a second one would change
  // Coins() and the cards while the first is still being shown.
  Give(second);
  Pass(1.3);
  EXPECT_EQ(Bar(), "0") << "the coins are still flying";
  // canBuild is true already, as the coins were added at the press. The button still waits until
  // they have reached the bar.
  EXPECT_FALSE(Strip().TaskButton()->Active());
  EXPECT_EQ(Shown(), (OrderList{first, second}));
  EXPECT_FALSE(On(second, "Button")->Get<Button>()->interactable) << "it doesn't invite a tap that does nothing";
  Pass(2.2);
  EXPECT_EQ(Bar(), std::to_string(pay));
  EXPECT_TRUE(Strip().TaskButton()->Active());
  EXPECT_EQ(Shown(), (OrderList{second, next}));

  Give(next);
  Pass(3);
  EXPECT_FALSE(On(second, "Button")->Active()) << "its item is gone";
  EXPECT_FALSE(SaysNoOrders());
  PutItem(2, kVegetable + 2);
  Pass(0.1);
  Give(second);
  Pass(3);
  EXPECT_TRUE(SaysNoOrders());
  EXPECT_EQ(log.errors, 0) << log.lines;
}

TEST_F(OrderStrip, TheButtonOfTheRepairsIsHeardOnceAsItComes) {
  bool canBuild = false;
  OrderHooks::Instance().canBuild = [&] { return canBuild; };
  auto isHeard = [this] { return Sounds().find("sfx_red_point") != std::string::npos; };
  EXPECT_FALSE(PassUntil(isHeard, 1.2));
  canBuild = true;
  EXPECT_TRUE(PassUntil(isHeard, 1.2));
  EXPECT_TRUE(Strip().TaskButton()->Active());
  // The first sound has to end before the last check, which could otherwise not tell it from a
  // second one.
  EXPECT_TRUE(PassUntil([&] { return !isHeard(); }));
  EXPECT_FALSE(PassUntil(isHeard, 1.2));
}

TEST_F(OrderStrip, ThePlayerIsAskedBeforeTheBagGives) {
  PutItem(0, kFlower + 2);
  MergeManager::Instance().AddBagItem(MergeManager::GetEmptyItem(kFlower + 2, MergeItemStatus::open), kMain);
  const auto order = Ask({kFlower + 2, kFlower + 2});
  // Going by what follows, ButtonCancel is the button that consents: ButtonBreak and ButtonClose
  // leave the coins at 0, and only the third round pays. The window shows just the item that the
  // bag would give, not the one from the board.
  auto answer = [&](const char* button) {
    Give(order);
    Pass(0.6);
    ASSERT_TRUE(Shows(UINameConst::UIPopupCompleteOrder));
    EXPECT_EQ(Find("Root/Content")->AllBelow<Image>(false).size(), 3u) << "one item: its plate, itself and the bag";
    Press(button);
    Press("Root/ButtonGroup/ButtonCancel");  // too late, or once too often
    Pass(0.5);
  };
  answer("Root/ButtonGroup/ButtonBreak");
  answer("Root/BG/ButtonClose");
  EXPECT_EQ(Coins(), 0);
  answer("Root/ButtonGroup/ButtonCancel");
  EXPECT_EQ(Coins(), order->rewardNums[0]);
  EXPECT_EQ(MergeManager::Instance().GetBagCount(kMain), 0);
}

TEST_F(OrderStrip, AnOrderWhoseItemGoesWhileThePlayerIsAskedLeavesTheOthersTheirTurn) {
  auto& boards = MergeManager::Instance();
  boards.AddBagItem(MergeManager::GetEmptyItem(kFlower + 2, MergeItemStatus::open), kMain);
  PutItem(0, kVegetable + 2);
  const auto first = Ask({kFlower + 2}), second = Ask({kVegetable + 2});
  Give(first);
  Pass(0.6);
  // The item vanishes between the question and the answer, so the consent can't be carried out.
  // The strip must then be free again, or the press on second would be ignored.
  boards.RemoveBagItem(0, kMain);
  Press("Root/ButtonGroup/ButtonCancel");
  Pass(0.7);
  EXPECT_EQ(Coins(), 0);
  Give(second);
  EXPECT_EQ(Coins(), second->rewardNums[0]);
}

TEST_F(OrderStrip, WhoeverLeavesInTheMiddleOfAHandInIsPaidOnceAndFindsTheCardsInOrder) {
  const auto staying = Ask({kVegetable + 5});
  int earned = 0;
  // The three moments fall at different steps of the hand-in. Leaving may cut off the flight of
  // the coins, so the bar has to show the full sum on return, and the card of the finished order
  // must not come back.
  for (const double seconds : {0.1, 1.0, 2.2}) {
    PutItem(0, kFlower + 2);
    const auto order = Ask({kFlower + 2});
    Give(order);
    Pass(seconds);
    GoHome();
    GoToBoard();
    Pass(1.5);
    EXPECT_EQ(Coins(), earned += order->rewardNums[0]) << seconds;
    EXPECT_EQ(Bar(), std::to_string(earned));
    EXPECT_EQ(Shown(), OrderList{staying});
  }
}

TEST_F(OrderStrip, HastyFingersAndEventsLeaveOneCardForEachOrderAndNoCoinAstray) {
  int earned = 0;
  auto make = [](int slot) {
    return Orders().GenerateOrder(
        {.needs = std::vector(Random::Range(1, 4), kFlower + Random::Range(1, 3)), .type = slot, .slot = slot});
  };
  for (auto slot : {SlotType::Slot4, SlotType::Slot5, SlotType::LimitTime, SlotType::CrazeOrder})
    OrderHooks::Instance().AddCreator(slot, [=] { return make(slot); });
  OrderHooks::Instance().onDone += [&](const StorageOrderItem& order, OrderStep step, const Vec3&) {
    if (step == OrderStep::AfterRewards) earned += order.rewardNums[0];
  };
  const LogRecorder log;
  // A press is tried only on a complete card. When there is none, the values from 22 to 45 fall
  // through to the drag, so that scrolling is more frequent than its own four values suggest.
  // PutItem may also overwrite an item that an open order relies on, which makes complete cards
  // incomplete again.
  for (int step = 0; step < 500; ++step, Pass(Random::Range(0.0f, 0.3f))) {
    const int what = Random::Range(0, 60);
    auto* card = Strip().GetOrderAreaByIndex(Random::Range(0, 3));
    if (what < 22)
      PutItem(Random::Range(0, 8), what < 3 ? -1 : kFlower + Random::Range(1, 3));
    else if (what < 46 && card && card->IsComplteTask())
      Pointer::Press(card->Guide());
    else if (what < 50)
      Drag("200,1060", what % 2 ? "700,1060" : "20,1060");
    else if (what < 54)
      Orders().TryRemoveOrder(what % 2 ? OrderType::LimitTime : OrderType::CrazeOrder);
    else if (what < 59)
      Orders().AutoTryCreateOrder();
    else {
      GoHome();
      GoToBoard();
    }
    UIManager::Instance().CloseWindow(UINameConst::UIPopupMergeInformation, true);
  }
  // Lets a hand-in that is still running come to its end. Only then must cards and open orders
  // match one to one, and the bar equal what AfterRewards counted.
  Pass(5);
  EXPECT_GT(Orders().FinishOrderCount(), 8);
  EXPECT_TRUE(std::ranges::is_permutation(Shown(), Orders().CurrentOrders()));
  for (auto* card : Strip().Cards()) EXPECT_EQ(card->GetState(), BaseOrderArea::State::Waiting);
  EXPECT_EQ(Bar(), std::to_string(earned));
  EXPECT_EQ(log.errors, 0) << log.lines;
}

TEST_F(OrderStrip, EventsStandFirstDressTheirCardsAndTakeThemAway) {
  auto& hooks = OrderHooks::Instance();
  bool isRunning = true;
  hooks.rewardFactors += [&](int) { return isRunning ? 1.5f : 1; };
  hooks.fillCard += [&](const StorageOrderItem& order, OrderCardInfo& card) {
    if (order.type == OrderType::LimitTime) card.marks.push_back({ResourceId::Diamond, order.extraRewardNums[0]});
    if (isRunning) card.marks.push_back({20101, 6});
    // The event withdraws its orders from within fillCard, that is, while the strip is busy
    // filling that very card. The strip has to bear the card going away under it.
    if (!isRunning && order.type == OrderType::CrazeOrder) Orders().TryRemoveOrder(OrderType::CrazeOrder);
    if (order.type >= OrderType::LimitTime) card.timeLeft = "09:59";
    if (order.type == OrderType::CrazeOrder) card.series = {"Well", 0.4f, "2/5", {ResourceId::Energy, 30}};
  };
  Entries().Add({.key = "Dc_GameTested",
                 .place = EntryPlace::Strip,
                 .path = [] { return "Common/RewardItem"; },
                 .canCreate = [] { return true; }});
  PutItem(0, kFlower + 2);
  const auto plain = Ask({kFlower + 2}), express = Ask({kFlower + 3}, OrderType::LimitTime, {{ResourceId::Diamond, 4}}),
             craze = Ask({kFlower + 4}, OrderType::CrazeOrder);
  // The plain order is the only complete one and still comes last: orders of events go before the
  // others, however near those are.
  EXPECT_EQ(Shown(), (OrderList{craze, express, plain}));
  EXPECT_LT(Entries().GetDynamicEntry("Dc_GameTested")->Position().x, On(craze, "")->Position().x);
  // Two texts are joined here: "X1.5" for the factor and "6" from the mark.
  EXPECT_EQ(TextOn(plain, "StartGroup/Start0/Double") + TextOn(plain, "StartActivity/Mark0/Text"), "X1.56");
  EXPECT_EQ(TextOn(express, "StartActivity/Mark0/Text") + " " + TextOn(express, "TimeGroup/TimeText"), "4 09:59");
  EXPECT_EQ(TextOn(craze, "Person/Series/Slider/Text") + " " + TextOn(craze, "Person/Series/NumText"), "2/5 30");
  EXPECT_TRUE(On(craze, "Person/PortraitSpine")->Children().empty());

  isRunning = false;  // the event finds its time over when the card next asks
  hooks.hidesCards += [](int type) { return type == OrderType::LimitLine; };
  // Longer than the second between two calls of fillCard, so the card has asked again and the
  // event has withdrawn its order.
  Pass(1.4);
  Ask({kFlower + 6}, OrderType::LimitLine);
  EXPECT_FALSE(Orders().IsOrderRequirementItem(kFlower + 6)) << "its order has no card";
  const auto later = Ask({kFlower + 5});
  EXPECT_EQ(Shown(), (OrderList{express, plain, later}));
  for (auto* path : {"Person/Series", "TimeGroup", "StartActivity/Mark0", "StartGroup/Start0/Double"})
    EXPECT_FALSE(On(later, path)->Active()) << path << " is left from the card's former order";
}

TEST_F(OrderStrip, AHandPointsAtTheFirstCardForAFewOrdersAfterTheTutorial) {
  PutItem(0, kFlower + 2);
  const auto first = Ask({kFlower + 2}), second = Ask({kFlower + 2});
  // The hand shows from 5 finished orders up to 9, and both ends are tested on either side. Both
  // cards are complete, but only the first gets it.
  for (auto [finished, points] : {std::pair{4, false}, {5, true}, {9, true}, {10, false}}) {
    Orders().Record().finishOrderCount = finished;
    Pass(1.1);
    EXPECT_EQ(On(first, "Arrow")->Active(), points) << finished;
    EXPECT_FALSE(On(second, "Arrow")->Active());
  }
}

TEST_F(OrderStrip, ASlotFillsWhileThePlayerStays) {
  StorageManager::Instance().GetStorage<StorageHome>().level = 2;
  PutItem(0, 100004);
  // While the board of an event is the current one, 11 seconds bring no order. Back on the main
  // board the strip has to run the creators by itself, since the test never calls them.
  MergeManager::Instance().Refresh(MergeBoardEnum::ShootMouse);
  Pass(11);
  EXPECT_TRUE(SaysNoOrders()) << "nothing is drawn from an event's board";
  MergeManager::Instance().Refresh(kMain);
  EXPECT_TRUE(PassUntil([] { return Shown().size() == 2; }, 31));
  EXPECT_FALSE(SaysNoOrders());
}

TEST_F(OrderStrip, TheFrenzyButtonExplainsItselfAndLaterStepsThrough) {
  auto* button = Find("Root/TaskList/EnergyTorrentBtn");
  auto& level = StorageManager::Instance().GetStorage<StorageHome>().level;
  auto& frenzy = EnergyTorrentModel::Instance();
  EXPECT_FALSE(button->Active());
  level = 20;
  Pass(1);
  // Each press goes one step on, and after 4 the round starts again at 1. The button shows the
  // child that is named after the current number.
  for (int times : {2, 4, 1}) {
    Pointer::Press(button);
    Pass(0.4);
    EXPECT_EQ(frenzy.GetMultiply(), times);
    EXPECT_TRUE(button->Find(std::to_string(times))->Active());
  }
  while (frenzy.IsUnlock4Multiply()) --level;
  // The level has been lowered just until 4 is locked again. Here a press opens the window that
  // explains the button instead of going one step on.
  Pointer::Press(button);
  EXPECT_TRUE(Shows(UINameConst::UIPopupEnergyTorrentStart));
}

}  // namespace
