/*
 * Plays the packs and the rebate through their windows with a simulated store and a clock that can
 * be moved. The tests follow each offer from its first popup through purchase to its end,
 * including payments that are reported late, after a restart or on the next day. Two more tests do
 * sums on the tables, so a change of price or content alone can make them fail.
 */
#include "config/ad/AdConfigHandle.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/level/FunctionUnlock.h"
#include "economy/shortage/BuyResourceManager.h"
#include "framework/helpers/CommonUtils.h"
#include "store/StoreFixture.h"
#include "store/packs/NewDailyPackModel.h"
#include "store/packs/PackOffer.h"
#include "store/packs/PayRebateLocalModel.h"

namespace {

class Packs : public Paying {
 protected:
  static constexpr auto kIce = UINameConst::UIPopupIcebreakingPack, kNewbie = UINameConst::UIPopupNewbieGift,
                        kDaily = UINameConst::UINewDailyGift;

  static IcebreakingPackModel& Ice() { return IcebreakingPackModel::Instance(); }
  static NewbieGiftkModel& Newbie() { return NewbieGiftkModel::Instance(); }
  static NewDailyPackModel& Daily() { return NewDailyPackModel::Instance(); }
  // Sets the level to exactly the unlocking one, not beyond it, which the checks by equality
  // depend on.
  static void Reach(FuncUnlockType feature) { Home().level = FunctionUnlock::GetUnlockValue(feature); }
  // Only for goods that contain diamonds, as the result of the search is used unchecked.
  static int DiamondsIn(const std::vector<ResData>& goods) {
    return std::ranges::find(goods, int{Diamond}, &ResData::id)->count;
  }

  void Close() { Tap("Root/CloseButton"); }
  // Pays for a pack, and keeps the store from telling.
  void PayUnheard(const std::string& pack) {
    // Stays on until a test resets it, so the payment remains pending across whatever happens in
    // between.
    Store().holdsReports = true;
    Tap("Root/" + pack + "/Button");
  }
};

TEST_F(Packs, TheIceBreakerComesOnceADayUntilItsTimeIsUp) {
  EXPECT_FALSE(Ice().CanShowUI());
  Reach(FuncUnlockType::IceBreak);
  ComeHome();
  ASSERT_TRUE(Shows(kIce));
  EXPECT_EQ(TextAt("Root/Gift1/Discount/Text"), Format("-{0}%", {Ice().Current()->discount}));
  Close();
  // The offer is still open, but the popup has used up its showing for the day.
  EXPECT_FALSE(Ice().CanShowUI());

  // Stops 4 seconds before the end, so that the 4.5 seconds below run over it while the window is
  // open. Window and entry button must then vanish by themselves.
  Skip(Ice().GetPackCoolTime() - 4);
  Tap(OnEntry("ButtonIcebreakingPack"));
  ASSERT_TRUE(Shows(kIce));
  Pass(4.5);
  EXPECT_FALSE(Shows(kIce) || OnEntry("ButtonIcebreakingPack") || Ice().CanShowUI());
}

TEST_F(Packs, AnOfferThatRanOutWhileTheGameWasClosedDoesNotComeAgainButItsPaymentDoes) {
  Reach(FuncUnlockType::IceBreak);
  ASSERT_TRUE(Ice().CanShowUI());
  Pass(0.5);
  const int before = Has(Diamond), inside = DiamondsIn(Ice().Current()->goods);
  PayUnheard("Gift1");
  End();
  Trial::Skip(2 * kDay);
  // The reports are held again from the start, so the offer is seen to have run out before the
  // payment comes in. Released afterwards, the payment must still bring its diamonds.
  beforeStart = [] { Store().holdsReports = true; };
  Start();
  EXPECT_FALSE(Ice().CanShowUI());
  Store().holdsReports = false;
  Pass(1.1);
  EXPECT_EQ(Has(Diamond), before + inside);
}

TEST_F(Packs, TheNewbieGiftBeginsAtLowEnergyAndIsSoldOnce) {
  Reach(FuncUnlockType::NewbieGift);
  Home().abTestConfig.Set("ABTEST_NewbieGift", "on");
  EXPECT_FALSE(Newbie().CanShowUIBackHome()) << "it only repeats";
  // The two sides of the limit: 6 is still too much energy, 5 is low enough.
  for (const int energy : {6, 5}) {
    UserData::Instance().ConsumeRes(Energy, Has(Energy) - energy, {});
    BuyResourceManager::Instance().TryShowBuyResource(Energy, 0, "test");
    Pass(0.6);
    Tap("Root/ContentGroup/BGGroup/CloseButton");
    EXPECT_EQ(Shows(kNewbie), energy == 5);
  }
  Close();
  // Refused for different reasons: the first because the gift has begun, the second because it was
  // already shown today.
  EXPECT_FALSE(Newbie().CanShowUI() || Newbie().CanShowUIBackHome());

  Skip(kDay);
  ASSERT_TRUE(Newbie().CanShowUIBackHome());
  Pass(0.5);
  const int before = Has(Diamond);
  Tap("Root/Gift1/Button");
  EXPECT_EQ(Has(Diamond), before + DiamondsIn(Newbie().Current()->goods));
  EXPECT_FALSE(Shows(kNewbie));
  TakeRewards();
  Skip(kDay);
  // A new day has lifted the cool-down, so it is the purchase that keeps the gift away now.
  EXPECT_FALSE(Newbie().IsOpen() || Newbie().CanShowUIBackHome());
}

TEST_F(Packs, TheDailyParcelsAreSoldOnceADayAndFollowThePayLevel) {
  Reach(FuncUnlockType::NewDailyPack);
  Home().payLevel.dayId = 1;
  Home().payLevel.payLevel = 1;
  Home().payLevel.hasPay = true;
  ASSERT_TRUE(Daily().CanShowUI());
  Pass(0.5);
  // Walks a copy, so that the loop doesn't depend on the model's list while purchases change its
  // record.
  for (int place = 1; auto& package : std::vector(Daily().packData().packInfo())) {
    const auto pack = Format("Root/Gift{0}/", {place});
    const int before = Has(Diamond);
    Tap(pack + "Button");
    EXPECT_EQ(Has(Diamond), before + DiamondsIn(Daily().GoodsOf(*package)));
    TakeRewards();
    ++place;
    // The window closes after the last parcel, so the finished button can only be looked at before
    // that.
    if (Shows(kDaily)) {
      EXPECT_TRUE(Find(pack + "ButtonFinish")->Active() && !Find(pack + "Button")->Active());
    }
  }
  EXPECT_FALSE(Shows(kDaily) || Daily().IsOpen() || Daily().CanShowUIWithOutOpenWindow());

  StoreHooks::Instance().purchase(1, {});  // makes it a large day
  Pass(0.5);
  Skip(Daily().GetShowPackCoolTime() + 1);
  Daily().RefreshPack();
  EXPECT_TRUE(Daily().IsOpen());
  // The day began at pay level 1; the purchase above must have moved the new list to the group of
  // level 2.
  EXPECT_EQ(Daily().packData().packInfo[0]->packId,
            GlobalConfigManager::Instance().PayLevelConfigList.Get(2).NewDailyPackGroupId);
}

TEST_F(Packs, TheDailyWindowComesAFewTimesADayWithPausesBetween) {
  Reach(FuncUnlockType::NewDailyPack);
  auto& settings = *AdConfigHandle::Instance().GetCommon();
  // Begins just after a change of day, which leaves a full day for the showings and their pauses.
  Skip(Daily().GetShowPackCoolTime() + 1);
  for (int day = 0; day < 2; ++day) {
    // Runs one round more than is allowed. With a limit of 3, rounds 0 to 2 show the window and
    // round 3 must not, although the pause is over.
    for (int shown = 0; shown <= settings.DailyPackTimes; ++shown) {
      EXPECT_EQ(Daily().CanShowUI(), shown < settings.DailyPackTimes);
      // At once after a showing the pause refuses; in the last round it is the limit.
      EXPECT_FALSE(Daily().CanShowUI());
      Skip(settings.NewDailyPackInterval * 60);
    }
    Skip(Daily().GetShowPackCoolTime() + 1);
  }
}

TEST_F(Packs, ADailyParcelThatIsPaidOverMidnightArrivesAndLeavesTheNewListAlone) {
  Reach(FuncUnlockType::NewDailyPack);
  ASSERT_TRUE(Daily().CanShowUI());
  Pass(0.5);
  const int before = Has(Diamond), inside = DiamondsIn(Daily().GoodsOf(*Daily().packData().packInfo[1]));
  PayUnheard("Gift2");
  // The day changes while the payment is pending, and the open window gets time to take up the new
  // list before the report is let through.
  Skip(Daily().GetShowPackCoolTime() + 1);
  Pass(1.1);
  Store().holdsReports = false;
  Pass(1.1);
  EXPECT_EQ(Has(Diamond), before + inside);
  TakeRewards();
  // The second parcel of the new list must still be for sale: yesterday's payment may not mark it
  // as bought.
  EXPECT_TRUE(Find("Root/Gift2/Button")->ActiveInScene());
}

// At the prices of the smallest bag of diamonds, of energy and of the finds. An item that is no find counts as a chest.
TEST_F(Packs, EveryDiscountIsTrue) {
  auto& products = GlobalConfigManager::Instance().ShopList;
  auto& energy = *AdConfigHandle::Instance().GetEnergyShops().back();
  const auto diamondsFor = [&](const ResData& good) {
    if (good.id == Diamond) return 1.0 * good.count;
    if (good.id == Energy) return 1.0 * good.count * energy.Price[1] / energy.ItemCount;
    // A flash price below 6 is raised to 6, which also covers items without one.
    return 1.0 * good.count * std::max(6, StoreHooks::Instance().flashPrice(good.id));
  };
  auto& picnic = *GlobalConfigManager::Instance().GetEnergyPackage();
  const PackOffer::Terms ofPicnic{.shopId = picnic.Id,
                                  .discount = -std::stoi(picnic.Discount),
                                  .goods = CommonUtils::FormatReward(picnic.ItemId, picnic.ItemNum)};
  for (auto& terms : {*Ice().Current(), *Newbie().Current(), ofPicnic}) {
    double dollars = 0;
    for (auto& good : terms.goods) dollars += diamondsFor(good) * products.Get(1).Price / products.Get(1).Amount;
    // Goods worth 10 dollars with a discount of 80 may cost 10 * 20 / 100 = 2 dollars at most.
    EXPECT_LE(products.Get(terms.shopId).Price, dollars * (100 - terms.discount) / 100) << terms.shopId;
  }
}

// At the prices of the smallest bag of diamonds, of energy and of the dearest shelf of finds that has the item.
TEST_F(Packs, ABalloonsParcelIsWorthItsPrice) {
  auto& tables = AdConfigExtendConfigManager::Instance();
  auto& products = GlobalConfigManager::Instance().ShopList;
  auto& energy = *AdConfigHandle::Instance().GetEnergyShops().back();
  std::map<int, float> diamondsFor{
      {Energy, static_cast<float>(energy.Price[1]) / static_cast<float>(energy.ItemCount)}};
  // An item may lie on several shelves; an unknown one starts at 0 and the highest price remains.
  for (auto& shelf : tables.FlashSaleList)
    for (std::size_t i = 0; i < shelf.GemItem.size(); ++i)
      diamondsFor[shelf.GemItem[i]] = std::max(diamondsFor[shelf.GemItem[i]], static_cast<float>(shelf.GemPrice[i]));
  // An item on no shelf adds nothing, so it can only make the check stricter. If 100 diamonds cost
  // 1 dollar, a parcel worth 250 may cost up to 2.50.
  for (auto& parcel : tables.BalloonPackList) {
    float diamonds = 0;
    for (auto& good : CommonUtils::FormatReward(parcel.Content, parcel.Count))
      diamonds += static_cast<float>(good.count) * diamondsFor[good.id];
    EXPECT_GE(diamonds / products.Get(1).Amount * products.Get(1).Price, products.Get(parcel.ShopItem).Price);
  }
}

using PacksWithoutAStore = Playing<GameTest>;

TEST_F(PacksWithoutAStore, AreNeverOffered) {
  Home().level = 30;
  UserData::Instance().ConsumeRes(Energy, Has(Energy), {});
  EXPECT_FALSE(IcebreakingPackModel::Instance().CanShowUI() || NewbieGiftkModel::Instance().CanShowUI() ||
               NewDailyPackModel::Instance().CanShowUI());
}

using Rebate = Playing<GameTest>;

TEST_F(Rebate, OpensAfterAPurchaseInItsTimeAndIsClaimedOnce) {
  auto& rebate = PayRebateLocalModel::Instance();
  // Nothing has been bought yet, so the end of the purchase animation must not open the window.
  StoreHooks::Instance().onPurchaseShown();
  EXPECT_FALSE(Shows(UINameConst::UIPopupPayRebateLocal));
  // The division drops the rest of a second; the added one makes sure that the end is passed. A
  // purchase after that doesn't count.
  Skip(rebate.GetActivityLeftTime() / 1000 + 1);
  rebate.OnPurchase();
  EXPECT_FALSE(rebate.IsCanClaim());

  // An empty record has no end time, so the next question starts a fresh period.
  ClearStorage(Home().payRebateLocal);
  rebate.OnPurchase();
  StoreHooks::Instance().onPurchaseShown();
  Pass(0.5);
  Tap("Root/Button");
  EXPECT_FALSE(rebate.IsCanClaim() || rebate.IsOpened() || Shows(UINameConst::UIPopupPayRebateLocal));
}

}  // namespace
