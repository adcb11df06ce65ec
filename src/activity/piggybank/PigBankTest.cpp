/*
 * Plays the piggy bank through its model and its screens against a pretended store. Orders fill
 * it, purchases pay out and bring the next bank, and popups, entries and the shop's cell follow
 * its state. The fixture begins runs under chosen ids and writes the held diamonds straight into
 * the save, so a test can start from any amount. Stages and values are read from the current
 * bank's row instead of being written out. The last test needs no run and compares the shipped
 * tables.
 */
#include "activity/ActivityManager.h"
#include "activity/piggybank/PigBankModel.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "store/StoreFixture.h"

namespace {

constexpr auto kWindow = UINameConst::UIPopupPigBox;
constexpr std::string_view kTile = "Dc_GamePigBank", kOnBoard = "Dc_GamePigBankAnim", kAtHome = "Dc_HomePigBank";

class PiggyBank : public Paying {
 protected:
  static PigBankModel& Model() { return PigBankModel::Instance(); }
  // Needs a current bank, since the row is dereferenced unchecked. After a purchase it answers
  // with the next bank's row, so a test that still needs the old one keeps a reference to it.
  static const PigBankModel::Bank& Bank() { return *Model().GetAdPigBankTable(); }
  // A run that the next start doesn't know.
  static void Announce(std::string id) {
    auto run = ActivityRun::Around(Model().Guid(), 1, 24 * 30);
    // The id tells runs apart: the same id again carries on with the saved diamonds, another one
    // drops them.
    run.id = std::move(id);
    ActivityManager::Instance().StartByHand(run);
  }
  static void Hold(int diamonds) {
    Home().pigBankData.pigBankValue.Set(Model().StorageKey(), diamonds);
    // The save is written past the model, so the change has to be raised by hand for open windows
    // to redraw.
    Model().onChanged();
  }
  int Won() const { return Has(Diamond) - diamonds; }

  const int diamonds = Has(Diamond);
};

TEST_F(PiggyBank, OrdersFillItOnlyWhileItRunsAndThePigTellsOfEach) {
  Serve(1);
  StartEvent("PIGGY_BANK", 1, 1);
  Pass(1.1);
  Serve(1);
  Serve(1);
  EXPECT_EQ(Model().GetCurCollectValue(), 2 * Bank().Value);
  // A feed waits 0.5 seconds and flies for 0.5, so the label is set by now. It tells one order's
  // value, not the sum of the two.
  Pass(1.4);
  EXPECT_EQ(TextOf(OnEntry(kOnBoard, "Pig/Label")), Format("+{0}", {Bank().Value}));
  Pass(1.5);
  EXPECT_EQ(OnEntry(kOnBoard)->Get<Animator>()->Current(), "disappear");
  EXPECT_FALSE(OnEntry(kTile)) << "before the first stage";

  Serve(1);
  // Leaving in the middle of a feed cuts it short. The count of running feeds must go back to 0
  // then, or the pig would not disappear after the next order.
  ComeHome();
  GoToBoard();
  Hold(Bank().Stage_2);
  Serve(1);
  Pass(3);
  EXPECT_EQ(TextOf(OnEntry(kOnBoard, "Pig/Label")), "Full");
  EXPECT_EQ(OnEntry(kOnBoard)->Get<Animator>()->Current(), "disappear") << "also after a visit that was cut short";

  // The run was begun for one hour, so this order comes too late. The total below holds only the
  // one served at the brim.
  Skip(2 * kHour);
  Serve(1);
  EXPECT_EQ(Model().GetCurCollectValue(), Bank().Stage_2 + Bank().Value);
}

TEST_F(PiggyBank, APurchasePaysUpToTheBrimAndBringsTheNextBankAndTheLastAgain) {
  StartEvent("PIGGY_BANK");
  const auto& first = Bank();
  Hold(first.Stage_1 - 1);
  Open(kWindow);
  Pass(0.6);
  EXPECT_FALSE(Find("Root/ButtonBuy")->Active());
  Hold(first.Stage_2 + 50);
  Tap("Root/ButtonBuy");
  EXPECT_EQ(Won(), first.Stage_2);
  TakeRewards();
  EXPECT_EQ(TextAt("Root/BubbleGroup/Text"), "0");
  EXPECT_EQ(TextAt("Root/Slider/RewardItem2/Text"), std::to_string(Bank().Stage_2));
  EXPECT_TRUE(OnEntry(kTile)) << "the tile stays for the empty bank";

  int paid = first.Stage_2;
  // Bank 0 has just been sold. Banks 1 and 2 follow, then 2 again because it is the last.
  for (int index : {1, 2, 2}) {
    ASSERT_EQ(Model().GetCurIndex(), index);
    paid += Bank().Stage_1;
    Hold(Bank().Stage_1);
    Tap("Root/ButtonBuy");
    TakeRewards();
  }
  EXPECT_EQ(Won(), paid);
}

TEST_F(PiggyBank, TheShopHasItsCellWhileItCanBeBought) {
  constexpr std::string_view kCell = "Root/ScrollViewGroup/ScrollView1/Viewport/Content/PigBank";
  StartEvent("PIGGY_BANK");
  const int held = Bank().Stage_1 + 1;
  Hold(held);
  StoreHooks::Instance().open(ShowArea::Gem, "test");
  Pass(0.6);
  EXPECT_EQ(TextOf(Find(kCell)->Find("RewardGroup/Text").get()), std::to_string(held));
  Tap(Find(kCell)->Find("BuyButton").get());
  EXPECT_EQ(Won(), held);
  EXPECT_FALSE(Find(kCell)->Active());
}

TEST_F(PiggyBank, AFullOneOpensAtItsFirstChanceAndAgainAtTheThirdToSixthDay) {
  Announce("month");
  // One short of full is already for sale, which the red dot tells, but no window opens by itself.
  Hold(Bank().Stage_2 - 1);
  ComeHomePastOtherPopups();
  EXPECT_FALSE(Shows(kWindow));
  EXPECT_TRUE(OnEntry(kAtHome, "RedPoint"));
  Hold(Bank().Stage_2);
  ComeHomePastOtherPopups();
  ASSERT_TRUE(Shows(kWindow));
  Tap("Root/ButtonBuy");
  TakeRewards();
  Tap("Root/CloseButton");
  Hold(Bank().Stage_2);
  Skip(kDay);
  ComeHomePastOtherPopups();
  ASSERT_TRUE(Shows(kWindow)) << "the next one has a first chance too";
  Tap("Root/CloseButton");

  const auto opens = [] { return Model().TryPopup("PigBankModel.CanShow").has_value(); };
  // Only days count as chances, so asking again on the same day must not use any up.
  for (int sameDay = 0; sameDay < 7; ++sameDay) EXPECT_FALSE(opens());
  int days = 0;
  do {
    Skip(kDay);
    ++days;
  } while (days < 7 && !opens());
  // The wait is drawn at random, hence a range. The loop gives up at 7, so a bank that stays shut
  // fails here instead of looping forever.
  EXPECT_GE(days, 3);
  EXPECT_LE(days, 6);
}

TEST_F(PiggyBank, ItsDiamondsOutlastAListWithoutItAndLapseWithTheNextRun) {
  Announce("first");
  Hold(30);
  Restart();
  ActivityManager::Instance().Apply({});
  Announce("first");
  EXPECT_EQ(Model().GetCurCollectValue(), 30);
  Announce("second");
  EXPECT_EQ(Model().GetCurCollectValue(), 0);
  EXPECT_TRUE(Home().pigBankData.pigBankValue.empty());
}

TEST_F(PiggyBank, APaymentThatEndsUnderTheNextRunEmptiesItsOwnBankOnce) {
  Announce("first");
  const int held = Bank().Stage_1 + 7;
  Hold(held);
  Store().answer = PretendStore::Defer;
  Model().BuyBank();
  Pass(1);
  Restart();
  Announce("second");
  Hold(Bank().Stage_2);
  ASSERT_TRUE(PassUntil([this] { return Won() > 0; }, PretendStore::kApprovalSeconds + 5));
  // Another start must not pay the same purchase again, nor touch the second run's full bank.
  Kill();
  Pass(12);
  Announce("second");
  EXPECT_EQ(Won(), held);
  EXPECT_TRUE(Model().IsFull());
  EXPECT_EQ(Model().GetCurIndex(), 0);
}

TEST_F(PiggyBank, APaidBankBringsWhatItHeldAlsoWhenAnOlderSaveArrivesFirst) {
  Announce("run");
  Hold(Bank().Stage_1);
  auto& saves = StorageManager::Instance();
  const auto older = saves.ToJson();
  // The older save holds 7 fewer, so the payout shows which of the two amounts was used.
  const int held = Bank().Stage_1 + 7;
  Hold(held);
  Store().holdsReports = true;
  Model().BuyBank();
  Pass(1);
  saves.OnServerProfileConfict({.json = older, .version = saves.LocalVersion() + 1000, .force = true});
  Store().holdsReports = false;
  Pass(2);
  EXPECT_EQ(Won(), held);
}

TEST_F(PiggyBank, AReceiptWhoseBankIsGonePaysAFullOne) {
  StartEvent("PIGGY_BANK");
  Hold(5);
  // This purchase names no run or bank, so the current bank keeps its 5.
  StoreHooks::Instance().Deliver({*GlobalConfigManager::Instance().GetTableShopByID(Bank().ShopId)});
  EXPECT_EQ(Won(), Bank().Stage_2);
  EXPECT_EQ(Model().GetCurCollectValue(), 5);
}

TEST_F(GameTest, NoShippedPiggyBankSellsFewerDiamondsThanTheShopDoesForItsPrice) {
  auto& tables = GlobalConfigManager::Instance();
  for (auto& bank : AdConfigExtendConfigManager::Instance().PigBankList)
    for (auto* shelf : tables.GetTableShopByType(ShopProductType::Diamond)) {
      if (shelf->Price > tables.GetTableShopByID(bank.ShopId)->Price) continue;
      EXPECT_GE(bank.Stage_1, shelf->Amount) << bank.Id;
    }
}

}  // namespace
