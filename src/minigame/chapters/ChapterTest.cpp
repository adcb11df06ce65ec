// The chapters, played by a settled player. The first minutes of a newcomer are in story/NewcomerTest.cpp.
#include <thread>

#include "app/SceneFsm.h"
#include "app/audio/AudioPlayer.h"
#include "assets/FilePathTools.h"
#include "assets/testing/FolderServer.h"
#include "assets/versions/VersionManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MiniGameConfigManager.h"
#include "decoration/DecoManager.h"
#include "decoration/world/DecoSceneRoot.h"
#include "engine/animation/Skeleton.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Input.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "minigame/chapters/ChapterFiles.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/chapters/GameModeManager.h"
#include "minigame/chapters/PlotScene.h"
#include "minigame/chapters/PlotSceneTopView.h"
#include "minigame/handgames/HandGames.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "story/CGVideoManager.h"
#include "story/NpcManager.h"
#include "testing/ChapterPlayer.h"
#include "testing/GameTest.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

// The tests complete these paths themselves: kTickets takes a node's id, as in Node1301, kOption
// the place of an option from 1, and kCell the place of a chapter from 0.
const std::string kTickets = "UINode/IndicatorNode/Node", kControls = "UINode/SafeArea/";
const std::string kOption = kControls + "Selection/Question/SelectGroup/Option";
const std::string kCell = "Root/MiniGame/List/Viewport/Content/ChapterItem";
const std::string kHomeButton = "Root/BottomGroup/Middle/MiniGame";
constexpr int kLamp = 1301, kCurtain = 1302, kEntrance = 1304, kRoof = 1401;
// After 4 finished nodes the entrance is the next to be paid. After 6 the first chapter is
// complete, so kFirstChapter - 1 leaves just its last node to play.
constexpr int kBeforeTheEntrance = 4, kFirstChapter = 6;  // finished nodes

// Puts a settled player at a chosen number of finished nodes and plays on by taps. Enter is the
// usual way in: it comes home, opens the list and enters the chapter that can be played.
// IsFinished and Milly go through the current scene without asking whether there is one, so they
// may only be called while a stage exists.
struct Chapters : GameTest {
  static PlotSys& Plot() { return PlotSys::Instance(); }
  static int Has(int id) { return UserData::Instance().GetRes(id); }
  static int Coins() { return Has(ResourceId::Coin); }
  static int PriceOf(int nodeId) { return Plot().GetNeedColver(*Plot().GetNodeInfo(nodeId)); }
  static bool IsFinished(int nodeId) { return Plot().Scene()->Context().record->finishNodes.Contains(nodeId); }
  static Skeleton& Milly() { return *Plot().Scene()->GetNode()->GetBelow<Skeleton>(); }
  // Asks for all that a chapter takes from home and must give back: the camera, the village's
  // updates, the bottom bar and the touches. The whole list of active cameras is compared, so a
  // stage's camera that still runs beside the village's makes this false.
  static bool IsHomeOnShow() {
    return !Plot().InPlotScene() && Camera::Active() == std::vector{DecoSceneRoot::Instance().mSceneCamera.get()} &&
           DecoManager::Instance().EnableUpdate && AnimControlManager::Instance().IsShow(AnimKey::Main_Bottom) &&
           !InputBlock::Any();
  }

  // What is heard of all that loops.
  static std::string Music() {
    // The names are strung together, so two tracks at once give a text that equals neither name,
    // and silence gives an empty one. A test that expects "bgm_home" thus also proves that nothing
    // else loops.
    std::string heard;
    for (auto* source : Audio::AudioManager::Instance().GetNode()->AllBelow<AudioSource>())
      if (source->loop && source->Playing()) heard += source->clip->name;
    return heard;
  }

  bool Reaches(const std::string& path) const { return Pointer::Reaches(Find(path)); }
  std::string TextAt(const std::string& path) const { return Find(path)->Get<Text>()->text; }
  std::string TicketOf(int nodeId) const { return kTickets + std::to_string(nodeId); }
  // As soon as a finger can.
  void Tap(const std::string& path) {
    // When the wait runs out, the assertion leaves only this helper. The test goes on without the
    // press and fails again at whatever it expects next, so the first message with a path is the
    // one to read.
    ASSERT_TRUE(PassUntil([&] { return !InputBlock::Any() && Reaches(path); })) << path;
    Pass(0.5);
    Press(path);
  }

  void ComeHome(int finishedNodes, int coins) {
    ChapterPlayer::Settle(finishedNodes);
    // Set before home opens, so that the buttons and lists there meet exactly this sum from their
    // first moment.
    UserData::Instance().SetRes(ResourceId::Coin, coins, {});
    GoHome();
  }
  void OpenList() {
    Press(kHomeButton);
    Pass(0.6);
  }
  void EnterFromList() {
    // The list must be open. The cell is found by the index of the chapter that can be played, so
    // after the first chapter this taps the second cell without the test naming it.
    Tap(Format("{0}{1}/PlayGroup/ButtonOk", {kCell, Plot().GetCanPlayChapterIndex()}));
    ASSERT_TRUE(PassUntil([] { return Plot().InPlotScene() && !InputBlock::Any(); }));
    Pass(0.5);
  }
  void Enter(int finishedNodes, int coins) {
    ComeHome(finishedNodes, coins);
    OpenList();
    EnterFromList();
  }
  bool PlaysUntil(const Callback<bool()>& isDone) {
    // Gives up after 600 turns that wait up to 0.3 seconds each, about 180 seconds of waiting in
    // the game. Act is left out while touches are blocked, but the time still passes, so films and
    // transitions can run out by themselves.
    for (int turn = 0; turn < 600 && !isDone(); ++turn) {
      if (!InputBlock::Any()) ChapterPlayer::Act();
      PassUntil(isDone, 0.3);
    }
    return isDone();
  }

  // Columns of one row of the shipped tables, from the next start on.
  void Change(std::string_view table, int id, std::string_view columns) {
    // Rewrites the whole document with one row altered. An id that no row has changes nothing and
    // raises no error, so a misspelt id shows only in what the test expects later. A test with
    // several changes calls this once for each, and each call must load what the one before has
    // written, or only the last would remain.
    constexpr std::string_view kDocument = "configs/minigame/minigameconfig";
    auto document = Json::Parse(LoadAsset<TextAsset>(kDocument)->text);
    Json::List rows;
    for (auto row : document[table].Elements()) {
      const auto changes = Json::Parse(columns);
      for (auto& [column, value] : changes.Members())
        if (row["Id"].Get<int>() == id) row.Set(column, value);
      rows.push_back(row);
    }
    document.Set(table, rows);
    Write(kDocument, document.Write());
  }
};

// --- Who has them ---

TEST_F(NewcomerTest, ANewSaveGetsTheChaptersAndTheirCoinsOnce) {
  // This further start is the point of the test: if the coins were given at each start, the count
  // would now be above InitChapterCoin.
  Restart();
  EXPECT_EQ(GameModeManager::Instance().GetGameMode(), GameMode::MiniAndMerge);
  EXPECT_EQ(GameModeManager::Instance().GetCurrenGameMode(), CurrentGameMode::Deco);
  EXPECT_EQ(PlotSys::Instance().GetCostItemCount(), GlobalConfigManager::Instance().GetNumValue("InitChapterCoin"));
}

TEST_F(Chapters, ASaveThatHasBeenHomeNeverSeesThem) {
  // Enough for the first node, so the chapters stay hidden for the sake of the save and not for
  // want of coins. The switch to MiniGame that follows has to be refused, which the two saved
  // values of 1 show.
  UserData::Instance().SetRes(ResourceId::Coin, PriceOf(kLamp), {});
  GoHome();
  GameModeManager::Instance().SetCurrentGameMode(CurrentGameMode::MiniGame);
  EXPECT_EQ(Saved("StorageGlobal.gameMode").Get<int>(), 1);
  EXPECT_EQ(Saved("StorageGlobal.currentGameMode").Get<int>(), 1);
  EXPECT_FALSE(Find(kHomeButton)->Active());
  EXPECT_FALSE(DecoManager::Instance().CanBuyOrGet_Mini());
  Open(UINameConst::UIPopupTask, {true});
  EXPECT_TRUE(Find("Root/List")->Active());
}

TEST_F(Chapters, TheStartFilmPlaysUntilItHasBeenSeenToItsEnd) {
  // The start film is optional, so the test lays another film's template under its name and
  // doesn't depend on what is shipped.
  Provide(ChapterIds::kStartFilm, LoadAsset<NodeTemplate>("CG/UICGVideo"));
  ChapterPlayer::Settle();
  const auto isPlaying = [] { return CGVideoManager::Instance().IsVideoPlaying(); };
  // Each call ends the running app and starts it anew. The first film is cut off by the second
  // call, so it has to play again. The second one runs to its end, and the third start then waits
  // 8 seconds for a film that must not come.
  const auto startsWithFilm = [&] {
    End();
    Launch();
    return PassUntil(isPlaying, 8);
  };
  ASSERT_TRUE(startsWithFilm());
  EXPECT_TRUE(InputBlock::Any());
  ASSERT_TRUE(startsWithFilm()) << "it was cut short";
  EXPECT_TRUE(PassUntil([&] { return !isPlaying() && !InputBlock::Any(); }, 30));
  EXPECT_FALSE(startsWithFilm());
}

TEST_F(Chapters, TheButtonAtHomeTellsOfAllThatWaitsBehindIt) {
  // The test writes straight to the storage, so the button gets a little over a second to take
  // notice before it is read. The result joins the count and the red point: "1/6 !" is one node of
  // six with the point lit.
  const auto shown = [this] {
    Pass(1.1);
    return TextAt(kHomeButton + "/Slider/Text") + (Find(kHomeButton + "/RedPoint")->Active() ? " !" : "");
  };
  ComeHome(1, 0);
  EXPECT_EQ(shown(), "1/6");
  auto& chapter = *Plot().GetPlotChapterStorage(1);
  // The player has no coins here, so the red point can only come from the node that is paid but
  // not yet finished.
  chapter.paidNodes.Add(kCurtain);
  EXPECT_EQ(shown(), "1/6 !") << "a game that is paid";
  ChapterPlayer::Settle(kFirstChapter);
  // All six nodes are done while both flags are down: the state of a player who left between the
  // last node and the celebration. With the flags up, the button turns to the next chapter and
  // counts from 0 again.
  chapter.isFinished = chapter.rewardClaimed = false;
  EXPECT_EQ(shown(), "6/6 !") << "the chapter's end and its reward";
  chapter.isFinished = chapter.rewardClaimed = true;
  EXPECT_EQ(shown(), "0/3") << "the next chapter";
  UserData::Instance().SetRes(ResourceId::Coin, PriceOf(kRoof), {});
  EXPECT_EQ(shown(), "0/3 !") << "and its first node";
}

TEST_F(Chapters, TheButtonForRepairsAtHomeShowsThemAlsoWhileOnlyTheTheatreCanBePaid) {
  const std::string button = "Root/BottomGroup/Middle/Decoration";
  ChapterPlayer::Settle();
  // The sum is the price of the first node, and the red points confirm where it can be spent: at
  // the theatre, not at the repairs. The repairs' button must open its own list all the same.
  UserData::Instance().SetRes(ResourceId::Coin, PriceOf(kLamp), {});
  GoHome();
  Pass(1.1);
  EXPECT_TRUE(Find(kHomeButton + "/RedPoint")->Active());
  EXPECT_FALSE(Find(button + "/RedPoint")->Active());
  Press(button);
  Pass(0.6);
  EXPECT_TRUE(Find("Root/List")->Active());
  Press("Root/List/Viewport/Content/Area0/Head/HelpButton");
  Pass(0.8);
  Press("Root/CloseButton");
  Pass(0.8);
  EXPECT_TRUE(Find("Root/List")->Active()) << "and its help leads back there";
}

// --- Openings ---

TEST_F(Chapters, AStoryIsTypedFromNearAndToldOnce) {
  Enter(0, 0);
  const auto camera = Camera::Main();
  const auto sentence = "UINode/UIASMRPlot/Root/Line/Box/ContentText";
  Tap("UINode/UIASMRPlot/Mask");
  // Tap returns right after its press, so the text is caught while it is being typed: begun, but
  // not yet at its second word. Half a second later the sentence is complete.
  const float near = camera->halfHeight;
  EXPECT_TRUE(TextAt(sentence).starts_with("A") && !TextAt(sentence).starts_with("A mouse")) << TextAt(sentence);
  Pass(0.5);
  EXPECT_EQ(TextAt(sentence), "A mouse with a theatre?");
  Tap("UINode/UIASMRPlot/Root/SkipButton");
  Tap(kControls + "BackButton");  // which is there for who can't pay
  // The story is watched from closer up. Once it is skipped, half the height of the view has grown
  // by 0.5.
  EXPECT_FLOAT_EQ(camera->halfHeight, near + 0.5f);

  // On the second visit nothing is tapped away. The ticket can be reached as soon as the stage is
  // open, which it couldn't be if the story were told again.
  ASSERT_TRUE(PassUntil(&IsHomeOnShow));
  OpenList();
  EnterFromList();
  EXPECT_TRUE(Reaches(TicketOf(kLamp)));
}

TEST_F(Chapters, AnOpeningWithAFigureOfItsOwnGivesWayToTheCharacterAtTheHelp) {
  Change("chapter", 2, R"({"IsStartPlot": true})");
  Provide("MiniGame/MiniGame/PlotScene/Chapter2Node/Chapter2_Plot",
          LoadAsset<NodeTemplate>("MiniGame/MiniGame/PlotScene/Prefabs/Milly"));
  Restart();
  Enter(kFirstChapter, 0);
  // Held as a Ref so that the test can ask at its end whether the figure still exists. It tests
  // false once the call for help has been answered and the figure removed, and from then on the
  // character herself is running.
  const Ref<Skeleton> standIn = Plot().Scene()->GetNode()->AllBelow<Skeleton>(false).at(0);
  EXPECT_EQ(standIn->Current()->name, "rain");
  EXPECT_FALSE(Milly().Running());
  Tap(kControls + "HelpButton");
  Pass(1);
  EXPECT_TRUE(!standIn && Milly().Running());
}

// --- Nodes ---

TEST_F(Chapters, ANodeIsPaidMendsItsPlaceAndOffersTheNext) {
  Change("node", kLamp, R"({"NeedCloverV3": 30, "RewardId": 101, "RewardCount": 7})");
  Restart();
  Enter(0, 100);
  Tap("UINode/UIASMRPlot/Root/SkipButton");
  const int diamonds = Has(ResourceId::Diamond);
  const auto count = kControls + "TopBar/CloverWidget/CountText";
  Tap(TicketOf(kLamp));
  // The price is taken at the tap, 100 - 30 = 70, and the reward is booked with it. What follows
  // is only show: the counter runs down later, and the reward's popup must not add the 7 diamonds
  // a second time.
  EXPECT_EQ(Coins(), 70);
  EXPECT_EQ(Has(ResourceId::Diamond), diamonds + 7) << "before anything shows it";
  Pass(0.4);
  // Compared as texts, which works for numbers of two digits. An untouched "100" sorts before "70"
  // and fails, so this also proves that the counter has started, while "70" itself would mean that
  // it had jumped to its end.
  EXPECT_TRUE(TextAt(count) > "70" && TextAt(count) <= "99") << TextAt(count);
  Pass(0.7);
  EXPECT_EQ(TextAt(count), "70");

  ASSERT_TRUE(PassUntil([&] { return Shows(UINameConst::UIPopupReward); }));
  EXPECT_TRUE(Plot().Scene()->Find("EnvNodes/Node1301/Chapter_Node1301_New"));
  EXPECT_FALSE(Plot().Scene()->Find("EnvNodes/Node1301/Chapter_Node1301"));
  // One node of six is 0.944 / 6 + 0.03, about 0.187, where a plain share would be 0.167. All six
  // would give 0.974.
  EXPECT_FLOAT_EQ(Find(kControls + "TopBar/ProgressBar/Slider")->Get<Slider>()->value, 0.944f / 6 + 0.03f);
  EXPECT_FALSE(Reaches(TicketOf(kCurtain)));
  EXPECT_TRUE(AnimControlManager::Instance().IsShow(AnimKey::Main_ResBar)) << "for the reward to land in";
  ASSERT_TRUE(PlaysUntil([&] { return Reaches(TicketOf(kCurtain)); }));
  EXPECT_FALSE(AnimControlManager::Instance().IsShow(AnimKey::Main_ResBar));
  EXPECT_EQ(Has(ResourceId::Diamond), diamonds + 7);
  EXPECT_FALSE(Find(TicketOf(kLamp))->Active());
}

TEST_F(Chapters, WithoutTheCoinsNothingIsBoughtAndThePopupLeadsToTheBoard) {
  // The 14 coins have to stay below the entrance's price in the shipped table, or the tap would
  // buy the node and no popup would lead to the board.
  Enter(kBeforeTheEntrance, 14);
  Tap(TicketOf(kEntrance));
  EXPECT_EQ(Coins(), 14);
  EXPECT_FALSE(Plot().CanGoOn());
  EXPECT_TRUE(Find("Root/WindowsGroup/MiddleGroup/Role/Coin")->Active());
  Tap("Root/WindowsGroup/ButtonStart");
  Pass(3);
  EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), StatusType::Game);
  EXPECT_FALSE(Plot().InPlotScene() || AnimControlManager::Instance().IsShow(AnimKey::Main_Bottom));
  // On the board neither the stage's camera nor the village's may be left running. The way home
  // from there has to bring the village's back.
  EXPECT_TRUE(Camera::Active().empty());
  GoHome();
  EXPECT_TRUE(IsHomeOnShow());
}

TEST_F(Chapters, AGameThatIsQuitOrKilledIsNotPaidAgain) {
  // Two coins remain after the payment. The game is then left twice, first by quitting and then by
  // a kill, and begun again each time from its ticket. A second payment would show in the final
  // count of 2.
  Enter(1, PriceOf(kCurtain) + 2);
  Tap(TicketOf(kCurtain));
  ASSERT_TRUE(PassUntil([&] { return Shows(UINameConst::UIASMRLevel); }));
  Pass(2);
  EXPECT_EQ(Camera::Active().size(), 1u);
  HandGames::AskToQuit();
  Tap("Root/ButtonGroup/ButtonNew");
  Tap(TicketOf(kCurtain) + "/UpGroup/Float/HelpBar");
  ASSERT_TRUE(PassUntil(&HandGames::IsPlaying));

  Kill();
  GoHome();
  OpenList();
  EnterFromList();
  EXPECT_TRUE(PlaysUntil([] { return IsFinished(kCurtain); }));
  EXPECT_EQ(Coins(), 2);
  EXPECT_EQ(Milly().skin, "curtain");
}

TEST_F(Chapters, AWrongOptionAsksAgainAndTheRightOneFinishesTheNode) {
  // The order puts option 2 in the first place, option 3 in the second and option 1 in the third.
  // The right answer is option 1, so the test's tap on place 1 is wrong and the one on place 3 is
  // right.
  Change("selectnodeinfo", kEntrance, R"({"OptionOrder": [2, 3, 1], "CorrectOption": 1})");
  Restart();
  Enter(kBeforeTheEntrance, 100);
  Tap(TicketOf(kEntrance));
  Tap(kOption + "1");
  // This would be the right answer, but the first choice is still being shown, so it must be
  // ignored. Milly plays the wrong option's "enter", and the node is still open after the retry.
  Press(kOption + "3");  // while the first is lit
  Pass(0.2);
  EXPECT_EQ(Milly().Current()->name, "enter");
  Tap(kControls + "Selection/TryAgainGroup/TryAgainButton");
  EXPECT_EQ(Milly().Current()->name, "dress");
  EXPECT_FALSE(IsFinished(kEntrance));
  Tap(kOption + "3");
  EXPECT_TRUE(PassUntil([] { return IsFinished(kEntrance); }));
  EXPECT_TRUE(PlaysUntil(&IsHomeOnShow)) << "the fifth node of the first chapter leads home";
}

TEST_F(Chapters, TwoTapsOnSkipChooseTheRightOption) {
  Enter(kBeforeTheEntrance, 100);
  Tap(TicketOf(kEntrance));
  Tap(kControls + "Selection/Skip1Button");
  // Four seconds without a finish show that the first button alone chooses nothing. It takes the
  // second one to answer the question.
  EXPECT_FALSE(PassUntil([] { return IsFinished(kEntrance); }, 4));
  Tap(kControls + "Selection/Skip2Button");
  EXPECT_TRUE(PassUntil([] { return IsFinished(kEntrance); }));
}

TEST_F(Chapters, ANodeWhoseContentIsMissingCostsItselfAndNeverTheTouches) {
  // Many rows are damaged at once, each in its own way: a NodeType of 7 for 1301, for instance,
  // and neither animations nor sounds for the entrance's options. Two templates are replaced by
  // nullptr as well. The chapter must still be playable from its first node to its last.
  Change("chapter", 1, R"({"DecoNodeIds": [1301, 1302, 1303, 9999, 1306, 1304, 1305]})");
  Change("node", 1301, R"({"NodeType": 7})");
  Change("node", 1302, R"({"ASMRLevelId": 5})");
  Change("node", 1303, R"({"NodeType": 2})");
  Change("node", 1306, R"({"NodeType": 3})");
  Change("node", 1305, R"({"NodeType": 0, "AnimationName": "none"})");
  Change("selectnodeinfo", kEntrance, R"({"OptionAnimtion": [], "SelectAudio": []})");
  Provide("MiniGame/MiniGame/PlotScene/Chapter1Node/Chapter_Node1301", nullptr);
  Provide(UINameConst::UIMiniGameLoading, nullptr);
  const LogRecorder log;
  Restart();
  ComeHome(0, 100);
  for (int visit = 0; visit < 3; ++visit) {  // the third and the fifth of the list lead home
    // The way home may end with the list already open, as it does after a chapter's end. Pressing
    // the button behind it is then left out.
    if (!Shows(UINameConst::UIPopupTask)) OpenList();
    EnterFromList();
    ASSERT_TRUE(PlaysUntil(&IsHomeOnShow)) << visit;
    Pass(1);
    EXPECT_EQ(Music(), "bgm_home") << visit;
  }
  // The first chapter counts as finished in spite of all the damage, since the next one is on
  // offer.
  EXPECT_TRUE(Plot().HasNewChapter());
}

// --- The end of a chapter, and the list ---

TEST_F(Chapters, TheLastNodeLeadsThroughStoryStarsAndRewardToTheNextChapter) {
  // The second reward has a count of 0. It must neither be given nor keep the third from being
  // paid, hence the checks for 5 of the first and 3 of the last.
  Change("chapter", 1, R"({"RewardId": [101, 201, 103], "RewardCnt": [5, 0, 3]})");
  Restart();
  Enter(kFirstChapter - 1, 100);
  const int diamonds = Has(ResourceId::Diamond), rareCoins = Has(ResourceId::RareDecoCoin);
  ASSERT_TRUE(PlaysUntil([&] { return Shows(UINameConst::UIChapterFinish); }));
  EXPECT_EQ(Saved("StoragePlot.plotStorage.1.finishPlot").Write(), "[1,2]");
  // A tap fills the stars up to its own place and empties those behind it, so the later tap on the
  // first star lowers the rating from three to one.
  for (auto [tapped, filled] : {std::pair{"3", "***.."}, {"1", "*...."}}) {
    Tap(std::string("Root/StarGroup/Star") + tapped);
    std::string stars;
    for (auto* star : Find("Root/StarGroup")->Children()) stars += star->Find("FG")->Active() ? '*' : '.';
    EXPECT_EQ(stars, filled);
  }

  ASSERT_TRUE(PlaysUntil([&] { return Shows(UINameConst::UIPopupTask); }));
  EXPECT_TRUE(IsHomeOnShow());
  // By now the reward has been claimed on the way home, so another claim is refused and the sums
  // below hold a single payment.
  EXPECT_FALSE(Plot().CheckAndClaimChapterReward({}));
  EXPECT_EQ(Has(ResourceId::Diamond), diamonds + 5);
  EXPECT_EQ(Has(ResourceId::RareDecoCoin), rareCoins + 3);
  EXPECT_TRUE(Find(kCell + "0/ClearedTagGroup")->Active());
  // The two waits fence in the moment at which the next chapter's lock opens: it is still there
  // after 1.7 seconds and gone 0.2 seconds later.
  Pass(1.7);
  EXPECT_TRUE(Find(kCell + "1/LockGroup")->Active());
  Pass(0.2);
  EXPECT_FALSE(Find(kCell + "1/LockGroup")->Active());
  EXPECT_TRUE(Reaches(kCell + "1/PlayGroup/ButtonOk"));
}

TEST_F(Chapters, WrenCarriesHerSuitcaseUntilTheFirstChapterIsFinished) {
  const auto wren = [] {
    return NpcManager::Instance().GetNpc(NpcType::Chief)->GetNode()->Find("Body")->Get<SpriteRenderer>()->sprite->name;
  };
  EXPECT_EQ(wren(), "wren_figure") << "a save without chapters";
  ChapterPlayer::Settle(kFirstChapter - 1);
  // The figure is set up anew from the changed save. At the end of the test it has to change
  // without a restart, as soon as the chapter is finished.
  Restart();
  EXPECT_EQ(wren(), "wren_arriving");
  Enter(kFirstChapter - 1, 100);
  ASSERT_TRUE(PlaysUntil([&] { return Shows(UINameConst::UIChapterFinish); }));
  EXPECT_EQ(wren(), "wren_figure");
}

TEST_F(Chapters, AChapterThatWasClosedAtItsEndIsStillCelebratedAndPaid) {
  Enter(kFirstChapter - 1, 100);
  const int diamonds = Has(ResourceId::Diamond);
  // The first restart comes when the sixth node is saved but the celebration hasn't been seen, the
  // second while the celebration is on the screen. Neither may lose the reward or pay it twice.
  ASSERT_TRUE(PlaysUntil([] { return Plot().GetChapterFinishNodeCount(1) == kFirstChapter; }));
  Restart();
  GoHome();
  OpenList();
  EnterFromList();
  ASSERT_TRUE(PassUntil([&] { return Shows(UINameConst::UIChapterFinish); }));

  Restart();
  GoHome();
  OpenList();
  Tap(kCell + "0/PlayGroup/ButtonOk");
  Pass(1);
  // At most 20 taps on the middle of the screen, each followed by up to a second, carry the player
  // through whatever waits for a finger until the list opens.
  for (int tap = 0; tap < 20 && !Shows(UINameConst::UIPopupTask); ++tap) {
    Press("384,700");
    PassUntil([&] { return Shows(UINameConst::UIPopupTask); }, 1);
  }
  EXPECT_TRUE(Shows(UINameConst::UIPopupTask) && Plot().HasNewChapter() && IsHomeOnShow());
  EXPECT_EQ(Has(ResourceId::Diamond), diamonds + Plot().GetChapter(1)->RewardCnt[1]);
}

TEST_F(Chapters, AChaptersRewardIsPaidOnceThoughTheGameIsKilledWhileItShows) {
  Enter(kFirstChapter - 1, 100);
  const int diamonds = Has(ResourceId::Diamond);
  ASSERT_TRUE(PlaysUntil([&] { return Shows(UINameConst::UIPopupReward); }));
  // The reward is on the screen but nobody has closed it when the app dies. It must have been
  // saved before it was shown: the list then calls the chapter cleared, and the diamonds have come
  // exactly once.
  Pass(1.1);
  Kill();
  GoHome();
  OpenList();
  EXPECT_TRUE(Find(kCell + "0/ClearedTagGroup")->Active());
  EXPECT_EQ(Has(ResourceId::Diamond), diamonds + Plot().GetChapter(1)->RewardCnt[1]);
}

TEST_F(Chapters, TheSecondChapterCallsForHelpOnceAndIsTheLast) {
  const LogRecorder log;
  Enter(kFirstChapter, 1000);
  // With 1000 coins the price is no obstacle, so the ticket stays out of reach only because the
  // call for help is unanswered. On the second visit ticket and extra level are there within a
  // second, without that call.
  EXPECT_FALSE(PassUntil([&] { return Reaches(TicketOf(kRoof)); }, 6));
  Tap(kControls + "HelpButton");
  Tap(kControls + "BackButton");
  ASSERT_TRUE(PassUntil(&IsHomeOnShow));
  OpenList();
  EnterFromList();
  EXPECT_TRUE(PassUntil([&] { return Reaches(TicketOf(kRoof)) && Reaches(kControls + "ExtraLevelButton"); }, 1));

  ASSERT_TRUE(PlaysUntil([&] { return Shows(UINameConst::UIPopupTask); }));
  Pass(1);
  EXPECT_EQ(Saved("StoragePlot.plotStorage.2.finishPlot").Write(), "[3,4]");
  EXPECT_TRUE(Reaches(kCell + "2"));
  EXPECT_EQ(TextAt(kCell + "2/TitleGroup/TextName"), "Coming soon");
  // No chapter is left to play, so the button at home goes away, while the list still ends with a
  // cell that promises more.
  EXPECT_FALSE(Find(kHomeButton)->Active());
  EXPECT_EQ(log.errors, 0) << log.lines;
}

TEST_F(Chapters, ALockedChapterDoesNotOpen) {
  ComeHome(0, 100);
  OpenList();
  // Clicks the button itself, since Tap would wait for a finger to reach it. The refusal must
  // therefore come from the chapter's state and not from something that lies over the cell.
  Find(kCell + "1")->Get<Button>()->Click();
  Pass(2);
  EXPECT_TRUE(Shows(UINameConst::UIPopupTask) && !Plot().InPlotScene());
  EXPECT_TRUE(Plot().IsFirstChapter());
}

TEST_F(Chapters, TheBoardsListShowsTheChaptersWhenOnlyTheyCanBePaidAndLeadsOntoTheStage) {
  ChapterPlayer::Settle();
  // With 1000 coins the repairs can be paid too, and the list opens on them. With just the price
  // of the lamp only the theatre is left to spend it on, and the same list opens on the chapters.
  UserData::Instance().SetRes(ResourceId::Coin, 1000, {});
  Open(UINameConst::UIPopupTask);
  EXPECT_TRUE(Find("Root/List")->Active());
  UIManager::Instance().CloseWindow(UINameConst::UIPopupTask, true);

  UserData::Instance().SetRes(ResourceId::Coin, PriceOf(kLamp), {});
  bool hasPopped = false;
  Open(UINameConst::UIPopupTask);
  EnterFromList();
  // While the stage is on show, popups that would otherwise come up at home must hold back, so the
  // callback may not have run after three seconds.
  AutoPopUIManager::Instance().PopCustomUI([&] { hasPopped = true; }, {});
  Pass(3);
  EXPECT_TRUE(SceneFsm::Instance().IsInSceneHome() && Plot().Scene()->IsOnShow());
  EXPECT_EQ(Camera::Active().size(), 1u);
  EXPECT_FALSE(DecoManager::Instance().EnableUpdate || hasPopped);
  for (auto bar : {AnimKey::Main_Bottom, AnimKey::Main_ResBar})
    EXPECT_FALSE(AnimControlManager::Instance().IsShow(bar));
  EXPECT_TRUE(PlaysUntil([] { return IsFinished(kLamp); }));
}

// --- Downloads ---

struct ChapterDownloads : Chapters {
  // Must stay above the server, which is built from it: members are initialised in the order in
  // which they are declared.
  const std::string folder = Files::DataFolder() + "/server";
  const FolderServer server{folder};
  std::string bundle;

  // The server has a newer one, but doesn't hand it out yet.
  void Outdate(const AssetGroup& group) {
    bundle = group.resPath;
    Device::Get().reachability = Reachability::Local;
    ConfigurationController::Instance().Res_Server_URL_Beta = server.url;
    auto& versions = VersionManager::Instance();
    // The remote version is copied while both are still equal. Only then does the local hash
    // become "old", so the two differ in this one bundle and it counts as missing.
    versions.SetRemoteVersion(versions.GetLocalVersion()->Clone());
    auto& bundles = versions.GetLocalVersion()->ResGroups[group.groupName];
    // The group is copied before it is altered, so that another holder of the same pointer keeps
    // the real hash. If the remote version shared the altered one, there would be nothing to
    // download.
    bundles = std::make_shared<VersionItemInfo>(*bundles);
    bundles->AssetBundles.at(bundle).HashString = "old";
  }
  // Call it after Outdate, which sets the bundle and the remote version that make up the path.
  // Until then the server answers without the file, and the download fails.
  void Serve() const {
    auto& versions = VersionManager::Instance();
    FilePathTools::CopyFile(versions.GetBundleFile(bundle),
                            folder + "/android/" + versions.GetRemoteVersion()->Version + "/" + bundle);
  }
  bool Await(const Callback<bool()>& condition) {
    // Downloads need real time, so each step of 2 milliseconds in the game is matched by a sleep
    // of the same length. The limit of 30,000 steps is 60 seconds.
    for (int i = 0; i < 30'000 && !condition(); ++i) {
      Engine::Step(0.002);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return condition();
  }
  void CloseNotice() {
    ASSERT_TRUE(Await([&] { return Shows(UINameConst::UINotice); }));
    Tap("Root/ButtonGroup/ButtonNew");
    Pass(1);
  }
};

TEST_F(ChapterDownloads, AChapterIsFetchedByItsCellAndEnteredByTheNextTap) {
  ComeHome(kFirstChapter, 0);
  // The front of the list is the chapter's own prefab bundle. The first tap fails to fetch it, and
  // that must change neither the current chapter nor the game mode.
  Outdate(ChapterFiles::GetDownloadAssetGroups(*Plot().GetChapter(2)).front());
  OpenList();
  const auto button = kCell + "1/PlayGroup/ButtonOk";
  Tap(button);
  CloseNotice();
  EXPECT_EQ(TextAt(button + "/Text"), "Download");
  EXPECT_TRUE(Plot().IsFirstChapter());
  EXPECT_EQ(GameModeManager::Instance().GetCurrenGameMode(), CurrentGameMode::Deco);

  Serve();
  Press(button);
  ASSERT_TRUE(Await([&] { return TextAt(button + "/Text") == "Help Milly"; }));
  // A finished download only changes the button's text. Two seconds pass without the stage
  // opening, and it takes another tap to enter.
  EXPECT_FALSE(PassUntil([] { return Plot().InPlotScene(); }, 2));
  EnterFromList();
}

TEST_F(ChapterDownloads, AGameIsFetchedByItsTicketBeforeItCostsAnything) {
  Enter(1, 100);
  // The node's id is passed as the level's id, so the shipped row has to use the same number for
  // both.
  Outdate(HandGames::GetDownloadAssetGroups(kCurtain).front());
  Tap(TicketOf(kCurtain));
  CloseNotice();
  EXPECT_TRUE(Find(TicketOf(kCurtain) + "/UpGroup/Float/DownloadBar")->Active());
  Serve();
  Press(TicketOf(kCurtain));
  ASSERT_TRUE(Await([&] { return Find(TicketOf(kCurtain) + "/UpGroup/Float/Bar")->Active(); }));
  // Neither the failed download nor the successful one has touched the coins. The next tap pays
  // and starts the game.
  EXPECT_EQ(Coins(), 100);
  Pass(1);
  Tap(TicketOf(kCurtain));
  EXPECT_TRUE(PassUntil(&HandGames::IsPlaying));
}

// --- The screen ---

TEST(ChapterCamera, ShowsMoreOfTheStageOnANarrowScreenAndNoLessOnAWideOne) {
  struct Case {
    int id, type;
    Vec2 screen;
    float size;
  };
  // The first row keeps half a width of 3.84 in view: 3.84 * 2340 / 1080 = 8.32. On the two wider
  // screens that width needs less height, so the size stays at 7.2. The last two rows are chapters
  // of type 2, the sixth being one of the tall ones.
  for (auto& [id, type, screen, size] : {Case{1, 1, {1080, 2340}, 8.32f},
                                         {1, 1, {1536, 2048}, 7.2f},
                                         {1, 1, {1920, 1080}, 7.2f},
                                         {2, 2, {1536, 2048}, 8.315f},
                                         {6, 2, {1536, 2048}, 10.9f}}) {
    MiniGame::Chapter chapter;
    chapter.ChapterId = id;
    chapter.ChapterType = type;
    EXPECT_NEAR(PlotScene::GetCameraOrthographicSize(chapter, screen), size, 0.001) << id << " at " << screen.x;
  }
}

TEST_F(Chapters, TheVillageIsFoundAsItWasWhateverTheWindowDidMeanwhile) {
  ComeHome(kBeforeTheEntrance, 0);
  const auto camera = DecoSceneRoot::Instance().mSceneCamera;
  const auto place = camera->GetNode()->Position();
  const float size = camera->halfHeight;
  OpenList();
  EnterFromList();
  // The window grows wide, then tall, and a finger drags across the stage. All of it happens while
  // the village is hidden, so its camera must neither follow the drag nor keep a size worked out
  // for the other window.
  SetScreen({2560, 1080});
  EXPECT_TRUE(Reaches(TicketOf(kEntrance)));
  SetScreen({768, 1365});
  Drag("100,500", "600,900");
  Tap(kControls + "BackButton");
  ASSERT_TRUE(PassUntil(&IsHomeOnShow));
  EXPECT_LT((camera->GetNode()->Position() - place).Length(), 0.01);
  EXPECT_FLOAT_EQ(camera->halfHeight, size);
}

TEST_F(Chapters, APanelOfTheVillageThatAQuickFingerHasOpenedStaysInTheVillage) {
  ComeHome(kBeforeTheEntrance, 100);
  // Read before the first press, because the panel that it opens may cover or move the button. The
  // second press then goes to the place itself, in the same moment, before the panel has settled.
  const auto theatre = At(kHomeButton);
  Press("WorldUI/Bubble101001");
  Pointer::Press(theatre);
  Pass(0.8);
  EnterFromList();
  EXPECT_FALSE(Find("Root/Views/UIDecorationMain/RenovationTask")->Active());
  Tap(kControls + "BackButton");
  EXPECT_TRUE(PassUntil(&IsHomeOnShow));
}

TEST_F(Chapters, TheStageIsSilentAndItsHandGamesBringTheirOwnMusic) {
  Enter(1, 100);
  EXPECT_EQ(Music(), "");
  // The same game is quit once and won once, since both ways out have to stop its track. The
  // second round starts from the same ticket, as quitting doesn't finish the node.
  for (const bool isWon : {false, true}) {
    Tap(TicketOf(kCurtain));
    ASSERT_TRUE(PassUntil([&] { return Shows(UINameConst::UIASMRLevel); }));
    Pass(1);
    EXPECT_EQ(Music(), "asmr_bgm");
    if (!isWon) {
      HandGames::AskToQuit();
      Tap("Root/ButtonGroup/ButtonNew");
    }
    ASSERT_TRUE(PlaysUntil([] { return !HandGames::IsPlaying(); }));
    Pass(0.1);
    EXPECT_EQ(Music(), "") << isWon;
  }
  ASSERT_TRUE(PlaysUntil(&IsHomeOnShow)) << "the third node of the first chapter leads home";
  EXPECT_EQ(Music(), "bgm_home");

  OpenList();
  EnterFromList();
  EXPECT_EQ(Music(), "");
  GoToBoard();
  Pass(1.1);
  EXPECT_EQ(Music(), "bgm_merge");
}

TEST_F(Chapters, AReturnToLoginTakesStageAndGameAway) {
  Enter(1, 100);
  Tap(TicketOf(kCurtain));
  ASSERT_TRUE(PassUntil([&] { return Shows(UINameConst::UIASMRLevel); }));
  // Called in the middle of a hand game, so three things have to go at once: the game, the stage
  // beneath it and the stage's controls. Anything left over would show up after the next login,
  // which the test therefore goes through.
  SceneFsm::Instance().BackToLogin();
  Pass(2);
  EXPECT_FALSE(Audio::AudioManager::Instance().AnyMusicPlaying());
  GoIn();
  GoHome();
  EXPECT_TRUE(IsHomeOnShow());
  EXPECT_FALSE(Plot().Scene() || HandGames::IsPlaying() || Engine::Find("UINode"));
  Pass(1.1);
  EXPECT_EQ(Music(), "bgm_home");
}

// --- What is shipped ---

TEST_F(Chapters, ShippedRowsNameWhatTheirScenesHave) {
  const LogRecorder log;
  ChapterPlayer::Settle();
  auto& tables = MiniGameConfigManager::Instance();
  for (auto& chapter : tables.ChapterList) {
    const auto scene = PlotScene::Create(chapter);
    auto& figure = *scene->GetNode()->GetBelow<Skeleton>();
    // Gathers the names of animations from the chapter, its nodes and their options, and holds
    // them all against the one figure of the scene. An empty name is allowed and means that the
    // row asks for none.
    std::vector<std::string> clips{chapter.OpenAnimation, chapter.OpenFinishAnimation, chapter.ChaperFinishAnimation,
                                   chapter.ChaperFinishIdleAnimation};
    for (auto* node : scene->Context().sceneNodes) {
      clips.insert(clips.end(), {node->StartAvatarAnimation, node->FinishAvatarAnimation});
      EXPECT_TRUE(figure.HasSkin(node->StartAvatarSkin) && figure.HasSkin(node->FinishAvatarSkin)) << node->Id;
      EXPECT_TRUE(Engine::Find(TicketOf(node->Id))) << node->Id;
      // A node without a row of options is passed over here, so this doesn't prove that each
      // question has its row.
      if (auto* options = tables.SelectNodeInfoList.Find(node->Id))
        clips.insert(clips.end(), options->OptionAnimtion.begin(), options->OptionAnimtion.end());
    }
    for (auto& clip : clips) EXPECT_TRUE(clip.empty() || figure.Has(clip)) << clip;
    for (auto& [group, path] : ChapterFiles::GetDownloadAssetGroups(chapter))
      EXPECT_TRUE(VersionManager::Instance().GetGroupVersion(group)->Find(path)) << path;
    for (auto* picture : {"Plot_PreView_{0}-2", "Plot_PreView_{0}-3", "ui_asmr_success_icon_{0}"})
      EXPECT_TRUE(LoadAsset<Sprite>("MiniGameAtlas/" + Format(picture, {chapter.ChapterId})));
    // Taken away before the next chapter is built, so that a search by path meets the tickets of
    // one stage only.
    scene->Remove();
  }
  EXPECT_EQ(log.errors, 0) << log.lines;
}

TEST_F(Chapters, ShippedTutorialHasEveryStepForPlayersWithChaptersToo) {
  auto& tables = GlobalConfigManager::Instance();
  for (auto& step : tables.GuideList) {
    // Two steps may lack a counterpart. Any other step added to GuideList needs a row with the
    // same id in GuideMiniGameList, or this fails and names the id.
    const bool isArrival = step.Id == 98 || step.Id == 101;  // in place of which Milly calls
    EXPECT_TRUE(isArrival || tables.GuideMiniGameList.Find(step.Id)) << step.Id << " needs \"guide+guideminigame\"";
  }
}

}  // namespace
