// The season pass for a player who pays, against the local server and the test store.
#include "activity/ActivityManager.h"
#include "activity/battlepass/BattlePassEntries.h"
#include "activity/battlepass/BattlePassFixture.h"
#include "economy/energy/EnergyModel.h"
#include "engine/scene/Template.h"
#include "store/StoreFixture.h"

namespace {

// Purchases arrive in two ways: Pay goes through the windows and the pretend store, while Deliver
// hands a finished payment straight to the store hooks, for passes that are over, gone or already
// upgraded.
class PaidPass : public WithPass<Paying> {
 protected:
  static constexpr std::string_view kGolden = "Root/BuyGroup/GoldenPass";
  // The ids run on from 1301, so kEndBuy is 1304. Deliver looks them up in ShopList, so a new name
  // belongs at the place that its id has there.
  enum { kGoldenTier = 1301, kUltimateTier, kUpgrade, kEndBuy };

  void Pay(std::string_view button) {
    Tap(button);
    // A failed ASSERT leaves only this helper, not the test that called it.
    ASSERT_TRUE(PassUntil([] { return !StoreHooks::Instance().isPaying(); }));
    Pass(0.6);
  }
  // A payment whose answer comes now.
  static Delivery Deliver(int shopId, std::string activityId) {
    return StoreHooks::Instance().Deliver(
        {GlobalConfigManager::Instance().ShopList.Get(shopId), {.activityId = std::move(activityId)}});
  }
  // An unbought pass with so many of its ten levels reached has ended, and its poster has been left.
  void EndAtLevel(int level) {
    // Each level takes 50 points, so level 6 needs 300. The two hours skipped below reach past the
    // run's end, and the tap on the poster runs LeaveEnd, which chooses between an offer and
    // paying out.
    Begin(Tables(10), 1, 1);
    Model().AddScore(level * 50);
    Skip(2 * kHour);
    ComeHome();
    ASSERT_TRUE(Shows(Windows().end));
    Tap("Root/Start/Button");
  }

  // Taken when the fixture is built, anew for each test, so that the tests can compare against
  // whatever the player starts with.
  const int diamonds = Has(Diamond), coins = Has(Coin);
};

TEST_F(PaidPass, ATierPaysAtOnceAndOpensTheBuyersRewards) {
  Begin();
  Model().AddScore(20);
  OpenMain();
  Tap("Root/TitleGroup/ButtonVip");
  for (auto [perk, text] : {std::pair{0, "10"}, {1, "30"}, {2, "x1.2"}})
    EXPECT_EQ(TextAt(Format("{0}/RewardGroup/Reward{1}/Text", {kGolden, perk})), text);
  Pay(std::string(kGolden) + "/BuyButton");
  // The goods are booked while their popup is still open. Only the purchase event, which closes
  // the tiers, waits for the popup to finish.
  EXPECT_EQ(Has(Diamond), diamonds + 10);
  // 20 points from before and the tier's 30. The bonus that comes in the same purchase doesn't
  // raise them, or there would be 56.
  EXPECT_EQ(Model().Score(), 50);
  EXPECT_EQ(Record().scoreMultiple, 20);
  EXPECT_TRUE(Shows(Windows().tiers)) << "until its rewards have been taken";
  TakeRewards();
  EXPECT_FALSE(Shows(Windows().tiers) || OnLevel(1, "Vip/Lock"));
  EXPECT_EQ(TextAt("Root/TitleGroup/Attribute/LvUp/UpgradeText"), "x1.2");
  EXPECT_EQ(Record().purchasePopCount, 1);
  EXPECT_GT(Record().purchaseTime, 0);
  const auto heard = Hear("BpReward");
  Tap(OnLevel(1, "Vip/Button"));
  EXPECT_EQ(Has(Coin), coins + 10);
  EXPECT_EQ(*heard, "BpReward 2 1\n");
}

TEST_F(PaidPass, TheShopSellsEachRunningEditionUntilItIsBought) {
  auto cell = [](const std::string& mark) {
    return UIManager::Instance()
        .GetWindowByPath(UINameConst::UIStore)
        ->GetNode()
        ->FindDeep("ShopItemBattlePass" + mark);
  };
  auto openShop = [this] {
    StoreHooks::Instance().open(ShowArea::Gem, "test");
    Pass(0.7);
  };
  for (std::string type : {"BATTLE_PASS", "BATTLE_PASS_II", "BATTLE_PASS_III"}) StartEvent(type);
  openShop();
  Tap(cell("II")->Find("Button").get());
  Pay("Root/BuyGroup/UltimateGoldenPass/BuyButton");
  TakeRewards();
  EXPECT_EQ(Model(1).Saved().buyType, static_cast<int>(BuyType::Ultimate));
  EXPECT_FALSE(Shows(UINameConst::UIStore));
  openShop();
  // Only the bought edition loses its cell; the other two are still on sale.
  EXPECT_TRUE(cell("") && !cell("II") && cell("III"));
}

TEST_F(PaidPass, TheExtraViewLeadsToTheTiersWhileThePassIsOnSale) {
  Begin();
  auto* view =
      LoadAsset<NodeTemplate>("Activity/BattlePassOne/ExtraView")->Create(Find("Root"))->Add<BattlePassExtraView>();
  view->pass = &Model();
  view->Init();
  EXPECT_EQ(TextAt("Root/ExtraView/ItemGroup/Item1/Text"), "10");
  Tap("Root/ExtraView/Button");
  Pay(std::string(kGolden) + "/BuyButton");
  EXPECT_FALSE(view->CanShow());
}

TEST_F(PaidPass, TheUpgradeOffersItselfOnceADayAfterThePointsAndSkipsLevels) {
  Begin(Tables(10), 0.5);
  // Set by hand, so the pass counts as bought but has none of a tier's bonus or points.
  Record().isPurchase = true;
  EXPECT_FALSE(Model().CanShowUltimatePurchase()) << "not in the first 60 minutes";
  Skip(kHour);
  Do(TaskType::Serve);
  OpenMain();
  Tap("Root/Button");
  EXPECT_FALSE(Shows(Windows().upgrade));
  Tap("Root/ButtonClose");
  ASSERT_TRUE(PassUntil([this] { return Shows(Windows().upgrade); }));
  Pass(0.5);
  Tap("Root/CloseButton");
  Tap("Root/CloseButton");
  OpenMain();
  // The first offer started the cooling that lasts until another day, so OfferUpgrade stays silent
  // although the upgrade is still for sale.
  EXPECT_FALSE(Shows(Windows().upgrade));

  EXPECT_EQ(TextAt("Root/TitleGroup/ButtonVVip/Bonus/Text"), "x2.0");
  EXPECT_FALSE(Find("Root/TitleGroup/Attribute/LvUp")->Active()) << "the bonus isn't the player's yet";
  Tap("Root/TitleGroup/ButtonVVip");
  Pay("Root/Button");
  EXPECT_FALSE(Shows(Windows().upgrade) || Find("Root/TitleGroup/ButtonVVip")->Active());
  EXPECT_EQ(Model().Score(), 100);
  EXPECT_EQ(TextAt("Root/TitleGroup/Attribute/LvUp/UpgradeText"), "x2.0");
  // GrantTier keeps the higher bonus, max(100, 20) = 100, and doesn't touch buyType once it is
  // Ultimate.
  Deliver(kGoldenTier, Model().ActivityId());
  EXPECT_EQ(Record().scoreMultiple, 100) << "a tier that arrives later lowers nothing";
  EXPECT_EQ(Record().buyType, static_cast<int>(BuyType::Ultimate));
}

TEST_F(PaidPass, TheOfferAfterTheEndPaysEverythingAtOnceAndShowsItEightAtATime) {
  EndAtLevel(10);
  EXPECT_EQ(CellsIn("Root/Scroll View"), 20);
  Store().answer = PretendStore::Cancel;
  Pay("Root/BuyButton");
  ReadNotice();
  Store().answer = PretendStore::Pay;
  const int energy = Has(Energy);
  Pay("Root/BuyButton");
  // Ten free levels at 1 diamond, ten buyers' levels at 10 coins, and the 150 energy that the
  // offer itself brings. Settle pays them together, before any popup is tapped away.
  EXPECT_EQ(std::tuple(Has(Diamond), Has(Coin), Has(Energy)), std::tuple(diamonds + 10, coins + 100, energy + 150));
  EXPECT_FALSE(Shows(Windows().endBuy));
  for (int popup = 0; popup < 3; ++popup) {
    Pass(1.5);
    Press("Root/getRward");
    Pass(3);
  }
  EXPECT_FALSE(Shows(UINameConst::UIPopupReward));
  Begin();
  EXPECT_EQ(Home().battlePass.size(), 1u);
}

TEST_F(PaidPass, ADeclinedOfferReturnsWithTheFreeRewards) {
  EndAtLevel(6);
  // Closing the offer runs DeclineEndBuy. Free rewards are still due, so the same window opens
  // again to hand them out, now with 6 cells and no price.
  Tap("Root/CloseButton");
  EXPECT_EQ(CellsIn("Root/Scroll View"), 6);
  EXPECT_FALSE(Find("Root/BuyButton")->Active());
  Tap("Root/ReceiveButton");
  EXPECT_EQ(std::pair(Has(Diamond), Has(Coin)), std::pair(diamonds + 6, coins));
}

TEST_F(PaidPass, BelowLevelSixNothingIsOffered) {
  // One level short of kLeastLevelForEndBuy, so LeaveEnd settles at once and the 5 diamonds come
  // without another window.
  EndAtLevel(5);
  EXPECT_FALSE(Shows(Windows().endBuy));
  EXPECT_EQ(Has(Diamond), diamonds + 5);
}

TEST_F(PaidPass, ABuyersLastBoxesArePaidAtTheEnd) {
  Begin(Tables(1), 1, 1);
  Record().isPurchase = true;
  Model().AddScore(250);
  // With the only level claimed on both lines, just the boxes are due. LeaveEnd then finds no
  // levels owed and settles without the window for receiving.
  for (auto line : {Line::Free, Line::Buyers}) BattlePassUtils::MarkClaimed(*Record().reward[0], line);
  Skip(2 * kHour);
  ComeHome();
  Tap("Root/Start/Button");
  EXPECT_EQ(Has(Diamond), diamonds + 7 + 8);
}

TEST_F(PaidPass, WhileAPaymentWaitsForApprovalNothingMoreIsSoldForItsPassNeitherAfterTheEnd) {
  Begin(Tables(10), 1, 1);
  Model().AddScore(500);
  Store().answer = PretendStore::Defer;
  // Keeps the approval from being reported, so the payment stays open for the whole test.
  Store().holdsReports = true;
  Open(Windows().tiers);
  Pass(0.6);
  Pay(std::string(kGolden) + "/BuyButton");
  EXPECT_EQ(ReadNotice(), "UI_purchase_deferred");
  Store().answer = PretendStore::Pay;
  // The other tier is refused too, because AwaitsPayment asks about the pass and not the product.
  // The store would pay by now, so the refusal comes from Sell.
  Pay("Root/BuyGroup/UltimateGoldenPass/BuyButton");
  EXPECT_EQ(ReadNotice(), "UI_purchase_under_way");
  Tap("Root/CloseButton");
  Skip(2 * kHour);
  ComeHome();
  Tap("Root/Start/Button");
  EXPECT_FALSE(Shows(Windows().endBuy));
  EXPECT_EQ(Has(Diamond), diamonds + 10) << "the free rewards";
}

TEST_F(PaidPass, ADeferredPaymentFindsItsPassAfterTheEndAndBesideTheNextRun) {
  Begin(Tables(10), 1, 1);
  const auto sold = Model().ActivityId();
  Model().AddScore(70);
  Store().answer = PretendStore::Defer;
  Open(Windows().tiers);
  Pass(0.6);
  Pay(std::string(kGolden) + "/BuyButton");
  ReadNotice();
  Tap("Root/CloseButton");
  Store().holdsReports = true;
  Skip(2 * kHour);
  Model().PayWhatIsLeft(sold);
  Pass(1.5);
  TakeRewards();
  Begin(Tables(10));
  Store().holdsReports = false;
  ASSERT_TRUE(PassUntil([this] { return Has(Coin) > coins; }, 30));
  // 70 points reach level 1, whose diamond PayWhatIsLeft pays. The late tier adds 30 points, and
  // 100 reach level 2: 10 diamonds of its own, 1 more free one, and 10 coins for each of two
  // levels.
  EXPECT_EQ(std::pair(Has(Diamond), Has(Coin)), std::pair(diamonds + 10 + 2, coins + 20)) << "its points reach level 2";
  EXPECT_FALSE(Model().IsPurchase());
}

TEST_F(PaidPass, APaymentWithoutItsPassGoesToTheRunningEditionOrBringsItsGoods) {
  ActivityManager::Instance().StartByHand(ActivityRun::Around(Model().Guid(), 2, -1));
  const int energy = Has(Energy);
  // The upgrade has no goods to pay instead, so it must stay pending until some edition runs. The
  // end offer can still pay its energy.
  EXPECT_EQ(Deliver(kUpgrade, "forgotten"), Delivery::Pending);
  EXPECT_EQ(Deliver(kEndBuy, "forgotten"), Delivery::Done);
  EXPECT_EQ(Has(Energy), energy + 150);
  StartEvent("BATTLE_PASS_II");
  Deliver(kGoldenTier, "forgotten");
  Deliver(kUpgrade, "forgotten");
  EXPECT_TRUE(Model(1).IsPurchase() && Model(1).Saved().isUltimatePurchase);
  EXPECT_TRUE(Home().battlePass.empty());
}

TEST_F(PaidPass, ABoughtPassRaisesTheCapAndIsPaidAfterAMonthWithoutTheGame) {
  const auto now = Clock::ServerMs();
  const Json run = Json::Object{
      {"ActivityType", "OPS_EVENT_TYPE_BATTLE_PASS_III"}, {"StartTime", now - 1000}, {"EndTime", now + kDay * 1000}};
  server.Enter("activities/pass.json", run.Write());
  Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::BattlePassIII);
  Restart();
  ASSERT_TRUE(PassUntil([] { return Model(2).IsRunning(); }));
  Open(Model(2).Edition().windows.tiers);
  Pass(0.6);
  Pay(std::string(kGolden) + "/BuyButton");
  const auto due = BattlePassUtils::Due(Model(2).Saved());
  ASSERT_FALSE(due.empty()) << "the shipped tier brings points";
  Device::Get().reachability = Reachability::None;
  Kill();
  // The higher cap must hold offline, from the saved pass alone. Once the pass has ended it falls
  // back to 100.
  EXPECT_EQ(EnergyModel::Instance().MaxEnergyNum(), 150);

  Device::Get().reachability = Reachability::Local;
  End();
  Trial::Skip(30 * kDay);
  Start();
  EXPECT_EQ(EnergyModel::Instance().MaxEnergyNum(), 100);
  ComeHome();
  Tap("Root/Start/Button");
  EXPECT_EQ(CellsIn("Root/Scroll View"), due.size());
  Tap("Root/ReceiveButton");
  EXPECT_GT(Has(Diamond), diamonds);
}

}  // namespace
