// The mechanism, played with an event of the test's own and against the real server.
#include <filesystem>

#include "activity/ActivityFixture.h"
#include "activity/ActivityManager.h"
#include "activity/ActivityOf.h"
#include "activity/coincollect/CoinCollectModel.h"
#include "activity/coincompetition/CoinCompetitionModel.h"
#include "assets/AssetUtils.h"
#include "assets/FilePathTools.h"
#include "assets/testing/FolderServer.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "economy/flights/FlyTargets.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "merge/MergeNeighbours.h"
#include "net/AccountManager.h"
#include "orders/OrderHooks.h"
#include "sdk/ConfigurationController.h"
#include "sdk/storage/StorageCommon.h"
#include "testing/OnlineTest.h"
#include "ui/UIManager.h"

namespace {

ActivityManager& Activities() { return ActivityManager::Instance(); }

// It writes down what it hears. Its record has the second pair of names for its times.
struct Well : ActivityOf<StorageCityRacing> {
  // Registers itself, so declaring a Well is enough for the manager to know it. A second one needs
  // a guid of its own to get runs of its own.
  explicit Well(std::string_view guid = "OPS_EVENT_TYPE_TESTED")
      : ActivityOf(records, {.guid = guid,
                             .unlock = FuncUnlockType::CityRacing,
                             .showsPreheat = true,
                             .owns = {.orderSlot = SlotType::LimitTime}}) {
    Activities().Register(*this);
  }
  int PreheatHours() const override { return 1; }
  void OnPeriodBegun(StorageCityRacing&) override { heard += "begun "; }
  void OnPhase(Phase, Phase now) override { heard += Format("phase{0} ", {now}); }
  void OnCoins(int count) override {
    // The exception leaves the hook before anything is written down; the test checks that the
    // coins and the other event don't suffer from it.
    if (isBroken) throw std::runtime_error("the well is dry");
    heard += Format("coins{0} ", {count});
  }
  void OnSpent(int id, int count) override { heard += Format("spent{0}x{1} ", {id, count}); }
  void OnPaidTap(MergeTap& tap) override { heard += Format("tap{0} ", {tap.producerId}); }
  bool WantsItem(int item) const override { return item == 7; }
  void OnOrderMade(StorageOrderItem&, int) override { ++ordersMade; }
  void OnOrderDone(const StorageOrderItem&, OrderStep step, const Vec3&) override {
    heard += Format("done{0} ", {step});
  }
  float RewardFactor(int) const override { return 2; }
  OrderPtr NextOrder(const OrderPtr& finished) override {
    if (finished) heard += "next ";
    return nullptr;
  }
  void OnSecond() override { ++seconds; }
  // Reading empties the log, so an expectation sees just what was heard since the last reading.
  std::string Heard() { return std::exchange(heard, {}); }

  StorageDictionary<std::string, StorageCityRacing> records;
  std::string heard;
  int ordersMade = 0, seconds = 0;
  bool isBroken = false;
};

using Activity = Playing<GameTest>;

TEST_F(Activity, PhasesFollowTheServersClockToTheMillisecond) {
  Well well;
  EXPECT_EQ(well.GetPhase(), Phase::Closed);
  const auto start = Clock::ServerMs() + 5000, open = start + kHour * 1000, end = start + 2 * kDay * 1000;
  Activities().StartByHand({"7", std::string(well.Guid()), start, end, end + 1000});
  // The limits are one-sided: at start the event is still closed, at open still in preheat, but at
  // end already over. In preheat the countdown runs to the opening, later to the end. One
  // millisecond past open, just under 47 hours are left, cut to whole hours: "1d 22h".
  const std::tuple<std::int64_t, Phase, std::string> moments[] = {
      {start, Phase::Closed, "2d"},         {start + 1, Phase::Preheat, "00:59:59"}, {open, Phase::Preheat, "00:00:00"},
      {open + 1, Phase::Running, "1d 22h"}, {end - 1, Phase::Running, "00:00:00"},   {end, Phase::Over, "00:00:00"}};
  for (auto& [now, phase, left] : moments) {
    Clock::SetServerMs(now);
    well.UpdateActivityState();
    EXPECT_EQ(well.GetPhase(), phase) << now - start;
    EXPECT_EQ(well.CountDown(), left) << now - start;
    EXPECT_EQ(well.IsInReward(), now > start);
    EXPECT_EQ(well.HasRecord(), now > start);
  }
  // Six updates bring three phases, each heard once, and the record is begun before the first of
  // them is told.
  EXPECT_EQ(well.Heard(), "begun phase1 phase2 phase3 ");
  EXPECT_EQ(well.records["Activity_7"]->endTime(), end);
  EXPECT_EQ(well.GetDayNum(start + 36 * kHour * 1000), 1);

  // Back in the preheat, the skip setting turns it into Running. One level too few closes the
  // event for the player, while IsOpened still says true of the run.
  Clock::SetServerMs(start + 1);
  Home().skipActivityPreheating = true;
  EXPECT_EQ(well.GetPhase(), Phase::Running);
  --Home().level;
  EXPECT_EQ(well.GetPhase(), Phase::Closed);
  EXPECT_TRUE(well.IsOpened());
}

TEST_F(Activity, AnEventHearsTheGameWhileItRunsAndABrokenOneCostsNobodyElse) {
  Well broken("OPS_EVENT_TYPE_BROKEN"), well;
  broken.isBroken = true;
  auto play = [&] {
    Serve(10);
    PutItem(31, 100004);
    Press("cell 31");
    Pass(0.7);
    Press("cell 31");
    Pass(0.7);
    Press("cell 0");
    return well.Heard();
  };
  // Half an hour after the start is within the preheat of one hour. The well is told the phase but
  // nothing of coins, finished orders or taps; it still gets its seconds and the new orders.
  StartEvent("TESTED", 0.5, 2);
  EXPECT_EQ(play(), "begun phase1 ");
  EXPECT_GT(well.ordersMade, 0);
  EXPECT_NEAR(well.seconds, 4, 1);
  EXPECT_FALSE(MergeNeighbours::Instance().isCollected.Any(7));

  StartEvent("BROKEN", 2, 2);
  Skip(kHour);
  Pass(1);
  const LogRecorder log;
  const int coins = Has(Coin);
  // Both wells answer a RewardFactor of 2, so the order's 10 coins become 10 * 2 * 2 = 40. The
  // broken one throws at OnCoins, which costs one error in the log, but neither the coins nor the
  // other well's news.
  EXPECT_EQ(play(), "phase2 next done0 coins40 done1 tap100004 spent201x1 ");
  EXPECT_EQ(Has(Coin), coins + 40);
  EXPECT_EQ(log.errors, 1);
  EXPECT_TRUE(MergeNeighbours::Instance().isCollected.Any(7));

  Skip(kHour);
  EXPECT_EQ(play(), "phase3 ");
}

// It has one record for all runs, and things of its own, which none of the game's events owns.
struct Hunt : ActivityOf<StorageTreasureHunt, OneRecord> {
  static constexpr int kHammer = ResourceId::Fishpond_token, kEgg = 22101, kBroom = 40201;
  static constexpr std::string_view kEntry = "Dc_GameHunt", kRanks = "Hunt/UIHuntRanks";

  Hunt()
      : ActivityOf(record, {.guid = "OPS_EVENT_TYPE_HUNT",
                            .unlock = FuncUnlockType::CityRacing,
                            .leaderboard = kRanks,
                            .entries = {{.key = kEntry, .place = EntryPlace::Strip, .path = "Activity/StripEntry"}},
                            .owns = {.itemType = MergeItemType::easter, .resources = {kHammer}},
                            .debug = {.category = "Hunt", .reset = {.name = "Reset"}, .end = {.name = "End"}}}) {
    Activities().Register(*this);
  }
  void OnPeriodBegun(StorageTreasureHunt& fresh) override { fresh.hammer = 1; }
  // The id is ignored here and in ChangeRes, since the hunt owns a single resource.
  int GetRes(int) const override { return Saved().hammer; }
  void ChangeRes(int, int by, const ItemChangeReasonArgs&) override { Edit().hammer += by; }
  void OnItemUsed(int item, int cell) override { used += Format("{0}@{1} ", {item, cell}); }
  Standings GetStandings() const override { return standings; }
  // The flag is cleared before shown is called, so whoever asks for the standings in the callback
  // already sees the reward as taken.
  void CollectRank(Callback<void()> shown) override {
    standings.canCollect = false;
    shown();
  }

  StorageTreasureHunt record;
  std::string used;
  Standings standings;
};

TEST_F(Activity, AResourceOfItsOwnLivesInTheRecordAndLapsesWithTheNextRun) {
  Hunt hunt;
  StartEvent("HUNT", 1, 1);
  Gain(hunt.kHammer, 4);
  UserData::Instance().ConsumeRes(hunt.kHammer, 2, {});
  EXPECT_EQ(hunt.record.hammer(), 3);
  EXPECT_EQ(FlyTargets::Instance().Of(hunt.kHammer).get(), OnEntry(hunt.kEntry));
  // The stock is 1 + 4 - 2 = 3. Spending 9 of it leaves 0, not -6, so the 2 gained afterwards are
  // all there is.
  UserData::Instance().ConsumeRes(hunt.kHammer, 9, {});
  Gain(hunt.kHammer, 2);
  EXPECT_EQ(Has(hunt.kHammer), 2);

  Skip(kDay);
  StartEvent("HUNT", 1, 1);
  // The new run has begun the record anew: 1 from OnPeriodBegun, and the 2 left over are gone.
  EXPECT_EQ(Has(hunt.kHammer), 1);
  EXPECT_EQ(hunt.record.activityId(), hunt.ActivityId());

  Gain(hunt.kHammer, 2);
  Option("Hunt", "Reset");
  Option("Hunt", "End");
  Pass(1.1);
  EXPECT_EQ(Has(hunt.kHammer), 1) << "begun anew";
  Skip(10);
  EXPECT_TRUE(hunt.LeavesNoItems());
}

TEST_F(Activity, ItsItemsAreUsedWhileItRunsAndClearedAwayOnlyWhenItIsKnownToBeOver) {
  Hunt hunt;
  // Puts an item into cell 31, presses it twice and then cell 0, and returns what is left there;
  // -1 means that the item was used up.
  auto use = [&](int item) {
    PutItem(31, item);
    for (auto* place : {"cell 31", "cell 31", "cell 0"}) {
      Press(place);
      Pass(0.7);
    }
    return MergeManager::Instance().GetBoardItem(31, MergeBoardEnum::Main)->id();
  };
  auto isOnBoard = [] { return MergeManager::Instance().IsBoardItemExist(31, MergeBoardEnum::Main); };
  auto isKept = [&] {
    GoHome();
    GoToBoard();
    return isOnBoard();
  };
  EXPECT_EQ(use(hunt.kEgg), hunt.kEgg);
  EXPECT_TRUE(isKept()) << "the server hasn't spoken";
  StartEvent("HUNT", 1, 1);
  EXPECT_TRUE(isKept());
  // The broom isn't one of the hunt's items, so the presses leave it lying, while the egg is used
  // up and reported with its cell.
  EXPECT_EQ(use(hunt.kBroom), hunt.kBroom);
  EXPECT_EQ(use(hunt.kEgg), -1);
  EXPECT_EQ(hunt.used, "22101@31 ");

  auto end = [&] {
    PutItem(31, hunt.kEgg);
    // An end in zero seconds takes the egg off the board at once, but not for good. If the same
    // run goes on, the egg turns up in the reward box; when another run takes over, the box is
    // empty.
    hunt.SetTempEndTime(false, 0);
    EXPECT_FALSE(isOnBoard());
  };
  auto inRewardBox = [] { return MergeManager::Instance().GetRewardCount(MergeBoardEnum::Main); };
  end();
  hunt.SetTempEndTime(false, kHour);
  Pass(2);
  EXPECT_EQ(inRewardBox(), 1) << "the run goes on after all";
  end();
  Skip(1);
  StartEvent("HUNT", 1, 1);
  EXPECT_EQ(inRewardBox(), 0) << "another run has come";
}

TEST_F(Activity, ALeaderboardOpensAtThePlayersRowAndOffersTheFinalReward) {
  Hunt hunt;
  Provide(hunt.kRanks, ParseTemplate(R"(<Use template="Activity/Leaderboard" name="Ranks"/>)", hunt.kRanks));
  // These are references into hunt.standings, so what the test changes below is what GetStandings
  // answers next.
  auto& [players, endTime, canCollect] = hunt.standings;
  for (int rank = 1; rank <= 30; ++rank)
    players.push_back({{HeadIconUtils::GetRandomHead(), 0, Format("Player {0}", {rank}), rank == 20},
                       31000 - 1000 * rank,
                       {{Diamond, 31 - rank}, {Energy, 100}, {40001, 1}, {Coin, 5}}});
  endTime = Clock::ServerMs() + kHour * 1000;
  Open(hunt.kRanks);
  Pass(0.5);
  // The first three players have places of their own on top, so the rows start at rank 4 and count
  // from zero: 20 - 4 = 16.
  const std::string mine = "Root/Scroll View/Viewport/Content/Rank16";
  EXPECT_EQ(TextAt("Root/TopRanking/2/Name"), "Player 2");
  EXPECT_EQ(TextAt(mine + "/RankingNum"), "20");
  EXPECT_TRUE(Find(mine + "/My")->Active());
  EXPECT_NEAR(Find(mine)->Position().y, Find("Root/Scroll View")->Position().y, 0.01);
  EXPECT_TRUE(Find("Root/PlayButton")->Active() && !Find("Root/ReceiveButton")->Active());

  // Two players leave the third place on top and the player's row without anyone to show. They are
  // hidden rather than destroyed, as Find still gets them. Once the reward is due, its button
  // replaces the other ways out.
  players.resize(2);
  canCollect = true;
  Skip(kHour);
  Pass(1.1);
  for (auto& gone : {mine, {"Root/TopRanking/3"}, {"Root/TimeGroup"}, {"Root/PlayButton"}, {"Root/CloseButton"}})
    EXPECT_FALSE(Find(gone)->Active()) << gone;
  Tap("Root/ReceiveButton");
  EXPECT_FALSE(canCollect || Shows(hunt.kRanks));
}

TEST_F(Activity, OfTwoRunsTheLastCountsAlsoWhenOnlyTheFirstHasChanged) {
  Well well;
  Home().level = 40;
  // The first run ends in an hour; the second began later and ends in nine. Ending the first by
  // hand changes its row alone, and must not turn the event away from the second.
  std::vector runs{ActivityRun::Around(well.Guid(), 9, 1), ActivityRun::Around(well.Guid(), 2, 9)};
  Activities().Apply(runs);
  runs[0].manualEnd = true;
  Activities().Apply(runs);
  EXPECT_TRUE(well.IsRunning());
  EXPECT_EQ(well.records.size(), 1u);
}

TEST_F(Activity, TwoOpenRunsOfOneTypeLeaveTheRecordOfTheLastAlone) {
  Hunt hunt;
  const std::vector runs{ActivityRun::Around(hunt.Guid(), 9, 1), ActivityRun::Around(hunt.Guid(), 2, 9)};
  Activities().StartByHand(runs[1]);
  // The record starts with 1 and gains 8. Had Apply gone through the first run on its way to the
  // last, the single record would have begun anew and lost the 8.
  Gain(hunt.kHammer, 8);
  Activities().Apply(runs);
  EXPECT_EQ(Has(hunt.kHammer), 9);
}

TEST_F(Activity, ConditionsOnThePlayer) {
  Home().level = 12;
  StorageManager::Instance().GetStorage<StorageCommon>().installedAt = Clock::UtcMs() - 2 * kDay * 1000;
  // At level 12 the condition of type 1 holds for 12 and fails for 13. Two days after the install,
  // which is 172800 seconds, type 3 holds for 86400 and type 4 doesn't. One failing pair is
  // enough: {1, 4} fails although level 1 was reached long ago.
  const std::tuple<std::vector<int>, std::vector<int>, bool> cases[] = {{{1, 3}, {12, 86400}, true},
                                                                        {{1}, {13}, false},
                                                                        {{5}, {11}, false},
                                                                        {{1, 4}, {1, 86400}, false},
                                                                        {{2}, {0}, true}};
  for (auto& [types, values, holds] : cases)
    EXPECT_EQ(ActivityManager::CheckOpenType(types, values), holds) << types[0];
}

// --- With the server ---

class ActivityOnline : public Playing<OnlineTest> {
 protected:
  static CoinCollectModel& Rush() { return CoinCollectModel::Instance(); }
  // The text in more is spliced in before the closing brace, so it must be empty or begin with a
  // comma, as that of OneTask does. The times hang on began, so a second call moves the end only
  // through secondsLeft.
  void Announce(const std::string& more = {}, std::int64_t secondsLeft = kHour) {
    server.Enter("activities/rush.json",
                 Format(R"({{"ActivityType": "OPS_EVENT_TYPE_COIN_COLLECT", "StartTime": {0}, "EndTime": {1}{2}}})",
                        {began - kHour * 1000, began + secondsLeft * 1000, more}));
  }
  static CoinCompetitionModel& Competition() { return CoinCompetitionModel::Instance(); }
  // A run of seven days that repeats after seven days leaves no gap, so one is open whenever the
  // test is played. The type names both the file and the event.
  void EnterWeeklyRun(const std::string& type) {
    constexpr std::int64_t kMonday = 1'767'571'200'000;
    const Json run = Json::Object{{"ActivityType", "OPS_EVENT_TYPE_" + type},
                                  {"StartTime", kMonday},
                                  {"EndTime", kMonday + 7 * kDay * 1000},
                                  {"RepeatDays", 7}};
    server.Enter("activities/" + type + ".json", run.Write());
  }
  // A negative number puts the player above the level needed. The level is set before Fetch,
  // because a run is taken or left according to it.
  void StartAtLevel(int below = 0) {
    Start();
    Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::CoinCollect) - below;
    Fetch();
  }
  void Fetch() {
    Option("1_界面", "UpdateActivity");
    Pass(0.2);
  }
  // The task is met by as many coins as count says, and the last reward is 9 diamonds, the sum
  // that the tests below look for.
  static std::string OneTask(int count) {
    return Format(R"(, "Config": {{"coincollecttaskconfig": [{{"Id": 1, "CollectType": 102, "CollectCount": {0}}}],
                      "preheatconfig": [], "lastrewardconfig": [{{"RewardId": [101], "RewardNum": [9]}}]}})",
                  {count});
  }
  std::size_t Asked() const { return server.Heard("CGetResActivities").size(); }

  const std::int64_t began = Clock::UtcMs();
};

TEST_F(ActivityOnline, TheListHoldsForThreeMinutesAndAnEndByHandPaysWhatIsOwed) {
  Announce(OneTask(5));
  StartAtLevel();
  ASSERT_TRUE(Rush().IsRunning());
  Gain(Coin, 5);
  Announce(OneTask(5) + R"(, "ManualEnd": true)");
  const auto asked = Asked();
  auto wait = [](int seconds) {
    while (seconds-- > 0) Engine::Step(1);
  };
  // 10 + 169 = 179 seconds stay below the 180 for which a list holds, and the request in between
  // isn't sent either. Seven more seconds go past it, and exactly one new request follows.
  wait(10);
  Activities().RequestActivityInfosFromServer();
  wait(169);
  EXPECT_EQ(Asked(), asked);
  EXPECT_TRUE(Rush().IsRunning());
  wait(7);
  Pass(0.2);
  EXPECT_EQ(Asked(), asked + 1);
  EXPECT_EQ(Rush().GetPhase(), Phase::Over);

  // With the replies lost the event knows no run after the restart, so the reward has to come from
  // the saved record.
  server.LoseReplies("CGetResActivities", 9);
  const LogRecorder log;
  Restart();
  ASSERT_FALSE(Rush().IsInitFromServer());
  const int diamonds = Has(Diamond);
  ComeHome();
  ASSERT_TRUE(Shows(kOwed));
  Tap("Root/Button");
  EXPECT_EQ(Has(Diamond), diamonds + 9);
  EXPECT_FALSE(Rush().TryEnd());
}

TEST_F(ActivityOnline, ARunThatHasEndedHidesNoOpenOneAndStillPaysWhatItOwes) {
  Announce(OneTask(5));
  StartAtLevel();
  Gain(Coin, 5);
  EnterWeeklyRun("COIN_COLLECT");  // is listed first
  Fetch();
  EXPECT_EQ(Rush().ActivityId(), "rush");

  // Ending rush by hand lets the weekly run open. What rush still owes is paid from its own record
  // all the same.
  Announce(OneTask(5) + R"(, "ManualEnd": true)");
  Fetch();
  EXPECT_TRUE(Rush().IsOpenForPlayer());
  const int diamonds = Has(Diamond);
  ComeHome();
  ASSERT_TRUE(Shows(kOwed));
  Tap("Root/Button");
  EXPECT_EQ(Has(Diamond), diamonds + 9);
}

TEST_F(ActivityOnline, AClockThatIsPutForwardOfflineWinsNothingTwice) {
  Announce(OneTask(5));
  EnterWeeklyRun("COIN_COMPETITION");
  StartAtLevel(-1);
  Competition().Join();
  const int diamonds = Has(Diamond);
  auto& floor = CoinCompetitionConfigManager::Instance().CoinCompetitionRewardList.Get(2);
  ASSERT_EQ(floor.RewardId[0], Diamond);
  const int score = floor.Score, prize = floor.RewardNum[0];
  // One gain serves both events: it must cover the 5 coins that rush asks for, and it reaches the
  // score of the competition's row.
  Gain(Coin, score);
  Pass(3);
  auto restartAfter = [&](std::int64_t seconds, Reachability network) {
    End();
    Trial::Skip(seconds);
    Device::Get().reachability = network;
    Start();
  };
  restartAfter(30 * kDay, Reachability::None);
  ComeHome();
  // A month ahead both events look over, so two rewards are shown in turn: 9 diamonds from rush
  // and the prize of the competition.
  for (int event = 0; event < 2; ++event) {
    ASSERT_TRUE(PassUntil([&] { return Shows(kOwed); }));
    Pass(0.6);
    Tap("Root/Button");
    TakeRewards();
  }
  ComeHome();
  EXPECT_EQ(Has(Diamond), diamonds + 9 + prize);

  // Back in time both runs are open again, but what was claimed stays claimed, so neither pays a
  // second time. The score has outlasted the journey too.
  restartAfter(-30 * kDay, Reachability::Local);
  ASSERT_TRUE(Rush().IsOpened() && Competition().IsRunning());
  EXPECT_FALSE(Rush().IsOpenForPlayer() || Competition().IsCanClaim());
  EXPECT_EQ(Competition().Saved().totalScore(), score);
}

TEST_F(ActivityOnline, ARecordOutlastsAClockThatIsPutForwardInTheLastHourOfItsRun) {
  Announce(OneTask(5), kHour / 2);
  StartAtLevel();
  Gain(Coin, 3);
  Pass(0.1);
  const LogRecorder log;
  Device::Get().reachability = Reachability::None;
  Trial::Skip(kHour);
  // Three of five coins earn no reward, so nothing owed protects the record when the player comes
  // home after the end. It has to be kept all the same, since the clock goes back and the run with
  // it.
  ComeHome();
  ASSERT_EQ(Rush().GetPhase(), Phase::Over);
  Trial::Skip(-kHour);
  Pass(1.1);
  ASSERT_TRUE(Rush().IsRunning());
  EXPECT_EQ(Rush().Saved().targetCollectState.Get(Coin), 3);
}

TEST_F(ActivityOnline, EventsOpenByThemselvesAfterAStartWithoutTheirList) {
  Announce();
  StartAtLevel();
  const LogRecorder log;
  End();
  Device::Get().reachability = Reachability::None;
  Start();
  ASSERT_FALSE(Rush().IsInitFromServer());
  Device::Get().reachability = Reachability::Local;
  EXPECT_TRUE(PassUntil([] { return Rush().IsRunning(); }, 30)) << "the network is back";

  // This time the network works but replies are lost, so the game has to ask again by itself.
  server.LoseReplies("CGetResActivities", 3);
  Restart();
  ASSERT_FALSE(Rush().IsInitFromServer());
  EXPECT_TRUE(PassUntil([] { return Rush().IsRunning(); }, 60)) << "its first replies were lost";
}

TEST_F(ActivityOnline, EnergyIsFullAsSoonAsThePhoneWakesAfterANight) {
  Start();
  UserData::Instance().ConsumeRes(Energy, Has(Energy), {});
  Engine::Pause(true);
  Trial::Skip(8 * kHour);
  Engine::Pause(false);
  EXPECT_TRUE(PassUntil([] { return Has(Energy) >= 100; }, 2));
}

TEST_F(ActivityOnline, ARunIsTakenWhenItsLevelIsNearAndAgainWhenItsTimesChange) {
  Announce(OneTask(5));
  // Three levels short the run isn't taken at all; two short it is opened, yet the player can't
  // enter and no record is begun.
  StartAtLevel(3);
  EXPECT_FALSE(Rush().IsInitFromServer());
  ++Home().level;
  Fetch();
  EXPECT_TRUE(Rush().IsOpened());
  EXPECT_FALSE(Rush().IsOpenForPlayer() || Rush().HasRecord());

  Home().level += 2;
  Gain(Coin, 3);
  // The times are as before, so the new configuration isn't taken over: the task still asks for 5.
  // Changed times have the run taken again, and the 3 coins collected stay in the record.
  Announce(OneTask(6));
  Fetch();
  EXPECT_EQ(Rush().TaskRows()[0].CollectCount, 5);
  Announce(R"(, "Config": "{broken")", kDay);
  Fetch();
  EXPECT_GT(Rush().TaskRows().size(), 1u) << "the shipped tables stand in";
  EXPECT_EQ(Rush().Saved().activityEndTime(), began + kDay * 1000);

  Restart();
  EXPECT_TRUE(Rush().IsRunning());
  EXPECT_EQ(Rush().Saved().targetCollectState.Get(Coin), 3);

  server.LoseReplies("CGetResActivities", 9);
  const LogRecorder log;
  Restart();
  EXPECT_FALSE(Rush().IsInitFromServer());
  Activities().LoadFromCache();
  EXPECT_TRUE(Rush().IsRunning());
}

TEST_F(ActivityOnline, ARunOpensWhenItsFilesHaveComeWithTheirSums) {
  const auto folder = Files::DataFolder() + "/server";
  const FolderServer files(folder);
  const auto entry = "a_b_c_1234_" + AssetUtils::FormatMD5(AssetUtils::CreateMD5("bundle")) + ".ab";
  // The entry keeps the sum of "bundle" whatever is served, so "damaged" fails the check although
  // the name is valid.
  auto serve = [&](std::string_view content) {
    Files::Write(folder + "/android/activities/rush/" + entry, content);
    ConfigurationController::Instance().Res_Server_URL_Beta = files.url;
  };
  const LogRecorder log;
  Start();
  serve("damaged");
  Announce(R"(, "ResourcePath": [")" + entry + R"("])");
  Home().level = 30;
  Fetch();
  ASSERT_TRUE(PassUntil([&] { return log.lines.find("can not download") != std::string::npos; }, 60));
  EXPECT_FALSE(Rush().IsOpened());

  serve("bundle");
  // A download that failed is finished and has left no marker, so the next pull asks for it again.
  Fetch();
  ASSERT_TRUE(PassUntil([] { return Rush().IsOpened(); }));
  EXPECT_EQ(Files::Read(FilePathTools::GetBundleLoadPath("a/b/c.ab")), "bundle");
  EXPECT_TRUE(FilePathTools::IsFileExists("a/b/c.ab.1234"));
  EXPECT_TRUE(ActivityManager::CheckResExist({"a/b/c.ab"}));

  Restart();
  EXPECT_TRUE(Rush().IsOpened()) << "without a resource server, and so without a download";
}

TEST_F(Activity, NoNameFromTheServerLeadsOutOfTheDownloadFolder) {
  for (auto* entry :
       {"a_../../x_1_9f.ab", "a_.._1_9f.ab", "a__1_9f.ab", "a\\b_1_9f.ab", "c:_a_1_9f.ab", "a_/1_9f.ab", "a_9f.ab"})
    EXPECT_EQ(ActivityManager::GetFilePath(entry), "") << entry;
  Well well;
  auto run = ActivityRun::Around(well.Guid(), 2, 2);
  // Here the entry is good and the id of the run leads out, so nothing is asked for and the run
  // stays closed.
  run.id = "../other";
  run.resources = {"a_1_9f.ab"};
  const LogRecorder log;
  Activities().StartByHand(run);
  EXPECT_EQ(log.lines, "can not download : ../other/a_1_9f.ab\n");
  EXPECT_FALSE(well.IsOpened());
}

TEST_F(ActivityOnline, BothShippedEventsPlayFromTheirFirstPopupToTheLastReward) {
  EnterWeeklyRun("COIN_COLLECT");
  EnterWeeklyRun("COIN_COMPETITION");
  StartAtLevel(-1);
  EnergyTorrentModel::Instance().RecordShowStart();
  auto& wallet = UserData::Instance();
  // Kept by hand beside the wallet: expect adds the diamonds among the rewards, and the loop over
  // the tasks takes off those spent.
  int diamonds = Has(Diamond);
  auto expect = [&](const std::vector<ResData>& rewards) {
    for (auto& reward : rewards) diamonds += reward.id == Diamond ? reward.count : 0;
  };
  ComeHome();
  ASSERT_TRUE(Shows(UINameConst::UICoinCollectMain));
  Tap("Root/CloseButton");
  Tap("Root/Start/Button");
  Tap("Root/Button");
  ASSERT_TRUE(PassUntil([] { return OnEntry("Dc_GameCoinCompetition"); }));

  for (auto& level : Competition().Levels()) {
    // Serves just the coins still missing for this level, so one level is claimed in a pass.
    Serve(level.Score - Competition().Saved().totalScore);
    Pass(3.2);
    Tap(OnEntry("Dc_GameCoinCompetition", "Button"));
    TakeRewards();
    Tap("Root/CloseButton");
    expect(RewardsOf(level));
  }
  EXPECT_FALSE(OnEntry("Dc_GameCoinCompetition"));

  for (auto& task : Rush().TaskRows()) {
    if (task.TargetType == CoinCollect::Consume) wallet.ConsumeRes(task.CollectType, task.CollectCount, {});
    if (task.TargetType == CoinCollect::Consume && task.CollectType == Diamond) diamonds -= task.CollectCount;
    expect(RewardsOf(task));
  }
  Pass(5);
  Tap(OnEntry("Dc_GameCoinCollect", "Button"));
  TakeRewards();
  expect(Rush().FinialRewards());
  // After a week nothing may be owed, since whatever was earned has been collected; a second
  // payment would show in the balance.
  Skip(7 * kDay);
  ComeHome();
  EXPECT_FALSE(Shows(kOwed));
  EXPECT_EQ(Has(Diamond), diamonds);
}

TEST_F(ActivityOnline, TheLocalServerRunsEveryEventWithinFourWeeks) {
  for (auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "/../server/staff/activities"))
    server.Enter("activities/" + file.path().filename().string(), *Files::Read(file.path()));
  server.Enter("activities/damaged.json", R"({"ActivityType": )");
  Start();
  ReachAllEvents();
  std::set<const ActivityEntityBase*> listed;
  // One look a day is enough for an event to count if its run is open then on at least one of the
  // 28 days.
  for (int day = 0; day < 28; ++day) {
    Fetch();
    for (auto* event : Activities().Models())
      if (!event->ActivityId().empty()) listed.insert(event);
    Skip(kDay);
    ASSERT_TRUE(PassUntil([] { return AccountManager::Instance().HasLogin(); }, 60)) << "the token lapses every week";
  }
  for (auto* event : Activities().Models()) EXPECT_TRUE(listed.contains(event)) << event->Guid();
}

}  // namespace
