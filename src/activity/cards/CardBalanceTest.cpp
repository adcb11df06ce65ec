// The shipped tables of album, daily bonus and pass together.
#include "activity/battlepass/BattlePassConfigManager.h"
#include "activity/battlepass/BattlePassEdition.h"
#include "activity/cards/CardBookFixture.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "daily/DailyBonusModel.h"
#include "economy/flights/FlyTargets.h"
#include "engine/core/Random.h"

namespace {

// Plays the card album as someone who never pays: takes cards from the daily bonus and the passes'
// normal rewards, opens packages, spends what they bring in the star store, and redeems wild
// cards.
class CardBalanceTest : public WithAlbum<GameTest> {
 protected:
  static constexpr int kRotaDays = 28;

  CardBalanceTest() { StartEvent("CARD_COLLECTION"); }

  static void GainCardsOf(const std::vector<int>& ids, const std::vector<int>& counts) {
    // Ids and counts are parallel lists. Rewards outside the range of card ids are skipped, since
    // only cards matter here.
    for (std::size_t i = 0; i < ids.size(); ++i)
      if (ids[i] >= ResourceId::CardPackageFreeLevel1 && ids[i] <= ResourceId::WildCard5) Gain(ids[i], counts[i]);
  }

  static void ClaimDailyBonus(int day) {
    auto& tables = AdConfigExtendConfigManager::Instance();
    // The first week reads rows 1 to 7, and each later week rows 8 to 14: day 8 gives 0 + 8 = 8,
    // and day 15 gives 8 again.
    auto& bonus = tables.DailyBonusList.Get((day - 1) % 7 + (day <= 7 ? 1 : 8));
    GainCardsOf(bonus.ItemId, bonus.ItemNum);
    for (auto& chest : tables.DailyBonusChestList)
      if (chest.Day == day) GainCardsOf(chest.ItemId, chest.ItemNum);
  }

  // Two full energy bars a day bring so many points, without any challenge.
  static void ClimbPass(const BattlePassEdition& edition, int daysInPass) {
    constexpr int kPointsADay = 110;
    for (auto& level : BattlePassConfigManager::Of(edition).BattlePassRewardList) {
      // Rounds up to the day on which the total is reached: 250 points give 359 / 110 = 3. Each
      // level thus pays out on one day only.
      const int dayReached = (level.ExchangeItemNum + kPointsADay - 1) / kPointsADay;
      if (dayReached == daysInPass) GainCardsOf(level.NormalRewardId, level.NormalRewardNum);
    }
  }

  static void OpenAllAndBuyTheBest() {
    auto& best = *CardBookThemeState(1).StarStoreOffers().back();
    // Opening comes before each purchase, so a package just bought is opened in the next round.
    // The loop ends when the store refuses.
    do {
      for (auto* package : Album().GetUnOpenCardPackages()) Album().OpenCardPackage(package->Id);
    } while (Album().BuyCardPackage(best));
  }

  // On the earliest book, and there on the rarest cards first.
  static void SpendWildCards() {
    for (auto book : CardBookThemeState(1).CardBookStateList()) {
      auto cards = book.CardItemStateList();
      std::ranges::reverse(cards);
      for (auto card : cards)
        if (auto* wildCard = Album().GetChangeableWildCard(card)) Album().RedeemWildCard(*wildCard, card);
      // Later books wait until this one is full.
      if (book.CollectCardItemCount() < book.MaxCardItemCount()) return;
    }
  }

  static bool HasAll(const auto& bookOrTheme) {
    return std::ranges::all_of(bookOrTheme.CardItemStateList(), &CardBookItemState::IsOwned);
  }
};

TEST_F(CardBalanceTest, TheDailyBonusPutsItsEnvelopeIntoTheStrip) {
  // One day is already claimed, so that the second is next.
  Home().dailyBonus.totalClaimDailyBonusDay = 1;
  Home().dailyBonus.alreadyClaimDailyBonusDay = 1;
  ASSERT_TRUE(DailyBonusModel::Instance().ClaimBonus(2, 1));
  Pass(1.5);
  EXPECT_EQ(FlyTargets::Instance().Of(911).get(), OnEntry(CardBookActivityModel::kPackageEntry));
  EXPECT_EQ(FlyTargets::Instance().Of(925).get(), OnEntry(CardBookActivityModel::kCollectionEntry));
  TakeRewards();
  Tap(OnEntry(CardBookActivityModel::kPackageEntry));
  EXPECT_EQ(Album().GetUnViewedCardCount(), 2);
}

TEST_F(CardBalanceTest, WhoComesDailyFillsTheFirstBookInAWeekAndTheAlbumInFourWithoutPaying) {
  // Four players for each of the 28 starting days.
  constexpr int kPlayers = 4 * kRotaDays;
  constexpr int kPassDays = 9;  // the last of the three has one more
  auto& passes = BattlePassEditions();
  for (auto& edition : passes) BattlePassConfigManager::Of(edition).InitConfig();
  // Days 0 to 8 of the rota belong to the first pass, 9 to 17 to the second, 18 to 27 to the
  // third. Day 27 gives 27 / 9 = 3, which the limit of 2 brings back to the last.
  auto passOn = [&](int day) { return &passes[static_cast<std::size_t>(std::min(day % kRotaDays / kPassDays, 2))]; };
  int firstBooks = 0, albums = 0;
  for (int player = 0; player < kPlayers; ++player) {
    // A fixed seed for each player makes the result repeatable.
    Random::Seed(static_cast<std::uint64_t>(player));
    ClearStorage(CardCollection());
    Album().AddCardPackage(CardBookModel::kGuideCardPackageId, 1, "Guide");
    for (int day = 1, daysInPass = 0; day <= kRotaDays; ++day) {
      auto* pass = passOn(player + day);  // each player begins on another day of the rota
      // Starts again at 1 when the pass changes. A player who joins in the middle also counts from
      // 1, and so has fewer days: player 5 gets three in the first pass, as day 4 falls on rota
      // day 9.
      daysInPass = pass == passOn(player + day - 1) ? daysInPass + 1 : 1;
      ClaimDailyBonus(day);
      ClimbPass(*pass, daysInPass);
      OpenAllAndBuyTheBest();
      SpendWildCards();
      // Counted after the day's wild cards are spent.
      if (day == 7) firstBooks += HasAll(CardBookCardBookState(1));
    }
    albums += HasAll(CardBookThemeState(1));
  }
  // Whole-number division makes this at least 106 of 112.
  EXPECT_GE(firstBooks, kPlayers * 95 / 100);
  EXPECT_GE(albums, kPlayers * 95 / 100);
}

}  // namespace
