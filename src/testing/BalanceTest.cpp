/*
 * Lets a DiligentPlayer play until the village owns all its repairs, then judges the diary kept
 * for each level. Idle time and leftover coins are limited level by level, while income is
 * compared over groups of levels that Sum adds up.
 */
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "economy/level/ExperenceModel.h"
#include "testing/DiligentPlayer.h"
#include "testing/GameTest.h"
#include "ui/UIManager.h"

namespace {

// Adds up what can be added; idleSeconds and coinsAtEnd are left out, as they are checked per
// level.
DiligentPlayer::Page Sum(DiligentPlayer& player, int firstLevel, int lastLevel) {
  DiligentPlayer::Page sum;
  for (int level = firstLevel; level <= lastLevel; ++level) {
    auto& page = player.diary[level];
    sum.orders += page.orders;
    sum.coins += page.coins;
    sum.energy += page.energy;
    sum.repairs += page.repairs;
    sum.seconds += page.seconds;
    sum.breaks += page.breaks;
  }
  return sum;
}

// The curve is in the test's report: build/tests --gtest_filter='*Diligent*' --gtest_output=json
TEST_F(GameTest, ADiligentPlayerIsKeptBusyUntilTheVillageIsRestored) {
  UIManager::Instance().ClearAllWindows();
  auto& village = DecoManager::Instance();
  auto& repairs = DecorationConfigManager::Instance().NodesList;
  const int dearest = std::ranges::max_element(repairs, {}, &Decoration::Nodes::Price)->Price;
  DiligentPlayer player;
  // The cap on moves ends a game that is stuck, and the ASSERT_EQ below then fails.
  for (int move = 0; move < 80'000 && village.GetOwnedNodeNum() < std::ssize(repairs); ++move) player.Move();
  RecordProperty("curve", player.Curve());
  SCOPED_TRACE(player.Curve());
  ASSERT_EQ(village.GetOwnedNodeNum(), std::ssize(repairs));
  constexpr int kOrdersGrowTo = 20;
  // The level being played is unfinished, so it doesn't count.
  const int last = std::min(ExperenceModel::Instance().GetLevel() - 1, kOrdersGrowTo);

  for (auto& [level, page] : player.diary) {
    EXPECT_LE(page.idleSeconds, 60) << "orders dry up on level " << level;
    EXPECT_LT(page.coinsAtEnd, dearest + dearest / 4) << "coins pile up on level " << level;
  }
  // With last at 10 the parts are 1 to 4, 5 to 8 and 9 to 10. A single level left over, as with 9,
  // is not judged.
  for (int first = 1, worthBefore = 0; first < last; first += 4) {
    const auto part = Sum(player, first, std::min(first + 3, last));
    // Whole-number division: the average order has to gain at least a full coin from part to part.
    EXPECT_GT(part.coins / part.orders, worthBefore) << "from level " << first;
    worthBefore = part.coins / part.orders;
    // Allows 2.2 to 4.6 coins for each energy.
    EXPECT_NEAR(1.0 * part.coins / part.energy, 3.4, 1.2) << "coins for energy from level " << first;
  }
  const auto firstVisit = Sum(player, 1, 7);
  EXPECT_EQ(firstVisit.breaks, 0) << "the energy of the first visit";
  EXPECT_GT(firstVisit.seconds, 30 * 60);
}

}  // namespace
