/*
 * Plays the event through the screen, with taps, presses and passing time, and checks what was
 * won, what the tile's bar says and what the save holds. Begin loads small tables whose levels pay
 * 1, 10 and 100 diamonds, so that Won() tells by its digits which levels were paid and whether one
 * was paid twice. Join skips the poster and starts the bananas, and most tests set out from there.
 */
#include "activity/catswimming/CatSwimmingModel.h"
#include "activity/leaderboard/WeeklyFixture.h"
#include "engine/core/ServerClock.h"
#include "merge/MergeMainController.h"
#include "merge/MergeNeighbours.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::string_view kStart = UINameConst::UICatSwimmingStart, kMain = UINameConst::UICatSwimmingMain;
constexpr std::string_view kAtHome = "Dc_HomeCatSwimming", kTile = "Dc_GameCatSwimming";
constexpr int kGenerator = 100004;

class CatSwimmingTest : public PlayingWeekly<GameTest> {
 protected:
  static CatSwimmingModel& Model() { return CatSwimmingModel::Instance(); }
  // Levels at 10, 30 and 60 pay 1, 10 and 100 diamonds. Every paid tap drops a banana.
  void Begin() {
    // The event lasts 48 hours, which a later test skips to reach its end. A weight of 1 out of 1
    // leaves no draw without a banana.
    StartEvent("CAT_SWIMMING", 1, 48, R"({
      "catswimmingconfig": [{"Level": 1, "Score": 10, "RewardId": [101], "RewardNum": [1], "RewardShowIndex": 101},
                            {"Level": 2, "Score": 30, "RewardId": [101, 40001], "RewardNum": [10, 1]},
                            {"Level": 3, "Score": 60, "RewardId": [101], "RewardNum": [100]}],
      "catswimmingproductconfig": [{"ItemId": 100004, "OutPut": [30101], "Weight": [1], "MaxWeight": 1}],
      "catswimmingglobalconfig": [{"MaxPlayerCount": 20, "LeastEnterBoardScore": 100}],
      "catswimmingleaderboardrewardconfig": []})");
  }
  void Join() {
    Begin();
    // Marks the poster as seen, so that coming home later doesn't open it over what a test looks
    // at.
    Model().RecordOf({})->isPreOpen = true;
    Model().ShowStartView();
    Pass(1.1);
  }
  int Won() const { return Has(Diamond) - diamonds; }
  static std::string Bar() { return TextOf(OnEntry(kTile, "Slider/Text")); }

  const int diamonds = Has(Diamond);
};

TEST(CatSwimmingDrop, FollowsTheWeightsAndLeavesTheRestToNothing) {
  CatSwimming::ProductConfig row;
  row.OutPut = {30101, 30102};
  row.Weight = {30, 20};
  // The draws stand on both sides of each limit: 30 is past the first weight and becomes 0 for the
  // second, and 50 is past both, so the rest up to 99 gives -1.
  for (auto [draw, item] : {std::pair(0, 30101), {29, 30101}, {30, 30102}, {49, 30102}, {50, -1}, {99, -1}})
    EXPECT_EQ(row.OutputAt(draw), item) << draw;
}

TEST_F(CatSwimmingTest, ThePosterComesOnceAtHomeAndOnlyTheMainWindowStartsTheBananas) {
  Begin();
  PutItem(kCell, kGenerator);
  Press("cell 31");
  Press("cell 31");
  EXPECT_EQ(Count(kBanana), 0);
  EXPECT_FALSE(Shows(kStart) || OnEntry(kTile));

  ComeHome();
  ASSERT_TRUE(Shows(kStart));
  EXPECT_EQ(TextAt("Root/RewardGroup/Viewport/Content/Level2/Number"), "3");
  Tap("Root/CloseButton");
  ASSERT_TRUE(Shows(kMain));
  Tap("Root/RankButton");
  EXPECT_EQ(TextAt("Root/RankButton/Tip/Text"), "Collect 100 points to join the leaderboard.");
  Tap("Root/Button");
  ASSERT_TRUE(PassUntil([] { return OnEntry(kTile); }));
  Pass(1);
  EXPECT_EQ(TextOf(OnEntry(kTile, "Mark")), "0/100");
  const int energy = Has(Energy);
  Press("cell 31");
  Press("cell 31");
  EXPECT_GT(Count(kBanana), 0);
  // A banana for each energy spent. The check before it keeps 0 == 0 from passing.
  EXPECT_EQ(Count(kBanana), energy - Has(Energy));
  ComeHome();
  EXPECT_FALSE(Shows(kStart));
}

TEST_F(CatSwimmingTest, ADropGrowsWithTheFrenzyAndFindsRoomOnAFullBoard) {
  Join();
  const auto heard = Hear("Monkey");
  auto tap = [](MergeTap tap) {
    // Sends the tap straight to the listeners, so the test can choose the doublings, board and
    // producer without spending energy.
    MergeNeighbours::Instance().onPaidTap(tap);
    return tap.ignoreUse;
  };
  // Two doublings lead from 30101 to 30103, and nine stop at 30104, the end of the chain. The
  // other board and the unknown producer drop nothing.
  tap({.index = kCell, .producerId = kGenerator, .doubleEnergyTimes = 2});
  tap({.index = kCell, .producerId = kGenerator, .doubleEnergyTimes = 9});
  tap({.index = kCell, .producerId = kGenerator, .boardId = 5});
  tap({.index = kCell, .producerId = kGenerator + 1});
  EXPECT_EQ((std::array{OnBoard(kBanana), OnBoard(kBasket), OnBoard(kFeast)}), (std::array{0, 1, 1}));
  EXPECT_EQ(*heard, "MonkeyBubble  \nitem 30103 by 0+\nMonkeyBubble  \nitem 30104 by 0+\n");

  while (!Boards().MergeBoardIsFull(0)) PutItem(Boards().FindEmptyGrid(kCell, 0), 101101);
  // Leaves the tapped cell as the one free place: the first banana takes it and sets ignoreUse,
  // the second finds none and goes to the reward box.
  PutItem(kCell, -1);
  EXPECT_TRUE(tap({.index = kCell, .producerId = kGenerator})) << "it has taken the generator's own cell";
  EXPECT_FALSE(tap({.index = kCell, .producerId = kGenerator}));
  EXPECT_EQ((std::array{OnBoard(kBanana), InRewardBox(kBanana)}), (std::array{1, 1}));
}

TEST_F(CatSwimmingTest, BananasCountAtOnceAndEachLevelIsPaidWhenItsBarIsFull) {
  Join();
  Use(kFeast);
  Use(kBunch);
  EXPECT_EQ(Model().TotalScore(), 63);
  EXPECT_EQ(Won(), 0);
  Pointer::Press(OnEntry(kTile));
  EXPECT_FALSE(Shows(kMain)) << "while a banana flies";

  std::vector<std::pair<int, std::string>> payments;  // all that was won, and the bar just before
  for (int frame = 0, won = 0; frame < 300; ++frame) {
    // The bar is read before the step, because the step that pays also moves it on to the next
    // level.
    const auto bar = Bar();
    Engine::Step(1 / 60.0);
    if (Won() != won) payments.emplace_back(Won(), bar.substr(bar.find('/')));
    won = Won();
  }
  // The bars are as long as the gaps between the levels, 10, 20 and 30, and the sums show one
  // payment per level, in order.
  EXPECT_EQ(payments, (decltype(payments){{1, "/10"}, {11, "/20"}, {111, "/30"}}));
  EXPECT_EQ(InRewardBox(40001), 1);
  EXPECT_EQ(Model().CurScore(), 63);
  EXPECT_TRUE(Model().Saved().isManualActivity && Model().Saved().unCollectLevels.empty());

  Use(kBanana);
  Pass(2);
  // Past the top there is no next level, so the bar shows the bare total, 63 + 5.
  EXPECT_EQ(Bar(), "68");
  EXPECT_EQ(Won(), 111);
}

TEST_F(CatSwimmingTest, LeavingTheBoardInTheMiddleOfABarHoldsUpNothing) {
  Join();
  Use(kBasket);
  Pass(0.9);
  ComeHome();
  EXPECT_EQ(Won(), 1);
  GoToBoard();
  Pass(1.1);
  Use(kBunch);
  Pass(2);
  EXPECT_EQ(Won(), 11);
  // The basket's 24 and the bunch's 11 make 35, which is 5 beyond level 2 on the way to 60.
  EXPECT_EQ(Bar(), "5/30");
}

TEST_F(CatSwimmingTest, WhatARestartHasCutShortTheCatSwimsInTheMainWindowOnce) {
  Join();
  Use(kFeast);
  Restart();
  ComeHome();
  EXPECT_EQ(Won(), 0);
  EXPECT_EQ(TextOf(OnEntry(kAtHome, "RedPoint/Label")), "2") << "diamonds and a timer";
  Tap(OnEntry(kAtHome));
  EXPECT_FALSE(Find("Root/Button")->Active() || Find("Root/ButtonClose")->Active());
  ASSERT_TRUE(PassUntil([this] { return Won() > 0; }));
  EXPECT_EQ(Won(), 1);
  // Closes the window after the first level. The next visit must go on from there and not pay that
  // level again.
  UIManager::Instance().CloseWindow(kMain, true);

  Pass(1.1);
  Tap(OnEntry(kAtHome));
  ASSERT_TRUE(PassUntil([this] { return Find("Root/Button")->Active(); }));
  // 52 - 30 of the 60 - 30 that lead to level 3.
  EXPECT_EQ(TextAt("Root/Scroll View/Viewport/Content/Swimmer/SliderNum/Text"), "22/30");
  EXPECT_EQ(Find("Root/Scroll View/Viewport/Content")->AnchoredPosition().y, 796 - 4 * 212 - 260) << "the lane's end";
  Pass(10);
  Kill();
  EXPECT_EQ(Won(), 11);
  EXPECT_EQ(Model().CurScore(), 52);
}

TEST_F(CatSwimmingTest, LevelsThatTheEndOvertakesArePaidByPercyAndTheBananasGo) {
  Join();
  PutItem(kCell + 1, kBanana);
  Use(kFeast);
  Skip(48 * kHour);
  ASSERT_TRUE(PassUntil([this] { return Shows(kOwed); }, 3));
  Pass(2);
  // The end alone pays nothing; the levels wait for the button in the window of owed rewards.
  EXPECT_EQ(Won(), 0);
  EXPECT_EQ(Count(kBanana), 0);
  Tap("Root/Button");
  TakeRewards();
  EXPECT_EQ(Won(), 11);

  Join();
  EXPECT_EQ(Home().catSwimming.size(), 1u);
  Use(kBanana);
  Pass(2);
  EXPECT_EQ(Bar(), "5/10");
}

TEST_F(CatSwimmingTest, AnEndBetweenTwoBarsPaysEachLevelOnceAlsoWhenTheWeekGoesOn) {
  ServerClock::Synchronise(Clock::UtcMs());  // the record stays until the server too has passed the end
  Join();
  Use(kFeast);
  // Stops between the bars: level 1 is paid by the tile, and level 2 is still owed when the time
  // runs out.
  ASSERT_TRUE(PassUntil([this] { return Won() == 1; }));
  Model().SetTempEndTime(false, 0);
  ASSERT_TRUE(PassUntil([this] { return Shows(kOwed); }, 3));
  Pass(2);
  Tap("Root/Button");
  TakeRewards();
  EXPECT_EQ(Won(), 11);
  Model().SetTempEndTime(false, kHour);
  Use(kBanana);
  Pass(3);
  // The banana brings the total to 57, short of level 3, so a higher sum would mean that an old
  // level was paid again.
  EXPECT_EQ(Won(), 11);
  ServerClock::Forget();
}

TEST_F(CatSwimmingTest, TheDebugPanelSetsTheScoreAndPaysItsLevels) {
  Join();
  Option("小猫活动", "AddCatSwimmingValue", "35");
  EXPECT_EQ(Won(), 11);
  // Lowering the score puts lastScore at 12 too, which is 2 into the bar from 10 to 30.
  Option("小猫活动", "AddCatSwimmingValue", "12");
  Pass(1.1);
  EXPECT_EQ(Bar(), "2/20");
}

TEST_F(CatSwimmingTest, TheFirstTimeWrenLeadsFromThePosterToTheFirstBanana) {
  Begin();
  TurnOnTutorial(Model().Info().guides);
  ComeHome();
  Tap("Root/Start/Button");
  ASSERT_EQ(GuideStep(), 520);
  Tap(OnEntry(kAtHome));
  ASSERT_EQ(GuideStep(), 521);
  Pass(4);
  ASSERT_EQ(GuideStep(), 522);
  Press("384,300");
  ASSERT_EQ(GuideStep(), 523);
  Tap("Root/Button");
  ASSERT_EQ(GuideStep(), 524);
  Press("384,300");
  Pass(0.5);
  PutItem(kCell, kBanana);
  ASSERT_TRUE(PassUntil([] { return Tutorial().CurrentConfig(); }));
  // Calls the use directly, past the guide's screen, to show that the item itself refuses while
  // the step is on.
  MergeMainController::Instance()->Board().GetGridByIndex(kCell)->board->DoUseItem();
  EXPECT_EQ(OnBoard(kBanana), 1) << "not while the step points at it";
  ASSERT_EQ(GuideStep(), 525);
  Press("384,300");
  EXPECT_EQ(GuideStep(), 0);
  Press("cell 31");
  EXPECT_EQ(Model().TotalScore(), 5);
}

}  // namespace
