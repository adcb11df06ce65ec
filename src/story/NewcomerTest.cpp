// The first ten minutes, played with a finger from a fresh install.

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "decoration/DecoManager.h"
#include "decoration/world/PinchMapComponent.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "engine/core/Random.h"
#include "engine/draw/Screen.h"
#include "framework/text/StringExtension.h"
#include "merge/MergeMainController.h"
#include "minigame/chapters/GameModeManager.h"
#include "minigame/chapters/PlotScene.h"
#include "minigame/handgames/HandGames.h"
#include "orders/BaseOrderController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "story/CGVideoManager.h"
#include "story/NpcManager.h"
#include "story/StoryMovieSubSystem.h"
#include "testing/ChapterPlayer.h"
#include "testing/GameTest.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

const std::string kPanels = "Root/Views/UIDecorationMain/";

// Somebody who reads nothing: does what the hand does, and otherwise what has worked before.
struct FirstMinutes : NewcomerTest {
  std::vector<int> steps;  // as they were shown

  static bool IsOnBoard() { return SceneFsm::Instance().GetCurrSceneType() == StatusType::Game; }
  static bool IsBuilt(int node) { return DecoManager::Instance().FindNode(node)->IsFinish(); }
  // A step that is current while its window is closed counts as 0, so Act doesn't look for a hand
  // then.
  int ShownStep() const { return Shows(UINameConst::UIGuidePortrait) ? Tutorial().CurrentConfig()->Id : 0; }

  // Takes up to 600 turns of 0.45, 270 on the game's clock, besides the time that meanwhile lets
  // pass. isDone is asked before each turn, so a moment that has already come costs neither a
  // touch nor time.
  bool PlaysUntil(const Callback<bool()>& isDone, const Callback<void()>& meanwhile = {}) {
    for (int turn = 0; turn < 600 && !isDone(); ++turn) {
      // This may close and start the game, so it comes before the question about blocked input,
      // which must concern the game that runs now.
      meanwhile();
      if (!InputBlock::Any()) Act();
      Pass(0.45);
    }
    return isDone();
  }

  // With everything before a building point built and heard of, and with the coins for it.
  void ComeBackFor(int last) {
    auto& tables = GlobalConfigManager::Instance();
    auto& home = StorageManager::Instance().GetStorage<StorageHome>();
    for (auto* step : tables.GetGuides()) home.guideFinished.Set(step->Id, step->Id);
    // A story counts as told when its parameter, read as a number, is below the point: for 103012
    // one of 101001 is marked, and one of 103012 is still to come. Stories after a movie are left
    // out, since their parameter is a movie's id and can't be compared with a building point.
    for (auto& story : tables.StoryList)
      if (story.TriggerPosition != StoryTrigger::StoryMovieEnd && StringExtension::ToInt(story.TriggerParam) < last &&
          story.TriggerPosition != StoryTrigger{} && !IsStoryFinished(story.Id))
        home.dialogData.finishedId.Add(story.Id);
    if (last > 102010) StoryMovieSubSystem::Instance().FinishedMovie(90001);
    for (auto& area : DecoManager::Instance().CurrentWorld()->AreaList())
      for (auto* node : area->Points()) {
        if (node->Id() >= last || node->IsFinish()) continue;
        node->Buy();
        node->BuyFirstItem(node->Config().ItemList[0]);
        node->UnlockNextAfterFirstBuy();
      }
    home.exp = 0;
    // Exactly the price of the point: once it is bought the purse is empty, unless the game pays
    // more, and PlayAtHome turns to the play button.
    UserData::Instance().SetRes(ResourceId::Coin, DecoManager::Instance().FindNode(last)->Price(), {});
    Restart();
  }

  // At most one case a turn: the first that fits returns. A dialogue goes before the hand, the
  // hand before the theatre and the popups, and free play comes last, when nothing is in the way.
  void Act() {
    if (Shows(UINameConst::UIStory)) return Press("Dialog/BottomGroup/ContinueButton");
    if (ShownStep()) return FollowTheHand();
    if (ChapterPlayer::Act()) return;
    if (Shows(UINameConst::UIPopupMergeLevelTipsShow)) return Press("Root/ContentGroup/Button");
    if (Shows(UINameConst::UIPopupMergeInformation)) return Press("20,20");
    if (Shows(UINameConst::UIPopupReward)) return Pointer::Press(Screen::Size() / 2);
    if (Shows(UINameConst::UIDailyBonus) || Shows(UINameConst::UIPopupRateUs)) return Press("Root/ButtonClose");
    IsOnBoard() ? PlayOnTheBoard() : PlayAtHome();
  }

  void FollowTheHand() {
    auto& step = *Tutorial().CurrentConfig();
    // A step that stays for several turns is noted once, but one that returns after another is
    // noted again: 214, 214, 281, 214 becomes 214, 281, 214.
    if (steps.empty() || steps.back() != step.Id) steps.push_back(step.Id);
    const auto type = GuideSubSystem::TargetOf(step);
    const auto goals = Tutorial().GetMoveTarget(type);
    // Returns before the arrow is looked up, for Find throws when a node isn't there.
    if (step.BlockAll) return Pointer::Press(Screen::Size() / 2);
    const auto wrist = Input::PositionOf(Find("Arrow"), {30, -110});
    EXPECT_TRUE(Rect::Between({}, Screen::Size()).Contains(wrist)) << "the hand of " << step.Id << " is cut off";
    // Without a goal the arrow is tapped; otherwise the target is dragged to the first goal, and
    // further ones are ignored.
    goals.empty() ? Press("Arrow") : Pointer::Drag(Tutorial().GetTarget(type), goals[0]);
  }

  void PlayOnTheBoard() {
    auto& board = MergeMainController::Instance()->Board();
    auto cell = [&](int index) { return At("cell " + std::to_string(index)); };
    // A complete order is handed in while its card waits; in another state the finger goes on to
    // something else.
    for (auto* card : BaseOrderController::Instance()->Cards())
      if (card->IsComplteTask() && card->GetState() == BaseOrderArea::State::Waiting)
        return Pointer::Press(card->Find("Button"));
    // Until step 109 is finished the finger stays on the board even with enough coins, so as not
    // to run ahead of the hand.
    if (Tutorial().isFinished(109) && DecoManager::Instance().CanBuyOrGet_Deco())
      return Press("Root/BottomGroup/BackBtn");
    if (const auto pair = board.CalculateAutoTip(); !pair.empty()) return Pointer::Drag(cell(pair[1]), cell(pair[0]));
    // What the search finds with the flag off is used on a full board, where a new item would have
    // no room.
    if (const auto pair = board.CalculateAutoTip(false); MergeManager::Instance().MergeBoardIsFull(0) && !pair.empty())
      return Pointer::Drag(cell(pair[1]), cell(pair[0]));
    // Relies on the board holding at least one item 100004.
    Pointer::Press(cell(board.GetGridsById(100004).at(0)));
  }

  void PlayAtHome() {
    auto& panels = AnimControlManager::Instance();
    auto& village = DecoManager::Instance();
    if (panels.IsShow(AnimKey::Der_Select))
      return Press(kPanels + "SelectUI/SelectFurnituresGroup/Buttons/SureSelectButton");
    if (panels.IsShow(AnimKey::Der_BuyNode)) return Press(kPanels + "RenovationTask/ButtonGroup/StartButton");
    if (!village.CanBuyOrGet_Deco()) return Pointer::Press(Tutorial().GetTarget(GuideTargetType::PlayButton));
    // The bubble may not be there yet; then this turn does nothing and a later one tries again.
    if (const auto bubble = Tutorial().GetTarget(GuideTargetType::TouchBubble)) Pointer::Press(bubble);
  }
};

TEST_F(FirstMinutes, TheHandLeadsFromTheArrivalToTheThirdRepair) {
  ASSERT_TRUE(PlaysUntil([] { return Tutorial().isFinished(127); })) << testing::PrintToString(steps);
  // The order is that of play, not of the numbers: 115 comes before 108, and 214, 215 and 281 lie
  // between 112 and 113.
  EXPECT_EQ(steps, (std::vector{211, 200, 102, 103, 104, 105, 106, 107, 115, 108,
                                109, 110, 111, 112, 214, 215, 281, 113, 114, 127}));
  for (int movie : {10001, 60001}) EXPECT_TRUE(IsMovieFinished(movie)) << movie;
  for (int story : {201001, 101001, 101101, 101301}) EXPECT_TRUE(IsStoryFinished(story)) << story;
  // The first three nodes are finished before the board is first reached, 1306 on the second visit
  // to the theatre.
  EXPECT_EQ(Saved("StoragePlot.plotStorage.1.finishNodes").Write(), "[1301,1302,1303,1306]");
}

TEST_F(FirstMinutes, ASaveFromBeforeTheChaptersIsLedAsItWas) {
  GameModeManager::Instance().SetGameMode(GameMode::DecoAndMerge);
  UserData::Instance().SetRes(ResourceId::Coin, 0, {});
  Restart();
  auto watch = [] { EXPECT_FALSE(PlotSys::Instance().Scene()); };
  ASSERT_TRUE(PlaysUntil([] { return IsBuilt(101001) && IsOnBoard(); }, watch)) << testing::PrintToString(steps);
  // Compared with a new player, 98 and 101 stand in place of 211 and 200, and 214 and 215, which
  // belong to the way back to the theatre, are absent.
  EXPECT_EQ(steps, (std::vector{98, 101, 102, 103, 104, 105, 106, 107, 115, 108, 109, 110, 111, 112, 281, 113}));
}

TEST_F(FirstMinutes, WhoeverIsKilledAnywhereInTheTheatrePaysEachNodeOnceAndReachesTheBoard) {
  // A reference to the function and not to its result, so each plot() asks for the instance that
  // lives after the latest Kill.
  auto& plot = PlotSys::Instance;
  const auto finished = [&] { return plot().GetChapterFinishNodeCount(1); };
  // In the order of play: each moment is reached by going on from the save that the last kill
  // left, so the list can't be shuffled.
  const std::vector<Callback<bool()>> moments{
      [&] { return plot().InPlotScene(); },                       // as Milly calls
      [&] { return plot().GetCostItemCount() < 20; },             // while the first coins fly
      [&] { return HandGames::IsPlaying(); },                     // in the first game,
      [&] { return HandGames::IsPlaying() && finished() == 2; },  // and the second
      [&] { return finished() == 3; },                            // before the way home
      [&] { return Shows(UINameConst::UIStory); }};               // in the dialogue there
  for (auto& moment : moments) {
    ASSERT_TRUE(PlaysUntil(moment)) << &moment - moments.data();
    Kill();
  }
  ASSERT_TRUE(PlaysUntil(&IsOnBoard));
  EXPECT_EQ(Saved("StoragePlot.plotStorage.1.paidNodes").Write(), "[1301,1302,1303]");
  EXPECT_EQ(plot().GetCostItemCount(), 0);
  EXPECT_TRUE(IsStoryFinished(201001));
  EXPECT_EQ(steps.back(), 200);
}

TEST_F(FirstMinutes, WhoeverComesBackToMillyFindsNeitherARepairNorBarnabyBesideHer) {
  ASSERT_TRUE(PlaysUntil([] { return PlotSys::Instance().GetChapterFinishNodeCount(1) == 1; }));
  Restart();
  ASSERT_TRUE(PlotSys::Instance().InPlotScene());
  // The bubble has to exist, since it is asked whether it is active, but must be hidden while the
  // theatre is open.
  EXPECT_FALSE(Tutorial().GetTarget(GuideTargetType::TouchBubble)->Active()) << "it would take her coins";
  EXPECT_FALSE(NpcManager::Instance().GetNpc(NpcType::Majordomo)->Running());
}

TEST_F(FirstMinutes, MillyCallsFromTheGardenInAWideWindowToo) {
  SetScreen({2560, 1080});
  ASSERT_TRUE(PlaysUntil([&] { return ShownStep() == 211; }));
  // The camera turns Wren's place on the map into one on the screen, where it can be compared with
  // Milly's, which belongs to the interface.
  const Vec2 wren = Camera::Main()->ToScreen(NpcManager::Instance().GetNpc(NpcType::Chief)->GetNode()->Position());
  EXPECT_NEAR(Input::PositionOf(Find("UINode/IndicatorNode/Node1301/NodeMap/Milly"), {}).x, wren.x, 400);
}

TEST_F(FirstMinutes, TheFirstLevelsGiftsLandBeforeMillyTakesTheCurrencyBarAway) {
  ASSERT_TRUE(PlaysUntil([&] { return Shows(UINameConst::UIPopupMergeLevelTipsShow); }));
  Pass(1);
  Press("Root/ContentGroup/Button");
  ASSERT_TRUE(PassUntil([] { return PlotSys::Instance().InPlotScene(); }));
  EXPECT_EQ(CurrencyGroupManager::Instance().HeldBack(ResourceId::Energy), 0);
}

TEST_F(FirstMinutes, WhoeverHasLostTheFirstCoinsIsLedToTheBoardAllTheSame) {
  ASSERT_TRUE(PlaysUntil([] { return PlotSys::Instance().GetChapterFinishNodeCount(1) == 1; }));
  UserData::Instance().SetRes(ResourceId::Coin, 0, {});
  Restart();
  EXPECT_TRUE(PlaysUntil([] { return Tutorial().isFinished(107); })) << testing::PrintToString(steps);
}

TEST_F(FirstMinutes, WhoeverKeepsClosingTheGameGetsThroughAllTheSame) {
  std::vector closesAt{211, 200, 103, 105, 107, 109, 112, 215};
  Pass(5);
  // This kill isn't one of the list: it falls into the film of the arrival, which has to start
  // again.
  Kill();
  EXPECT_TRUE(PassUntil(&IsMovieShowing)) << "the film was cut short";
  auto leave = [&] {
    // Removing the step lets it close the game once and not again when it returns. The number left
    // decides how: seven after the first is odd and means Restart, six after the second means
    // Kill, and so on in turn. A shown step of 0 removes nothing.
    if (std::erase(closesAt, ShownStep()) > 0) closesAt.size() % 2 ? Restart() : Kill();
  };
  EXPECT_TRUE(PlaysUntil([] { return IsBuilt(101001) && IsOnBoard(); }, leave)) << testing::PrintToString(steps);
  EXPECT_EQ(closesAt, std::vector<int>()) << "these steps never came";
  EXPECT_EQ(steps.back(), 113) << "the hand has led back to the board";
}

TEST_F(FirstMinutes, WhoeverClosesTheGameOnTheWayBackToTheTheatreIsCalledAgain) {
  // Asked anew at each use, because a restart may replace the storage behind the pointer.
  const auto chapter = [] { return PlotSys::Instance().GetPlotChapterStorage(1); };
  const std::vector<Callback<bool()>> moments{
      [&] { return IsBuilt(101001) && IsStoryShowing(); },
      [&] { return Shows(UINameConst::UIPopupMergeLevelTipsShow); },
      [&] { return ShownStep() == 214; },
      [&] { return chapter()->paidNodes.Contains(1306); },
      [&] { return chapter()->finishNodes.Contains(1306); },
  };
  for (auto& moment : moments) {
    ASSERT_TRUE(PlaysUntil(moment)) << &moment - moments.data();
    Pass(1.1);
    Restart();
  }
  ASSERT_TRUE(PlaysUntil([] { return Tutorial().isFinished(113); })) << testing::PrintToString(steps);
  // Just the end is compared, because closing the game may bring earlier steps back.
  EXPECT_EQ(std::vector(steps.end() - 3, steps.end()), (std::vector{214, 281, 113}));
  EXPECT_EQ(chapter()->paidNodes().size(), 4u);
}

TEST_F(FirstMinutes, WhoeverIsQuickerThanTheFirstStepOnTheBoardStillGetsTheOthers) {
  ASSERT_TRUE(PlaysUntil([&] { return ShownStep() == 200; }));
  // Pressed directly and not by FollowTheHand, so step 200 isn't noted, and the list below goes
  // from 211 to 103.
  Press("Arrow");
  ASSERT_TRUE(PassUntil([] { return IsOnBoard(); }));
  Tutorial().CloseCurrent(true);  // as if a finger had been on the can before the board could look
  FingerDown("cell 31");
  MoveFinger("cell 30");
  FingerUp();
  EXPECT_TRUE(PlaysUntil([] { return IsBuilt(101001); }));
  EXPECT_EQ(steps, (std::vector{211, 103, 104, 105, 106, 107, 115, 108, 109, 110, 111, 112}));
}

TEST_F(FirstMinutes, WhoeverTapsEverywhereIsNeverLockedIn) {
  auto anywhere = [] { return Vec2{Random::Range(0.0f, Screen::kWidth), Random::Range(0.0f, Screen::kHeight - 160)}; };
  auto fidget = [&] {
    // Fidgeting is for the times when the player is being led; in free play random taps could
    // change the course of the test.
    if (!ShownStep() && !IsStoryShowing() && !IsMovieShowing() && !PlotSys::Instance().InPlotScene()) return;
    for (int i = 0; i < 3; ++i) Pointer::Press(anywhere());
    Pointer::Drag(anywhere(), anywhere(), 0.05);
    // Asked again, since the taps may have ended the step.
    if (ShownStep()) Input::FeedKey("Back");
    Pass(0.1);
  };
  EXPECT_TRUE(PlaysUntil([] { return IsBuilt(101001) && IsOnBoard(); }, fidget)) << testing::PrintToString(steps);
  EXPECT_TRUE(Tutorial().CanProduct() && Tutorial().CanBackHome() && Tutorial().CanEnterGame());
}

TEST_F(FirstMinutes, TheBandstandAndTheLighthouseAreFollowedByTheirFilms) {
  for (auto [last, movie, story] : {std::tuple{102010, 90001, 102301}, {103012, 80001, 103301}}) {
    ComeBackFor(last);
    bool hasSeenFilm = false;
    // The film is over by the time the board is reached, so it is looked for on each turn and
    // remembered.
    EXPECT_TRUE(PlaysUntil(&IsOnBoard, [&] { hasSeenFilm |= CGVideoManager::Instance().IsVideoPlaying(); })) << last;
    EXPECT_TRUE(hasSeenFilm && IsBuilt(last) && IsMovieFinished(movie) && IsStoryFinished(story)) << last;
    auto& map = *DecoManager::Instance().CurrentWorld()->PinchMap();
    // The map's limits must leave the camera where it is, give or take 0.01.
    EXPECT_LT((map.BoundaryPosition(map.CameraPosition(), map.CurrentCameraScale()) - map.CameraPosition()).Length(),
              0.01);
  }
}

TEST_F(FirstMinutes, WhatClosingTheGameHasCutShortIsToldAtTheNextStartAndOnlyThen) {
  ComeBackFor(103012);
  auto isFilm = [] { return CGVideoManager::Instance().IsVideoPlaying(); };
  auto isTold = [] { return IsStoryShowing(); };
  // Each part is met, cut off by a restart and met once more. The search for the next part then
  // plays this one to its end.
  for (const Callback<bool()>& part : std::vector<Callback<bool()>>{isTold, isFilm, isTold}) {
    ASSERT_TRUE(PlaysUntil(part));
    Restart();
    ASSERT_TRUE(PlaysUntil(part));
  }
  ASSERT_TRUE(PlaysUntil(&IsOnBoard));
  EXPECT_TRUE(IsStoryFinished(103201) && IsMovieFinished(80001) && IsStoryFinished(103301));
  Restart();
  EXPECT_FALSE(PassUntil([] { return IsStoryShowing() || IsMovieShowing(); }, 2));
}

}  // namespace
