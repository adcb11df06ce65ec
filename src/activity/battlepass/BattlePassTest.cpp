// The season pass for a player who buys nothing: its rules, its tasks, its windows and its balance.
#include <set>

#include "activity/ActivityManager.h"
#include "activity/battlepass/BattlePassFixture.h"
#include "activity/battlepass/BattlePassViews.h"
#include "app/localisation/LocalizationManager.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/level/ExperenceModel.h"
#include "engine/testing/LogRecorder.h"
#include "framework/helpers/CommonUtils.h"
#include "testing/DiligentPlayer.h"
#include "ui/UIManager.h"

namespace {

// --- Rules ---

// Levels at 100, 200, 300 and 400, and a box every 50 after them.
StorageBattlePass PassAt(int score) {
  // Both boxes hold resource 101, seven of it in box 7 and eight in box 8, so a count alone tells
  // which box has paid. The levels carry no rewards of their own, and the pass is a buyer's from
  // the start.
  StorageBattlePass pass;
  for (int threshold : {100, 200, 300, 400}) pass.reward.AddNew()->unlockScore = threshold;
  pass.loopRewardScore = 50;
  pass.loopRewardList = {7, 8};
  pass.loopRewardConfigToJson =
      R"([{"Id":7,"RewardId":[101],"RewardNum":[7]},{"Id":8,"RewardId":[101],"RewardNum":[8]}])";
  pass.activityScore = score;
  pass.isPurchase = true;
  return pass;
}

// A skip lands on a threshold, so points within a level are not carried along: from 150, with one
// level reached, three more lead to 400 and not to 450. From 200 just two levels are left, and the
// third skip adds the price of one box: 400 + 50. From 450 all three are boxes: 450 + 150.
TEST(BattlePassRules, TheUpgradeSkipsLevelsAndThenBoxes) {
  for (auto [score, after] : {std::pair{0, 300}, {150, 400}, {200, 450}, {400, 550}, {450, 600}})
    EXPECT_EQ(BattlePassUtils::ScoreAfterSkip(PassAt(score), 3), after) << score;
  // Nothing to skip must keep the 150, not drop it to the 100 at which the present level began.
  EXPECT_EQ(BattlePassUtils::ScoreAfterSkip(PassAt(150), 0), 150);
}

TEST(BattlePassRules, TheBonusIsCutOffAndItsLabelRounded) {
  // The gain loses its fraction: 15 percent of 7 is 1.05, so 7 becomes 8. The label is rounded to
  // one decimal instead, which is why 15, 20 and 21 percent all read x1.2 while 25 reads x1.3.
  for (auto [points, percent, gain, label] : {std::tuple{50, 20, 60, "x1.2"},
                                              {7, 15, 8, "x1.2"},
                                              {300, 21, 362, "x1.2"},
                                              {8, 25, 10, "x1.3"},
                                              {8, 0, 8, "x1.0"}}) {
    auto pass = PassAt(0);
    pass.scoreMultiple = percent;
    EXPECT_EQ(BattlePassUtils::WithBonus(pass, points), gain);
    EXPECT_EQ(BonusText(percent), label);
  }
}

TEST(BattlePassRules, BoxesPayInTurnAndOnce) {
  // 560 lies 160 past the last level, which fills three boxes of 50 and leaves 10 over.
  auto pass = PassAt(560);
  EXPECT_EQ(BattlePassUtils::BoxesReady(pass), 3);
  std::vector<int> counts;
  for (auto& reward : BattlePassUtils::TakeDue(pass)) counts.push_back(reward.count);
  EXPECT_EQ(counts, (std::vector{7, 8, 7}));
  // Levels count as waiting even when they hold nothing, so a zero here shows that all four were
  // marked and that the boxes were counted as opened.
  EXPECT_EQ(BattlePassUtils::CanGetRewardCount(pass), 0);
  EXPECT_EQ(BattlePassUtils::WayToBox(pass, 560).Text(), "10/50");
}

TEST(BattlePassRules, PointsThatNobodyCanHaveMeantFillSomeHundredBoxes) {
  // By points alone this would be (9,000,000 - 400) / 50 = 179,992 boxes. The limit holds for the
  // whole run and not for each call, so a second look finds none although the score is still far
  // ahead.
  auto pass = PassAt(9'000'000);
  EXPECT_EQ(BattlePassUtils::TakeDue(pass).size(), 500u);
  EXPECT_EQ(BattlePassUtils::CanGetRewardCount(pass), 0);
}

TEST(BattlePassRules, BoxesNeedABuyerAPriceAndContents) {
  // Each flaw alone has to stop the boxes; without it a score of 5000 would fill 92 of them. The
  // unknown id 99 stands beside two good ones and still closes them all. Without levels there is
  // no last threshold from which boxes could be counted.
  const Callback<void(StorageBattlePass&)> flaws[] = {
      [](StorageBattlePass& pass) { pass.isPurchase = false; },
      [](StorageBattlePass& pass) { pass.loopRewardScore = 0; },
      [](StorageBattlePass& pass) { pass.loopRewardList.Clear(); },
      [](StorageBattlePass& pass) { pass.loopRewardList.Add(99); },
      [](StorageBattlePass& pass) { pass.loopRewardConfigToJson = "none"; },
      [](StorageBattlePass& pass) { pass.reward.Clear(); },
  };
  for (auto& flaw : flaws) {
    auto pass = PassAt(5000);
    flaw(pass);
    // The difference of the two addresses is the index of the flaw, so a failure names the entry
    // in the list.
    EXPECT_TRUE(BattlePassUtils::TakeDue(pass).empty()) << &flaw - flaws;
  }
}

// --- The run and its tasks ---

class SeasonPass : public WithPass<Playing<GameTest>> {
 protected:
  static const StorageBattlePassTask& Tasks() { return Model().Tasks().Saved(); }
  // The counts come in the order of the list, and the tests below rely on it: one order, two
  // orders and three merges for the daily tasks.
  static std::vector<int> CountsOf(const StorageBattlePassTaskData& list) {
    std::vector<int> counts;
    for (auto& task : list.taskInfos) counts.push_back(task->totalNum);
    return counts;
  }
  // Ten tokens are exactly one step of the fixed task, so nothing is left over for the next one.
  void DoFixedTask() { Do(TaskType::GetRes, ResourceId::BagToken, 10); }
  // The first option hands over the number and the second, which takes none, adds it, so their
  // order matters.
  void ShowGain(int points) {
    Option("战令一期", "AddStore", std::to_string(points));
    Option("战令一期", "AddBattlePassStore");
  }
};

// CopyTables fills just what is still empty in a record, so starting the run again leaves the four
// levels, the mark on the first one and the boxes alone. The end is different: it has to follow
// the run that is started.
TEST_F(SeasonPass, ARunKeepsItsLevelsBoxesAndTasksWhenTheTablesChange) {
  Begin(Tables(4, 100));
  Do(TaskType::MergerNum);
  Model().AddScore(100);
  Model().GetReward(0, Line::Free);
  Restart();
  auto run = Model().CurrentRun();
  // The end is kept in milliseconds, while kDay counts seconds.
  run.endTime += kDay * 1000;
  run.config = "";
  ActivityManager::Instance().StartByHand(run);

  ASSERT_EQ(Record().reward.size(), 4);
  EXPECT_EQ(Record().reward[3]->unlockScore, 400);
  EXPECT_TRUE(Record().reward[0]->isNormalGet);
  EXPECT_EQ(BattlePassUtils::GetCurLoopRewards(Record()).at(0).count, 7);
  EXPECT_EQ(CountsOf(Tasks().dailyTask), (std::vector{0, 0, 1}));
  EXPECT_EQ(Record().endTime, run.endTime);
}

TEST_F(SeasonPass, ARunWithoutLevelsStaysClosed) {
  const LogRecorder log;
  StartEvent("BATTLE_PASS", 1, 1, Tables(0));
  EXPECT_FALSE(Model().IsRunning());
  // Exactly one error: the refusal has to be told, but not repeated.
  EXPECT_EQ(log.errors, 1);
}

TEST_F(SeasonPass, TheDrawTakesOneTaskOfEachTypeAndDifficultyAndOneResourceToSpend) {
  using enum TaskType;
  auto tables = Tables();
  // Each of the first two difficulties offers one task that spends coins and one that spends
  // energy. Rows 31 to 33 add further candidates, of which only 32 may turn up among the daily
  // tasks.
  const auto rows = TaskRow(11, Consume, 5, 1, Coin) + "," + TaskRow(12, Consume, 5, 1, Energy) + "," +
                    TaskRow(21, Consume, 5, 2, Coin) + "," + TaskRow(22, Consume, 5, 2, Energy) + "," +
                    TaskRow(31, Consume, 5, 4, Coin) + "," + TaskRow(32, Serve, 5, 6) + "," + TaskRow(33, Serve, 5, 7) +
                    ",";
  // The new rows go in front of the row with Id 1. The last match is taken, and the comma that
  // ends the inserted text keeps the list valid JSON.
  tables.insert(tables.rfind(R"({"Id": 1, "Type")"), rows);
  Begin(tables, 1, 1000);
  std::set<std::vector<int>> draws;
  for (int day = 0; day < 20; ++day) {
    // The day has to change first, since Refresh draws nothing anew within the same one. The run
    // has 1000 hours left, which is more than the twenty days skipped here.
    Skip(kDay);
    Model().Tasks().Refresh();
    std::vector<int> ids;
    for (auto& task : Tasks().dailyTask.taskInfos) ids.push_back(task->id);
    draws.insert(ids);
    EXPECT_NE(Tasks().challengeTask.taskInfos[0]->id(), Tasks().challengeTask.taskInfos[1]->id());
  }
  // Both spending tasks of a day use the same resource: 11 comes with 21 and 12 with 22, but never
  // 11 with 22. The set must match exactly, so both pairs have to come up within the twenty draws,
  // and the order of the ids is checked as well.
  EXPECT_EQ(draws, (std::set<std::vector<int>>{{11, 21, 1, 2, 32, 3}, {12, 22, 1, 2, 32, 3}}));
}

TEST_F(SeasonPass, TheFixedTaskCompletesOnceAStepAndKeepsTheRest) {
  Begin();
  // Coins are a resource too, but not the one the fixed task asks for, so they must leave it
  // untouched.
  Do(TaskType::GetRes, Coin, 25);
  Do(TaskType::GetRes, ResourceId::BagToken, 25);
  // One gain completes one step at most: 25 tokens would do for two, yet one is completed and 15
  // stay. The next single token makes 16, which completes the second step and leaves 6.
  EXPECT_EQ(Tasks().completeDatas.Get(kFixed), 1);
  EXPECT_EQ(CountsOf(Tasks().fixationTask), std::vector{15});
  Do(TaskType::GetRes, ResourceId::BagToken, 1);
  EXPECT_EQ(Tasks().completeDatas.Get(kFixed), 2);
  EXPECT_EQ(CountsOf(Tasks().fixationTask), std::vector{6});
}

TEST_F(SeasonPass, ChallengesCountOneAtATimeAfterTheDailyTasks) {
  Begin();
  const auto heard = Hear("BpHardtask");
  for (int order = 0; order < 3; ++order) Serve(1);
  for (int merge = 0; merge < 3; ++merge) Do(TaskType::MergerNum);
  // Counts stop at what a task asks for: three orders were served, but the first two tasks stay at
  // 1 and 2. The third order isn't passed on to a challenge either, because the merges were still
  // open then.
  EXPECT_EQ(CountsOf(Tasks().dailyTask), (std::vector{1, 2, 3}));
  EXPECT_EQ(CountsOf(Tasks().challengeTask), (std::vector{0, 0}));
  EXPECT_NE(heard->find("BpHardtaskPop"), std::string::npos) << "the first challenge is open";
  Do(TaskType::Serve);
  // The order counts for the first challenge alone; the second waits until that one is done.
  EXPECT_EQ(CountsOf(Tasks().challengeTask), (std::vector{1, 0}));
}

TEST_F(SeasonPass, TheFirstPlayOfADayCountsForThatDayAndYesterdaysPointsWait) {
  Begin();
  Do(TaskType::Serve);
  Skip(kDay);
  Do(TaskType::Serve);
  GoHome();
  Pass(1.2);
  // The new tasks are drawn before the order is counted. Were it the other way round, the order
  // would go to yesterday's tasks and these counts would be 0.
  EXPECT_EQ(CountsOf(Tasks().dailyTask), (std::vector{1, 1, 0}));
  ASSERT_TRUE(Shows(Windows().taskList));
  EXPECT_TRUE(Find("Root/refresh")->Active());
  Tap("Root/Button");
  // Yesterday's order and today's each completed the task for one order, at 10 points apiece.
  EXPECT_EQ(Model().Score(), 20) << "the list shows a task that is done";
}

TEST_F(SeasonPass, AClockThatGoesBackBringsNoNewTasksBeforeTheNextDay) {
  constexpr int kDaysAhead = 7;
  // The run has begun eight days ago, so it is still on after the clock has gone back by seven.
  Begin(Tables(), 24 * (kDaysAhead + 1), 72);
  auto timesDone = [this] {
    Do(TaskType::Serve);
    return Tasks().completeDatas.Get(kOneOrder);
  };
  EXPECT_EQ(timesDone(), 1);
  Skip(-kDaysAhead * kDay);
  // The order is heard but completes nothing, since the task was done already and no new ones were
  // drawn.
  EXPECT_EQ(timesDone(), 1);
  Skip(kDay);
  // One day after the step back is enough. The tasks don't wait until the clock has caught up with
  // the day on which they were drawn.
  EXPECT_EQ(timesDone(), 2);
}

TEST_F(SeasonPass, TasksThatHaveWaitedADayComeByThemselvesAndPayWithTheBonus) {
  Begin();
  Record().scoreMultiple = 50;
  DoFixedTask();
  DoFixedTask();
  Skip(kDay);
  ComeHome();
  Tap("Root/Button");
  // The same button collects only when the list shows something done, and none of today's tasks
  // is. Yesterday's two go on waiting.
  EXPECT_EQ(Model().Score(), 0) << "the first morning lists the new tasks";
  ComeHome();
  EXPECT_FALSE(Shows(Windows().taskList));

  Skip(kDay);
  ComeHome();
  EXPECT_TRUE(Find("Root/complete")->Active());
  // The fixed task was done twice and takes a cell for each time.
  EXPECT_EQ(CellsIn("Root/Scroll View"), 2);
  Tap("Root/Button");
  // Two times 10 points and half of that on top.
  EXPECT_EQ(TextAt("Root/Reward/Text"), "30");
  EXPECT_EQ(Model().Score(), 30);
  EXPECT_TRUE(Tasks().completeDatas.empty());
  Tap("Root/ButtonClose");
  // Two lists were due on this day, the done tasks and the new ones. Closing the first brings up
  // the second.
  EXPECT_TRUE(Find("Root/refresh")->Active());
}

TEST_F(SeasonPass, EachEditionHasItsOwnRecordEntriesAndWindows) {
  for (std::string type : {"BATTLE_PASS", "BATTLE_PASS_II", "BATTLE_PASS_III"}) StartEvent(type);
  // One order, heard by all three editions at once and before any of them has been joined.
  Do(TaskType::Serve);
  for (auto& edition : BattlePassEditions()) {
    auto& model = BattlePassModel::Of(edition);
    // The edition before this one has just collected 10 points, so a record shared between them
    // would show here.
    EXPECT_EQ(model.Score(), 0);
    model.Join();
    Pass(1.1);
    ActivityEntityBase::ScrollTo(edition.tileKey);
    Tap(OnEntry(edition.tileKey));
    ASSERT_TRUE(Shows(edition.windows.main) && Shows(edition.windows.taskList)) << edition.name;
    Tap("Root/Button");
    // Reads the map in the save through the edition's member pointer, not through the model, so it
    // proves where the points were written.
    EXPECT_EQ((Home().*edition.records)[model.StorageKey()]->activityScore, 10);
    Tap("Root/ButtonClose");
    Pass(3);
    Tap("Root/CloseButton");
  }
}

// --- Entries and windows ---

TEST_F(SeasonPass, ThePosterComesUntilItIsLeftAndTheTileOnlyThen) {
  StartEvent("BATTLE_PASS");
  EXPECT_FALSE(OnEntry(kTileKey));
  ComeHome();
  ASSERT_TRUE(Shows(Windows().start));
  // The poster was shown but not left, so it has to come again after a restart. Only closing it
  // ends that and brings the tile.
  Restart();
  ComeHome();
  Tap("Root/CloseButton");
  EXPECT_FALSE(Shows(Windows().start) || Shows(Windows().main));
  Restart();
  Pass(1.1);
  EXPECT_TRUE(OnEntry(kTileKey));
  ComeHome();
  EXPECT_FALSE(Shows(Windows().start));
}

TEST_F(SeasonPass, TheFirstVisitIsGuidedToTasksAndLevels) {
  StartEvent("BATTLE_PASS");
  Model().AddScore(300);  // the list opens far down
  TurnOnTutorial({450, 451});
  ComeHome();
  Tap("Root/Start/Button");
  for (int step : {450, 451}) {
    EXPECT_EQ(GuideStep(), step);
    Press("384,600");
    Pass(0.1);
  }
  EXPECT_EQ(GuideStep(), 0);
  EXPECT_TRUE(Shows(Windows().main));
}

TEST_F(SeasonPass, TheBoardShowsProgressForAMomentAndCountsWhatWaits) {
  Begin();
  Pass(1.1);
  Model().AddScore(50);
  DoFixedTask();
  DoFixedTask();
  Do(TaskType::Serve);
  EXPECT_TRUE(OnEntry(kTileKey, "DailyTask/Finish"));
  // The fixed task was done twice but counts once, the order adds a second task, and the 50 points
  // have opened the free reward of the first level. The points of the waiting tasks aren't in the
  // score yet.
  EXPECT_EQ(TextOf(OnEntry(kTileKey, "RedPoint/Label")), "3") << "two different tasks and a reward";
  Do(TaskType::GetRes, ResourceId::BagToken, 3);
  EXPECT_EQ(TextOf(OnEntry(kTileKey, "FixedTask/Slider/Text")), "3/10");
  Pass(4);
  EXPECT_FALSE(OnEntry(kTileKey, "DailyTask") || OnEntry(kTileKey, "FixedTask"));
}

TEST_F(SeasonPass, AGainFillsTheOldLevelThenTheNewOneAndLightsUpItsCell) {
  Begin();
  Model().AddScore(70);
  OpenMain();
  // Levels are 50 apart. The score goes from 70 to 130, so the bar starts at 20/50, fills up,
  // begins again at zero and ends at 30/50 on the way to level 3.
  ShowGain(60);
  Pass(0.5);
  EXPECT_EQ(TextAt("Root/Slider/Text"), "20/50") << "the points are still flying";
  // This press comes while the points are under way and must not close the window: the texts below
  // are still read from it, and only the tap at the end closes it.
  Press("Root/CloseButton");
  for (auto* text : {"50/50", "0/50", "30/50"})
    ASSERT_TRUE(PassUntil([&] { return TextAt("Root/Slider/Text") == text; }));
  EXPECT_EQ(TextAt("Root/Slider/Level/Text"), "3");
  EXPECT_FALSE(OnLevel(2, "Free/Button"));
  Pass(0.7);
  EXPECT_TRUE(OnLevel(2, "Free/Button") && OnLevel(2, "LV_Finish/VFX_hint_1"));
  // Level 1 had been reached before the gain, so it must not light up again.
  EXPECT_FALSE(OnLevel(1, "LV_Finish/VFX_hint_1"));
  Tap("Root/CloseButton");
  EXPECT_FALSE(Shows(Windows().main));
}

TEST_F(SeasonPass, PastTheLastLevelTheBarIsFullOrFillsABuyersBox) {
  Begin();
  Model().AddScore(140);
  OpenMain();
  ShowGain(20);
  Pass(5);
  EXPECT_EQ(TextAt("Root/Slider/Text"), "MAX");
  Record().isPurchase = true;
  // The score goes from 160 to 280. With the last level at 150 and a box at 100 that makes
  // 130/100, and a second gain that replaced the first instead of joining it would end lower.
  // Opening the box takes its price off and leaves 30/100.
  ShowGain(60);
  Pass(0.5);
  ShowGain(60);  // while the first is under way
  Pass(5);
  EXPECT_EQ(TextAt("Root/Slider/Text"), "130/100");
  const int diamonds = Has(Diamond);
  Tap("Root/Levels/Viewport/Content/Box/Button");
  EXPECT_EQ(Has(Diamond), diamonds + 7);
  EXPECT_EQ(TextAt("Root/Slider/Text"), "30/100");
  EXPECT_FALSE(Find("Root/Levels/Viewport/Content/Box/Button")->Active());
}

TEST_F(SeasonPass, ALevelPaysItsFreeRewardOnceAndTellsWhyNothingElse) {
  // The buyers' line is shown only where a store can sell it, so the test needs one to press on
  // that line.
  StoreHooks::Instance().purchase = [] { return true; };
  Begin();
  Model().AddScore(50);
  OpenMain();
  for (auto [level, line, tip] : {std::tuple{1, "Vip", "Vip/NotBuyTips"}, {2, "Free", "Free/UnlockedTips"}}) {
    Pointer::Press(OnLevel(level, line));
    Pass(0.2);
    EXPECT_TRUE(OnLevel(level, tip));
    Pass(0.8);
    EXPECT_FALSE(OnLevel(level, tip));
  }
  const int diamonds = Has(Diamond), coins = Has(Coin);
  Tap(OnLevel(1, "Free/Button"));
  EXPECT_TRUE(OnLevel(1, "Free/Finish"));
  Restart();
  // Asks the model directly, past the buttons. Level 1 was paid before the restart, its other line
  // was never bought, and level 2 is out of reach, so none of the four calls may add anything to
  // the one diamond.
  for (int index : {0, 1})
    for (auto line : {Line::Free, Line::Buyers}) Model().GetReward(index, line);
  EXPECT_EQ(Has(Diamond), diamonds + 1);
  EXPECT_EQ(Has(Coin), coins);
}

TEST_F(SeasonPass, ThirtyLevelsScrollWithAHandfulOfCells) {
  Begin(Tables(30));
  // 1000 points reach level 20, and the reward of that level is marked as taken. Levels below 20
  // therefore offer a button, level 20 shows its mark, and those above show neither.
  Model().AddScore(20 * 50);
  Record().reward[19]->isNormalGet = true;
  OpenMain();
  EXPECT_TRUE(OnLevel(21, "LV")) << "it opens at the level that is being worked on";
  EXPECT_FALSE(OnLevel(21, "Vip")) << "no store sells the buyers' gifts";
  Tap("Root/Levels/Above");
  EXPECT_TRUE(OnLevel(1, "Free/Button") && !Find("Root/Levels/Above")->Active());
  // Cells are used again for other levels while the list scrolls. Visiting each level finds a cell
  // that still shows the button or mark of the level it had before.
  for (int level = 1; level <= 30; ++level) {
    Find("Root/Levels")->Get<ScrollList>()->ScrollTo(level - 1, 0);
    Pass(0.05);
    EXPECT_EQ(TextOf(OnLevel(level, "LV/Text")), std::to_string(level));
    EXPECT_EQ(OnLevel(level, "Free/Button") != nullptr, level < 20);
    EXPECT_EQ(OnLevel(level, "Free/Finish") != nullptr, level == 20);
  }
  EXPECT_LE(Find("Root/Levels")->AllBelow<BattlePassItem>().size(), 6);
}

TEST_F(SeasonPass, TheListAsksForNoLevelOfASaveThatHasBeenReplacedUnderIt) {
  auto& saves = StorageManager::Instance();
  const auto withoutPass = saves.ToJson();
  Begin(Tables(30));
  Model().AddScore(20 * 50);
  OpenMain();
  const auto list = Find("Root/Levels")->Get<ScrollList>();
  saves.ResolveProfileConfict({.json = withoutPass}, /*useServer=*/true);
  // No time passes between the exchange of the save and this check. A list that kept its thirty
  // cells until the next frame could ask for levels the record no longer has.
  EXPECT_EQ(list->Count(), 0) << "at once, since it may be scrolling";
}

TEST_F(SeasonPass, TheTaskRowHidesWhatIsCollectedAndUnlocksTheChallengeLast) {
  auto isLocked = [this](int card) {
    return Find(Format("Root/Tasks/Viewport/Content/Task{0}/Lock", {card}))->Active();
  };
  Begin();
  Do(TaskType::Serve);
  Do(TaskType::Serve);
  Model().Tasks().Collect();
  OpenMain();
  // Both order tasks are done and collected, which leaves the one for merges. Only the next
  // challenge is shown, not both.
  EXPECT_EQ(CellsIn("Root/Tasks"), 3) << "a daily task, a challenge and the fixed task";
  EXPECT_TRUE(isLocked(1));
  for (int merge = 0; merge < 3; ++merge) Do(TaskType::MergerNum);
  Model().Tasks().Collect();
  EXPECT_EQ(CellsIn("Root/Tasks"), 2);
  // The challenge has moved from card 1 to card 0, as the last daily task is gone from the row.
  EXPECT_FALSE(isLocked(0));
}

TEST_F(SeasonPass, AVisitIsReportedStepByStep) {
  // Levels cost 10 here, so the points of a single order reach the first one and its reward can be
  // taken in the same visit.
  Begin(Tables(3, 10));
  using enum GameEventType;
  using Reports = std::vector<std::pair<GameEventType, std::string>>;
  // The handler stays subscribed when the test body ends, so it holds a share of the list instead
  // of a reference to a local.
  const auto reports = std::make_shared<Reports>();
  GameBIManager::Instance().onGameEvent +=
      [reports](GameEventType type, const std::string& data, const auto&, const auto&) {
        if (type >= GameEventBpStart && type <= GameEventBpRewardFinalBox) reports->emplace_back(type, data);
      };
  Do(TaskType::Serve);
  Pass(1.1);
  Tap(OnEntry(kTileKey));
  Tap("Root/Button");
  Tap("Root/ButtonClose");
  Pass(4);
  Tap(OnLevel(1, "Free/Button"));
  Pass(1);
  TakeRewards();
  Tap("Root/CloseButton");
  EXPECT_EQ(*reports, (Reports{{GameEventBpTaskFinish, "1"},
                               {GameEventBpMainPop, "2"},
                               {GameEventBpScorePop, "10"},
                               {GameEventBpReward, "1"},
                               {GameEventBpMainClose, ""}}));
}

// --- The end ---

TEST_F(SeasonPass, AnEndedPassPaysWhatWasReachedAndIsForgottenWithTheNext) {
  Begin(Tables(10));
  Model().AddScore(7 * 50);
  // Marks the first level without paying it. Seven levels are reached, so the end owes the other
  // six.
  BattlePassUtils::MarkClaimed(*Record().reward[0], Line::Free);
  const int diamonds = Has(Diamond);
  Skip(30 * kDay);
  ComeHome();
  ASSERT_TRUE(Shows(Windows().end));
  Tap("Root/CloseButton");
  EXPECT_EQ(Has(Diamond), diamonds + 6) << "a phone without a store is offered nothing";
  Pass(1);
  TakeRewards();
  ComeHome();
  EXPECT_FALSE(Shows(Windows().end));
  Begin();
  EXPECT_EQ(Home().battlePass.size(), 1u);
}

TEST_F(SeasonPass, AListThatLiesOpenAtTheEndStillPays) {
  Begin(Tables(), 24, 1);
  // The 40 points alone fall short of the first level at 50. Only the 10 from the list reach it,
  // and they are collected an hour after the run is over.
  Model().AddScore(40);
  DoFixedTask();
  OpenMain();
  Skip(2 * kHour);
  Tap("Root/Button");
  Tap("Root/ButtonClose");
  EXPECT_EQ(Model().Score(), 50);
  EXPECT_TRUE(PassUntil([this] { return OnLevel(1, "Free/Button") != nullptr; })) << "it reaches the first level";
}

TEST_F(SeasonPass, APassThatWasNeverMetEndsWithoutAWord) {
  StartEvent("BATTLE_PASS", 1, 1);
  Skip(kDay);
  ComeHome();
  EXPECT_FALSE(Shows(Windows().end));
  // The record was made although the player never saw the pass, and the next run must clear it
  // away without asking.
  Begin();
  EXPECT_EQ(Home().battlePass.size(), 1u);
}

TEST_F(SeasonPass, ARunThatGoesOnAfterItsEndOwesAgain) {
  Begin(Tables(), 1, 1);
  Skip(2 * kHour);
  // Settles the run while it owes nothing. When the clock returns into the run and new points come
  // in, that settlement must not stand in the way of the diamond for level 1.
  Model().PayWhatIsLeft(Model().ActivityId());
  Skip(-2 * kHour);
  Model().AddScore(50);
  Skip(2 * kHour);
  const int diamonds = Has(Diamond);
  ComeHome();
  Tap("Root/Start/Button");
  EXPECT_EQ(Has(Diamond), diamonds + 1);
}

TEST_F(GameTest, ATaskNamesASpriteOfThePassOrOneOfAnotherAtlas) {
  for (auto [image, sprite] : {std::pair{"battle_pass_merge", "EventBattlePass/battle_pass_merge"},
                               {"CoomonAtlas/Icon_Energy", "CoomonAtlas/Icon_Energy"}}) {
    BattlePass::BattlePassTask task;
    task.Image = image;
    EXPECT_EQ(BattlePassTaskView::IconOf(task), LoadAsset<Sprite>(sprite)) << image;
  }
}

// --- What is shipped ---

TEST_F(SeasonPass, TheShippedTablesNameWhatExistsAndFeedTheAlbum) {
  auto& global = GlobalConfigManager::Instance();
  for (auto& edition : BattlePassEditions()) {
    SCOPED_TRACE(edition.name);
    auto& model = BattlePassModel::Of(edition);
    ActivityManager::Instance().StartByHand(ActivityRun::Around(edition.guid, 1, 1));
    auto& config = model.BattlePassActiveConfig();
    for (int id : {model.GetShopId(BuyType::Golden), model.GetShopId(BuyType::Ultimate), config.UltimateShopId,
                   model.EndBuyShopId()})
      EXPECT_EQ(global.ShopList.Get(id).ProductType, edition.product);
    for (auto& task : model.Tables().BattlePassTaskList) {
      EXPECT_TRUE(BattlePassTaskView::IconOf(task)) << task.Id;
      EXPECT_TRUE(LocalizationManager::Instance().TryGetLocalizedString(task.ContentKey)) << task.Id;
    }

    // The threshold of the last row reaches all levels at once, so the lists below cover each
    // reward in the table.
    model.AddScore(std::prev(model.Tables().BattlePassRewardList.end())->ExchangeItemNum);
    for (auto& reward : BattlePassUtils::DueToBuyer(model.Saved()))
      EXPECT_TRUE(MergeConfigManager::Instance().GetItemConfig(reward.id) || global.ItemList.Find(reward.id))
          << reward.id;
    std::vector<int> envelopes;
    // The pass isn't bought, so unlike the list above this one holds the free line alone, in the
    // order of the levels.
    for (auto& reward : BattlePassUtils::Due(model.Saved()))
      if (reward.id >= ResourceId::CardPackageFreeLevel1 && reward.id <= ResourceId::CardPackageFreeLevel5)
        envelopes.push_back(reward.id);
    EXPECT_EQ(envelopes, (std::vector{911, 912, 912, 913, 913, 914}));
  }
}

// The parameter is the player's level when the run begins.
class SeasonPassBalance : public SeasonPass, public testing::WithParamInterface<int> {
 protected:
  // Until the energy has run out so often. The player then waits for a full bar.
  void PlayBars(int bars) {
    auto breaks = [this] {
      int sum = 0;
      for (auto& [level, page] : player.diary) sum += page.breaks;
      return sum;
    };
    // The diary counts from the player's first move, so the goal is set relative to what it holds
    // now.
    for (const int last = breaks() + bars; breaks() < last;) player.Move();
  }
  void SleepUntilMorning() {
    // Skip wants seconds, while the server clock gives milliseconds. At 20:00 this is five hours:
    // four to midnight and one more.
    Skip(CommonUtils::GetTomorrowTimestamp(Clock::ServerMs()) + kHour - Clock::ServerMs() / 1000);
  }

  DiligentPlayer player;
};

// The points of each day are in the test's report: build/tests --gtest_filter='*SeasonPassBalance*' --gtest_output=json
TEST_P(SeasonPassBalance, ThreeBarsOfEnergyADayReachTheLastLevelShortlyBeforeTheEnd) {
  UIManager::Instance().ClearAllWindows();
  while (ExperenceModel::Instance().GetLevel() < GetParam()) player.Move();
  PlayBars(1);  // uses up what the first levels have given
  SleepUntilMorning();
  // It is one o'clock now, so a start an hour ago and an end in 215 hours make nine full days from
  // midnight to midnight.
  ActivityManager::Instance().StartByHand(ActivityRun::Around(Model().Guid(), 1, 9 * 24 - 1));
  int days = 0;
  std::string diary;
  while (Model().IsRunning() && BattlePassUtils::LevelOf(Record()) < 30) {
    PlayBars(3);
    // Collected before the night, so that the points of each day are counted by themselves.
    const int points = Model().Tasks().Collect();
    EXPECT_GE(points, 90) << "on day " << days + 1;
    diary += std::to_string(points) + " ";
    SleepUntilMorning();
    ++days;
  }
  RecordProperty("points", diary);
  EXPECT_GE(BattlePassUtils::LevelOf(Record()), 30) << diary;
  // Together with the check above this sets the window: level 30 has to be reached within the nine
  // days, but not before seven of them are played.
  EXPECT_GE(days, 7) << diary;
}

INSTANTIATE_TEST_SUITE_P(FromLevel, SeasonPassBalance, testing::Values(6, 18));

}  // namespace
