/*
 * Plays the decoration part of the game through touches, panels and passing time, and checks what
 * is then on the screen, in the save and under the camera. The common path is a bubble or
 * SelectNode, the price panel, the payment, the choice of a design, the confirmation, and the
 * return to the home screen. The Village fixture supplies the steps of that path, and its waits,
 * Opens and ComesToRest, stand between a press and whatever relies on its result. The managers are
 * singletons whose state outlasts a helper call, so the helpers that alter saves or tables restart
 * the game and go home again.
 */
#include "app/BackHomeControl.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "config/tables/MergeTables.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "decoration/map/DecoItemGraphic.h"
#include "decoration/world/DecoSceneRoot.h"
#include "decoration/world/NodeBubbleManager.h"
#include "decoration/world/NodeBubbles.h"
#include "decoration/world/PinchMapComponent.h"
#include "economy/AdHooks.h"
#include "economy/level/ExperenceModel.h"
#include "engine/scene/Template.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"

namespace {

// The strings are built from one another. Objects at namespace scope in one file are initialized
// in the order of their definitions, so kPanels has to stay before kChoice, and kChoice before
// kOk.
const std::string kPanels = "Root/Views/UIDecorationMain/", kChoice = kPanels + "SelectUI/SelectFurnituresGroup/";
const std::string kPay = kPanels + "RenovationTask/ButtonGroup/StartButton", kOk = kChoice + "Buttons/SureSelectButton";
const std::string kFirstRow = "Root/List/Viewport/Content/Area0/Row0/Button";
// The numeric order of the ids counts: HaveBuiltUpTo stops at the first greater id, and some tests
// take last - 1 and last + 1 as neighbours.
constexpr int kLetterbox = 101001, kBench = 101002, kSignpost = 102001;

// Googletest constructs a new fixture for each test, so every test body begins after GoHome.
struct Village : GameTest {
  Village() { GoHome(); }

  static DecoManager& Deco() { return DecoManager::Instance(); }
  // The id must exist in the tables, because the result of FindNode is dereferenced unchecked. The
  // node is looked up at each call, so no helper carries a reference across a restart.
  static DecoNode& Point(int id) { return *Deco().FindNode(id); }
  static PinchMapComponent& Map() { return *Deco().CurrentWorld()->PinchMap(); }
  static Camera& Eye() { return *DecoSceneRoot::Instance().mSceneCamera; }
  static int Has(int resource) { return UserData::Instance().GetRes(resource); }
  // GetExp counts within the current level, so a reward that crosses a level could make it fall.
  // Adding the Xp of the levels already passed gives a total that can be compared: at level 3 with
  // 5 points, after levels of 10 and 20, it is 35.
  static int EarnedExp() {
    auto& levels = ExperenceModel::Instance();
    int earned = levels.GetExp();
    for (int level = 1; level < levels.GetLevel(); ++level) earned += levels.GetCurrentLevelConfigByLevel(level)->Xp;
    return earned;
  }
  // Relies on the area having at least one point, and on GetNodesByAreaID listing them in building
  // order.
  static int LastOfCottage() { return DecorationConfigManager::Instance().GetNodesByAreaID(101).back()->Id; }
  static void SetCoins(int coins) { UserData::Instance().SetRes(ResourceId::Coin, coins, {}); }
  // The index counts from 0 and matches the number in the FurnitureItem buttons. An index beyond
  // the list throws, which fails the test.
  static int Design(int id, int index) { return Point(id).Config().ItemList.at(static_cast<std::size_t>(index)); }
  static bool IsOpen(AnimKey panel) { return AnimControlManager::Instance().IsShow(panel); }

  // Null means that there is no bubble or that it isn't active in the scene, so a false result
  // says that the player sees none.
  static Node* Bubble(int id, NodeBubbleManager::BubbleType type = NodeBubbleManager::Normal) {
    auto* bubble = NodeBubbleManager::Instance().GetBubble(type, Point(id));
    return bubble && bubble->GetNode()->ActiveInScene() ? bubble->GetNode() : nullptr;
  }
  // The items of a point that are on the screen, or in memory.
  static std::vector<int> Items(int id, bool hiddenToo = false) {
    std::vector<int> items;
    // An item without a node isn't loaded and is left out either way. With hiddenToo the inactive
    // ones count as well, which lets a test tell a hidden design from an unloaded one.
    for (auto& item : Point(id).Items())
      if (auto* node = item->GetGraphic().GetNode(); node && (hiddenToo || node->ActiveInScene()))
        items.push_back(item->Id());
    return items;
  }

  bool Opens(AnimKey panel) {
    // A shown panel isn't enough, as input may still be blocked and the next press would be lost.
    // The short pause follows a failed wait too.
    const bool opened = PassUntil([=] { return IsOpen(panel) && !InputBlock::Any(); });
    Pass(0.4);
    return opened;
  }
  // Level-up windows are answered on the way.
  bool ComesToRest() {
    // The condition also acts: on each check it closes a level-up window, which could otherwise
    // keep the home screen from coming back. Rest means that touches are taken, the main group is
    // shown and the camera has stopped focusing.
    const bool isFree = PassUntil(
        [] {
          if (UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupMergeLevelTipsShow))
            UIManager::Instance().CloseWindow(UINameConst::UIPopupMergeLevelTipsShow, true);
          return Deco().TakesTouches() && IsOpen(AnimKey::Main_Group) && !Map().IsFocusing();
        },
        30);
    Pass(0.4);  // the buttons slide in, and then the bubbles show
    return isFree;
  }
  void PayFor(int id) {
    // Exactly the price, so that a completed payment leaves 0 coins.
    SetCoins(Point(id).Price());
    Deco().SelectNode(Point(id));
    // A failed ASSERT returns from this helper only, and the test goes on. Callers therefore check
    // for themselves that the next panel opens.
    ASSERT_TRUE(Opens(AnimKey::Der_BuyNode));
    Press(kPay);
  }
  // As if they had been built on another day.
  void HaveBuiltUpTo(int last) {
    // The early break needs the ids to come in ascending order. Each point is bought, given its
    // first design and made to unlock its successors before the loop goes on to the next one.
    for (auto& [id, node] : Deco().Library().NodeLib) {
      if (id > last) break;
      node->Buy();
      node->BuyFirstItem(Design(id, 0));
      node->UnlockNextAfterFirstBuy();
    }
    // Has to precede the restart, so that the new start finds no experience within the level. The
    // level itself is left as it is.
    StorageManager::Instance().GetStorage<StorageHome>().exp = 0;
    Restart();
    GoHome();
  }
  // From now on and in every later start: pieces of the tables' text, each with what takes its place.
  void ChangeTables(std::initializer_list<std::pair<std::string_view, std::string_view>> changes) {
    constexpr std::string_view kPath = "configs/decoration/decorationconfig";
    auto tables = LoadAsset<TextAsset>(kPath)->text;
    // Replaces only the first occurrence, and a later change searches the text that the earlier
    // ones produced. If a piece isn't found, find gives npos and replace throws, so an outdated
    // piece stops the test instead of leaving the tables unchanged.
    for (auto [before, after] : changes) tables.replace(tables.find(before), before.size(), after);
    Write(kPath, tables);
    // Progress made under the old tables would otherwise be read against the new ones after the
    // restart.
    ClearStorage(StorageManager::Instance().GetStorage<StorageDecoration>());
    Restart();
    GoHome();
  }
  // A place on the screen at which the point's building is hit.
  Vec2 LookAt(int id) {
    // The returned place holds only while the camera stays where it is, so callers ask again after
    // anything that may move it.
    Deco().CurrentWorld()->Camera().LookAtSuggestNodeBySpeed(Point(id), 1);
    ComesToRest();
    Pass(0.3);
    const auto foot = Point(id).GetGraphic().GetNode()->Position();
    // Climbs from 0.3 above the foot in steps of 0.1, up to 3. The whole area is asked who is hit,
    // so a spot covered by another point is passed over.
    for (float height = 0.3f; height < 3; height += 0.1f)
      if (const auto at = Eye().ToScreen(foot + Vec3(0, height));
          Point(id).Area().GetGraphic().NodeTouchTest(at) == &Point(id))
        return at;
    throw std::runtime_error("the building can't be touched");
  }
};

TEST_F(Village, ABubbleLeadsToThePriceThenToTheDesignsAndTheRewardComesOnce) {
  const int exp = EarnedExp();
  SetCoins(Point(kLetterbox).Price());
  EXPECT_EQ(Items(kLetterbox), std::vector{Point(kLetterbox).Config().DefaultItem});
  EXPECT_FALSE(Bubble(kBench));
  Pointer::Press(Bubble(kLetterbox));
  ASSERT_TRUE(Opens(AnimKey::Der_BuyNode));
  Press(kPay);
  // A double tap. The balance held one price, so the payment must be taken once, leave 0 coins and
  // still lead to the designs.
  Press(kPay);
  EXPECT_EQ(Has(ResourceId::Coin), 0);

  ASSERT_TRUE(Opens(AnimKey::Der_Select));
  // The first choice after a payment can't be cancelled.
  EXPECT_FALSE(Find(kChoice + "Buttons/CloseSelectButton")->Active());
  EXPECT_EQ(Items(kLetterbox), std::vector{Design(kLetterbox, 0)});
  Press(kChoice + "FurnituresLayout/FurnitureItem1");
  EXPECT_EQ(Items(kLetterbox), std::vector{Design(kLetterbox, 1)});
  // A preview only hides the other design, so switching back needs no new load. After the
  // confirmation below, just the chosen one remains in memory.
  EXPECT_EQ(Items(kLetterbox, true).size(), 2u) << "the first design has left the memory";
  EXPECT_EQ(EarnedExp(), exp);
  const double chosenAt = Clock::Time();
  Press(kOk);
  // The second press must not bring the reward again; the experience is compared with exactly one
  // reward further down.
  Press(kOk);

  ASSERT_TRUE(ComesToRest());
  EXPECT_LT(Clock::Time() - chosenAt, 8.3) << "building, camera and flight, and no wait between them";
  EXPECT_EQ(Items(kLetterbox, true), std::vector{Design(kLetterbox, 1)});
  EXPECT_EQ(EarnedExp(), exp + Point(kLetterbox).Rewards().front().count);
  EXPECT_FALSE(Bubble(kLetterbox));
  EXPECT_TRUE(Pointer::Reaches(Bubble(kBench)));
}

TEST_F(Village, ARepairTakesEightSecondsInTheMeanAndPlayStaysAwayMeanwhile) {
  double waited = 0;
  // Repairs the points in the order of the table, so each row has to be available once those
  // before it are built.
  for (auto& row : DecorationConfigManager::Instance().NodesList) {
    PayFor(row.Id);
    ASSERT_TRUE(Opens(AnimKey::Der_Select));
    const double chosenAt = Clock::Time();
    Press(kOk);
    double firstSeen = 0;
    ASSERT_TRUE(PassUntil(
        [&] {
          StorageManager::Instance().GetStorage<StorageHome>().exp = 0;  // no level's window waits for an answer
          // Keeps the first moment at which the bottom group is shown, while the wait itself goes
          // on until input is free as well. The first has to come more than 5 seconds after the
          // choice, and the second gives the time that enters the mean.
          if (firstSeen == 0 && IsOpen(AnimKey::Main_Bottom)) firstSeen = Clock::Time();
          return IsOpen(AnimKey::Main_Bottom) && !InputBlock::Any();
        },
        30));
    waited += Clock::Time() - chosenAt;
    EXPECT_GT(firstSeen - chosenAt, 5) << "Play is away while the experience flies, at " << row.Id;
    ASSERT_TRUE(ComesToRest());
  }
  const double mean = waited / static_cast<double>(DecorationConfigManager::Instance().NodesList.size());
  RecordProperty("seconds", std::to_string(mean));
  EXPECT_LT(mean, 8.2);
}

TEST_F(Village, PlayIsThereForTheItemsOfALevelThatARepairBrings) {
  auto& home = StorageManager::Instance().GetStorage<StorageHome>();
  home.level = 2;  // whose gift is a box
  // One point short of the next level, so that a reward of any positive size crosses it.
  home.exp = ExperenceModel::Instance().GetCurrentLevelTotalExp() - 1;
  PayFor(kLetterbox);
  ASSERT_TRUE(Opens(AnimKey::Der_Select));
  Press(kOk);
  // Waits for the window directly, since ComesToRest would close it before the check.
  ASSERT_TRUE(PassUntil([&] { return Shows(UINameConst::UIPopupMergeLevelTipsShow); }, 30));
  EXPECT_TRUE(IsOpen(AnimKey::Main_Bottom));
}

TEST_F(Village, AGameThatDiesAfterThePaymentOrTheChoiceLosesNothingAndPaysNothingTwice) {
  const int exp = EarnedExp();
  PayFor(kLetterbox);
  // Stops the game shortly after the payment, before a design is confirmed. At the next start the
  // same bubble must lead straight to the designs, without the price panel.
  Pass(0.1);
  Kill();
  GoHome();
  Pointer::Press(Bubble(kLetterbox));
  ASSERT_TRUE(Opens(AnimKey::Der_Select));
  Press(kChoice + "FurnituresLayout/FurnitureItem2");
  Press(kOk);
  // Far less than a repair takes, so the building and the flight of the experience are cut off.
  // The choice and its reward must be in the save already.
  Pass(0.1);
  Kill();
  GoHome();
  EXPECT_EQ(Has(ResourceId::Coin), 0);
  EXPECT_EQ(EarnedExp(), exp + Point(kLetterbox).Rewards().front().count);
  EXPECT_EQ(Point(kLetterbox).CurrentItem()->Id(), Design(kLetterbox, 2));
  EXPECT_FALSE(Bubble(kLetterbox));
  EXPECT_TRUE(Bubble(kBench));
}

TEST_F(Village, OnlyAFingerThatStaysHalfASecondOnABuildingOpensItsDesignsAgain) {
  HaveBuiltUpTo(kLetterbox);
  const int exp = EarnedExp();
  const auto at = LookAt(kLetterbox);
  int arrows = 0;
  // Adds 1 for a show event and 0 for a hide event, so the sum counts how often the arrow
  // appeared.
  EventDispatcher::Instance().AddEventListener(EventEnum::SHOW_OR_HIDE_LONG_PRESS_ARROW,
                                               [&](const BaseEvent& event) { arrows += event.datas.Get<bool>(0); });
  Pointer::Press(at, 0.2);
  EXPECT_EQ(Point(kLetterbox).GetGraphic().GetNode()->Get<Animator>()->Current(), "click");
  Pointer::Press(at, 0.35);
  // A finger that strays by 20 pixels gives up its long press, even if it comes back and then
  // stays for 0.7 seconds.
  Pointer::Down(at);
  Pointer::MoveTo(at + Vec2(0, 20));
  Pointer::MoveTo(at);
  Pass(0.7);
  Pointer::Up();
  EXPECT_EQ(arrows, 1);
  EXPECT_FALSE(IsOpen(AnimKey::Der_Select));

  // Cancelling comes first because it leaves design 0 in place, which both rounds expect as the
  // current one during the preview. Confirming then changes it to design 2.
  const std::pair<const char*, int> answers[] = {{"CloseSelectButton", 0}, {"SureSelectButton", 2}};
  for (auto [button, design] : answers) {
    Pointer::Press(LookAt(kLetterbox), 0.6);
    ASSERT_TRUE(Opens(AnimKey::Der_Select));
    Press(kChoice + "FurnituresLayout/FurnitureItem2");
    EXPECT_EQ(Point(kLetterbox).CurrentItem()->Id(), Design(kLetterbox, 0));
    Press(kChoice + "Buttons/" + button);
    ASSERT_TRUE(ComesToRest());
    EXPECT_EQ(Point(kLetterbox).CurrentItem()->Id(), Design(kLetterbox, design));
    EXPECT_EQ(Items(kLetterbox), std::vector{Design(kLetterbox, design)});
  }
  // Choosing another design for a finished point brings no further experience.
  EXPECT_EQ(EarnedExp(), exp);
  // The listener refers to the local arrows, so it has to be gone before the test returns.
  EventDispatcher::Instance().ClearEvent();
}

TEST_F(Village, TheGroundStaysUnderTheFingersGlidesAfterAFlickAndEndsAtTheEdge) {
  Map().FocusTargetPosition({24, -12}, 1);
  const Vec2 from(300, 500), to(450, 640);
  // The spot of ground under the finger. If the map follows exactly, the same spot is found under
  // the place where the finger ends.
  const Vec2 held = Eye().ToWorld(from);
  Pointer::Down(from);
  Pointer::MoveTo(to, 0.2);
  Pass(0.3);
  Pointer::Up();
  Pass(0.5);
  EXPECT_LT((Eye().ToScreen(held) - to).Length(), 1) << "a finger that has rested leaves the map at rest";

  // A quick drag with no rest before the release. Pulling the ground to the left sends the camera
  // to the right, so x must keep growing after the finger is gone, and the glide must be over
  // within a second.
  Pointer::Drag(to, from, 0.1);
  const auto letGo = Map().CameraPosition();
  Pass(1);
  const auto glided = Map().CameraPosition();
  Pass(0.2);
  EXPECT_GT(glided.x, letGo.x + 1);
  EXPECT_EQ(Map().CameraPosition(), glided);

  // The middle between both fingers. They go from 100 to 150 pixels apart, which divides the
  // camera size by 1.5, and the ground at this middle must stay in place.
  const Vec2 between = Eye().ToWorld({400, 700});
  Pointer::Down(Vec2(350, 700), 0);
  Pointer::Down(Vec2(450, 700), 1);
  Pointer::MoveTo(Vec2(325, 700), 0.1, 0);
  Pointer::MoveTo(Vec2(475, 700), 0.1, 1);
  EXPECT_NEAR(Eye().halfHeight, Map().OriginCameraSize / 1.5f, 0.01);
  EXPECT_LT((Eye().ToScreen(between) - Vec2(400, 700)).Length(), 1);
  // The fingers are now 375 pixels apart, 3.75 times the start, and the zoom stops at its smallest
  // size.
  Pointer::MoveTo(Vec2(700, 700), 0.1, 1);
  EXPECT_EQ(Eye().halfHeight, Map().MinCameraSize);
  // The distance becomes 0, which can't serve as a divisor; the size has to end at its maximum.
  Pointer::MoveTo(Vec2(325, 700), 0.1, 1);  // onto the other finger
  EXPECT_EQ(Eye().halfHeight, Map().MaxCameraSize);
  Pointer::Up(0);
  Pointer::Up(1);
  Input::FeedWheel(1, {384, 700});
  Pass(0.1);
  EXPECT_LT(Eye().halfHeight, Map().MaxCameraSize);

  // Enough pulls to the right and up to run into the edge, where the lower left corner of the
  // screen must meet the map's MinPosition.
  for (int i = 0; i < 5; ++i) Pointer::Drag(Vec2(200, 500), Vec2(560, 800), 0.1);
  const Vec2 corner = Map().Find("MinPosition")->Position();
  EXPECT_LT((Vec2(Eye().ToWorld({0, 0})) - corner).Length(), 0.01);
}

TEST_F(Village, AWideWindowShowsNothingBeyondTheMap) {
  SetScreen({2560, 1080});
  // The scale is relative to OriginCameraSize, so this quotient asks for the widest view. On such
  // a wide screen both side edges must still lie within the map.
  Map().FocusPosition({0, -12}, Map().MaxCameraSize / Map().OriginCameraSize, 0.5f);
  Pass(1);
  EXPECT_GE(Eye().ToWorld({0, 0}).x, Map().Find("MinPosition")->Position().x - 0.01f);
  EXPECT_LE(Eye().ToWorld({2560, 0}).x, Map().Find("MaxPosition")->Position().x + 0.01f);
}

TEST_F(Village, AWindowOfAnotherShapeStillShowsTheGardenThatThePlayerLookedAt) {
  const auto lookedAt = Point(kLetterbox).GetGraphic().CameraTipTransform()->Position();
  const Vec2 before = Map().CameraPosition();
  SetScreen({1920, 1080});
  Pass(0.1);
  EXPECT_TRUE(Deco().FindArea(101)->GetGraphic().TouchTest({960, 540})) << "most of it is fog";
  // Returning to a tall window must restore the exact position and scale, so the limits of the
  // wide one may not have overwritten what the player had chosen.
  SetScreen({768, 1365});
  Pass(0.1);
  EXPECT_EQ(Map().CameraPosition(), before);
  EXPECT_EQ(Map().CurrentCameraScale(), 1);
  EXPECT_NEAR(Map().CameraPosition().x, lookedAt.x, 1);
}

TEST_F(Village, AnotherWorldIsAnnouncedAndShowsNoBubbleOfTheFirst) {
  // Splits the single world: areas 101 and 102 stay together, and 103 moves to a world with the id
  // 2.
  ChangeTables({{R"("AreaIds": [101, 102, 103]})", R"("AreaIds": [101, 102]}, {"Id": 2, "AreaIds": [103]})"}});
  std::vector<int> shown;
  // Attached after the restart in ChangeTables, so the list holds the two switches below and
  // nothing earlier.
  DecorationHooks::Instance().onWorldShown += [&](DecoWorld& world) { shown.push_back(world.Id()); };
  ASSERT_TRUE(Bubble(kLetterbox));
  Deco().ShowWorld(2, false, true);
  Pass(1);
  EXPECT_FALSE(Bubble(kLetterbox));
  Deco().ShowWorld(1, false, true);
  Pass(1);
  EXPECT_TRUE(Bubble(kLetterbox));
  EXPECT_EQ(shown, (std::vector{2, 1}));
}

TEST_F(Village, TheCameraTakesASecondForTenUnitsAndAReplacedMoveStillEnds) {
  auto& camera = Deco().CurrentWorld()->Camera();
  // The limits of the map may keep the camera from centring on the point, so the expected end is
  // the position after those limits are applied.
  const Vec2 there = Map().BoundaryPosition(Point(kLetterbox).GetGraphic().CameraTipTransform()->Position(), 1);
  // Starts 10 units away, a move of one second: 5 units are left after 0.5 seconds, it still runs
  // at 0.95, and it has ended by 1.05.
  Map().FocusTargetPosition(there + Vec2(10, 0), 1);
  const auto arrived = camera.LookAtSuggestNodeBySpeed(Point(kLetterbox), 1);
  Pass(0.5);
  EXPECT_NEAR(Map().CameraPosition().x, there.x + 5, 0.3);
  Pass(0.45);
  EXPECT_FALSE(arrived.Completed());
  Pass(0.1);
  EXPECT_TRUE(arrived.Completed());
  EXPECT_EQ(Map().CameraPosition(), there);

  Map().FocusTargetPosition(there + Vec2(60, 0), 1, false);
  camera.LookAtSuggestNodeBySpeed(Point(kLetterbox), 1);
  EXPECT_EQ(Map().CameraPosition(), there) << "too far to glide";

  // The second move takes the place of the first. The signal of the first must complete
  // nevertheless, or whoever waits for it would wait forever; Reset has to do the same for the
  // second.
  const auto replaced = camera.FocusAreaOut(102, 2);
  const auto reset = camera.FocusAreaOut(103, 2);
  EXPECT_TRUE(replaced.Completed());
  Map().Reset();
  EXPECT_TRUE(reset.Completed());
}

TEST_F(Village, AChapterParksTheMapAndFindsItAsItWas) {
  const auto shown = Items(kLetterbox);
  Pass(0.1);
  const auto foot = Input::PositionOf(Bubble(kLetterbox));
  auto& graphic = Deco().CurrentWorld()->GetGraphic();
  // The world is moved out of sight, not deactivated. Items asks for active nodes, so it must give
  // the same list as before even with the camera far away for 3 seconds.
  graphic.HideByPosition();
  Map().FocusTargetPosition({40, -12}, 1);
  Pass(3);
  EXPECT_EQ(Items(kLetterbox), shown) << "nothing is unloaded meanwhile";
  graphic.ShowByPosition();
  Deco().CurrentWorld()->Camera().LookAtSuggestNode(0);
  Pass(0.1);
  EXPECT_LT((Input::PositionOf(Bubble(kLetterbox)) - foot).Length(), 1);
}

TEST_F(Village, TheCameraShowsAnAreaWholeOrTheMiddleOfSomePoints) {
  auto& camera = Deco().CurrentWorld()->Camera();
  // Waits for the move to end, then compares scale and position, each to within 0.01. A move that
  // doesn't end in time gives false.
  const auto ends = [&](const Signal& move, Vec2 place, float scale) {
    return PassUntil([&] { return move.Completed(); }) && std::abs(camera.Scale() - scale) < 0.01f &&
           (Map().CameraPosition() - place).Length() < 0.01f;
  };
  auto& green = *Deco().FindArea(102);
  EXPECT_TRUE(
      ends(camera.FocusArea(102), green.GetGraphic().Anchor("CameraPreview")->Position(), green.Config().PreviewScale));
  const auto tip = [](int id) { return Point(id).GetGraphic().CameraTipTransform()->Position(); };
  EXPECT_TRUE(
      ends(camera.FocusNodeList({&Point(kBench), &Point(kSignpost)}, 0.6f), (tip(kBench) + tip(kSignpost)) / 2, 0.6f));
  // An unknown area gives a signal that is already completed, so waiting for it ends at once.
  EXPECT_TRUE(camera.FocusArea(999).Completed());

  camera.TryWorldIntroduceCameraAnimation();
  EXPECT_TRUE(InputBlock::Any());
  EXPECT_TRUE(ComesToRest());
}

TEST_F(Village, WhoeverLeavesForTheBoardMeetsNoPanelThereAndFindsTheMapAliveAgain) {
  Map().FocusTargetPosition({24, -12}, 1);
  // Leaves before the price panel has had time to open; it must not turn up later on the board.
  // The second round leaves with the panel open.
  Deco().SelectNode(Point(kLetterbox));
  GoToBoard();
  Pass(2);
  EXPECT_FALSE(IsOpen(AnimKey::Der_BuyNode));
  GoHome();
  Deco().SelectNode(Point(kLetterbox));
  ASSERT_TRUE(Opens(AnimKey::Der_BuyNode));
  GoToBoard();
  GoHome();
  EXPECT_TRUE(ComesToRest());
  EXPECT_TRUE(Bubble(kLetterbox));
}

TEST_F(Village, TooFewCoinsBuyNothingAndATapBesideThePanelBringsHomeBack) {
  SetCoins(Point(kLetterbox).Price() - 1);
  Pointer::Press(Bubble(kLetterbox));
  ASSERT_TRUE(Opens(AnimKey::Der_BuyNode));
  Press(kPay);
  EXPECT_TRUE(Shows(UINameConst::UIPopupNoMoney));
  EXPECT_FALSE(Point(kLetterbox).IsOwned());
  UIManager::Instance().CloseWindow(UINameConst::UIPopupNoMoney, true);
  Press("384,900");
  EXPECT_TRUE(ComesToRest());
  EXPECT_TRUE(Bubble(kLetterbox));
}

TEST_F(Village, TheListOfRepairsLeadsToWhatThePlayerCanPayAlsoFromTheBoard) {
  SetCoins(0);
  Open(UINameConst::UIPopupTask);
  Press(kFirstRow);
  EXPECT_TRUE(Shows(UINameConst::UIPopupNoMoney) && Shows(UINameConst::UIPopupTask));
  // The window on top is closed first, then the list beneath it.
  for (auto window : {UINameConst::UIPopupNoMoney, UINameConst::UIPopupTask})
    UIManager::Instance().CloseWindow(window, true);

  SetCoins(Point(kLetterbox).Price());
  // Nothing is paid in either round, as the panel is closed again, so one price in coins is enough
  // for both.
  for (bool fromBoard : {false, true}) {
    if (fromBoard) GoToBoard();
    Open(UINameConst::UIPopupTask);
    Press(kFirstRow);
    ASSERT_TRUE(Opens(AnimKey::Der_BuyNode)) << fromBoard;
    EXPECT_TRUE(Pointer::Reaches(Find(kPay)));
    Press(kPanels + "RenovationTask/CloseButton");
    ASSERT_TRUE(ComesToRest());
  }
}

TEST_F(Village, ALockedAreaSaysWhatItIsAndWhatComesBefore) {
  Open(UINameConst::UIPopupTask);
  // Areas are counted from 0 in the list, so Area1 is the second one, still locked at this point.
  Press("Root/List/Viewport/Content/Area1/Head/HelpButton");
  Pass(0.8);
  const auto description = Find("Root/Text")->Get<Text>()->text;
  Press("Root/Button");
  ASSERT_TRUE(Opens(AnimKey::Der_Lockode));
  EXPECT_EQ(Find(kPanels + "RenovationTaskLock/Title")->Get<Text>()->text, "Village Green");
  EXPECT_EQ(Find(kPanels + "RenovationTaskLock/DescribeText")->Get<Text>()->text, description);
  EXPECT_EQ(Find(kPanels + "RenovationTaskLock/Hint")->Get<Text>()->text, "First finish: Rose Cottage");
  EXPECT_TRUE(Bubble(kSignpost, NodeBubbleManager::Lock));
  // While the panel of a locked area is open, the bubbles of other areas are away.
  EXPECT_FALSE(Bubble(kLetterbox));

  Press(kPanels + "RenovationTaskLock/InfoButton");
  Pass(0.8);
  EXPECT_EQ(Find("Root/Text")->Get<Text>()->text, description);
  Press("Root/Button");
  ASSERT_TRUE(Opens(AnimKey::Der_Lockode)) << "the help leads back there";
  Press(kPanels + "RenovationTaskLock/InfoButton");
  Pass(0.8);
  // Closing the help goes back to the list of repairs, whereas its button leads to the area's
  // panel.
  Press("Root/CloseButton");
  Pass(0.8);
  EXPECT_TRUE(Shows(UINameConst::UIPopupTask) && !IsOpen(AnimKey::Der_Lockode));
}

TEST_F(Village, WhoHasBuiltBeforeThereWereDaysSeesWhatTheyPay) {
  HaveBuiltUpTo(LastOfCottage());
  // Imitates a save with finished points but no days. It has to follow HaveBuiltUpTo and precede
  // the restart, at which the rewards come up.
  ClearStorage(StorageManager::Instance().GetStorage<StorageDecoration>().days);
  StartEvent("CAT_SWIMMING");
  const auto showsPoster = [this] { return Shows("Activity/CatSwimming/UICatSwimmingStart"); };
  Restart();
  GoHome();
  Pass(1);
  ASSERT_TRUE(Shows(UINameConst::UIPopupRewardItem));
  EXPECT_FALSE(showsPoster()) << "it would cover the rewards";
  Press("Root/CloseButton");
  EXPECT_TRUE(PassUntil(showsPoster));
}

TEST_F(Village, OnlyTheLastPointOfAnAreaLeadsTheCameraToTheNextAndOpensIt) {
  for (int last : {101006, LastOfCottage()}) {  // the first only ends a stage
    // Everything before the point is already there, so the repair that follows is the one that may
    // finish the area.
    HaveBuiltUpTo(last - 1);
    PayFor(last);
    ASSERT_TRUE(Opens(AnimKey::Der_Select));
    Press(kOk);
    ASSERT_TRUE(ComesToRest());
    const bool isOpen = last == LastOfCottage();
    EXPECT_EQ(Deco().FindArea(102)->GetStatus(), isOpen ? DecoArea::MaskRemove : DecoArea::Lock);
    EXPECT_EQ(Bubble(kSignpost, NodeBubbleManager::Lock) == nullptr, isOpen);
    // With the area finished, the camera must rest at the first point of the next one; otherwise
    // at the following id, here 101007.
    EXPECT_TRUE(Pointer::Reaches(Bubble(isOpen ? kSignpost : last + 1)));
  }
  EXPECT_TRUE(Bubble(103001, NodeBubbleManager::Lock));
}

TEST_F(Village, AFinishedVillageSaysThatMoreWillCome) {
  // Find throws when there is no such node, so the sign must be absent until the last point is
  // built.
  EXPECT_THROW(Find("WorldUI/ComingSoon"), std::runtime_error);
  HaveBuiltUpTo(DecorationConfigManager::Instance().LastNodeId());
  EXPECT_TRUE(Pointer::Reaches(Find("WorldUI/ComingSoon")));
  EXPECT_FALSE(Deco().CanBuyOrGet());
  Open(UINameConst::UIPopupTask);
  EXPECT_TRUE(Find("Root/comingSoon")->Active());
}

TEST_F(Village, ABubbleStaysOverItsPointAndNearlyKeepsItsSizeAtEveryZoom) {
  const std::pair<float, float> zooms[] = {
      {Map().MinCameraSize, 0.7f}, {Map().OriginCameraSize, 0.75f}, {Map().MaxCameraSize, 0.8f}};
  const auto tip = Point(kLetterbox).GetGraphic().IconTipTransform()->Position();
  for (auto [size, scale] : zooms) {
    // One unit off in both directions, so the point isn't in the middle of the screen and a bubble
    // that just sits at the centre would be noticed. A single frame must be enough for it to
    // follow.
    Map().FocusTargetPosition(Vec2(tip) + Vec2(1, 1), size / Map().OriginCameraSize);
    Pass(Pointer::kFrame);
    const auto foot = Input::PositionOf(Bubble(kLetterbox));
    EXPECT_LT((foot - Eye().ToScreen(tip)).Length(), 0.5) << size;
    // The difference between two places on the bubble cancels its position and leaves its size:
    // 100 of its units cover 70 pixels at the closest zoom and 80 at the widest.
    EXPECT_NEAR(Input::PositionOf(Bubble(kLetterbox), {0, 100}).y - foot.y, 100 * scale, 0.5) << size;
  }
}

TEST_F(Village, AnEventShowsItsDesignsOnTheMapAndInstallsThemAlsoWhenTheCameraIsTakenAway) {
  HaveBuiltUpTo(kBench);
  const std::vector designs{Design(kLetterbox, 1), Design(kBench, 2)};
  int calls = 0;
  const Callback<void()> count = [&] { ++calls; };
  Deco().Carry(DecoOperationType::Preview, {designs, count});
  ASSERT_TRUE(PassUntil([&] { return Shows(UINameConst::UIDecorationPreview); }));
  Pass(0.6);
  EXPECT_EQ(Items(kBench), std::vector{designs[1]});
  // Closing the preview must restore the built designs and report back once.
  Press("Root/ButtonClose");
  ASSERT_TRUE(ComesToRest());
  EXPECT_EQ(Items(kBench), std::vector{Design(kBench, 0)});
  EXPECT_EQ(calls, 1);

  Deco().Carry(DecoOperationType::Install, {designs, count});
  // Takes the camera away from the installation under way. The callback must come all the same,
  // and both designs must be installed.
  Map().FocusPosition({8, -12}, 1, 0.2f);
  ASSERT_TRUE(PassUntil([&] { return calls == 2; }));
  ASSERT_TRUE(ComesToRest());
  EXPECT_EQ(Items(kLetterbox), std::vector{designs[0]});
  EXPECT_EQ(Point(kBench).CurrentItem()->Id(), designs[1]);
}

TEST_F(Village, AVideoPaysForAPointWithoutAPriceWhoseOnlyDesignNeedsNoChoice) {
  // Removes the first price and cuts the first list of designs down to 1010012. The rest of that
  // list moves under another key, which keeps the text valid.
  ChangeTables({{R"("CostId": 102, "Price": 12,)", ""}, {"[1010011", R"([1010012], "Left out": [1010011)"}});
  bool isWatched = false;
  Pointer::Press(Bubble(kLetterbox));
  AdHooks::Instance().canPlay = [] { return true; };
  // Answers at once with isWatched, so the same bubble is first pressed with a video that wasn't
  // watched through and then with one that was.
  AdHooks::Instance().play = [&](AdHooks::Video, Callback<void(bool)> done) { done(isWatched); };
  Pass(1.1);
  Pointer::Press(Bubble(kLetterbox));
  Pass(1.1);
  EXPECT_FALSE(Point(kLetterbox).IsOwned());
  isWatched = true;
  Pointer::Press(Bubble(kLetterbox));
  // Nothing is pressed between the video and this wait, so the only design has to be built without
  // a choice.
  ASSERT_TRUE(PassUntil([] { return Point(kLetterbox).IsFinish(); }));
  ASSERT_TRUE(ComesToRest());
  EXPECT_EQ(Items(kLetterbox), std::vector{1010012});
  EXPECT_TRUE(Bubble(kBench));
}

TEST_F(Village, ABuildingInAnAreaThatSharesItsPlaceOffersTheOtherAreas) {
  ChangeTables({{R"({"Id": 101, "Dark)", R"({"Id": 101, "ShowArea": 1, "Dark)"},
                {R"({"Id": 102, "Dark)", R"({"Id": 102, "ShowArea": 1, "IsDefaultUnlock": 1, "Dark)"}});
  // Gives area 102 a bought point as well. It comes before HaveBuiltUpTo, whose restart then loads
  // both areas with their progress.
  Point(kSignpost).Buy();
  HaveBuiltUpTo(kLetterbox);
  const auto isShown = [](int areaId) { return Deco().FindArea(areaId)->GetGraphic().GetNode()->Active(); };
  // The cancelling round is first, as it must leave area 101 in place for the second one.
  for (bool takes : {false, true}) {
    Pointer::Press(LookAt(kLetterbox), 0.6);
    ASSERT_TRUE(Opens(AnimKey::Der_Select));
    Press(kChoice + "FurnituresLayout/FurnitureItem1");
    EXPECT_TRUE(isShown(102) && !isShown(101));
    Press(takes ? kOk : kChoice + "Buttons/CloseSelectButton");
    ASSERT_TRUE(ComesToRest());
    EXPECT_EQ(std::pair(isShown(101), isShown(102)), std::pair(!takes, takes));
    // The bench belongs to area 101, so its bubble goes when area 102 takes the place.
    EXPECT_EQ(Bubble(kBench) == nullptr, takes);
  }
  EXPECT_EQ(Saved("StorageDecoration.extendArea.1").Get<int>(), 102);
}

TEST_F(Village, APointWaitsUnseenForAnotherAndGivesWayToAThird) {
  // Point 101003 now waits for 101001, and 101006 gives way to it. The pair from seen tells
  // whether each of them is visible, in that order.
  ChangeTables({{R"({"Id": 101003,)", R"({"Id": 101003, "ViewDependNodes": [101001],)"},
                {R"({"Id": 101001, "Title")", R"({"Id": 101001, "HideNodes": [101006], "Title")"}});
  const auto seen = [] { return std::pair(!Items(101003).empty(), !Items(101006).empty()); };
  EXPECT_EQ(seen(), std::pair(false, true));
  // A preview already hides the point that gives way, but the waiting one appears only after the
  // real repair.
  Deco().PreviewItem(Point(kLetterbox), Design(kLetterbox, 0));
  EXPECT_EQ(seen(), std::pair(false, false));
  Deco().EndPreviews();
  EXPECT_EQ(seen(), std::pair(false, true));
  PayFor(kLetterbox);
  ASSERT_TRUE(Opens(AnimKey::Der_Select));
  Press(kOk);
  ASSERT_TRUE(ComesToRest());
  EXPECT_EQ(seen(), std::pair(true, false));
  Restart();
  GoHome();
  LookAt(kLetterbox);
  EXPECT_EQ(seen(), std::pair(true, false));
}

TEST_F(Village, ADesignsFiguresMoveBeforeItsPartsAfterThemOrWithThem) {
  // The figure's clip lasts 1 second, the parts take 0.24 and the landing 0.6. One after the
  // other, in either order, they end at 1.84; with figure and parts together the shorter parts add
  // nothing, and the end is at 1.6.
  constexpr double kFigure = 1, kParts = 3 * 0.08, kLanding = 0.5 + 0.1;
  const struct {
    int type;
    double firstPart, end;
  } cases[] = {
      {0, kFigure, kFigure + kParts + kLanding}, {1, 0, kParts + kFigure + kLanding}, {2, 0, kFigure + kLanding}};
  // Replaces the loaded design with a small tree of two parts, a scaffold and a figure. The node
  // must exist before the base OnLoad runs, which works on it.
  struct WithACat : DecoItemGraphic {
    using DecoItemGraphic::DecoItemGraphic;
    std::string TemplatePath() const override { return {}; }
    void OnLoad() override {
      node_ = ParseTemplate(
                  R"(<Node><Node name="1"><Node name="Picture"/></Node><Node name="2"><Node name="Picture"/></Node>
                               <Node name="Scaffold"/><Skeleton name="spine_cat" clips="Cat"/></Node>)",
                  "Design")
                  ->Create();
      DecoItemGraphic::OnLoad();
    }
  };
  // The skeleton in the tree names these clips, so they are provided before the first design
  // loads.
  Provide("Cat", ParseClips(R"(<Clips><Clip name="Normal" length="1"/><Clip name="first_confirm" length="1"/></Clips>)",
                            "Cat"));
  for (auto [type, firstPart, end] : cases) {
    Decoration::Item row;
    row.AnimShowType = type;
    row.ActiveObjName = "Scaffold";
    DecoItem item(row, nullptr, Point(kLetterbox), false);
    WithACat design(item);
    design.Load();
    const double begin = Clock::Time();
    const auto growing = Tasks::Start(&design, design.PlayShowAnimation());
    PassUntil([&] { return design.GetNode()->Find("1")->Active(); });
    EXPECT_NEAR(Clock::Time() - begin, firstPart, 0.03) << type;
    EXPECT_TRUE(design.GetNode()->Find("Scaffold")->Active());
    PassUntil([&] { return !growing.Running(); });
    EXPECT_NEAR(Clock::Time() - begin, end, 0.08) << type;
    EXPECT_EQ(design.GetNode()->GetBelow<Skeleton>()->Current()->name, "Normal");
    // The scaffold belongs to the building phase only and is put away once the finished design is
    // shown.
    design.Show(true);
    EXPECT_FALSE(design.GetNode()->Find("Scaffold")->Active());
    design.Unload();
  }
}

TEST_F(Village, ADesignThatIsUnloadedWhileItLoadsLeavesNothingBehind) {
  auto& graphic = Point(kLetterbox).FindItem(Design(kLetterbox, 0))->GetGraphic();
  auto* place = Point(kLetterbox).GetGraphic().GetNode();
  const auto children = place->Children().size();
  bool finished = false;
  graphic.AsyncLoad(place, false, [&] { finished = true; });
  // Unloads while the load is still pending. The callback must still arrive, or a waiting caller
  // would hang, and no child may be added to the point afterwards.
  graphic.Unload();
  ASSERT_TRUE(PassUntil([&] { return finished; }));
  Pass(0.1);
  EXPECT_EQ(place->Children().size(), children);
}

}  // namespace
