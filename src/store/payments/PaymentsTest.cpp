/*
 * Buys products from a pretended store through a pretended server, and checks what reaches the
 * save, what is counted as revenue and which records stay open. A test usually sets how the store
 * or the server behaves, buys, lets time pass or ends the game, and then compares the diamonds
 * gained with the amounts in the shop rows. Kill, Restart, and End with Start carry a purchase
 * into another session, where the records in the preferences, the receipts that the store still
 * holds and the marks in the save have to agree. Settings that must also hold in a later session
 * go into beforeStart, which is called by hand once where the running session needs them too.
 */
#include "config/ad/UserGroupManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/io/Preferences.h"
#include "engine/testing/LogRecorder.h"
#include "engine/testing/SmallDisk.h"
#include "framework/helpers/CommonUtils.h"
#include "net/GameBIManager.h"
#include "net/NetHooks.h"
#include "protocol/Body.h"
#include "protocol/payment.pb.h"
#include "sdk/Utils.h"
#include "sdk/storage/StorageCommon.h"
#include "store/StoreFixture.h"
#include "store/payments/IAPUtils.h"
#include "store/payments/StoreModel.h"

namespace {

class Payments : public Paying {
 protected:
  // Ids of shop rows. The last is of the kind whose taker TakeEventsProduct() supplies.
  static constexpr int kHandful = 1, kPurse = 2, kNoAds = 99, kBundle = 301, kOfAnEvent = 4901;

  static const Global::Shop& Row(int id) { return GlobalConfigManager::Instance().ShopList.Get(id); }
  static StorageCommon& Account() { return StorageManager::Instance().GetStorage<StorageCommon>(); }
  // The default makes a book that was never saved look the same as an empty one, so a test can
  // compare with "{}" in both cases.
  static std::string Records() { return Utils::ReadFromLocal(PaymentBook::UNFULFILLED_PAYMENTS_KEY, "{}"); }
  static bool Begin(int shopId, Origin origin = {}) { return StoreHooks::Instance().purchase(shopId, origin); }
  static bool IsPaying() { return StoreHooks::Instance().isPaying(); }
  // Half a second is enough for a purchase that nothing holds up. Begin() alone leaves the
  // purchase under way, for tests that interrupt it.
  void Buy(int shopId, Origin origin = {}) {
    Begin(shopId, origin);
    Pass(0.5);
  }
  int Gained() const { return Has(Diamond) - diamondsAtFirst_; }

  // An event's taker, in this and every later start. It writes down what it is given.
  void TakeEventsProduct() {
    // Kept for the starts to come, and called below for the session that already runs.
    beforeStart = [this] {
      StoreHooks::Instance().deliveries[ShopProductType::TreasureHuntGift] = [this](const Purchase& paid) {
        // Pending leaves the payment open, and nothing is written down, so the text in taken shows
        // how often the goods were really given.
        if (!hasTables) return Delivery::Pending;
        taken += Format("{0} {1} {2};", {paid.origin.source, paid.origin.activityId, paid.origin.packId});
        return Delivery::Done;
      };
    };
    beforeStart();
  }
  bool hasTables = true;
  std::string taken;

  // Started before there is a conflict: it sleeps until the two saves collide, and then takes the
  // server's.
  static Task<> ChooseTheServersSave() {
    co_await Until([] { return StorageManager::Instance().InConflict(); });
    StorageManager::Instance().ResolveProfileConfictWithServer();
  }

 private:
  // Read once, while the fixture is built, so Gained() does not depend on how many diamonds a new
  // game starts with.
  const int diamondsAtFirst_ = Has(Diamond);
};

TEST_F(Payments, APurchaseGoesThroughServerAndSheetIntoTheSave) {
  constexpr auto kHandfulsButton =
      "Root/ScrollViewGroup/ScrollView1/Viewport/Content/Goods/NormalContent/Item1/ButtonBuy";
  // With Ask the store opens a sheet and waits for its button, which gives the test time to look
  // at the state between the tap and the payment.
  Store().answer = PretendStore::Ask;
  std::string told;
  EventDispatcher::Instance().AddEventListener(EventEnum::OnIAPItemPaid, [&](const BaseEvent& event) {
    // The count is read inside the listener, so "purchase 1" proves that the sale was already
    // counted when the event came.
    told += Format("paid {0} as purchase {1};", {event.datas.Get<int>(0), Account().revenueCount()});
  });
  GameBIManager::Instance().onGameEvent +=
      [&](GameEventType type, const std::string& source, const std::string&, const std::string& what) {
        if (type == GameEventType::GameEventStoreBuySuccess) told += Format("{0} from {1};", {what, source});
      };
  NetHooks::Instance().trackers.firebase = [&](const std::string& event, const Json& values) {
    if (event == "purchase")
      told += Format("{0} {1};", {values["price"].Get<double>(), values["isTest"].Get<bool>() ? "test" : "real"});
  };

  Tap("Root/ResourcesGroup/CurrencyBarGroup2/ButtonAdd");
  Tap(kHandfulsButton);
  EXPECT_EQ(server.Heard("CPreparePayment").at(0).As<Protocol::CPreparePayment>().product_id(),
            Row(kHandful).Product_id);
  EXPECT_EQ(TextAt("Root/Ware/Price"), "$1.99");
  EXPECT_TRUE(IsPaying());
  EXPECT_EQ(Gained(), 0);

  // Clears what the server has heard so far, so that the profile and the fulfilment found below
  // must have come after the payment.
  server.Forget();
  Tap("Root/ButtonPay");
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
  EXPECT_EQ(told, "diamond from diamond_game;1.99 test;paid 1 as purchase 1;");
  EXPECT_FALSE(server.Heard("CUpdateProfile").empty()) << "at once";
  // Revenue is kept in whole cents: $1.99 makes 199.
  EXPECT_EQ(Account().revenueUSDCents, 199u);
  EXPECT_EQ(Home().payMaxAmount, 1.99f);
  EXPECT_TRUE(Home().payLevel.hasPay);
  EXPECT_FALSE(IsPaying() || Shows(UINameConst::UIWaiting));
  EXPECT_EQ(server.Heard("CFulfillPayment").size(), 1u);
  EXPECT_EQ(Records(), "{}");
  EXPECT_EQ(Store().Unconfirmed(), 0);
}

// Goods differ by product, so one sum covers currencies and the rewards waiting at the main board.
// It has to rise with each purchase, while the revenue count has to rise by exactly one.
TEST_F(Payments, EveryProductOutsideTheEventsBringsItsGoods) {
  using enum ShopProductType;
  const auto belongings = [] {
    return Has(ResourceId::Diamond) + Has(ResourceId::Energy) + Has(ResourceId::Coin) +
           MergeManager::Instance().GetStorageBoard(MergeBoardEnum::Main)->rewards.size();
  };
  // Runs on over all kinds, so a sale that was counted twice or not at all also spoils the
  // comparisons after it.
  unsigned bought = 0;
  for (const auto type :
       {Diamond, IceBreakPack, Bundle, EnergyPack, BallPack, BuyResources, NewbieGift, NewDailyPack}) {
    for (auto* row : GlobalConfigManager::Instance().GetTableShopByType(type)) {
      const auto before = belongings();
      Buy(row->Id);
      ++bought;
      EXPECT_GT(belongings(), before) << row->Id;
      EXPECT_EQ(Account().revenueCount, bought) << row->Id;
    }
  }
}

// Each round lets the purchase live one frame longer than the last: round 0 is killed right after
// the tap, round 5 after five frames. A series ends with the round that saw the reward window
// before the kill. The second series loses the confirmations as well, so the store tells of
// receipts that were already delivered.
TEST_F(Payments, TheGoodsArriveOnceWhereverTheGameIsKilled) {
  const int inBundle = GlobalConfigManager::Instance().GetTableBundleByShopID(kBundle)->BundleItemCountList[0];
  const int groupAtFirst = UserGroupManager::Instance().SubUserGroup();
  unsigned charged = 0;
  for (const bool losesConfirms : {false, true}) {
    bool hasSeenGoods = false;
    for (int frames = 0; !hasSeenGoods; ++frames) {
      // Stops the series if the reward window never shows.
      ASSERT_LT(frames, 30);
      Store().losesConfirms = losesConfirms;
      Begin(kBundle);
      Pass(frames * Pointer::kFrame);
      hasSeenGoods = Shows(UINameConst::UIPopupReward);
      // The player has been charged if he saw the goods or if the store holds an unconfirmed
      // receipt. A kill before that point must bring him nothing.
      if (hasSeenGoods || Store().Unconfirmed() > 0) ++charged;
      Kill();
      // Time for the next session to be told of the receipt and to deliver it.
      Pass(2.1);
      // Both sides grow over all rounds: after three charged rounds the gain must be three
      // bundles, so a lost delivery and a double one both show.
      EXPECT_EQ(Gained(), inBundle * static_cast<int>(charged)) << "killed after " << frames << " frames";
      EXPECT_EQ(Account().revenueCount, charged);
      EXPECT_EQ(UserGroupManager::Instance().SubUserGroup() > groupAtFirst, charged > 0) << "he counts as a payer";
      EXPECT_EQ(Store().Unconfirmed(), 0);
    }
  }
  // The last round of each series is charged in any case, which makes two. The other two must come
  // from kills that left a receipt and no goods.
  EXPECT_GE(charged, 4u) << "some kills came between the charge and the goods";
  // The goods are there already; the minute is for the server, which has to hear of the deliveries
  // before their records go.
  Pass(61);
  EXPECT_EQ(Records(), "{}");
}

TEST_F(Payments, AReceiptThatIsToldTwiceOrNeverConfirmedPaysOnce) {
  Store().tellsTwice = true;
  Store().losesConfirms = true;
  Buy(kHandful);
  Pass(2);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);

  Store().losesConfirms = false;
  // Three taps, two sales: this one meets the old receipt and is refused, but the receipt can now
  // be confirmed, which clears the way for the next.
  Buy(kHandful);
  EXPECT_EQ(ReadNotice(), "UI_purchase_under_way") << "the store still had the receipt";
  Buy(kHandful);
  EXPECT_EQ(Gained(), 2 * Row(kHandful).Amount);
}

// The store tells of each until it is confirmed.
TEST_F(GameTest, TheSaveRemembersADeliveryOfEveryProduct) {
  // The book is never saved. MarkDelivered() writes into the loaded save and the static
  // WasDelivered() reads from there, so the book's own records play no part.
  PaymentBook book;
  auto& products = GlobalConfigManager::Instance().ShopList;
  // All deliveries are marked before the first is looked up. If the save kept fewer marks than
  // there are products, some would be missing here. The product ids merely serve as distinct
  // transaction ids.
  for (auto& row : products)
    book.MarkDelivered(std::make_shared<UnfulfilledPayment>(UnfulfilledPayment{.TransactionId = row.Product_id}));
  EXPECT_TRUE(std::ranges::all_of(products, [](auto& row) { return PaymentBook::WasDelivered(row.Product_id); }));
}

// Three refusals come from the store or the server, after the purchase has begun. The later ones
// come from the game itself, before anything is asked of the store.
TEST_F(Payments, EveryRefusalIsToldAndLeavesTheShopUsable) {
  const struct {
    Callback<void()> cause;
    std::string notice;
  } kCases[] = {
      {[] { Store().answer = PretendStore::Cancel; }, "UI_purchase_failed_desc_05"},
      {[] { Store().answer = PretendStore::Fail; }, "UI_purchase_failed"},
      {[this] { server.LoseRequests("CPreparePayment"); }, "UI_cannot_connect_to_google_play"},
  };
  const LogRecorder log;
  std::string failed;
  // Each failed purchase adds its source "x" once, so "xxx" means that three failures were told,
  // each with its origin.
  StoreHooks::Instance().onFailed += [&](const Purchase& purchase) { failed += purchase.origin.source; };
  for (auto& one : kCases) {
    one.cause();
    Buy(kHandful, {.source = "x"});
    EXPECT_FALSE(IsPaying() || Shows(UINameConst::UIWaiting));
    EXPECT_EQ(ReadNotice(), one.notice);
    EXPECT_EQ(Records(), "{}");
    // Back to a store that pays, so that in the next round nothing but its own cause can make the
    // purchase fail.
    Store().answer = PretendStore::Pay;
  }
  EXPECT_EQ(failed, "xxx");

  // Without a taker nobody could hand over the goods, so the purchase has to be refused before any
  // money moves.
  StoreHooks::Instance().deliveries.erase(Row(kBundle).ProductType);
  EXPECT_FALSE(Begin(kBundle));
  EXPECT_EQ(ReadNotice(), "UI_purchase_failed");
  EXPECT_EQ(Gained(), 0);

  EXPECT_TRUE(Begin(kHandful));
  // The second tap is refused while the first purchase goes on undisturbed: the gain below is that
  // of the handful alone.
  EXPECT_FALSE(Begin(kPurse)) << "one at a time, from the tap on";
  Pass(0.5);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
}

TEST_F(Payments, ASheetThatIsClosedCancelsAndOneThatStaysOpenStillCounts) {
  Store().answer = PretendStore::Ask;
  Buy(kHandful);
  // Closing the window without an answer has to count as the buyer's own cancellation, with the
  // same notice.
  UIManager::Instance().CloseWindow(UINameConst::UITestStore, true);
  Pass(0.1);
  EXPECT_EQ(ReadNotice(), "UI_purchase_failed_desc_05");

  Buy(kHandful);
  // The sheet stays open for half a minute before it is paid, and an answer that late still has to
  // bring the goods.
  Pass(31);
  Tap("Root/ButtonPay");
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
}

// The store misses the confirmation. The game is installed anew, and gets its save back; later it gets an older one.
TEST_F(Payments, ASaleIsOnceInEachSaveThatThePlayerHas) {
  // The save from before the sale holds neither the goods nor the mark of their delivery.
  const auto before = StorageManager::Instance().ToJson();
  // The store has to lose the confirmations in the later sessions too, or it would stop telling of
  // the receipt and the test would prove nothing.
  beforeStart = [] { Store().losesConfirms = true; };
  beforeStart();
  Buy(kHandful);
  Pass(5);
  beforeStart = [] {
    Store().losesConfirms = true;
    Tasks::Start(&StorageManager::Instance(), ChooseTheServersSave());
  };
  for (int installation = 0; installation < 2; ++installation) {
    End();
    // Takes the payment records away, as a new installation would. What is left to show that the
    // goods were delivered is the mark in the save that comes from the server.
    Preferences::DeleteAll();
    Start();
    Pass(3);
    EXPECT_EQ(Gained(), Row(kHandful).Amount);
    EXPECT_EQ(Account().revenueCount, 1u);
  }
  auto& saves = StorageManager::Instance();
  // The old save gets a higher version and is forced in. It lacks the goods and the mark alike, so
  // the receipt must pay once more, and the revenue count of this save is 1 again.
  saves.OnServerProfileConfict({.json = before, .version = saves.LocalVersion() + 1000, .force = true});
  EXPECT_EQ(Gained(), 0);
  Restart();
  Pass(3);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
  EXPECT_EQ(Account().revenueCount, 1u);
}

// The marks must not hang on the player's id: after the change the store tells of the same receipt
// in two more sessions, and the gain has to stay at one purchase.
TEST_F(Payments, ASaveThatGetsAnotherPlayerStillKnowsWhatWasDelivered) {
  beforeStart = [] { Store().losesConfirms = true; };
  beforeStart();
  Buy(kHandful);
  const auto player = Account().playerId();
  BecomeAnotherPlayer();
  for (int start = 0; start < 2; ++start) {
    Restart();
    Pass(3);
  }
  EXPECT_NE(Account().playerId, player);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
}

TEST_F(Payments, AReceiptThatNobodyWaitsForComesAtAQuietMoment) {
  Store().holdsReports = true;
  Buy(kHandful);
  // The new session must start with the reports held back as well, or the receipt could arrive
  // before the window is open.
  beforeStart = [] { Store().holdsReports = true; };
  Restart();
  // The open window makes this a moment at which the player may not be interrupted. Its text does
  // not matter.
  CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_purchase_failed"});
  Store().holdsReports = false;
  Pass(3);
  EXPECT_EQ(Gained(), 0);
  // Reading the notice gets the window out of the way, and the receipt is delivered shortly after.
  ReadNotice();
  Pass(1.1);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
}

TEST_F(Payments, AStoreThatIsSilentHoldsUpNothingAndMayAnswerDuringAnotherPurchase) {
  Store().holdsReports = true;
  Buy(kHandful);
  // The store has been paid but says nothing. By now the game must have stopped waiting and taken
  // the waiting window down.
  Pass(30);
  EXPECT_FALSE(IsPaying() || Shows(UINameConst::UIWaiting));

  Store().answer = PretendStore::Ask;
  Buy(kPurse);
  // The handful's receipt comes while the purse's sheet is open. Neither may be taken for the
  // other or be lost, hence the sum at the end.
  Store().holdsReports = false;
  Pass(2);
  Tap("Root/ButtonPay");
  Pass(1);
  EXPECT_EQ(Gained(), Row(kHandful).Amount + Row(kPurse).Amount);
}

TEST_F(Payments, ADeferredPaymentKeepsItsOriginOverASecondTryAndARestart) {
  TakeEventsProduct();
  Store().answer = PretendStore::Defer;
  Buy(kOfAnEvent, {.source = "gift", .activityId = "hunt-1", .packId = 3});
  EXPECT_FALSE(IsPaying());
  EXPECT_EQ(ReadNotice(), "UI_purchase_deferred");
  // The product still has an open payment, so this try is refused. Its "hunt-2" must not replace
  // the "hunt-1" in the record.
  Buy(kOfAnEvent, {.activityId = "hunt-2"});
  EXPECT_EQ(ReadNotice(), "UI_purchase_under_way");
  Begin(kOfAnEvent, {.activityId = "hunt-2"});
  // Stops as soon as the second try is over, so that the kill follows directly and finds whatever
  // that try has left behind.
  ASSERT_TRUE(PassUntil([] { return !IsPaying(); }));

  Kill();
  EXPECT_TRUE(StoreHooks::Instance().hasOpenPayment("hunt-1"));
  EXPECT_FALSE(StoreHooks::Instance().hasOpenPayment("hunt-2"));
  EXPECT_EQ(taken, "");
  Pass(PretendStore::kApprovalSeconds);
  EXPECT_EQ(taken, "gift hunt-1 3;");
  EXPECT_FALSE(StoreHooks::Instance().hasOpenPayment("hunt-1"));
}

// Each kind sells 100 diamonds plus the number of its type, so type 5 would sell 105. Right after
// the sale its goods are changed to a single diamond. A delivery that asked again, and did not use
// the record, would fall far short of the sum.
TEST_F(Payments, WhatWasSoldArrivesWhateverLaterTablesSay) {
  auto& kinds = StoreHooks::Instance().goods;
  ASSERT_GE(kinds.size(), 9u);
  // Deferring puts the delivery after the change of goods.
  Store().answer = PretendStore::Defer;
  int sold = 0;
  for (auto& [type, goods] : kinds) {
    const int count = 100 + static_cast<int>(type);
    goods = [count](int) { return std::vector<ResData>{{Diamond, count}}; };
    Buy(GlobalConfigManager::Instance()
            .ShopList.First([type = type](auto& row) { return row.ProductType == type; })
            ->Id);
    ReadNotice();
    goods = [](int) { return std::vector<ResData>{{Diamond, 1}}; };
    sold += count;
  }
  // The payments are all approved by then, but they are completed one at a time, which takes some
  // seconds more.
  Pass(PretendStore::kApprovalSeconds + 15);
  EXPECT_EQ(Gained(), sold);
}

TEST_F(Payments, WhatAnUpdateNoLongerSellsStillArrivesAndCanBeBoughtOnceItIsBack) {
  constexpr auto* kTables = "configs/global/globalconfig";
  const auto own = LoadAsset<TextAsset>(kTables)->text;
  auto tables = Json::Parse(own);
  auto products = tables["shop"].Elements();
  std::erase_if(products, [](auto& row) { return row["Id"].template Get<int>() == kBundle; });
  tables.Set("shop", products);
  const int inBundle = GlobalConfigManager::Instance().GetTableBundleByShopID(kBundle)->BundleItemCountList[0];
  // The receipt has to be still on its way when the game is killed, so that it meets the tables
  // without its row.
  Store().holdsReports = true;
  Buy(kBundle);
  Write(kTables, tables.Write());
  Kill();
  Pass(2.1);
  EXPECT_EQ(Gained(), inBundle);
  EXPECT_EQ(Store().Unconfirmed(), 0);
  // With the row back, the product must sell normally, which shows that the earlier sale left
  // nothing open.
  Write(kTables, own);
  Restart();
  Buy(kBundle);
  EXPECT_EQ(Gained(), 2 * inBundle);
}

TEST_F(Payments, AKillRightAfterTheTapLeavesTheOriginToTheReceipt) {
  TakeEventsProduct();
  Begin(kOfAnEvent, {.source = "gift", .activityId = "hunt-1", .packId = 3});
  // Stops in the frame in which the store has sold. The session that knew the origin dies there,
  // so the next one must find it stored.
  ASSERT_TRUE(PassUntil([] { return Store().Sold() == 1; }));
  Kill();
  Pass(1.1);
  EXPECT_EQ(taken, "gift hunt-1 3;");
}

TEST_F(Payments, ATakerThatLacksItsTablesIsAskedAgainAndNothingCountsTwice) {
  TakeEventsProduct();
  hasTables = false;
  // The second tap asks the taker again about the same receipt. It opens no new payment, so the
  // server hears of one preparation and the store holds one receipt.
  for (int tap = 0; tap < 2; ++tap) {
    Buy(kOfAnEvent);
    EXPECT_EQ(ReadNotice(), "UI_purchase_will_follow");
  }
  EXPECT_EQ(server.Heard("CPreparePayment").size(), 1u);
  EXPECT_EQ(Store().Unconfirmed(), 1);
  hasTables = true;
  // Longer than the ten seconds after which StoreModel asks a taker again by itself.
  Pass(11);
  // Source and activity are empty and the pack is 0, which leaves the two spaces of the format
  // before the "0".
  EXPECT_EQ(taken, "  0;");
  EXPECT_EQ(Account().revenueCount, 1u);
  EXPECT_EQ(Home().payLevel.curDayPayValue, Row(kOfAnEvent).Price);
}

// A taker that asks to wait would be asked again about twice in these 25 seconds. One that throws
// must leave a single error. The throwing taker is set for this session alone, so after the
// restart the usual one delivers.
TEST_F(Payments, ATakerThatFailsIsAskedAgainOnlyAtTheNextStart) {
  const LogRecorder log;
  StoreHooks::Instance().deliveries[ShopProductType::Diamond] = []() -> Delivery { throw std::runtime_error("torn"); };
  Buy(kHandful);
  Pass(25);
  EXPECT_EQ(log.errors, 1);
  Restart();
  Pass(1.1);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
}

TEST_F(Payments, ATakerThatFailsAfterPayingIsNotAskedAgain) {
  const LogRecorder log;
  StoreHooks::Instance().deliveries[ShopProductType::Diamond] = [](const Purchase& paid) -> Delivery {
    // The diamonds are in the save before the exception, so the payment has to count as delivered:
    // asking again would pay twice.
    UserData::Instance().AddRes(Diamond, paid.row.Amount, {});
    throw std::runtime_error("no window");
  };
  Buy(kHandful);
  Restart();
  Pass(1.1);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
  EXPECT_EQ(Store().Unconfirmed(), 0);
}

TEST_F(Payments, TheStoreHearsOfNoDeliveryWhileTheDiskIsFull) {
  const LogRecorder log;
  for (const bool isKilled : {true, false}) {
    Store().holdsReports = true;
    Buy(kHandful);
    Store().holdsReports = false;
    {
      // For one frame nothing can be written. The receipt arrives in it, and the store must not
      // hear of a delivery that is not yet on the disk.
      const SmallDisk disk(0);
      Pass(Pointer::kFrame);
    }
    EXPECT_EQ(Store().Unconfirmed(), 1);
    // In one round the game dies with the unsaved goods and has to take them from the receipt
    // again; in the other it lives on and can save them later. Each round is one purchase.
    if (isKilled) Kill();
    Pass(61);
    EXPECT_EQ(Store().Unconfirmed(), 0);
  }
  EXPECT_EQ(Gained(), 2 * Row(kHandful).Amount);
}

TEST_F(Payments, AReceiptWaitsForTheChoiceBetweenTwoSaves) {
  Store().holdsReports = true;
  Buy(kHandful);
  auto& saves = StorageManager::Instance();
  const ServerProfile other{saves.ToJson(), 1'000'000};
  // Makes the local save differ from the copy just taken, so that there is something to choose
  // between.
  ++Home().level;
  saves.OnServerProfileConfict(other);
  Store().holdsReports = false;
  Pass(2);
  ASSERT_TRUE(saves.InConflict());
  EXPECT_EQ(Gained(), 0);

  // The goods must go into the save that was chosen. The restart then shows that they were kept
  // and do not come a second time.
  saves.ResolveProfileConfictWithServer();
  Pass(2);
  Restart();
  Pass(2);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
}

TEST_F(Payments, OnlyTheStoresReceiptIsDeliveredAndItNeedsNoRecord) {
  Store().holdsReports = true;
  Buy(kHandful);
  End();
  // Replaces the true record with an invented one for another product. That one must bring
  // nothing, since the store knows no such receipt, while the handful's receipt is delivered
  // although its record is gone.
  Utils::SaveToLocal(
      PaymentBook::UNFULFILLED_PAYMENTS_KEY,
      R"({"dene.diamonds6": {"ProductId": "dene.diamonds6", "TransactionId": "t", "Receipt": "r", "pending": true}})");
  Start();
  Pass(3);
  EXPECT_EQ(Gained(), Row(kHandful).Amount);
}

TEST_F(Payments, TheServerHearsOfEachDeliveryAlsoWhenItsReplyIsLost) {
  const LogRecorder log;
  // The server's price takes precedence over the row's $1.99, so the sale counts as 250 cents.
  server.Enter("products/dene.diamonds1.json", R"({"PriceUS": "2.5"})");
  // The server has heard of the delivery but the game can't know that, so the record has to stay.
  server.LoseReplies("CFulfillPayment");
  Buy(kHandful);
  EXPECT_EQ(Account().revenueUSDCents, 250u);
  EXPECT_NE(Records(), "{}");
  server.LoseRequests("CFulfillPayment");
  // A product has room for one record. The first delivery must be reported before a new payment
  // may take its place, and as that request is lost, the purchase is refused before a second
  // preparation.
  Buy(kHandful);
  EXPECT_EQ(ReadNotice(), "UI_cannot_connect_to_google_play") << "the first one's record would be lost";
  Pass(61);
  EXPECT_EQ(Records(), "{}");
  EXPECT_EQ(server.Heard("CPreparePayment").size(), 1u);
}

TEST_F(Payments, TheTestStoreIsNotAskedWhenTheServerExpectsRealMoney) {
  const LogRecorder log;
  // The reply is sealed with the server's secret so that the game accepts it, and it carries
  // nothing but a payment id.
  server.SpoilReplies("CPreparePayment", 1, [this](HttpRequest& reply) {
    Protocol::SPreparePayment real;
    real.mutable_payment()->set_payment_id("real");
    reply.reply = Body::Seal(server.Secret(), Protocol::Encode(real), false).bytes;
  });
  Buy(kHandful);
  EXPECT_NE(log.lines.find("real money"), std::string::npos);
  EXPECT_EQ(ReadNotice(), "UI_cannot_connect_to_google_play");
  EXPECT_EQ(Gained(), 0);
}

TEST_F(Payments, AStoreThatDoesNotStartIsTriedAgain) {
  beforeStart = [] { Store().startsUp = false; };
  Restart();
  // A whole number shows the short form, "$10" and not "$10.00". It also differs from the store's
  // own $2.99, so the two checks tell which source the price came from.
  const_cast<float&>(Row(kPurse).Price) = 10;
  EXPECT_EQ(StoreModel::GetPrice(kPurse), "$10");
  EXPECT_FALSE(Begin(kHandful));
  EXPECT_EQ(ReadNotice(), "UI_cannot_connect_to_google_play");
  Store().startsUp = true;
  // Enough for the next attempt to start the store, after which its price replaces the one from
  // the table.
  Pass(5.1);
  EXPECT_EQ(StoreModel::GetPrice(kPurse), "$2.99");
}

TEST_F(Payments, TheEndOfTheAdsIsKeptByTheStoreAndCanBeRestored) {
  StoreModel::Instance().RestorePurchase();
  Pass(0.1);
  EXPECT_EQ(ReadNotice(), "UI_store_common_restore_purchase_notice1");
  Buy(kHandful);
  Buy(kNoAds);
  EXPECT_TRUE(Home().shopData.gotNoAds);

  // Clears the flag in the save, so that only the store still knows of the purchase. The handful
  // is used up when bought and is missing from the owned products.
  Home().shopData.gotNoAds = false;
  Restart();
  EXPECT_EQ(IAPManager::Instance().GetOwnedProductsFormatString(), "dene.noads : NONCONSUMABLE\n");
  StoreModel::Instance().RestorePurchase();
  Pass(0.1);
  EXPECT_EQ(ReadNotice(), "UI_store_common_restore_purchase_notice");
  EXPECT_TRUE(Home().shopData.gotNoAds);
  // Two sales were made, and restoring one of them must not count as a third.
  EXPECT_EQ(Account().revenueCount, 2u);
}

TEST(Currency, FollowsTheStoresFirstProduct) {
  const LogRecorder log;
  const struct {
    const char *code, *label, *shown;
  } kCases[] = {{"USD", "$1.99", "$1,234.50"}, {"EUR", "1.99 €", "€925.41"}, {"XXX", "R1.99", "R1,234.50"}};
  for (auto& one : kCases) {
    IAPUtils currency;
    EXPECT_EQ(currency.GetLocalizedPriceString(4.99), "US$4.99");
    currency.TakeCurrencyOf({.localizedPrice = 1.99, .localizedPriceString = one.label, .isoCurrencyCode = one.code});
    // A later product with another currency must change nothing. For the unknown code "XXX" the
    // sign comes from the label "R1.99", and the amount stays as it is.
    currency.TakeCurrencyOf({.localizedPriceString = "¥0.00", .isoCurrencyCode = "JPY"});
    EXPECT_EQ(currency.GetLocalizedPriceString(1234.5), one.shown);
  }
}

}  // namespace
