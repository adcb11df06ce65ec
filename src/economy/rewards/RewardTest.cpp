/*
 * Plays the reward economy from payment to display: flights to the currency bar, queued popups,
 * the chest, the tip, reward texts and the milestone bar. The tests on the Economy fixture compare
 * values that drift apart in time: what the wallet has (Has), what the bar shows (Counted) and
 * what callbacks have written into `told`. Pass lets time run between the checks, so the seconds
 * within a test add up and a changed wait shifts the checks after it.
 */
#include "app/SceneFsm.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/EconomyFixture.h"
#include "economy/energy/EnergyModel.h"
#include "economy/rewards/RewardWindows.h"
#include "engine/draw/Screen.h"
#include "framework/helpers/XUtility.h"
#include "merge/MergeMainController.h"
#include "ui/MilestoneBar.h"

namespace {

CommonRewardManager& Rewards() { return CommonRewardManager::Instance(); }
int InRewardBox() { return MergeManager::Instance().GetRewardCount(MergeBoardEnum::Main); }

// --- Flights and the bar ---

TEST_F(Economy, TenCoinsFlyAndTheBarCountsFromTheFirstLanding) {
  Give(Coin, 125);
  // The coins are in the wallet before they fly, so the bar has to stay 25 behind: 125 - 25 = 100
  // until the first one lands.
  Flights().FlyCurrency(Coin, 25, {}, Tell("landed"));
  EXPECT_EQ(InTheAir("ResourceItem"), 10);
  Spend(Diamond, 1);  // refreshes the whole bar
  Pass(1.05);
  EXPECT_EQ(Counted(Coin), 100);
  Pass(0.5);
  EXPECT_GT(Counted(Coin), 100);
  EXPECT_LT(Counted(Coin), 125);
  // 1.05 + 0.5 + 0.85 = 2.4 seconds have passed here, and 2.5 after the next wait, so the last
  // landing is pinned to that tenth of a second.
  Pass(0.85);
  EXPECT_EQ(told, "");
  Pass(0.1);
  EXPECT_EQ(told, "landed ");
  Pass(0.6);
  EXPECT_EQ(Counted(Coin), 125);
  EXPECT_EQ(InTheAir(), 0);
}

TEST_F(Economy, OverlappingFlightsNeverCountBackwardsAndSpendingCountsAtOnce) {
  int before = 0;
  for (int frame = 0; frame < 240; ++frame) {
    // Flights start at frames 0, 25 and 50, each while the one before is still under way. Three
    // times 40 less the 15 spent leaves 105.
    if (frame % 25 == 0 && frame < 75) {
      Give(Coin, 40);
      Flights().FlyCurrency(Coin, 40, {});
    }
    if (frame == 110) {
      Spend(Coin, 15);
      // Lowers the floor for this one frame. A bar that took the spending off a frame later would
      // fail the check below.
      before -= 15;
    }
    Engine::Step(Pointer::kFrame);
    // The exchange keeps this frame's count as the floor for the next.
    ASSERT_GE(Counted(Coin), std::exchange(before, Counted(Coin))) << frame;
  }
  EXPECT_EQ(Counted(Coin), 105);
}

TEST_F(Economy, AGemOfTheBoardShrinksAwayAndFliesToTheBar) {
  const auto* gem = MergeConfigManager::Instance().GetLevelItem(MergeItemType::diamonds, -1);
  const int before = Has(Diamond);
  PutItem(38, gem->Id);
  Pass(0.5);
  Press("cell 38");
  Press("cell 38");
  // The wallet gains the gem's value at the second press, while the bar keeps the old number until
  // the flight lands.
  EXPECT_EQ(Has(Diamond), before + gem->Value);
  EXPECT_EQ(Counted(Diamond), before);
  EXPECT_TRUE(MergeMainController::Instance()->GetNode()->FindDeep("Farewell"));
  Pass(3);
  EXPECT_EQ(Counted(Diamond), Has(Diamond));
}

TEST_F(Economy, AListFliesInItsOrderWithoutTouches) {
  // The Diamond entry has a count of 0 and leaves no trace in `told`. Coin stands in the list
  // twice, and both entries count: 20 + 30 = 50.
  const std::vector<ResData> rewards{{Coin, 20}, {Exp, 3}, {Diamond, 0}, {Energy, 5}, {kItem, 1}, {Coin, 30}};
  for (auto& reward : rewards) Give(reward.id, reward.count);
  auto& events = EventDispatcher::Instance();
  events.AddEventListener(EventEnum::UserDataUpdate,
                          [&](const BaseEvent& event) { Tell(std::to_string(event.datas.Get<int>(0)))(); });
  events.AddEventListener(EventEnum::MERGE_REWARD_REFRESH, Tell("item"));
  Flights().FlyObject(rewards, Tell("end"));
  // Neither entry gives anything to fly, so this list ends first, though it was started second.
  Flights().FlyObject({{Diamond, 0}, {ResourceId::NoAds, 1}}, Tell("nothing"));
  EXPECT_TRUE(PassUntil([] { return !InputBlock::Any(); }, 12));
  EXPECT_EQ(told, "nothing 104 201 102 item end ");
  EXPECT_EQ(Counted(Coin), 50);
}

TEST_F(Economy, TheSecondWaveWaitsOnlyForItsLastFlight) {
  Give(Diamond, 20);
  Flights().FlyObject({{Diamond, 20}, {kItem, 1}}, Tell("end"));
  // The list's end comes with the item's landing; the diamonds may still be in the air, so their
  // count is checked three seconds later.
  Pass(1.6);
  EXPECT_EQ(told, "end ");
  Pass(3);
  EXPECT_EQ(Counted(Diamond), UserData::Instance().GetRes(Diamond)) << "the diamonds have landed all the same";
}

TEST_F(Economy, EveryFlightLandsOnceWhateverIsMissingOrCutShort) {
  auto* token = Bar(Coin);
  const Vec3 to{1, 2, 3};
  for (const bool cutShort : {false, true}) {
    int landings = 0;
    // Eleven flights share this callback, among them a missing node, a count of 0 and ids without
    // a place of their own on the bar. Code that waits for a landing would hang if one of them
    // stayed silent, and would run on too early if one called twice.
    const Callback<void()> landed = [&] { ++landings; };
    Flights().FlyObject(kItem, {}, nullptr, {.trail = true, .glow = true}, landed);
    Flights().FlyObject(Ref<Node>(), {}, to, CurveFlight(), landed);
    Flights().FlyObject(token->Find("Icon"), {}, to, {.through = to}, landed);
    Flights().FlyObjectUpStraight(token->Find("Icon"), to, to, {}, landed);
    Flights().FlyFromCell(6, kItem, {}, token, 0.5, landed);
    Flights().DropObject(kItem, to, to, 1, landed);
    Flights().PerformFly(Coin, 25, {}, to, landed);
    Flights().FlyCurrency(Coin, 0, {}, landed);
    Flights().FlyCurrency(ResourceId::Hammer, 2, {}, landed);
    Flights().FlyCurrency(kItem, 2, {}, landed);
    Flights().FlyObject({{Coin, 1}}, landed);
    // Killing the tweens must not swallow the landings: the count stays 11, with no node left over
    // and touches allowed again.
    if (cutShort) Tweens::KillAll();
    Pass(3.2);
    EXPECT_EQ(landings, 11);
    EXPECT_EQ(InTheAir(), 0);
    EXPECT_FALSE(InputBlock::Any());
  }
}

TEST_F(Economy, AFeaturesOwnPlaceCountsWhileItIsShown) {
  const Ref<Node> entry = Node::Create(), box = MergeMainController::Instance()->rewardBtnTrans();
  // 915 lies within 911 to 920 and gets the feature's node. Once that node is inactive, the same
  // id falls back to the reward box, so a flight doesn't head for a place the player can't see.
  FlyTargets::Instance().Add(911, 920, [=] { return entry; });
  EXPECT_EQ(Flights().GetItemFlyTarget(915), entry);
  EXPECT_EQ(Flights().GetItemFlyTarget(kItem), box);
  EXPECT_EQ(Flights().GetItemFlyTarget(ResourceId::RareDecoCoin), MergeMainController::Instance()->backTrans());
  entry->SetActive(false);
  EXPECT_EQ(Flights().GetItemFlyTarget(915), box);
}

TEST_F(Economy, UnlimitedEnergyShowsItsTimeEachTime) {
  auto mark = Bar(Energy)->Find("Infinity");
  for (int round = 0; round < 2; ++round) {
    // 7,201,000 milliseconds are 120 minutes and one second, which leaves the bar time to show
    // 120:00 or 119:59. Skip(7200) and the 1.1 seconds after it then pass the end. The second
    // round shows that the mark comes back after it has once gone.
    EnergyModel::Instance().SetEnergyUnlimitedTimeDirectly(7'201'000);
    EXPECT_TRUE(PassUntil([&] { return OnBar(Energy) == "120:00" || OnBar(Energy) == "119:59"; }, 2));
    EXPECT_TRUE(mark->Active());
    Skip(7200);
    Pass(1.1);
    EXPECT_EQ(OnBar(Energy), std::to_string(Has(Energy)));
    EXPECT_FALSE(mark->Active());
  }
}

TEST_F(Economy, ABarThatIsCalledBackOnItsWayOutStays) {
  auto& bar = CurrencyGroupManager::Instance();
  bar.SetActive(false, true, Tell("out"));
  Pass(0.1);
  // The call back to the screen comes 0.1 seconds into the way out. Its callback is told first,
  // but the overtaken one must still run, or whoever waits for it would hang.
  bar.SetActive(true, false, Tell("in"));
  Pass(1);
  EXPECT_EQ(told, "in out ");
  EXPECT_TRUE(Shows(UINameConst::UICurrencyGroup));
}

TEST_F(Economy, AListDoesNotFlyOnOverTheLogin) {
  Flights().FlyObject({{Exp, 3}, {Energy, 5}, {Coin, 30}}, Tell("landed"));
  // Stops in the middle of the list, so that some of it has yet to fly when the login comes.
  // Touches and held amounts must be free soon after, for nothing will land to free them.
  Pass(0.5);
  SceneFsm::Instance().BackToLogin();
  Pass(0.1);
  EXPECT_FALSE(InputBlock::Any());
  EXPECT_EQ(CurrencyGroupManager::Instance().HeldBack(Coin), 0);
  Pass(2);
  EXPECT_EQ(InTheAir(), 0);
}

// --- Popups ---

class RewardPopups : public Economy {
 protected:
  std::size_t Cards() const { return Find("Root/rewardGroup")->AllBelow<CommonRewardItem>(false).size(); }
  // Keeps a reference to this popup's own button, since the next popup has a node at the same
  // path. The reference turns null when the popup is destroyed. The 1.1 seconds let the cards come
  // out, as a tap before that does nothing.
  void Claim() {
    const Ref<Node> popup = Find("Root/getRward");
    Pass(1.1);
    Press("Root/getRward");
    EXPECT_TRUE(PassUntil([&] { return !popup; }));
  }
};

TEST_F(RewardPopups, PayAtOnceAndComeOneAfterTheOther) {
  const int diamonds = Has(Diamond), inBox = InRewardBox();
  // The Energy entry has a count of 0: it isn't paid, but it still gets a card, hence the three
  // cards below.
  Rewards().PopReward(
      {{{Coin, 30}, {Energy, 0}, {kItem, 1}}, ItemChangeReason::Debug, {}, Tell("closed1"), Tell("claimed1")});
  Rewards().PopReward(
      {{{Diamond, 7}}, ItemChangeReason::Debug, ShowRewardType::TaskBox, Tell("closed2"), Tell("claimed2")});
  EXPECT_EQ(Has(Coin), 30);
  EXPECT_EQ(Has(Diamond), diamonds + 7);
  EXPECT_EQ(InRewardBox(), inBox + 1);
  Pass(0.3);
  // A tap after 0.3 seconds comes too early. Had it counted, `told` would hold claimed1 by the
  // check below.
  Press("Root/getRward");
  Pass(0.6);
  EXPECT_EQ(told, "") << "not before all cards are out";
  EXPECT_EQ(Cards(), 3u);
  Claim();
  EXPECT_EQ(told, "claimed1 closed1 ");
  Pass(0.7);
  EXPECT_EQ(Counted(Coin), 30);
  // The diamonds are paid since the start, but the second popup's hold keeps them off the bar
  // until its own claim.
  EXPECT_EQ(Counted(Diamond), diamonds) << "those have not flown yet";
  Claim();
  EXPECT_EQ(told, "claimed1 closed1 claimed2 closed2 ");
  EXPECT_EQ(Has(Diamond), diamonds + 7);
  EXPECT_FALSE(Shows(UINameConst::UIPopupReward));
}

TEST_F(RewardPopups, NineRewardsAreAllPaidAndShownAsEightAndOne) {
  Rewards().PopCommonReward(std::vector(9, ResData{Coin, 1}), {}, Tell("closed"));
  Pass(1);
  EXPECT_EQ(Cards(), 8u);
  Claim();
  Pass(1);
  EXPECT_EQ(Cards(), 1u);
  // The caller's callback belongs to the last page, so closing the page of eight tells nothing
  // yet.
  EXPECT_EQ(told, "");
  Kill();
  EXPECT_EQ(Has(Coin), 9);
}

TEST_F(RewardPopups, ClosedByOthersTheyStillCallOnceAndTheBarCatchesUp) {
  // -1 stands for a popup closed without a tap, 0.5 for one closed half a second after it, while
  // it is on its way out. Both must lead to the same calls and the same count.
  for (const double claimedFor : {-1.0, 0.5}) {
    told.clear();
    Rewards().PopCommonReward({{Coin, 5}}, {}, Tell("first"));
    // An empty list still makes a popup, which has to follow the first one.
    Rewards().PopRoomBoxReward({}, Tell("second"));
    Pass(1);
    if (claimedFor > 0) {
      Press("Root/getRward");
      Pass(claimedFor);
    }
    UIManager::Instance().CloseWindow(UINameConst::UIPopupReward);
    Pass(2.5);
    EXPECT_EQ(Counted(Coin), Has(Coin));
    Claim();
    EXPECT_EQ(told, "first second ");
  }
}

TEST_F(RewardPopups, NoneFollowsThePlayerToTheLogin) {
  // The first popup opens and eleven wait. The login drops those with their holds, but the wallet
  // keeps all 12 coins, because payment doesn't wait for a popup.
  for (int i = 0; i < 12; ++i) Rewards().PopCommonReward({{Coin, 1}}, {});
  SceneFsm::Instance().BackToLogin();
  Pass(0.2);
  EXPECT_FALSE(Shows(UINameConst::UIPopupReward));
  EXPECT_EQ(CurrencyGroupManager::Instance().HeldBack(Coin), 0);
  EXPECT_EQ(Has(Coin), 12);
}

TEST_F(Economy, OneResourceOfTheBarRisesAboveAWindowAndGoesBack) {
  UIPopupRewardItemController::Show({{Coin, 1}}, Tell("closed"));
  Pass(0.6);
  auto& bar = *CurrencyGroupManager::Instance().GetCurrencyUseController();
  auto plus = Bar(Energy)->Find("ButtonAdd");
  EXPECT_FALSE(Pointer::Reaches(plus.get()));
  // One above the highest window is enough to bring Energy's button within reach, while the star's
  // button stays covered.
  bar.SetMultiGroupCanvasSortOrder({Energy}, UIManager::Instance().GetMaxSortingOrder() + 1);
  EXPECT_TRUE(Pointer::Reaches(plus.get()));
  EXPECT_FALSE(Pointer::Reaches(Find("Root/ResourcesGroup/Slider/ButtonAdd")));
  // Coin was never raised; naming it here must do no harm.
  bar.RecoverMultiGroupCanvasSortOrder({Energy, Coin});
  Pointer::Press(plus);
  Pass(0.3);
  EXPECT_EQ(told, "closed ") << "the tap came to the dark area";
}

TEST_F(Economy, TheBarRisesAboveAWindowWhileRewardsLandInItAndTakesNoTouchesThere) {
  Open(UINameConst::UIPopupSet);
  auto& bar = *CurrencyGroupManager::Instance().GetCurrencyUseController();
  auto& window = *UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupSet);
  const auto isBarAbove = [&] { return bar.GetCanvas().order > window.GetCanvas().order; };
  const auto star = bar.Find("Root/ResourcesGroup/Slider/ButtonAdd");
  Flights().FlyCurrency(Coin, 25, {});
  // The last of the coins lands by 2.5 seconds, as in the first test, so the bar has to stay up a
  // little longer than the flight. Two seconds later it is back below the window.
  Pass(2.6);
  EXPECT_TRUE(isBarAbove()) << "the last coin has just landed";
  EXPECT_FALSE(Pointer::Reaches(star.get()));
  Pass(2);
  EXPECT_FALSE(isBarAbove());

  Flights().FlyCurrency(Coin, 25, {});
  Pass(0.2);
  // The window goes while the coins are in the air. The bar must take touches again at once and
  // not wait for the landing.
  window.CloseWindowWithinUIMgr(/*destroy=*/true);
  EXPECT_TRUE(Pointer::Reaches(star.get()));
}

TEST_F(RewardPopups, WhatEventsStillOweIsPaidOnceAtTheTap) {
  Rewards().PopActivityUnCollectReward({{Coin, 5}}, {}, Tell("closed1"), Tell("collected1"));
  // Joins the first debt in the same window, so a single tap pays 5 + 7 = 12.
  Rewards().PopActivityUnCollectReward({{Coin, 7}}, {}, Tell("closed2"), Tell("collected2"));
  Pass(0.5);
  EXPECT_EQ(Has(Coin), 0);
  const auto collect = Find("Root/Button")->Get<Button>();
  Press("Root/Button");
  // A second click on the same button finds no debts left and pays nothing.
  collect->onClick();
  EXPECT_EQ(Has(Coin), 12);
  Claim();
  // Both `collected` run at the tap, but the `closed` callbacks wait until the second reward popup
  // has gone as well.
  EXPECT_EQ(told, "collected1 collected2 ");
  Claim();
  Pass(0.3);
  EXPECT_EQ(told, "collected1 collected2 closed1 closed2 ");
}

TEST_F(RewardPopups, WhatIsOwedIsPaidOnceAlsoWhenItsWindowWasHiddenMeanwhile) {
  Rewards().PopActivityUnCollectReward({{Coin, 100}}, {});
  // Closing drops the debt without paying it. The event then brings it again, and the tap pays
  // 100, not 200.
  UIManager::Instance().CloseWindow(UINameConst::UIPopupActivityUnCollectReward);
  Rewards().PopActivityUnCollectReward({{Coin, 100}}, {});
  Pass(0.5);
  Press("Root/Button");
  EXPECT_EQ(Has(Coin), 100);
}

TEST_F(Economy, AChestPaysAtOnceAndClosesOnlyWhenItHasOpened) {
  UIGameGetRewardController::Show({{Coin, 5}}, ChestType::Stage, Tell("closed"), ItemChangeReason::Debug);
  EXPECT_EQ(Has(Coin), 5);
  Pass(1.05);
  // The chest is still opening, so this tap has no effect. The one after another 1.1 seconds
  // closes the window.
  Press("Root/ButtonGroup/GetButton");
  Pass(1.1);
  EXPECT_EQ(told, "");
  Press("Root/ButtonGroup/GetButton");
  Pass(0.3);
  EXPECT_EQ(told, "closed ");
}

TEST_F(Economy, ATipStaysOnTheScreenPointsAtItsPlaceAndGoes) {
  // So far to the right that a bubble of three columns would stick out. Its right edge has to end
  // at half the screen's width, in world units, while the arrow keeps to x = 3.2.
  const Vec3 place{3.2f, 1};
  auto show = [&] {
    Rewards().ShowNormalBoxReward(place, std::vector(4, ResData{Coin, 1}));
    Pass(0.3);
  };
  show();
  auto* bubble = Find("Root/Arrow")->Parent().get();
  EXPECT_NEAR(XUtility::GetWorldRect(bubble).Max().x, Screen::kWidth / 2 / Screen::kUnits, 0.01);
  EXPECT_NEAR(Find("Root/Arrow")->Position().x, place.x, 0.01);
  // A touch inside the bubble doesn't close it. After about 2.3 seconds it is still there; the
  // next second passes its limit of three.
  Press("Root/Item0");
  Pass(2);
  EXPECT_TRUE(Shows(UINameConst::UICommonNormalBox));
  Pass(1);
  EXPECT_FALSE(Shows(UINameConst::UICommonNormalBox));
  show();
  Press("100,100");
  Pass(0.3);
  EXPECT_FALSE(Shows(UINameConst::UICommonNormalBox));
}

// --- Texts and cells ---

TEST(RewardTexts, AreReadStrictly) {
  // Blanks around a number and a leading plus are accepted, and so is a negative count.
  EXPECT_EQ(RewardModal::ParseReward("101,20# +102 ,-5"), (std::vector<ResData>{{101, 20}, {102, -5}}));
  EXPECT_EQ(RewardModal::ParseReward(""), std::nullopt);
  // In turn: an empty piece after the separator, a missing count, a letter behind the digits, and
  // a number too large for an int.
  for (auto* text : {"101,20#", "101", "101,2x", "101,99999999999"})
    EXPECT_THROW(RewardModal::ParseReward(text), std::invalid_argument) << text;
  EXPECT_EQ(CommonRewardItem::CountText({ResourceId::Infinity_Energy, 7200}), "2h");
  EXPECT_EQ(CommonRewardItem::CountText({ResourceId::NoAds, 1}), "");
}

TEST_F(Economy, MilestonesStandEvenlyAndTheirCellsAreUsedAgain) {
  auto* node = LoadAsset<NodeTemplate>("Common/MilestoneBar")->Create(Flights().EffectRoot());
  node->Get<MilestoneBar>()->Show(30, {{10}, {50}, {200, {Coin, 1}}});
  // Three marks give three steps of equal width. 10 fills the first third, and 30 is halfway from
  // 10 to 50, so the bar stands at 1/3 + 1/6 = 0.5.
  EXPECT_FLOAT_EQ(node->Get<Slider>()->value, 0.5f);
  EXPECT_TRUE(node->Find("Marks/Mark0/Reached")->Active());
  EXPECT_FALSE(node->Find("Marks/Mark1/Reached")->Active());
  const auto first = node->Find("Marks/Mark0");
  node->Get<MilestoneBar>()->Show(30, {{40}});
  // The reference from the first call still works, so the cell was kept. It has to lose its old
  // state, as 30 is short of 40, and the cells left over are hidden.
  EXPECT_FALSE(first->Find("Reached")->Active());
  EXPECT_FALSE(node->Find("Marks/Mark1")->Active());
}

}  // namespace
