/*
 * Plays the merge screen as a child would, with drags, taps and waits, and checks what the model
 * holds against what the board shows. A test usually puts items into cells, drops or taps them,
 * lets game time pass and reads both sides. Cells count from the lower left in rows of seven, so
 * cell 31 has 30 and 32 beside it and 38 above. A first tap selects and the next one uses, which
 * is why many tests tap once more than they seem to need. Later tests cut touches, motions and
 * questions short, and the last one plays at random and compares every cell.
 */
#include "economy/energy/EnergyTorrentModel.h"
#include "engine/core/Random.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "merge/MergeNeighbours.h"
#include "merge/MergeScreenFixture.h"
#include "merge/bar/MergeDeals.h"

namespace {

using MergeBoardTest = MergeScreenTest;

TEST_F(MergeBoardTest, EqualItemsMergeAndOpenWhatIsBeside) {
  Put(31, kSeeds);
  Put(32, kSeeds);
  Put(33, kSeeds + 2, MergeItemStatus::box);
  // The merge happens in 32, so the hedge at 33 beside it opens, but only as far as a web.
  Drop(31, 32);
  EXPECT_EQ(Id(31), -1);
  EXPECT_EQ(Id(32), Row(kSeeds).Next_level);
  EXPECT_TRUE(Boards().IsLockWeb(33, kMain));
  EXPECT_EQ(Board().SelectIndex(), 32);

  for (int cell : {10, 11}) Put(cell, kCart);
  // Merged generators keep what both had in store, and the new one's own output is added to it.
  const int held = Cell(10).storeMax + Cell(11).storeMax;
  Drop(10, 11);
  EXPECT_EQ(Cell(11).storeMax, held + Row(kCart + 1).Output_amount);
  for (int cell : {20, 21}) Put(cell, First(MergeItemType::universal).Id);
  // Two uses here and the one that the other tool has make 3.
  Cell(20).boosterFactor = 2;
  Drop(20, 21);
  EXPECT_EQ(Cell(21).boosterFactor, 3) << "a tool's uses are added";
  // The merged item must still be there after a restart, so the merge has to have reached the
  // save.
  Restart();
  EXPECT_EQ(Id(32), Row(kSeeds).Next_level);
}

TEST_F(MergeBoardTest, EveryMoveIsHeardOnce) {
  Put(10, kSeeds);
  Put(12, kSeeds);
  Put(20, kSeeds + 3, MergeItemStatus::locked);
  Put(31, kSeeds + 1, MergeItemStatus::locked);
  // These three lie left, right and above cell 31 and open together in the last move, yet the
  // hedge is heard once.
  for (int hedge : {30, 32, 38}) Put(hedge, kSeeds + 2, MergeItemStatus::box);
  struct {
    // Each move starts from what the one before left: a tap, a free cell, a web with a different
    // item that sends the seed back, a merge in 12, and a merge with the web's twin in 31.
    int from, to;
    std::string_view heard;
  } moves[] = {{10, 10, "button_tab_click"},
               {10, 11, "sfx_item_drop"},
               {11, 20, "sfx_item_back"},
               {11, 12, "sfx_ui_merge_tone_2"},
               {12, 31, "sfx_web_break sfx_hedge_open sfx_ui_merge_tone_3"}};
  for (auto& [from, to, heard] : moves) {
    Pass(1.3);
    Drag(Name(from), Name(to));
    EXPECT_EQ(Sounds(), heard);
  }
}

TEST_F(MergeBoardTest, AHeldItemIsLargerUntilTheTouchEnds) {
  Put(31, kSeeds);
  auto* item = Board().GetGridByIndex(31)->board->GetNode();
  // The touch ends once by lifting the finger outside the board and once by RestoreInput. The
  // second round also needs the item back in cell 31, where the finger goes down again.
  for (const bool isCutShort : {false, true}) {
    FingerDown(Name(31));
    Pass(0.1);
    EXPECT_GT(item->LocalScale().x, 1.1f);
    MoveFinger("Root/BottomGroup/BackBtn");
    isCutShort ? Board().RestoreInput() : FingerUp();
    Pass(0.5);
    EXPECT_EQ(item->LocalScale().x, 1);
  }
}

TEST_F(MergeBoardTest, WhereAnItemIsDropped) {
  Put(31, kSeeds);
  Put(30, kSeeds + 1);
  Put(0, kSeeds + 1, MergeItemStatus::locked);
  Drop(31, 30);  // another item: they change places
  EXPECT_EQ(Id(30), kSeeds);
  // The swap leaves the twin of the webbed item in 31, which the drop on cell 0 further down
  // relies on.
  EXPECT_EQ(Id(31), kSeeds + 1);
  EXPECT_EQ(Place(31), Board().IndexToPos(31));
  Drop(30, 40);  // a free cell
  EXPECT_EQ(Id(40), kSeeds);
  Drop(0, 20);  // what is under a web stays
  EXPECT_EQ(Id(0), kSeeds + 1);
  // A seed differs from what the web holds, so it goes back to 40 and the web stays.
  Drop(40, 0);
  EXPECT_EQ(Id(40), kSeeds);
  Drop(31, 0);  // its twin frees it
  EXPECT_EQ(Id(0), kSeeds + 2);
  EXPECT_TRUE(Boards().IsOpen(0, kMain));
  // A drop outside the board that nothing takes ends at home, in the model and on the screen.
  Drop(40, "Root/BottomGroup/BackBtn");
  EXPECT_EQ(Id(40), kSeeds);
  EXPECT_EQ(Place(40), Board().IndexToPos(40));
}

TEST_F(MergeBoardTest, AGeneratorGivesForEnergyUntilItIsEmpty) {
  Put(31, kCart);
  // Two in store allow two products, so the third tap after selecting finds it empty and may cost
  // no energy.
  Cell(31).storeMax = 2;
  const int energy = Energy();
  Tap(31);
  EXPECT_EQ(Energy(), energy) << "the first tap selects";
  Tap(31);
  EXPECT_EQ(Energy(), energy - 1);
  EXPECT_GT(Id(38), 0) << "the product lies above";
  Tap(31);
  EXPECT_EQ(Energy(), energy - 2);
  Press(Name(31));
  EXPECT_TRUE(Shows(UINameConst::MergeBoardFull)) << "it recharges";
  Pass(1.5);
  EXPECT_EQ(Energy(), energy - 2);
  // An hour is more than the generator's wait, so it can give again at the next tap.
  Boards().SpeedUpAllItem(3600, kMain);
  Pass(1);
  Tap(31);
  EXPECT_EQ(Energy(), energy - 3);

  // Fills each free cell with one of two items by turns, so the generator has nowhere to put a
  // product.
  for (int i = 0; i < 63; ++i)
    if (Id(i) < 1) Put(i, kSeeds + i % 2);
  Tap(31);
  EXPECT_EQ(Energy(), energy - 3) << "there is no room";
}

TEST_F(MergeBoardTest, AGeneratorGoesOnRefillingWhileItGivesMoreForMoreEnergy) {
  Put(31, kCart);
  Cell(31).storeMax = 10;
  auto& frenzy = EnergyTorrentModel::Instance();
  while (frenzy.GetMultiply() < 4) frenzy.SetMultiply();
  Tap(31);
  Tap(31);
  // At factor 4, which is two doublings, the product is of level 3.
  EXPECT_EQ(Row(Id(38)).Level, 3);
  // Ten seconds before the refill another product is taken, and that must not start the clock
  // again. Two products leave 10 - 2 = 8 in store, and the refill then comes on time and adds its
  // amount.
  Skip(230);  // of 240
  Tap(31);
  Skip(10);
  Pass(1);
  EXPECT_EQ(Cell(31).storeMax, 8 + Row(kCart).Output_amount);
}

TEST_F(MergeBoardTest, ToolsAskFirst) {
  const int rainbow = First(MergeItemType::universal).Id;
  Put(31, kSeeds);
  Put(20, rainbow);
  Cell(20).boosterFactor = 2;
  Drop(20, 31);
  // Refused: the target, the tool's two uses and its place all stay as they were.
  Press("Root/BgPopupBoand/ButtonClose");
  Pass(1);
  EXPECT_EQ(Id(31), kSeeds);
  EXPECT_EQ(Cell(20).boosterFactor, 2);
  EXPECT_EQ(Place(20), Board().IndexToPos(20));

  Drop(20, 31);
  // Another item takes the tool's cell while the question is open. The yes that follows may change
  // neither the target nor the newcomer, so the tool has to be looked up again when the answer
  // comes.
  Put(20, kSeeds + 3);
  Press("Root/ContentGroup/ButtonGroup/ButtonNew");
  Pass(1);
  EXPECT_EQ(Id(31), kSeeds) << "the tool has gone";
  EXPECT_EQ(Id(20), kSeeds + 3);
  Put(20, rainbow);
  Cell(20).boosterFactor = 2;

  // Each yes costs one use and raises the target one level, to kSeeds + 1 and then kSeeds + 2;
  // with the second use the tool itself goes.
  for (int level = 1; level <= 2; ++level) {
    Drop(20, 31);
    Press("Root/ContentGroup/ButtonGroup/ButtonNew");
    Pass(1);
    EXPECT_EQ(Id(31), kSeeds + level);
  }
  EXPECT_EQ(Id(20), -1) << "it is used up";

  Put(20, First(MergeItemType::broom).Id);
  Put(40, kSeeds, MergeItemStatus::locked);
  Put(41, kSeeds, MergeItemStatus::box);
  // The broom frees the web at 40, and the hedge beside it opens to a web just as after a merge.
  Drop(20, 40);
  EXPECT_TRUE(Boards().IsOpen(40, kMain));
  EXPECT_TRUE(Boards().IsLockWeb(41, kMain));
}

TEST_F(MergeBoardTest, WandsCopyAndScissorsSplit) {
  int halves = 0;
  // Only splitting leaves items of level 1 here, one in each of the two fields, so the sum of 2 at
  // the end means that both halves were reported. Copies are of level 2 and add nothing.
  GameBIManager::Instance().onMergeEvent +=
      [&](auto& event) { halves += (event.itemBLevel == 1) + (event.itemCLevel == 1); };
  for (auto [tool, made] : {std::pair{MergeItemType::MagicWand, kSeeds + 1}, {MergeItemType::split, kSeeds}}) {
    Put(31, kSeeds + 1);
    Put(20, First(tool).Id);
    Cell(20).boosterFactor = 2;
    Drop(20, 31);
    // The second press comes before the answer has played out. The tool had two uses and must keep
    // one.
    for (int tap = 0; tap < 2; ++tap) Press("Root/ContentGroup/ButtonGroup/ButtonNew");
    Pass(1);
    auto copies = Board().GetGridsById(made);
    EXPECT_EQ(copies.size(), 2u);
    EXPECT_EQ(Cell(20).boosterFactor, 1) << "a double tap is one yes";
    // Clears the board of both results, so the next tool starts with its own target only.
    for (int cell : copies) Boards().RemoveBoardItem(cell, kMain);
  }
  EXPECT_EQ(halves, 2);
}

TEST_F(MergeBoardTest, TimeIsAGift) {
  Put(31, kCart);
  // An empty store and a clock that starts now put the generator at the beginning of its wait.
  Cell(31).storeMax = 0;
  Cell(31).inCdTime = Boards().Now();
  const int wait = Boards().GetLeftProductTime(31, kMain).seconds;
  auto& stopwatch = First(MergeItemType::SpeedUp);
  Put(20, stopwatch.Id);
  Drop(20, 31);
  Press("Root/ButtonGroup/ButtonNew");
  Pass(1.5);
  EXPECT_EQ(Id(20), -1);
  EXPECT_GT(Boards().GetLeftProductCount(31, kMain), 0) << wait << " seconds are over";

  auto& hourglass = First(MergeItemType::timeBooster);
  Put(20, hourglass.Id, MergeItemStatus::locked);
  Put(19, kSeeds);
  Tap(20);
  Press(Name(20));
  Pass(0.1);
  // Under a web the hourglass can't be used, so no wave may shake its neighbour at 19.
  EXPECT_EQ(Place(19), Board().IndexToPos(19)) << "it lies under a web";
  Put(25, First(MergeItemType::hamaster).Id, MergeItemStatus::open);
  Cell(25).activeTime = Boards().Now();
  const int opens = Boards().GetLeftActiveTime(25, kMain).seconds;
  Put(20, hourglass.Id);
  Tap(20);
  Tap(20);
  // At most, not exactly: the clock also runs on by itself during the taps.
  EXPECT_LE(Boards().GetLeftActiveTime(25, kMain).seconds, opens - hourglass.Booster_factor * 60);
}

TEST_F(MergeBoardTest, TheHamsterRunsInItsPicturesPlaceAndLeavesWithIt) {
  Put(31, First(MergeItemType::hamaster).Id);
  Pass(1);
  // Keeps hold of this one view, so that the checks after the removal look at the same view that
  // showed the animal.
  const Ref<MergeBoardItem> view = Board().GetGridByIndex(31)->board;
  const auto wheel = view->icon->GetNode()->FindDeep("Wheel");
  ASSERT_TRUE(wheel && wheel->ActiveInScene());
  // Only the still picture is off; its node stays active and carries the wheel.
  EXPECT_FALSE(view->icon->Enabled());
  Boards().RemoveBoardItem(31, kMain);
  Put(31, kSeeds);
  EXPECT_FALSE(view->icon->GetNode()->FindDeep("Wheel"));
  EXPECT_TRUE(view->icon->Enabled());
}

TEST_F(MergeBoardTest, AHungryBuildingWorksWhenItIsFull) {
  auto& hedgehog = First(MergeItemType::eatBuild);
  Put(31, hedgehog.Id);
  EXPECT_TRUE(Boards().IsActiveItem(31, kMain));
  Put(20, kSeeds);
  Drop(20, 31);
  EXPECT_EQ(Id(20), kSeeds) << "it doesn't like seeds";
  Boards().RemoveBoardItem(20, kMain);
  auto& view = *Board().GetGridByIndex(31)->board;
  for (int food : hedgehog.Produce_cost) {
    EXPECT_EQ(view.icon->sprite->name, hedgehog.Image);
    // The first helping is eaten and leaves the cell empty, while the second of the same food is
    // refused and stays. After the last food the building is full, and the loop stops before a
    // second helping.
    for (const int left : {-1, food}) {  // it wants each but once
      if (!Boards().IsActiveItem(31, kMain)) break;
      Put(20, food);
      Drop(20, 31);
      EXPECT_EQ(Id(20), left);
    }
    Boards().RemoveBoardItem(20, kMain);
  }
  EXPECT_EQ(view.icon->sprite->name, hedgehog.Image_full);
  EXPECT_FALSE(Boards().IsActiveItem(31, kMain));
  // Selects the building; the taps that follow take its products one by one.
  Tap(31);
  for (int i = 0; i < hedgehog.Output_amount; ++i) Tap(31);
  // Of 63 cells the building takes one, which leaves 62 less one for each product.
  EXPECT_EQ(Boards().GetLeftEmptyGridCount(kMain), 62 - hedgehog.Output_amount);
  EXPECT_TRUE(Boards().IsActiveItem(31, kMain)) << "it is hungry again";
  EXPECT_EQ(view.icon->sprite->name, hedgehog.Image);
  // Eating and giving change the item's state without a new item in the cell, and the board's own
  // copy has to follow.
  EXPECT_EQ(Board().GetGridByIndex(31)->state, Cell(31).state());
  auto wishes = view.GetNode()->Find("BubbleGroup");
  // The wishes stay for two seconds, so the screen closes while they are still up. They may not be
  // there when it opens again.
  Press(Name(31));
  EXPECT_TRUE(wishes->Active());
  UIManager::Instance().CloseWindow(UINameConst::MergeMain);
  Open("Merge/MergeMain");
  EXPECT_FALSE(wishes->Active());
}

TEST_F(MergeBoardTest, APausingPlayerSeesWhatMerges) {
  Put(31, kSeeds);
  Put(33, kSeeds);
  // Longer than the 2.5 seconds that the board waits before a hint.
  Pass(3);
  EXPECT_EQ(Board().mergeTipList(), (std::vector{31, 33}));
  // The left one moves right and the right one moves left, each towards its partner.
  EXPECT_GT(Place(31).x, Board().IndexToPos(31).x);
  EXPECT_LT(Place(33).x, Board().IndexToPos(33).x);
  Tap(5);
  Press(Name(33));
  EXPECT_EQ(Place(31), Board().IndexToPos(31));
}

TEST_F(MergeBoardTest, APausingPlayerWithoutAPairSeesWhatTheHedgehogLikes) {
  auto& hedgehog = First(MergeItemType::eatBuild);
  const int honey = hedgehog.Produce_cost.back();
  // Everything except the honey counts as ordered, so the other food on the board may not be
  // offered to the hedgehog.
  MergeNeighbours::Instance().isOrdered = [=](int item) { return item != honey; };
  Put(31, hedgehog.Id);
  Put(32, hedgehog.Produce_cost.front());
  Put(33, honey);
  // Shorter than the pause before a merge hint: this one comes sooner. The list names the food
  // first and the eater second.
  Pass(1.2);
  EXPECT_EQ(Board().mergeTipList(), (std::vector{33, 31}));
  EXPECT_LT(Place(33).x, Board().IndexToPos(33).x);
  Drop(33, 31);
  EXPECT_TRUE(Board().mergeTipList().empty()) << "what an order asks for is not offered";
}

TEST_F(MergeBoardTest, TheBagTakesWhatIsDroppedOnIt) {
  const auto bag = "Root/BottomGroup/BagBtn";
  const int room = Boards().GetBagCapacity(kMain);
  // One item more than the bag holds: the last drop finds it full, and the item stays on the
  // board.
  for (int i = 0; i <= room; ++i) {
    Put(31, kSeeds);
    Drop(31, bag);
    EXPECT_EQ(Id(31), i < room ? -1 : kSeeds);
  }
  EXPECT_EQ(Boards().GetBagCount(kMain), room);
}

TEST_F(MergeBoardTest, RewardsFlyToFreeCells) {
  UserData::Instance().AddRes(kSeeds, 2, {});
  Pass(0.1);
  const auto button = "Root/TaskList/Viewport/Content/LayoutVertical/RewardBtn";
  Press(button);
  Press(button);
  // Both items are in the model while their views are still flying; only after the wait below must
  // they lie at their cells.
  EXPECT_EQ(Board().GetGridsById(kSeeds).size(), 2u);
  EXPECT_EQ(Boards().GetRewardCount(kMain), 0);
  Pass(1);
  for (int cell : Board().GetGridsById(kSeeds)) EXPECT_EQ(Place(cell), Board().IndexToPos(cell));

  const LogRecorder log;
  Boards().AddRewardItem(*Boards().GetEmptyItem(424242), kMain);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
  Pass(0.1);
  Press(button);
  // The two seeds and the unknown item take three of the 63 cells. The unknown one keeps its cell
  // although there is no picture to show, and that may not log an error.
  EXPECT_EQ(Boards().GetLeftEmptyGridCount(kMain), 60) << "one without a row is kept, unseen";
  EXPECT_EQ(log.errors, 0) << log.lines;
}

TEST_F(MergeBoardTest, AGemIsPaidAtTheSecondTap) {
  auto& gem = First(MergeItemType::diamonds);
  const int before = UserData::Instance().GetRes(ResourceId::Diamond);
  Put(31, gem.Id);
  Tap(31);
  EXPECT_EQ(Id(31), gem.Id);
  Tap(31);
  EXPECT_EQ(Id(31), -1);
  EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Diamond), before + gem.Value);

  auto &lemonade = First(MergeItemType::EnergyUnlimited), &chime = First(MergeItemType::NoCd);
  for (int item : {lemonade.Id, chime.Id}) {
    Put(31, item);
    for (int tap = 0; tap < 2; ++tap) Tap(31);
  }
  // The value counts seconds and the balance milliseconds. Five seconds of tolerance cover the
  // time that runs while the test taps.
  EXPECT_NEAR(UserData::Instance().GetRes(ResourceId::Infinity_Energy), lemonade.Value * 1000, 5000);
  EXPECT_NEAR(Boards().UnlimitedProductLeftTime(kMain), chime.Value * 1000, 5000);
}

TEST_F(MergeBoardTest, AForgottenBubbleBursts) {
  Boards().SetNewBoardItem(31, kSeeds + 4, MergeItemStatus::bubble, RefreshItemSource::mergeBubble, kMain, 30);
  Pass(58);
  EXPECT_TRUE(Boards().IsBubble(31, kMain));
  // The view looks at the bubble's clock only every two seconds, so the test waits for the burst
  // instead of naming its moment.
  EXPECT_TRUE(PassUntil([] { return Boards().IsOpen(31, kMain); }, 5));
  EXPECT_NE(Id(31), kSeeds + 4);
  EXPECT_EQ(Sounds(), "sfx_bubble_pop");

  Boards().SetNewBoardItem(31, kSeeds + 4, MergeItemStatus::bubble, RefreshItemSource::mergeBubble, kMain, 30);
  Pass(1);
  SetDiamonds(1000);
  // The burst has begun when the bubble is bought a tenth of a second later. The purchase has to
  // win, and the end of the burst may not replace the item.
  Board().GetGridByIndex(31)->board->BubbleBreak();
  Pass(0.1);
  ASSERT_TRUE(MergeDeals(kMain).Buy(31));
  Pass(1);
  EXPECT_EQ(Id(31), kSeeds + 4) << "it was opened at the last moment";
}

TEST_F(MergeBoardTest, BubblesComeAgainOnTheNextDay) {
  // Each call empties the board first, so the bubble it counts can only come from its own merge.
  auto merge = [this] {
    for (int cell = 0; cell < 63; ++cell) Boards().RemoveBoardItem(cell, kMain);
    Put(31, kSeeds);
    Put(32, kSeeds);
    Drop(31, 32);
    return Boards().GetBoardItemCountByType(MergeItemStatus::bubble, kMain);
  };
  // The chance is set on the item that is merged and the daily limit on the one that results. With
  // a sure chance and a limit of one, the second merge of the day gives none.
  Edit(kSeeds).Bubble_rate = {100};
  Edit(kSeeds + 1).Day_bubble_count = 1;
  EXPECT_EQ(merge(), 1);
  Skip(3600);
  EXPECT_EQ(merge(), 0);
  Skip(86400);
  UIManager::Instance().CloseWindow(UINameConst::MergeMain);
  Open("Merge/MergeMain");
  EXPECT_EQ(merge(), 1);
}

TEST_F(MergeBoardTest, AnEmptyBoxLeavesSomethingBehind) {
  // A box without an opening cost can be emptied by taps alone.
  auto& crate = *MergeConfigManager::Instance().MergeItemList.First(
      [](auto& row) { return row.Type == MergeItemType::box && row.Out_death > 0 && row.Active_cost.empty(); });
  Put(31, crate.Id);
  // The first tap selects, so it takes one more than the box has to give. What it leaves behind
  // lies in its own cell.
  for (int tap = 0; tap <= crate.Output_amount; ++tap) Tap(31);
  EXPECT_EQ(Id(31), crate.Out_death);
}

TEST_F(MergeBoardTest, ABoxGivesNoBroomWhenTheLastWebHasGone) {
  auto& crate = *MergeConfigManager::Instance().MergeItemList.First(
      [](auto& row) { return row.Level_box_produce.size() > 1 && row.Active_cost.empty(); });
  const auto& broom = First(MergeItemType::broom);
  Edit(crate.Id).Level_box_produce = {broom.Id, broom.Id};
  Put(31, crate.Id);
  Put(5, kSeeds, MergeItemStatus::locked);
  // The free cell is asked for before the tap, because afterwards the product has taken it.
  const auto next = [&] {
    const int cell = Boards().FindEmptyGrid(31, kMain);
    Tap(31);
    return Id(cell);
  };
  Tap(31);  // selects it
  EXPECT_EQ(next(), broom.Id);
  // With the last web gone a broom would have no use, so the same box gives what the broom is
  // replaced with.
  Boards().RemoveBoardItem(5, kMain);
  EXPECT_EQ(next(), broom.Recovery_item);
}

TEST_F(MergeBoardTest, AMergedItemCanBeTakenAwayAtOnce) {
  Put(31, kSeeds);
  Put(32, kSeeds);
  Put(20, kSeeds + 2);
  Drag(Name(31), Name(32));
  // There is no wait after the merge: the merged item is lifted while its motion still plays, and
  // the end of that motion may not pull it back to 32.
  Drag(Name(32), Name(40));
  Pass(2);
  EXPECT_EQ(Id(40), kSeeds + 1);
  // The two differ, so they swap. The drop also shows that cell 40 takes touches again after the
  // quick move.
  Drop(20, 40);
  EXPECT_EQ(Id(40), kSeeds + 2) << "they change places";
}

TEST_F(MergeBoardTest, ASecondFingerLeavesTheHeldItemAlone) {
  Input::SetMultiTouch(true);
  Put(31, kSeeds);
  Put(20, kSeeds + 1);
  Pointer::Down(At(Name(31)));
  Pointer::MoveTo(At(Name(40)), 0.2);
  // The second finger comes down while the first still holds the seed. Its drag has no effect, and
  // its release must not end the first finger's touch.
  Pointer::Down(At(Name(20)), 1);
  Pointer::MoveTo(At(Name(22)), 0.2, 1);
  Pointer::Up(1);
  Pointer::Up();
  Pass(1);
  EXPECT_EQ(Id(40), kSeeds);
  EXPECT_EQ(Id(20), kSeeds + 1);
  EXPECT_EQ(Place(20), Board().IndexToPos(20));
}

TEST_F(MergeBoardTest, ABoxThatOpensUnseenIsOpenWhenThePlayerReturns) {
  Put(31, kSeeds);
  Put(32, kSeeds);
  Put(33, kSeeds + 2, MergeItemStatus::box);
  Drag(Name(31), Name(32));
  // The window closes while the hedge is still breaking, so the opening can't be left to the end
  // of that motion. The returning view has to show the web from the state alone.
  UIManager::Instance().CloseWindow(UINameConst::MergeMain);
  Pass(1);
  Open("Merge/MergeMain");
  auto* node = Board().GetGridByIndex(33)->board->GetNode();
  EXPECT_FALSE(node->Find("box")->Active());
  EXPECT_TRUE(node->Find("Lock")->Active());
}

TEST_F(MergeBoardTest, AHeldItemKeepsItsMarksWhenTheTouchIsCutShort) {
  MergeNeighbours::Instance().isOrdered = [](int id) { return id == kSeeds; };
  Put(20, kSeeds);
  Put(33, kSeeds + 1);
  auto* held = Board().GetGridByIndex(20)->board->GetNode();
  Pointer::Down(At(Name(20)));
  Pointer::MoveTo(At(Name(40)), 0.1);
  // A new item appears on the board while another is held, and its view must not cover the held
  // one.
  Put(30, kSeeds + 1);
  Pointer::MoveTo(At(Name(30)), 0.1);
  EXPECT_EQ(held->Parent()->Children().back(), held) << "it lies on top of what has come since";
  // Ends the touch from outside with the finger still down; the release that follows has nothing
  // left to drop.
  Boards().onClearAway(kMain);
  Pointer::Up();
  EXPECT_TRUE(held->Find("Task")->Active());
  EXPECT_EQ(Board().mergeTipList(), (std::vector{30, 33})) << "hints go on";
}

TEST_F(MergeBoardTest, AQuestionThatTheGameClosesWasAnsweredWithNo) {
  Put(31, kSeeds);
  Put(32, kCart);
  Cell(32).storeMax = 0;
  for (auto [tool, target, window] : {std::tuple{MergeItemType::MagicWand, 31, UINameConst::UIPopupMergeCopy},
                                      {MergeItemType::SpeedUp, 32, UINameConst::UINotice}}) {
    Put(20, First(tool).Id);
    Drop(20, target);
    // The game closes the window without an answer, and the tool must already be on its way home.
    ASSERT_TRUE(UIManager::Instance().CloseWindow(window));
    Pass(0.5);
    EXPECT_EQ(Place(20), Board().IndexToPos(20));
    // In the first round the cross and the game close the same window together. The second round
    // shows that this leaves nothing behind that would swallow the next tap on the cross.
    for (int asked = 0; asked < 2; ++asked) {
      Drag(Name(20), Name(target));
      Pass(0.35);
      Press("Root/BgPopupBoand/ButtonClose");
      if (asked == 0) UIManager::Instance().CloseWindow(window);
      Pass(0.5);
    }
    EXPECT_FALSE(Shows(window)) << "the cross obeys the first tap, whatever came before";
    EXPECT_EQ(Id(20), First(tool).Id);
  }
}

TEST_F(MergeBoardTest, AHintFromOutsideStaysUntilTheBoardIsTouched) {
  for (int cell : {10, 11}) Put(cell, kSeeds);
  // Without a delay the nudge starts at once. The web put down next would make a better pair, yet
  // the given hint stays.
  Board().ShowTip({11, 10}, 0);
  Put(12, kSeeds, MergeItemStatus::locked);
  EXPECT_LT(Place(11).x, Board().IndexToPos(11).x);
  EXPECT_EQ(Board().mergeTipList(), (std::vector{11, 10}));
  EXPECT_EQ(Board().CalculateAutoTip(false, false, kSeeds), (std::vector{12, 10, 11})) << "the web comes first";
  Tap(10);
  // The touch has ended the hint from outside, so the board brings its own pair with the web in
  // front.
  EXPECT_EQ(Board().mergeTipList(), (std::vector{12, 10}));
}

TEST_F(MergeBoardTest, ADropNeedsAFreeCellButNoFreeView) {
  Put(31, kSeeds);
  // The model holds the cart before the board shows it. The drop has to ask the model, or the seed
  // would land in a cell that only looks free.
  Boards().SetNewBoardItem(20, kCart, MergeItemStatus::open, RefreshItemSource::product, kMain, -1, false);
  Drop(31, 20);
  EXPECT_EQ(Id(20), kCart) << "it is still on its way there";

  Put(32, kSeeds);
  auto floating = ParseTemplate(R"(<TouchArea name="Floating" size="90"><Button/></TouchArea>)", "floating");
  // A button now lies over cell 32. The drop goes by its place on the board and not by the node
  // under the finger, so the merge still happens.
  floating->Create(MergeMainController::Instance()->GetNode())->SetPosition(Board().IndexToPosition(32));
  Drop(31, 32);
  EXPECT_EQ(Id(32), kSeeds + 1);
}

TEST_F(MergeBoardTest, ItemsOfAnEndedEventCannotBeCarriedToSafety) {
  auto& egg = First(MergeItemType::easter);
  PutInBag(egg.Id);
  Put(31, egg.Id);
  Pointer::Down(At(Name(31)));
  Pointer::MoveTo(At(Name(40)), 0.1);
  // Both eggs are replaced, on the board and in the bag, while one is under the finger. The
  // release may then carry nothing to cell 40.
  Boards().ReplaceEaster(kMain);
  EXPECT_EQ(Id(31), egg.Recovery_item);
  EXPECT_EQ(Boards().GetBagItem(0, kMain)->id, egg.Recovery_item);
  // The view still shows the egg while its effect plays, although the model already holds the
  // replacement.
  EXPECT_EQ(Board().mContent()->FindDeep("Twinkles")->Parent()->Find("Icon")->Get<Image>()->sprite->name, egg.Image);
  Pointer::Up();
  Pass(1);
  EXPECT_EQ(Id(40), -1);
  EXPECT_EQ(Place(31), Board().IndexToPos(31));
}

TEST_F(MergeBoardTest, ATapDuringUnlimitedEnergyIsReportedAndCostsNothing) {
  Put(31, kCart);
  UserData::Instance().SetRes(ResourceId::Energy, 0, {});
  UserData::Instance().AddRes(ResourceId::Infinity_Energy, 600, {});
  std::vector<std::pair<int, std::int64_t>> changes;
  GameBIManager::Instance().onItemChange +=
      [&](int id, std::int64_t amount, auto, auto&) { changes.emplace_back(id, amount); };
  Tap(31);
  Tap(31);
  // The tap that selects reports nothing and the one that produces reports a single unit of the
  // unlimited kind. Ordinary energy stands at 0 and must not appear in the list.
  EXPECT_EQ(changes, (decltype(changes){{ResourceId::Infinity_Energy, 1}}));
}

// A live event shows a board of its own in a window.
class EventBoard : public MergeBoard {
 public:
  // Filled by the use hook, so a test can see which items this board was told about.
  std::vector<int> used;

 protected:
  int InitBoardId() override { return MergeBoardEnum::ShootMouse; }
  void OnUseItem(int, int id) override { used.push_back(id); }
};

TEST_F(MergeBoardTest, ASecondBoardPlaysInAWindowOfItsOwn) {
  constexpr int kEvent = MergeBoardEnum::ShootMouse;
  // The same cell is filled on both boards, so a merge that reached the wrong one would show.
  Put(3, kSeeds);
  // The template below names the class, so it has to be known before the template is built.
  Components::Register("EventBoard", TypeOf<EventBoard>());
  auto window = ParseTemplate(R"(<EventBoard name="Board"><Node name="Main">
    <Node name="Focus"><Animator clips="Merge/Focus"/><Node name="Style"/><Node name="StyleGray"/></Node>
    <TouchArea name="Content" size="400 160"/></Node></EventBoard>)",
                              "board");
  auto board = window->Create(UIManager::Instance().GetTopWindow().window->GetNode())->Get<EventBoard>();
  Boards().Refresh(kEvent);  // as events do, when their window opens
  for (int cell : {3, 4})
    Boards().SetNewBoardItem(cell, kSeeds, MergeItemStatus::open, RefreshItemSource::product, kEvent);
  // The touch is worked out from this board's own content, since both boards have a cell 3 at
  // different places on the screen.
  auto at = [&](int cell) { return Input::PositionOf(board->mContent(), board->IndexToPos(cell)); };
  Pointer::Drag(at(3), at(4));
  Pass(0.7);
  EXPECT_EQ(Boards().GetBoardItem(4, kEvent)->id, kSeeds + 1);
  EXPECT_EQ(Id(3), kSeeds) << "the main board lies still";
  // The merge has already selected its result, so a single press uses it.
  Pointer::Press(at(4));
  EXPECT_EQ(board->used, std::vector{kSeeds + 1});
}

// The view shows what the model holds, each item at rest on its cell.
void ExpectTrue(const MergeBoard& board) {
  for (int i = 0; i < static_cast<int>(board.Grids().size()); ++i) {
    auto& grid = *board.GetGridByIndex(i);
    auto& item = *MergeManager::Instance().GetBoardItem(i, board.boardID());
    ASSERT_EQ(grid.id, item.id()) << "cell " << i;
    ASSERT_EQ(grid.state, item.state()) << "cell " << i;
    ASSERT_EQ(static_cast<bool>(grid.board), item.id > 0) << "cell " << i;
    if (!grid.board) continue;
    // The same object and not just an equal id: a view bound to an old item would read clocks and
    // products that no longer change.
    ASSERT_EQ(grid.board->Item().get(), &item) << "cell " << i;
    ASSERT_FALSE(grid.isAnim) << "cell " << i;
    auto* view = grid.board->GetNode();
    // Near is enough, because a hint may be nudging the item at this moment.
    ASSERT_LT((view->LocalPosition() - board.IndexToPos(i)).Length(), 16) << "cell " << i;
    ASSERT_EQ(view->Find("box")->Active(), MergeManager::IsBox(item)) << "cell " << i;
    ASSERT_EQ(view->Find("Lock")->Active(), MergeManager::IsLockWeb(item)) << "cell " << i;
    ASSERT_EQ(view->Find("bubble")->Active(), MergeManager::IsBubble(item)) << "cell " << i;
  }
}

TEST_F(MergeBoardTest, WhateverAChildDoesTheScreenStaysTrue) {
  Boards().AdaptBoard();
  Board().RefreshInitGrids();
  for (auto& row : MergeConfigManager::Instance().MergeItemList) UserData::Instance().AddRes(row.Id, 2, {});
  // A fixed seed plays the same game in each run, so a failing round can be repeated.
  Random::Seed(3);
  Input::SetMultiTouch(true);
  for (int round = 0; round < 40; ++round) {
    for (int i = 0; i < 12; ++i)  // so that there is always room
      if (const int cell = Random::Range(0, 63); Boards().IsOpen(cell, kMain)) Boards().RemoveBoardItem(cell, kMain);
    // Of 25 touches five press the reward button, five drag between random cells, and fifteen
    // merge a pair if there is one or else press a cell.
    for (int touch = 0; touch < 25; ++touch) {
      const int from = Random::Range(0, 63), to = Random::Range(0, 63);
      if (touch % 5 == 0)
        Press("Root/TaskList/Viewport/Content/LayoutVertical/RewardBtn");
      else if (touch % 5 == 1)
        Drag(Name(from), Name(to));
      else if (auto twins = Board().CalculateAutoTip(false); !twins.empty())
        Drag(Name(twins[1]), Name(twins[0]));
      else
        Press(Name(from));
      // A touch may have opened a question or another window, which would catch all later touches,
      // so it is left by its back action.
      if (auto* question = UIManager::Instance().GetTopWindow().window;
          question && question->WindowName() != UINameConst::MergeMain) {
        Pass(0.6);
        question->OnBack();
        Pass(0.6);
      }
    }
    // The screen closes under two fingers.
    for (int finger : {0, 1}) {
      Pointer::Down(At(Name(Random::Range(0, 63))), finger);
      Pointer::MoveTo(At(Name(Random::Range(0, 63))), 0.1, finger);
    }
    // The screen closes while both fingers are down, and their releases come when it has gone. A
    // touch left open by this would show as an item away from its cell.
    UIManager::Instance().CloseWindow(UINameConst::MergeMain);
    for (int finger : {0, 1}) Pointer::Up(finger);
    UIManager::Instance().OpenWindow(UINameConst::MergeMain);
    Pass(1.5);
    ExpectTrue(Board());
    // A failed assertion leaves only the helper, so the loop has to stop itself, and it names the
    // round.
    if (HasFatalFailure()) FAIL() << "in round " << round;
  }
  // Guards against a game in which nothing happened: more than five entries must have been counted
  // as merged.
  EXPECT_GT(Boards().GetStorageBoard(kMain)->mergeCounts.size(), 5u);
}

}  // namespace
