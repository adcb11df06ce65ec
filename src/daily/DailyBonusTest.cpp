/*
 * Plays the daily bonus through its model and its window, and then the popups that meet a player
 * on arriving home. The first fixture starts at the level that unlocks the bonus and writes past
 * claims straight into storage. The second launches a game with a chosen level and spending, and
 * goes in and out of the home scene. Both move the device's clock, with or without the server's,
 * because claims depend on the server's day.
 */
#include "app/SceneFsm.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/GlobalConfigManager.h"
#include "daily/DailyBonusModel.h"
#include "daily/DailyFixture.h"
#include "economy/level/ExperenceModel.h"
#include "economy/level/FunctionUnlock.h"
#include "engine/core/ServerClock.h"
#include "sdk/storage/StorageGlobal.h"
#include "ui/CommonRewardItem.h"
#include "ui/Entries.h"
#include "ui/guide/Guide.h"
#include "ui/guide/StoryHooks.h"

namespace {

constexpr auto kWindow = UINameConst::UIDailyBonus;

class DailyBonusTest : public WithDailyHelpers<GameTest> {
 protected:
  // The model answers no claim below this level, so each test starts on it.
  DailyBonusTest() { Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::DailyBonus); }
  static DailyBonusModel& Model() { return DailyBonusModel::Instance(); }
  // Keeps the total and the place in the week in step: 9 claims give place 2. The day of the last
  // claim is left as it is, so the next day can be claimed at once.
  static void HaveClaimed(int days) {
    Home().dailyBonus.totalClaimDailyBonusDay = days;
    Home().dailyBonus.alreadyClaimDailyBonusDay = days % DailyBonusModel::DailyDays;
  }
  // The server says so too.
  void SkipDays(int days) {
    // The device moves first, since the server's clock is then set from it.
    Skip(days * kDay);
    ServerClock::Synchronise(Clock::UtcMs());
  }
};

// Closing the window with a day due claims it, and the second tap must not claim again: the total
// is 7, not 8. The seventh claim sets the place back to 0, so day 1 is next but has to wait for
// tomorrow.
TEST_F(DailyBonusTest, ClosingTheWindowClaimsTheSeventhDayAndTheNextWeekPaysTheLaterRows) {
  HaveClaimed(6);
  Open(kWindow);
  Press("Root/ButtonClose");
  Press("Root/Button");  // a second tap while the pigeons fly
  Pass(0.7);
  EXPECT_EQ(Model().TotalDays(), 7);
  EXPECT_EQ(Model().GetDailyBonusState(1), DailyBonusModel::NextDayCanClaim);
  EXPECT_EQ(TakeRewards(), 1);
  EXPECT_TRUE(PassUntil([&] { return !Shows(kWindow); }));
  EXPECT_FALSE(Model().ClaimBonus(1, 1));

  SkipDays(5);  // missed days cost nothing
  const auto* row = AdConfigHandle::GetDailyBonus(1);
  // Day 1 after seven claims is row 8, the first of the second week's rows.
  ASSERT_EQ(row->Id, 8);
  const int before = Has(row->ItemId[0]);
  // Day 1 is due after the pause, so day 2 is refused and changes nothing.
  EXPECT_FALSE(Model().ClaimBonus(2, 1));
  EXPECT_TRUE(Model().ClaimBonus(1, 2));
  EXPECT_EQ(Has(row->ItemId[0]), before + 2 * row->ItemNum[0]);
}

// The window opens with day 2 due, and then the server's clock goes back to the day of the first
// claim. Closing has nothing to claim any more and must still close the window within 0.3 seconds.
TEST_F(DailyBonusTest, NoPigeonFliesForADayThatTheServerTakesBack) {
  Model().ClaimBonus(1, 1);
  EXPECT_EQ(TakeRewards(), 1);
  SkipDays(1);
  Open(kWindow);
  SkipDays(-1);
  Press("Root/ButtonClose");
  Pass(0.3);
  EXPECT_FALSE(Shows(kWindow));
}

// The popups are left untouched before the kill, so the diamonds must come from what was already
// saved. The chest's day also serves as the day of the week, which holds for a chest within the
// first seven days.
TEST_F(DailyBonusTest, TheChestIsPaidWithItsDayAlsoWhenTheGameIsKilledBeforeItShows) {
  const auto& chest = AdConfigHandle::GetDailyBonusChest().Get(1);
  const int diamonds = chest.ItemNum.at(1), before = Has(Diamond);
  ASSERT_EQ(chest.ItemId[1], Diamond);
  HaveClaimed(chest.Day - 1);
  Model().ClaimBonus(chest.Day, 1);
  Kill();
  EXPECT_EQ(Has(Diamond), before + diamonds);
  EXPECT_FALSE(Model().CheckIsHaveCanClaim());
}

// The popup must show what the player really got. Its first reward equals the rise in energy, and
// is more than the row's own energy because the envelope's share has been added to it.
TEST_F(DailyBonusTest, BeforeTheAlbumOpensAnEnvelopeIsShownAsTheEnergyThatItBecomes) {
  constexpr int kDayOfEnergyAndEnvelope = 4;
  const auto* row = AdConfigHandle::GetDailyBonus(kDayOfEnergyAndEnvelope);
  const int before = Has(Energy);
  HaveClaimed(kDayOfEnergyAndEnvelope - 1);
  Model().ClaimBonus(kDayOfEnergyAndEnvelope, 1);
  Pass(2);
  const auto shown = Find("Root/rewardGroup/reward0")->Get<CommonRewardItem>()->Reward();
  EXPECT_EQ(shown.id, Energy);
  EXPECT_EQ(shown.count, Has(Energy) - before);
  EXPECT_GT(shown.count, row->ItemNum[0]);
}

// Two rounds later the same chest opens, and one day after its day none does. One day before it,
// the chest is the next one to come. This needs a table without chests on neighbouring days.
TEST_F(DailyBonusTest, TheChestsComeAgainInEveryRound) {
  const int length = DailyBonusModel::RoundLength();
  for (auto& chest : AdConfigHandle::GetDailyBonusChest()) {
    EXPECT_EQ(DailyBonusModel::GetDailyBonusChest(chest.Day + 2 * length), &chest);
    EXPECT_EQ(DailyBonusModel::GetDailyBonusChest(chest.Day + length + 1), nullptr);
    EXPECT_EQ(DailyBonusModel::GetDailyBoxConfig(chest.Day + length - 1), &chest);
  }
  // One and a half rounds: the full round drops out and the slider stands in the middle, which
  // takes a round of even length.
  HaveClaimed(length + length / 2);
  Open(kWindow);
  EXPECT_FLOAT_EQ(Find("Root/Slider")->Get<Slider>()->value, 0.5);
  EXPECT_TRUE(Find("Root/RewardGroup/Reward2/Open")->Active());
  EXPECT_FALSE(Find("Root/RewardGroup/Reward3/Open")->Active());
}

// Each Tap lasts 1.1 seconds. The first bubble still stands after 2.2 seconds, so the tap on the
// other chest is ignored; by 3.2 seconds it has gone and the same tap works.
TEST_F(DailyBonusTest, AChestShowsItsBubbleOnlyWhileNoOtherDoes) {
  Open(kWindow);
  Tap("Root/RewardGroup/Reward1");
  Tap("Root/RewardGroup/Reward4");
  EXPECT_TRUE(Find("Root/RewardGroup/Reward1/BubbleGroup")->Active());
  EXPECT_FALSE(Find("Root/RewardGroup/Reward4/BubbleGroup")->Active());
  Pass(1);
  Tap("Root/RewardGroup/Reward4");
  EXPECT_FALSE(Find("Root/RewardGroup/Reward1/BubbleGroup")->Active());
  EXPECT_TRUE(Find("Root/RewardGroup/Reward4/BubbleGroup")->Active());
}

TEST_F(DailyBonusTest, AClaimByAClockThatWasAheadLocksOnlyTheDayOnWhichTheServerSpeaks) {
  ServerClock::Forget();
  Skip(30 * kDay);
  EXPECT_TRUE(Model().ClaimBonus(1, 1));
  SkipDays(-30);
  Pass(1.1);
  EXPECT_FALSE(Model().CheckIsHaveCanClaim());
  SkipDays(1);
  EXPECT_TRUE(Model().CheckIsHaveCanClaim());
}

TEST_F(DailyBonusTest, APhoneThatIsADayAheadOfTheServerClaimsNothing) {
  ServerClock::Synchronise(Clock::UtcMs());
  EXPECT_TRUE(Model().ClaimBonus(1, 1));
  // Skip without Synchronise moves the device alone, so for the server the day of the first claim
  // isn't over.
  Skip(kDay);
  EXPECT_FALSE(Model().ClaimBonus(2, 1));
}

// 5400 seconds lead from 23:00 to 00:30 and back. After three such trips, each with an attempt to
// claim, one day has been paid.
TEST_F(DailyBonusTest, AClockThatIsPutOverMidnightAndBackPaysTomorrowOnce) {
  // The hour is meant in UTC, where the server's midnight lies, and is turned into local time for
  // whatever zone the device has.
  SetClock(Clock::Local(Clock::FromUtc({.year = 2026, .month = 5, .day = 4, .hour = 23})));
  ServerClock::Synchronise(Clock::UtcMs());
  for (int round = 0; round < 3; ++round) {
    Skip(5400);
    Model().ClaimBonus(Model().TotalDays() + 1, 1);
    Skip(-5400);
    Pass(1.1);
  }
  EXPECT_EQ(Model().TotalDays(), 1);
}

TEST_F(DailyBonusTest, DaysInARowAreCountedByTheDevice) {
  // The same day again keeps the count and each next day adds one. A day back keeps 3, and a jump
  // of two days begins again at 1.
  const std::pair<int, int> kDaysLaterAndCount[] = {{0, 1}, {0, 1}, {1, 2}, {1, 3}, {-1, 3}, {2, 1}};
  for (auto [later, count] : kDaysLaterAndCount) {
    Skip(later * kDay);
    EXPECT_EQ(Model().CheckConsecutiveLoginDays(), count) << later;
  }
}

// --- On arriving home ---

// Meets the popups, but neither tutorial nor story.
class ArrivalTest : public WithDailyHelpers<NotStartedTest> {
 protected:
  ArrivalTest() : WithDailyHelpers(Newcomer) {}
  void Start() override {
    Launch();
    Tutorial().isOn = StoryHooks::Instance().isOn = false;
    auto& flags = StorageManager::Instance().GetStorage<StorageGlobal>();
    flags.gameMode = flags.currentGameMode = 1;  // without chapters
    Home().level = level;
    Common().revenueUSDCents = centsSpent;
    GoIn();
    Pass(1.5);
  }
  void ComeHomeAgain() {
    GoToBoard();
    GoHome();
    Pass(1);
  }
  // Set these before Start, which copies them into the storage.
  int level = 4;
  std::uint64_t centsSpent = 0;
};

// Seeing the window doesn't use up the day: after a restart without a claim it opens again. Only
// the claim stops it, and the button still opens it by hand.
TEST_F(ArrivalTest, TheDailyBonusOpensOnceADayAndAfterThatByItsButton) {
  Start();
  ASSERT_TRUE(Shows(kWindow));
  Restart();
  ASSERT_TRUE(PassUntil([&] { return Shows(kWindow); })) << "nothing was given yet";
  Tap("Root/Content/Day1/Current");
  EXPECT_EQ(TakeRewards(), 1);
  ComeHomeAgain();
  EXPECT_FALSE(Shows(kWindow));
  Pointer::Press(Entries().GetDynamicEntry("ButtonDailyBonus").get());
  EXPECT_TRUE(Shows(kWindow));
}

// The player is raised to level 4 only when already at home, so that the claim comes through the
// button and not through the window of the arrival.
TEST_F(ArrivalTest, TheDailyBonusThatWasTakenByItsButtonDoesntOpenAgainThatDay) {
  level = 1;
  Start();
  Home().level = 4;
  Pass(3);
  Pointer::Press(Entries().GetDynamicEntry("ButtonDailyBonus").get());
  Tap("Root/Content/Day1/Current");
  EXPECT_EQ(TakeRewards(), 1);
  ComeHomeAgain();
  EXPECT_FALSE(Shows(kWindow));
}

// In Tokyo 7:00 on the 4th still belongs to the server's 3rd, and 18:00 to its 4th, so both claims
// count. At 8:00 on the 5th it is 23:00 UTC on the 4th, with nothing to give; at 9:00 the 5th
// begins.
TEST_F(ArrivalTest, TheDailyBonusOpensByItselfOnlyWithSomethingToGive) {
  Clock::SetZone("Asia/Tokyo");  // where the server's day begins at nine
  SetClock({.year = 2026, .month = 5, .day = 4, .hour = 7});
  Start();
  Tap("Root/Content/Day1/Current");
  EXPECT_EQ(TakeRewards(), 1);
  SetClock({.year = 2026, .month = 5, .day = 4, .hour = 18});
  ComeHomeAgain();
  Tap("Root/Content/Day2/Current");
  EXPECT_EQ(TakeRewards(), 1);
  for (int hour : {8, 9}) {
    SetClock({.year = 2026, .month = 5, .day = 5, .hour = hour});
    ComeHomeAgain();
    EXPECT_EQ(Shows(kWindow), hour == 9) << hour;
    if (hour == 9) continue;
    // Opening the window by hand at eight must not stop it from opening by itself at nine.
    Pointer::Press(Entries().GetDynamicEntry("ButtonDailyBonus").get());
    Tap("Root/ButtonClose");
  }
  Clock::SetZone("UTC");
}

TEST_F(ArrivalTest, NoPopupOpensBeforeTheGiftsOfANewLevelHaveLanded) {
  level = 3;
  Start();
  // Fills the level's experience, so that coming home brings the next level and its gifts.
  Home().exp = ExperenceModel::Instance().GetCurrentLevelTotalExp();
  ComeHomeAgain();
  Press("Root/ContentGroup/Button");
  Pass(1.5);
  EXPECT_FALSE(Shows(kWindow));
  Press("Root/BottomGroup/Middle/Decoration");
  EXPECT_TRUE(PassUntil([&] { return Shows(kWindow); }, 1));
  EXPECT_FALSE(Shows(UINameConst::UIPopupTask)) << "nor over what a quick player has opened";
}

// 1999 cents count as 20 dollars, which makes 1200 diamonds. The sum is compared after a second
// kill, so a second welcome would show up in it as well.
TEST_F(ArrivalTest, APayerIsWelcomedBackOnceAlsoAfterAKillAndThePopupsFollow) {
  centsSpent = 1999;
  Start();
  const int before = Has(Diamond);
  Kill();
  ASSERT_TRUE(Shows(UINameConst::UIPopupWelcomeBack));
  EXPECT_FALSE(Shows(kWindow));
  Press("Root/PlayButton");
  EXPECT_TRUE(PassUntil([&] { return Shows(kWindow); }));
  EXPECT_FALSE(InputBlock::Any());
  Kill();
  EXPECT_FALSE(Shows(UINameConst::UIPopupWelcomeBack));
  EXPECT_EQ(Has(Diamond), before + 1200);  // 60 for each dollar, rounded up
}

// 10,000 dollars would make 600,000 diamonds; the configured limit is paid instead.
TEST_F(ArrivalTest, TheWelcomeOfABigPayerHasItsLimit) {
  centsSpent = 1'000'000;
  Start();
  const int before = Has(Diamond);
  Kill();
  Press("Root/PlayButton");
  EXPECT_EQ(Has(Diamond), before + GlobalConfigManager::Instance().GetNumValue("adaptDiamondLimitMax"));
}

// The first arrival is made without any spending, and what is spent later must not bring the
// welcome.
TEST_F(ArrivalTest, APlayerWhoPaysAfterTheirFirstArrivalIsNeverWelcomedBack) {
  Start();
  centsSpent = 1999;
  Restart();
  EXPECT_FALSE(Shows(UINameConst::UIPopupWelcomeBack));
}

}  // namespace
