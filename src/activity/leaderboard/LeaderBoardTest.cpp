// The leaderboard of cat swimming, played against the real server.
#include "activity/catswimming/CatSwimmingModel.h"
#include "activity/conchmusic/ConchMusicModel.h"
#include "activity/leaderboard/WeeklyFixture.h"
#include "engine/io/Files.h"
#include "net/AccountManager.h"
#include "protocol/Body.h"
#include "protocol/leaderboard_api.pb.h"
#include "sdk/ConfigurationController.h"
#include "sdk/storage/StorageCommon.h"
#include "testing/OnlineTest.h"
#include "ui/guide/Guide.h"

namespace {

using namespace Protocol;
constexpr std::string_view kRanks = UINameConst::UICatSwimmingLeaderBoardMain, kTile = "Dc_GameCatSwimming";
const std::string kType = "CatSwimmingLeaderBoard", kRobots = "leaderboards/" + kType + ".json";
const std::string kList = "CListMultipleLeaderboards", kQuit = "CQuitMultipleLeaderboards";

class LeaderBoardTest : public PlayingWeekly<OnlineTest> {
 protected:
  // Weeks follow each other. Rank 1 pays 500 diamonds, ranks 2 and 3 pay 300.
  LeaderBoardTest() {
    // The week is an hour old when a test begins, which the scores of the robot with a PerDay
    // depend on.
    const auto began = Clock::UtcMs() - kHour * 1000;
    server.Enter("activities/cats.json",
                 Format(R"({{"ActivityType": "OPS_EVENT_TYPE_CAT_SWIMMING", "StartTime": {0}, "EndTime": {1},
                             "RepeatDays": 7, "Config": {2}}})",
                        {began, began + 7 * kDay * 1000, R"({"catswimmingconfig": [], "catswimmingproductconfig": [],
      "catswimmingglobalconfig": [{"MaxPlayerCount": 5, "LeastEnterBoardScore": 100}],
      "catswimmingleaderboardrewardconfig": [{"Id": 1, "RankMin": 1, "RankMax": 1, "RewardId": [101], "RewardNum": [500]},
                                             {"Id": 2, "RankMin": 2, "RankMax": 3, "RewardId": [101], "RewardNum": [300]}]})"}));
    // The first robot has the id of the first player.
    server.Enter(kRobots, R"({"Seats": 4, "Robots": [{"Id": 1, "Start": 150}, {"Id": 8812, "Start": 50, "PerDay": 100},
                                                     {"Id": 3, "Start": 100}, {"Id": 4, "Start": 1}]})");
    // The documents must be on the server before the game starts and fetches them.
    Start();
    Join();
  }
  static CatSwimmingModel& Cats() { return CatSwimmingModel::Instance(); }
  void Join() {
    Home().level = 5;
    Fetch();
    // A failed ASSERT leaves only this helper; the test that called it goes on.
    ASSERT_TRUE(Cats().IsRunning());
    Cats().RecordOf({})->isPreOpen = true;
    Cats().ShowStartView();
    Pass(2.1);
  }
  void Fetch() {
    Option("1_界面", "UpdateActivity");
    Pass(0.2);
  }
  void Score(int more) {
    Cats().AddScore(more);
    // Leaves the exchange time to be answered, so that a test can look at the standings right
    // after.
    Pass(0.6);
  }
  // "Robot1 150, (me) 100"
  static std::string Table() {
    std::string text;
    for (auto& [avatar, score, rewards] : Cats().GetStandings().players)
      text += Format("{0}{1} {2}", {text.empty() ? "" : ", ", avatar.IsMe ? "(me)" : avatar.UserName, score});
    return text;
  }
  void ChangeNextListing(std::function<void(LeaderboardListItem&)> change) {
    // The reply is opened, changed and sealed again, zipped just as it came, so that the game
    // reads it like any other. The lambda copies what it needs, since it runs long after this
    // function has returned.
    server.SpoilReplies(kList, 1, [=](HttpRequest& request) {
      const auto secret = ConfigurationController::Instance().APIServerSecret();
      SListMultipleLeaderboards reply;
      reply.ParseFromString(Body{request.reply, !request.Header("x-gzip").empty()}.Open(secret));
      change(reply.mutable_leaderboards()->at(kType));
      request.reply = Body::Seal(secret, Encode(reply), !request.Header("x-gzip").empty()).bytes;
    });
  }
  // Whether the server takes it.
  bool Upload(std::string activityId, std::int64_t score, std::string extra) {
    std::optional<bool> isTaken;
    // The lambda captures nothing: parameters are copied into the coroutine's frame and so outlive
    // each suspension. The result is a local of Upload, which therefore waits until it is set.
    auto send = [](LeaderBoardModel::Upload upload, std::optional<bool>* result) -> Task<> {
      *result = co_await LeaderBoardModel::RequestByUpdate(upload);
    };
    Tasks::Start(&Cats(), send({.type = kType, .activityId = activityId, .score = score, .extra = extra}, &isTaken));
    PassUntil([&] { return isTaken.has_value(); });
    return isTaken.value();
  }
  void ComeBackAfter(std::int64_t seconds) {
    // The time passes while the game is closed, so the start itself already sees the later clock.
    End();
    Trial::Skip(seconds);
    Start();
  }
  static std::string Mark() { return TextOf(OnEntry(kTile, "Mark")); }
  // Requests that the server was told to lose are counted as well.
  std::size_t Asked() const { return server.Heard(kList).size(); }
};

// With 99 points nothing is sent; the hundredth joins. The player goes before Robot3, who has 100
// too, and takes the seat of Robot4, the last in the robots' document.
TEST_F(LeaderBoardTest, ThePlayerJoinsWithTheLeastScoreAndIsRefreshedEveryTenSeconds) {
  Score(99);
  EXPECT_EQ(Asked(), 0u);
  EXPECT_EQ(Mark(), "99/100");
  Score(1);
  ASSERT_EQ(Asked(), 1u);
  const auto query = server.Heard(kList)[0].As<CListMultipleLeaderboards>().query_list(0);
  EXPECT_EQ(query.count(), 5u);
  EXPECT_EQ(query.update_data().score(), "100");
  EXPECT_EQ(query.update_data().global_extra(), R"({"ActivityId":"cats-1","Version":"1"})");
  EXPECT_TRUE(query.update_data().extra().starts_with(R"({"IsFake":false,"StarCount":100,"StarUpdateTime":)"));
  EXPECT_EQ(Mark(), "No.2");
  EXPECT_EQ(Table(), "Robot1 150, (me) 100, Robot3 100, Robot8812 50");
  EXPECT_FALSE(Shows(UINameConst::UIWaiting));

  // Joining doesn't start the ten seconds, so these 10 points go out at once as the second
  // request. The 50 come 0.6 + 9 = 9.6 seconds later and are only stored. The window opens after
  // 10.2 seconds and sends the sum, 100 + 10 + 50 = 160, which beats Robot1's 150.
  Score(10);
  Pass(9);
  Score(50);
  EXPECT_EQ(Asked(), 2u);
  Cats().OpenLeaderboard();
  Pass(0.6);
  EXPECT_EQ(Asked(), 3u);
  EXPECT_EQ(TextAt("Root/TopRanking/1/Num"), "160") << "the open window follows";
  EXPECT_EQ(TextAt("Root/TopRanking/2/Name"), "Robot1");
}

TEST_F(LeaderBoardTest, JoiningIsTriedTenTimesAndHoldsThePlayerUpOnlyOnce) {
  // Enough for two rounds of ten attempts. The point that is scored during the first round starts
  // no round of its own, as one is still running.
  server.LoseRequests(kList, 20);
  // AddScore is called directly, because Score would let time pass before the spinner is looked
  // at.
  Cats().AddScore(100);
  EXPECT_TRUE(Shows(UINameConst::UIWaiting));
  Score(1);
  Pass(6);
  EXPECT_EQ(Asked(), 10u);
  EXPECT_FALSE(Shows(UINameConst::UIWaiting) || Cats().IsOnLeaderboard());
  Cats().AddScore(1);
  EXPECT_FALSE(Shows(UINameConst::UIWaiting));
  Pass(6);
  EXPECT_EQ(Asked(), 20u);

  Device::Get().reachability = Reachability::None;
  Pass(3);
  Score(1);
  EXPECT_EQ(Asked(), 20u) << "nothing is tried without a network";
  Device::Get().reachability = Reachability::Local;
  Pass(3);
  // The listing's info doesn't fit this week, so the game quits that board and asks again. That
  // makes one quit and two more requests, 20 + 2 = 22.
  ChangeNextListing([](auto& listing) { listing.mutable_info()->set_extra("last week's"); });
  Score(1);
  EXPECT_EQ(server.Heard(kQuit).size(), 1u);
  EXPECT_EQ(Asked(), 22u);
  EXPECT_EQ(Mark(), "No.2");
}

TEST_F(LeaderBoardTest, ALeaderboardThatNobodyHasToldYetSaysSo) {
  Score(100);
  // The id of the board is saved but the standings aren't, so after the restart the window has
  // nothing to show until a request gets through.
  server.LoseRequests(kList, 2);  // at the start, and as the window opens
  Restart();
  Pass(1);
  Cats().OpenLeaderboard();
  Pass(1);
  EXPECT_TRUE(Find("Root/Empty")->Active());
  // The first opening started the ten seconds although its request was lost; the second may ask
  // only after them.
  Pass(10);
  Cats().OpenLeaderboard();
  Pass(1);
  EXPECT_FALSE(Find("Root/Empty")->Active());
}

TEST_F(LeaderBoardTest, AGameThatIsClosedWhileItJoinsDoesSoAtTheNextStart) {
  // The server has taken the score, but the phone never hears of it and saves no board id. The
  // update at the next start finds 100 stored points, which is enough to join.
  server.LoseReplies(kList);
  Cats().AddScore(100);
  Restart();
  Pass(2.1);
  EXPECT_EQ(Mark(), "No.2");
}

TEST_F(LeaderBoardTest, TwoPhonesSeeEachOtherAndTheSecondTakesARobotsSeat) {
  Home().avatarData.userName = "Ada";
  Score(120);
  SwitchPhone("second");
  Join();
  Home().avatarData.userName = "Ben";
  Score(120);
  // Two of the four seats belong to players now. Robots give theirs up from the end of their
  // document, so Robot3 is gone with 100 while Robot8812 stays with 50.
  EXPECT_EQ(Table(), "Robot1 150, Ada 120, (me) 120, Robot8812 50") << "of equals the first goes first";
  Pass(10);
  Score(80);
  EXPECT_EQ(Table(), "(me) 200, Robot1 150, Ada 120, Robot8812 50");
  SwitchPhone("");
  Pass(1);
  EXPECT_EQ(Table(), "Ben 200, Robot1 150, (me) 120, Robot8812 50");
}

TEST_F(LeaderBoardTest, OnlyTheLatestOfTwoExchangesTellsTheStandings) {
  LeaderBoardExchange exchange(kType);
  std::vector<std::optional<std::string>> boards(2);
  // The coroutine reaches its captures through this lambda, which therefore has a name and lives
  // until both exchanges are over.
  auto send = [&](int number) -> Task<> {
    const LeaderBoardExchange::Score score{.activityId = "cats-1", .stars = 100 + number, .maxPlayerCount = 5};
    boards[number] = co_await exchange.Send(score);
  };
  Tasks::Start(&exchange, send(0));
  Tasks::Start(&exchange, send(1));
  ASSERT_TRUE(PassUntil([&] { return boards[1].has_value(); }));
  EXPECT_FALSE(boards[0]) << "the older reply would bring back the older standings";
  EXPECT_EQ(Asked(), 2u);
}

TEST_F(LeaderBoardTest, ABrokenOrHostileEntryKeepsItsPlaceAndHarmsNobody) {
  // Entry 0 claims the player's id and 7 stars, yet keeps rank 1, and the player's own row is
  // still the second, since both follow from the server's ranks. Its name loses the line break and
  // is cut to 20 letters: 11 of "&key.UI_max", 3 of "<b>" and 6 digits.
  ChangeNextListing([](auto& listing) {
    const auto myId = StorageManager::Instance().GetStorage<StorageCommon>().playerId();
    listing.mutable_leaderboard_entries(0)->set_extra(Format(
        R"({{"PlayerId": {0}, "StarCount": 7, "AvatarIconId": 99999, "PlayerName": "&key.UI_max\n<b>0123456789"}})",
        {myId}));
    // This one isn't JSON and the next is JSON without fields. Both stay as rows with no name,
    // with the scores 100 and 50 that the server gave them.
    listing.mutable_leaderboard_entries(2)->set_extra(R"({"StarCount": [)");
    listing.mutable_leaderboard_entries(3)->set_extra("17");
    // Neither this rank nor 0 has a place on a board of five, so both entries are dropped.
    listing.add_leaderboard_entries()->set_rank(4'000'000'000);
    listing.add_leaderboard_entries()->set_rank(0);
  });
  Score(100);
  EXPECT_EQ(Table(), "&key.UI_max<b>012345 7, (me) 100,  100,  50");
  Open(kRanks);
  Pass(0.6);
  EXPECT_NE(TextAt("Root/TopRanking/1/Name").find("UI_max"), std::string::npos);
}

TEST_F(LeaderBoardTest, TheServerRefusesWhatIsNoScoreAndWritesOnlyTheSendersEntry) {
  Score(100);
  SwitchPhone("second");
  EXPECT_FALSE(Upload("cats-1", -1, "{}"));
  EXPECT_FALSE(Upload("cats-1", 1, std::string(1025, ' ')));
  // The id in the text is only something to show: the entry that is written belongs to the phone
  // that sent it, and Robot1 stays as it was.
  EXPECT_TRUE(Upload("cats-1", 0, R"({"PlayerId": 1, "PlayerName": "Eve"})"));
  SwitchPhone("");
  Pass(1);
  EXPECT_EQ(Table(), "Robot1 150, (me) 100, Robot8812 50, Eve 0");
}

TEST_F(LeaderBoardTest, ABoardThatSomebodyMakesBeforeItsRunGivesTheRobotsNoHeadStart) {
  // The board of the second week is made seven days early. Robot8812 gains 100 a day from the
  // start of the week, not from this upload: one hour gives 50 + 100 / 24, cut to 54. Counted from
  // the upload it would have about 750.
  ASSERT_TRUE(Upload("cats-2", 0, "{}"));
  ComeBackAfter(7 * kDay);
  Join();
  Score(120);
  EXPECT_EQ(Table(), "Robot1 150, (me) 120, Robot3 100, Robot8812 54") << "the week is an hour old";
}

TEST_F(LeaderBoardTest, TheServerRefusesARequestForManyBoards) {
  CUpdateMultipleLeaderboards request;
  for (int board = 0; board < 100; ++board) request.add_data_list()->set_score("1");
  std::string refusal;
  auto onError = [&](const APIError& error) { refusal = error.message; };
  APIManager::Instance().Send(
      request, [](const SUpdateMultipleLeaderboards&) {}, onError);
  Pass(0.2);
  EXPECT_EQ(refusal, "the request names too many boards");
}

TEST_F(LeaderBoardTest, AfterWeeksAwayTheFinalRankIsPaidOnceAndOnlyThenTheNextWeekBegins) {
  Score(120);
  ASSERT_EQ(Mark(), "No.2");
  const int diamonds = Has(Diamond);
  // The first fetch of the final standings gets lost. The next attempt comes 30 seconds later,
  // hence the 35 seconds of patience below.
  server.LoseRequests(kList);
  ComeBackAfter(15 * kDay);
  ComeHome();
  EXPECT_FALSE(Shows(kRanks) || Cats().IsRunning()) << "nothing is offered without the final standings";
  ASSERT_TRUE(PassUntil([this] { return Shows(kRanks); }, 35));
  // The board was made an hour into the week, so Robot8812 had 6 days and 23 hours: 50 + 695 =
  // 745. That puts the player third, which pays 300.
  EXPECT_EQ(Table(), "Robot8812 745, Robot1 150, (me) 120, Robot3 100") << "robots stop at the end";

  Pass(0.6);
  // Without the reply nothing is paid and the week stays open, so the button remains for another
  // try.
  server.LoseReplies(kQuit);
  Tap("Root/ReceiveButton");
  EXPECT_EQ(Has(Diamond), diamonds);
  EXPECT_TRUE(Find("Root/ReceiveButton")->ActiveInScene() && !Shows(UINameConst::UIWaiting));
  Press("10,600");
  Pass(0.6);
  EXPECT_FALSE(Shows(kRanks)) << "the mask is a way out";

  Restart();
  ASSERT_TRUE(PassUntil([this] { return Shows(kRanks); }));
  Pass(0.6);
  Tap("Root/ReceiveButton");
  EXPECT_EQ(Has(Diamond), diamonds + 300);
  EXPECT_TRUE(Cats().IsRunning() && Cats().TotalScore() == 0);
  Restart();
  Pass(3);
  EXPECT_FALSE(Shows(kRanks));
  EXPECT_EQ(Has(Diamond), diamonds + 300);
  // The paid week's record is gone, and only that of the running week is left.
  EXPECT_EQ(Home().catSwimming.size(), 1u);
}

TEST_F(LeaderBoardTest, AWeekThatTheServerListsNoMoreIsPaidByItsOwnTable) {
  Score(5000);
  const int diamonds = Has(Diamond);
  // The event is no longer listed at all, so the 500 for rank 1 can come only from the reward rows
  // saved in the week's record.
  server.Enter("activities/cats.json", "{}");
  ComeBackAfter(8 * kDay);
  ASSERT_TRUE(PassUntil([this] { return Shows(kRanks); }));
  ASSERT_FALSE(Cats().IsInitFromServer());
  Pass(0.6);
  Tap("Root/ReceiveButton");
  TakeRewards();
  ComeHome();
  EXPECT_FALSE(Shows(kRanks));
  EXPECT_EQ(Has(Diamond), diamonds + 500);
}

TEST_F(LeaderBoardTest, AWeekWhoseEndMovesBesideTheNextOneIsPaidByItsOwnTable) {
  Score(5000);
  const int diamonds = Has(Diamond);
  const auto enter = [this](int week, std::int64_t start, std::int64_t end, const std::string& more) {
    server.Enter(Format("activities/cats-{0}.json", {week}),
                 Format(R"({{"ActivityType": "OPS_EVENT_TYPE_CAT_SWIMMING", "StartTime": {0}, "EndTime": {1}, {2}}})",
                        {start, end, more}));
  };
  const auto began = Cats().RecordOf({})->startTime(), soon = Clock::UtcMs() + kHour * 1000;
  server.Enter("activities/cats.json", "{}");
  // The first week now ends in an hour and brings no tables of its own. The second starts at that
  // very moment with an empty reward table; if its rows got into the first week's record, rank 1
  // would pay nothing.
  enter(1, began, soon, Format(R"("RewardEndTime": {0})", {soon + 30 * kDay * 1000}));
  enter(2, soon, soon + 7 * kDay * 1000, R"("Config": {"catswimmingleaderboardrewardconfig": []})");
  ComeBackAfter(2 * kHour);
  ASSERT_TRUE(PassUntil([this] { return Shows(kRanks); }));
  Pass(0.6);
  Tap("Root/ReceiveButton");
  EXPECT_EQ(Has(Diamond), diamonds + 500);
}

TEST_F(LeaderBoardTest, AScoreThatWasHeldBackStillCountsForOneWhoIsThereAtTheEnd) {
  Score(100);
  // This point uses up the refresh, so the 5000 after it are only stored and the tile still says
  // No.2. Fetching the final standings uploads the stored 5101, which makes rank 1.
  Score(1);
  Score(5000);
  ASSERT_EQ(Mark(), "No.2");
  const int diamonds = Has(Diamond);
  Open(UINameConst::UICatSwimmingMain);
  Option("小猫活动", "SetCatSwimmingLeaderBoardCurWorldEndTime", "1");
  ASSERT_TRUE(PassUntil([this] { return Shows(kRanks); }));
  EXPECT_FALSE(Shows(UINameConst::UICatSwimmingMain));
  Pass(0.6);
  Tap("Root/ReceiveButton");
  TakeRewards();
  EXPECT_EQ(Has(Diamond), diamonds + 500);
  EXPECT_FALSE(Shows(kRanks));
}

TEST_F(LeaderBoardTest, AWeekThatGoesOnAfterItsEndIsPaidByItsLastStandings) {
  Score(120);
  const int diamonds = Has(Diamond);
  Cats().SetTempEndTime(false, 1);
  ASSERT_TRUE(PassUntil([this] { return Shows(kRanks); }));
  Pass(0.6);
  Press("10,600");
  Pass(0.6);
  // Moving the end makes the fetched final standings invalid, so rank 2 isn't paid and the week
  // can be played on.
  Cats().SetTempEndTime(false, kHour);
  ASSERT_TRUE(Cats().IsRunning());
  Score(1);
  Score(5000);  // held back, since the one before has just been sent
  Cats().SetTempEndTime(false, 1);
  // The second final fetch may have to wait until 30 seconds after the first.
  ASSERT_TRUE(PassUntil([this] { return Shows(kRanks); }, 40));
  Pass(0.6);
  const auto heard = Hear("LeaderBoard");
  Tap("Root/ReceiveButton");
  EXPECT_EQ(Has(Diamond), diamonds + 500);
  EXPECT_EQ(*heard, "CatSwimmingLeaderBoard 1 1\n");
}

TEST_F(LeaderBoardTest, WrenShowsTheWayToTheShippedRobots) {
  // Replaces the four robots of the fixture, before anybody has joined.
  server.Enter(kRobots, Files::Read(SOURCE_FOLDER "/../server/staff/" + kRobots).value());
  StartEvent("CAT_SWIMMING");
  Cats().ShowStartView();
  Option("小猫活动", "AddCatSwimmingValue", "105");
  Pass(4);
  TurnOnTutorial({526, 736});
  Tap(OnEntry(kTile));
  ASSERT_EQ(GuideStep(), 736);
  Tap("Root/RankButton");
  ASSERT_EQ(GuideStep(), 526);
  EXPECT_TRUE(Shows(kRanks) && Shows(UINameConst::UIGuidePortrait));
  Press("384,300");
  Pass(0.6);
  EXPECT_FALSE(Tutorial().CurrentConfig());
  EXPECT_EQ(Cats().GetStandings().players.size(), 20u);
}

TEST_F(LeaderBoardTest, ConchMusicNeverJoinsAndPaysNoRank) {
  // This event's board has joins switched off, so scoring sends nothing. The update at a start
  // doesn't ask for that switch, but even its success doesn't count as joining, so the week ends
  // without holding up the next one.
  StartEvent("DOG_HOPE", 1, 1);
  Option("新发现<田螺收集>", "AddDogValue", "5000");
  Pass(1);
  EXPECT_EQ(Asked(), 0u);
  Restart();
  Pass(1);
  EXPECT_EQ(Asked(), 1u) << "a start uploads the score all the same";
  EXPECT_FALSE(ConchMusicModel::Instance().IsOnLeaderboard());
  Skip(kHour);
  ComeHome();
  StartEvent("DOG_HOPE", 1, 1);
  EXPECT_EQ(Home().conchMusic.size(), 1u);
}

}  // namespace
