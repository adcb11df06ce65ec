/*
 * Exercises the video shop and the daily gift with videos that end on command and a clock that can
 * be moved. The fixture replaces the hooks canPlay and play: play keeps the completion callback,
 * and EndVideo calls it with the outcome. Some tests tap through the window, others drive the
 * model directly, and they check the saved record, the player's resources and the open windows.
 * Before an offer can be read a list must have begun, through an order, RefreshRVShopList or
 * BeginAt.
 */
#include "config/ad/AdConfigHandle.h"
#include "config/tables/GlobalConfigManager.h"
#include "daily/AdRewardPopups.h"
#include "daily/DailyFixture.h"
#include "daily/UIDailyRVController.h"
#include "economy/AdHooks.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "orders/BaseOrderManager.h"
#include "ui/Entries.h"

namespace {

constexpr auto kShop = UINameConst::UIDailyRV;

// The videos are the test's own: each waits until the test ends it.
class VideoShopTest : public WithDailyHelpers<GameTest> {
 protected:
  VideoShopTest() {
    // The level decides which kinds of entry a list holds, so a test that needs another level sets
    // it before its list begins.
    Home().level = 20;
    AdHooks::Instance().canPlay = [this] { return hasVideo; };
    AdHooks::Instance().play = [this](AdHooks::Video video, Callback<void(bool)> done) {
      // With outer_reward set, whoever asked for the video pays the reward. The shop does so,
      // while the daily gift leaves it to the video.
      paysItsBonus = !video.outer_reward;
      playing = done;
    };
  }
  static DailyRVModel& Model() { return DailyRVModel::Instance(); }
  static StorageAdData& Record() { return StorageManager::Instance().GetStorage<StorageAd>().adData; }
  // After the last entry is taken the index is past the end and at() throws, so use this while
  // something is on offer.
  static const DailyRVModel::Entry& OnOffer() { return *Model().GetCurRVShopList().at(Model().CurRvShopElementIdx()); }
  // Skips entries by raising the saved index, without paying for them or receiving anything. If
  // the list has no entry of this type, at() throws in OnOffer and the loop can't run on.
  static void BeginAt(DailyRVModel::ConsumeType type) {
    Model().RefreshRVShopList();
    while (OnOffer().ConsumeType != type) ++Record().curRVShopListIndex;
  }
  // Stands in for the store's delivery of a purchase, so no tap or window is involved.
  static Delivery Deliver(int shopId) {
    return StoreHooks::Instance().Deliver({*GlobalConfigManager::Instance().GetTableShopByID(shopId)});
  }
  Node* Button(int index, std::string_view name = "ReplayButton") const {
    return Find("Root/MiddleGroup/Scroll View")->Get<ScrollList>()->CellAt(index)->Find("UIBgNormal")->Find(name).get();
  }
  void TapEntry(int index) {
    Pointer::Press(Button(index));
    // Longer than the window's tick of one second, so the button has been refreshed at least once.
    Pass(1.1);
  }
  // Emptied before the call, so that playing afterwards tells whether a new video has started.
  void EndVideo(bool watched) { std::exchange(playing, {})(watched); }

  bool hasVideo = true, paysItsBonus = false;
  Callback<void(bool)> playing;
};

TEST_F(VideoShopTest, TheFirstOrderBeginsAListThatIsTakenInItsOrderAndReturnsAfterMidnight) {
  Home().level = 10;  // no entry costs money
  auto& orders = BaseOrderManager::Instance();
  const auto order = OrderList(orders.CurrentOrders()).front();
  orders.DebugFinishOrderIds.insert(order->id());
  orders.FinishOrder(order);
  // A fixed balance after the order's own reward, so that the sum below starts from a known
  // number.
  UserData::Instance().SetRes(Diamond, 100, {});
  Pass(1.1);
  const auto tile = Entries().GetDynamicEntry("RvItem");
  ASSERT_TRUE(tile && tile->Active());
  UIDailyRVController::Open("ClickHomeEntrance");
  Pass(0.6);

  // The second entry is still locked, so the tap must not start a video.
  TapEntry(1);
  EXPECT_FALSE(playing);
  int diamonds = 100;
  for (int index = 0; auto* entry : Model().GetCurRVShopList()) {
    TapEntry(index);
    EndVideo(true);
    // The expected balance is kept by hand: from 100, an entry that costs 30 diamonds and gives
    // something else leaves 70.
    if (entry->ConsumeType == DailyRVModel::Diamonds) diamonds -= entry->ConsumeAmount;
    if (entry->RewardID[0] == Diamond) diamonds += entry->Amount[0];
    ++index;
    ASSERT_EQ(Model().CurRvShopElementIdx(), index);
    EXPECT_EQ(TakeRewards(), 1);
    // UnLockNext takes about 1.05 seconds. A tap before it ends would meet the old shownIndex_ and
    // be refused.
    Pass(1.6);
  }
  EXPECT_EQ(Has(Diamond), diamonds);
  EXPECT_FALSE(paysItsBonus);
  // With the last entry taken, the window closes by itself and the tile leaves the home screen
  // until the next day.
  EXPECT_FALSE(Shows(kShop));
  EXPECT_FALSE(tile->Active());

  Skip(kDay);
  Pass(1.1);
  EXPECT_TRUE(tile->Active());
  EXPECT_EQ(Model().CurRvShopElementIdx(), 0);
}

TEST_F(VideoShopTest, ASkippedVideoOrAShortageTakesNothingAndTheEntryCanBeTappedAgain) {
  Model().RefreshRVShopList();
  Open(kShop);
  TapEntry(0);
  EndVideo(false);
  EXPECT_EQ(Model().CurRvShopElementIdx(), 0);
  TapEntry(0);
  EXPECT_TRUE(playing);
  EndVideo(false);
  hasVideo = false;
  // Gives Tick time to notice that no video is left and to swap the buttons.
  Pass(1.1);
  EXPECT_TRUE(Button(0, "ReplayGreyButton")->Active());

  Home().level = 16;  // where one costs coins
  for (const auto& [kind, resource] : {std::pair{DailyRVModel::Diamonds, Diamond}, {DailyRVModel::Coins, Coin}}) {
    BeginAt(kind);
    const int index = Model().CurRvShopElementIdx();
    // One short of the price: the taking must fail and leave both the balance and the offer as
    // they were.
    UserData::Instance().SetRes(resource, OnOffer().ConsumeAmount - 1, {});
    Model().TakeOffer();
    EXPECT_EQ(Model().CurRvShopElementIdx(), index);
    EXPECT_EQ(Has(resource), OnOffer().ConsumeAmount - 1);
  }
}

TEST_F(VideoShopTest, TheCurrencyBarStaysInFrontAfterAVisitToTheShop) {
  Model().RefreshRVShopList();
  Open(kShop);
  auto& bar = *CurrencyGroupManager::Instance().GetCurrencyUseController();
  // The store may reorder the bar while it is open; closing it has to bring this order back.
  const int inFront = bar.GetCanvas().order;
  Open(UINameConst::UIStore);
  Tap("Root/CloseButton");
  EXPECT_EQ(bar.GetCanvas().order, inFront);
}

TEST_F(VideoShopTest, AVideoThatOutlastsMidnightPaysButLeavesTheNewListAlone) {
  Model().RefreshRVShopList();
  Open(kShop);
  // Copied now, since after midnight OnOffer reads from the new list.
  const int id = OnOffer().RewardID[0], amount = OnOffer().Amount[0];
  TapEntry(0);
  Skip(kDay);
  // Two ticks pass with the old list over, yet the window stays, because FollowModel waits for the
  // taking to end.
  Pass(2.1);
  EXPECT_TRUE(Shows(kShop));
  const int before = Has(id);
  EndVideo(true);
  EXPECT_EQ(Has(id), before + amount);
  // The video pays for the old entry and must not move the new list on.
  EXPECT_EQ(Model().CurRvShopElementIdx(), 0);
  TakeRewards();
  Pass(0.5);
  // Once the rewards are taken, nothing holds the window back and it closes.
  EXPECT_FALSE(Shows(kShop));
}

TEST_F(VideoShopTest, APurchaseMovesOnlyTheListThatOffersItAndIsDeliveredAfterMidnightToo) {
  BeginAt(DailyRVModel::Money);
  const auto& entry = OnOffer();
  const int diamonds = entry.Amount.at(1), before = Has(Diamond);
  EXPECT_EQ(Deliver(entry.ConsumeAmount), Delivery::Done);
  // The entry for money was the last of its list, so delivering it ends the shop for the day.
  EXPECT_FALSE(Model().IsRVShopOpen());

  Skip(kDay);
  Model().UpdateRVShopState();
  // The purchase has raised the tier, so the new list comes from another group.
  EXPECT_EQ(Record().currentPrice, 1);
  // The same product arrives again while the new list offers something else. It is paid, hence
  // twice the diamonds, but neither the index nor the record of purchases moves.
  EXPECT_EQ(Deliver(entry.ConsumeAmount), Delivery::Done);
  EXPECT_EQ(Has(Diamond), before + 2 * diamonds);
  EXPECT_EQ(Model().CurRvShopElementIdx(), 0);
  EXPECT_TRUE(Record().gotShopItem.empty());
}

TEST_F(VideoShopTest, TheTierRisesWithAPurchaseStaysWithinItsRangeAndFallsAfterDaysWithout) {
  struct Day {
    bool hasBought;
    int tierAfter;
  };
  Model().RefreshRVShopList();
  // Day by day: the tier can't fall below 0, a purchase lifts it to 1, and a second one leaves it
  // there. Two days without a purchase change nothing and the third brings it back to 0.
  for (const auto day : {Day{false, 0}, {true, 1}, {true, 1}, {false, 1}, {false, 1}, {false, 0}, {true, 1}}) {
    // Notes a purchase in the saved record, which the refresh on the next line reads to choose the
    // tier.
    if (day.hasBought) Record().gotShopItem.Add(0);
    Model().RefreshRVShopList();
    EXPECT_EQ(Record().currentPrice, day.tierAfter);
    EXPECT_EQ(AdConfigHandle::Instance().GetRvShopListByID(Record().curRVShopListID)->Group, day.tierAfter + 1);
  }
}

TEST_F(VideoShopTest, AListFromAClockThatWasAheadEndsTonight) {
  SetClock({.year = 2027, .month = 1, .day = 3, .hour = 12});
  BeginAt(DailyRVModel::Diamonds);
  // The clock goes back over the turn of the year, from 3 January to two hours before midnight on
  // 31 December.
  SetClock({.year = 2026, .month = 12, .day = 31, .hour = 22});
  Model().UpdateRVShopState();
  // The list is kept although its opening now lies in the future, and it ends at the coming
  // midnight, not days later.
  EXPECT_EQ(OnOffer().ConsumeType, DailyRVModel::Diamonds);
  EXPECT_EQ(Model().GetCurRVShopListRestTimeString(), "02:00:00");
  Skip(2 * 3600);
  // At midnight sharp nothing is left, and the old list stays until UpdateRVShopState replaces it.
  EXPECT_EQ(Model().GetCurRVShopListRestTimeString(), "00m00s");
  Model().UpdateRVShopState();
  EXPECT_EQ(Model().CurRvShopElementIdx(), 0);
}

TEST_F(VideoShopTest, AClockThatIsPutOverMidnightAndBackBringsOneNewList) {
  SetClock({.year = 2026, .month = 5, .day = 4, .hour = 23, .minute = 30});
  Model().RefreshRVShopList();
  int newLists = 0;
  for (const int seconds : {3600, -3600, 3600, -3600}) {
    // A new list starts at 0, so an index of 1 set beforehand shows whether the list was replaced.
    Record().curRVShopListIndex = 1;
    Skip(seconds);
    Model().UpdateRVShopState();
    newLists += Model().CurRvShopElementIdx() == 0;
  }
  // The first step, from 23:30 to 00:30, brings the new list. Going back and crossing the same
  // midnight again must not bring another.
  EXPECT_EQ(newLists, 1);
}

TEST_F(VideoShopTest, ThePopupComesAtHomeOnceInACoolDownAndNeverWithoutVideos) {
  Model().RefreshRVShopList();
  // Away from home the answer is no, and asking doesn't use up the cool-down: the first question
  // at home still gets a yes.
  EXPECT_FALSE(Model().Time2PopUpRVShop());
  GoHome();
  EXPECT_TRUE(Model().Time2PopUpRVShop());
  // The yes before it has started the cool-down, though no window was opened.
  EXPECT_FALSE(Model().Time2PopUpRVShop());
  Skip(AdConfigHandle::Instance().GetCommon()->RvshopCD);
  EXPECT_TRUE(Model().Time2PopUpRVShop());
  Model().RefreshRVShopList();
  AdHooks::Instance().play = nullptr;
  EXPECT_FALSE(Model().Time2PopUpRVShop());
}

TEST_F(VideoShopTest, TheDailyGiftIsOfferedOnceADayForAVideoOrNothingAndMustBeDeclinedTwice) {
  ASSERT_TRUE(UIPopupDailyController::CanShowUI());
  Pass(0.6);
  Tap("Root/WindowsGroup/ButtonClose");
  // The first tap on close leaves the gift open; the second declines it for the rest of the day.
  EXPECT_TRUE(Shows(UINameConst::UIPopupDaily));
  Tap("Root/WindowsGroup/ButtonClose");
  EXPECT_FALSE(Shows(UINameConst::UIPopupDaily));
  EXPECT_FALSE(UIPopupDailyController::CanShowUI());

  Skip(kDay);
  ASSERT_TRUE(UIPopupDailyController::CanShowUI());
  Pass(0.6);
  Tap("Root/WindowsGroup/ButtonsGroup/ReplayButton");
  // Here the video itself pays, unlike in the shop.
  EXPECT_TRUE(paysItsBonus);

  Skip(kDay);
  const_cast<Ad::Common&>(*AdConfigHandle::Instance().GetCommon()).DailyRewardType = 1;  // free
  AdHooks::Instance().canPlayFilterFill = [] { return true; };
  // The gift is free now, so a lack of videos must not keep it from being offered or taken.
  hasVideo = false;
  ASSERT_TRUE(UIPopupDailyController::CanShowUI());
  const int before = Has(Energy);
  Tap("Root/WindowsGroup/ButtonsGroup/FreeButton");
  EXPECT_GT(Has(Energy), before);
}

}  // namespace
