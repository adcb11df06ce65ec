/*
 * Plays the coin rush through the wallet, the save and the windows, on a run whose four small
 * tasks come from Begin. The tests follow payment across a kill, a last reward that is collected
 * or left behind, what a save contains, an undone sale and the tester's page. Diamonds are checked
 * as a gain over what the player had at the start, since each task pays a different number of them
 * and the sum tells which were paid.
 */
#include "activity/ActivityFixture.h"
#include "activity/coincollect/CoinCollectModel.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "merge/bar/MergeDeals.h"

namespace {

constexpr std::string_view kMain = UINameConst::UICoinCollectMain, kCard = UINameConst::UICoinCollectTaskCompleted;
constexpr std::string_view kInStrip = "Dc_GameCoinCollect";

class CoinCollectTest : public Playing<GameTest> {
 protected:
  static CoinCollectModel& Model() { return CoinCollectModel::Instance(); }
  // The first task's coins complete the third.
  void Begin(double hoursGone = 3, double hoursLeft = 48) {
    // The tasks pay 1, 2, 4 and 8 diamonds and the last reward 100, so 7 means the first three and
    // 115 means everything.
    StartEvent("COIN_COLLECT", hoursGone, hoursLeft, R"({"coincollecttaskconfig": [
      {"Id": 1, "CollectType": -3, "TargetType": 2, "CollectCount": 100, "RewardId": [101, 102], "RewardNum": [1, 50]},
      {"Id": 2, "CollectType": 102, "CollectCount": 300, "RewardId": [101], "RewardNum": [2]},
      {"Id": 3, "CollectType": -3, "TargetType": 2, "CollectCount": 350, "RewardId": [101], "RewardNum": [4]},
      {"Id": 4, "CollectType": 201, "TargetType": 1, "CollectCount": 5, "RewardId": [101, 40001], "RewardNum": [8, 1]}],
      "preheatconfig": [{"PreheatTime": 2}], "lastrewardconfig": [{"RewardId": [101, 201, 40001], "RewardNum": [100, 7, 1]}]})");
  }
  void DoAllTasks() {
    // 300 coins finish tasks 1 and 2, and the 50 that task 1 pays bring task 3 to its 350. The
    // energy finishes task 4.
    Gain(Coin, 300);
    UserData::Instance().ConsumeRes(Energy, 5, {});
    Pass(0.1);
    ASSERT_TRUE(PassUntil([this] { return !Shows(kCard); }));
  }

  const int diamonds = Has(Diamond);
};

TEST_F(CoinCollectTest, EveryTaskPaysOnceAlsoWhenTheGameIsKilledWhileItIsShown) {
  Begin();
  // Energy that is gained must not help task 4, which asks for spending: it still reads 0/5 below.
  Gain(Energy, 5);
  Serve(300);
  Pass(1.1);
  EXPECT_TRUE(Shows(kCard));
  EXPECT_EQ(TextOf(OnEntry(kInStrip, "Slider/Text")), "3/4");
  Kill();
  // One more coin after the kill makes the model count again, and nothing may be paid twice: 1 + 2
  // + 4 diamonds, and 300 + 50 + 1 coins.
  Gain(Coin, 1);
  Pass(0.1);
  EXPECT_EQ(Has(Diamond), diamonds + 7);
  EXPECT_EQ(Has(Coin), 351);

  Open(kMain);
  EXPECT_EQ(TextAt("Root/Scroll View/Viewport/Content/Task0/Slider/Text"), "0/5") << "what is to do comes first";
  EXPECT_TRUE(Find("Root/Scroll View/Viewport/Content/Task1/Complete")->Active());
  // Beyond the 48 hours of the run, so window and entry must go by themselves.
  Skip(2 * kDay);
  Pass(1.3);
  EXPECT_FALSE(Shows(kMain) || OnEntry(kInStrip));
}

TEST_F(CoinCollectTest, TheLastRewardIsCollectedInTheStripAndEndsTheEvent) {
  Begin();
  const auto heard = Hear("Coinrush");
  DoAllTasks();
  EXPECT_FALSE(OnEntry(kInStrip, "Slider") || OnEntry(kInStrip, "TimeGroup"));
  Tap(OnEntry(kInStrip, "Button"));
  TakeRewards();
  // A second collection must add nothing: 15 from the tasks and 100 from the last reward make 115.
  Model().CollectLastReward();
  EXPECT_EQ(Has(Diamond), diamonds + 115);
  EXPECT_TRUE(heard->ends_with("CoinrushMission 4 \nitem 40001 by 0\nitem 40001 by 51\n")) << *heard;
  Pass(2);
  EXPECT_EQ(CurrencyGroupManager::Instance().HeldBack(Diamond), 0);
  EXPECT_FALSE(OnEntry(kInStrip));
  Restart();
  EXPECT_FALSE(Model().IsOpenForPlayer());
  Skip(2 * kDay);
  ComeHome();
  EXPECT_FALSE(Shows(kOwed));
}

TEST_F(CoinCollectTest, ALastRewardThatWasLeftIsPaidAndTheNextRunStillOpensAfterItsPreheat) {
  Begin(3, 1);
  DoAllTasks();
  Skip(kHour);
  // The hour that was left is over, so this pays nothing and the reward stays owed.
  Model().CollectLastReward();
  EXPECT_EQ(Has(Diamond), diamonds + 15);
  // One hour into a run with two hours of preheat: the coins gained now don't count, and the task
  // reads 0/100 later.
  Begin(1);
  Gain(Coin, 100);
  ComeHome();
  ASSERT_TRUE(Shows(kOwed));
  Tap("Root/Button");
  TakeRewards();
  EXPECT_EQ(Has(Diamond), diamonds + 115);
  EXPECT_FALSE(Shows(kMain));

  // The second hour ends the preheat.
  Skip(kHour);
  ComeHome();
  ASSERT_TRUE(Shows(kMain));
  EXPECT_EQ(TextAt("Root/Scroll View/Viewport/Content/Task0/Slider/Text"), "0/100");
  // The record of the earlier run is gone once its reward is paid.
  EXPECT_EQ(Home().coinCollect.size(), 1u);
}

TEST_F(CoinCollectTest, WhatWasSpentIsCountedInTheSaveThatHasThePayment) {
  Begin();
  // A repair asks for a save in the next frame; a purchase writes one at once.
  UserData::Instance().ConsumeRes(Energy, 1, {});
  storageChanges.saveNow = true;
  Engine::Step(1.0 / 60);
  Kill();
  EXPECT_EQ(Model().Saved().targetConsumeState.Get(Energy), 1);

  UserData::Instance().ConsumeRes(Energy, 2, {});
  StorageManager::Instance().SaveToLocal();
  Engine::Step(1.0 / 60);
  Kill();
  // 1 from before the first kill and 2 from after it.
  EXPECT_EQ(Model().Saved().targetConsumeState.Get(Energy), 3);
}

TEST_F(CoinCollectTest, ASaleThatIsUndoneCountsAsNeitherEarnedNorSpent) {
  Begin();
  PutItem(31, 101105);
  MergeDeals deals(MergeBoardEnum::Main);
  const auto sale = deals.Sell(31);
  ASSERT_GT(sale->coins, 0);
  // Undone before a frame has passed. Neither the coins received nor those returned may reach a
  // counter.
  deals.Undo(*sale);
  Pass(0.1);
  EXPECT_EQ(Has(Coin), 0);
  EXPECT_EQ(Model().Saved().targetConsumeState.Get(Coin), 0);
  EXPECT_EQ(Model().Saved().targetCollectState.Get(Coin), 0);
}

TEST_F(CoinCollectTest, ATesterCountsWhatHeNamesAndBeginsAnew) {
  constexpr std::string_view kPage = "金币收集";
  Begin();
  Option(kPage, "CoinRushCollectType", "201");
  Option(kPage, "CoinRushCollectCount", "4");
  Option(kPage, "CoinRushConsume");
  EXPECT_EQ(Model().Saved().targetConsumeState.Get(Energy), 4);
  Option(kPage, "ResetCoinRush");
  // The reset leaves a fresh record in place, not none.
  EXPECT_TRUE(Model().HasRecord() && Model().Saved().targetConsumeState.empty());
}

}  // namespace
