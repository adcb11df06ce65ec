/*
 * Plays the coin competition through its poster, entries, main window and model, and checks what
 * the player sees and owns. Begin writes tables with a chosen number of levels and starts the run;
 * Join builds on it and joins as well. Time moves only as the cases ask for it, and several waits
 * are chosen around the 1.2 seconds that coins fly. Together the cases go from the preheat over
 * the guide, the claims and the challenge to the payment after the end.
 */
#include "activity/ActivityFixture.h"
#include "activity/coincompetition/CoinCompetitionModel.h"
#include "app/SceneFsm.h"
#include "engine/ui/GrayWhileDeaf.h"
#include "merge/MergeMainController.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::string_view kStart = UINameConst::UICoinCompetitionStart, kMain = UINameConst::UICoinCompetitionMain;
constexpr std::string_view kAtHome = "Dc_HomeCoinCompetition", kInStrip = "Dc_GameCoinCompetition";

class CoinCompetitionTest : public Playing<GameTest> {
 protected:
  static CoinCompetitionModel& Model() { return CoinCompetitionModel::Instance(); }
  // Level n takes 100 coins more than the one before, and pays n diamonds, 10 energy and a timer.
  void Begin(int levels, double hoursGone = 2) {
    std::string rows;
    // The scores are running sums, 50 * n * (n + 1): 100 for level 1, 300 for level 2, 5500 for
    // level 10 and 6600 for level 11.
    for (int n = 1; n <= levels; ++n)
      rows += Format(R"({0}{{"Id": {1}, "Score": {2}, "RewardId": [101, 201, 40001], "RewardNum": [{1}, 10, 1]}})",
                     {n > 1 ? "," : "", n, 50 * n * (n + 1)});
    // The preheat lasts one hour, so the default of 2 hours gone lies behind it, while 0.5 leaves
    // half an hour to count down.
    StartEvent("COIN_COMPETITION", hoursGone, 48,
               R"({"coincompetitionconfig": [{"PreheatTime": 1}], "coincompetitionreward": [)" + rows + "]}");
  }
  void Join(int levels = 11) {
    Begin(levels);
    Model().Join();
    Pass(1.1);
  }
  static std::string Widget() { return TextOf(OnEntry(kInStrip, "Slider/Text")); }
  bool IsLocked(int level) const {
    // The nodes count from 0: level 11 is the node Level10.
    return Find("Root/RewardGroup/Viewport/Content/Level" + std::to_string(level - 1) + "/Lock")->Active();
  }

  // The amount at the start; payments are checked as differences from it.
  const int diamonds = Has(Diamond);
};

TEST_F(CoinCompetitionTest, ThePosterCountsDownThenLetsThePlayerJoinAndEachWindowComesOnceADay) {
  Begin(11, 0.5);
  ComeHome();
  ASSERT_TRUE(Shows(kStart));
  EXPECT_TRUE(Find("Root/Remind")->Active() && !Find("Root/Start")->Active());
  EXPECT_TRUE(TextAt("Root/Remind/TimeGroup/TimeText").starts_with("00:29:5"));
  Tap("Root/CloseButton");
  // Closing the poster joins only once the preheat is over.
  EXPECT_FALSE(Model().IsJoined() || Shows(kMain));
  EXPECT_TRUE(OnEntry(kAtHome) && !OnEntry(kAtHome, "RedPoint"));
  ComeHome();
  EXPECT_FALSE(Shows(kStart));

  Skip(kHour);
  // Gained before joining, so the bar must still begin at 0/100.
  Gain(Coin, 500);
  ComeHome();
  ASSERT_TRUE(Shows(kStart));
  Tap("Root/CloseButton");
  ASSERT_TRUE(Model().IsJoined() && Shows(kMain));
  EXPECT_EQ(TextAt("Root/Slider/Text"), "0/100");
  Tap("Root/Button");
  EXPECT_TRUE(PassUntil([] { return OnEntry(kInStrip); }));
  // The poster has used up today's turn, which it shares with the main window.
  ComeHome();
  EXPECT_FALSE(Shows(kMain));
  Skip(kDay);
  ComeHome();
  EXPECT_TRUE(Shows(kMain));
}

TEST_F(CoinCompetitionTest, TheFirstTimeWrenLeadsFromThePosterToTheStrip) {
  StartEvent("COIN_COMPETITION");
  TurnOnTutorial(Model().Info().guides);
  constexpr std::string_view kThirdGift = "Root/RewardGroup/Viewport/Content/Level2/Reward/Item0/TipsBtn";
  ComeHome();
  Tap("Root/Start/Button");
  ASSERT_EQ(GuideStep(), 510);
  Tap(OnEntry(kAtHome));
  ASSERT_EQ(GuideStep(), 511);
  ASSERT_TRUE(Find(kThirdGift)->ActiveInScene());
  Press(kThirdGift);
  ASSERT_EQ(GuideStep(), 512) << "a tap on an item tells nothing about it yet";
  Tap("Root/Button");
  ASSERT_EQ(GuideStep(), 513);
  Press("384,300");
  EXPECT_EQ(GuideStep(), 0);
}

TEST_F(CoinCompetitionTest, CoinsOfAnOrderCountWhenTheyHaveLandedAndTheStripClaimsTheLevel) {
  Join();
  Serve(120);
  // Still within the flight: the bar and the claim must not know of the coins yet.
  Pass(1.1);
  EXPECT_EQ(Widget(), "0/100");
  EXPECT_FALSE(Model().IsCanClaim());
  // The coins have landed now, but the strip takes 1.5 seconds to count its bar up and keeps the
  // button back until then.
  Pass(0.3);
  EXPECT_EQ(Model().Saved().totalScore, 120);
  EXPECT_EQ(RewardBook::Read(Model().Saved().unCollectRewards),
            (std::vector<ResData>{{Diamond, 1}, {Energy, 10}, {40001, 1}}));
  EXPECT_FALSE(OnEntry(kInStrip, "Button")) << "while the bar isn't full";
  Pass(1.5);
  EXPECT_EQ(Widget(), "120/100");

  // Coins from a sale go to the purse but not to the score, which is still 120 at the end of this
  // case.
  PutItem(31, 101104);
  Press("cell 31");
  Pass(0.7);
  Tap(MergeMainController::Instance()->GetNode()->FindDeep("SellBtn").get());
  EXPECT_GT(Has(Coin), 120);

  // The claim pays and empties the owed book at once; the main window waits until the rewards have
  // been taken.
  Tap(OnEntry(kInStrip, "Button"));
  EXPECT_EQ(Has(Diamond), diamonds + 1);
  EXPECT_EQ(Widget(), "20/200");
  EXPECT_TRUE(Model().Saved().unCollectRewards.empty());
  EXPECT_FALSE(OnEntry(kInStrip, "Button") || Shows(kMain));
  TakeRewards();
  EXPECT_TRUE(Shows(kMain));
  // Level 2 has only 20 of its 200 coins, so this must change nothing.
  Model().Claim();
  Kill();
  EXPECT_EQ(Has(Diamond), diamonds + 1);
  EXPECT_EQ(Model().Saved().totalScore, 120);
}

TEST_F(CoinCompetitionTest, CoinsThatAreStillFlyingCountWhenTheGameIsClosed) {
  Join();
  Serve(120);
  // Within the flight. What was held back isn't saved, so all 120 coins count after the restart.
  Restart();
  Pass(1.1);
  EXPECT_EQ(Widget(), "120/100");
}

TEST_F(CoinCompetitionTest, AClaimChangesTickBarAndButtonAtOnceAndTheButtonIsGrayUntilItHearsAgain) {
  Join();
  Gain(Coin, 120);
  Pass(1.3);
  Open(kMain);
  Pass(0.6);
  const auto button = Find("Root/Button")->Get<GrayWhileDeaf>();
  const auto claim = TextAt("Root/Button/Text");
  Press("Root/Button");
  EXPECT_TRUE(Find("Root/RewardGroup/Viewport/Content/Level0/Tick")->Active());
  EXPECT_EQ(TextAt("Root/Slider/Text"), "20/200");
  EXPECT_NE(TextAt("Root/Button/Text"), claim);

  Pass(1.1);
  Press("Root/getRward");
  Pass(0.3);
  EXPECT_TRUE(button->IsGray()) << "while the rewards fly";
  ASSERT_TRUE(PassUntil([&] { return !button->IsGray(); }));
  // With 20 of 200 there is nothing to claim, so the button leads to the board and closes the
  // window.
  Tap("Root/Button");
  EXPECT_FALSE(Shows(kMain));
}

TEST_F(CoinCompetitionTest, TheChallengeUnlocksOnceAndItsRewardEndsTheCompetition) {
  Join();
  // Exactly the score of level 11, so all levels are reached at once.
  Gain(Coin, 6600);
  Pass(1.3);
  for (int level = 1; level < 10; ++level) {
    Model().Claim();
    // Each claim brings up a reward popup, which has to go before the next one. Level 10 is left
    // for the button.
    UIManager::Instance().CloseWindow(UINameConst::UIPopupReward, true);
  }
  Open(kMain);
  EXPECT_TRUE(IsLocked(11) && !IsLocked(10));
  Tap("Root/Button");
  EXPECT_TRUE(IsLocked(11)) << "it waits to be seen";
  TakeRewards();
  EXPECT_TRUE(IsLocked(11));
  // While the challenge is locked the bar stays with level 10: 6600 - 4500 = 2100 of 1000. Once it
  // is open, level 11 shows 6600 - 5500 = 1100 of 1100.
  EXPECT_EQ(TextAt("Root/Slider/Text"), "2100/1000");
  Pass(1.6);
  EXPECT_FALSE(IsLocked(11));
  EXPECT_EQ(TextAt("Root/Slider/Text"), "1100/1100");
  Tap("Root/CloseButton");

  Tap(OnEntry(kInStrip));
  EXPECT_FALSE(IsLocked(11));
  Tap("Root/Button");
  TakeRewards();
  // All eleven levels together: 1 + 2 + ... + 11 = 66.
  EXPECT_EQ(Has(Diamond), diamonds + 66);
  EXPECT_FALSE(Find("Root/Button")->Active());
  Pass(1);
  // All is claimed and the window has called SeeEnd, so the entry goes.
  EXPECT_FALSE(OnEntry(kInStrip));
}

TEST_F(CoinCompetitionTest, WhatWasNotClaimedIsPaidOnceAfterTheEnd) {
  Join();
  const auto heard = Hear("Mission");
  Gain(Coin, 100);
  Pass(1.3);
  Model().Claim();
  Pass(1);
  TakeRewards();
  Model().SetTempEndTime(false, 1);
  Gain(Coin, 200);  // in time, and landing too late
  Pass(2.2);
  ASSERT_TRUE(Shows(kMain));
  EXPECT_FALSE(Find("Root/Button")->Active() || OnEntry(kInStrip));
  // Gained after the end: the total must stay at 300, as the last line checks.
  Gain(Coin, 900);
  Tap("Root/CloseButton");

  ComeHome();
  ASSERT_TRUE(Shows(kOwed));
  // Leaving without collecting must not lose what is owed.
  SceneFsm::Instance().BackToLogin();
  GoIn();
  ComeHome();
  ASSERT_TRUE(Shows(kOwed)) << "it wasn't collected";
  EXPECT_FALSE(Model().TryEnd());
  EXPECT_EQ(Has(Diamond), diamonds + 1);
  const int energy = Has(Energy);
  Tap("Root/Button");
  // 1 from the claimed level and 2 from the owed one.
  EXPECT_EQ(Has(Diamond), diamonds + 3);
  EXPECT_EQ(Has(Energy), energy + 10);
  TakeRewards();
  // Level 2 was never claimed by hand, so its payment adds an item line but no mission event.
  EXPECT_EQ(*heard, "GoldcwarsMissionNormal 1 \nitem 40001 by 57+\nitem 40001 by 57\n");
  ComeHome();
  EXPECT_FALSE(Shows(kOwed) || Shows(kMain) || Shows(kStart) || OnEntry(kAtHome));

  // Prolongs the run after the payment; the record must have survived it.
  Model().SetTempEndTime(false, kHour);
  Pass(1.1);
  EXPECT_TRUE(OnEntry(kAtHome)) << "the run goes on after all";
  EXPECT_EQ(Model().Saved().totalScore(), 300);
}

}  // namespace
