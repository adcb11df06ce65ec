// Those who run the game make mistakes, and take them back. None of these may cost a player anything that lasts, in no
// event that the game has.
#include "activity/ActivityManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/Table.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "store/StoreFixture.h"
#include "testing/FingerPlayer.h"

namespace {

using Possessions = std::map<std::string, std::int64_t>;  // by name

// The runs' ids begin so, and are listed in this order.
const std::string kCurrent = "current-", kOther = "other-", kPast = "past-";

// All numbers and flags that the save keeps for a current run. Rewards count as goods before they are fetched too.
void Note(Possessions& all, const std::string& path, const Json& value, bool isOfRun = false) {
  // The flag only ever turns on along the way down, so all that nests inside the object of a
  // current run is counted with it.
  isOfRun |= value["activityId"].Get<std::string>().starts_with(kCurrent);
  for (auto& [name, member] : value.Members()) {
    // Rewards still waiting go under the same "goods" names that Have uses for the wallet and the
    // main board. A reward that moves from the run's record into the player's hands between two
    // snapshots therefore leaves the sum as it was.
    if (isOfRun && name == "unCollectRewards")
      for (auto& [id, count] : member.Members()) all["goods " + id] += count.Get<int>();
    else
      Note(all, path + "." + name, member, isOfRun || name.find(kCurrent) != name.npos);
  }
  // Elements are named by position, as in ".a[2]", and inherit the flag, since an element of a
  // run's list has no "activityId" of its own.
  for (std::size_t i = 0; i < value.Elements().size(); ++i) Note(all, Format("{0}[{1}]", {path, i}), value[i], isOfRun);
  // Objects have been counted through their members by now, and a text has no more or less. Lists
  // go on, because their length is noted as well.
  if (!isOfRun || value.IsObject() || value.IsText()) return;
  const std::int64_t number = value.IsNumber() ? value.Get<std::int64_t>() : value.Get<bool>();
  // A list counts by its length and a flag as 0 or 1. A list that shrinks from 3 to 2, or a flag
  // that falls from true to false, thus shows up as a loss.
  all[path] = value.IsList() ? std::ssize(value.Elements()) : number;
}

// Lists runs of every event on the test server, joins and plays them all, and takes snapshots of
// what the player has. Two snapshots can then be compared name by name.
class Slips : public Paying {
 protected:
  // A run of every event.
  void List(const std::string& ids, const Json::Object& more = {}) {
    // Each event has one file per prefix, so listing twice with the same prefix writes the same
    // names again. That is how a slip is taken back.
    for (auto* event : Events()) {
      // The run began three days before the test and ends five days after it, so it is under way.
      // Both times hang on the fixed "began", so a later listing gives the same run and not a
      // shifted one.
      Json run = Json::Object{{"ActivityType", std::string(event->Guid())},
                              {"StartTime", began - 3 * kDay * 1000},
                              {"EndTime", began + 5 * kDay * 1000}};
      // Set after the times above, so that a slip can replace them, as one with its own "EndTime"
      // does.
      for (auto& [name, value] : more) run.Set(name, value);
      server.Enter(Format("activities/{0}{1}.json", {ids, event->Guid()}), run.Write());
    }
  }
  void Unlist(const std::string& ids) {
    for (auto* event : Events()) server.Enter(Format("activities/{0}{1}.json", {ids, event->Guid()}), "{}");
  }
  static const std::vector<ActivityEntityBase*>& Events() { return ActivityManager::Instance().Models(); }

  // Home and back, with an answer to whatever window opens.
  void GoRound() {
    auto answer = [this] {
      Pass(1.2);
      // The limit of 400 deeds ends the loop even if some window never goes away.
      for (int deed = 0; deed < 400 && FingerPlayer::WindowInTheWay(); ++deed) {
        player_.Act();
        Pass(0.3);
      }
    };
    GoHome();
    answer();
    GoToBoard();
    answer();
  }

  void JoinAll() {
    auto isJoined = [](auto* event) { return event->IsRunning() && event->IsJoined(); };
    // Joining may take several trips, as one event's window can stand before another's. It stops
    // as soon as every event is running and joined, or after 12 rounds.
    for (int round = 0; round < 12 && !std::ranges::all_of(Events(), isJoined); ++round) GoRound();
    // A failed ASSERT leaves only this function, so the caller has to wrap the call in
    // ASSERT_NO_FATAL_FAILURE to stop the test.
    for (auto* event : Events()) ASSERT_TRUE(isJoined(event)) << event->Guid();
  }
  // Scores everywhere, and buys something of each event. The pig's diamonds are left to grow.
  void PlayAll() {
    for (int order = 0; order < 5; ++order) Serve(300);
    // Each event says in its Info what it owns. Its resources are gained, its items are gained and
    // also reported to it as used, and the first product of each of its types is bought.
    for (auto* event : Events()) {
      auto& own = event->Info().owns;
      for (int resource : own.resources) Gain(resource, 20);
      for (auto& item : MergeConfigManager::Instance().MergeItemList) {
        if (item.Type != own.itemType) continue;
        Gain(item.Id, 2);
        static_cast<LiveFeature*>(event)->OnItemUsed(item.Id, 0);
      }
      for (auto type : own.products)
        if (type != ShopProductType::PigBank)
          event->Buy(GlobalConfigManager::Instance().GetTableShopByType(type).front()->Id);
      Pass(1);
    }
  }

  // Reads the save's text, not the models, so that only what would last is counted. Names that
  // appear in several places add up.
  static Possessions Have() {
    const auto save = Json::Parse(StorageManager::Instance().ToJson());
    Possessions all;
    Note(all, "", save);
    for (int id : {Coin, Diamond, Energy}) all["goods " + std::to_string(id)] += Has(id);
    // Board "0" shares the "goods" names with the wallet, while the others keep their own: item
    // 100004 is "goods 100004" there, but "board 3 100004" on a board "3". Moving an item between
    // a board, its bag and its rewards changes nothing.
    for (auto& [board, content] : save["StorageMerge"]["mergeBoards"].Members())
      for (auto* place : {"items", "bags", "rewards"})
        for (auto& item : content[place].Elements())
          if (const int id = item["id"].Get<int>(); id > 0)
            ++all[Format("{0} {1}", {board == "0" ? "goods" : "board " + board, id})];
    // Orders count by type, so one that is replaced by another of its type is no loss.
    for (auto& order : BaseOrderManager::Instance().CurrentOrders()) ++all[Format("orders {0}", {order->type()})];
    return all;
  }

  const std::int64_t began = Clock::UtcMs();

 private:
  FingerPlayer player_;
};

// Each slip happens, is lived through both in the running game and after a restart, and is then
// mended. Afterwards nothing that the player had before may have become less.
TEST_F(Slips, WhatIsTakenBackCostsNothingInAnyEvent) {
  ReachAllEvents();
  EnergyTorrentModel::Instance().RecordShowStart();
  List(kCurrent);
  Restart();
  PutItem(29, 100004);
  ASSERT_NO_FATAL_FAILURE(JoinAll());
  PlayAll();

  // Ten days ahead lies beyond the end of the runs, five days after the start. A game that
  // believed this time would take them all for over.
  const auto tellWrongTime = [this](const char* request) {
    server.SpoilReplies(request, 1, [](HttpRequest& reply) {
      for (auto& [name, value] : reply.replyHeaders)
        if (name == "x-server-time") value = std::to_string(Clock::UtcMs() + 10 * kDay * 1000);
    });
  };
  const auto listAgain = [this] { List(kCurrent); };
  const Json::Object byHand{{"ManualEnd", true}};
  // The run is already over at the test's start, but its rewards can be fetched for five more
  // days.
  const Json::Object inReward{{"EndTime", began}, {"RewardEndTime", began + 5 * kDay * 1000}};
  // Names every table of every event with an empty list, so that a run brings tables of its own
  // that have no row.
  Json noRows = Json::Object();
  for (auto* event : Events())
    if (auto* tables = event->Info().tables)
      for (auto* table : tables->Tables()) noRows.Set(table->key, Json::List());
  const Json::Object withoutRows{{"Config", noRows}};
  struct Slip {
    const char* what;
    std::function<void()> happen, mend;
  };
  // The order matters at the end: the past runs are not taken back, so that they are still listed
  // when the last slip ends the current runs beside them.
  const Slip slips[] = {{"an empty list", [&] { Unlist(kCurrent); }, listAgain},
                        {"a second run of each event", [&] { List(kOther); }, [&] { Unlist(kOther); }},
                        {"an end by hand", [&] { List(kCurrent, byHand); }, listAgain},
                        {"an end that is too early", [&] { List(kCurrent, inReward); }, listAgain},
                        {"a wrong time with a heart beat", [&] { tellWrongTime("CHeartBeat"); }, [] {}},
                        {"a wrong time with a start's first reply", [&] { tellWrongTime("CGetConfig"); }, [] {}},
                        {"tables without a row", [&] { List(kCurrent, withoutRows); }, listAgain},
                        {"rewards of a past run", [&] { List(kPast, inReward); }, [] {}},
                        {"an end by hand beside a past run", [&] { List(kCurrent, byHand); }, listAgain}};
  for (auto& [what, happen, mend] : slips) {
    // Taken anew for each slip, so that a loss is told once, under the slip that caused it.
    const auto before = Have();
    happen();
    Option("1_界面", "UpdateActivity");  // asks the server for its list
    APIManager::Instance().HeartBeat();
    GoRound();
    // The restart makes the game meet the slip from its start too, which is also when a start's
    // first reply can be the wrong one.
    Restart();
    GoRound();
    mend();
    Restart();
    // Not const, because looking up a missing name adds it with 0. What has vanished altogether is
    // thereby compared as 0 and fails.
    auto after = Have();
    for (auto& [name, count] : before) EXPECT_GE(after[name], count) << name << " after " << what;
  }
}

}  // namespace
