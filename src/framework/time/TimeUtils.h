#pragma once
// TimeUtils and TimeSpanExtensions write moments and durations as texts.

#include <cstdint>
#include <string>

#include "engine/core/Clock.h"

namespace TimeUtils {

std::uint64_t GetTimeStampMilliseconds();
std::uint64_t GetTimeStamp();  // in seconds

std::string GetDateTimeString(const engine::CalendarTime& utc);  // in local time: "2024-05-06  07:08:09"
std::string GetDateByTimeStamp(std::uint64_t ms);

std::string GetTimeMinutesString(int seconds);  // "61:40"
// The two largest of days, hours, minutes and seconds as "01:02", or the largest alone as "5m", "5h" or "5d".
std::string GetTimeString(int seconds, bool shortForm);
// The same two with their units in the player's language; a part that is 0 is left out.
std::string GetTimeString(int seconds);

}  // namespace TimeUtils

namespace TimeSpanExtensions {

std::string GetTimeStringByHourMinSec(std::int64_t seconds);  // "25:01:01"
std::string GetTimeStringBy_DHMS(std::int64_t seconds);       // "1D:01:01:01"
std::string GetDateTimeString(std::int64_t seconds);          // since 1970, in UTC: "1970/1/1 00:00:00"

}  // namespace TimeSpanExtensions
