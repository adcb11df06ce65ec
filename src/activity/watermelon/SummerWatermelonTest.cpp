/*
 * Plays the event in a test game, by way of the model and by tapping in its windows: orders, the
 * board, the book, the end and the parcel. OnTheField replaces the tables with small ones whose
 * rewards differ in size, so a change in diamonds tells which of them was paid. The amounts held
 * at the start are kept in the fixture, and the tests compare with those. The tests of the end and
 * the parcel run on a fixture with a store, the others on a plain one.
 */
#include "activity/kit/BoardActivityFixture.h"
#include "activity/watermelon/SummerWatermelonModel.h"
#include "app/SceneFsm.h"
#include "orders/BaseOrderController.h"
#include "store/StoreFixture.h"
#include "ui/CommonRewardItem.h"

namespace {

constexpr std::string_view kType = "SUMMER_WATERMELON_3";
constexpr std::string_view kDocument = "Configs/SummerWatermelonThree/summerwatermelonthree";
constexpr std::string_view kInStrip = "Dc_GameWatermellonThree", kReward = UINameConst::UIPopupReward;
constexpr std::string_view kStart = UINameConst::UIPopupSummerWatermelonThreeStart;
constexpr std::string_view kNewLevel = UINameConst::UISummerWatermelonThreeReward;
constexpr std::string_view kGift = UINameConst::UIPopupSummerWatermelonThreeGift;
constexpr std::string_view kEnd = UINameConst::UIPopupSummerWatermelonThreeEnd;
constexpr std::string_view kEmptyEnd = "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermelonEmptyEnd";
// Merging two of a kind gives the next id: two of kLittleMelon, 31003, make a kSlice, 31004, and
// two of kIce, 31101, make a kLolly, 31102.
constexpr int kSeeds = 31001, kBlossom = 31002, kLittleMelon = 31003, kSlice = 31004, kIce = 31101, kLolly = 31102;
constexpr int kSpark = 20201, kBolt = 20202, kSmallGem = 10102;  // 4 and 10 energy, 3 diamonds

template <class Test> class OnTheField : public OnOwnBoard<Test, SummerWatermelonModel> {
 protected:
  // Nothing waits and the board is empty. A slice pays 7 diamonds, a lolly 1; seeds have 2 in the book.
  void Begin(std::map<std::string, std::string> tables = {}) {
    // A map's insert leaves keys alone that are already there, so a table given by a test wins
    // over the one here. The row of 31101 has no reward, but it makes ice one of the event's own
    // items, which aren't paid at the end.
    tables.insert({{"summerwatermelonthreeconfig", R"({"LineId": 31001, "LineIdChild": 31101,
                       "RewardIdMain": [101], "RewardNumMain": [100], "RewardIdSecond": [101], "RewardNumSecond": [200],
                       "RewardIdAll": [101], "RewardNumAll": [400]})"},
                   {"summerwatermelonthreefirsttimerewardconfig",
                    R"({"Id": 31001, "UnlockRewardId": 101, "UnlockRewardNum": 2}, {"Id": 31101},
                       {"Id": 31004, "RewardId": [101], "RewardNum": [7]},
                       {"Id": 31102, "RewardId": [101], "RewardNum": [1]})"},
                   {"summerwatermelonthreemergerewardconfig", ""},
                   {"bigboardgridthree", ""}});
    this->StartEvent(kType, 1, 1, this->TablesWith(kDocument, tables));
  }
  // The first item is moved onto the second, so the result lies in cell 1 and cell 0 is free
  // afterwards.
  void MergeTwo(int item) {
    this->Put(0, item);
    this->Put(1, item);
    this->Merge(0, 1);
  }

  // These are read when the fixture is built, before a test has earned anything.
  const int diamonds = this->Has(ResourceId::Diamond), energy = this->Has(ResourceId::Energy);
};

class SummerWatermelonTest : public OnTheField<Playing<GameTest>> {
 protected:
  void BeginWithBands() {
    Begin({{"orderrewardthree", R"({"Id": 1, "SlotId": 100, "OrderPriceMax": [8, 16, 40],
                                    "RewardCardId": [31001, 31002, 31001], "RewardCardNumber": [1, 2, 12]})"}});
  }
};

// --- Orders ---

TEST_F(SummerWatermelonTest, AnOrderBringsTheMelonsOfItsSlotAndDifficulty) {
  BeginWithBands();
  struct Case {
    int slot;
    std::vector<int> needs;  // 101101 has a difficulty of 1, and each further item twice that
    ResData melons;
  };
  // By the doubling, 101104 counts 8, 101105 16, 101106 32 and 101107 64. The cases thus have
  // difficulties of 8, 9, 16, 40 and 64, which shows that a bound that is only reached doesn't
  // count. The last case has no row for its slot.
  for (auto& each : std::vector<Case>{{100, {101104}, {0, 0}},
                                      {100, {101104, 101101}, {kSeeds, 1}},
                                      {100, {101105}, {kSeeds, 1}},
                                      {100, {101106, 101104}, {kBlossom, 2}},
                                      {100, {101107}, {kSeeds, 12}},
                                      {1, {101107}, {0, 0}}}) {
    StorageOrderItem order;
    order.slot = each.slot;
    order.needItemIds = each.needs;
    EXPECT_EQ(Model().GetOrderRewardCardId(order), each.melons) << each.needs[0];
  }
}

TEST_F(SummerWatermelonTest, AnOrdersMelonsAreMarkedOnItsCardWaitAtOnceAndAreCountedAsEightPicturesLand) {
  BeginWithBands();
  auto& orders = BaseOrderManager::Instance();
  const auto order = orders.GenerateOrder({.needs = {101107}, .type = SlotType::Special, .slot = SlotType::Special});
  Pass(1.1);
  const auto card = BaseOrderController::Instance()->GetTaskItemByType(SlotType::Special);
  EXPECT_EQ(TextOf(card->GetNode()->Find("StartActivity/Mark0/Text").get()), "12");

  const auto heard = Hear("SummerTwo");
  orders.DebugFinishOrderIds.insert(order->id);
  orders.FinishOrder(order);
  // All twelve are in the record at once, though no picture has landed yet.
  EXPECT_EQ(Model().Waiting().size(), 12u);
  std::set<int> counts;
  // Each count that the entry shows on the way is collected until it reaches 12. Seven pictures
  // add one each and the eighth adds five, so 8 to 11 must not appear.
  PassUntil([&] { return *counts.insert(Model().UnSetItemsCount()).first == 12; });
  EXPECT_EQ(counts, (std::set{0, 1, 2, 3, 4, 5, 6, 7, 12}));
  EXPECT_EQ(TextOf(OnEntry(kInStrip, "RedPoint/Label")), "12");
  EXPECT_NE(heard->find("SummerTwoGetmelon 31001 \n"), heard->npos) << *heard;
}

// --- The board ---

TEST_F(SummerWatermelonTest, TheFirstTimeThePosterAndWrenLeadToTheFirstMerge) {
  // The run starts without the tables of Begin, because this test needs seeds that wait from the
  // beginning.
  StartEvent(kType);
  TurnOnTutorial(Model().Info().guides);
  ComeHome();
  ASSERT_TRUE(AwaitWindow(kStart));
  Tap("Root/CloseButton");
  ASSERT_EQ(GuideStep(), 3550);
  Tap("Root/Field");
  ASSERT_EQ(GuideStep(), 3551);
  Tap("Root/NewItem");
  EXPECT_EQ(ItemAt(22), kSeeds);
  ASSERT_EQ(GuideStep(), 3552);
  FollowTheHand();
  EXPECT_EQ(GuideStep(), 0);
  // Two seeds have become a blossom, which is the second level.
  EXPECT_EQ(Model().Saved().maxUnlockLevel, 2);
  Tap("Root/CloseButton");
  ComeHome();
  // Closing the poster has set isStart, so coming home again doesn't bring it back.
  EXPECT_FALSE(Shows(kStart));
}

TEST_F(SummerWatermelonTest, ANewSizePaysAtOnceAndOnceAndIsShownBeforeItsReward) {
  Begin();
  OpenBoard();
  // This makes a little melon, which has no row among the first-time rewards.
  MergeTwo(kBlossom);
  Pass(1.5);
  EXPECT_FALSE(Shows(kNewLevel)) << "the small ones have no window";
  MergeTwo(kLittleMelon);
  // The diamonds are there at the merge, while the icon in the field and the reward window still
  // wait for the new level's window.
  EXPECT_EQ(Has(Diamond), diamonds + 7);
  EXPECT_FALSE(Find("Root/Field/IconGroup/Bed3/Icon")->Active());
  ASSERT_TRUE(AwaitWindow(kNewLevel));
  EXPECT_TRUE(Find("Root/Field/IconGroup/Bed3/Icon")->Active() && !Shows(kReward));
  EXPECT_EQ(TextAt("Root/Name"), "Melon Slice");
  Tap("Root/Button");
  TakeRewards();

  // A second slice isn't above the largest level so far, so it must neither open a window nor pay.
  MergeTwo(kLittleMelon);
  Pass(2);
  EXPECT_EQ(ItemAt(1), kSlice);
  EXPECT_FALSE(Shows(kNewLevel) || Shows(kReward));
  MergeTwo(kIce);
  // The restart comes right after the first lolly. Its reward and the mark for it must both have
  // been saved, so the second lolly below adds nothing and the sum stays at 7 + 1.
  Restart();
  OpenBoard();
  EXPECT_EQ(ItemAt(1), kLolly);
  MergeTwo(kIce);
  EXPECT_EQ(Has(Diamond), diamonds + 7 + 1);
}

TEST_F(SummerWatermelonTest, WhatAMergeDropsOnAFullBoardWaitsBeforeTheMelons) {
  Begin({{"summerwatermelonthreemergerewardconfig",
          R"({"Id": 31002, "RewardId": [20201, 10102], "RewardNum": [2, 1]})"}});
  // The rows for level and count both begin at 1, so this queues a single seed.
  Option("合成宠物活动", "GetSummerWatermelonThreeItem");
  OpenBoard();
  FillBoard(kSlice);
  // The merge frees cell 0 alone. Of two sparks and a gem the first spark takes it, and the other
  // two wait ahead of the seed, although that was queued earlier.
  MergeTwo(kSeeds);
  EXPECT_EQ(ItemAt(0), kSpark);
  EXPECT_EQ(Model().Waiting(), (std::vector{kSpark, kSmallGem, kSeeds}));
  // One cell is emptied so that the next waiting item finds room.
  Put(47, -1);
  Tap("Root/NewItem");
  EXPECT_EQ(ItemAt(47), kSpark);
  EXPECT_EQ(Model().Waiting(), (std::vector{kSmallGem, kSeeds}));
}

// --- The book ---

TEST_F(SummerWatermelonTest, TheBookPaysEachItemOnceThenItsLineAndThenBothLines) {
  Begin();
  OpenBoard();
  EXPECT_EQ(TextAt("Root/PictorialButton/FreeTag/Text"), "0/12");
  EXPECT_FALSE(Find("Root/PictorialButton/RedPoint")->Active());
  Option("合成宠物活动", "AddIllustrated");
  EXPECT_TRUE(Find("Root/PictorialButton/RedPoint")->Active());
  // Every item but the seeds is claimed. That finishes the second line and leaves the main line
  // one claim short.
  for (auto line : SummerWatermelonModel::kLines)
    for (auto* item : Model().ItemsOf(line))
      if (item->Id != kSeeds) Model().ClaimItem(item->Id);

  Tap("Root/PictorialButton");
  // The other items have no reward in the book, so the whole gain is the second line's 200.
  EXPECT_EQ(Has(Diamond), diamonds + 200) << "the melons lack a claim";
  TakeRewards();
  Press("Root/Illustrated1/Cells/Cell0/Reward");
  // The press above has claimed the seeds already, so this call gets nothing and the gain stays at
  // 200 + 2.
  EXPECT_FALSE(Model().ClaimItem(kSeeds));
  EXPECT_EQ(Has(Diamond), diamonds + 202);
  ASSERT_TRUE(AwaitWindow(kReward));
  // The seeds were the last claim of the main line. Its 100 and the 400 for the whole book come
  // together, on top of the 202.
  EXPECT_EQ(Has(Diamond), diamonds + 702);
  EXPECT_TRUE(Find("Root/Slider/Reward/Claimed")->Active() && !Model().ShowIllRed());
  // The flags are set by now, so another check pays nothing.
  Model().CheckFinishRewards();
  EXPECT_EQ(Has(Diamond), diamonds + 702);
}

// --- The end, and the parcel ---

class SummerWatermelonOnline : public OnTheField<Paying> {
 protected:
  void BeginWithParcel() {
    // The group is the one that a new run writes into its record. The parcel holds two little
    // melons and 50 diamonds, and its gift is 5 more.
    Begin({{"summerwatermelonthreepackageconfig", R"({"Id": 1, "Group": 1, "ShopId": 5801, "RewardId": [31003, 101],
                                      "RewardNum": [2, 50], "RewardIdFree": [101], "RewardNumFree": [5]})"}});
  }
  ResData Prize(int place) const { return Find(Format("Root/Prizes/{0}", {place}))->Get<CommonRewardItem>()->Reward(); }
};

TEST_F(SummerWatermelonOnline, WhatIsLeftOnTheBoardIsPaidOnceAtTheEndAlsoWhenTheRunIsProlonged) {
  Begin();
  OpenBoard();
  // Two sparks make a bolt in cell 1. With the bolt put into cell 2 that is 10 + 10 energy to be
  // paid at the end.
  MergeTwo(kSpark);
  for (auto [cell, item] : {std::pair{2, kBolt}, {3, kSmallGem}, {4, kIce}, {5, kSlice}, {9, kSmallGem}})
    Put(cell, item);
  // The gem in cell 9 is used up during the run and brings its 3 diamonds now. The tally must have
  // dropped it, or it would be paid again.
  Use(9);
  Home().summerWatermelon3.begin()->second->unSetRewards.Add(kSmallGem);  // as beside a full board
  Model().SetTempEndTime(false, 1);
  ASSERT_TRUE(AwaitWindow(kEnd));
  EXPECT_FALSE(ShowsBoard());
  EXPECT_EQ(Boards().MergeBoardID1(), MergeBoardEnum::Main);
  EXPECT_EQ(Prize(1), (ResData{Energy, 20}));
  // One gem lies in cell 3 and one waits beside the board, 3 diamonds each.
  EXPECT_EQ(Prize(2), (ResData{Diamond, 6}));
  // The ice and the slice are items of the event and aren't among the prizes.
  EXPECT_FALSE(Find("Root/Prizes/3")->Active());
  Tap("Root/Start/Button");
  EXPECT_EQ(Has(Energy), energy + 20);
  // These are the 6 from the poster and the 3 from the gem that was used.
  EXPECT_EQ(Has(Diamond), diamonds + 9);

  Restart();  // with the end that the run had at first
  ASSERT_TRUE(Model().IsRunning());
  // The paid items must have left the cells and the queue, for the run goes on and would otherwise
  // pay them at its second end.
  EXPECT_TRUE(ItemAt(1) == -1 && ItemAt(2) == -1 && ItemAt(3) == -1 && Model().Waiting().empty());
  EXPECT_EQ(Has(Energy), energy + 20);
}

TEST_F(SummerWatermelonOnline, AnEndThatComesAtTheLoginWaitsUntilThePlayerIsIn) {
  Begin();
  OpenBoard();
  Put(7, kSmallGem);
  SceneFsm::Instance().BackToLogin();
  Pass(2);
  // The run ends while the player is still at the login.
  Skip(kHour);
  Pass(3);
  ASSERT_FALSE(Shows(kEnd));
  GoIn();
  // The poster may come on entering or only at home, and both are accepted.
  if (!Shows(kEnd)) ComeHome();
  EXPECT_TRUE(AwaitWindow(kEnd));
}

TEST_F(SummerWatermelonOnline, TheNextRunHasANewBoardAndBookAndStillPaysWhatTheLastOneLeft) {
  Begin();
  OpenBoard();
  // This gives the old run an entry in the book and a level above zero, so the checks for a fresh
  // start below mean something.
  MergeTwo(kSeeds);
  Put(7, kSmallGem);
  Pass(1);
  Tap("Root/CloseButton");
  End();
  Skip(kDay);
  Start();
  StartEvent(kType);
  EXPECT_TRUE(ItemAt(1) == -1 && ItemAt(7) == -1);
  EXPECT_EQ(Model().GetIllustratedProgress().have, 0);
  EXPECT_EQ(Model().Saved().maxUnlockLevel, 0);
  // The new run gets the same item in the same cell as the old one left. Paying the old run must
  // not take it away.
  Put(7, kSmallGem);
  if (!Shows(kEnd)) ComeHome();
  ASSERT_TRUE(AwaitWindow(kEnd));
  Tap("Root/CloseButton");
  // Only the gem of the old run is paid.
  EXPECT_EQ(Has(Diamond), diamonds + 3);
  EXPECT_EQ(ItemAt(7), kSmallGem) << "that one is the new run's";
  // The settled record of the old run has been released, and that of the new one remains.
  EXPECT_EQ(Home().summerWatermelon3.size(), 1u);
}

TEST_F(SummerWatermelonOnline, ARunOfTheServerThatLeftNothingSaysGoodbyeOnce) {
  const Json run = Json::Object{{"ActivityType", std::string(Model().Guid())},
                                {"StartTime", Clock::ServerMs() - kHour * 1000},
                                {"EndTime", Clock::ServerMs() + kHour * 1000}};
  server.Enter("activities/melons.json", run.Write());
  // The player needs the level at which the event unlocks, or the run from the server wouldn't
  // start for them.
  Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::SummerWatermelonThree);
  Option("1_界面", "UpdateActivity");
  Pass(0.5);
  ComeHome();
  ASSERT_TRUE(AwaitWindow(kStart));
  // The player sees the start poster and so has joined, but wins nothing. That is the case that
  // calls for the empty end poster.
  Tap("Root/Start/Button");
  ASSERT_TRUE(ShowsBoard());
  Skip(kHour);
  ASSERT_TRUE(AwaitWindow(kEmptyEnd));
  Tap("Root/Start/Button");
  ComeHome();
  EXPECT_FALSE(Shows(kEmptyEnd));
}

TEST_F(SummerWatermelonOnline, TheParcelUnlocksItsGiftAndIsOfferedOnceADayUntilThatIsTaken) {
  BeginWithParcel();
  constexpr std::string_view kStep = "SummerWatermelonModel.CanShowPackagePopupEachDay";
  ASSERT_TRUE(Model().TryPopup(kStep));
  Pass(0.6);
  // The popup has had its turn today, though the parcel isn't bought yet.
  EXPECT_FALSE(Model().TryPopup(kStep));
  EXPECT_TRUE(Find("Root/Gift2/ButtonLock")->Active());
  Tap("Root/Gift1/Button");
  ASSERT_TRUE(AwaitWindow(kReward));
  TakeRewards();
  // The melons of the parcel go into the queue for the board, while its diamonds are paid
  // directly.
  EXPECT_EQ(Model().Waiting(), (std::vector{kLittleMelon, kLittleMelon}));
  Tap("Root/Gift2/ButtonFree");
  EXPECT_FALSE(Shows(kGift));
  // The gift was taken by the tap above, so this call must add nothing to 50 + 5.
  Model().TakeFreeGift();
  EXPECT_EQ(Has(Diamond), diamonds + 55);
  TakeRewards();
  // The run is made to last beyond the skipped day. Otherwise the popup could be missing below
  // merely because the event is over, and not because the gift is taken.
  Model().SetTempEndTime(false, 2 * kDay);
  Skip(kDay);
  EXPECT_FALSE(Model().TryPopup(kStep));
}

TEST_F(SummerWatermelonOnline, AParcelThatIsPaidUnderTheNextRunBringsAllOfItsGoodsAndLeavesThatRunsOfferAlone) {
  StartEvent(kType, 1, 1);
  // The goods are read while the run is on, since there is no current package once it ends.
  const auto goods = RewardsOf(*Model().GetCurrentPackage()), gift = Model().GetCurrentPackage()->FreeGoods();
  // The store keeps the payment back until the next run has begun.
  Store().holdsReports = true;
  Model().PurchasePackage();
  Pass(1);
  Skip(2 * kHour);
  StartEvent(kType);
  // The new run has items waiting from its start, so the parcel is measured by what it adds to
  // them.
  const auto waiting = std::ssize(Model().Waiting());
  Store().holdsReports = false;
  ASSERT_TRUE(AwaitWindow(kReward));
  // The run of the purchase is over, so the gift comes along with the goods.
  EXPECT_EQ(std::ssize(Model().Waiting()), waiting + goods.at(0).count + gift.at(0).count);
  EXPECT_EQ(Has(Diamond), diamonds + goods.at(2).count);
  // The payment belongs to the old run, so in the new one the parcel can still be bought.
  EXPECT_EQ(Model().GetGiftStatus(), SummerWatermelonTwoGiftStatus::Lock);
}

}  // namespace
