/*
 * Checks what the analytics classes send by reading the CSendEvents requests that reach a test
 * server. A test queues events through BIManager or GameBIManager, lets the test clock run, and
 * takes the result apart with Batch or Payloads. Both of these empty the server's record, so a
 * second call sees only what came later. Restart stands for a new run of the game, with its lambda
 * preparing what that run finds in Preferences. The last test goes round the server and listens to
 * the tracker hooks instead.
 */
#include "engine/testing/LogRecorder.h"
#include "framework/ResData.h"
#include "net/BIManager.h"
#include "net/GameBIManager.h"
#include "net/NetFixture.h"
#include "net/NetHooks.h"
#include "net/ThirdPartyTracking.h"
#include "protocol/bi.pb.h"
#include "protocol/pellowin_bi.pb.h"

namespace {

using Protocol::BiEvent, Protocol::BiEventCommon, Protocol::CSendEvents;
using Record = pellowin_bi::BiEventPellowin;

class AnalyticsTest : public NetTest {
 protected:
  // What a start sends by itself has gone.
  AnalyticsTest() {
    Pass(16.5);
    server_.Forget();
  }

  static BIManager& BI() { return BIManager::Instance(); }
  static GameBIManager& Game() { return GameBIManager::Instance(); }
  static void Queue(int first, int count) {
    // The payload is the event's number, so a test can tell by it which events arrived and in
    // which order.
    for (int i = first; i < first + count; ++i) BI().SendEvent("Count", std::to_string(i));
  }

  // What the next batch holds.
  std::vector<BiEvent> Batch() {
    Pass(16.1);
    std::vector<BiEvent> events;
    for (auto& batch : server_.Heard("CSendEvents"))
      for (auto& event : batch.As<CSendEvents>().bi_events()) events.push_back(event);
    server_.Forget();
    return events;
  }
  template <class T> std::vector<T> Payloads() {
    std::vector<T> payloads;
    // Events with another payload type are dropped here and can't be read afterwards, since Batch
    // has already emptied the record. The type is the message's short name, without its package.
    for (auto& event : Batch())
      if (event.payload_type() == T::descriptor()->name()) payloads.emplace_back().ParseFromString(event.payload());
    return payloads;
  }
};

TEST_F(AnalyticsTest, EventsGoInBatchesStampedAsThePlayerIsThen) {
  Queue(0, 300);
  Common().playerId = 7;
  Common().email = "a@dene.example";
  Common().abtests.Set("shop", "b");
  NetHooks::Instance().groups.GetStatusInfo = [] { return BIManager::Texts{{"ads", "3"}}; };
  Device::Get().language = "pt_BR";
  Clock::SetZone("Australia/Adelaide");  // where it is summer
  int number = 0;
  // 300 events make two full batches of 128 and a rest of 44, one for each stretch of time that
  // Batch lets pass.
  for (std::size_t size : {128, 128, 44}) {
    const auto begun = Clock::ServerMs();
    const auto events = Batch();
    ASSERT_EQ(events.size(), size);
    for (auto& event : events) {
      // `number` runs on across the batches and is raised between the two checks: payload "0"
      // carries sequence 1, payload "299" carries 300.
      EXPECT_EQ(event.payload(), std::to_string(number));
      EXPECT_EQ(event.common().sequence(), static_cast<std::uint64_t>(++number));  // the session's event was the first
    }
    auto& stamp = events.back().common();
    // The events were queued before `begun` was taken and before the player had an id, so these
    // values can only come from the time of sending.
    EXPECT_GT(stamp.created_at(), static_cast<std::uint64_t>(begun));
    EXPECT_EQ(std::tuple(stamp.player_id(), stamp.player_type(), stamp.device_id()),
              std::tuple(7u, Protocol::PLAYER_TYPE_EMAIL, Common().deviceId()));
    // The expected text is the five fields in a row: "Portuguese", "9.5", "Wifi", "b" and "3".
    // Adelaide's clocks stand at 10.5 hours in summer, so 9.5 shows that the zone is told without
    // daylight saving.
    EXPECT_EQ(stamp.device_language() + stamp.device_timezone() + stamp.network_type() + stamp.abtest_map().at("shop") +
                  stamp.user_groups().at("ads"),
              "Portuguese9.5Wifib3");
  }
  Device::Get().language = "en";
  Clock::SetZone("UTC");
  // Once the events have been delivered, no backup of them may remain, or the next run would send
  // them twice.
  EXPECT_FALSE(Preferences::Has("local_bi"));
}

TEST_F(AnalyticsTest, TheLatestEventsOutlastARestartAndADamagedBackupIsDropped) {
  LogRecorder log;
  Queue(0, 4096 + 5);
  Pass(3);
  Restart();
  Queue(-1, 1);
  auto events = Batch();
  // Events 0 to 4100 and the one queued after the restart make 4102. With room for 4096 the six
  // oldest, 0 to 5, are gone, so a batch of 128 runs from 6 to 133.
  EXPECT_EQ(events.at(0).payload() + " " + events.at(127).payload(), "6 133");
  // The sequence starts again with the new run, even for events that were queued in the run
  // before.
  EXPECT_EQ(events[0].common().sequence(), 0u);

  // A backup that can't be read must neither stop the start nor add events: the one queued
  // afterwards arrives alone.
  for (auto* damaged : {"?", "Cg=="}) {
    Restart([=] { Preferences::SetText("local_bi", damaged); });
    Queue(0, 1);
    EXPECT_EQ(Batch().size(), 1u);
  }
}

TEST_F(AnalyticsTest, ABatchIsTriedSixTimesAndTimeWithoutNetworkIsNoTry) {
  server_.LoseRequests("CSendEvents", 100);
  Queue(0, 1);
  Pass(200);
  const auto tries = server_.Heard("CSendEvents");
  ASSERT_EQ(tries.size(), 6u);
  // The waits double: 2, 4, 8, 16 and 32 seconds, 62 in all. The 200 seconds above leave ample
  // room for a seventh try, which must not come.
  for (int i = 1; i < 6; ++i) EXPECT_NEAR(tries[i].at - tries[i - 1].at, 1 << i, 0.5);

  server_.Forget();
  // Five losses leave the sixth and last try to get through, so one try wasted while the network
  // is off would lose the event.
  server_.LoseRequests("CSendEvents", 5);
  Queue(1, 1);
  Pass(0.5);
  SetNetwork(false);
  // An hour in steps of two seconds is far longer than the 62 seconds that the waits take
  // together.
  for (int second = 0; second < 3600; second += 2) Engine::Step(2);
  SetNetwork(true);
  Pass(70);
  EXPECT_EQ(server_.Heard("CSendEvents").at(5).As<CSendEvents>().bi_events(0).payload(), "1");
}

TEST_F(AnalyticsTest, ErrorsAreReportedWithTheirCausesButNeverInAFlood) {
  LogRecorder log;
  auto error = std::make_exception_ptr(std::logic_error("0"));
  // Each turn wraps the error so far in a new one, so "7" ends up outermost and "0" innermost.
  for (int depth = 1; depth < 8; ++depth) try {
      try {
        std::rethrow_exception(error);
      } catch (...) {
        std::throw_with_nested(std::logic_error(std::to_string(depth)));
      }
    } catch (...) {
      error = std::current_exception();
    }
  for (auto* protocol : {"CSendEvents", "CLogin", "CLogin", "CLogin"}) BI().SendException(error, protocol);
  Clock::SetUtcMs(Clock::UtcMs() + 10'000);
  BI().SendException(std::make_exception_ptr(std::out_of_range("!")));

  std::string messages;
  const auto reports = Payloads<BiEventCommon>();
  for (auto& report : reports) messages += report.error_event().errmsg();
  // The error under CSendEvents isn't reported, as a report about failed reports would feed
  // itself. The first two CLogin errors give five levels each, "76543", and the third is cut off
  // after "7". Ten seconds later reports pass again, hence the "!".
  EXPECT_EQ(messages, "76543765437!");
  EXPECT_EQ(reports.front().error_event().protocol() + " " + reports.back().error_event().err_no(),
            "CLogin std::out_of_range");
}

TEST_F(AnalyticsTest, ASessionEndsAfterALongBreakSixHoursOrAClockSetBack) {
  const std::uint64_t start = Clock::UtcMs(), minute = 60'000;
  const struct {
    int lasted, pause;  // minutes
    bool ends;
  } cases[] = {{5, 10, false}, {5, 31, true}, {360, 1, false}, {361, 1, true}, {5, -1, true}};
  // The cases lie close to the limits: a break of 10 minutes goes on and one of 31 ends the
  // session, 360 minutes go on and 361 end it.
  for (auto [lasted, pause, ends] : cases) {
    const auto lastTick = start + lasted * minute;
    // With a pause of -1 the unsigned product wraps round, and so does the sum, which gives the
    // minute before lastTick as intended.
    const auto back = lastTick + pause * minute;
    Restart([&] {
      Preferences::SetText("session_state", WriteJson(SessionState{start, lastTick}));
      Clock::SetUtcMs(back);
    });
    const auto events = Payloads<BiEventCommon>();
    // `ends` counts as 1 or 0: an ended session gives exactly one report, a continued one none.
    ASSERT_EQ(events.size(), ends) << lasted << " " << pause;
    // The session ends at its last tick and not at the return, so the break isn't counted as play.
    for (auto& event : events)
      EXPECT_EQ(std::pair(event.session_event().session_start_time(), event.session_event().session_end_time()),
                std::pair(start, lastTick));
    Pass(3);
  }
}

TEST_F(AnalyticsTest, TheGamesEventsCarryTheAmountsOfTheirMomentAndFirstTimesAreToldOnce) {
  auto& hooks = NetHooks::Instance().game;
  // Four different numbers show in the expected text which count lands in which field.
  hooks.MainBoard = [] { return NetHooks::BoardRoom{1, 2, 3, 4}; };
  hooks.ItemLevel = [](int id) { return id == 100101 ? std::optional(6) : std::nullopt; };
  for (int level : {1, 2}) {
    // The lobby event is sent at both levels but expected at level 1 alone, as it is told the
    // first time only. The loading event comes twice.
    Home().level = level;
    Game().SendGameEvent(GameEventType::GameEventFtueLobby);
    Game().SendGameEvent(GameEventType::GameEventLoading, "", "b");
  }
  // This is set after the loop, so the first three records show no diamonds although they are sent
  // later. Game records take their amounts when the event happens, unlike the common stamp.
  Home().currency.GetOrAdd("currency_101")->SetValue(45);
  Game().SendItemChangeEvent(104, -5, 10, ItemChangeReason::BuyBag);
  // Of the two entries the expected record names 100101, with the level 6 from the hook and its
  // amount 2 in data1. Entry 102 has no level and doesn't appear as an item.
  Game().SendMergeEvent({{102, 50}, {100101, 2}}, MergeEventType::MergeItemChangeTaskBox);
  Game().SendDecoEvent_ChangeItem(101, 101002, "7");

  std::string told;
  for (auto& record : Payloads<Record>()) told += record.ShortDebugString() + "\n";
  EXPECT_EQ(told, R"(common { level: 1 } game_event { game_event_type: GAME_EVENT_FTUE_LOBBY }
common { level: 1 } game_event { game_event_type: GAME_EVENT_LOADING data2: "b" }
common { level: 2 } game_event { game_event_type: GAME_EVENT_LOADING data2: "b" }
common { diamond: 45 level: 2 } item_change { item: ITEM_EXP amount: -5 current: 10 reason: ITEM_CHANGE_REASON_BUY_BAG }
common { diamond: 45 level: 2 } merge_event { merge_event_type: MERGE_ITEM_CHANGE_TASK_BOX item_a_id: "100101" item_a_level: 6 item_b_id: "0" item_c_id: "0" is_change: true bag_remain_cell: 1 bag_total_cell: 2 board_remain_cell: 3 store_cell: 4 data1: "2" }
common { diamond: 45 level: 2 } decoration { feature: "change_style" room_id: 101 room_node_id: 101002 room_node_item_id: "7" }
)");
  EXPECT_EQ(Home().biEvents.Get(5), 5);

  LogRecorder log;
  // Names are read without regard to case, and an event is turned back into its upper-case name.
  // The name for no event gives no result.
  EXPECT_EQ(GameBIManager::TryParseGameEventType("game_event_ftue_lobby"), GameEventType::GameEventFtueLobby);
  EXPECT_EQ(GameBIManager::TryParseGameEventType(GameEventType::GameEventPassLv5), "GAME_EVENT_PASS_LV5");
  EXPECT_FALSE(GameBIManager::TryParseGameEventType("GAME_EVENT_NONE"));
}

TEST_F(AnalyticsTest, AnImmediateEventPassesTheQueueAndIsLostWithoutNetwork) {
  SetNetwork(false);
  Game().SendGameEventImmediately(GameEventType::GameEventLoading, "lost");
  SetNetwork(true);
  Game().SendGameEventImmediately(GameEventType::GameEventLoading, "told");
  // No time has passed yet, so a queued event couldn't have arrived. The one sent without network
  // isn't kept for later, which the single record below confirms.
  EXPECT_EQ(server_.Heard("CSendEvents").size(), 1u);
  const auto records = Payloads<Record>();
  ASSERT_EQ(records.size(), 1u);
  EXPECT_EQ(records[0].game_event().data1(), "told");
}

TEST_F(AnalyticsTest, APurchasesParametersKeepTheirPlacesWhenSomeAreEmpty) {
  // The parameters are told apart by position alone, so leaving out the empty ones would move "3"
  // from third place to first.
  BI().SendCommonMonetizationIAPEvent(1, "shop", 0, "pack1", "", {"", "", "3", "1001"});
  const auto event = Payloads<BiEventCommon>().at(0).common_monetization_i_a_p_event();
  EXPECT_EQ(BIManager::Params(event.params().begin(), event.params().end()), (BIManager::Params{"", "", "3", "1001"}));
  EXPECT_EQ(event.placement() + " " + event.product_id(), "shop pack1");
}

TEST_F(AnalyticsTest, TrackersHearOnlyOfTheirOwnMilestones) {
  std::string heard;
  auto listen = [&](NetHooks::Tracker& tracker, std::string name) {
    // A call is noted as tracker, event and value, the value only if there are parameters. The
    // expected texts thus also fix the order in which the trackers are called.
    tracker = [&heard, name](auto& event, auto& parameters) {
      heard += name + ":" + event + (parameters.Members().empty() ? "" : parameters["value"].Write()) + " ";
    };
  };
  listen(NetHooks::Instance().trackers.adjust, "A");
  listen(NetHooks::Instance().trackers.firebase, "F");
  listen(NetHooks::Instance().trackers.facebook, "B");
  auto& tracking = ThirdPartyTracking::Instance();
  Common().installedAt = Clock::UtcMs();
  Common().revenueUSDCents = 250;
  // The cases share their state and must run in this order. With 250 cents of revenue stored, the
  // first "Renew" tells 2.5, the second only its own 0.5.
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[] { Game().SendGameEvent(GameEventType::GameEventPassLv5); }, "F:GameEventPassLv5 A:GameEventPassLv5 "},
      {[] { Game().SendGameEvent(GameEventType::GameEventLoading); }, ""},
      {[] { Game().SendReachLevelThirdBI(5); }, "B:GAME_EVENT_PASS_LV5 F:GAME_EVENT_PASS_LV5 A:GAME_EVENT_PASS_LV5 "},
      {[] { Game().SendReachLevelThirdBI(6); }, ""},
      {[] { Game().SendPurchaseCompleteThirdBI(4.99f); },
       "B:PURCHASE_diamond3_4_99_new F:PURCHASE_diamond3_4_99_new A:PURCHASE_diamond3_4_99_new "},
      {[] { Game().SendPurchaseCompleteThirdBI(0.99f); }, ""},
      {[] { Game().SendIapDayBi(); }, "B:IAPLTV_7DAY_2 B:IAPLTV_7DAY_1 "},
      {[&] { tracking.TrackIAPLTV("Renew", 100, 199, 7); }, "A:Renew2.5 "},
      {[&] { tracking.TrackIAPLTV("Renew", 50, 199, 7); }, "A:Renew0.5 "},
      {[&] {
         // Eight days in milliseconds go beyond the 7 passed below, so the same call that told 2.5
         // before now tells nothing.
         Common().updatedAt += 8 * 86'400'000ULL;
         tracking.TrackIAPLTV("Renew", 100, 199, 7);
       },
       ""},
  };
  for (auto& [act, expected] : cases) {
    act();
    // The exchange empties `heard`, so that the next case starts with nothing noted.
    EXPECT_EQ(std::exchange(heard, {}), expected);
  }
}

}  // namespace
