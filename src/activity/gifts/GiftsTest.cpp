/*
 * Plays the three gift offers through their windows, the store and restarts, and checks what the
 * player ends up with. The fixture Gifts starts a run, finds the chain's cards by where they hang,
 * and measures the outcome as diamonds won since the test began. LinkTables writes small tables in
 * which a sum of diamonds tells which packs were paid. Announce starts further runs of the same
 * event under ids of their own, so that a payment for an earlier run can be told from one for the
 * current run.
 */
#include "activity/ActivityManager.h"
#include "activity/gifts/GiftChainModel.h"
#include "activity/gifts/MultipleGiftModel.h"
#include "store/StoreFixture.h"

namespace {

constexpr auto kLink = UINameConst::UIPopupGiftBagLink, kSendOne = UINameConst::UIPopupGiftBagSendOne,
               kThree = UINameConst::UIPopupMultipleGift;

// Packs 1 and 3 are free, 2 and 4 paid. Each pays diamonds in a decimal place of its own.
std::string LinkTables(std::string_view list, int repeatPosition) {
  // The row goes through Format, where braces mark placeholders, so its own braces are added
  // below. Totals can be read digit by digit: 1011 diamonds are packs 1, 2 and 4, once each.
  const auto row =
      Format(R"("Id": 1, "UserGroup": 1, "RepeatPosition": {0}, "ListData": [{1}])", {repeatPosition, list});
  return R"({"giftbaglinklist": [{)" + row + R"(}], "giftbaglinkresource": [
    {"Id": 1, "RewardID": [101], "Amount": [1], "ConsumeType": 1},
    {"Id": 2, "RewardID": [101], "Amount": [10], "ConsumeType": 2, "ConsumeAmount": 801},
    {"Id": 3, "RewardID": [101, 40401, 201, 102], "Amount": [100, 1, 5, 5], "ConsumeType": 1},
    {"Id": 4, "RewardID": [101], "Amount": [1000], "ConsumeType": 2, "ConsumeAmount": 802}]})";
}

class Gifts : public Paying {
 protected:
  static GiftChainModel& Link() { return GiftBagLinkModel::Instance(); }
  static GiftChainModel& SendOne() { return GiftBagSendOneModel::Instance(); }
  static MultipleGiftModel& Three() { return MultipleGiftModel::Instance(); }
  // The id must be in the shop table, since the result of the lookup is dereferenced at once.
  static const Global::Shop& Product(int id) { return *GlobalConfigManager::Instance().GetTableShopByID(id); }
  // Counts the first diamond entry alone, so it suits packs that list diamonds at most once.
  static int DiamondsIn(const std::vector<ResData>& goods) {
    const auto found = std::ranges::find(goods, int{Diamond}, &ResData::id);
    return found == goods.end() ? 0 : found->count;
  }

  int Won() const { return Has(Diamond) - diamonds; }
  void Begin(std::string_view type, std::string_view window, std::string tables = {}) {
    StartEvent(type, 1, 2, std::move(tables));
    Open(window);
    Pass(0.6);
  }
  // A run that the next start doesn't know.
  static void Announce(const ActivityEntityBase& event, std::string id, std::string tables = {}) {
    // The guid stays the same and the id differs, so a second Announce begins a new run of the
    // same event.
    auto run = ActivityRun::Around(event.Guid(), 1, 2);
    run.id = std::move(id);
    run.config = std::move(tables);
    ActivityManager::Instance().StartByHand(run);
  }

  // The cards that hang on the lines, from the top and from the left.
  std::vector<Node*> Cards() const {
    std::vector<Node*> cards;
    for (auto& card : Find("Root/Scene/Picture")->Children())
      if (card->Active()) cards.push_back(&*card);
    // The window reuses its cards in turn, so the order of the nodes says nothing about the chain.
    // Heights are rounded to rows of 200 first: cards at y 190 and 210 both give -1 and are
    // ordered by x, while one at 400 gives -2 and comes before them.
    const auto placeOf = [](Node* card) {
      return std::pair(-std::lround(card->LocalPosition().y / 200), card->LocalPosition().x);
    };
    std::ranges::sort(cards, {}, placeOf);
    return cards;
  }
  // Item0 is the first good, which is the diamonds in each pack of LinkTables, so the string tells
  // the packs in the order they hang.
  std::string Counts() const {
    std::string counts;
    for (auto* card : Cards()) counts += TextOf(card->Find("Card/RewardGroup/Item0/Text").get()) + " ";
    return counts;
  }
  // Throws when fewer cards hang. A missing part gives null, which lets a test check that
  // something is not shown.
  Node* OnCard(std::size_t card, const std::string& part) const { return Cards().at(card)->Find("Card/" + part).get(); }
  // Takes the topmost card and waits until the others have moved up, so that the next one can be
  // tapped on return.
  void TakeCard(const std::string& button) {
    Tap(OnCard(0, button));
    TakeRewards();
    Pass(2.5);
  }

  // Read when the fixture is built, before the body of the test, so Won counts from there.
  const int diamonds = Has(Diamond);
};

// --- The chains ---

TEST_F(GameTest, AGiftChainSkipsUnknownPacksAndRepeatsItsTail) {
  struct Case {
    std::string_view list;
    int repeatPosition;
    std::string_view packs;
  };
  // RepeatPosition is an index into the list as written, unknown packs included. In "9, 1, 2"
  // position 2 is pack 2, which repeats although only two packs are known. In "1, 2, 9" the tail
  // holds nothing but the unknown 9, so the chain ends. Negative positions and those past the end
  // don't repeat.
  const Case cases[] = {{"1, 2, 3", 1, "123232323"}, {"1, 2, 3", 0, "123123123"}, {"1, 2, 3", -1, "123"},
                        {"1, 2, 3", 3, "123"},       {"9, 1, 2", 2, "122222222"}, {"1, 2, 9", 2, "12"}};
  auto& tables = GiftBagLinkConfigManager::Instance();
  for (auto& each : cases) {
    tables.InitConfig(LinkTables(each.list, each.repeatPosition));
    std::string packs;
    // Position -1 must give no pack, and positions 0 to 8 give at most nine digits.
    for (int position = -1; position < 9; ++position)
      if (auto* pack = tables.ChainOf(1)->At(position)) packs += std::to_string(pack->Id);
    EXPECT_EQ(packs, each.packs) << each.list << " from " << each.repeatPosition;
  }
}

TEST_F(Gifts, TheChainMovesUpAfterEachPackAndEndsWithItsLast) {
  // Eight packs for seven cards: pack 4 with its 1000 stays out of sight until the first card has
  // left.
  Begin("GIFT_BAG_LINK", kLink, LinkTables("1, 2, 3, 1, 1, 1, 1, 4", -1));
  EXPECT_EQ(Counts(), "1 10 100 1 1 1 1 ");
  EXPECT_EQ(TextOf(OnCard(1, "ButtonLock/Price")), "$0.99");
  EXPECT_FALSE(OnCard(2, "RewardGroup/Item3")) << "three goods at most";
  Tap(OnCard(1, "ButtonLock"));
  EXPECT_FALSE(Shows(UINameConst::UIPopupReward));

  Tap(OnCard(0, "ButtonFree"));
  // The tap has moved the chain to index 1, so a second request for index 0 must pay nothing.
  Link().GetReward(0);
  EXPECT_EQ(Won(), 1) << "at the tap, and once";
  TakeRewards();
  EXPECT_FALSE(OnCard(1, "Button")->Active()) << "while the cards move";
  Pass(2.5);
  EXPECT_EQ(Counts(), "10 100 1 1 1 1 1000 ");

  // A cancelled payment leaves both the diamonds and the chain as they were, so the same card can
  // be bought next.
  Store().answer = PretendStore::Cancel;
  Tap(OnCard(0, "Button"));
  ReadNotice();
  EXPECT_EQ(Won(), 1);
  Store().answer = PretendStore::Pay;
  TakeCard("Button");
  EXPECT_EQ(Won(), 11);
  EXPECT_EQ(Counts(), "100 1 1 1 1 1000 ");

  // Index 7 is the eighth and last pack, pack 4. It adds 1000 to the 11 won so far, and with the
  // chain at its end the window closes and the event stops.
  Option("礼包链", "GiftBagLinkCurIndex", "7");
  TakeCard("Button");
  EXPECT_EQ(Won(), 1011);
  EXPECT_FALSE(Shows(kLink) || Link().IsRunning());
}

TEST_F(Gifts, AChainKeepsItsPlaceOverAKillAndBeginsAnewWithTheNextRun) {
  Begin("GIFT_BAG_LINK", kLink, LinkTables("1, 3, 2", -1));
  Tap(OnCard(0, "ButtonFree"));
  // The game dies before the rewards are collected. The diamond and the new place in the chain
  // must have been kept at the tap.
  Kill();
  Open(kLink);
  EXPECT_EQ(Won(), 1);
  EXPECT_EQ(Counts(), "100 10 ");
  // The new run brings other tables and starts at index 0, so the open window shows packs 3 and 1.
  Announce(Link(), "next", LinkTables("3, 1", -1));
  EXPECT_EQ(Counts(), "100 1 ");
}

TEST_F(Gifts, APaymentMovesOnlyTheChainThatSoldIt) {
  const auto tables = LinkTables("2, 3, 4, 1", -1);
  // Goes past the window and the store's dialogs, so that a payment can name whichever run it
  // likes.
  const auto deliver = [](int shopId, std::string run) {
    return StoreHooks::Instance().Deliver({Product(shopId), {.activityId = std::move(run)}});
  };
  Announce(Link(), "first", tables);
  Announce(Link(), "second", tables);
  // Pack 2 pays 10 and the free pack 3 behind it 100. The current run is the second one, and its
  // index stays 0.
  deliver(801, "first");
  EXPECT_EQ(Won(), 110) << "with the free pack behind it, which nobody can fetch any more";
  EXPECT_EQ(Link().GetCurIndex(), 0);

  // For the current run only the 10 are paid, because the player can still take pack 3 from the
  // window. The next delivery finds pack 2 passed already: it pays 10 more and leaves the index at
  // 1.
  deliver(801, "second");
  EXPECT_EQ(Won(), 120);
  deliver(801, "");
  EXPECT_EQ(Won(), 130) << "a pack that is passed is still paid for";
  EXPECT_EQ(Link().GetCurIndex(), 1);
}

TEST_F(Gifts, OneAndOneFreesItsGiftWhichOutlastsTheTimeInAnOpenWindow) {
  Begin("GIFT_BAG_SEND_ONE", kSendOne);
  // Pack 0 is the one that is sold, and pack 1 is the gift it frees.
  const int parcel = DiamondsIn(SendOne().PackAt(0)->Goods()), gift = DiamondsIn(SendOne().PackAt(1)->Goods());
  EXPECT_TRUE(Find("Root/Gift2/ButtonLock")->Active());
  Tap("Root/Gift1/Button");
  EXPECT_EQ(Won(), parcel);
  // The run ends while the reward popup is still open. The window has to stay until the gift is
  // fetched, and closes after that.
  Skip(3 * kHour);
  TakeRewards();
  EXPECT_TRUE(Find("Root/Gift1/ButtonFinish")->Active());
  Tap("Root/Gift2/ButtonFree");
  TakeRewards();
  EXPECT_EQ(Won(), parcel + gift);
  EXPECT_FALSE(Shows(kSendOne));
}

TEST_F(Gifts, OneAndOnePaidBeforeAKillArrivesWholeAndOnceAfterItsEnd) {
  Announce(SendOne(), "gone");
  // Read before the kill, while the run that sells these packs is the current one.
  const int both = DiamondsIn(SendOne().PackAt(0)->Goods()) + DiamondsIn(SendOne().PackAt(1)->Goods());
  Store().holdsReports = true;
  SendOne().GetReward(0);
  Pass(1);
  Kill();
  // The payment comes in after the new start. The further restart and the wait give a second
  // delivery the chance to show up, which would make the total more than both.
  ASSERT_TRUE(PassUntil([this] { return Won() > 0; }, 30));
  Restart();
  Pass(12);
  EXPECT_EQ(Won(), both);
  EXPECT_EQ(Store().Unconfirmed(), 0);
}

TEST_F(Gifts, ABoughtPacksGiftIsPaidAfterTheEndAlsoWhenTheNextStartNoLongerKnowsTheRun) {
  // Both rounds share one player, so each measures from its own starting sum.
  for (const bool isForgotten : {false, true}) {
    const int before = Won();
    Announce(SendOne(), isForgotten ? "forgotten" : "known");
    Open(kSendOne);
    const int parcel = DiamondsIn(SendOne().PackAt(0)->Goods()), gift = DiamondsIn(SendOne().PackAt(1)->Goods());
    Tap("Root/Gift1/Button");
    TakeRewards();
    // The parcel is paid but the gift is left behind. The red point tells of it as long as the run
    // lasts, and the popup for owed gifts takes over after the end.
    Tap("Root/CloseButton");
    EXPECT_TRUE(Entries().GetDynamicEntry("Dc_HomeGiftBagSendOne")->Find("RedPoint")->Active());
    Skip(3 * kHour);
    if (isForgotten) {
      BecomeAnotherPlayer();
      Restart();
    }
    ComeHomePastOtherPopups();
    ASSERT_TRUE(Shows(kOwed));
    Tap("Root/Button");
    // The button has paid the gift already, so asking the model for it again must add nothing.
    SendOne().GetReward(1);
    EXPECT_EQ(Won(), before + parcel + gift) << "it is fetched once";
    TakeRewards();
    ComeHomePastOtherPopups();
    EXPECT_FALSE(Shows(kOwed));
  }
}

TEST_F(Gifts, TheGiftsOfTwoRunsArePaidTogetherAndOnce) {
  // Each run sells its parcel and leaves its gift unfetched. The second run must not wipe out what
  // the first still owes.
  for (auto* run : {"first", "second"}) {
    Announce(SendOne(), run);
    SendOne().GetReward(0);
    Pass(1);
    TakeRewards();
  }
  const int both = DiamondsIn(SendOne().PackAt(0)->Goods()) + DiamondsIn(SendOne().PackAt(1)->Goods());
  Skip(3 * kHour);
  ComeHomePastOtherPopups();
  ASSERT_TRUE(Shows(kOwed));
  // One tap settles both gifts, and coming home again finds nothing more owed.
  Tap("Root/Button");
  TakeRewards();
  ComeHomePastOtherPopups();
  EXPECT_FALSE(Shows(kOwed));
  EXPECT_EQ(Won(), 2 * both);
}

TEST_F(Gifts, AFreePackThatNoPaymentHasLoosenedLapsesWithTheRun) {
  Begin("GIFT_BAG_LINK", kLink, LinkTables("1, 3, 2", -1));
  // Pack 3 is now open to the player, but pack 1 before it was free. Nothing was paid, so nothing
  // is owed after the end, and the total stays at 1.
  TakeCard("ButtonFree");
  Tap("Root/CloseButton");
  Skip(3 * kHour);
  ComeHomePastOtherPopups();
  EXPECT_FALSE(Shows(kOwed));
  EXPECT_EQ(Won(), 1);
}

TEST_F(Gifts, APaymentBringsWhatWasSoldAndNotWhatLaterTablesSay) {
  Announce(Link(), "with tables of its own", LinkTables("2, 3", -1));
  Store().holdsReports = true;
  Link().GetReward(0);
  Pass(1);
  Kill();
  // The new tables no longer hold pack 2. The payment must still bring its 10 and the 100 of pack
  // 3 behind it, as they stood at the sale.
  Announce(Link(), "next", LinkTables("4, 1", -1));
  ASSERT_TRUE(PassUntil([this] { return Won() > 0; }, 30));
  EXPECT_EQ(Won(), 110) << "with its gift";
  EXPECT_EQ(Link().GetCurIndex(), 0);
}

TEST_F(Gifts, AChainThatAnOlderSaveHasSetBackLosesNothingAndSellsNothingTwice) {
  Begin("GIFT_BAG_LINK", kLink, LinkTables("3, 2, 4, 1", -1));
  // This save is taken with the chain at index 0, before pack 3 is fetched and pack 2 is bought.
  const auto older = StorageManager::Instance().ToJson();
  TakeCard("ButtonFree");
  Store().holdsReports = true;
  Tap(OnCard(0, "Button"));
  auto& saves = StorageManager::Instance();
  // The higher version and the force flag make the old save win, which takes back the 100 diamonds
  // and the place in the chain.
  saves.OnServerProfileConfict({.json = older, .version = saves.LocalVersion() + 1000, .force = true});
  EXPECT_EQ(Won(), 0);
  Store().holdsReports = false;
  // The payment for pack 2 also makes good the free pack 3 before it: 100 + 10. The index goes
  // past both to 2, so pack 2 isn't for sale again.
  Pass(2);
  EXPECT_EQ(Won(), 110);
  EXPECT_EQ(Link().GetCurIndex(), 2);
}

// --- Three Parcels ---

TEST_F(Gifts, ThreeParcelsSellsOneOrAllOnceARun) {
  Begin("MULTIPLE_GIFT", kThree);
  const auto parcels = MultipleGiftModel::ParcelsOf(*Three().Offer());
  const int second = DiamondsIn(parcels[1]->Goods());
  Tap("Root/Gift2/Button");
  TakeRewards();
  // One parcel uses up the offer, so the window and its entry go away although two parcels are
  // unsold.
  EXPECT_EQ(Won(), second);
  ComeHomePastOtherPopups();
  EXPECT_FALSE(Shows(kThree) || OnEntry("Dc_HomeMultipleGift"));

  Announce(Three(), "next");
  Pass(1.1);
  Tap(OnEntry("Dc_HomeMultipleGift"));
  // Gift4 is all three together. The second parcel is thus won twice over the two runs, the first
  // and the third once.
  Tap("Root/Gift4/Button");
  EXPECT_EQ(Won(), 2 * second + DiamondsIn(parcels[0]->Goods()) + DiamondsIn(parcels[2]->Goods()));
  EXPECT_FALSE(Three().IsRunning());
}

TEST_F(Gifts, ThreeParcelsPaidUnderAnEarlierRunLeavesTheNewOfferOpen) {
  Begin("MULTIPLE_GIFT", kThree);
  Store().holdsReports = true;
  Tap("Root/Gift1/Button");
  // The next run begins while the payment is still on its way, so it arrives with the earlier
  // run's id.
  Announce(Three(), "next");
  Store().holdsReports = false;
  Pass(1);
  EXPECT_EQ(Won(), DiamondsIn(MultipleGiftModel::ParcelsOf(*Three().Offer())[0]->Goods()));
  EXPECT_TRUE(Three().IsRunning());
}

TEST_F(Gifts, ThreeParcelsHidesWithoutItsLevelAndWithEnvelopesButNoAlbum) {
  // Parcel 2 stands in no PackageList, but IsReady searches the whole parcel table for envelopes.
  // Level 2 names a parcel 9 that doesn't exist.
  StartEvent("MULTIPLE_GIFT", 1, 2, R"({
    "threegiftlevelconfig": [{"Id": 1, "PackageList": [1, 1, 1], "ShopId": 3904}, {"Id": 2, "PackageList": [1, 1, 9]}],
    "threegiftconfig": [{"Id": 1, "ShopId": 3901, "Contain": [101], "ContainCount": [1]},
                        {"Id": 2, "ShopId": 3902, "Contain": [916], "ContainCount": [1]}]})");
  EXPECT_FALSE(Three().IsRunning());
  StartEvent("CARD_COLLECTION");
  // Group 1 has its level and 0 falls back to the first one. Group 2 finds only two of its three
  // parcels, and group 3 has no level.
  for (auto [group, isOffered] : {std::pair("1", true), {"0", true}, {"2", false}, {"3", false}}) {
    Option("三合一礼包", "LevelThreeGift", group);
    EXPECT_EQ(Three().IsRunning(), isOffered) << group;
  }
}

// An energy is worth a fifth of a diamond; items of the board count for nothing here.
TEST_F(Gifts, TheShippedDiscountHoldsAgainstTheSingleParcelsAndAgainstTheShop) {
  StartEvent("MULTIPLE_GIFT");
  float cheapestDiamond = 1;
  for (auto* row : GlobalConfigManager::Instance().GetTableShopByType(ShopProductType::Diamond))
    cheapestDiamond = std::min(cheapestDiamond, row->Price / static_cast<float>(row->Amount));
  for (auto& level : MultipleGiftConfigManager::Instance().ThreeGiftLevelConfigList) {
    float singly = 0, inDiamonds = 0;
    for (auto* parcel : MultipleGiftModel::ParcelsOf(level)) {
      singly += Product(parcel->ShopId).Price;
      for (auto& good : parcel->Goods()) {
        if (good.id == Diamond) inDiamonds += static_cast<float>(good.count);
        if (good.id == Energy) inDiamonds += static_cast<float>(good.count) / 5;
      }
    }
    // The price before the discount: 6 at 40 percent off gives 6 * 100 / 60 = 10. It may exceed
    // neither the parcels bought singly nor their worth in diamonds at the shop's best rate.
    const float struck = Product(level.ShopId).Price * 100 / static_cast<float>(100 - level.Discount);
    EXPECT_LE(struck, singly);
    EXPECT_LE(struck, inDiamonds * cheapestDiamond);
  }
}

// --- All three ---

TEST_F(Gifts, EachOfferOpensByItselfOnceADayAndClosesAtItsEnd) {
  for (auto* event : std::initializer_list<ActivityEntityBase*>{&Link(), &SendOne(), &Three()}) {
    const auto window = event->Info().mainWindow;
    const auto entry = event->Info().entries[0].key;
    SCOPED_TRACE(window);
    // The entry's key serves as an id that differs for each event.
    Announce(*event, std::string(entry), event == &Link() ? LinkTables("2", -1) : "");
    ComeHomePastOtherPopups();
    ASSERT_TRUE(Shows(window));
    Tap("Root/CloseButton");
    // Coming home a second time on the same day must not open the window again. The entry still
    // does.
    ComeHomePastOtherPopups();
    EXPECT_FALSE(Shows(window));
    Tap(OnEntry(entry));
    ASSERT_TRUE(Shows(window));
    event->EndSoon();
    Pass(12);
    EXPECT_FALSE(Shows(window) || OnEntry(entry));
  }
}

// Uses GameTest because the fixture Gifts brings a store with it. The events are started as usual
// and must still not run.
TEST_F(GameTest, NoGiftIsOfferedOnAPhoneWithoutAStore) {
  for (const std::string type : {"GIFT_BAG_LINK", "GIFT_BAG_SEND_ONE", "MULTIPLE_GIFT"}) {
    StartEvent(type);
    EXPECT_FALSE(ActivityManager::Instance().Find("OPS_EVENT_TYPE_" + type)->IsRunning()) << type;
  }
}

}  // namespace
