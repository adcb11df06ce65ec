// The rules of the album, without its windows.
#include "activity/cards/CardBookFixture.h"
#include "activity/cards/CardDraw.h"
#include "engine/core/Random.h"
#include "testing/TestServer.h"

namespace {

using Ids = std::vector<int>;

// Two themes of one book each. Package 1 holds two cards of level 1 and one of level 2; 4 and 5 hold one of level 1.
constexpr auto kSmallAlbum = R"({
  "cardcollectiontheme": [{"Id": 1, "CardBooks": [1], "CardPackages": [1, 4, 5], "Level5SameWeight": 1},
                          {"Id": 2, "CardBooks": [2], "CardPackages": [2]}],
  "cardcollectioncardbook": [{"Id": 1, "ThemeId": 1, "Cards": [11, 12, 13, 14]}, {"Id": 2, "ThemeId": 2, "Cards": [21]}],
  "cardcollectioncarditem": [{"Id": 11, "Level": 1, "StarValue": 3, "FreeWeight1": 3, "PayWeight2": 1},
                             {"Id": 12, "Level": 1, "StarValue": 5, "FreeWeight1": 1, "PayWeight1": 1},
                             {"Id": 13, "Level": 1, "FreeWeight2": 1},
                             {"Id": 14, "Level": 2, "StarValue": 1, "FreeWeight1": 1},
                             {"Id": 21, "Level": 1, "StarValue": 2}],
  "cardcollectioncardpackage": [{"Id": 1, "ThemeId": 1, "Level": 1, "WeightType": 1, "ItemList": [2, 1, 1]},
                                {"Id": 2, "ThemeId": 2, "Level": 1, "WeightType": 1, "ItemList": [1, 2, 1]},
                                {"Id": 3, "ThemeId": 1, "Level": 3, "WeightType": 1, "ItemList": [3]},
                                {"Id": 4, "ThemeId": 1, "Level": 4, "WeightType": 1, "ItemList": [1]},
                                {"Id": 5, "ThemeId": 1, "Level": 5, "WeightType": 1, "ItemList": [1]},
                                {"Id": 6, "ThemeId": 1, "Level": 1, "WeightType": 2, "ItemList": [1]},
                                {"Id": 999999, "Level": 1, "WeightType": 1, "ItemList": [1]}],
  "cardcollectioncardpackageitem": [{"Id": 1, "Weight": [1]}, {"Id": 2, "Weight": [0, 1]}, {"Id": 3, "Weight": [1, 4]}],
  "cardcollectionwildcard": [], "cardcollectioncardpackageexchange": [{"Id": 912, "RewardId": [101], "RewardNum": [7]}]})";

// Tests that call UseSmallAlbum rely on the ids, weights and star values of kSmallAlbum, and call
// it before they start an event or hand out cards. The others use the tables that are already
// loaded.
class CardBookTest : public WithAlbum<GameTest> {
 protected:
  static void UseSmallAlbum() { CardBookConfigManager::Instance().InitConfig(kSmallAlbum); }
  // Opens one waiting package and returns its card ids in the order of showing. With none waiting,
  // value() throws and the test fails there.
  static Ids Open(int package) {
    Ids cards;
    // Kept in a variable so that the cards outlive the loop's head; looping over value() of a
    // temporary could leave them dangling.
    const auto opened = Album().OpenCardPackage(package);
    for (auto& card : opened.value().cards) cards.push_back(card.state.Id());
    return cards;
  }
  // Gains two at once, so the amount must be doubled as well: with a row that pays 7, the balance
  // has to rise by 14. Only the first reward of the row is compared.
  void ExpectExchange(int resource) {
    auto& row = CardTables().CardPackageResourceExchange.Get(resource);
    const int before = Has(row.RewardId[0]);
    Gain(resource, 2);
    EXPECT_EQ(Has(row.RewardId[0]), before + 2 * row.RewardNum[0]) << resource;
  }
};

// The same ten resources are gained twice, before and after the event starts. The first time each
// turns into its reward at once, the second time each adds a waiting package and the energy stays
// as it was.
TEST_F(CardBookTest, EveryEnvelopeIsExchangedWhileNoAlbumIsOpenAndKeptWhileOneIs) {
  for (int resource = 911; resource <= 920; ++resource) ExpectExchange(resource);
  EXPECT_EQ(Waiting(), Ids{});

  StartEvent("CARD_COLLECTION");
  const int energy = Has(Energy);
  for (int resource = 911; resource <= 920; ++resource) {
    // Calls AddRes itself to set the reason, which has to turn up below as the package's source.
    UserData::Instance().AddRes(resource, 1, ItemChangeReason::LevelUp);
    auto& package = *Album().GetUnOpenCardPackages().back();
    // Levels run from 1 to 5 twice: 911 gives 1, 915 gives 5, and 916 starts again at 1, now with
    // the Pay weights.
    EXPECT_EQ(package.Level, (resource - 911) % 5 + 1);
    EXPECT_EQ(package.WeightType == CardPackageWeightType::Pay, resource >= 916);
  }
  EXPECT_EQ(Waiting().size(), 10u);
  EXPECT_EQ(CardCollection().unOpenPackageList[0]->source(), "LevelUp");
  EXPECT_EQ(Has(Energy), energy);
}

TEST_F(CardBookTest, AFullAlbumTurnsEnvelopesAndBlankCardsIntoEnergyAlsoThoseThatWaited) {
  StartEvent("CARD_COLLECTION");
  // These come while cards are still missing, so they are kept: one package 103 and three wild
  // cards.
  Gain(913, 1);
  Gain(923, 3);
  CollectAll();
  EXPECT_FALSE(Album().ExchangeCardPackage(103)) << "the album's prize is still due";
  while (Album().CollectNextReward()) continue;
  // With all rewards collected, whatever is gained now is exchanged on arrival. The package that
  // came earlier isn't touched by that and still waits.
  for (auto& row : CardTables().CardPackageResourceExchange) ExpectExchange(row.Id);
  EXPECT_EQ(Waiting(), Ids{103});

  // Read again, because the loop above has paid out rewards. One call exchanges all three held
  // wild cards, and the next finds none and returns false.
  int energy = Has(Energy);
  EXPECT_TRUE(Album().ExchangeHeldWildCards());
  EXPECT_FALSE(Album().ExchangeHeldWildCards());
  EXPECT_EQ(Has(Energy), energy + 3 * CardTables().CardPackageResourceExchange.Get(923).RewardNum[0]);

  energy = Has(Energy);
  EXPECT_TRUE(Album().ExchangeCardPackage(103));
  EXPECT_FALSE(Album().ExchangeCardPackage(103));
  EXPECT_EQ(Has(Energy), energy + CardTables().CardPackageResourceExchange.Get(913).RewardNum[0]);
  EXPECT_EQ(Waiting(), Ids{});
}

TEST_F(CardBookTest, AnEnvelopeThatTheThemeLacksIsExchangedAndThoseOfOtherThemesWaitUnseen) {
  UseSmallAlbum();
  StartEvent("CARD_COLLECTION");
  const int diamonds = Has(Diamond);
  // Three times the reward of 7 makes the 21 diamonds expected below.
  Gain(912, 3);
  Gain(913, 1);  // has no exchange either
  Album().AddCardPackage(2, 1, "Debug");
  EXPECT_EQ(Has(Diamond), diamonds + 21);
  EXPECT_EQ(Waiting(), Ids{2});
  EXPECT_TRUE(Album().GetUnOpenCardPackages().empty());
}

// Compares the share of each card over many draws with the share that its weights promise.
TEST_F(CardBookTest, TheDrawFollowsTheWeightsOfLevelPackageAndTime) {
  UseSmallAlbum();
  // A fixed seed gives the same draws in each run, so the test can't fail by chance now and then.
  Random::Seed(1);
  struct Case {
    int package;
    bool isLate;
    std::array<double, 4> shares;  // of the cards 11 to 14
  };
  // Package 4 weighs cards 11 and 12 as 3 to 1, and once late only card 13 has a weight. Package 6
  // goes by the Pay weights, which name one card each time. Package 5 gives the three cards of
  // level 1 equal chances. Package 3 picks level 1 in 1 of 5 draws, so 0.2 * 0.75 = 0.15 for card
  // 11, 0.05 for card 12, and 0.8 for card 14.
  for (auto [package, isLate, shares] :
       {Case{4, false, {0.75, 0.25, 0, 0}}, Case{4, true, {0, 0, 1, 0}}, Case{6, false, {0, 1, 0, 0}},
        Case{6, true, {1, 0, 0, 0}}, Case{5, false, {0.333, 0.333, 0.333, 0}}, Case{3, false, {0.15, 0.05, 0, 0.8}}}) {
    const CardDraw draw{CardTables().CardPackage.Get(package), CardBookThemeState(1), isLate};
    // Over 2000 draws the standard deviation of a share is at most about 0.011, so the tolerance
    // of 0.035 leaves room for three of them.
    constexpr int kDraws = 2000;
    std::map<int, int> counts;
    // The packages of these cases have a single item, so the first card is the whole draw.
    for (int i = 0; i < kDraws; ++i) ++counts[draw.Draw().at(0).Id()];
    for (std::size_t i = 0; i < shares.size(); ++i)
      EXPECT_NEAR(counts[11 + static_cast<int>(i)] / double{kDraws}, shares[i], 0.035) << package << ", card " << i;
  }
}

TEST_F(CardBookTest, AnEnvelopeRepeatsNoCardUnlessItMustAndShowsItsFirstItemLast) {
  UseSmallAlbum();
  Album().AddCardPackage(1, 20, "Debug");
  for (int i = 0; i < 20; ++i) {
    const auto cards = Open(1);
    // The first item has level 2, where 14 is the only card, and it is shown last. The other two
    // items have level 1: 13 has no first Free weight and a drawn card weighs nothing, so they
    // must give 11 and 12, in either order.
    EXPECT_TRUE(cards == (Ids{11, 12, 14}) || cards == (Ids{12, 11, 14}));
  }
  EXPECT_EQ(Copies(14), 20);
  EXPECT_EQ(CardCollection().collectedCards[14]->getTime.size(), 20u);
  EXPECT_FALSE(Album().OpenCardPackage(1));

  Album().AddCardPackage(2, 1, "Debug");  // its theme has one card of level 1, and none of level 2
  const auto opened = Album().OpenCardPackage(2).value();
  // Of three items the one of level 2 finds no card and is left out. Both others end at card 21,
  // though it is already drawn the second time.
  ASSERT_EQ(opened.cards.size(), 2u);
  EXPECT_TRUE(opened.cards[0].isNew);
  EXPECT_FALSE(opened.cards[1].isNew);
  EXPECT_EQ(Copies(21), 2);
}

TEST_F(CardBookTest, TheNewestEnvelopeOpensFirstWithTheWeightsOfWhenItCame) {
  UseSmallAlbum();
  StartEvent("CARD_COLLECTION", 30, 72, RunOfTheme(1, 24));
  // The run changes weights after 24 hours, which are 86,400,000 ms. A package from exactly that
  // moment still takes the first weights, and one from a millisecond later the second.
  const auto lastEarly = static_cast<std::uint64_t>(CardEvent().CurrentRun().startTime + 86'400'000);
  Album().AddCardPackage(6, 2, "Debug");
  CardCollection().unOpenPackageList[0]->getTime = lastEarly;
  CardCollection().unOpenPackageList[1]->getTime = lastEarly + 1;
  // The later package opens first and draws 11, the only card with a second Pay weight. The
  // earlier one draws 12, the only card with a first.
  EXPECT_EQ(Open(6), Ids{11});
  EXPECT_EQ(Open(6), Ids{12});
}

TEST_F(CardBookTest, StarsArePaidLooseFirstThenWithTheBestSpareCopiesAndChangeComesBack) {
  UseSmallAlbum();
  struct Case {
    int loose, cost;
    bool isPaid;
    int looseAfter;
    Ids copiesAfter;  // of 12 (5 stars, four copies), 11 (3 stars, two) and, in the second theme, 21 (2 stars, three)
  };
  // A cost of 13 takes two copies of 12 and one of 11, 10 + 3. A cost of 12 takes three copies of
  // 12, and 3 of the 15 stars come back loose. A cost of 19 takes 15 + 3 + 2 and returns 1. A cost
  // of 23 is beyond the 22 stars and changes nothing, until one loose star makes it just enough.
  for (auto& each : {Case{0, 13, true, 0, {2, 1, 3}}, Case{0, 12, true, 3, {1, 2, 3}}, Case{0, 19, true, 1, {1, 1, 2}},
                     Case{0, 23, false, 0, {4, 2, 3}}, Case{9, 4, true, 5, {4, 2, 3}}, Case{2, 7, true, 0, {3, 2, 3}},
                     Case{1, 23, true, 0, {1, 1, 1}}, Case{0, 0, true, 0, {4, 2, 3}}}) {
    // Each case has to start from the same copies, as a payment uses them up.
    ClearStorage(CardCollection());
    // With one copy of each card held back, the spare ones are worth 3 * 5 + 1 * 3 + 2 * 2 = 22
    // stars.
    Collect(12, 4);
    Collect(11, 2);
    Collect(21, 3);
    Collect(13, 5);  // worth nothing
    Album().CollectStar(each.loose);
    EXPECT_EQ(Album().GetTotalStarCount(), 22 + each.loose);
    EXPECT_EQ(Album().TryCostStar(each.cost), each.isPaid) << each.cost;
    EXPECT_EQ(CardCollection().starCount(), each.looseAfter) << each.cost;
    EXPECT_EQ((Ids{Copies(12), Copies(11), Copies(21)}), each.copiesAfter) << each.cost;
    // Copies without a star value are never used to pay, not even when all the others go.
    EXPECT_EQ(Copies(13), 5);
  }
}

TEST_F(CardBookTest, TheLowestBlankCardThatFitsPaysAndOnlyForAMissingCard) {
  const CardBookItemState twoStars(105), fourStars(108), fiveStars(109);
  ExpectExchange(925);  // no server will ever bring an album
  const TestServer server;
  Restart();
  // Unlike the gain above, these are kept, though no album is open yet.
  Gain(924, 2);  // while no album is open
  Gain(923, 1);
  auto& lowest = *Album().GetChangeableWildCard(twoStars);
  EXPECT_EQ(lowest.Id, 103);
  EXPECT_EQ(Album().GetChangeableWildCard(fourStars)->Id, 104);
  // The wild card 925 was exchanged at the start, and neither 103 nor 104 reaches this card's
  // level.
  EXPECT_EQ(Album().GetChangeableWildCard(fiveStars), nullptr);

  EXPECT_TRUE(Album().RedeemWildCard(lowest, twoStars));
  EXPECT_FALSE(Album().RedeemWildCard(lowest, CardBookItemState(101))) << "it is spent";
  // With 103 spent, the lowest that fits is 104. The refusal must not use one up, so both are
  // still there below.
  auto& next = *Album().GetChangeableWildCard(twoStars);
  EXPECT_FALSE(Album().RedeemWildCard(next, twoStars)) << "the card is there";
  EXPECT_EQ(Album().GetWildCardCount(104), 2);
  EXPECT_EQ((Ids{Copies(105), Copies(101)}), (Ids{1, 0}));
}

TEST_F(CardBookTest, ANewRunDropsTheTutorialsEnvelopeAndOnlyTheFirstEverTakesSpareCardsOfOtherThemes) {
  UseSmallAlbum();
  Collect(11, 3);
  Collect(21, 3);
  StartEvent("CARD_COLLECTION", 24, 1);
  // Card 21 belongs to the theme that isn't in use and falls back to a single copy; card 11 of the
  // current theme keeps all three.
  EXPECT_EQ((Ids{Copies(11), Copies(21)}), (Ids{3, 1}));
  Album().AddCardPackage(CardBookModel::kGuideCardPackageId, 2, "Guide");
  Album().AddCardPackage(1, 1, "Debug");
  // Taken now, since the model will speak of the next run once that starts.
  const auto first = CardEvent().ActivityId();

  Skip(2 * kHour);
  EXPECT_FALSE(Album().ThemeInUse());
  StartEvent("CARD_COLLECTION", 0.5, 72, RunOfTheme(2));
  EXPECT_EQ(Album().ThemeInUse(), CardBookThemeState(2));
  // Both kinds of package were waiting before the new run, and only the guide's are gone.
  EXPECT_EQ(Waiting(), Ids{1});
  // Card 11 is now the one of another theme, yet it keeps its spare copies, as this isn't the
  // first run.
  EXPECT_EQ(Copies(11), 3);
  EXPECT_EQ(CardCollection().openThemeList(), (Ids{1, 2}));
  EXPECT_EQ(Home().cardCollectionActivity[first]->themeId(), 1);
}

TEST_F(CardBookTest, ARunWithoutAThemeOfTheGameNeverOpens) {
  // One config names a theme that has no row in the tables, the other has no theme row at all.
  for (auto& config : {RunOfTheme(7), std::string(R"({"cardcollectionthemeconfig": []})")}) {
    Skip(1);
    StartEvent("CARD_COLLECTION", 24, 72, config);
    Pass(1.1);
    Gain(911, 1);
    EXPECT_EQ(CardEvent().GetPhase(), Phase::Closed);
    EXPECT_EQ(Waiting(), Ids{});
  }
}

}  // namespace
