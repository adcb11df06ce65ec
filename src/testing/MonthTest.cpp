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

  // On every day the player is left in peace, and sees what to work for, in the first hour for three villagers with a
  // wish of his own each. What is new to him comes bit by bit; only what he has reached in the evening may meet what
  // begins in the morning.
  void Play(const Month::Habits& habits, int days) {
    constexpr std::size_t kMostWindows = 3;
    constexpr int kFirstDays = 3, kMinutesBetweenNews = 2, kMostMeetings = 1;
    month.emplace(*this, server, habits);
    while (std::ssize(month->Days()) < days) month->PlayADay();
    SCOPED_TRACE(month->Table());
    EXPECT_GT(month->InTheFirstHour().withThreeOrders, month->InTheFirstHour().moves * 2 / 3);
    EXPECT_LE(month->InTheFirstHour().withTwins, month->InTheFirstHour().moves / 20);  // chance brings some
    int meetings = 0;
    for (int number = 1, newsAt = -kMinutesBetweenNews; auto& day : month->Days()) {
      EXPECT_GT(day.orders, 2);
      EXPECT_LE(day.movesWithoutOrder, day.moves / 50);
      for (auto& row : day.rows) EXPECT_LE(row.size(), kMostWindows);
      for (auto& novelty : day.news) {
        if (number <= kFirstDays && novelty.minute - newsAt < kMinutesBetweenNews) ++meetings;
        newsAt = novelty.minute;
      }
      ++number;
    }
    EXPECT_LE(meetings, kMostMeetings);
  }

  // Minutes long; the README tells how to start it.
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
      if (run.type == type) percent = std::max(percent, run.Percent());
    return percent;
  }

  // Of the runs that he could play from their first day to the last. No album ends within his month, and one unlucky
  // order can end Express Order and Bottle Post.
  void ExpectFinished(std::string_view type) const {
    for (auto& run : month->Runs()) {
      if (!run.isWhole || !run.type.starts_with(type) || run.type.starts_with("LIMIT_")) continue;
      EXPECT_GE(run.Percent(), 100) << run.type << " from day " << run.firstDay;
    }
  }

  // Luck moves a single run by a third, and an only order is all or nothing. What goes on beyond the last prize doesn't
  // count.
  void ExpectFourFifthsOfTheRest() const {
    int sum = 0, count = 0;
    for (auto& run : month->Runs()) {
      if (!run.isWhole || run.type.starts_with("BATTLE_PASS")) continue;
      if (run.need > 1) {
        EXPECT_GE(run.Percent(), 50) << run.type << " from day " << run.firstDay;
      }
      sum += std::min(run.Percent(), 100);
      ++count;
    }
    EXPECT_NEAR(sum / count, 89, 9);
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
  EXPECT_GE(PercentOf("CARD_COLLECTION"), 100);
  ExpectFinished("BATTLE_PASS");
  ExpectFourFifthsOfTheRest();
  constexpr std::size_t kThreeWeeks = 21;
  EXPECT_GT(month->Days()[kThreeWeeks].repairsLeft, 0) << "his coins still buy something in the fourth week";
}

TEST_F(MonthTest, DISABLED_AKeenPlayerFinishesEverything) {
  PlayAMonth(Month::Keen());
  EXPECT_GE(PercentOf("CARD_COLLECTION"), 100);
  ExpectFinished("");
}

}  // namespace
