/*
 * Plays the clean-up event from its poster to its last board, partly by tapping through the
 * windows and partly by calling the model. Tables builds small configurations with round rewards,
 * so that a gain in diamonds shows which of them were paid. Join goes straight to a joined event,
 * Look reveals the board in its window, and Clear marks cells behind the model's back to bring a
 * board close to done. Gained then compares the diamonds with those at the start of the test.
 */
#include "activity/fishpond/FishPondCleanupModel.h"
#include "merge/MergeMainController.h"
#include "merge/MergeNeighbours.h"
#include "store/StoreFixture.h"

namespace {

using namespace UINameConst;

constexpr std::string_view kAtHome = "Dc_HomeFishPondCleanup", kInStrip = "Dc_GameFishPondCleanup";
constexpr int kToken = ResourceId::Fishpond_token, kCarrot = 101203, kBread = 111104, kChest = 1200101;

FishPondCleanupModel& Model() { return FishPondCleanupModel::Instance(); }
std::string Cell(int index) { return Format("Root/Grid/Cell{0}", {index}); }

// The first cell asks for a carrot and all others for bread, or 2 tokens. A cell pays 1 diamond, a row 10, a diagonal
// 100, and the board a chest. The second board costs 5,000 diamonds, and pays 2, 20, 200 and 2,000.
std::string Tables(int boards, int cells = 25) {
  // The rewards of the first board use separate digits: 221 is 1 for the cell, 10 for each of two
  // lines and 100 for each of two diagonals. Only level 1 has an unlock price.
  std::string configs, rows;
  for (int level = 0; level < boards; ++level) {
    configs +=
        Format(R"({0}{{"Id": {1}, "Level": {1}, "RowReward": [101], "RowRewardCount": [{4}],
        "DiagonalsReward": [101], "DiagonalsRewardCount": [{5}], "FullReward": [{2}], "FullRewardCount": [{6}],
        "UnlockConsume": {3}}})",
               {configs.empty() ? "" : ",", level, level == 1 ? 101 : kChest, level == 1 ? "[101, 5000]" : "[101]",
                10 * (level + 1), 100 * (level + 1), level == 1 ? 2000 : 1});
    // The Id is made of both numbers, so that two boards never share one: cell 3 of the second
    // board gets 103.
    for (int index = 0; index < cells; ++index)
      rows += Format(
          R"({0}{{"Id": {1}, "Level": {2}, "Index": {3}, "ItemId": {4}, "UnlockReward": [101],
          "UnlockRewardCount": [{5}], "Fishpondtoken": 2}})",
          {rows.empty() ? "" : ",", 100 * level + index, level, index, index == 0 ? kCarrot : kBread, level + 1});
  }
  return R"({"fishpondcleanupconfig": [)" + configs + R"(], "fishpondcleanupboard": [)" + rows + "]}";
}

class FishPondTest : public Playing<GameTest> {
 protected:
  void Join(int boards = 2) {
    StartEvent("FISHPOND_CLEANUP", 24, 72, Tables(boards));
    Model().Join();
  }
  void Look() {
    Open(UIFishPondCleanupMain);
    Pass(0.6);
    Tap("Root/Hidden/ShowButton");
  }
  // Writes the state straight into the record of the present level, so nothing is taken or paid
  // for these cells. Lines that are completed here earn nothing; a later TurnIn must complete one
  // to be paid for it.
  static void Clear(const std::vector<int>& cells) {
    for (int cell : cells) Model().RecordOf({})->boards[Model().Saved().level]->items[cell]->state = 1;
  }
  static void ClearAllBut(int open) {
    for (int cell = 0; cell < Model().kCells; ++cell)
      if (cell != open) Clear({cell});
  }
  // The 2 tokens are the price set in Tables. The first tap opens the question and the second
  // confirms it. The cell's item must not be on the main board, or that would be taken instead of
  // the tokens.
  void Swap(int cell) {
    Gain(kToken, 2);
    Tap(Cell(cell));
    Tap("Root/Button");
  }
  static bool IsMarked(int cell) {
    return MergeMainController::Instance()->Board().GetGridByIndex(cell)->board->GetItem("GarageCleanup")->Active();
  }
  static int ItemAt(int cell) { return MergeManager::Instance().GetBoardItem(cell, MergeBoardEnum::Main)->id; }
  int Gained() const { return Has(Diamond) - diamonds; }

  // A member of the fixture, so it is read before the body of the test runs and earns anything.
  const int diamonds = Has(Diamond);
};

TEST_F(FishPondTest, ThePosterJoinsHoweverItIsLeftAndOnlyThenTheStripHasATile) {
  StartEvent("FISHPOND_CLEANUP");
  int reports = 0;
  GameBIManager::Instance().onGameEvent += [&](GameEventType type, auto&, auto&, auto&) {
    reports += type == GameEventType::GameEventFishbondCleanParticipate;
  };
  Pass(1.1);
  EXPECT_FALSE(OnEntry(kInStrip));
  ComeHome();
  ASSERT_TRUE(Shows(UIPopupFishPondCleanupStart) && OnEntry(kAtHome));
  Pass(2);
  // Closing the poster counts as joining too: the pond opens, and participation is reported once.
  Tap("Root/CloseButton");
  ASSERT_TRUE(Shows(UIFishPondCleanupMain));
  EXPECT_EQ(reports, 1);
  Tap("Root/Hidden/ShowButton");
  Tap("Root/Playable/PlayButton");
  EXPECT_TRUE(PassUntil([] { return OnEntry(kInStrip); }));
}

TEST_F(FishPondTest, TheBoardMarksWhatIsAskedForFromTheRevealUntilItIsHandedInOrTheTimeIsUp) {
  Join();
  PutItem(30, kCarrot);
  PutItem(31, kCarrot);
  PutItem(32, kBread);
  PutItem(23, 101102);
  Pass(1.1);
  // The items lie on the main board already, but a hidden pond must not give away what it asks
  // for.
  EXPECT_FALSE(IsMarked(31) || IsMarked(32));
  EXPECT_TRUE(OnEntry(kInStrip, "RedPoint"));
  Look();
  EXPECT_TRUE(IsMarked(31) && IsMarked(32) && !IsMarked(23));
  EXPECT_TRUE(Find("Root/Hand")->Active());

  Tap(Cell(0));
  Tap("Root/Button");
  // With two carrots at hand just one is taken, here the one in the lower grid position. The
  // slider shows 100 * 1 / 25 = 4%.
  EXPECT_TRUE(ItemAt(30) == -1 && ItemAt(31) == kCarrot);
  EXPECT_EQ(Gained(), 1);
  EXPECT_EQ(TextAt("Root/Playable/Slider/Text"), "4%");
  EXPECT_TRUE(Find(Cell(0) + "/Finish")->Active() && !Find("Root/Hand")->Active());
  // Only cell 0 asks for a carrot, so the second one loses its mark, while other cells still want
  // the bread.
  EXPECT_TRUE(!IsMarked(31) && IsMarked(32));

  Tap(Cell(1));
  ASSERT_TRUE(Shows(UIPopupFishPondCleanupSubmit));
  // The time runs out while the question is open. Both windows have to go, and a late TurnIn must
  // leave the bread where it is.
  Skip(3 * kDay);
  Pass(1.5);
  EXPECT_FALSE(Shows(UIPopupFishPondCleanupSubmit) || Shows(UIFishPondCleanupMain) || IsMarked(32));
  EXPECT_TRUE(Model().Saved().isActivityEnd);
  Model().TurnIn(1, /*isUseToken=*/false);
  EXPECT_EQ(ItemAt(32), kBread);
}

TEST_F(FishPondTest, WhereNoFishAreSoldACellTellsOfTheItemThatIsMissing) {
  Join();
  Look();
  EXPECT_FALSE(Find("Root/Coupons")->Active() || Find(Cell(1) + "/Asked/Coupons")->Active());
  Tap(Cell(1));
  EXPECT_TRUE(Shows(UIPopupMergeInformation));
}

TEST_F(FishPondTest, ACellIsClearedOnlyOnceAndOnlyForWhatItTakes) {
  Join();
  Gain(kToken, 3);
  Model().TurnIn(1, /*isUseToken=*/true);
  EXPECT_EQ(Gained(), 0) << "still hidden";
  Model().RevealBoard();
  Model().TurnIn(0, /*isUseToken=*/false);
  EXPECT_EQ(Gained(), 0) << "no carrot";
  Model().TurnIn(1, /*isUseToken=*/true);
  // Cell 1 took 2 of the 3 tokens, so the 1 that is left can't pay for cell 2. The next call
  // offers bread for cell 1, which is cleared already, so the bread stays.
  Model().TurnIn(2, /*isUseToken=*/true);
  PutItem(31, kBread);
  Model().TurnIn(1, /*isUseToken=*/false);
  Pass(0.1);
  Kill();
  EXPECT_EQ(std::tuple(Gained(), Has(kToken), ItemAt(31)), std::tuple(1, 1, kBread));
  EXPECT_EQ(Model().ClearedCount(Model().GetBoard()), 1);

  Option("鱼塘", "IsHaveAll", "true");
  Model().TurnIn(0, /*isUseToken=*/false);
  EXPECT_EQ(Gained(), 2) << "a tester needs no carrot";
}

TEST_F(FishPondTest, LinesPayOnTopOfTheCell) {
  struct Case {
    std::vector<int> cleared;
    int cell, pays;
    std::size_t lines;
  };
  // Each case clears one cell and counts the lines that this completes. In the first, cell 4 is
  // still missing from the row. In the fifth, the diagonal was whole before and cell 1 isn't on
  // it, so it doesn't pay again. In the last, the middle completes its row, its column and both
  // diagonals: 1 + 2 * 10 + 2 * 100 = 221.
  const Case cases[] = {
      {{0, 1, 2, 5}, 3, 1, 0},       {{5, 6, 7, 8}, 9, 11, 1},
      {{1, 6, 11, 21}, 16, 11, 1},   {{4, 8, 12, 20}, 16, 101, 1},
      {{0, 6, 12, 18, 24}, 1, 1, 0}, {{2, 7, 17, 22, 10, 11, 13, 14, 0, 6, 18, 24, 4, 8, 16, 20}, 12, 221, 4},
  };
  Join();
  Gain(kToken, 100);
  for (auto& each : cases) {
    // The marks of one case must not complete a line in the next, and a cleared record needs its
    // board revealed again before TurnIn does anything.
    Model().Clear();
    Model().RevealBoard();
    Clear(each.cleared);
    EXPECT_EQ(Model().GetLine(each.cell).size(), each.lines) << each.cell;
    const int before = Has(Diamond);
    Model().TurnIn(each.cell, /*isUseToken=*/true);
    EXPECT_EQ(Has(Diamond) - before, each.pays) << each.cell;
  }
}

TEST_F(FishPondTest, ACleanBoardIsFollowedByTheNextAndTheLastOneEndsTheEvent) {
  Join();
  Look();
  ClearAllBut(12);
  Swap(12);
  // The four lines through the middle pay along with the full board, whose chest is an item and so
  // waits among the rewards of the merge board.
  EXPECT_EQ(Gained(), 221);
  EXPECT_EQ(MergeManager::Instance().GetRewardItem(0, MergeBoardEnum::Main)->id, kChest);
  Pass(3.5);
  EXPECT_TRUE(Find("Root/Finish")->Active());
  EXPECT_EQ(TextAt("Root/Playable/Slider/Text"), "100%");
  Pass(1.2);
  EXPECT_EQ(TextAt("Root/ActivityNumber"), "2/2");
  EXPECT_TRUE(Find(Cell(12) + "/QuestionMark")->Active());

  // Revealing the second board doesn't unlock it, so a tap opens no question although the tokens
  // are there.
  Tap("Root/Hidden/ShowButton");
  Gain(kToken, 2);
  Tap(Cell(3));
  EXPECT_FALSE(Shows(UIPopupFishPondCleanupSubmit)) << "locked";
  EXPECT_FALSE(Model().UnlockLevel());
  Gain(Diamond, 5000);
  Tap("Root/Locked/StartButton");
  EXPECT_EQ(Gained(), 221);

  ClearAllBut(3);
  Swap(3);
  // Cell 3 lies on no diagonal. It pays 2, its row and column 20 each and the full board 2,000, on
  // top of the 221 from before.
  EXPECT_EQ(Gained(), 221 + 2 + 2 * 20 + 2000);
  EXPECT_TRUE(Shows(UIFishPondCleanupMain));
  Pass(5);
  EXPECT_FALSE(Shows(UIFishPondCleanupMain) || OnEntry(kInStrip));
  FishPondCleanupModel::ShowEndPopup(*Model().RecordOf({}));
  EXPECT_TRUE(TextAt("Root/Text").starts_with("Every pond is clean"));
}

TEST_F(FishPondTest, TablesWithoutAWholeBoardOpenNothing) {
  // One cell short of 25, the only board is not whole, and an event without boards must not show
  // itself.
  StartEvent("FISHPOND_CLEANUP", 24, 72, Tables(1, /*cells=*/24));
  ComeHome();
  EXPECT_FALSE(Shows(UIPopupFishPondCleanupStart) || OnEntry(kAtHome));
}

TEST_F(FishPondTest, TheShippedBoardsAreWholeAndAskOnlyForWhatOrdersDo) {
  StartEvent("FISHPOND_CLEANUP");
  EXPECT_EQ(Model().BoardCount(), 3);
  for (auto& cell : FishPondCleanupConfigManager::Instance().FishPondCleanupBoardList)
    EXPECT_TRUE(MergeNeighbours::Instance().isOrderItem(cell.ItemId)) << cell.Id;
}

using FishPondShop = Paying;

TEST_F(FishPondShop, ACellWithoutItemAndTokensLeadsToParcelsThatGoWithTheEvent) {
  const std::string parcel = "Root/ScrollViewGroup/ScrollView1/Viewport/Content/FishBundle1201";
  StartEvent("FISHPOND_CLEANUP", 24, 72, Tables(1));
  Model().Join();
  Model().RevealBoard();
  Open(UIFishPondCleanupMain);
  Pass(0.6);
  Tap(Cell(7));
  ASSERT_TRUE(Shows(UIStore));
  Tap(parcel + "/BuyButton");
  ASSERT_TRUE(PassUntil([this] { return Shows(UIPopupReward); }));
  EXPECT_GT(Has(kToken), 0);
  EXPECT_EQ(TextAt("Root/Coupons/Text"), std::to_string(Has(kToken)));
  EXPECT_EQ(Model().Saved().packBuyCount(), 1);

  // The reference is taken while the parcel is shown, so that it turns false once the node is
  // destroyed. The wait is a little over a second to let the tick notice the new end time.
  const Ref<Node> cell = Find(parcel);
  Model().SetTempEndTime(/*isStep=*/false, 0);
  Pass(1.1);
  EXPECT_FALSE(cell);
}

}  // namespace
