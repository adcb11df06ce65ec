#include <filesystem>
#include <iostream>

#include "testing/Month.h"
#include "testing/OnlineTest.h"

namespace {

class MonthTest : public OnlineTest {
 protected:
  MonthTest() : OnlineTest(Newcomer) {
    std::filesystem::copy(SOURCE_FOLDER "/../server/staff", server.Folder(), std::filesystem::copy_options::recursive);
  }

  // On every day the player is left in peace, and sees what to work for.
  void Play(const Month::Habits& habits, int days) {
    month.emplace(*this, server, habits);
    while (std::ssize(month->Days()) < days) month->PlayADay();
    SCOPED_TRACE(month->Table());
    int rows = 0, longRows = 0;
    for (auto& day : month->Days()) {
      EXPECT_GT(day.orders, 3);
      EXPECT_LT(day.movesWithoutOrder, day.moves / 20);
      rows += static_cast<int>(day.rows.size());
      longRows += static_cast<int>(std::ranges::count_if(day.rows, [](auto& row) { return row.size() > 3; }));
    }
    EXPECT_LE(longRows, rows / 10);
  }

  // Minutes long; docs/design.md tells how to start it.
  void PlayAMonth(Month::Habits habits) {
    if (auto* seed = std::getenv("MONTH_SEED")) habits.seed = static_cast<unsigned>(std::atoi(seed));
    if (auto* day = std::getenv("MONTH_FIRST_DAY")) habits.firstDay = std::atoi(day);
    if (auto* folder = std::getenv("MONTH_PICTURES")) habits.pictures = folder;
    Play(habits, 28);
    std::cout << month->Table();
  }

  // The best of its runs, or 0.
  int PercentOf(std::string_view type) const {
    int percent = 0;
    for (auto& run : month->Runs())
      if (run.type == type) percent = std::max(percent, run.percent);
    return percent;
  }

  void ExpectAlbumAndPassesFinished() const {
    for (auto* type : {"CARD_COLLECTION", "BATTLE_PASS", "BATTLE_PASS_II", "BATTLE_PASS_III"})
      EXPECT_GE(PercentOf(type), 100) << type;
  }

  // Luck moves a single event by a fifth, so the balance is judged by all of them.
  int MeanPercentOfOtherEvents() const {
    int sum = 0, count = 0;
    for (auto& run : month->Runs()) {
      if (run.type == "CARD_COLLECTION" || run.type.starts_with("BATTLE_PASS")) continue;
      sum += std::min(run.percent, 100);
      ++count;
    }
    return sum / std::max(count, 1);
  }

  std::optional<Month> month;
};

TEST_F(MonthTest, ANewcomerGetsIntoBothLanesThePassAndTheAlbumInHisFirstDays) {
  auto habits = Month::Usual();
  habits.firstDay = 12;
  Play(habits, 3);
  for (auto* type : {"BUTTERFLY_WORKSHOP", "FISHPOND_CLEANUP", "BATTLE_PASS_II", "CARD_COLLECTION"})
    EXPECT_GE(PercentOf(type), 15) << type << "\n" << month->Table();
}

TEST_F(MonthTest, DISABLED_AUsualPlayerFinishesAlbumAndPassesAndMostOfTheRest) {
  PlayAMonth(Month::Usual());
  ExpectAlbumAndPassesFinished();
  EXPECT_NEAR(MeanPercentOfOtherEvents(), 82, 10);
}

TEST_F(MonthTest, DISABLED_AKeenPlayerFinishesNearlyEverything) {
  PlayAMonth(Month::Keen());
  ExpectAlbumAndPassesFinished();
  EXPECT_GE(MeanPercentOfOtherEvents(), 93);
}

}  // namespace
