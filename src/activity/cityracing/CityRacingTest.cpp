/*
 * Plays city races through the game's own windows and checks the record behind them: stars,
 * places, boxes, medals and what the player is paid. Unless a test wants the shipped tables, it
 * hands its event a small set of its own, whose robots grow so evenly that places follow from the
 * seconds passed. One fixture starts its events directly, the other reads runs from a server entry
 * and also moves the device's clock; both share the helpers for boxes and medals. Coins count only
 * once the round is joined, so a test joins first, then lets time pass, and gains its stars at the
 * moment that decides the place.
 */
#include "activity/ActivityFixture.h"
#include "activity/cityracing/CityRacingConfigManager.h"
#include "activity/cityracing/CityRacingModel.h"
#include "app/SceneFsm.h"
#include "engine/animation/Skeleton.h"
#include "engine/ui/Image.h"
#include "net/GameBIManager.h"
#include "testing/OnlineTest.h"

namespace {

constexpr auto kPreview = UINameConst::UIPopupCityRacingPreview, kStart = UINameConst::UIPopupCityRacingStart,
               kMain = UINameConst::UICityRacingMain, kBox = UINameConst::UICityRacingOpenBox,
               kEnd = UINameConst::UIPopupCityRacingEnd, kTip = UINameConst::UICommonNormalBox;
constexpr std::string_view kAtHome = "Dc_HomeCityRacing", kInStrip = "Dc_GameCityRacing", kPage = "海上竞速";
constexpr std::int64_t kMinute = 60;

// Two rounds of 100 stars after two hours of preheat. The winner gets 10 diamonds, the second 5 and 40 coins.
// Robot 1 is slow, 2 fills the bar in 200 seconds, 3 stays at half of the player's stars, and 4 may have twice as many.
std::string Tables(std::string_view robots) {
  // The list of robots goes into both rounds, and doubled braces stand for single ones. There are
  // two boxes for each round, so GetRewardsByRank gives nothing from the third place on. The
  // winner's box names item 101 twice, and 4 and 6 add up to the 10 diamonds that the tests
  // expect.
  return Format(R"({{"cityracingpreheatconfig": [{{"PreheatTime": 2}}],
    "cityracingroundconfig": [{{"Id": 1, "MaxScore": 100, "RobotConfigId": [{0}], "RewardConfigId": [7, 8]}},
                              {{"Id": 2, "MaxScore": 100, "RobotConfigId": [{0}], "RewardConfigId": [7, 8]}}],
    "cityracingrewardconfig": [{{"Id": 7, "RewardId": [101, 101], "RewardNum": [4, 6]}},
                               {{"Id": 8, "RewardId": [101, 102], "RewardNum": [5, 40]}}],
    "cityracingrobotconfig": [{{"Id": 1, "RobotType": 1, "ScoreGrowSpeed": 2, "AddScoreMinInterval": 5}},
                              {{"Id": 2, "RobotType": 1, "ScoreGrowSpeed": 30, "AddScoreMinInterval": 500}},
                              {{"Id": 3, "RobotType": 2, "ScoreGrowSpeed": 30, "ScoreLimit": 0.5}},
                              {{"Id": 4, "RobotType": 2, "ScoreGrowSpeed": 30, "ScoreLimit": 2}}],
    "cityracingrobotnameconfig": [{{"Id": 1, "Name": "Hen"}}, {{"Id": 2, "Name": "Owl"}}]}})",
                {robots});
}

// What both fixtures need. The base class depends on the template's parameter, so its helpers are
// reached through this.
template <class Test> class Racing : public Playing<Test> {
 protected:
  static CityRacingModel& Model() { return CityRacingModel::Instance(); }
  // The index is that of the robot in the round's list, from 0, whereas the track counts seats and
  // gives this robot index + 1. It reads the recorded score, which stands still until UpdateAll
  // runs.
  static int RobotStars(std::size_t index) { return Model().CurRound()->robotList[index]->score; }
  static int MyRank() { return CityRacingUtils::MyRank(*Model().CurRound()); }
  bool Comes(std::string_view window) {
    // The condition is tried again as time passes, so a window may come late, after the buses have
    // moved, without a fixed wait.
    return this->PassUntil([=, this] { return this->Shows(window); }, 20);
  }
  void TakeBox() {
    // A failed assertion leaves this helper but not the test that called it, so the test's next
    // expectations still run.
    ASSERT_TRUE(Comes(kBox));
    const Ref<Node> button = this->Find("Root/ButtonClose");
    // The box takes no tap until it has opened, so the wait comes before the press. The button's
    // reference turns empty when the window is gone, and the last wait leaves time for what
    // follows it.
    this->Pass(2.3);
    Pointer::Press(button.get());
    ASSERT_TRUE(this->PassUntil([&] { return !button; }));
    this->Pass(0.4);
  }
  // The medals of the end window by their places; "-" is a round without one.
  std::string Medals() const {
    // Hidden cells are skipped, so the length of the text is the number of rounds shown: "1-" is a
    // first place and then a round without a medal.
    std::string medals;
    for (Node* cell : this->Find("Root/RewardGroup")->Children()) {
      if (!cell->Active()) continue;
      const auto medal = cell->Find("Medal");
      char place = '-';
      for (char each : {'1', '2', '3'})
        if (medal->Get<Image>()->sprite == LoadAsset<Sprite>(std::string("EventShared/event_place_") + each))
          place = each;
      medals += medal->Active() ? place : '-';
    }
    return medals;
  }
};

class CityRacingTest : public Racing<GameTest> {
 protected:
  void Begin(std::string_view robots = "1", double hoursGone = 3) {
    // The tables set two hours of preheat: three hours gone means that the race is on, and one
    // hour gone leaves an hour of preview.
    StartEvent("CITY_EXPRESS", hoursGone, 48, Tables(robots));
  }
  void Join(std::string_view robots = "1") {
    Begin(robots);
    // Starts the round without going through its poster, so the robots' time runs from here.
    Model().Join();
  }
  void Wait(std::int64_t seconds) {
    // Jumps over all but the last second and plays that one, so that work done once a second gets
    // its turn at the new time.
    Skip(seconds - 1);
    Pass(1.05);
  }
  // Of a bus from a place on the track. Seat 0 is the player's.
  Vec2 Offset(int seat, std::string_view place) const {
    // A zero vector means that the bus stands exactly on the place; buses that share a stop are
    // moved aside.
    return Find("Root/Track/Players/Player" + std::to_string(seat))->AnchoredPosition() -
           Find("Root/Track/" + std::string(place))->AnchoredPosition();
  }

  // Read before the body of each test, so that payments are checked as differences.
  const int diamonds = Has(Diamond);
};

TEST_F(CityRacingTest, ThePreviewCountsDownOnceADayAndCoinsCountOnlyFromTheStartPosterOn) {
  Begin("1", 1);
  ComeHome();
  ASSERT_TRUE(Shows(kPreview));
  EXPECT_TRUE(TextAt("Root/Remind/TimeGroup/TimeText").starts_with("00:59:"));
  Tap("Root/CloseButton");
  ComeHome();
  EXPECT_FALSE(Shows(kPreview) || Model().CurRound());
  EXPECT_TRUE(OnEntry(kAtHome, "Medal"));
  // There is no round yet that could take these coins.
  Gain(Coin, 30);

  Tap(OnEntry(kAtHome));
  ASSERT_TRUE(Shows(kPreview));
  Wait(kHour);
  Pass(0.3);
  EXPECT_FALSE(Shows(kPreview));
  ASSERT_TRUE(Model().CurRound());
  // The round exists now but hasn't been joined, so these don't count either.
  Gain(Coin, 30);
  // At 2 stars a minute robot 1 would have 20 by now. The zero expected further down shows that
  // its time begins when the player joins.
  Wait(10 * kMinute);

  ComeHome();
  ASSERT_TRUE(Shows(kStart));
  EXPECT_EQ(TextAt("Root/Title"), "City Race 1/2");
  // The poster has been seen, which is enough to join: of the 67 coins gained in this test just
  // these 7 are stars.
  Gain(Coin, 7);
  Tap("Root/CloseButton");
  EXPECT_FALSE(Shows(kMain));
  EXPECT_EQ(RobotStars(0), 0) << "it has waited for the player";
  GoToBoard();
  Pass(2.1);
  EXPECT_EQ(TextOf(OnEntry(kInStrip, "Slider/Text")), "7/100");
}

TEST_F(CityRacingTest, RobotsMoveInStepsWithoutAWindowAndALimitedOneStaysBehind) {
  // The unknown robot is left out, so the indexes 0, 1 and 2 are the slow, the limited and the
  // fast one.
  Join("1, 99, 3, 2");
  ASSERT_EQ(Model().CurRound()->robotList.size(), 3) << "the table has no robot 99";
  Gain(Coin, 10);
  // The slow robot has grown 4 stars after 2 minutes, not more than its step of 5, and moves to 6
  // after 3. After 5 minutes it has grown 10, just 4 more, so it waits for 12. The limited one
  // stays at half of the player's 10. The fast one has a step of 500 and so moves only when its
  // bar is full, after 200 seconds.
  const struct {
    int minute, slow, limited, fast;
  } moments[] = {{2, 0, 5, 0}, {3, 6, 5, 0}, {5, 6, 5, 100}, {6, 12, 5, 100}, {600, 100, 5, 100}};
  int minute = 0;
  for (auto& moment : moments) {
    // The extra second keeps growth clear of a whole number, which rounding down could turn into
    // one star less.
    Wait((moment.minute - minute) * kMinute + 1);
    minute = moment.minute;
    EXPECT_EQ(std::tuple(RobotStars(0), RobotStars(1), RobotStars(2)),
              std::tuple(moment.slow, moment.limited, moment.fast))
        << minute;
  }
}

// Two names are in the table for three robots: the first two must differ, and the third must still
// get one.
TEST_F(CityRacingTest, RobotsHaveDifferentNamesUntilAllAreUsedUp) {
  Begin("1, 1, 1");
  auto& robots = Model().CurRound()->robotList;
  EXPECT_NE(robots[0]->playerName(), robots[1]->playerName());
  EXPECT_FALSE(robots[2]->playerName().empty());
}

TEST_F(CityRacingTest, APlaceGoesToWhoWasThereFirstAndIsNeverLostAfterwards) {
  // Robot 2 fills the bar after 100 / 30 minutes, which is 200 seconds. The player is ahead of it
  // at 199 and behind it at 201. Robot 4 may reach 100 too, but a limited robot loses the tie. In
  // the last race both robots of kind 2 are earlier, which leaves the third place.
  const struct {
    const char* robots;
    int seconds, rank;
  } races[] = {{"2", 199, 1}, {"2", 201, 2}, {"4", 600, 1}, {"2, 4, 2", 600, 3}};
  for (auto& race : races) {
    Join(race.robots);
    EXPECT_EQ(MyRank(), 1) << "all have no stars";
    Gain(Coin, 60);
    Skip(race.seconds);
    // 60 and 70 are more than the bar holds, so the score stops at 100.
    Gain(Coin, 70);
    EXPECT_EQ(Model().GetStar(), 100);
    EXPECT_EQ(MyRank(), race.rank) << race.robots << " after " << race.seconds;
    Wait(kHour);
    // A full bar takes no more stars, so the time of arrival stays as it was, and robots that fill
    // theirs later can't pass the player.
    Gain(Coin, 1);
    EXPECT_EQ(MyRank(), race.rank) << race.robots << ", an hour later";
  }
}

TEST_F(CityRacingTest, TheTrackPaysTheBoxOfThePlaceOnceAndTheNextRoundStarts) {
  std::string reports;
  GameBIManager::Instance().onGameEvent += [&](GameEventType type, auto& first, auto& second, auto&) {
    if (type == GameEventType::GameEventCityexpressOverReward) reports += "reward " + first + " " + second + ", ";
    if (type == GameEventType::GameEventCityexpressOverState) reports += "state " + first + " " + second + ", ";
    if (type == GameEventType::GameEventCityexpressEnter) reports += "enter";
  };
  Join("2");
  // Longer than the 200 seconds that the robot needs, so the player comes second.
  Wait(4 * kMinute);
  Serve(130);
  ASSERT_TRUE(PassUntil([] { return OnEntry(kInStrip, "Button"); }));
  // The full bar has put the box into the record, but nothing is paid until the box comes up.
  EXPECT_EQ(Has(Diamond), diamonds);
  Tap(OnEntry(kInStrip, "Button"));
  ASSERT_TRUE(Shows(kMain) && Shows(kBox));
  EXPECT_EQ(Offset(0, "Reward2"), Vec2());
  EXPECT_EQ(Find("Root/Box")->Get<Skeleton>()->skin, "box2");
  // Paid as soon as the box shows, before the player opens it.
  EXPECT_EQ(Has(Diamond), diamonds + 5);

  Tap("Root/ButtonClose");
  EXPECT_TRUE(Shows(kMain)) << "the box is still shut, and takes no tap";
  TakeBox();
  ASSERT_TRUE(Shows(kMain));
  EXPECT_EQ(TextAt("Root/Title"), "City Race 2/2");
  EXPECT_TRUE(Model().IsJoined());
  // Had the 40 coins of the box been counted, the new round would begin with 40 stars.
  EXPECT_EQ(Model().GetStar(), 0) << "the coins of the box are no stars";
  EXPECT_EQ(reports, "reward 101 5, reward 102 40, state 1 2, enter");
  // The paid box must not come out of the record a second time.
  Restart();
  ComeHome();
  EXPECT_EQ(Has(Diamond), diamonds + 5);
}

TEST_F(CityRacingTest, AGameThatEndsWhileTheBoxOpensHasPaidItAndGoesOnWithAPoster) {
  Join();
  Gain(Coin, 100);
  Open(kMain);
  ASSERT_TRUE(Comes(kBox));
  // Leaves while the box is on the screen. It has been paid by then, so after the restart the next
  // round is due, and the diamonds have grown by 10 just once.
  SceneFsm::Instance().BackToLogin();
  Pass(2);
  EXPECT_FALSE(Shows(kMain));
  Restart();
  ComeHome();
  ASSERT_TRUE(Shows(kStart));
  EXPECT_EQ(TextAt("Root/Title"), "City Race 2/2");
  EXPECT_EQ(Has(Diamond), diamonds + 10);
}

TEST_F(CityRacingTest, BusesShareAStopAndJumpStopByStopFromWhereThePlayerSawThemLast) {
  Join("1, 1");
  Open(kMain);
  Pass(0.6);
  EXPECT_EQ(Offset(0, "1"), Vec2());
  EXPECT_EQ(Offset(1, "1"), Vec2(-30, 15)) << "in line along the road";
  EXPECT_EQ(Offset(2, "1"), Vec2(30, -15));
  Tap("Root/ButtonClose");

  // 37 of 100 stars are three whole tenths, so the bus goes from place "1" to place "4". With the
  // player gone, the first robot slides into the middle of the stop they shared.
  Gain(Coin, 37);
  Tap(OnEntry(kInStrip));
  EXPECT_FALSE(Find("Root/Button")->Active());
  // Stops on the way are taken without a shift to the side, so the offset is exactly zero even
  // while others wait elsewhere.
  EXPECT_EQ(Offset(0, "3"), Vec2()) << "it rests after two of three jumps";
  Pass(0.5);
  EXPECT_EQ(Offset(0, "4"), Vec2());
  EXPECT_EQ(Offset(1, "1"), Vec2());
  EXPECT_TRUE(Find("Root/Button")->Active());

  Tap("Root/Track/Reward2");
  ASSERT_TRUE(Shows(kTip));
  EXPECT_EQ(TextAt("Root/Item1/Text"), "40");
}

TEST_F(CityRacingTest, TheLastRoundEndsTheWeekAlsoFromAPlaceWithoutABox) {
  Join("2, 2, 2");
  // Gained at once, before a robot has moved, which gives the first place and its 10 diamonds.
  Gain(Coin, 100);
  Open(kMain);
  TakeBox();
  // Now the three robots fill their bars first and take the three boxes on the track. The player
  // is fourth and parks.
  Wait(4 * kMinute);
  Gain(Coin, 100);
  ASSERT_TRUE(Comes(kBox));
  EXPECT_TRUE(Find("Root/NoBox")->Active());
  EXPECT_EQ(Offset(0, "Parking"), Vec2());
  TakeBox();
  ASSERT_TRUE(Shows(kEnd) && !Shows(kMain));

  // The end window was shown but not closed, so the week isn't settled and shows it again.
  Restart();
  ComeHome();
  ASSERT_TRUE(Shows(kEnd)) << "it wasn't closed";
  EXPECT_EQ(Medals(), "1-");
  Tap("Root/Start/Button");
  EXPECT_FALSE(OnEntry(kAtHome));
  Restart();
  ComeHome();
  EXPECT_FALSE(Shows(kEnd) || Shows(kStart) || OnEntry(kAtHome));
  EXPECT_EQ(Has(Diamond), diamonds + 10);
}

TEST_F(CityRacingTest, WhenTimeRunsOutTheTrackClosesAndAnEarnedBoxComesBeforeTheMedals) {
  Join();
  Open(kMain);
  Pass(0.6);
  // The stars have to come before the end is moved, because CollectStar takes none once the time
  // is over.
  Option(kPage, "SetCityExpressStarCount", "100");
  Option(kPage, "SetCityExpressCurWorldEndTime", "1");
  TakeBox();
  ASSERT_TRUE(Shows(kEnd) && !Shows(kMain));
  EXPECT_EQ(Medals(), "1");
  Tap("Root/CloseButton");
  EXPECT_FALSE(Shows(kEnd) || Shows(kBox));
  EXPECT_EQ(Has(Diamond), diamonds + 10);
  // A new week begins after the settled one, and the record must not keep both.
  Begin();
  EXPECT_EQ(Home().cityRacing.size(), 1u);
}

TEST_F(CityRacingTest, TheFirstTimeWrenLeadsFromTheEntryToTheWinnersBox) {
  // Without tables of its own this event runs on the shipped ones.
  StartEvent("CITY_EXPRESS");
  TurnOnTutorial(Model().Info().guides);
  ComeHome();
  ASSERT_EQ(GuideStep(), 670);
  Tap(OnEntry(kAtHome));
  ASSERT_EQ(GuideStep(), 671);
  Press("384,100");
  ASSERT_EQ(GuideStep(), 672);
  Tap("Root/Start/Button");
  ASSERT_EQ(GuideStep(), 673);
  // The player can't leave the track by its button while the guide is still explaining it.
  EXPECT_FALSE(Find("Root/Button")->Active());
  Press("384,100");
  ASSERT_EQ(GuideStep(), 674);
  // The tip with the contents of the box comes up by itself during this step, and the press that
  // ends the guide closes it.
  Pass(4);
  EXPECT_TRUE(Shows(kTip));
  Press("384,100");
  EXPECT_EQ(GuideStep(), 0);
  EXPECT_FALSE(Shows(kTip));
  Tap("Root/Button");
  EXPECT_TRUE(PassUntil([] { return OnEntry(kInStrip); }));
}

TEST_F(CityRacingTest, TheDebugRowsSkipThePreheatTakeStarsBackAndBeginAnew) {
  Begin("1", 1);
  Option(kPage, "SetCityExpressCurWorldPreheatTime", "0");
  ComeHome();
  ASSERT_TRUE(Shows(kStart));
  Tap("Root/CloseButton");
  Option(kPage, "SetCityExpressStarCount", "500");
  // Filling the bar has put a box into the record; falling back to 40 has to take it out, or an
  // unearned box would be paid.
  Option(kPage, "SetCityExpressStarCount", "40");
  EXPECT_EQ(Model().GetStar(), 40);
  EXPECT_TRUE(Model().CurRound()->unCollectRewards.empty());
  Option(kPage, "ResetCityExpress");
  ComeHome();
  EXPECT_TRUE(Shows(kStart));
  EXPECT_EQ(Model().GetStar(), 0);
}

TEST_F(CityRacingTest, EveryShippedRoundHasABoxForEachPlaceThatThePlayerCanTake) {
  StartEvent("CITY_EXPRESS");
  auto& tables = CityRacingConfigManager::Instance();
  for (auto& row : tables.CityRacingRoundConfigList) {
    // An end that is never reached keeps the stars countable after the long skip. The round starts
    // now, so the skip must follow.
    const auto round = CityRacingUtils::NewRound(row.Id, INT64_MAX);
    EXPECT_EQ(round->robotList.size(), row.RobotConfigId.size()) << row.Id;
    // Gives robots that grow by themselves a month to fill the bar before the player, who then
    // gets about the worst place there is. Every place from the first to that one needs a box.
    Skip(30 * kDay);
    CityRacingUtils::CollectStar(*round, row.MaxScore);
    for (int rank = 1; rank <= CityRacingUtils::MyRank(*round); ++rank)
      EXPECT_FALSE(CityRacingUtils::GetRewardsByRank(*round, rank).empty()) << row.Id << ", place " << rank;
  }
}

class CityRacingOnline : public Racing<OnlineTest> {
 protected:
  // It began three hours before the test, and comes again every week.
  void Announce(std::int64_t hours) {
    // Times are in milliseconds and measured from the start of the test, not from now. A second
    // call therefore describes the same run with another end.
    const Json run = Json::Object{{"ActivityType", "OPS_EVENT_TYPE_CITY_EXPRESS"},
                                  {"StartTime", began - 3 * kHour * 1000},
                                  {"EndTime", began + hours * kHour * 1000},
                                  {"RepeatDays", 7},
                                  {"Config", Json::Parse(Tables("1"))}};
    server.Enter("activities/race.json", run.Write());
  }
  void Fetch() {
    Option("1_界面", "UpdateActivity");
    Pass(1.2);
  }
  void Join() {
    Announce(1);
    Start();
    // The event must be unlocked for the player's level before the run is fetched and joined.
    Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::CityRacing);
    Fetch();
    Model().Join();
  }

  // Fixed once, so that later skips of the clock don't move the announced run.
  const std::int64_t began = Clock::UtcMs();
};

TEST_F(CityRacingOnline, AProlongedRunKeepsItsRoundGoing) {
  Join();
  Gain(Coin, 20);
  Announce(5);
  Fetch();
  // Past the first end, one hour after the start, but within the new one of five. The stars count
  // only if the round has taken over the later end.
  Skip(2 * kHour);
  Gain(Coin, 20);
  EXPECT_EQ(Model().GetStar(), 40);
}

TEST_F(CityRacingOnline, ARaceThatAWrongClockHasEndedGoesOnWhenTheClockIsRight) {
  Join();
  Gain(Coin, 20);
  End();
  // Without a network the game has just the device's clock, which is then a month ahead.
  Device::Get().reachability = Reachability::None;
  Trial::Skip(30 * kDay);
  Start();
  ComeHome();
  ASSERT_TRUE(Comes(kEnd));
  EXPECT_FALSE(Find("Root/Cloth")->Active()) << "there is no medal to hang on it";
  // Even closing the end window must not settle the week for good: the last 20 stars still have to
  // count.
  Tap("Root/Start/Button");
  End();
  Trial::Skip(-30 * kDay);
  Device::Get().reachability = Reachability::Local;
  Start();
  Fetch();
  Gain(Coin, 20);
  EXPECT_EQ(Model().GetStar(), 40);
}

TEST_F(CityRacingOnline, AfterAWeekAwayTheOldBoxAndMedalsComeFirstAndThenTheNextRace) {
  Join();
  // Read after joining, as the game has been started only then.
  const int diamonds = Has(Diamond);
  Gain(Coin, 100);
  End();
  // The run repeats after seven days, so the next race is already on, but the unpaid week holds it
  // up.
  Trial::Skip(7 * kDay);
  Start();
  Fetch();
  EXPECT_FALSE(Model().IsOpenForPlayer());
  ComeHome();
  TakeBox();
  ASSERT_TRUE(Shows(kEnd));
  EXPECT_EQ(Medals(), "1");
  Tap("Root/Start/Button");
  ASSERT_TRUE(Comes(kStart));
  EXPECT_EQ(TextAt("Root/Title"), "City Race 1/2");
  // The old week has left the record after its medals, and the new one is there alone.
  EXPECT_EQ(Home().cityRacing.size(), 1);
  EXPECT_EQ(Has(Diamond), diamonds + 10);
}

}  // namespace
