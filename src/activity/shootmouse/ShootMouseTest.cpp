/*
 * Plays the butterfly workshop through its model, its window and the save, from the paid tap that
 * queues an item to the round that starts over. Many tests call Begin, which starts a run on small
 * tables so that the prizes and stages are known beforehand, then open the board and use a
 * butterfly on cell 3. Payment is checked against the diamonds counted when the fixture was built,
 * and the picture against the nodes of the window. Two more fixtures repeat the event with an
 * online save that is killed and with a shop whose reports can be held back.
 */
#include "activity/ActivityManager.h"
#include "activity/kit/BoardActivityFixture.h"
#include "activity/shootmouse/ShootMouseModel.h"
#include "app/SceneFsm.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "store/StoreFixture.h"

namespace {

constexpr std::string_view kType = "BUTTERFLY_WORKSHOP", kDocument = "Configs/ShootMouse/shootmouseconfig";
constexpr std::string_view kAtHome = "Dc_HomeShootMouse", kInStrip = "Dc_GameShootMouse";
constexpr std::string_view kRoundOver = UINameConst::UIPopupShootMouseTip, kReward = UINameConst::UIPopupReward;
constexpr int kEgg = 30301, kCaterpillar = 30302, kFatCaterpillar = 30303, kChrysalis = 30304, kButterfly = 30305;

class ShootMouseTest : public OnOwnBoard<Playing<GameTest>, ShootMouseModel> {
 protected:
  // Three mice with 1, 2 and 3 diamonds. The first shot is for mouse 3, and so is the second; the line ends there.
  void Begin(std::map<std::string, std::string> tables = {}) {
    // Insert leaves a key that is already in the map alone, so a table that a test passes in wins
    // over the one of the same name here.
    tables.insert({{"shootmouseconfig", R"({"LineId": 30301, "OutPut": [30301], "Weight": [1], "MaxWeight": 1,
                                            "RewardId": [101, 101, 101], "RewardNum": [1, 2, 3]})"},
                   {"shootmouserewardconfig", R"({"Id": 1, "Reward": [1, 2]}, {"Id": 2, "Reward": [3]})"},
                   {"shootmouserandomconfig", R"({"Id": 7, "Order": [2, 2]})"},
                   {"stagerewardconfig", R"({"Id": 1, "Score": 2, "RewardId": [30304]})"}});
    StartEvent(kType, 1, 1, TablesWith(kDocument, tables));
  }
  void Shoot() {
    Put(3, kButterfly);
    Use(3);
  }
  // The scene counts its places from 0 and the model its slots from 1, so mouse 3 sits in "Slot2".
  bool HoldsItsPrize(int slot) const {
    return Find(Format("Root/RewardGroup/Content/Slot{0}/Mouse", {slot - 1}))->Active();
  }

  // Taken as the fixture is built, before any shot, so that a test can add up what the shots have
  // paid.
  const int diamonds = Has(Diamond);
};

// The weights split the draws into 0 to 29 for the egg, 30 to 49 for the chrysalis and from 50 on
// for the -1, which gives nothing; a draw past the sum of 60 gives nothing either. Each doubling
// lifts the item by one step, so two make 30303 of 30301, but the butterfly is the top: three
// doublings of 30304 stop at 30305.
TEST_F(ShootMouseTest, ADrawGivesTheItemOfItsWeightRaisedByTheFrenzy) {
  Begin({{"shootmouseconfig", R"({"LineId": 30301, "OutPut": [30301, 30304, -1], "Weight": [30, 20, 10]})"}});
  struct Case {
    int draw, doublings, item;
  };
  for (auto each : {Case{0, 0, kEgg},
                    {29, 0, kEgg},
                    {30, 0, kChrysalis},
                    {49, 0, kChrysalis},
                    {50, 0, 0},
                    {60, 0, 0},
                    {0, 2, kFatCaterpillar},
                    {30, 3, kButterfly}})
    EXPECT_EQ(ShootMouseModel::DrawProduct(each.draw, each.doublings), each.item) << each.draw;
}

TEST_F(ShootMouseTest, APaidTapQueuesAnItemOnceTheEventIsStartedAndTheTileCountsItAsItLands) {
  // Only 10 draws of 1000010 fall to the -1, so a tap gives an egg all but certainly.
  Begin({{"shootmouseconfig", R"({"LineId": 30301, "OutPut": [-1, 30301], "Weight": [10, 1000000],
                                  "MaxWeight": 1000010})"}});
  PutItem(31, 100004);
  Use(31);
  // Nobody has joined yet, so the paid tap queues nothing and the strip has no tile.
  EXPECT_TRUE(Model().Waiting().empty() && !OnEntry(kInStrip));
  Model().Join();
  Pass(2.1);
  Press("cell 31");
  // The queue has the egg at once, while the tile's number waits for the flight: after half a
  // second the tile is there without it, after a whole one it reads 1.
  EXPECT_EQ(Model().Waiting(), std::vector{kEgg});
  Pass(0.5);
  EXPECT_TRUE(OnEntry(kInStrip) && !OnEntry(kInStrip, "RedPoint"));
  Pass(0.5);
  EXPECT_EQ(TextOf(OnEntry(kInStrip, "RedPoint/Label")), "1");

  // Four times the energy is two doublings, which turn the next egg, 30301, into 30303.
  auto& frenzy = EnergyTorrentModel::Instance();
  while (frenzy.GetMultiply() < 4) frenzy.SetMultiply();
  Press("cell 31");
  EXPECT_EQ(Model().Waiting(), (std::vector{kEgg, kFatCaterpillar})) << "for four times the energy";
}

TEST_F(ShootMouseTest, PlacedItemsStayOnTheBoardAndAFullBoardTakesNoMore) {
  StartEvent(kType);
  OpenBoard();
  // Items still wait in the queue, so the button that leads to the game is hidden.
  EXPECT_FALSE(Find("Root/Button")->Active());
  Press("Root/NewItem");
  Restart();
  ComeHome();  // the daily check, which must not start the event again
  ASSERT_TRUE(AwaitWindow(UINameConst::UIShootMouseMain));
  EXPECT_EQ(ItemAt(1), kChrysalis);

  // With every cell taken, the tap must leave the second chrysalis in the queue and not lose it.
  FillBoard(kEgg);
  Tap("Root/NewItem");
  EXPECT_EQ(Model().Waiting().size(), 1u);
  Put(4, -1);
  // One item waits for three quick presses. The first places it in the cell just emptied, and the
  // other two come while the button for the game takes over.
  for (int tap = 0; tap < 3; ++tap) {
    Press("Root/NewItem");
    Pass(0.1);
  }
  Pass(0.6);
  ASSERT_TRUE(ShowsBoard()) << "a tap too many doesn't hit Play";
  EXPECT_EQ(ItemAt(4), kChrysalis);
  Tap("Root/Button");
  EXPECT_TRUE(PassUntil([] { return SceneFsm::Instance().GetCurrSceneType() == StatusType::Game; }));
  EXPECT_EQ(Boards().MergeBoardID1(), MergeBoardEnum::Main);
}

TEST_F(ShootMouseTest, ShotsPayAtOnceFillTheStageAndEndTheRound) {
  Begin();
  OpenBoard();
  // A second butterfly, for a use in the middle of the first shot, which has to be ignored.
  Put(0, kButterfly);
  Shoot();
  // The model pays before the butterfly has flown, so the diamonds are there while the mouse still
  // shows its prize.
  EXPECT_EQ(Has(Diamond), diamonds + 3);
  EXPECT_TRUE(ItemAt(3) == -1 && HoldsItsPrize(3));
  Use(0);
  Tap("Root/CloseButton");
  ASSERT_TRUE(ItemAt(0) == kButterfly && ShowsBoard()) << "board and buttons rest during a shot";
  ASSERT_TRUE(AwaitWindow(kReward));
  TakeRewards();
  EXPECT_FALSE(HoldsItsPrize(3));

  Use(0);  // the same mouse again: a point and no prize
  EXPECT_EQ(Model().Waiting(), std::vector{kChrysalis});
  // The flight takes 1 s, the tickle 0.7, the way to the points 0.8, a pause 0.3 and the item's
  // flight 1.2, which makes 4 s. After 2 s the item is still to come, and after 4.5 it has landed.
  Pass(2);
  EXPECT_FALSE(Find("Root/NewItem")->Active()) << "the stage's item hasn't got there yet";
  Pass(2.5);
  EXPECT_TRUE(Find("Root/NewItem")->Active() && !Shows(kReward));
  EXPECT_EQ(Has(Diamond), diamonds + 3);

  for (int shot = 0; shot < 2; ++shot) {  // past the end of the line, any mouse that holds a prize
    Shoot();
    ASSERT_TRUE(AwaitWindow(kReward));
    TakeRewards();
  }
  // Mouse 3 gave 3, and mice 1 and 2 gave 1 and 2 in either order, so the sum is 6 whatever was
  // drawn.
  EXPECT_EQ(Has(Diamond), diamonds + 6);
  ASSERT_TRUE(Shows(kRoundOver));
  Tap("Root/Buttons/Button");
  EXPECT_EQ(TextAt("Root/RewardGroup/Tab/Num"), "Round 2");
  EXPECT_TRUE(HoldsItsPrize(1) && HoldsItsPrize(2) && HoldsItsPrize(3));
}

TEST_F(ShootMouseTest, AGameClosedDuringTheLastShotHasAllOfItAndBeginsTheNextRoundAtTheOpening) {
  // Without a fixed line, each shot goes to a mouse that still holds a prize, so three shots empty
  // all three mice.
  Begin({{"shootmouserandomconfig", ""}});
  OpenBoard();
  // Straight on the model, so these two shots have nothing to show and only the last is cut off by
  // the restart.
  Model().Shoot();
  Model().Shoot();
  Shoot();
  Restart();
  EXPECT_EQ(Has(Diamond), diamonds + 6);
  ASSERT_TRUE(AwaitWindow(kRoundOver)) << "over the window of the day";
  EXPECT_EQ(ItemAt(3), -1);
  EXPECT_EQ(Model().Round(), 2);
  // Three shots on a stage of 2 points fill it once and leave 1 point for the next.
  EXPECT_EQ(Model().StageProgress().have, 1);
}

// With no prizes in the tables IsFinish holds, as 1 claimed slot is more than 0 prizes. The round
// must not be taken for finished on that ground, so the claimed slot has to stay in the save and
// the window shut.
TEST_F(ShootMouseTest, ARoundOutlastsTablesWithoutMice) {
  Begin();
  Model().Join();
  Model().Shoot();
  auto run = ActivityRun::Around(Model().Guid(), 1, 2);  // prolonged, and with a slip of the staff
  // With the id of the present run this counts as its continuation; another id would begin a new
  // record.
  run.id = Model().ActivityId();
  run.config = TablesWith(kDocument, {{"shootmouseconfig", ""}});
  ActivityManager::Instance().StartByHand(run);
  ComeHome();
  EXPECT_FALSE(ShowsBoard());
  EXPECT_EQ(Model().Saved().claimedItem.size(), 1u);
}

// Stage 1 doesn't loop and comes once. After stage 3 only the looping ones go round, so the six
// shots fill 1, 2, 3, 2, 3, 2.
TEST_F(ShootMouseTest, TheStagesThatLoopRepeatAfterTheLast) {
  Begin({{"stagerewardconfig", R"({"Id": 1, "Score": 1, "RewardId": [30301]},
                                  {"Id": 2, "Score": 1, "RewardId": [30302], "Loop": true},
                                  {"Id": 3, "Score": 1, "RewardId": [30303], "Loop": true})"}});
  for (int shot = 0; shot < 6; ++shot) Model().Shoot();
  EXPECT_EQ(Model().Waiting(),
            (std::vector{kEgg, kCaterpillar, kFatCaterpillar, kCaterpillar, kFatCaterpillar, kCaterpillar}));
}

TEST_F(ShootMouseTest, TheEndClosesTheWindowDuringAShotAndTheNextRunHasANewBoard) {
  Begin();
  OpenBoard();
  Put(0, kEgg);
  Shoot();
  // Takes the clock past the end of the run while the butterfly is in the air. The prize is paid
  // and still shown, but the window goes.
  Skip(kHour);
  ASSERT_TRUE(AwaitWindow(kReward));
  EXPECT_FALSE(ShowsBoard());
  EXPECT_EQ(Boards().MergeBoardID1(), MergeBoardEnum::Main);
  TakeRewards();
  EXPECT_EQ(Has(Diamond), diamonds + 3);

  StartEvent(kType);
  Model().Join();
  // Joining alone doesn't bring the event's board to the front; that takes the window.
  EXPECT_EQ(Boards().MergeBoardID1(), MergeBoardEnum::Main);
  // All ten cells are free, so the egg that was left on the old board hasn't come along, and the
  // save keeps one record and not one for each run.
  EXPECT_EQ(Boards().GetLeftEmptyGridCount(MergeBoardEnum::ShootMouse), 10);
  EXPECT_EQ(Home().shootMouse.size(), 1u);
}

TEST_F(ShootMouseTest, AReturnToTheLoginDuringAShotGivesTheMainBoardBack) {
  Begin();
  OpenBoard();
  Shoot();
  SceneFsm::Instance().BackToLogin();
  // Longer than the shot would have taken to its end, so a reward window that was still to come
  // would be open by now.
  Pass(4);
  EXPECT_FALSE(ShowsBoard() || Shows(kReward));
  EXPECT_EQ(Boards().MergeBoardID1(), MergeBoardEnum::Main);
  EXPECT_EQ(Has(Diamond), diamonds + 3);
}

// The steps come as 4102, 4103, 4104, 4106 and 4105, not in the order of their numbers: the play
// button is pointed at only when the shot is over and no item waits.
TEST_F(ShootMouseTest, TheFirstTimeWrenLeadsFromTheEntryToTheFirstShotAndLaterTheWindowComesOnceADay) {
  StartEvent(kType);
  TurnOnTutorial(Model().Info().guides);
  ComeHome();
  ASSERT_EQ(GuideStep(), 4102);
  EXPECT_TRUE(Model().IsJoined() && !ShowsBoard());
  Tap(OnEntry(kAtHome));
  ASSERT_EQ(GuideStep(), 4103);
  // Two taps place both waiting chrysalises, which the hand then merges into the butterfly.
  Tap("Root/NewItem");
  Tap("Root/NewItem");
  ASSERT_EQ(GuideStep(), 4104);
  FollowTheHand();
  ASSERT_EQ(GuideStep(), 4106);
  // One press is enough, because PointAtButterfly has already selected the cell for the guide.
  Pointer::Press(Tutorial().GetTarget(GuideTargetType::ButterFlyUse).get());
  ASSERT_TRUE(AwaitWindow(kReward));
  TakeRewards();
  ASSERT_EQ(GuideStep(), 4105);
  Tap("Root/Button");
  EXPECT_EQ(GuideStep(), 0);

  ComeHome();
  ASSERT_TRUE(AwaitWindow(UINameConst::UIShootMouseMain));
  Tap("Root/CloseButton");
  ComeHome();
  EXPECT_FALSE(ShowsBoard());
}

class ShootMouseOnline : public OnOwnBoard<Playing<OnlineTest>, ShootMouseModel> {};

// A kill loses what hasn't reached the disk. Whatever the moment, the butterfly's leaving, its
// prize and the claimed slot must have been saved together or not at all. All four prizes are 7,
// so the sum doesn't depend on the mouse that was hit.
TEST_F(ShootMouseOnline, AKillDuringAShotLeavesEitherTheButterflyOrItsPrize) {
  const auto settings = R"({"LineId": 30301, "RewardId": [101, 101, 101, 101], "RewardNum": [7, 7, 7, 7]})";
  Start();
  const Json run = Json::Object{{"ActivityType", std::string(Model().Guid())},
                                {"StartTime", Clock::ServerMs() - kHour * 1000},
                                {"EndTime", Clock::ServerMs() + kHour * 1000},
                                {"Config", TablesWith(kDocument, {{"shootmouseconfig", settings}})}};
  server.Enter("activities/mice.json", run.Write());
  Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::ShootMouse);
  Option("1_界面", "UpdateActivity");
  Pass(0.5);
  const int diamonds = Has(Diamond);
  int shots = 0;
  for (double seconds : {0.0, 1.0, 8.0}) {
    OpenBoard();
    Put(3, kButterfly);
    // Waits for the disk, so that the butterfly on cell 3 is surely in the save that the kill
    // falls back on.
    StorageManager::Instance().SaveToLocal(/*waitForDisk=*/true);
    Use(3);
    Pass(seconds);
    Kill();
    if (ItemAt(3) != kButterfly) ++shots;
    EXPECT_EQ(Has(Diamond), diamonds + 7 * shots) << seconds;
    EXPECT_EQ(std::ssize(Model().Saved().claimedItem), shots) << seconds;
  }
  // Had every kill come before the save, the loop would have shown nothing about a saved shot.
  EXPECT_GT(shots, 0);
}

class ShootMouseShop : public OnOwnBoard<Paying, ShootMouseModel> {
 protected:
  ShootMouseShop() {
    const auto pack = R"({"Id": 1, "ShopId": 5201, "RewardId": [30305, 101], "RewardCount": [3, 5]})";
    StartEvent(kType, 1, 1, TablesWith(kDocument, {{"shootmousepackageconfig", pack}}));
    OpenBoard();
    Tap("Root/ButtonBuy");
  }
  // Member initialisers run before the constructor's body, so both counts are from before the
  // offer is opened.
  const int diamonds = Has(Diamond), energy = Has(Energy);
};

TEST_F(ShootMouseShop, ButterfliesOfAPackJoinTheQueueAndTheRestIsPaid) {
  Tap("Root/Gift1/Button");
  ASSERT_TRUE(AwaitWindow(kReward));
  // A fresh run starts with two chrysalises in the queue, and the bought butterflies line up
  // behind them.
  EXPECT_EQ(Model().Waiting(), (std::vector{kChrysalis, kChrysalis, kButterfly, kButterfly, kButterfly}));
  TakeRewards();
  EXPECT_EQ(Has(Diamond), diamonds + 5);
  EXPECT_EQ(TextAt("Root/NewItem/RedPoint/Label"), "5");
}

TEST_F(ShootMouseShop, ButterfliesThatArePaidAfterTheEndBecomeEnergy) {
  // The payment goes through, but its report is held until the run has ended, so the delivery
  // finds no event to put butterflies into.
  Store().holdsReports = true;
  Tap("Root/Gift1/Button");
  Model().SetTempEndTime(false, 1);
  Pass(3);
  Store().holdsReports = false;
  ASSERT_TRUE(AwaitWindow(kReward));
  EXPECT_EQ(Has(Diamond), diamonds + 5);
  // Each of the three butterflies is worth 80 energy, 240 in all.
  EXPECT_EQ(Has(Energy), energy + 3 * 80);
}

}  // namespace
