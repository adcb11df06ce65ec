/*
 * Plays shortages of energy, diamonds and coins through the real windows, then checks the wallet,
 * the labels and the saved records. Tests press nodes by path and use Pass to let windows and
 * flights finish, while SetClock and Skip move the clock for daily prices and cooldowns. The shop
 * and the videos are hooks on shared objects: OpenShop installs a shop that delivers at once, and
 * the video test sets its own.
 */
#include "app/SceneFsm.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/AdHooks.h"
#include "economy/EconomyFixture.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/energy/EnergyOffer.h"
#include "economy/energy/EnergyPackageModel.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/testing/LogRecorder.h"

namespace {

class Shortage : public Economy {
 protected:
  static constexpr auto kBuy = "Root/ContentGroup/FG/BuyButton";

  // Energy's answer ignores the needed amount, so 0 will do. The wait lets the window open before
  // a test presses something in it.
  void OfferEnergy() {
    BuyResourceManager::Instance().TryShowBuyResource(Energy, 0, "test");
    Pass(0.4);
  }
  // A shop that remembers what it is asked, and whose payments succeed.
  void OpenShop() {
    auto& store = StoreHooks::Instance();
    // Leaves the area's number and the source in `told`, as in "1 diamond_lack_flash"; an empty
    // source leaves "2 ".
    store.open = [this](ShowArea area, std::string_view source) {
      told += std::to_string(static_cast<int>(area)) + " " + std::string(source);
      return true;
    };
    // Skips the payment and delivers the shop row directly. The origin is dropped, so the goods
    // have to be found from the product alone.
    store.purchase = [](int id, Origin) {
      return StoreHooks::Instance().Deliver({GlobalConfigManager::Instance().ShopList.Get(id)}) == Delivery::Done;
    };
  }
};

TEST_F(Shortage, EnergyCostsMoreWithEachPurchaseOfADay) {
  SetClock({.year = 2027, .month = 5, .day = 4, .hour = 10});
  Give(Diamond, 500);
  const auto offer = *EnergyOffer::Today();
  const int diamonds = Has(Diamond), energy = Has(Energy);
  for (int purchase = 0; purchase < 2; ++purchase) {
    Press("Root/ResourcesGroup/CurrencyBarGroup1/ButtonAdd");
    Pass(0.4);
    Press(kBuy);
    // The second tap meets a window that is already closing and must not buy again: the sums below
    // allow for two purchases, not four.
    Press(kBuy);
    Pass(3);
  }
  const auto& steps = offer.row->Price_idex;
  // The first purchase costs the base price and the second adds steps[0], so together they cost
  // twice the price plus steps[0]. steps[1] only shows in the price of a third.
  EXPECT_EQ(Has(Diamond), diamonds - 2 * offer.price - steps[0]);
  EXPECT_EQ(Counted(Energy), energy + 2 * offer.row->ItemCount);
  EXPECT_EQ(EnergyOffer::Today()->price, offer.price + steps[0] + steps[1]);
  // A day later the count of purchases starts again, and with it the price.
  Skip(24 * 3600);
  EXPECT_EQ(EnergyOffer::Today()->price, offer.price);
}

TEST_F(Shortage, MissingDiamondsAreCountedAndLeadToTheShopWhereThereIsOne) {
  // Three diamonds remain, hence the "price - 3" in the expected text.
  Spend(Diamond, Has(Diamond) - 3);
  const int energy = Has(Energy);
  StoreHooks::Instance().open = nullptr;
  OfferEnergy();
  // The energy window stays open when diamonds are short, so the second round can press its button
  // again, now with a shop.
  for (const bool hasShop : {false, true}) {
    if (hasShop) OpenShop();
    Press(kBuy);
    Pass(0.4);
    EXPECT_EQ(TextAt("Root/BubbleGroup/Text"),
              "You need " + std::to_string(EnergyOffer::Today()->price - 3) + " more diamonds.");
    EXPECT_EQ(TextAt("Root/Button/Text"), hasShop ? "To the shop" : "OK");
    Press("Root/Button");
    Pass(1.1);
    EXPECT_EQ(told, hasShop ? "1 diamond_lack_flash" : "");
    EXPECT_EQ(Find("Root/ResourcesGroup/ButtonShop")->Active(), hasShop);
  }
  EXPECT_EQ(Has(Diamond), 3);
  EXPECT_EQ(Has(Energy), energy);
}

TEST_F(Shortage, VideosAreOfferedOnlyWhenOneCanPlayAndTheLastClosesTheWindow) {
  OfferEnergy();
  EXPECT_FALSE(Find("Root/ContentGroup/FG1")->Active());
  // The window asks canPlay only when it is created, so it has to be closed for good before the
  // new hooks can show the video card.
  UIManager::Instance().CloseWindow(UINameConst::UIPopupBuyEnergy, true);
  int watched = 0;
  auto& ads = AdHooks::Instance();
  ads.canPlay = [] { return true; };
  ads.views = [&] { return AdHooks::Views{watched, 2}; };
  // The count goes up before the result is reported, so the label is redrawn with the new number.
  // Any count above zero converts to true, a video watched to the end.
  ads.play = [&](AdHooks::Video, Callback<void(bool)> done) { done(++watched); };
  OfferEnergy();
  for (auto* views : {"0/2", "1/2"}) {
    EXPECT_EQ(TextAt("Root/ContentGroup/FG1/WatchButton/Text"), views);
    Press("Root/ContentGroup/FG1/WatchButton");
    Pass(1.1);
  }
  EXPECT_EQ(watched, 2);
  EXPECT_FALSE(Shows(UINameConst::UIPopupBuyEnergy));
}

TEST_F(Shortage, MissingCoinsLeadFromHomeToTheBoard) {
  GoHome();
  BuyResourceManager::Instance().ShowNoMoney(Coin);
  Pass(0.4);
  Press("Root/WindowsGroup/ButtonStart");
  // The change of scene takes a while, so the test waits for it instead of for a fixed time.
  EXPECT_TRUE(PassUntil([] { return SceneFsm::Instance().GetCurrSceneType() == StatusType::Game; }));
}

TEST_F(Shortage, TheEnergyPackageFollowsItsCycle) {
  const auto& row = *GlobalConfigManager::Instance().GetEnergyPackage();
  // The table of waits below holds only for a config like this one; other values should stop the
  // test here.
  ASSERT_TRUE(row.DayPop == 2 && row.ShortCd < row.PackageCD);
  SetClock({.year = 2027, .month = 5, .day = 4, .hour = 10});
  Home().level = 15;
  // Closes the package, waits, then declines the energy window, and tells whether the package came
  // up in its place.
  auto popsAfter = [&](int minutes) {
    UIManager::Instance().CloseWindow(UINameConst::UIPopupEnergyBuy, true);
    Skip(minutes * 60);
    OfferEnergy();
    Press("Root/ContentGroup/BGGroup/CloseButton");
    Pass(0.5);
    return Shows(UINameConst::UIPopupEnergyBuy);
  };
  EXPECT_FALSE(popsAfter(0)) << "nobody could take the money";
  OpenShop();
  const auto& record = Home().energyPackage;
  const int half = row.PackageCD / 2;
  // Each wait starts where the row before it ended. The second and third add up to at least
  // PackageCD even when it is odd: 61 gives 30 + 31 = 61, so a new round begins.
  for (auto [minutes, pops, round, shows] : {std::tuple{0, true, 1, 1},
                                             {half, true, 1, 2},
                                             {half + 1, true, 2, 1},
                                             {1, false, 2, 1},
                                             {row.LongCd, true, 1, 1}}) {
    EXPECT_EQ(popsAfter(minutes), pops) << minutes;
    EXPECT_EQ(record.popTimes, round) << minutes;
    EXPECT_EQ(record.onPackPopTimes, shows) << minutes;
  }
  const int energy = Has(Energy);
  Press("Root/Gift0/Button");
  EXPECT_EQ(Has(Energy), energy + row.ItemNum[0]);
  EXPECT_FALSE(EnergyPackageModel::Instance().IsCanShow());
  UIManager::Instance().CloseWindow(UINameConst::UIPopupReward, true);
  // One minute short of PayCd nothing appears; the next call adds that minute.
  EXPECT_FALSE(popsAfter(row.PayCd - 1));
  EXPECT_TRUE(popsAfter(1));
}

TEST_F(Shortage, AClockThatWasAheadDoesNotLengthenThePackagesOffer) {
  OpenShop();
  Home().level = 15;
  auto& package = EnergyPackageModel::Instance();
  ASSERT_TRUE(package.CanShow());
  const auto whole = package.GetPackageLeftTime();
  // The clock goes back a year after the offer began. The time left must stay at the whole length
  // and not grow by that year.
  Skip(-365 * 24 * 3600);
  EXPECT_EQ(package.GetPackageLeftTime(), whole);
  // The time left is in milliseconds, while Skip takes seconds.
  Skip(whole / 1000);
  EXPECT_FALSE(package.IsCanShow());
}

TEST_F(Shortage, EveryPackDeliversWhatItsOfferShows) {
  OpenShop();
  auto& offers = BuyResourceManager::Instance();
  for (const int id : {Coin, Diamond, Energy}) {
    offers.InitResData(id, 1);
    for (int bought = 0; bought < 4; ++bought) {
      // Read anew in each pass, because the purchase before it has moved the offer to the next
      // pack.
      const auto pack = offers.GetBuyResourceData(id).value();
      const int before = Has(id);
      EXPECT_TRUE(StoreHooks::Instance().purchase(pack.shopId, {}));
      EXPECT_EQ(Has(id), before + pack.count) << pack.shopId;
    }
  }
}

TEST_F(Shortage, TheShopsButtonStaysHiddenUntilTheScreenChanges) {
  OpenShop();
  CurrencyGroupManager::Instance().GetCurrencyUseController()->HideShopButton(false);
  Pass(1.1);
  EXPECT_FALSE(Find("Root/ResourcesGroup/ButtonShop")->Active());
  GoHome();
  Press("Root/ResourcesGroup/ButtonShop");
  EXPECT_EQ(told, "2 ");
}

TEST_F(Shortage, APaidPackIsDeliveredOrStaysPending) {
  auto& store = StoreHooks::Instance();
  // A copy, so the changes to its id and type below don't reach the shop table.
  auto product = GlobalConfigManager::Instance().ShopList.Get(2502);
  EXPECT_EQ(store.Deliver({product}), Delivery::Done) << "although no row is on offer";
  EXPECT_EQ(Has(Coin), 900);
  const LogRecorder log;
  // No row knows this id, so there are no goods to hand over. Each type must leave the payment
  // pending, and the energy pack must not be marked as bought.
  product.Id = 77777;
  for (const auto type : {ShopProductType::BuyResources, ShopProductType::EnergyPack, ShopProductType::PigBank}) {
    product.ProductType = type;
    EXPECT_EQ(store.Deliver({product}), Delivery::Pending);
  }
  EXPECT_FALSE(Home().energyPackage.isPurchase);
}

TEST_F(Shortage, TheLastPackRepeatsAndADeclinedOneGivesWayToTheUsualAnswer) {
  auto& offers = BuyResourceManager::Instance();
  EXPECT_FALSE(offers.GetBuyResourceData(Energy));
  offers.InitResData(Energy, 1);
  // Far past the last pack, so the offer must fall back to that one, which gives 700.
  Home().buyResource.buyResIndex.Set(Energy, 9);
  Open(UINameConst::UIBuyResources, {Energy, "test"});
  Pass(0.4);
  EXPECT_EQ(TextAt("Root/ContentGroup/FG/NumText"), "700");
  Press("Root/BGGroup/CloseButton");
  Pass(0.4);
  EXPECT_TRUE(Home().buyResource.isCloseResView.Get(Energy));
  EXPECT_TRUE(Shows(UINameConst::UIPopupBuyEnergy));
}

}  // namespace
