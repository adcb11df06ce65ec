/*
 * Plays through the item windows, the search for a source and the bag with the taps that a player
 * makes. A test sets up rows, board, bag, reward box or diamonds, acts, and then looks at nodes by
 * their paths or at the stored boards. Inform opens an item's window and lets the opening pass,
 * Told gives the id on show, and Search starts a search and returns the hand's place as one
 * number.
 */
#include "economy/StoreHooks.h"
#include "framework/helpers/XUtility.h"
#include "merge/MergeScreenFixture.h"
#include "merge/info/ItemFacts.h"
#include "merge/info/MergeInformation.h"
#include "merge/info/MergeResourceManager.h"

namespace {

using Ids = std::vector<int>;
constexpr int kPot = 101104, kChest = 1200101, kCrate = 1301;
constexpr auto kClose = "Root/CloseButton", kGet = "Root/ButtonGroup/GetButton", kBag = "Root/BottomGroup/BagBtn";

std::string Slot(int slot) { return "Root/UnitList/Viewport/Content/Item" + std::to_string(slot); }
// Writes into the table's own row, so the code under test reads the changed list.
void Set(ListColumn<int>& column, const Ids& ids) { static_cast<Ids&>(column) = ids; }

struct ItemWindowsTest : MergeScreenTest {
  void Inform(int id, MergeInfoOptions options = {}) {
    ASSERT_TRUE(MergeInfoView::Instance().OpenMergeInfo(id, options));
    Pass(0.6);
  }
  // Asks for the shared base class, so it answers for the item window and the box window alike.
  static int Told() {
    auto* window = UIManager::Instance().GetUIWindow<MergeInformationWindow>();
    return window ? window->mergeId() : -1;
  }
  // Where the hand points: a cell, kReward or kInBag + slot.
  static constexpr int kNowhere = -1, kReward = -2, kInBag = 100;
  int Hand() const {
    // A slot's number is its sibling index less one, so the cell at index 2 is slot 1 and reads as
    // 101. Starting at 100 keeps slots apart from the board's cells 0 to 62.
    if (Shows(UINameConst::UIPopupMergePackage))
      return kInBag + Find(Slot(0))->Parent()->FindDeep("Hand")->Parent()->SiblingIndex() - 1;
    auto* hand = UIManager::Instance().GetOpenedWindowByPath(UINameConst::MergeResource);
    if (!hand) return kNowhere;
    const auto place = hand->GetNode()->Position();
    if ((place - MergeMainController::Instance()->rewardBtnTrans()->Position()).Length() < 0.01f) return kReward;
    return Board().PosToIndex(Board().mContent()->ToLocal(place));
  }
  int Search(int id) {
    // Hand looks at the bag first, so a bag left open by an earlier search would hide the new
    // result.
    UIManager::Instance().CloseWindow(UINameConst::UIPopupMergePackage, true);
    MergeResourceManager::Instance().GetMergeResource(id);
    return Hand();
  }
};

// --- Information ---

TEST_F(ItemWindowsTest, FactsAreReadFromTheTablesAndTheCollection) {
  // The present level gives seeds and a pot. One crate more adds the crate, a second pot adds one
  // pot, and 424242 adds nothing because it has no row. The order of the outputs makes no
  // difference.
  Set(Edit(kCart).Output, {kSeeds, kPot});
  for (auto& [next, adds] : std::vector<std::pair<Ids, Ids>>{
           {{kSeeds, kPot, kCrate}, {kCrate}}, {{kSeeds, kPot, kPot}, {kPot}}, {{kPot, kSeeds, 424242}, {}}}) {
    Set(Edit(kCart + 1).Output, next);
    EXPECT_EQ(ItemFacts::NextLevelAdds(Row(kCart)), adds);
  }

  EXPECT_EQ(ItemFacts::Sources(Row(kPot)), Ids{kCart}) << "five carts of one chain are one source";
  Put(31, kCart + 2);
  EXPECT_EQ(ItemFacts::Sources(Row(kPot)), Ids{kCart + 2}) << "the best that the player knows";

  Set(Edit(kChest).Output, {kPot, kCrate, kSeeds});
  // Two chances for three outputs: the seeds in third place must come back without one, and the
  // others must keep theirs after sorting by id.
  Set(Edit(kChest).Output_probability, {50, 30});
  EXPECT_EQ(ItemFacts::Contents(Row(kChest)),
            (std::vector<ItemFacts::Content>{{kCrate, 30}, {kSeeds, {}}, {kPot, 50}}));
  EXPECT_EQ(Row(kChest).Output[0], kPot) << "looking changes no chances";
}

TEST_F(ItemWindowsTest, TheChainKeepsItsSecretsAndAnExcursionReturns) {
  PutInBag(kPot);
  // The pot stands at Item3 of its chain, so the seen level two above it is Item5, and Item6 must
  // stay hidden.
  Boards().AddShowedItemId(kPot + 2);
  Edit(kCart).ShowAnimAsset = "MergeResource";
  Tap(kBag);
  Tap(Slot(0) + "/TipsBtn");
  EXPECT_FALSE(Shows(UINameConst::UIPopupMergePackage));
  EXPECT_TRUE(IsSeen("Root/UnitList/Item3/SelectedBG"));
  EXPECT_TRUE(IsSeen("Root/UnitList/Item5/Icon"));
  EXPECT_TRUE(IsSeen("Root/UnitList/Item6/IconNone"));
  EXPECT_FALSE(IsSeen(kGet)) << "the player has nothing that gives it";

  // Going from the pot to the cart is an excursion: the first close returns to the pot, and the
  // second ends it and brings the bag back.
  Tap("Root/BottomGroup/Content/Item0");
  EXPECT_EQ(Told(), kCart);
  EXPECT_TRUE(IsSeen("Root/AnimGroup/MergeResource"));
  Tap(kClose);
  EXPECT_EQ(Told(), kPot);
  Tap(kClose);
  EXPECT_EQ(Told(), -1);
  EXPECT_TRUE(Shows(UINameConst::UIPopupMergePackage));
}

TEST_F(ItemWindowsTest, AHastyTapBesideTheWindowDoesNotCloseItTwice) {
  // A cart on the board makes the button appear that the third case presses.
  Put(20, kCart);
  // The second press lands beside the window while it is closing. Both ways to close must report
  // once, and the way to the source must not report at all.
  for (auto [button, calls] : {std::pair{kClose, 1}, {"5,700", 1}, {kGet, 0}}) {
    int closed = 0;
    Inform(kPot, {.closed = [&] { ++closed; }});
    Press(button);
    Press("5,700");
    Pass(0.5);
    EXPECT_EQ(closed, calls) << button;
  }
}

TEST_F(ItemWindowsTest, ABoxShowsItsChancesAndTheSizesThatWereSeen) {
  const auto first = "Root/BottomGroup/Content/Item0/TagGroup/Text";
  Inform(kChest);
  EXPECT_EQ(TextOf(first), std::to_string(Row(kChest).Output_probability[0]) + "%");
  // An unseen size doesn't react. Once it counts as seen, the same tap further down turns the
  // window to it.
  Tap("Root/UnitList/Item1");
  EXPECT_EQ(Told(), kChest);
  Boards().AddShowedItemId(kChest + 1);
  // The options stay with the window when it turns to the other size, so that one shows no chances
  // either.
  Inform(kChest, {.isShowProbability = false});
  Tap("Root/UnitList/Item1");
  EXPECT_EQ(Told(), kChest + 1);
  EXPECT_EQ(TextOf(first), "");
  EXPECT_FALSE(MergeInfoView::Instance().OpenMergeInfo(424242));
}

TEST_F(ItemWindowsTest, WhatIsOnSaleCanBeBoughtFromItsChain) {
  int bought = 0;
  auto& store = StoreHooks::Instance();
  // The second item on sale is five levels above the pot, at Item8, and is still unseen.
  store.hasFlashItem = [](int id) { return id == kPot || id == kPot + 5; };
  // The price rises with each purchase: the first takes 6 of the 10 diamonds, the tag then says 7,
  // and the 4 that are left can't pay it. The second tap must bring the notice and take nothing.
  store.flashPrice = [&] { return 6 + bought; };
  store.bookFlashItem = [&] { ++bought; };
  SetDiamonds(10);
  Inform(kPot);
  EXPECT_FALSE(IsSeen("Root/UnitList/Item8/Tip")) << "not what is still a secret";
  Tap("Root/UnitList/Item3");
  EXPECT_EQ(TextOf("Root/UnitList/Item3/Tip/NumText"), "7");
  Tap("Root/UnitList/Item3");
  EXPECT_TRUE(Shows(UINameConst::UINotice));
  EXPECT_EQ(Diamonds(), 4);
  EXPECT_EQ(Boards().GetRewardCount(kMain), 1);
}

// --- The search ---

TEST_F(ItemWindowsTest, ACrateAloneIsNoSourceToOffer) {
  // A search would point at this crate, but the window doesn't count boxes, so the button stays
  // hidden although the options allow it.
  Put(5, kCrate);
  Inform(kPot, {.isShowGetResource = true});
  EXPECT_FALSE(IsSeen(kGet));
}

TEST_F(ItemWindowsTest, TheHandPointsAtTheBestSource) {
  EXPECT_EQ(Search(kPot), kNowhere);
  Put(5, kCrate);
  EXPECT_EQ(Search(kPot), 5) << "it gives what makes a cart";
  EXPECT_FALSE(MergeResourceManager::Instance().HaveMergeItem(kPot, true));
  Put(10, kCart + 3);
  // The cart now rests, yet it comes before the crate, since the group of carts is searched first.
  Cell(10).storeMax = 0;
  EXPECT_EQ(Search(kPot), 10) << "a cart that rests";
  // A cart in the reward box beats the resting one.
  UserData::Instance().AddRes(kCart, 1, {});
  EXPECT_EQ(Search(kPot), kReward);
  PutInBag(kSeeds);
  // The seeds took slot 0, so the cart lies in slot 1, and the bag comes before the reward box.
  PutInBag(kCart);
  EXPECT_EQ(Search(kPot), kInBag + 1);
  Put(20, kCart);
  // The higher carts beat the one on cell 20, and of two equal ones the lower cell wins.
  for (int cell : {30, 40}) Put(cell, kCart + 1);
  EXPECT_EQ(Search(kPot), 30);
  Tap(0);
  EXPECT_EQ(Hand(), kNowhere);
}

TEST_F(ItemWindowsTest, TheHandFollowsAGeneratorOutOfTheRewardBox) {
  UserData::Instance().AddRes(kCart, 1, {});
  auto* box = MergeMainController::Instance()->rewardBtnTrans().get();
  Pass(0.5);
  // Scrolls the strip until the reward box is out of reach, so that the search has to bring it
  // back.
  Drag("700,1060", "20,1060");
  Pass(1);
  ASSERT_FALSE(Pointer::Reaches(box));
  Inform(kPot);
  Tap(kGet);
  ASSERT_EQ(Hand(), kReward);
  ASSERT_TRUE(Pointer::Reaches(box)) << "the strip has scrolled back";
  Pointer::Press(box);
  // The press has put the cart on the board, and the hand must have moved on to its cell.
  EXPECT_EQ(Hand(), Board().GetGridsById(kCart).at(0));
}

TEST_F(ItemWindowsTest, TheSearchEndsInCirclesAndAtANamedGroup) {
  Set(Edit(kPot).Re_line, {kCrate});
  Set(Edit(kCrate).Re_line, {kChest});
  // The circle runs from pot to crate to chest and back to the pot. The search must still end and
  // find the cart that hangs on the chest.
  Set(Edit(kChest).Re_line, {kPot, kCart});
  Put(20, kCart);
  EXPECT_EQ(Search(kPot), 20);
  // Now the crate names the seeds as its group, which ends the list of candidates there, so the
  // cart on cell 20 is no longer reached.
  Set(Edit(kCrate).ReSp_line, {kSeeds});
  EXPECT_EQ(Search(kPot), kNowhere);
  Put(21, kSeeds);
  EXPECT_EQ(Search(kPot), 21);
}

// --- The bag ---

TEST_F(ItemWindowsTest, TheBagGrowsSlotBySlot) {
  const auto& slots = MergeConfigManager::Instance().BagList;
  const int capacity = Boards().GetBagCapacity(kMain), price = slots[capacity].CointCost, most = std::ssize(slots);
  // Enough for one slot with 1 left over, so the second tap can't buy and must open something
  // above the bag.
  SetDiamonds(price + 1);
  Tap(kBag);
  EXPECT_EQ(TextOf(Slot(capacity) + "/Tip/NumText"), std::to_string(price));
  Tap(Slot(capacity));
  Tap(Slot(capacity + 1));
  EXPECT_NE(UIManager::Instance().GetTopWindow().window->WindowName(), UINameConst::UIPopupMergePackage);
  // The purchase has to outlast a restart.
  Restart();
  EXPECT_EQ(Diamonds(), 1);
  EXPECT_EQ(Boards().GetBagCapacity(kMain), capacity + 1);

  SetDiamonds(100000);
  while (Boards().BuyBagSlot(kMain)) PutInBag(kSeeds);
  ASSERT_EQ(Boards().GetBagCapacity(kMain), most);
  PutInBag(kSeeds);
  PutInBag(kCart);
  // The cart went in last, so its row must be scrolled into sight before the tap below can take it
  // out.
  const int last = Boards().GetBagCount(kMain) - 1;
  EXPECT_EQ(Search(kPot), kInBag + last);
  Pass(1);
  // The cell after the last slot says that there are no more.
  EXPECT_TRUE(IsSeen(Slot(Boards().GetBagCapacity(kMain)) + "/Max"));
  Tap(Slot(last));
  EXPECT_EQ(Board().GetGridsById(kCart).size(), 1u) << "its row was scrolled into sight";
}

TEST_F(ItemWindowsTest, TheSlotForSaleAlwaysShowsItsPrice) {
  SetDiamonds(100000);
  Tap(kBag);
  // Buys slot after slot until none has a price. Each time the price must already lie within the
  // visible part before the tap.
  while (Boards().GetNextBagSlotPrice(kMain)) {
    const auto slot = Slot(Boards().GetBagCapacity(kMain));
    const auto seen = XUtility::GetWorldRect(Find("Root/UnitList/Viewport"));
    ASSERT_TRUE(seen.Contains(XUtility::GetWorldRect(Find(slot + "/Tip/NumText")).Min())) << slot;
    Tap(slot);
    Pass(1);
  }
}

TEST_F(ItemWindowsTest, AnItemLeavesTheBagAsItWentIn) {
  Put(31, kCart);
  // A resting cart goes into the bag, and it must still be resting when it comes out.
  Cell(31).storeMax = 0;
  Drop(31, kBag);
  PutInBag(kPot);
  // Fills every cell but 24, so the cart has just one place to go and the pot after it finds the
  // board full.
  for (int cell = 0; cell < 63; ++cell)
    if (cell != 24) Boards().SetNewBoardItem(cell, kSeeds, MergeItemStatus::open, RefreshItemSource::product, kMain);
  Tap(kBag);
  Tap(Slot(0));
  EXPECT_EQ(Id(24), kCart);
  EXPECT_TRUE(Board().GetGridByIndex(24)->board->IsInProductCD());
  Press(Slot(0));
  EXPECT_TRUE(Shows(UINameConst::MergeBoardFull));
  // The pot that found no place is still in the bag.
  EXPECT_EQ(Boards().GetBagCount(kMain), 1);

  // The glow on the cart's cell waits until the bag no longer covers the board.
  auto shine = Board().GetGridByIndex(24)->board->Find("vfx_BG_Hint");
  EXPECT_FALSE(shine->Active());
  Tap(kClose);
  EXPECT_TRUE(shine->Active());
}

}  // namespace
