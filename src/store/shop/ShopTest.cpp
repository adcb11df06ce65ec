/*
 * Plays the shop through its real windows, tapping cells by their node paths, and checks the
 * outcome in the save: diamonds, the reward box and the stored offers. The fixture unlocks the
 * finds and sets a purchase hook before each test. Tests then bend the stored offers or the loaded
 * table rows, and either open the shop or call FlashSale directly. Where a draw is random, it is
 * repeated many times to check a rule rather than a result.
 */
#include "activity/ActivityFixture.h"
#include "config/ad/AdConfigHandle.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/AdHooks.h"
#include "economy/DailyPurchases.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/energy/EnergyOffer.h"
#include "economy/level/FunctionUnlock.h"
#include "library/shop/StoreSaleConfig.h"
#include "store/shop/FlashSale.h"
#include "store/shop/UIStoreController.h"
#include "ui/UIManager.h"

namespace {

class Shop : public Playing<GameTest> {
 protected:
  static constexpr auto kShopButton = "Root/ResourcesGroup/ButtonShop", kOk = "Root/ButtonGroup/ButtonNew";
  const std::string kGems = "Root/ScrollViewGroup/ScrollView1", kToday = "Root/ScrollViewGroup/ScrollView2";
  const std::string kEnergy = kToday + "/Viewport/Content/Energy/EnergyComtent/Item";
  const std::string kFind = kToday + "/Viewport/Content/Goods/NormalContent/Item";
  const std::string kRefresh = kToday + "/Viewport/Content/Goods/UIShopRefresh";

  Shop() {
    // The level must be set before time passes, so that the bar can notice that the shop is open.
    // With a purchase hook the shop shows the diamonds page; one test takes it away again to check
    // the shop without it.
    Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::FlashSale);
    StoreHooks::Instance().purchase = [] { return true; };
    Pass(1.1);  // until the bar offers it
  }

  // Reads the save directly, so looking at the offers never triggers a draw as GetFlashSaleItems
  // might.
  static auto& Offers() { return Home().flashSale.items; }
  static std::vector<int> Items() {
    std::vector<int> items;
    for (auto& offer : Offers()) items.push_back(offer->itemId);
    return items;
  }
  // Opens the loaded table row itself for writing, so the next draw works with what a test puts
  // there.
  static auto& DailyRow() { return const_cast<AdConfigExtend::FlashSale&>(*FlashSale::GetCurFlashSaleConfig()); }
  static void SetDiamonds(int count) { UserData::Instance().SetRes(Diamond, count, {}); }
  static int InRewardBox(int item) {
    auto& box = MergeManager::Instance().GetStorageBoard(MergeBoardEnum::Main)->rewards;
    return static_cast<int>(std::ranges::count_if(box, [item](auto& held) { return held->id == item; }));
  }
  // Puts a real order on the board, so that IsOrderRequirementItem finds its needs when
  // HardTaskLogic asks.
  void Order(std::vector<int> needs) {
    auto& orders = BaseOrderManager::Instance();
    orders.Announce({orders.GenerateOrder({.needs = std::move(needs), .slot = SlotType::Special})});
    Pass(2);
  }

  void ScrollToTheEnd() {
    for (int pull = 0; pull < 2; ++pull) Drag("384,200", "384,700");
    Pass(1.5);
  }
  // What a cell's button says.
  std::string Label(const std::string& cell) const {
    // The grey text shows once a cell can't be bought any more; otherwise the button carries its
    // price.
    return Find(cell + "/ButtonBuy/GreyText")->Active() ? "sold out" : TextAt(cell + "/ButtonBuy/Text");
  }
};

TEST_F(Shop, AFindCostsMoreEachTimeUntilItIsSoldOut) {
  const std::vector<int> fixed = AdConfigHandle::Instance().GetFlashSales(0).front()->GemItem;
  EXPECT_EQ(Items(), fixed) << "the first day's are chosen by hand";
  auto& offer = *Offers()[0];
  offer.price = 7;
  // Two factors for three purchases: 7 at 100 percent is 7, at 150 percent 10.5 and so 11, and the
  // third purchase keeps the last factor and costs 11 again.
  offer.priceIdex = std::vector{100, 150};
  SetDiamonds(100);
  Tap(kShopButton);
  std::string seen;
  // The fourth round finds the cell sold out, and its press must neither charge nor deliver.
  for (int tap = 0; tap < 4; ++tap) {
    seen += Format("{0} for {1}; ", {TextAt(kFind + "1/NumberText"), Label(kFind + "1")});
    Press(kFind + "1/ButtonBuy");
  }
  EXPECT_EQ(seen, "3 left for 7; 2 left for 11; 1 left for 11; 0 left for sold out; ");
  // 7 + 11 + 11 = 29.
  EXPECT_EQ(Has(Diamond), 100 - 29);
  EXPECT_EQ(InRewardBox(fixed[0]), 3);
  EXPECT_FALSE(StoreHooks::Instance().hasFlashItem(fixed[0]));
  EXPECT_TRUE(StoreHooks::Instance().hasFlashItem(fixed[1]));
}

TEST_F(Shop, FindsMayCostCoinsVideosOrNothing) {
  Offers()[0]->priceType = FlashSale::ForCoins;
  Offers()[1]->priceType = FlashSale::ForVideos;
  // One of three videos is already watched, hence 1/3 on the button.
  Offers()[1]->price = 3;
  Offers()[1]->rvWatched = 1;
  Offers()[2]->priceType = FlashSale::ForVideos;
  // A factor of 0 makes the find free while its base price stays above 0, so IsSound keeps it. It
  // is then taken with the buy button, without a video.
  Offers()[2]->priceIdex = std::vector{0};
  SetDiamonds(0);
  // Coins for exactly one purchase: the second tap on the first cell must fail and leave one item
  // in the box.
  UserData::Instance().SetRes(Coin, Offers()[0]->price, {});
  Tap(kShopButton);
  EXPECT_EQ(TextAt(kFind + "2/ButtonRv/Text"), "1/3");
  EXPECT_FALSE(Find(kFind + "2/ButtonBuy")->Active());
  for (auto* slot : {"1", "1", "3"}) Tap(kFind + slot + "/ButtonBuy");
  EXPECT_EQ(Has(Coin), 0);
  EXPECT_EQ(InRewardBox(Items()[0]), 1);
  EXPECT_EQ(InRewardBox(Items()[2]), 1);
}

TEST_F(Shop, NewFindsComeForDiamondsOrAVideoAndALackLeadsToTheDiamonds) {
  // Extra cells make the diamonds page longer, so that the checks of what is in view mean
  // something.
  StoreHooks::Instance().addCells += [](Node& parent) {
    for (int cell = 0; cell < 5; ++cell) LoadAsset<NodeTemplate>("Shop/FishBundle")->Create(&parent);
  };
  AdHooks::Instance().canPlay = [] { return true; };
  // The video ends at once and reports success only if it was asked for as outer_reward.
  AdHooks::Instance().play = [](AdHooks::Video video, Callback<void(bool)> done) { done(video.outer_reward); };
  const int price = FlashSale::GetDiamondsRefreshPrice().count;
  // One diamond short of two refreshes: the first leaves price - 1, so a later tap can't pay.
  SetDiamonds(2 * price - 1);
  Tap(kShopButton);
  ScrollToTheEnd();
  for (auto* button : {"/ButtonGroup/BuyButton", "/ButtonGroup/FreeButton"}) {
    const auto before = Items();
    Press(kRefresh + button);
    // The second tap comes right after the press and must not draw or charge again, or the count
    // below would exceed 3.
    Tap(kRefresh + button);  // a double tap
    EXPECT_NE(Items(), before);
    EXPECT_EQ(Label(kFind + "6"), std::to_string(Offers()[5]->price));
  }
  // The first day's draw, one for diamonds and one for a video.
  EXPECT_EQ(Home().flashSale.totalRefreshCount, 3);

  Tap(kRefresh + "/ButtonGroup/BuyButton");
  Tap(kOk);
  // The tap that lacked a diamond took nothing and led to the other page.
  EXPECT_EQ(Has(Diamond), price - 1);
  EXPECT_TRUE(Find(kGems)->Active() && !Find(kToday)->Active());
  const auto isInView = [this] {
    const auto button = Find(kGems + "/Viewport/Content/Goods/NormalContent/Item1/ButtonBuy");
    // Heights grow upwards: a view centred at 400 and 600 high ends at 100, and the button's
    // centre must lie above that.
    return Input::PositionOf(button).y > Input::PositionOf(Find(kGems)).y - Find(kGems)->Size().y / 2;
  };
  EXPECT_TRUE(isInView());
  Tap("Root/CloseButton");
  // The bar's plus button is the second way to the diamonds and must bring them into view too.
  Tap("Root/ResourcesGroup/CurrencyBarGroup2/ButtonAdd");
  EXPECT_TRUE(isInView());
}

TEST_F(Shop, WhereNothingIsSoldForMoneyItShowsTodayAloneAndALackTellsHowDiamondsAreWon) {
  StoreHooks::Instance().purchase = nullptr;
  SetDiamonds(0);
  // The diamonds are asked for by name, yet with nothing to sell for money the finds must show
  // instead.
  StoreHooks::Instance().open(ShowArea::Gem, "test");
  Pass(1.1);
  EXPECT_TRUE(Find(kToday)->Active() && !Find(kGems)->Active());
  EXPECT_FALSE(Find("Root/LabelGroup/Viewport/Content/Lable1")->Active());
  Tap(kFind + "1/ButtonBuy");
  EXPECT_TRUE(Find("Root/Hint")->ActiveInScene());
  Tap("Root/Button");
  EXPECT_TRUE(Find(kToday)->Active() && !Find(kGems)->Active());
}

TEST_F(Shop, ADrawKeepsItsLinesApartAndBringsWhatOrdersNeed) {
  auto& row = DailyRow();
  const auto lineOf = [](int item) { return MergeConfigManager::Instance().GetItemConfig(item)->In_line; };
  // Gives the draw two candidates of one line, so that a repeated line would be possible if taken
  // lines kept their weight.
  row.GemItem[1] = row.GemItem[0] + 1;  // a second of the first one's line
  // Swapped-in items may be bought once only and may share a line, which would upset the counts
  // checked below.
  row.HardItem = {};
  for (int draw = 0; draw < 40; ++draw) {
    FlashSale::RefreshFlashShop(FlashSale::RefreshPaidWith::Video);
    std::set<int> lines;
    int buildings = 0;
    for (auto& offer : Offers()) {
      lines.insert(lineOf(offer->itemId));
      const bool isBuilding = std::ranges::count(row.BuildingMergeline, lineOf(offer->itemId)) > 0;
      buildings += isBuilding;
      EXPECT_EQ(offer->canBuyCount, isBuilding ? row.MaxTimes : row.GemTimes);
    }
    // As many different lines as slots means that no line came twice and that no slot stayed
    // empty.
    EXPECT_EQ(lines.size(), FlashSale::kSlots);
    EXPECT_LE(buildings, row.MaxLocality);
  }

  const auto drawSwapped = [] {
    FlashSale::RefreshFlashShop(FlashSale::RefreshPaidWith::Video);
    // A swap clears the price factors, which is how swapped offers are told from drawn ones.
    return std::ranges::count_if(Offers(), [](auto& offer) { return offer->priceIdex.empty(); });
  };
  Order({131208, 131207, 131108});
  // Just the second of these is ordered, so one swap is possible and its price comes from place 1
  // of HardPrice.
  row.HardItem = {121208, 131208};
  ASSERT_EQ(drawSwapped(), 1);
  EXPECT_EQ(StoreHooks::Instance().flashPrice(131208), row.HardPrice[1]);
  EXPECT_EQ(FlashSale::GetStorageStoreItem(131208)->canBuyCount, 1);
  // Three are needed now, but kMostSwaps stops at two.
  row.HardItem = {131208, 131207, 131108};
  EXPECT_EQ(drawSwapped(), 2);
}

TEST_F(Shop, TheFindsChangeOnceAtMidnightInUtcAndATapBuysWhatIsShownOrNothing) {
  // Tokyo is nine hours ahead of UTC, so a day counted in local time would change at the wrong
  // moment.
  Clock::SetZone("Asia/Tokyo");
  Skip(FlashSale::SecondsToNextDay() - 90);
  SetDiamonds(100);
  Tap(kShopButton);
  EXPECT_TRUE(TextAt(kRefresh + "/Text").starts_with("1m")) << TextAt(kRefresh + "/Text");
  Skip(90);
  // Clicks the button directly while the cell still shows yesterday's find. The day is over by
  // then, so nothing may be charged for an item that the player didn't see.
  Find(kFind + "1/ButtonBuy")->Get<Button>()->Click();
  EXPECT_EQ(Has(Diamond), 100);
  Pass(3);
  // One draw for the first day and one for midnight, although both the click and the open shop
  // could have asked for it.
  EXPECT_EQ(Home().flashSale.totalRefreshCount, 2);
  EXPECT_EQ(Label(kFind + "1"), std::to_string(Offers()[0]->price));
  // The zone would otherwise stay for whatever runs next.
  Clock::SetZone("UTC");
}

TEST_F(Shop, OffersThatNoLongerFitAreDrawnAgainOnce) {
  // No table has this item, so IsSound rejects the offer and the whole list is drawn again. The
  // count stays at 1, which brings the fixed offers back.
  Offers()[3]->itemId = 424242;
  const auto day = Home().flashSale.refreshTime();
  EXPECT_NE(FlashSale::GetFlashSaleItems().items[3]->itemId, 424242);
  // An unchanged time shows that the repair didn't begin a new day.
  EXPECT_EQ(Home().flashSale.refreshTime, day);

  // With all prices at 0 each drawn offer is unsound and removed. HardItem is emptied too, since a
  // swap would bring its own price and survive.
  DailyRow().GemPrice.assign(DailyRow().GemItem.size(), 0);
  DailyRow().HardItem = {};
  FlashSale::RefreshFlashShop(FlashSale::RefreshPaidWith::Video);
  Tap(kShopButton);
  EXPECT_FALSE(Find(kFind + "1")->Active()) << "nothing is given away by a faulty row";
}

TEST_F(Shop, ABroomIsSoldOnlyWhileThereAreWebs) {
  const int broom = MergeConfigManager::Instance()
                        .MergeItemList.First([](auto& row) { return row.Type == MergeItemType::broom; })
                        ->Id;
  // The rest proves nothing unless the broom is among the fixed offers to begin with.
  ASSERT_NE(FlashSale::GetStorageStoreItem(broom), nullptr);
  for (int cell = 0; cell < 63; ++cell) PutItem(cell, -1);
  // The call is needed for its effect: it drops useless items from the list, which the lookup
  // alone doesn't do.
  FlashSale::GetFlashSaleItems();
  EXPECT_EQ(FlashSale::GetStorageStoreItem(broom), nullptr);
  DailyRow().HardItem = {};
  // A single draw could miss the broom by luck; twenty make it likely that a weight left in place
  // would show.
  for (int draw = 0; draw < 20; ++draw) {
    FlashSale::RefreshFlashShop(FlashSale::RefreshPaidWith::Video);
    EXPECT_EQ(std::ranges::count(Items(), broom), 0);
  }
}

TEST_F(Shop, AClockThatIsPutOverMidnightAndBackBringsOneNewDay) {
  constexpr int kDaysGift = 1;
  FlashSale::GetFlashSaleItems();
  // Half an hour before midnight, so each step of 3600 seconds lands 1800 after it or 1800 before
  // it again.
  Skip(FlashSale::SecondsToNextDay() - 1800);
  int gifts = 0;
  for (const int seconds : {3600, -3600, 3600, -3600}) {
    Skip(seconds);
    FlashSale::GetFlashSaleItems();
    // The gift counts as taken after the first crossing, and neither going back nor crossing again
    // may free it.
    if (DailyPurchases::GetTodayBuyCount(kDaysGift) > 0) continue;
    DailyPurchases::AddItemCount(kDaysGift, {});
    ++gifts;
  }
  EXPECT_EQ(gifts, 1);
  // The first day's draw and that of the first crossing; the second crossing adds none.
  EXPECT_EQ(Home().flashSale.totalRefreshCount, 2);
}

TEST_F(Shop, EnergyCostsMoreEachTimeAndIsBackTheNextDay) {
  auto& row = const_cast<AdConfigExtend::EnergyShop&>(*EnergyOffer::Today()->row);
  row.Amount = 3;
  row.Price = {1, 10};
  // From 10 the price rises by 5 with each purchase: 10, 15, 20, together 45.
  row.Price_idex = {5, 5};
  SetDiamonds(100);
  const int energy = Has(Energy), gift = AdConfigHandle::Instance().GetEnergyShops()[0]->ItemCount;
  Tap(kShopButton);
  std::string seen;
  // The free cell is tapped twice and the paid one four times, one tap more than each allows.
  for (auto* cell : {"1", "1", "3", "3", "3", "3"}) {
    seen += Label(kEnergy + cell) + " ";
    Tap(kEnergy + cell + "/ButtonBuy");
  }
  EXPECT_EQ(seen, "Free sold out 10 15 20 sold out ");
  EXPECT_EQ(Has(Diamond), 100 - 45);
  EXPECT_EQ(Has(Energy), energy + gift + 3 * row.ItemCount);
  // EnergyOffer reads the same purchases as the shop, and after the last one its price stays at
  // 20.
  EXPECT_EQ(EnergyOffer::Today()->price, 20) << "the offer on the board counts along";

  Skip(FlashSale::SecondsToNextDay());
  Pass(1.1);
  EXPECT_EQ(Label(kEnergy + "1") + Label(kEnergy + "3"), "Free10");
}

TEST_F(Shop, TheBarStandsAboveItAndItsCellsAreUsedAgain) {
  // Below the level of the finds, so the today page must come without them.
  Home().level = 1;
  StoreHooks::Instance().addCells += [](Node& parent) { Node::Create("Pass")->SetParent(&parent); };
  auto& bar = *CurrencyGroupManager::Instance().GetCurrencyUseController();
  const auto isBarAbove = [&] { return bar.GetCanvas().order > UIStoreController::Instance()->GetCanvas().order; };
  const auto firstCell = kGems + "/Viewport/Content/Goods/NormalContent/Item1";
  Tap("Root/ResourcesGroup/CurrencyBarGroup2/ButtonAdd");
  // Held on to for the comparison at the end: the reopened shop must show this very node, not a
  // new one.
  const Ref<Node> cell = Find(firstCell);
  EXPECT_EQ(Find(kGems + "/Viewport/Content/Pass")->SiblingIndex(), 0);
  EXPECT_FALSE(Find(kToday)->Find("Viewport/Content/Goods")) << "the finds aren't open yet";
  EXPECT_TRUE(isBarAbove());
  EXPECT_FALSE(Find(kShopButton)->Active());

  Tap(firstCell + "/ButtonBuy");
  EXPECT_EQ(Label(firstCell), "$1.99");
  EXPECT_TRUE(Shows(UINameConst::UINotice)) << "this phone has no store";
  Tap(kOk);
  // The notice came up in between, and closing it must leave the bar above the shop.
  EXPECT_TRUE(isBarAbove());

  EventDispatcher::DispatchEvent(EventEnum::BATTLE_PASS_II_PURCHASE);
  // The event closes the shop, and the wait lets it finish before the instance is checked.
  Pass(0.5);
  EXPECT_FALSE(UIStoreController::Instance());
  Tap(kShopButton);
  EXPECT_EQ(Find(firstCell), cell.get());
}

TEST_F(Shop, ASaleRunsStrictlyBetweenItsTimes) {
  // Margins of one millisecond need a clock that doesn't move between these calls.
  const auto now = static_cast<std::uint64_t>(Clock::UtcMs());
  const auto runs = [](StoreSaleConfig sale, bool ignoreEndTime = false) {
    // A type other than Normal is set first, so getting Normal back means that the sale isn't
    // running.
    sale.StoreSaleType = StoreSaleGemType::BuyGetFree;
    return sale.GetStoreSaleType(ignoreEndTime) != StoreSaleGemType::Normal;
  };
  EXPECT_TRUE(runs({.StartTime = now - 1, .EndTime = now + 1}));
  // Neither end belongs to the sale: a start or an end equal to now leaves it off.
  EXPECT_FALSE(runs({.StartTime = now, .EndTime = now + 1}));
  EXPECT_FALSE(runs({.EndTime = now}));
  EXPECT_TRUE(runs({.EndTime = now}, true));
  // Ended by hand, it is off although its end time lies ahead.
  EXPECT_FALSE(runs({.EndTime = now + 1, .ManualEnd = true}));
}

}  // namespace
