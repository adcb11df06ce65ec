/*
 * Turns moments and durations into texts by whole-number division. Dates are first split into
 * calendar fields, in local time for TimeUtils and in UTC for TimeSpanExtensions. The two
 * GetTimeString forms share Parts, which picks the units, while the TimeSpanExtensions durations
 * share Split, which hands all units to a numbered format.
 */
#include "framework/time/TimeUtils.h"

#include "framework/AppServices.h"

namespace TimeUtils {

std::uint64_t GetTimeStampMilliseconds() { return static_cast<std::uint64_t>(Clock::UtcMs()); }
std::uint64_t GetTimeStamp() { return GetTimeStampMilliseconds() / 1000; }

std::string GetDateTimeString(const CalendarTime& utc) {
  return GetDateByTimeStamp(static_cast<std::uint64_t>(Clock::FromUtc(utc)));
}
std::string GetDateByTimeStamp(std::uint64_t ms) {
  const auto t = Clock::Local(static_cast<std::int64_t>(ms));
  return Format("{0:D4}-{1:D2}-{2:D2}  {3:D2}:{4:D2}:{5:D2}", {t.year, t.month, t.day, t.hour, t.minute, t.second});
}

// The minutes aren't wrapped into hours: 3700 gives 61 and 40.
std::string GetTimeMinutesString(int seconds) { return Format("{0:D2}:{1:D2}", {seconds / 60, seconds % 60}); }

namespace {
// A duration's largest unit, with the next smaller one from minutes on.
struct Parts {
  // 3725 falls in the middle case: 3725 / 3600 is 1 hour, and 62 whole minutes % 60 leave 2. What
  // is smaller than the second unit is cut off, not rounded.
  explicit Parts(int seconds) {
    if (seconds < 3600) {
      large = seconds / 60;
      small = seconds % 60;
      unit = 'm';
    } else if (seconds < 86400) {
      large = seconds / 3600;
      small = seconds / 60 % 60;
      unit = 'h';
    } else {
      large = seconds / 86400;
      small = seconds / 3600 % 24;
      unit = 'd';
    }
  }
  int large, small;
  char unit;
};
}  // namespace

std::string GetTimeString(int seconds, bool shortForm) {
  const Parts parts(seconds);
  // Below a minute the short form is "0m", as minutes are the smallest large unit.
  return shortForm ? std::to_string(parts.large) + parts.unit : Format("{0:D2}:{1:D2}", {parts.large, parts.small});
}

std::string GetTimeString(int seconds) {
  const Parts parts(seconds);
  // A part below 1 writes nothing, so a duration of 0 gives an empty text.
  auto write = [](int number, char unit) {
    return number < 1 ? ""
                      : std::to_string(number) +
                            AppServices::Instance().getLocalizedString(std::string("UI_common_time_") + unit);
  };
  // The small unit is the one just below the large one, as Parts chose it.
  char smallUnit = 's';
  if (parts.unit == 'd') smallUnit = 'h';
  if (parts.unit == 'h') smallUnit = 'm';
  return write(parts.large, parts.unit) + write(parts.small, smallUnit);
}

}  // namespace TimeUtils

namespace TimeSpanExtensions {

namespace {
Args Split(std::int64_t seconds) {
  // A negative duration counts as 0.
  seconds = std::max<std::int64_t>(seconds, 0);
  // The order is what the formats refer to by number. The last value is all hours, days included:
  // 90061 gives 1 as {1} but 25 as {4}.
  return {seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60, seconds / 3600};
}
}  // namespace

std::string GetTimeStringByHourMinSec(std::int64_t seconds) { return Format("{4:D2}:{2:D2}:{3:D2}", Split(seconds)); }
std::string GetTimeStringBy_DHMS(std::int64_t seconds) { return Format("{0}D:{1:D2}:{2:D2}:{3:D2}", Split(seconds)); }

std::string GetDateTimeString(std::int64_t seconds) {
  const auto t = Clock::Utc(std::max<std::int64_t>(seconds, 0) * 1000);
  return Format("{0}/{1}/{2} {3:D2}:{4:D2}:{5:D2}", {t.year, t.month, t.day, t.hour, t.minute, t.second});
}

}  // namespace TimeSpanExtensions
