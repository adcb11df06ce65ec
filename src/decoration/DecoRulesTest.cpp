/*
 * Runs the building rules end to end on the real managers, with a small village of JSON tables.
 * The fixture clears the save, loads the tables and builds the worlds; a test then buys and builds
 * points and compares statuses, designs and diamonds. Another LoadWorlds plays the part of a
 * restart: the worlds are built anew from the save and catch up with what was earned but not yet
 * opened. Points are looked up by id at each use, so no test holds one across a load.
 */
#include "app/UserData.h"
#include "decoration/DaysManager.h"
#include "decoration/DecoExtendAreaManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "sdk/save/ContentVersion.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"
#include "testing/GameTest.h"

namespace {

// World 1 has three areas in a row and a place with two versions, world 2 one area. Point 4 costs rare coins and
// follows point 1, point 3 has a single design, and point 6 is free.
constexpr std::string_view kVillage = R"({
  "worlds": [{"Id": 1, "AreaIds": [1, 2, 3, 901, 902]}, {"Id": 2, "AreaIds": [4]}],
  "areas": [{"Id": 1, "Stages": [11, 12], "NextAreaId": 2, "IsDefaultUnlock": 1}, {"Id": 2, "Stages": [21]},
            {"Id": 3, "Stages": [31]}, {"Id": 4, "Stages": [41]},
            {"Id": 901, "ShowArea": 5, "Stages": [91]}, {"Id": 902, "ShowArea": 5, "IsDefaultShow": true, "Stages": [92]}],
  "stages": [{"Id": 11, "Nodes": [1, 2], "NextStageId": 12}, {"Id": 12, "Nodes": [3, 4]}, {"Id": 21, "Nodes": [5, 6, 7]},
             {"Id": 31, "Nodes": [8]}, {"Id": 41, "Nodes": [9]}, {"Id": 91, "Nodes": [91]}, {"Id": 92, "Nodes": [92]}],
  "nodes": [
    {"Id": 1, "CostId": 102, "Price": 10, "DefaultItem": 10, "ItemList": [11, 12], "RewardId": [101], "RewardNumber": [3]},
    {"Id": 2, "CostId": 102, "Price": 20, "DependNodeIds": [1]},
    {"Id": 3, "CostId": 102, "Price": 30, "ItemList": [31], "RewardId": [101], "RewardNumber": [7]},
    {"Id": 4, "CostId": 103, "Price": 1, "ItemList": [41, 42], "NodeDepends": 1},
    {"Id": 5, "CostId": 102, "Price": 500, "SuggestLevel": 3}, {"Id": 6, "CostId": 102, "Price": -1, "SuggestLevel": 1},
    {"Id": 7, "CostId": 102, "Price": 5, "SuggestLevel": 1}, {"Id": 8, "CostId": 102}, {"Id": 9, "CostId": 102},
    {"Id": 91}, {"Id": 92}],
  "item": [{"Id": 10}, {"Id": 11}, {"Id": 12}, {"Id": 31}, {"Id": 41, "BuildingInArea": "1"}, {"Id": 42, "Source": 1}],
  "days": [
    {"Id": 1, "NodeNumber": 5, "RewardIndex": [2, 5], "RewardId": ["101;105", "101"], "RewardNum": ["20;1", "50"],
     "RetrieveRewardId": [101, 101], "RetrieveRewardNum": [1, 2]},
    {"Id": 2, "NodeNumber": 6, "RewardIndex": [2, 3, 6], "RewardId": ["101"], "RewardNum": ["9"], "RetrieveRewardId": [101, 101, 101], "RetrieveRewardNum": [4, 8, 16]},
    {"Id": 3, "NodeNumber": 7}],
  "globalconfignumber": [], "npcbaseinfo": [], "npcnode": [], "npcnodeinfo": [], "npcconfig": [], "npcinfo": [],
  "interactlogic": [], "interactelement": []})";

// Tables and an emptied save have to be ready before LoadWorlds, because worlds and stages read
// both while they are built.
struct DecoRules : GameTest {
  DecoRules() {
    Deco().CleanAll();
    DecorationConfigManager::Instance().InitConfig(kVillage);
    ClearStorage(Save());
    // Settles the credit for earlier buildings with a count of 0, which pays nothing. It is given
    // once per save, so it can't add to a test's diamonds later.
    DaysManager::Instance().HaveRetrieveReward(0);
    Deco().LoadWorlds();
  }
  static DecoManager& Deco() { return DecoManager::Instance(); }
  static StorageDecoration& Save() { return StorageManager::Instance().GetStorage<StorageDecoration>(); }
  static DecoNode& Point(int id) { return *Deco().FindNode(id); }
  static DecoWorld& World() { return Point(1).World(); }
  static int Diamonds() { return UserData::Instance().GetRes(ResourceId::Diamond); }
  static void SetCoins(int coins) { UserData::Instance().SetRes(ResourceId::Coin, coins, {}); }

  // Buy skips the price, so coins don't matter here. The design is the first of ItemList, not
  // DefaultItem: point 1 gets 11, not 10, and a point without a list is built with -1.
  static void Build(std::initializer_list<int> ids) {
    for (int id : ids) {
      auto& designs = Point(id).Config().ItemList;
      Point(id).Buy();
      Point(id).BuyFirstItem(designs.empty() ? -1 : designs.front());
      Point(id).UnlockNextAfterFirstBuy();
    }
  }
  // The status of points 1 to 9, then that of areas 1 to 4.
  static std::string States() {
    // The first nine digits are DecoNode::Status values: in "310000000 2000" point 1 is finished,
    // point 2 is unlocked and the others are locked.
    std::string states;
    for (int id = 1; id <= 9; ++id) states += std::to_string(Point(id).GetStatus());
    states += ' ';
    for (int id = 1; id <= 4; ++id) states += std::to_string(Deco().FindArea(id)->GetStatus());
    return states;
  }
};

TEST_F(DecoRules, EachBuildingOpensWhatWaitedForIt) {
  EXPECT_EQ(States(), "100000000 2000");
  // Point 2 completes stage 11, so stage 12 opens points 3 and 4. Point 3 then completes stage 12
  // although point 4 stays at 1, and area 2 opens; its point 6 goes straight to 2 because its
  // price is below 0.
  const std::pair<int, const char*> steps[] = {
      {1, "310000000 2000"}, {2, "331100000 2000"}, {3, "333112100 3100"}};  // rare coins hold nothing back
  for (auto [id, states] : steps) {
    Build({id});
    EXPECT_EQ(States(), states);
  }
  Deco().LoadWorlds();
  EXPECT_EQ(States(), "333112100 3200");
  EXPECT_EQ(World().GetCurrentStageId(), 21);
  EXPECT_EQ(Deco().GetLockArea()->Id(), 3);
}

// Leaving out UnlockNextAfterFirstBuy imitates a game that ended right after the building. The
// load has to open point 2 by itself, from the dependence test in the stage's constructor.
TEST_F(DecoRules, LoadingOpensWhatTheSaveHasEarnedAndTheLastAreaOpensTheNextWorld) {
  Point(1).Buy();
  Point(1).BuyFirstItem(11);
  Deco().LoadWorlds();
  EXPECT_EQ(States(), "310000000 2000");

  Build({2, 3, 5, 6, 7});
  EXPECT_EQ(States(), "333133300 3300") << "area 2 names no next one";
  Deco().LoadWorlds();
  EXPECT_EQ(States(), "333133310 3320");

  // IsFinish is more than a query: once it holds, it unlocks world 2, which is why point 9 is
  // checked before and after it. TryWorldFinish still fails, since it also counts areas 901 and
  // 902.
  EXPECT_FALSE(World().IsFinish());
  Build({8});
  EXPECT_FALSE(Point(9).SuggestTest());
  EXPECT_FALSE(World().TryWorldFinish());
  EXPECT_TRUE(World().IsFinish()) << "the areas of events don't count";
  EXPECT_TRUE(Point(9).SuggestTest());
}

TEST_F(DecoRules, APointTakesItsPriceOnceAndPaysOnce) {
  const int diamonds = Diamonds();
  SetCoins(9);
  EXPECT_FALSE(Point(1).Purchase());
  EXPECT_TRUE(Point(1).BuyFirstItem(11).rewards.empty());
  // 30 coins would pay the 20 for point 2, so only its lock can refuse the purchase. Point 1 then
  // takes 10 and leaves 20.
  SetCoins(30);
  EXPECT_FALSE(Point(2).Purchase()) << "it is locked";
  EXPECT_TRUE(Point(1).Purchase());
  EXPECT_FALSE(Point(1).Purchase());
  EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Coin), 20);

  Point(1).BuyFirstItem(12);
  Point(1).BuyFirstItem(11);
  EXPECT_EQ(Point(1).CurrentItem()->Id(), 12);
  EXPECT_EQ(Diamonds(), diamonds + 3);
}

// Point 3 is owned but has no design when the game ends. The first load places 31 and pays 7
// diamonds; the second shows that they aren't paid again.
TEST_F(DecoRules, APointWithOneDesignThatWasOnlyPaidForIsFinishedAtTheNextStartAndPays) {
  Build({1, 2});
  const int diamonds = Diamonds();
  Point(3).Buy();
  Deco().LoadWorlds();
  Deco().LoadWorlds();
  EXPECT_EQ(Point(3).CurrentItem()->Id(), 31);
  EXPECT_EQ(States(), "333112100 3200");
  EXPECT_EQ(Diamonds(), diamonds + 7);
}

// No table has a design 99. An unbuilt point falls back to its default, 10; a built one gets 11,
// the first of its list.
TEST_F(DecoRules, ADesignThatTheTablesHaveLostGivesWayToAnother) {
  Point(1).ChangeItemSilence(99);
  Deco().LoadWorlds();
  EXPECT_EQ(Point(1).CurrentItem()->Id(), 10);
  Build({1});
  Point(1).ChangeItemSilence(99);
  Deco().LoadWorlds();
  EXPECT_EQ(Point(1).CurrentItem()->Id(), 11);
}

TEST_F(DecoRules, ADesignThatOnlyNewerContentHasIsThereAgainWithIt) {
  // A save that has seen newer content than this keeps the unknown 99 on record, and another
  // design merely stands in for it.
  StorageManager::Instance().OwnRecord<StorageContentVersion>().highest = "v999_0_0";
  Point(1).ChangeItemSilence(99);
  Deco().LoadWorlds();
  EXPECT_EQ(Point(1).CurrentItem()->Id(), 10) << "shown meanwhile";
  Build({1});
  Point(1).ChangeItemSilence(99);
  Deco().LoadWorlds();
  EXPECT_EQ(Point(1).CurrentItem()->Id(), 11);

  std::string newer(kVillage);
  // The text found starts right after the bracket that closes point 1's ItemList, so one place
  // earlier is still inside the list, which becomes [11, 12, 99].
  newer.insert(newer.find(", \"RewardId\": [101], \"RewardNumber\": [3]") - 1, ", 99");
  newer.replace(newer.find("{\"Id\": 12}"), 10, "{\"Id\": 12}, {\"Id\": 99}");
  DecorationConfigManager::Instance().InitConfig(newer);
  Deco().LoadWorlds();
  EXPECT_EQ(Point(1).CurrentItem()->Id(), 99);
}

// Designs are matched by their place in ItemList: 12 is second for point 1, as 42 is for point 4.
// Since 42 has a Source, it must first be given. LeadDependedNode goes the other way, from 41 back
// to 11.
TEST_F(DecoRules, AFollowerTakesTheDesignAtTheSamePlaceWhenItIsThePlayersToHave) {
  Build({1, 2, 4});
  Point(1).ReplaceItem(12);
  EXPECT_EQ(Point(4).CurrentItem()->Id(), 41) << "an event hasn't given the other yet";
  Deco().UnlockDecoBuilding(42, false);
  Point(1).ReplaceItem(12);
  EXPECT_EQ(Point(4).CurrentItem()->Id(), 42);
  Point(4).LeadDependedNode(41);
  EXPECT_EQ(Point(1).CurrentItem()->Id(), 11);
}

// Points 6 and 7 share level 1, so table order decides; point 5 has level 3. Point 4 comes up only
// when no point of the main progress is left, and point 8 is still locked.
TEST_F(DecoRules, TheFirstPointOfTheLowestLevelIsSuggestedAndRareCoinsComeLast) {
  Build({1, 2, 3});
  for (int id : {6, 7, 5, 4}) {
    EXPECT_EQ(World().GetSuggestNode(), &Point(id));
    Build({id});
  }
  EXPECT_EQ(World().GetSuggestNode(), nullptr);
}

// The list begins with point 5 at 500 coins. With 499 the answer is no, although point 7 costs
// only 5.
TEST_F(DecoRules, TheRedPointAsksForTheFirstSuggestedPointAlone) {
  Build({1, 2, 3, 4});
  World().UpdateSuggestNode();
  SetCoins(499);
  EXPECT_FALSE(Deco().CanBuyOrGet());
  SetCoins(500);
  EXPECT_TRUE(Deco().CanBuyOrGet());
  Point(5).Purchase();
  EXPECT_TRUE(Deco().CanBuyOrGet()) << "its design is still to be chosen";
}

// Areas 901 and 902 share ShowArea 5. Receiving 901 puts it in place of the default 902, while
// area 1 has no such place and is unaffected.
TEST_F(DecoRules, AreasThatShareAPlaceShowOneAtATime) {
  auto& places = DecoExtendAreaManager::Instance();
  EXPECT_FALSE(places.CanShowArea(901));
  EXPECT_TRUE(places.ReceiveExtendArea(*Deco().FindArea(901)));
  EXPECT_FALSE(places.ReceiveExtendArea(*Deco().FindArea(901)));
  Deco().LoadWorlds();
  EXPECT_TRUE(places.CanShowArea(901) && places.CanShowArea(1));
  EXPECT_FALSE(places.CanShowArea(902));
}

// DayStep begins at -1 and counts from 0, while RewardIndex counts from 1: the second building is
// step 1 and pays index 2. The fifth ends the day, which leaves day 1 at step -1.
TEST_F(DecoRules, TheStepsOfADayPayOnceAndItsLastBeginsTheNext) {
  auto& days = DaysManager::Instance();
  const int diamonds = Diamonds();
  Build({1, 2});
  EXPECT_EQ(days.GetDayStepReward(true), (std::vector<ResData>{{101, 20}, {105, 1}}));
  EXPECT_EQ(Diamonds(), diamonds + 3 + 20);
  Build({4, 3, 5});
  EXPECT_EQ(days.DayStep(), 3) << "rare coins are no step";
  Point(7).Buy();
  const auto earned = Point(7).BuyFirstItem(-1);
  EXPECT_TRUE(earned.isNewDay);
  EXPECT_EQ(earned.rewards, (std::vector<ResData>{{101, 50}}));
  EXPECT_EQ(std::pair(days.DayNum(), days.DayStep()), std::pair(1, -1));

  const int before = Diamonds();
  Build({8, 9});
  EXPECT_EQ(Diamonds(), before + 9) << "the day before has paid at the same step";
}

TEST_F(DecoRules, ASaveFromBeforeTheDaysIsCreditedOnce) {
  // The days take 5, 6 and 7 buildings. So 8 buildings fill the first and put three into the
  // second, at step 2, and 18 fill them all, with nothing to credit.
  const struct {
    int built, day, step, diamonds;
  } cases[] = {{0, 0, -1, 0}, {2, 0, 1, 1}, {5, 1, -1, 3}, {8, 1, 2, 11}, {18, 3, -1, 0}};
  auto& days = DaysManager::Instance();
  for (auto [built, day, step, credit] : cases) {
    ClearStorage(Save().days);
    const int diamonds = Diamonds();
    days.HaveRetrieveReward(built);
    days.HaveRetrieveReward(built);
    EXPECT_EQ(std::tuple(days.DayNum(), days.DayStep(), Diamonds() - diamonds), std::tuple(day, step, credit)) << built;
  }
}

}  // namespace
