/*
 * Checks the merge board's manager, first rule by rule on small tables and then in a long random
 * game. The tests on MergeManagerTest begin as a new player, set up cells by hand, move the clock
 * with Skip and compare the answers. Several of the manager's questions also update the item they
 * are asked about, so the order of calls within a test matters. The long game runs on the plain
 * BoardFixture: it counts the items before and after each checked move, and compares the save
 * across restarts and kills.
 */
#include <set>

#include "merge/BoardFixture.h"
#include "merge/MergeManager.h"
#include "merge/testing/RandomPlayer.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
constexpr int kMinute = 60;

// A rose (11 to 13), a bush that gives roses three at a time (41) and a store of them (42), its slow twin (43), a
// rosebed that fills by itself (44), a bird house that eats (45), experience (61) and a chest that opens in half an
// hour.
constexpr auto kTables = R"({
  "mergeline": [{"Id": 1, "Output": [11, 12, 13]}, {"Id": 4, "Output": [41, 42, 43]}],
  "mergeitem": [
    {"Id": 11, "In_line": 1, "Type": 1, "Level": 1, "Next_level": 12, "Bubble_rate": [100], "Day_bubble_count": 9,
     "Unlcok_power_bubble": [0, 1]},
    {"Id": 12, "In_line": 1, "Type": 1, "Level": 2, "Pre_level": 11, "Next_level": 13, "Gallery_award": [101, 1]},
    {"Id": 13, "In_line": 1, "Type": 1, "Level": 3, "Pre_level": 12, "Next_level": -1},
    {"Id": 41, "In_line": 4, "Type": 1, "Level": 1, "Next_level": 42, "Output": [11, 12], "Power": [1, 0],
     "Output_amount": 3, "Output_cost": [1, 2], "Cd_time": 10, "Max_Drop_Interval": [0, 3]},
    {"Id": 42, "In_line": 4, "Type": 1, "Level": 2, "Next_level": 43, "Output": [11], "Power": [1],
     "Output_amount": 2, "Max_output_amount": 6, "Output_cost": [1, 1], "Cd_time": 10},
    {"Id": 43, "In_line": 4, "Type": 1, "Level": 3, "Next_level": -1, "Output": [11], "Power": [1],
     "Output_amount": 2, "Max_output_amount": 6, "Output_cost": [1, 1], "Cd_time": 10, "Is_product_all_cd": true},
    {"Id": 44, "In_line": 5, "Type": 1, "Level": 1, "Next_level": -1, "TimeOutput_cost": [2, 3600], "TimeOutput": [11],
     "TimeOutputPower": [1], "Time_output_amount": 1, "Time_max_output_amount": 3},
    {"Id": 45, "In_line": 6, "Type": 99, "Level": 1, "Next_level": -1, "Produce_cost": [11, 12], "Output": [13],
     "Power": [1], "Output_amount": 2, "Max_output_amount": 2, "Output_cost": [1, 1], "Cd_time": 1},
    {"Id": 61, "In_line": 7, "Type": 6, "Level": 1, "Next_level": -1, "Value": 5},
    {"Id": 71, "In_line": 8, "Type": 1, "Level": 1, "Next_level": -1, "Active_cost": [3, 30]}],
  "level": [], "boardgrid": [{"Id": 1, "ItemId": 42, "State": 1}, {"Id": 2, "ItemId": 11, "State": 0},
                             {"Id": 3, "ItemId": 12, "State": -1}],
  "bag": [{"Id": 1, "CointCost": 0}, {"Id": 2, "CointCost": 0}, {"Id": 3, "CointCost": 0}, {"Id": 4, "CointCost": 10}],
  "bagbuilding": [{"Id": 1, "CointCost": 0}, {"Id": 2, "CointCost": 5}], "choicechest": []})";

// The bubble tests rest on the first two numbers: three bubbles a day, with 120 seconds between
// them.
constexpr auto kNumbers =
    R"([{"Id": 1, "Key": "TodayMaxBubbleCount", "Value": "3"}, {"Id": 2, "Key": "ProductBubbleCD", "Value": "120"},
                               {"Id": 3, "Key": "reward_infirst_level", "Value": "5"}])";

// The base class has set up its game before this constructor runs, so that game is ended and the
// preferences are wiped before a new one starts on kTables. Without the wipe, one test's save
// could reach the next. The global tables get empty lists, so the numbers in kNumbers are the only
// ones set here.
struct MergeManagerTest : BoardFixture {
  MergeManagerTest() {
    End();
    Preferences::DeleteAll();
    Start(kTables);
    auto& globals = GlobalConfigManager::Instance();
    Json document(Json::Object{});
    for (auto* table : globals.Tables()) document.Set(table->key, Json::List{});
    document.Set("globalconfignumber", Json::Parse(kNumbers));
    globals.InitConfig(document.Write());
  }
};

// The "boardgrid" ids count from 1 and the cells from 0, so row 1 fills cell 0. State 0 puts a web
// over the item and -1 a box. Cell 3 has no row and holds nothing. The bag begins with the places
// that cost 0: three of the four rows, and one of the two for buildings.
TEST_F(MergeManagerTest, ANewPlayerFindsTheFirstBoardAndKeepsIt) {
  EXPECT_EQ(Board().items.size(), 63u);
  EXPECT_EQ(Id(0), 42);
  EXPECT_EQ(Cell(0).storeMax, 2) << "a generator begins with its products";
  EXPECT_TRUE(Boards().IsLockWeb(1, kMain));
  EXPECT_TRUE(Boards().IsBox(2, kMain));
  EXPECT_EQ(Id(3), -1);
  EXPECT_EQ(Boards().GetBagCapacity(kMain), 3);
  EXPECT_EQ(Boards().GetBagCapacity(kMain, BagType::Building), 1);

  // Reading the save back must change nothing, so loading may not refill, restart or add anything
  // on its own.
  auto before = Saved();
  StorageManager::Instance().SaveToLocal();
  End();
  Start(kTables);
  EXPECT_TRUE(Saved() == before);
}

TEST_F(MergeManagerTest, AStoreRefillsWithEveryWholeCoolDown) {
  struct Case {
    int id, left, minutes, then;
  };
  // Items 42 and 43 gain 2 products every 10 minutes and hold 6 at most. 25 minutes are two whole
  // cool downs, so 0 becomes 4; 5 plus 2 stops at 6. The 43 refills only once it is empty, so with
  // 1 left it stays at 1.
  for (auto& [id, left, minutes, then] : std::vector<Case>{{42, 0, 25, 4},
                                                           {42, 0, 9, 0},
                                                           {42, 5, 10, 6},
                                                           {42, 0, 999, 6},
                                                           {42, 6, 25, 6},
                                                           {42, 0, -60, 0},
                                                           {43, 0, 25, 4},
                                                           {43, 1, 25, 1}}) {
    Put(5, id);
    auto& store = Cell(5);
    store.storeMax = left;
    // Both clocks are set because 42 counts from inCdTime and 43 from productTime. Left at zero,
    // they would make an empty store count as new, and it would be filled to its most at once.
    store.productTime = store.inCdTime = Boards().Now();
    Skip(minutes * kMinute);
    SCOPED_TRACE(Format("{0} with {1} after {2}", {id, left, minutes}));
    const auto version = StorageManager::Instance().LocalVersion();
    Boards().RefreshMaxStoreCount(store);
    EXPECT_EQ(store.storeMax, then);
    const bool isSomethingToSave = then > left || minutes < 0;  // a clock that was wrong is set
    EXPECT_EQ(StorageManager::Instance().LocalVersion() > version, isSomethingToSave);
  }
}

// Item 41 has no Max_output_amount, so it counts its products up to 3 and cools down from the last
// one. After 4 of its 10 minutes, 6 remain; speeding it up by just those 6 moves the start back
// far enough to bring all three products back together.
TEST_F(MergeManagerTest, APlainGeneratorCoolsDownAsAWhole) {
  Put(5, 41);
  EXPECT_EQ(Boards().GetLeftProductCount(5, kMain), 3);
  for (int i = 0; i < 3; ++i) Boards().RecordProductInfo(5, kMain);
  Skip(4 * kMinute);
  EXPECT_EQ(Boards().GetLeftProductCount(5, kMain), 0);
  EXPECT_EQ(Boards().GetLeftProductTime(5, kMain).seconds, 6 * kMinute);
  Boards().SpeedUpAllItem(6 * kMinute, kMain);
  EXPECT_EQ(Boards().GetLeftProductCount(5, kMain), 3);
}

// The intervals [0, 3] belong to the outputs [11, 12]: 11 has no limit, and 12 is due after three
// products without it. The question itself sets the count back to 0, which is why asking a second
// time gives 0.
TEST_F(MergeManagerTest, AProductThatWasMissingForTooLongIsDue) {
  Put(5, 41);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(Boards().GetDropIntervalOutputId(5, kMain, 1), 0);
    Boards().RecordDropInterval(5, 11, kMain);
  }
  EXPECT_EQ(Boards().GetDropIntervalOutputId(5, kMain, 1), 12);
  EXPECT_EQ(Boards().GetDropIntervalOutputId(5, kMain, 1), 0);
}

// The second minute is added to what is left of the first, giving 120,000 ms. The product recorded
// in that time leaves the store at its 2; the one recorded after 120 seconds brings it down to 1.
TEST_F(MergeManagerTest, WhileProductionIsUnlimitedNothingIsCounted) {
  Put(5, 42);
  Boards().AddUnlimitedProductTime(60'000, kMain);
  Boards().AddUnlimitedProductTime(60'000, kMain);
  EXPECT_EQ(Boards().UnlimitedProductLeftTime(kMain), 120'000);
  Boards().RecordProductInfo(5, kMain);
  EXPECT_EQ(Boards().GetLeftProductCount(5, kMain), 2);
  Skip(120);
  Boards().RecordProductInfo(5, kMain);
  EXPECT_EQ(Boards().GetLeftProductCount(5, kMain), 1);
}

TEST_F(MergeManagerTest, ATimedProducerFillsUpToItsMost) {
  Put(5, 44);
  auto& bed = Cell(5);
  // Two and a half cycles of an hour make two products. Asking does not restart the clock, so the
  // second question adds two more, and 2 + 2 stops at the most of 3.
  Skip(3600 * 5 / 2);
  EXPECT_FALSE(Boards().IsTimeProductInCD(5, kMain));
  EXPECT_EQ(bed.timeStoreMax, 2);
  Boards().IsTimeProductInCD(5, kMain);
  EXPECT_EQ(bed.timeStoreMax, 3);
  // Recording a product is what restarts the clock, so a whole hour is left again. The rose is now
  // held by the producer itself and not by a cell.
  Boards().RecordTimeProductItem(5, 11, kMain);
  EXPECT_EQ(Boards().GetTimeProductCd(5, kMain).seconds, 3600);
  EXPECT_EQ(Boards().GetTimeProductItems(5, kMain), std::vector{11});

  MergeRules rules(kMain);
  while (!Boards().MergeBoardIsFull(kMain)) Put(Boards().FindEmptyGrid(5, kMain), 12);
  EXPECT_FALSE(rules.FreeTimeProductItem(5)) << "it holds the rose until there is room";
  // Cell 6 is the only free one, so the rose can land nowhere else.
  Boards().RemoveBoardItem(6, kMain);
  EXPECT_TRUE(rules.FreeTimeProductItem(5));
  EXPECT_EQ(Id(6), 11);
}

// PauseAllCdTime holds the bubble but not the chest. The bubble has 60 seconds and shows 42
// before, during and after the pause of 300, while the chest's half hour loses those 300 along
// with the 18 and the 43. A bubble that is overdue by a second shows 0, not -1.
TEST_F(MergeManagerTest, ClocksOfChestsAndBubbles) {
  Put(5, 71);
  EXPECT_EQ(Boards().GetLeftActiveTime(5, kMain).seconds, 30 * kMinute);
  Put(6, 11, MergeItemStatus::bubble, RefreshItemSource::mergeBubble);
  Skip(18);
  EXPECT_EQ(Boards().GetBubbleLeftCdTime(6, kMain), 42);
  Boards().PauseAllCdTime(kMain);
  Skip(5 * kMinute);
  EXPECT_EQ(Boards().GetBubbleLeftCdTime(6, kMain), 42);
  Boards().ResumAllCdTime(kMain);
  EXPECT_EQ(Boards().GetBubbleLeftCdTime(6, kMain), 42);
  Skip(43);
  EXPECT_EQ(Boards().GetBubbleLeftCdTime(6, kMain), 0);
  EXPECT_EQ(Boards().GetLeftActiveTime(5, kMain).seconds, 30 * kMinute - 18 - 300 - 43);
}

TEST_F(MergeManagerTest, ABubblesKindIsDrawnAsAGeneratorDraws) {
  EXPECT_EQ(Boards().RandomBubbleType(11), 0) << "a draw on a border belongs to the earlier one";
  EXPECT_EQ(Boards().RandomBubbleType(12), 0) << "it has no weights";
}

// Item 11 may come 9 times a day by its own row, so it is the global limit of 3 that ends the
// loop. After the last Skip the 120 seconds are over, which leaves the day's count as the reason
// for the refusal. The count starts again once a day has passed and RefreshBubbleInfo has run.
TEST_F(MergeManagerTest, BubblesKeepTheDaysLimits) {
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(Boards().TodayIsCanProductBubble(11)) << i;
    Boards().RecordBubbleInfo(11);
    Skip(100);
    EXPECT_FALSE(Boards().TodayIsCanProductBubble(11));
    EXPECT_EQ(Boards().GetCreateBubbleCD(), 20);
    Skip(20);
  }
  EXPECT_FALSE(Boards().TodayIsCanProductBubble(11));
  EXPECT_FALSE(Boards().TodayIsCanProductBubble(12)) << "this one never comes in a bubble";
  Skip(86400);
  Boards().RefreshBubbleInfo();
  EXPECT_TRUE(Boards().TodayIsCanProductBubble(11));
}

// The board is 7 cells wide and its indices grow upwards, so 31 + 7 = 38 is the cell above.
TEST_F(MergeManagerTest, NewItemsLandOnTheNearestFreeCell) {
  Clear();
  EXPECT_EQ(Boards().FindEmptyGrid(31, kMain), 31);
  EXPECT_EQ(Boards().FindEmptyGrid(31, kMain, true), 38) << "right above";
  auto fillBut = [](std::set<int> free) {
    for (int i = 0; i < 63; ++i) Cell(i).id = free.contains(i) ? -1 : 11;
  };
  // Cell 28 is the first of its row. Cell 20 is 28 - 7 - 1, which by index alone would pass for a
  // diagonal neighbour, but it lies at the far end of another row. Cell 42 is two rows straight
  // up.
  fillBut({20, 42});
  EXPECT_EQ(Boards().FindEmptyGrid(28, kMain), 42) << "two cells away, not across the edge";
  // Both cells touch 31: 30 is beside it and 39 diagonally above. The one above is taken first.
  fillBut({30, 39});
  EXPECT_EQ(Boards().GetSudokuEmptIndex(31, kMain), 39);
  fillBut({});
  EXPECT_EQ(Boards().FindEmptyGrid(28, kMain), -1);
  EXPECT_TRUE(Boards().MergeBoardIsFull(kMain));
}

TEST_F(MergeManagerTest, AnOrderTakesAllItsItemsOrNone) {
  Clear();
  Put(5, 11);
  Put(6, 12);
  Put(7, 11, MergeItemStatus::locked);
  Boards().AddBagItem(Boards().GetEmptyItem(11, MergeItemStatus::open), kMain);
  // Another board is counted in between, so the main board's counts below must not depend on which
  // board was asked last.
  Boards().Refresh(MergeBoardEnum::ShootMouse);
  Boards().GetMergeItemCounts(MergeBoardEnum::ShootMouse);

  // Two free roses, one on the board and one in the bag, do not make three, so neither may be gone
  // afterwards. The count of 1 leaves out both the rose in the bag and the one under the web.
  EXPECT_FALSE(Boards().ConsumeRequirement({{11, 3}}, kMain)) << "one is under a web";
  EXPECT_EQ(Boards().GetMergeItemCounts(kMain).at(11), 1);
  EXPECT_TRUE(Boards().ConsumeRequirement({{11, 2}}, kMain));
  EXPECT_EQ(Id(5), -1);
  EXPECT_EQ(Id(6), 12);
  EXPECT_EQ(Id(7), 11);
  EXPECT_EQ(Boards().GetBagCount(kMain), 0);

  // The roses lie at places 0 and 2 of the bag, so taking the first must not make the search skip
  // the second or take a neighbour instead.
  for (int item : {11, 12, 11, 13}) Boards().AddBagItem(Boards().GetEmptyItem(item, MergeItemStatus::open), kMain);
  EXPECT_TRUE(Boards().ConsumeRequirement({{11, 2}}, kMain));
  EXPECT_EQ(Boards().GetBagItemCounts(kMain), (MergeManager::Counts{{12, 1}, {13, 1}}));
}

// A reward given twice must be two items: changing the store of one leaves the other at 0. The
// rose added with the last argument true goes to the front, which moves the two gifts to places 1
// and 2.
TEST_F(MergeManagerTest, RewardsWaitEachForItself) {
  auto gift = Boards().GetEmptyItem(42, MergeItemStatus::open);
  Boards().AddRewardItem(*gift, kMain, 2);
  Boards().AddRewardItem(*Boards().GetEmptyItem(11, MergeItemStatus::open), kMain, 1, true);
  EXPECT_EQ(Boards().GetRewardItem(0, kMain)->id, 11);
  Boards().GetRewardItem(1, kMain)->storeMax = 5;
  EXPECT_EQ(Boards().GetRewardItem(2, kMain)->storeMax, 0);
  EXPECT_TRUE(Boards().IsUnLockMergeItem(11));
}

TEST_F(MergeManagerTest, ItemsThatAnUpdateHasRetiredBecomeExperience) {
  Put(5, 11);
  // The id is written straight into the cell to stand for a save with an item that the table does
  // not have. Refresh must deal with it on the board, in the bag and in the list of shown items,
  // where it is forgotten and not replaced.
  Cell(5).id = 99999;
  Boards().AddBagItem(Boards().GetEmptyItem(99999, MergeItemStatus::open), kMain);
  Boards().AddShowedItemId(99999);
  Boards().Refresh(kMain);
  EXPECT_EQ(Id(5), 61);
  EXPECT_EQ(Boards().GetBagItem(0, kMain)->id, 61);
  EXPECT_FALSE(Boards().IsShowedItemId(99999));
  EXPECT_TRUE(Boards().IsShowedItemId(11));
}

// A covered cell goes back to its row in "boardgrid", with both item and cover. Cell 3 has a web
// but no row, so it ends up empty and open.
TEST_F(MergeManagerTest, UnderWebsAndHedgesRetiredItemsGiveWayToWhatANewBoardHasThere) {
  const struct {
    int cell, id;
    MergeItemStatus state;
  } after[] = {{1, 11, MergeItemStatus::locked}, {2, 12, MergeItemStatus::box}, {3, -1, MergeItemStatus::open}};
  for (auto& each : after) Cell(each.cell).id = 99999;
  ASSERT_TRUE(Boards().IsLockWeb(3, kMain));
  Boards().Refresh(kMain);
  for (auto& each : after) {
    EXPECT_EQ(Id(each.cell), each.id);
    EXPECT_EQ(MergeManager::GetMergeItemStatus(Cell(each.cell)), each.state) << each.cell;
  }
}

// Removing by type reaches the rewards as well as the board; an item left waiting there would
// still come out after the event. Other types stay.
TEST_F(MergeManagerTest, AnEndedEventTakesItsItemsAlong) {
  Clear();
  Put(5, 11);
  Put(6, 61);
  Boards().AddRewardItem(*Boards().GetEmptyItem(61, MergeItemStatus::open), kMain, 2);
  EXPECT_TRUE(Boards().HaveItemByLine(7, kMain));
  Boards().RemoveAllItemByType(MergeItemType::exp, kMain);
  EXPECT_EQ(Boards().GetRewardCount(kMain), 0);
  EXPECT_EQ(Id(6), -1);
  EXPECT_EQ(Id(5), 11);
}

// Everything is started a month ahead and the clock is then set back. Without a correction the
// waits would be a month longer. The second pass, 20 seconds on, shows that the new start is kept:
// if each question began the clock anew, the full time would be left again.
TEST_F(MergeManagerTest, ClocksThatBeganInTheFutureBeginNow) {
  constexpr int kMonth = 30 * 86400;
  Skip(kMonth);
  Put(5, 41);
  Put(6, 42);
  Put(7, 71);
  Put(8, 11, MergeItemStatus::bubble, RefreshItemSource::mergeBubble);
  for (int cell : {5, 5, 5, 6, 6}) Boards().RecordProductInfo(cell, kMain);
  Skip(-kMonth);
  for (int passed : {0, 20}) {
    Skip(passed);
    EXPECT_EQ(Boards().GetLeftProductTime(5, kMain).seconds, 10 * kMinute - passed);
    EXPECT_EQ(Boards().GetLeftProductTime(6, kMain).seconds, 10 * kMinute - passed);
    EXPECT_EQ(Boards().GetLeftActiveTime(7, kMain).seconds, 30 * kMinute - passed);
    EXPECT_EQ(Boards().GetBubbleLeftCdTime(8, kMain), kMinute - passed);
  }
}

// The two cells that were kept hold their items, and the added ones are empty: 63 - 2 = 61. The
// answer 7 shows that the width is restored too: cell 1 is taken, so the nearest free cell to 0 is
// the one above it.
TEST_F(MergeManagerTest, ABoardThatLacksCellsGetsThemAndKeepsItsItems) {
  while (Board().items.size() > 2) Board().items.RemoveAt(2);
  Board().width = 0;
  Boards().Refresh(kMain);
  EXPECT_EQ(Id(0), 42);
  EXPECT_EQ(Boards().GetLeftEmptyGridCount(kMain), 61);
  EXPECT_EQ(Boards().FindEmptyGrid(0, kMain), 7);
}

// --- A long game ---

using Held = std::map<int, int>;

// Counts by id over the cells, the bag and the rewards together, so moving an item between them
// changes nothing. Empty cells hold -1 and are left out.
Held Everything() {
  Held held;
  auto& board = *MergeManager::Instance().GetStorageBoard(kMain);
  for (auto* list : {&board.items, &board.bags, &board.rewards})
    for (auto& item : *list)
      if (item->id > 0) ++held[item->id];
  return held;
}

// Whether a move can have made this of that: items appear only from a generator or as a merge's gift, and vanish only
// in a merge or with a generator that has ended.
bool IsFair(const Held& before, const Held& after, bool produced) {
  // Lists each id once for each piece lost or gained. Two 11 merged into a 12 give gone = {11, 11}
  // and come = {12}; a second entry in come is the merge's gift.
  std::vector<int> gone, come;
  for (auto& [id, count] : before)
    for (int i = after.contains(id) ? after.at(id) : 0; i < count; ++i) gone.push_back(id);
  for (auto& [id, count] : after)
    for (int i = before.contains(id) ? before.at(id) : 0; i < count; ++i) come.push_back(id);
  // Without a lost item there is no row to look up, so the checks below read it only where
  // something is gone.
  auto* row = gone.empty() ? nullptr : MergeConfigManager::Instance().GetItemConfig(gone[0]);
  if (produced) return come.size() <= 2 && (gone.empty() || (gone.size() == 1 && row->Onelife > 0));
  if (gone.empty()) return come.empty();
  if (gone.size() == 1) return come.empty() && row->Next_level == -1;  // two tools have become one
  return gone.size() == 2 && gone[0] == gone[1] && come.size() <= 2 && std::ranges::count(come, row->Next_level) > 0;
}

// The fixed seed makes the draws repeatable, so the round and move in a failure message can be
// found again. The large stock of energy keeps the player from running dry, and two of each item
// give every kind with a next level something to merge with.
TEST_F(BoardFixture, NoItemIsEverLostOrDoubled) {
  Random::Seed(20);
  UserData::Instance().SetRes(ResourceId::Energy, 1'000'000, {});
  for (auto& row : MergeConfigManager::Instance().MergeItemList)
    Boards().AddRewardItem(*Boards().GetEmptyItem(row.Id, MergeItemStatus::open), kMain, 2);
  for (int round = 0; round < 10; ++round) {
    RandomPlayer player;
    for (int i = 0; i < 3000; ++i) {
      auto before = Everything();
      auto move = player.Move();
      ASSERT_TRUE(IsFair(before, Everything(), move.produced)) << move.name << " in round " << round << ", move " << i;
      // 300 steps of 30 seconds let two and a half hours pass in each round, so that cool downs
      // end between the moves.
      if (i % 10 == 0) Skip(30);
    }
    auto played = Saved();
    // Even rounds end properly and must keep everything. Odd rounds save, play 100 more moves and
    // are killed: the game must come back exactly as it was saved, with no trace of the later
    // moves.
    if (round % 2 == 0) {
      Restart();
      EXPECT_TRUE(Saved() == played);
    } else {
      StorageManager::Instance().SaveToLocal();
      for (int i = 0; i < 100; ++i) player.Move();
      Kill();
      EXPECT_TRUE(Saved() == played);
    }
  }
}

}  // namespace
