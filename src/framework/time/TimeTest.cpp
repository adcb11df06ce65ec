/*
 * Checks moments, durations, countdowns and cooling times against a clock that the tests set
 * themselves. The fixture puts the zone, the UTC time and the server's time at one fixed evening,
 * and each test reads or moves the clock from there. Expected moments are written in UTC through
 * At, so a result that follows the local day shows up as a shift of two hours.
 */
#include <gtest/gtest.h>

#include "app/CoolingTimeManager.h"
#include "engine/scene/Engine.h"
#include "framework/AppServices.h"
#include "framework/time/TimeUtils.h"
#include "library/helpers/CommonUtils.h"

namespace {

// A summer evening in Berlin, where the clock stands two hours ahead of UTC, and stood one ahead in 1970.
struct TimeTest : testing::Test {
  TimeTest() {
    Clock::SetZone("Europe/Berlin");
    Clock::SetUtcMs(evening);
    Clock::SetServerMs(evening);
  }
  // The zone is shared by the whole program, so it is put back for the tests that follow.
  ~TimeTest() override {
    Clock::SetZone("UTC");
    Engine::Shutdown();
  }
  static std::int64_t At(int day, int hour, int minute = 0) {
    return Clock::FromUtc({.year = 2024, .month = 7, .day = day, .hour = hour, .minute = minute});
  }
  const std::int64_t evening = At(10, 21, 30);  // 23:30 in Berlin
};

TEST_F(TimeTest, StampsAreUtcAndOnlyTodayIsLocal) {
  for (auto now : {CommonUtils::GetTimeStamp(), CommonUtils::GetCurTime()}) EXPECT_EQ(now, evening);
  EXPECT_EQ(CommonUtils::ConvertFromUnixTimestamp(evening).hour, 23);
  EXPECT_EQ(CommonUtils::ConvertDateTimeToTimeStamp(CommonUtils::ConvertFromUnixTimestamp(evening)), evening);

  // Midnight in Berlin is 22:00 UTC. So 21:59 UTC on the 9th is still yesterday, 22:00 already
  // begins today, and today ends at 22:00 on the 10th.
  EXPECT_FALSE(CommonUtils::IsSameDayWithToday(At(9, 21, 59)));
  EXPECT_TRUE(CommonUtils::IsSameDayWithToday(At(9, 22)));
  EXPECT_TRUE(CommonUtils::IsSameDayWithToday(At(10, 21, 59)));
  EXPECT_FALSE(CommonUtils::IsSameDayWithToday(At(10, 22)));

  // Here days are cut at midnight UTC, unlike above: an offset of 0 is the start of the 10th and
  // -1 that of the 9th.
  EXPECT_EQ(CommonUtils::GetTomorrow(0), At(10, 0));
  EXPECT_EQ(CommonUtils::GetTomorrow(-1), At(9, 0));
  // 23:00 UTC on the 9th is already the 10th in Berlin, yet one day on is the 10th: the day is
  // counted in UTC, and the 5 is the hour.
  EXPECT_EQ(CommonUtils::GetTomorrow(At(9, 23), 1, 5), At(10, 5));
  EXPECT_EQ(CommonUtils::GetTomorrowTimestamp(At(9, 0)), At(10, 0) / 1000);
  EXPECT_EQ(TimeUtils::GetDateByTimeStamp(static_cast<std::uint64_t>(evening)), "2024-07-10  23:30:00");
  EXPECT_EQ(TimeUtils::GetDateTimeString(Clock::Utc(evening)), "2024-07-10  23:30:00");
}

TEST_F(TimeTest, DurationsAsTexts) {
  // The rows stand at the edges where a text changes its form. 88140 is a day and 29 minutes,
  // 88200 a day and 30: from the half hour on, the short form rounds up to "1d 1h", while the
  // display waits for the full hour at 90000.
  struct {
    std::int64_t seconds;
    std::string_view display, shortForm, full, unit, two, localised;
  } cases[] = {
      {0, "00:00", "00:00:00", "00:00:00", "0m", "00:00", ""},
      {59, "00:59", "00:00:59", "00:00:59", "0m", "00:59", "59s"},
      {3600, "01:00:00", "01:00:00", "01:00:00", "1h", "01:00", "1h"},
      {3725, "01:02:05", "01:02:05", "01:02:05", "1h", "01:02", "1h2m"},
      {86400, "1d", "1d", "1d 00:00", "1d", "01:00", "1d"},
      {88140, "1d", "1d", "1d 00:29", "1d", "01:00", "1d"},
      {88200, "1d", "1d 1h", "1d 00:30", "1d", "01:00", "1d"},
      {90000, "1d 01h", "1d 1h", "1d 01:00", "1d", "01:01", "1d1h"},
  };
  // Stands in for the translations by giving the last letter of the key, so "UI_common_time_h"
  // becomes "h".
  AppServices::Instance().getLocalizedString = [](std::string_view key) {
    return std::string(key.substr(key.size() - 1));
  };
  for (auto& [seconds, display, shortForm, full, unit, two, localised] : cases) {
    const auto count = static_cast<int>(seconds);
    EXPECT_EQ(CommonUtils::DisplayTimeStr(count), display);
    // The extra 999 ms must not carry into the next second.
    EXPECT_EQ(CommonUtils::FormatLongToTimeStr(seconds * 1000 + 999), shortForm);
    EXPECT_EQ(CommonUtils::FormatLongToTimeStr(seconds * 1000, true), full);
    EXPECT_EQ(TimeUtils::GetTimeString(count, true), unit);
    EXPECT_EQ(TimeUtils::GetTimeString(count, false), two);
    EXPECT_EQ(TimeUtils::GetTimeString(count), localised);
  }
  AppServices::Instance().getLocalizedString = nullptr;
  EXPECT_EQ(CommonUtils::FormatLongToTimeStr(-5), "00:00:00");
  EXPECT_EQ(TimeUtils::GetTimeMinutesString(3700), "61:40");
  // 90061 is 86400 + 3600 + 60 + 1, one of each unit, so a mixed-up unit would show in the hours,
  // which are 24 + 1.
  EXPECT_EQ(TimeSpanExtensions::GetTimeStringByHourMinSec(90061), "25:01:01");
  EXPECT_EQ(TimeSpanExtensions::GetTimeStringBy_DHMS(90061), "1D:01:01:01");
  EXPECT_EQ(TimeSpanExtensions::GetDateTimeString(0), "1970/1/1 00:00:00");
}

TEST_F(TimeTest, ACountdownEndsWithTheServersSecond) {
  bool ended = false;
  EXPECT_EQ(CommonUtils::CountDown(evening / 1000 + 1, ended, "over"), "00:01");
  EXPECT_FALSE(ended);
  EXPECT_EQ(CommonUtils::CountDown(evening / 1000, ended, "over"), "over");
  EXPECT_TRUE(ended);
}

TEST_F(TimeTest, ADailyThingCoolsUntilMidnightOnThePlayersClock) {
  using enum CoolingTimeManager::CDType;
  auto& cooling = CoolingTimeManager::Instance();
  // Sets the clock before it asks, so each check names its own moment.
  auto cools = [&](auto type, std::int64_t now) {
    Clock::SetUtcMs(now);
    return cooling.IsCooling(type, "race");
  };
  EXPECT_FALSE(cools(OtherDay, evening));
  // Started at 23:59 in Berlin, it still cools 30 seconds later and is free at 22:00 UTC, the
  // local midnight.
  cooling.UpdateCoolTime(OtherDay, "race", At(10, 21, 59));
  EXPECT_TRUE(cools(OtherDay, At(10, 21, 59) + 30'000));
  EXPECT_FALSE(cools(OtherDay, At(10, 22)));
  // This type lasts a given number of milliseconds instead; the last one still cools, and the end
  // itself doesn't.
  cooling.UpdateCoolTime(LossTime, "race", evening, 60'000);
  EXPECT_TRUE(cools(LossTime, evening + 59'999));
  EXPECT_FALSE(cools(LossTime, evening + 60'000));
  cooling.RemoveCooling(LossTime, "race");
  EXPECT_FALSE(cools(LossTime, evening));
  cooling.ClearCoolTime();
}

}  // namespace
