/*
 * Plays the hunt through its windows and through the model, and checks the wallet, the saved state
 * and the visible nodes. Tables writes small config tables, Begin starts a run on them, and Dig
 * also joins, sets the number of hammers and opens the plot. Pass moves the clock on, so a test
 * can stop in the middle of a blow and compare what the model has paid with what the window shows.
 * Level rows are picked so that chance can't disturb a test: an UnderLimit as high as the number
 * of cells keeps the key for the last one.
 */
#include "activity/ActivityManager.h"
#include "activity/treasurehunt/TreasureHuntModel.h"
#include "merge/MergeNeighbours.h"
#include "store/StoreFixture.h"

namespace {

using namespace UINameConst;

constexpr std::string_view kAtHome = "Dc_HomeTreasureHunt", kInStrip = "Dc_GameTreasureHunt";
constexpr int kHammer = ResourceId::Hammer, kCart = 100004;

TreasureHuntModel& Model() { return TreasureHuntModel::Instance(); }
std::string Mound(int index) { return Format("Root/Content/Level/Mound{0}", {index}); }

// Levels that are alike: a key pays 10 diamonds, and the last one 100 more.
std::string Tables(int levels, std::string_view level) {
  // A comma goes before each row but the first, since JSON allows none after the last.
  std::string rows;
  for (int n = 1; n <= levels; ++n)
    rows += Format(R"({0}{{"Id": {1}, "FinishReward": [101], "FinishRewardCount": [10], {2}}})",
                   {n > 1 ? "," : "", n, level});
  // Limit and Energy belong together by position: the first five awards take 50 energy each, the
  // sixth takes 80. Each award brings 2 hammers.
  return R"({"treasurehuntactivityconfig":
      [{"HammerCount": 2, "Reward": [101], "Count": [100], "Limit": [0, 5, 10], "Energy": [50, 80, 120]}],
      "treasurehuntstoreconfig": [], "treasurehuntlevelconfig": [)" +
         rows + "]}";
}

class TreasureHuntTest : public Playing<GameTest> {
 protected:
  void Begin(int levels, std::string_view level) { StartEvent("TREASURE_HUNT", 24, 72, Tables(levels, level)); }
  void Dig(int levels, std::string_view level, int hammers) {
    Begin(levels, level);
    Model().Join();
    // A new run has given one hammer already, so only the rest is added: for 3 hammers this gains
    // 2.
    Gain(kHammer, hammers - 1);
    Open(UITreasureHuntMain);
    Pass(0.6);
  }
  // Calls the listeners of a paid tap directly, without an item on the board. Each doubling
  // doubles what a tap counts, so two of them make it 4 energy.
  static void Spend(int taps, int doublings = 0) {
    for (int i = 0; i < taps; ++i) {
      MergeTap tap{.doubleEnergyTimes = doublings};
      MergeNeighbours::Instance().onPaidTap(tap);
    }
  }
  bool AwaitRewards() {
    const bool hasCome = PassUntil([this] { return Shows(UIPopupReward); });
    Pass(1.2);
    return hasCome;
  }
  int Gained() const { return Has(Diamond) - diamonds; }

  // Read while the fixture is built, before the test body runs, so that Gained leaves out what the
  // player had at the start.
  const int diamonds = Has(Diamond);
};

TEST_F(TreasureHuntTest, EnergyEarnsHammersByTiersAlsoBeforeJoiningAndNothingIsCarriedOver) {
  Begin(1, R"("ItemCount": 9)");
  PutItem(31, kCart);
  Pass(1.1);
  Press("cell 31");
  Pass(0.5);
  // Of the two presses on the cart one counts as spending, hence the 1/50 below.
  Press("cell 31");
  Pass(0.5);
  EXPECT_EQ(TextOf(OnEntry(kInStrip, "Slider/Text")), "1/50");
  EXPECT_EQ(TextOf(OnEntry(kInStrip, "RedPoint/Label")), "1");

  Spend(12, /*doublings=*/2);
  EXPECT_EQ(Has(kHammer), 1) << "49 of 50";
  // This tap brings 49 to 53. The award takes the whole count and the 3 left over lapse, so the
  // bar is back at 0.
  Spend(1, /*doublings=*/2);
  EXPECT_EQ(TextOf(OnEntry(kInStrip, "Slider/Text")), "0/50");
  // One award is made already. Four more at 50 make five, which is 11 hammers, and the other 79
  // energy fall one short of the sixth, which takes 80.
  Spend(4 * 50 + 79);
  EXPECT_EQ(Has(kHammer), 1 + 5 * 2);
  Spend(1);
  EXPECT_EQ(TextOf(OnEntry(kInStrip, "RedPoint/Label")), "13");
}

TEST_F(TreasureHuntTest, TheKeyLeadsToTheNextLevelAndTheLastOneEndsTheHunt) {
  // With two cells and a limit of 2 the first blow can't find the key and the second must. Both
  // random rewards are 3 hammers, so a single hammer is enough for the whole hunt: 1 - 1 + 3 = 3.
  Dig(2, R"("ItemCount": 2, "UnderLimit": 2, "RandomReward": [601, 601], "RandomRewardCount": [3, 3])", 1);
  Press(Mound(0));
  Pass(0.2);
  Press(Mound(1));
  Pass(0.8);
  EXPECT_TRUE(Find(Mound(0) + "/Hole")->Active() && !Model().IsBreak(1)) << "one blow at a time";
  Tap(Mound(0));
  EXPECT_EQ(TextAt("Root/Hammer/NumText"), "3") << "three were found, and a hole takes none";

  Press(Mound(1));
  EXPECT_EQ(Gained(), 10) << "before anything is shown";
  ASSERT_TRUE(AwaitRewards());
  TakeRewards();
  Pass(0.8);
  EXPECT_EQ(TextAt("Root/TopGroup/Slider/Text"), "1/2");
  EXPECT_TRUE(Find(Mound(0) + "/Normal")->Active());
  EXPECT_TRUE(Find("Root/flowers/Flower0/Bloom")->Active() && !Find("Root/flowers/Flower1/Bloom")->Active());

  Tap(Mound(1));
  Press(Mound(0));
  ASSERT_TRUE(AwaitRewards());
  // The last key brings two popups, one after the other: this takes the 10 of the level, and
  // TakeRewards then the 100 of the hunt. With the first level that makes 120.
  Tap("Root/getRward");
  Pass(4);
  TakeRewards();
  EXPECT_TRUE(Find("Root/Finish")->Active());
  Pass(2);
  EXPECT_FALSE(Shows(UITreasureHuntMain) || OnEntry(kInStrip));
  EXPECT_EQ(Gained(), 120);
}

TEST_F(TreasureHuntTest, TheKeyComesAtAnyBlowFromTheLimitOnAndARandomRewardOnceALevel) {
  constexpr int kLevels = 60;
  // The two entries for 105 differ in count, so a level yields 3 at most if each is paid once. A
  // repeated one could give 4 or more. The entry with id 0 must add nothing, in spite of its count
  // of 5.
  Begin(kLevels, R"("ItemCount": 9, "UnderLimit": 5, "RandomReward": [105, 0, 105], "RandomRewardCount": [1, 5, 2])");
  Gain(kHammer, 9 * kLevels);
  std::set<int> blowsToKey, foundInALevel;
  for (int level = 0; level < kLevels; ++level) {
    const int before = Has(ResourceId::BagToken);
    int blows = 0;
    while (Model().Saved().level == level) ASSERT_TRUE(Model().BreakItem(blows++));
    blowsToKey.insert(blows);
    foundInALevel.insert(Has(ResourceId::BagToken) - before);
  }
  EXPECT_EQ(blowsToKey, std::set({5, 6, 7, 8, 9}));
  EXPECT_EQ(*foundInALevel.rbegin(), 3);
  EXPECT_FALSE(Model().BreakItem(0));
}

TEST_F(TreasureHuntTest, AKillInTheMiddleOfABlowKeepsHammerAndRewardTogether) {
  // One cell leaves the key nowhere else to be, even though the limit of 7 is higher than the
  // number of cells.
  Dig(2, R"("ItemCount": 1, "UnderLimit": 7)", 3);
  Press(Mound(0));
  // The hammer swings for 0.5 seconds, so the kill comes before the window has shown anything.
  Pass(0.3);
  Kill();
  EXPECT_EQ(std::tuple(Has(kHammer), Gained(), Model().Saved().level()), std::tuple(2, 10, 1));
}

TEST_F(TreasureHuntTest, AWindowThatClosesDuringTheLastBlowLeavesKeyAndTreasureToBeSeen) {
  Dig(1, R"("ItemCount": 1)", 1);
  Press(Mound(0));
  Pass(0.2);
  Press("Root/CloseButton");
  ASSERT_TRUE(AwaitRewards());
  EXPECT_FALSE(Shows(UITreasureHuntMain));
  Tap("Root/getRward");
  Pass(4);
  TakeRewards();
  EXPECT_EQ(TextAt("Root/ResourcesGroup/CurrencyBarGroup2/Text"), std::to_string(diamonds + 110));
}

TEST_F(TreasureHuntTest, ThePosterStartsTheHuntOnlyAtItsButtonAndWithoutAHammerTheWayLeadsToTheBoard) {
  // The limit of 9 keeps the key from the first blow, so the level is still the same a day later.
  Begin(1, R"("ItemCount": 9, "UnderLimit": 9)");
  ComeHome();
  ASSERT_TRUE(Shows(UIPopupTreasureHuntStart));
  Tap("Root/CloseButton");
  ComeHome();
  EXPECT_FALSE(Model().IsJoined() || Shows(UIPopupTreasureHuntStart));
  Tap(OnEntry(kAtHome));
  Tap("Root/Start/Button");
  Tap(Mound(4));
  Tap("Root/CloseButton");

  Skip(kDay);
  // After joining, coming home opens the plot itself and no longer the poster.
  ComeHome();
  ASSERT_TRUE(Shows(UITreasureHuntMain));
  EXPECT_TRUE(Find(Mound(4) + "/Hole")->Active() && Find(Mound(3) + "/Normal")->Active());
  Tap(Mound(3));
  ASSERT_TRUE(Shows(UIPopupMonopolyNoHammer));
  EXPECT_FALSE(Find("Root/Buttons/Second")->Active()) << "this phone has no store";
  Tap("Root/Buttons/Button");
  EXPECT_TRUE(PassUntil([] { return OnEntry(kInStrip); }));
  EXPECT_FALSE(Shows(UITreasureHuntMain));
}

TEST_F(TreasureHuntTest, TheEndClosesTheWindowsAndTheNextRunBeginsWithOneHammer) {
  Dig(1, R"("ItemCount": 9, "UnderLimit": 9)", 1);
  Tap(Mound(4));
  Tap(Mound(3));
  ASSERT_TRUE(Shows(UIPopupMonopolyNoHammer));
  Gain(kHammer, 7);
  // The next run begins in 100 hours and the present one has 72 left. Three days end the present
  // one, and two more lead to hour 120, within the next.
  const auto next = ActivityRun::Around(Model().Guid(), -100, 200);
  Skip(3 * kDay);
  EXPECT_FALSE(Model().BreakItem(0));
  // The window looks at the clock once a second, so it needs a little more than that to notice the
  // end.
  Pass(1.5);
  EXPECT_FALSE(Shows(UITreasureHuntMain) || Shows(UIPopupMonopolyNoHammer));
  Skip(2 * kDay);
  ActivityManager::Instance().StartByHand(next);
  EXPECT_EQ(Has(kHammer), 1);
  EXPECT_FALSE(Model().IsJoined());
}

TEST_F(TreasureHuntTest, HammersStayWhileTheServerAlsoListsTheRunBefore) {
  // The first run ended 4 hours ago, the second is under way. Listing the ended one, also after a
  // restart, must not count as a new run, which would set the hammers back to 1.
  const std::vector runs{ActivityRun::Around(Model().Guid(), 100, -4), ActivityRun::Around(Model().Guid(), 1, 72)};
  ActivityManager::Instance().StartByHand(runs.back());
  Gain(kHammer, 6);
  ActivityManager::Instance().Apply(runs);
  Restart();
  ActivityManager::Instance().Apply(runs);
  EXPECT_EQ(Has(kHammer), 7);
}

TEST_F(TreasureHuntTest, TheTutorialLeadsFromThePosterToTheFirstBlow) {
  StartEvent("TREASURE_HUNT");
  TurnOnTutorial(Model().Info().guides);
  ComeHome();
  ASSERT_EQ(GuideStep(), 901);
  Tap("Root/CloseButton");
  // Declining only puts the guide off: the same step returns when the poster is opened from the
  // entry.
  ASSERT_EQ(GuideStep(), 0) << "it holds nobody who declines";
  Tap(OnEntry(kAtHome));
  ASSERT_EQ(GuideStep(), 901);
  Tap("Root/Start/Button");
  ASSERT_EQ(GuideStep(), 902);
  Tap(Mound(0));
  ASSERT_EQ(GuideStep(), 903);
  Press("384,300");
  EXPECT_EQ(GuideStep(), 0);
  EXPECT_TRUE(Model().IsBreak(0));
}

using TreasureHuntOffer = Paying;

TEST_F(TreasureHuntOffer, AParcelBringsItsHammersAndAfterTheEndTheirEnergy) {
  StartEvent("TREASURE_HUNT");
  auto& tables = TreasureHuntConfigManager::Instance();
  const int hammers = tables.TreasureHuntStoreConfigList[1].RewardCount[0];
  Open(UITreasureHuntMain);
  Pass(0.6);
  Tap("Root/Hammer/Add");
  Tap("Root/Gift2/Button");
  ASSERT_TRUE(PassUntil([this] { return Shows(UIPopupReward); }));
  EXPECT_EQ(TextAt("Root/Hammer/NumText"), std::to_string(1 + hammers));
  Pass(1.2);
  TakeRewards();

  const int energy = Has(Energy);
  // The second purchase is still under way when the run is ended, so its hammers come too late and
  // are paid as energy, each at the price of the last tier.
  Press("Root/Gift2/Button");
  Model().SetTempEndTime(/*isStep=*/false, 0);
  ASSERT_TRUE(PassUntil([this] { return Shows(UIPopupReward); }));
  EXPECT_EQ(Has(Energy) - energy, hammers * tables.TreasureHuntActivityConfigList[0].Energy.back());
  Pass(1.5);
  EXPECT_FALSE(Shows(UIPopupTreasureHuntGift));
}

}  // namespace
