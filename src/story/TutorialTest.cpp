/*
 * Plays tutorial steps through the fixture's board, windows, touches and clock, and checks which
 * step runs, what it shows and what it leaves in the save. The earlier tests bring a small guide
 * table of their own to try single rules; from the energy refill on, they run the shipped table
 * with all but a few steps marked finished. Typically a test prepares items, level or orders, lets
 * a trigger or CheckBoard choose a step, and passes time until its window is up. Step() knows a
 * step as soon as it has started, ShownStep() only once it is on screen, and 0 means none.
 */
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "app/localisation/LocalizeText.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "economy/level/ExperenceModel.h"
#include "merge/MergeMainController.h"
#include "merge/info/MergeResourceManager.h"
#include "net/GameBIManager.h"
#include "orders/BaseOrderManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageOrder.h"
#include "story/StoryFixture.h"

namespace {

using Position = GuideTriggerPosition;
using Target = GuideTargetType;

struct TutorialTest : StoryFixture {
  static int ItemAt(int cell) { return MergeManager::Instance().GetBoardItem(cell, MergeBoardEnum::Main)->id; }
  // Waits because a chosen step opens its window only after a short delay; without the pause a 0
  // could mean "not yet" as well as "no step".
  int StepAfterCheck() {
    Tutorial().CheckBoard();
    Pass(0.7);
    return ShownStep();
  }
  // Writes the level straight into the save and raises the event itself, so no experience has to
  // be earned first.
  static void SetLevel(int level) {
    StorageManager::Instance().GetStorage<StorageHome>().level = level;
    EventDispatcher::Instance().DispatchEventImmediately(EventEnum::OnLevelUp);
  }
  // The shipped tutorial, with these steps left.
  void BeginWith(std::vector<int> open) {
    // An empty list marks the whole table finished, which leaves only the hints that need no open
    // step, as in the last two tests.
    Begin();
    for (auto* step : GlobalConfigManager::Instance().GetGuides())
      if (std::ranges::count(open, step->Id) == 0)
        StorageManager::Instance().GetStorage<StorageHome>().guideFinished.Set(step->Id, step->Id);
  }
};

TEST_F(TutorialTest, ATriggerStartsTheFirstOpenStepThatIsDue) {
  Begin({{"guide", R"({"Id": 9, "TriggerPosition": 21}, {"Id": 8, "TriggerPosition": 21, "PreFinish": true},
      {"Id": 7, "TriggerPosition": 21, "PreFinish": true}, {"Id": 6, "TriggerPosition": 21, "PreGuideId": 9},
      {"Id": 5, "TriggerPosition": 21, "TriggerParam": "a", "FinishParam": "x"},
      {"Id": 4, "TriggerPosition": 21, "GuideType": 4})"}});
  auto& tutorial = Tutorial();
  // Steps 8 and 7 go ahead of 9 because of PreFinish, and keep the order of the table between
  // themselves. Step 6 comes last, since its PreGuideId asks for 9 to be finished. None of the
  // four has a FinishParam, so "anything" ends them.
  for (int expected : {8, 7, 9, 6}) {
    ASSERT_TRUE(tutorial.Trigger(Position::GoDeco));
    EXPECT_EQ(Step(), expected);
    tutorial.FinishCurrent(Target::None, "anything");
  }
  // Two rows are still open here: 5 wants the parameter "a", and 4 has a GuideType that doesn't
  // start at the board. Once 5 is done, isFinished is true although 4 is open, so such a row isn't
  // counted at the board either.
  EXPECT_FALSE(tutorial.Trigger(Position::GoDeco));
  EXPECT_FALSE(tutorial.Trigger(Position::GoDeco, "b"));
  EXPECT_FALSE(tutorial.isFinished(Position::GoDeco)) << "one waits for its parameter";
  EXPECT_TRUE(tutorial.Trigger(Position::GoDeco, "a"));
  // Ending step 5 takes both the right target and the right parameter: "y" fails on the parameter,
  // Task on the target.
  tutorial.FinishCurrent(Target::None, "y");
  tutorial.FinishCurrent(Target::Task, "x");
  EXPECT_EQ(Step(), 5);
  tutorial.FinishCurrent(Target::None, "x");
  EXPECT_TRUE(tutorial.isFinished(Position::GoDeco));
  GoHome();
  EXPECT_TRUE(tutorial.Trigger(Position::GoDeco)) << "away from the board every type of step starts";
  Restart();
  EXPECT_FALSE(Tutorial().isFinished(9)) << "none of them is saved";
}

TEST_F(TutorialTest, AGuidedMergeAllowsOneDropAndNeverComesBack) {
  Begin({{"guide", R"({"Id": 1, "SaveFlag": true, "TriggerPosition": 4, "TargetType": 2, "FinishParam": "101101",
      "MergeStartIndex": 22, "MergeEndIndex": 26, "HandsGuide": 1, "RayCast": true, "NextGuideid": 2,
      "TiggerBi": "GAME_EVENT_SHOP_OPEN"}, {"Id": 2, "BlockAll": true, "RayCast": true})"}});
  int told = 0;
  GameBIManager::Instance().onGameEvent +=
      [&](GameEventType type, auto&, auto&, auto&) { told += type == GameEventType::GameEventShopOpen; };
  EXPECT_EQ(StepAfterCheck(), 0) << "there is nothing to merge yet";
  for (int cell : {22, 23, 26}) PutItem(cell, 101101);
  ASSERT_EQ(StepAfterCheck(), 1);
  // One look could catch the hand anywhere on its way, so the smallest distance over many frames
  // is taken.
  float nearest = 1000;
  for (int frame = 0; frame < 90; ++frame, Pass(Pointer::kFrame))
    nearest = std::min(nearest, (At("Arrow").position - At("cell 26").position).Length());
  EXPECT_LT(nearest, 1) << "the hand drags all the way";

  const auto tip = Find("UIGuideNPC/BgImage/Text")->Get<LocalizeTextMeshProUGUI>();
  EXPECT_NE(tip->Term, "guide_follow_hand");
  Drag("cell 26", "cell 22");
  EXPECT_EQ(tip->Term, "guide_follow_hand") << "the wrong way round";
  EXPECT_EQ(Tutorial().GetTarget(GuideTargetType::MergeItem)->Get<Animator>()->Current(), "object_shake");
  // Step 1 has no TextGuide, and ShowTip leaves the text alone then. Emptying the tip keeps the
  // hint of the first wrong try from passing for that of the second.
  tip->SetText("");

  FingerDown("cell 22");
  MoveFinger("cell 23");
  EXPECT_EQ(ShownStep(), 0) << "the step is out of the way of the drag";
  FingerUp();
  Pass(0.7);
  EXPECT_EQ(ItemAt(23), 101101);
  EXPECT_EQ(ShownStep(), 1);
  EXPECT_EQ(tip->Term, "guide_follow_hand") << "the wrong goal";
  // The step has been shown twice by now, but its event goes out once, for the start and not for
  // the return of the window.
  EXPECT_EQ(told, 1);

  // 22 onto 26 is the pair that MergeStartIndex and MergeEndIndex name. The merge makes one 101102
  // of two 101101, ends step 1 and leads to step 2 through NextGuideid.
  Drag("cell 22", "cell 26");
  Pass(0.7);
  EXPECT_EQ(ItemAt(26), 101102);
  EXPECT_EQ(ShownStep(), 2);
  Press("cell 5");
  EXPECT_EQ(Step(), 0) << "a tap anywhere ends the second";
  Restart();
  PutItem(22, 101101);
  EXPECT_EQ(StepAfterCheck(), 0);
}

TEST_F(TutorialTest, TheWayPastHomeIsForgottenWhenNoStepWaitsAtTheBoard) {
  // With an empty guide table no step can need the flag at the board, so going home has to clear
  // it in the save.
  Begin({{"guide", ""}});
  StorageManager::Instance().GetStorage<StorageHome>().isBackGame = true;
  GoHome();
  EXPECT_FALSE(Saved("StorageHome.isBackGame").Get<bool>());
}

TEST_F(TutorialTest, AStepWaitsForItsTargetAndStepsBackWhenThatGoes) {
  Begin({{"guide", R"({"Id": 1, "TriggerPosition": 21, "TargetType": 21, "RayCast": true})"}});
  // The same node serves as target and as top layer. Lift adds a Canvas to raise it, and finding
  // none at the end shows that PutDown has destroyed the added one.
  const auto way = MergeMainController::Instance()->backTrans();
  Tutorial().Trigger(Position::GoDeco);
  Pass(1);
  // Nobody has registered the target yet, so the step waits unseen and must leave touches alone.
  EXPECT_EQ(ShownStep(), 0);
  EXPECT_FALSE(InputBlock::Any());

  Tutorial().RegisterTarget(Target::GoDeco, way, {.topLayers = {way}});
  Pass(0.1);
  EXPECT_TRUE(InputBlock::Any());
  Tutorial().HideCurrent();
  EXPECT_FALSE(InputBlock::Any()) << "also in the middle of its wait";
  Tutorial().Trigger(Position::GoDeco);
  Pass(0.5);
  ASSERT_EQ(ShownStep(), 1);
  EXPECT_TRUE(Pointer::Reaches(way.get()));
  // Cell 31 lies outside the lifted target, so the press must not get through to the board; -1
  // means that no cell is selected.
  Press("cell 31");
  EXPECT_EQ(MergeMainController::Instance()->Board().SelectIndex(), -1);

  Open(UINameConst::UIPopupSet);
  EXPECT_EQ(ShownStep(), 0) << "a popup has come over the target";
  UIManager::Instance().CloseWindow(UINameConst::UIPopupSet, true);
  Pass(0.5);
  EXPECT_EQ(ShownStep(), 1);
  EXPECT_FALSE(Tutorial().CanProduct());

  way->SetActive(false);
  Pass(2.5);
  EXPECT_EQ(ShownStep(), 0);
  EXPECT_FALSE(way->Get<Canvas>()) << "it is put down again";
  EXPECT_TRUE(Tutorial().CanProduct() && !Tutorial().IsShowingGuide()) << "and nothing is held up";
}

TEST_F(TutorialTest, SkippingFinishesTheStepsThatBelongToItAndAllowsEverything) {
  // 99 has no row and must be passed over. Step 14 isn't in SkipGuides but is reached through the
  // SaveGuideIds of 13, and as 13 and 14 name each other, finishing them must not go round in a
  // circle.
  Begin({{"guide", R"({"Id": 11, "TriggerPosition": 21, "Skip": 1, "DelaySkip": true, "SkipGuides": [12, 13, 99],
      "NextGuideid": 12, "RayCast": true}, {"Id": 12, "NextGuideid": 13}, {"Id": 13, "SaveFlag": true, "SaveGuideIds": [14]},
      {"Id": 14, "SaveGuideIds": [13]}, {"Id": 15, "TriggerPosition": 20, "LockTime": 2})"}});
  Tutorial().Trigger(Position::GoDeco);
  // The skip delay of 3 seconds counts from the opening of the window, a little after the trigger,
  // so the button is still hidden now and there half a second later.
  Pass(3);
  EXPECT_FALSE(Find("SkipButton")->Active());
  EXPECT_FALSE(Tutorial().CanBackHome());
  Pass(0.5);
  Press("SkipButton");
  EXPECT_EQ(Step(), 0);
  for (int id : {11, 12, 13, 14}) EXPECT_TRUE(Tutorial().isFinished(id)) << id;
  EXPECT_TRUE(Tutorial().CanBackHome());

  Tutorial().Trigger(Position::UnlockDeco);
  for (bool isOver : {false, false, true}) {  // a locked step ends two seconds after the first try
    Tutorial().FinishCurrent(Target::None);
    EXPECT_EQ(Tutorial().isFinished(15), isOver);
    // Puts the tries at 0, 1.1 and 2.2 seconds, so only the third lies beyond the LockTime of 2.
    Pass(1.1);
  }
}

TEST_F(TutorialTest, TheFirstRefillOfEnergyIsShownAndFree) {
  BeginWith({116, 117});
  auto& wallet = UserData::Instance();
  const int diamonds = wallet.GetRes(ResourceId::Diamond);
  wallet.ConsumeRes(ResourceId::Energy, wallet.GetRes(ResourceId::Energy), {});
  PutItem(22, 100004);
  Pass(1);
  Press("cell 22");
  Press("cell 22");
  for (int step : {116, 117}) {
    ASSERT_TRUE(PassUntil([&] { return ShownStep() == step; })) << step;
    Pass(0.3);
    Press("Arrow");
  }
  Pass(1);
  EXPECT_GT(wallet.GetRes(ResourceId::Energy), 0);
  EXPECT_EQ(wallet.GetRes(ResourceId::Diamond), diamonds);
  EXPECT_EQ(Step(), 0);
}

TEST_F(TutorialTest, ARestingGeneratorAndAFullBoardIntroduceTheirRemedies) {
  BeginWith({120, 121, 122});
  SetLevel(5);
  auto& boards = MergeManager::Instance();
  auto& board = MergeMainController::Instance()->Board();
  const int diamonds = UserData::Instance().GetRes(ResourceId::Diamond);
  PutItem(22, 100004);
  MergeRules rules(MergeBoardEnum::Main);
  // Taps until the generator has to rest. A -1 empties a cell, and clearing 23 and 29 after each
  // tap keeps the products from piling up on the board.
  while (!board.GetGridByIndex(22)->board->IsInProductCD()) {
    ASSERT_EQ(rules.Tap(22), TapResult::Produced);
    for (int cell : {23, 29}) PutItem(cell, -1);
  }
  for (int step : {120, 121}) {
    ASSERT_EQ(StepAfterCheck(), step);
    Press("Arrow");
  }
  EXPECT_FALSE(board.GetGridByIndex(22)->board->IsInProductCD());
  EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Diamond), diamonds);

  while (!boards.MergeBoardIsFull(MergeBoardEnum::Main))
    PutItem(boards.FindEmptyGrid(22, MergeBoardEnum::Main), 101101);
  ASSERT_EQ(StepAfterCheck(), 122);
  PutItem(23, -1);
  EXPECT_EQ(StepAfterCheck(), 0) << "its occasion has gone";
  // Losing its occasion withdraws the step without finishing it, so it stays open for another full
  // board.
  EXPECT_FALSE(Tutorial().isFinished(122));
}

TEST_F(TutorialTest, NoStepPointsAtABoxThatHasNoRoomToOpen) {
  BeginWith({127});
  PutItem(22, 1001);
  auto& boards = MergeManager::Instance();
  while (!boards.MergeBoardIsFull(MergeBoardEnum::Main))
    PutItem(boards.FindEmptyGrid(22, MergeBoardEnum::Main), 101101);
  EXPECT_EQ(StepAfterCheck(), 0);
  PutItem(23, -1);
  EXPECT_EQ(StepAfterCheck(), 127);
}

TEST_F(TutorialTest, AGiftThatLandsInTheBoxIsPointedAtWithoutATouch) {
  BeginWith({114});
  SetLevel(2);
  // SetLevel has to come first, because the total is that of the current level. After the button
  // is pressed, neither CheckBoard nor a touch on the board follows, so the step must come by
  // itself.
  StorageManager::Instance().GetStorage<StorageHome>().exp = ExperenceModel::Instance().GetCurrentLevelTotalExp();
  CurrencyGroupManager::Instance().CheckLevelUp({});
  Pass(1);
  Press("Root/ContentGroup/Button");
  EXPECT_TRUE(PassUntil([&] { return ShownStep() == 114; }, 3));
}

TEST_F(TutorialTest, AnOrderThatWasHandedInBeforeItsStepHoldsNoneUp) {
  BeginWith({107, 115});
  // Step 107 is still open, but its order counts as handed in, so the check has to pass over it
  // and reach 115.
  BaseOrderManager::Instance().Record().finishOrderIds.Set("1", "1");
  for (int cell : {22, 23}) PutItem(cell, 101102);
  EXPECT_EQ(StepAfterCheck(), 115);
}

TEST_F(TutorialTest, TheFirstBubbleIntroducesItselfUnlessItBurstsBefore) {
  BeginWith({128});
  auto& boards = MergeManager::Instance();
  auto blow = [&] {
    boards.SetNewBoardItem(22, 101103, MergeItemStatus::bubble, RefreshItemSource::mergeBubble, MergeBoardEnum::Main);
    return PassUntil([&] { return ShownStep() == 128; }, 3);
  };
  ASSERT_TRUE(blow());
  // Jumps over the time the bubble has left. The burst ends the step without finishing it, which
  // is why a second bubble can bring it back.
  Skip(boards.GetBubbleLeftCdTime(*boards.GetBoardItem(22, MergeBoardEnum::Main)));
  Pass(3);
  EXPECT_EQ(Step(), 0);
  PutItem(22, -1);
  ASSERT_TRUE(blow());
  Press("Arrow");
  EXPECT_TRUE(Tutorial().isFinished(128));
  EXPECT_EQ(MergeMainController::Instance()->Board().SelectIndex(), 22) << "the bar tells its time and its price";
}

TEST_F(TutorialTest, TheFrenzyAndLaterItsFourthGearPointAtTheirButton) {
  BeginWith({125, 505});
  auto& frenzy = EnergyTorrentModel::Instance();
  auto levelOf = [](const char* key) { return GlobalConfigManager::Instance().GetNumValue(key); };
  frenzy.RecordShowStart();
  SetLevel(levelOf("energy_frenzy_level"));
  GoHome();
  GoToBoard();
  ASSERT_EQ(StepAfterCheck(), 125);
  Press("Arrow");
  // A true result also proves that the press had opened the popup. Step 505 is open all along, but
  // stays away until the higher level is set.
  EXPECT_TRUE(UIManager::Instance().CloseWindow(UINameConst::UIPopupEnergyTorrentMain, true));
  EXPECT_EQ(StepAfterCheck(), 0);
  SetLevel(levelOf("energy_4frenzy_level"));
  ASSERT_EQ(StepAfterCheck(), 505);
  Press("Root/TaskList/EnergyTorrentBtn");
  EXPECT_EQ(StepAfterCheck(), 0);
  EXPECT_FALSE(frenzy.IsOpen()) << "whoever never switches it on himself goes on making small items";
}

TEST_F(TutorialTest, ABeginnerWithoutOrdersIsShownTheWayHome) {
  BeginWith({});
  auto isShown = [&](int level) {
    SetLevel(level);
    // Orders are cleared after the level, since handlers of OnLevelUp run inside SetLevel and
    // could bring new ones.
    BaseOrderManager::Instance().Record().orders.Clear();
    Tutorial().CheckBoard();
    Pass(Pointer::kFrame);
    const auto hand = MergeMainController::Instance()->backTrans()->Find("GuideHand");
    return hand && hand->Active();
  };
  EXPECT_TRUE(isShown(2));
  EXPECT_FALSE(isShown(3));
}

TEST_F(TutorialTest, AfterTwoOrdersAHandShowsTheCartWhenNothingMerges) {
  BeginWith({});
  BaseOrderManager::Instance().Record().finishOrderCount = 2;
  for (int cell : {30, 31}) PutItem(cell, -1);
  PutItem(32, 100004);
  MergeMainController::Instance()->Board().CancelTip();
  Tutorial().CheckBoard();
  // The looks at 1.8 and 2.2 seconds bracket the delay: the window must not be there at the first
  // and must be there at the second.
  Pass(1.8);
  EXPECT_FALSE(Shows(UINameConst::MergeResource));
  Pass(0.4);
  EXPECT_TRUE(Shows(UINameConst::MergeResource));
}

}  // namespace
