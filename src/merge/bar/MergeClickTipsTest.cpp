/*
 * Plays the info bar under the board by taps and passing time. A test first edits table rows if it
 * needs to, puts items straight into cells and selects one. It then presses buttons by their path
 * under the bar, and reads the outcome from the visible texts and buttons, the wallet and the
 * board. Where exact seconds or prices matter, it asks MergeDeals directly instead of the bar.
 * Selection comes before every press, because the buttons act on the selected cell.
 */
#include "app/SceneFsm.h"
#include "config/ad/AdConfigHandle.h"
#include "economy/StoreHooks.h"
#include "engine/core/Json.h"
#include "merge/MergeScreenFixture.h"
#include "merge/bar/MergeDeals.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kFlower = 101106, kChest = 1200101, kHive = 20501, kHedgehog = 41001;
constexpr auto kYes = "Root/ContentGroup/ButtonGroup/ButtonNew", kNo = "Root/ContentGroup/ButtonGroup/ButtonReturn";

std::string Bar(const std::string& part) { return "Root/BottomGroup/TaskBtn/" + part; }
int Coins() { return UserData::Instance().GetRes(ResourceId::Coin); }

struct InfoBarTest : MergeScreenTest {
  // An empty cart, with a part of its rest still to come.
  void PutResting(int cell, int left, int total, int price) {
    // Callers give seconds but the table holds minutes, so a total of 600 becomes 10.
    Edit(kCart).Cd_time = static_cast<float>(total) / 60;
    Edit(kCart).Cdspeed_cost[1] = price;
    Put(cell, kCart);
    Cell(cell).storeMax = 0;
    // Both clocks hold the moment the rest began. With 60 of 600 seconds left, that is 540 seconds
    // ago.
    Cell(cell).inCdTime = Cell(cell).productTime = Boards().Now() - (total - left);
  }
  void PutBubble(int cell, int type) {
    Boards().SetNewBoardItem(cell, kFlower, MergeItemStatus::bubble, RefreshItemSource::mergeBubble, kMain);
    // Only type 1 offers a video, so a true passed here makes a video bubble and a false makes one
    // that only diamonds open.
    Cell(cell).bubbleType = type;
  }
  // Joins the visible names in the order of this list, not of the screen, so expected strings must
  // keep it: "SpeedBtn ThumbtackBtn", never the reverse.
  std::string Buttons() const {
    std::string seen;
    for (auto* name : {"SellBtn", "DestroyBtn", "SpeedBtn", "TimeBtn", "UndoBtn", "ThumbtackBtn", "Rv1", "Rv2"})
      if (IsSeen(Bar(name))) seen += (seen.empty() ? "" : " ") + std::string(name);
    return seen;
  }
  std::string Title() const { return TextOf(Bar("TextGroup/Title/TitleText")); }
  std::string Content() const { return TextOf(Bar("TextGroup/ContentText")); }
  // Reads the wait from the board's data, so the answer doesn't depend on whether the bar has been
  // refreshed.
  static int Left(int cell) { return MergeDeals(kMain).DealAt(cell).seconds; }
};

TEST_F(InfoBarTest, TellsWhatAnItemIsAndOffersWhatFits) {
  using enum MergeItemStatus;
  struct Case {
    int id;
    MergeItemStatus state;
    const char *text, *buttons;
  };
  // A factor of 90 must read as 1 minute below: the text counts whole minutes and drops the rest.
  Edit(40002).Booster_factor = 90;
  int cell = 7;
  for (auto [id, state, text, buttons] : std::vector<Case>{{kFlower, open, "flower cart", "SellBtn"},
                                                           {kSeeds, open, "flower cart", "DestroyBtn"},
                                                           {kCart, open, "for flowers", ""},
                                                           {10103, open, "collect 7 diamonds", ""},
                                                           {40002, open, "is 1 minutes", ""},
                                                           {kFlower, locked, "cobwebs", "SpeedBtn"},
                                                           {kChest, open, "15 minutes", "TimeBtn"},
                                                           {kFlower, bubble, "", "SpeedBtn ThumbtackBtn"}}) {
    // Each case gets a cell of its own, from 8 to 15, and the earlier items stay on the board.
    Put(++cell, id, state);
    Tap(cell);
    EXPECT_NE(Title().find("Level " + std::to_string(Row(id).Level)), std::string::npos) << Title();
    EXPECT_NE(Content().find(text), std::string::npos) << Content();
    EXPECT_EQ(Buttons(), buttons) << id;
  }
  // Cell 8 still holds the open flower of the first case. Once it goes into the bag, the bar must
  // not go on offering deals for an empty cell.
  Tap(8);
  Drop(8, "Root/BottomGroup/BagBtn");
  EXPECT_EQ(Title() + Buttons(), "") << "the item has left";
}

TEST_F(InfoBarTest, EveryItemsTextsFitInLongLanguages) {
  for (auto* language : {"de", "ru", "fr"}) {
    SetLanguage(language);
    for (auto& row : MergeConfigManager::Instance().MergeItemList) {
      PutItem(31, row.Id);
      // One frame after the selection is enough for the bar to lay out the new texts before they
      // are measured.
      Board().SelectFocus(31);
      Pass(Pointer::kFrame);
      for (auto* text : Find(Bar("BG"))->Parent()->AllBelow<Text>(false)) EXPECT_FALSE(text->CutOff()) << text->text;
    }
  }
}

TEST_F(InfoBarTest, ThePriceOfARestFallsWithItsTime) {
  // The columns are seconds left of 600, diamonds for the full rest, and the expected price. 61
  // seconds at 10 come to 1.02 and round up to 2. 180 at 50 would be exactly 15 on paper, but
  // single precision lands just above it and gives 16. A full price of -1 means that diamonds
  // don't help.
  for (auto [left, full, price] : {std::tuple{60, 10, 1}, {61, 10, 2}, {180, 50, 16}, {120, 5, 1}, {60, -1, 0}}) {
    PutResting(31, left, 600, full);
    EXPECT_EQ(MergeDeals(kMain).DealAt(31).price, price) << left << " seconds at " << full;
  }
  // 64 seconds cost 1.07 diamonds, rounded up to 2. Five seconds later 59 are left, 0.98 diamonds,
  // so the shown price must drop to 1 without a new selection.
  PutResting(31, 64, 600, 10);
  Tap(31);
  EXPECT_EQ(TextOf(Bar("SpeedBtn/Text")), "2");
  Pass(5);
  EXPECT_EQ(TextOf(Bar("SpeedBtn/Text")), "1");
  SetDiamonds(5);
  // The handler holds its own share of the list, so it can't write to a dead local if it is called
  // after the test has ended.
  auto told = std::make_shared<std::vector<GameEventType>>();
  GameBIManager::Instance().onGameEvent += [told](GameEventType type, auto&, auto&, auto&) { told->push_back(type); };
  Press(Bar("SpeedBtn"));
  // The second press finds nothing to buy: one pair of events and one diamond are all that both
  // presses may cause.
  Press(Bar("SpeedBtn"));
  EXPECT_EQ(*told,
            (std::vector{GameEventType::GameEventBuildingsCdClickGem, GameEventType::GameEventBuildingsCdSuccessGem}));
  EXPECT_EQ(Diamonds(), 4);
  EXPECT_EQ(Boards().GetLeftProductCount(31, kMain), Row(kCart).Output_amount);
  EXPECT_EQ(Buttons(), "");
}

TEST_F(InfoBarTest, AWaitThatHasEndedUnseenCostsNothing) {
  PutResting(31, 300, 600, 10);
  Tap(31);
  const int before = Diamonds();
  // The whole rest passes in one jump, while the bar may still show the old price. The purchase
  // works out the deal anew and finds that nothing is left to pay for.
  Skip(300);
  Press(Bar("SpeedBtn"));
  EXPECT_EQ(Diamonds(), before);
  EXPECT_EQ(Buttons(), "");
}

TEST_F(InfoBarTest, TheTutorialPaysForTheFirstSpeedUp) {
  PutResting(31, 300, 600, 10);
  // With an empty wallet the speed-up can succeed only if the tutorial pays for it.
  SetDiamonds(0);
  // The tutorial is handed a pointer to this step, so the step must outlive the test body.
  static Global::Guide step;
  step.Id = 9999;
  step.TargetType = static_cast<int>(GuideTargetType::CdProductSpeedUp);
  Tap(31);
  Tutorial().isOn = true;
  Tutorial().Trigger(&step);
  Pass(Pointer::kFrame);
  EXPECT_EQ(TextOf(Bar("SpeedBtn/Text")), "0");
  Find(Bar("SpeedBtn"))->Get<Button>()->Click();
  EXPECT_EQ(Left(31), 0);
  EXPECT_FALSE(Tutorial().IsTargetTypeGuide(GuideTargetType::CdProductSpeedUp));
}

TEST_F(InfoBarTest, DiamondsFreeAnItemFromItsWeb) {
  Edit(kFlower).Unlcok_cost_net = 15;
  Put(31, kFlower, MergeItemStatus::locked);
  // This box must turn into a web when the web in 31 is opened.
  Put(32, kSeeds, MergeItemStatus::box);
  Tap(31);
  SetDiamonds(10);
  std::string source;
  // The two hooks stand in for the store, and the second notes which shortage led the player
  // there.
  StoreHooks::Instance().purchase = [] { return true; };
  StoreHooks::Instance().open = [&](ShowArea, std::string_view from) {
    source = from;
    return true;
  };
  // 10 diamonds against a price of 15: the web stays, nothing is taken, and a popup offers the way
  // to the store.
  Tap(Bar("SpeedBtn"));
  EXPECT_TRUE(Boards().IsLockWeb(31, kMain));
  EXPECT_EQ(Diamonds(), 10);
  ASSERT_TRUE(Shows(UINameConst::UIPopupDiamondLnsufficient));
  Tap("Root/Button");
  EXPECT_EQ(source, "diamond_lack_spider");

  SetDiamonds(20);
  Tap(Bar("SpeedBtn"));
  EXPECT_EQ(Diamonds(), 5);
  EXPECT_TRUE(Boards().IsOpen(31, kMain));
  EXPECT_TRUE(Boards().IsLockWeb(32, kMain));
  EXPECT_EQ(Buttons(), "SellBtn");
}

TEST_F(InfoBarTest, OneChestOpensAtATime) {
  Put(31, kChest);
  Put(20, kChest + 1);
  Tap(31);
  Press(Bar("TimeBtn"));
  Pass(0.2);
  Tap(Bar("SpeedBtn"));
  EXPECT_NEAR(Left(31), 15 * 60, 2) << "the second half of a double tap buys nothing";
  Tap(20);
  // A second tap on a closed chest would start it, but the one in 31 is still opening, so this one
  // may only explain why it has to wait.
  Tap(20);
  EXPECT_EQ(Buttons(), "");
  EXPECT_NE(Content().find("Another chest"), std::string::npos);
  Skip(15 * 60);
  Pass(1);
  EXPECT_EQ(Buttons(), "TimeBtn");
  Tap(20);
  EXPECT_EQ(Buttons(), "SpeedBtn") << "a second tap starts it";
  // This chest was started by a tap on its cell and not by a button of the bar, so a press on the
  // price 0.2 seconds later counts.
  Pass(0.2);
  // Hardly any time has passed and the price rounds up, so it is still the full one and empties
  // the wallet.
  SetDiamonds(Row(kChest + 1).Cdspeed_cost[1]);
  Tap(Bar("SpeedBtn"));
  EXPECT_EQ(Diamonds(), 0);
  Tap(20);
  EXPECT_EQ(Boards().GetLeftEmptyGridCount(kMain), 60);
}

TEST_F(InfoBarTest, AChestForDiamondsOpensWhenItIsPaid) {
  // With this cost type the second number of Active_cost is a price in diamonds and no longer a
  // time.
  Edit(kChest).Active_cost[0] = static_cast<int>(ActiveCostType::diamonds);
  Put(31, kChest);
  SetDiamonds(Row(kChest).Active_cost[1] + 1);
  Tap(31);
  Tap(Bar("SpeedBtn"));
  EXPECT_EQ(Diamonds(), 1);
  EXPECT_FALSE(Boards().IsActiveItem(31, kMain));
}

TEST_F(InfoBarTest, ASaleCanBeUndone) {
  const int wand = First(MergeItemType::MagicWand).Id;
  Edit(wand).Sold_gold = 3;
  Put(31, wand);
  Cell(31).boosterFactor = 4;
  // The full record, with the changed boosterFactor, is compared after the undo, so a fresh item
  // of the same id would not pass.
  const auto record = WriteJson(Cell(31));
  Tap(31);
  EXPECT_EQ(TextOf(Bar("ExplainGroup/NumText")), "4");
  Press(Bar("SellBtn"));
  EXPECT_EQ(Coins(), 3);
  Pass(0.4);
  Press(Bar("UndoBtn"));
  EXPECT_EQ(Id(31), -1) << "that was the second half of a double tap";
  Pass(0.4);
  Tap(Bar("UndoBtn"));
  EXPECT_EQ(Coins(), 0);
  EXPECT_EQ(WriteJson(Cell(31)), record);

  Tap(Bar("SellBtn"));
  // 2 coins can't return the 3 from the sale, so the undo must change nothing.
  UserData::Instance().SetRes(ResourceId::Coin, 2, {});
  Tap(Bar("UndoBtn"));
  EXPECT_EQ(Id(31), -1) << "the coins are spent";
  Tap("Root/ButtonGroup/ButtonNew");

  UserData::Instance().SetRes(ResourceId::Coin, 3, {});
  // Another item now occupies the cell, so the sold one has to go to the reward box, and the 3
  // coins are still taken.
  Put(31, kSeeds);
  Tap(Bar("UndoBtn"));
  EXPECT_EQ(Coins(), 0);
  EXPECT_EQ(Buttons(), "");
  Pointer::Press(MergeMainController::Instance()->rewardBtnTrans().get());
  EXPECT_EQ(WriteJson(Cell(Board().GetGridsById(wand).at(0))), record) << "it came back through the reward box";
}

TEST_F(InfoBarTest, APreciousItemIsSoldOnlyAfterAYesToThatItem) {
  Edit(kFlower).Sold_confirm = true;
  Put(31, kFlower);
  Tap(31);
  Tap(Bar("SellBtn"));
  Tap(kNo);
  EXPECT_EQ(Id(31), kFlower);
  Tap(Bar("SellBtn"));
  // The cell gets another item while the question is open. The yes was meant for the first one and
  // must not sell this one.
  Put(31, kFlower + 1);
  Board().SelectFocus(31);
  Tap(kYes);
  EXPECT_EQ(Id(31), kFlower + 1);

  Put(31, kFlower);
  Tap(31);
  Tap(Bar("SellBtn"));
  Tap(kYes);
  EXPECT_EQ(Coins(), Row(kFlower).Sold_gold);
  Put(20, kSeeds);
  Tap(20);
  EXPECT_FALSE(IsSeen(Bar("UndoBtn"))) << "the sale is final";
}

TEST_F(InfoBarTest, AVideoTakesItsShareOfARest) {
  // A video is worth 5 of the 20 diamonds, so it takes 5/20 of 3600 seconds, which is 900.
  const_cast<Ad::Common*>(AdConfigHandle::Instance().GetCommon())->RvSpeedUpFactor = 5;
  PutResting(31, 1000, 3600, 20);
  PutResting(20, 1900, 3600, 20);
  Tap(31);
  EXPECT_EQ(Buttons(), "SpeedBtn") << "there are no videos";
  HaveVideos();
  Tap(20);
  EXPECT_EQ(Buttons(), "SpeedBtn") << "its rest is too long";
  Tap(31);
  EXPECT_EQ(TextOf(Bar("Rv1/VideoText")), "0/2");

  const int diamonds = Diamonds();
  // A video that was broken off gives nothing. The watched one brings about 1000 seconds down to
  // about 100, so the next video ends the rest altogether.
  for (auto [isWatched, gain] : {std::pair{false, 0}, {true, 900}}) {
    Tap(Bar("Rv1"));
    const int before = Left(31);
    endVideo(isWatched);
    EXPECT_EQ(Left(31), before - gain);
  }
  EXPECT_EQ(TextOf(Bar("Rv1/VideoText")), "1/2");
  Tap(Bar("Rv1"));
  endVideo(true);
  EXPECT_EQ(Boards().GetLeftProductCount(31, kMain), Row(kCart).Output_amount);
  EXPECT_EQ(Diamonds(), diamonds);
}

TEST_F(InfoBarTest, ATimedProducerGivesAtOnceForDiamondsOrAVideo) {
  HaveVideos();
  Put(31, kHive);
  Pass(2);
  Tap(31);
  const int room = Boards().GetLeftEmptyGridCount(kMain), diamonds = Diamonds();
  Tap(Bar("SpeedBtn"));
  EXPECT_EQ(Diamonds(), diamonds - Row(kHive).Time_cdspeed_cost[1]);
  Pass(1);
  Tap(Bar("Rv1"));
  endVideo(true);
  Pass(1.1);
  // Two cells have been filled, one by the diamonds and one by the video.
  EXPECT_EQ(Boards().GetLeftEmptyGridCount(kMain), room - 2);
}

TEST_F(InfoBarTest, AVideoCountsThoughThePlayerWasSentToTheLoginMeanwhile) {
  HaveVideos();
  PutBubble(11, true);
  Tap(11);
  Tap(Bar("Rv2"));
  // The board's screen is gone when the video ends, yet the reward must reach cell 11.
  SceneFsm::Instance().BackToLogin();
  Pass(0.5);
  endVideo(true);
  GoIn();
  EXPECT_EQ(Board().GetGridsById(kFlower), std::vector{11});
}

TEST_F(InfoBarTest, ABubbleIsPaidWatchedOrPopped) {
  HaveVideos();
  // Only the bubble in 11 is of the kind that a video can open.
  for (int cell : {10, 11, 12}) PutBubble(cell, cell == 11);
  SetDiamonds(Row(kFlower).Unlcok_cost_bubble);
  Tap(10);
  EXPECT_EQ(Buttons(), "SpeedBtn ThumbtackBtn");
  Tap(Bar("SpeedBtn"));
  EXPECT_EQ(Diamonds(), 0);

  Tap(11);
  Tap(Bar("Rv2"));
  const int left = Left(12);
  // 93 seconds pass during the video, but the bubble in 12 must not lose any of its time.
  Skip(90);
  Pass(3);
  endVideo(true);
  EXPECT_EQ(Left(12), left) << "bubbles wait for the video";
  EXPECT_EQ(Board().GetGridsById(kFlower), (std::vector{10, 11}));

  Tap(12);
  Tap(Bar("ThumbtackBtn"));
  Tap(kYes);
  EXPECT_EQ(Id(12), MergeManager::BubbleBreakProduct());
  EXPECT_NE(Content().find("coins"), std::string::npos) << "the bar tells about what is left";
}

TEST_F(InfoBarTest, BubblesGoOnWhenTheGameDiedDuringAVideo) {
  HaveVideos();
  PutBubble(11, 1);
  Tap(11);
  Tap(Bar("Rv2"));
  // The game restarts with the video unfinished. The pause must not outlast it, or the bubble
  // would never run out.
  Restart();
  Skip(60);
  Pass(3);
  EXPECT_EQ(Id(11), MergeManager::BubbleBreakProduct());
}

TEST_F(InfoBarTest, AHungryBuildingListsItsFoods) {
  const auto& foods = Row(kHedgehog).Produce_cost;
  Put(31, kHedgehog);
  Put(20, foods[1]);
  Drop(20, 31);
  for (int i = 0; i < std::ssize(foods); ++i)
    EXPECT_EQ(IsSeen(Bar("FoodGroup/ItemGroup" + std::to_string(i) + "/Finish")), i == 1);
  Tap(Bar("FoodGroup/ItemGroup0"));
  EXPECT_EQ(Find("Root/TopGroup/Icon")->Get<Image>()->sprite->name, Row(foods[0]).Image);
}

TEST_F(InfoBarTest, AChoiceChestBecomesTheGiftThatWasChosenLast) {
  const int chest = First(MergeItemType::choiceChest).Id;
  Put(31, chest);
  Tap(31);
  Tap(31);
  EXPECT_FALSE(IsSeen("Root/Button"));
  Tap("Root/ItemGroup/Item1");
  Tap("Root/ItemGroup/Item2");
  Press("Root/Button");
  // The chest is gone after the first press, so the second must not add another gift.
  Press("Root/Button");
  Restart();
  EXPECT_EQ(Id(31), -1);
  ASSERT_EQ(Boards().GetRewardCount(kMain), 1);
  EXPECT_EQ(Boards().GetRewardItem(0, kMain)->id, MergeConfigManager::Instance().GetChoiceChest(chest)->Item[2]);

  Put(31, kSeeds);
  // The window is opened for a cell that holds seeds. Claiming must neither remove them nor add a
  // gift.
  Open(UINameConst::UIPopupOneOutOfThree, {chest, 31});
  Tap("Root/ItemGroup/Item0");
  Tap("Root/Button");
  EXPECT_EQ(Id(31), kSeeds) << "the chest has gone meanwhile";
  EXPECT_EQ(Boards().GetRewardCount(kMain), 1);
}

}  // namespace
