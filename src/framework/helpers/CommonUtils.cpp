/*
 * Works out days and time texts from millisecond stamps, checks e-mail addresses and pairs reward
 * ids with counts. Day borders are computed in UTC, except for the same-day check, which uses
 * local time. List parsing and weighted choice are passed on to StringUtils and IListExtensions.
 */
#include "framework/helpers/CommonUtils.h"

#include "engine/core/Format.h"
#include "engine/core/Utf8.h"
#include "framework/ResData.h"
#include "framework/text/StringUtils.h"

namespace CommonUtils {

// --- Clocks and days ---

namespace {
constexpr std::int64_t kDay = 24 * 3600'000;

// The remainder is negative for stamps before 1970, so a day is added and the remainder taken
// again. Stamp -1 gives -kDay, the start of the last day of 1969, and not 0.
std::int64_t StartOfDay(std::int64_t stamp) { return stamp - ((stamp % kDay) + kDay) % kDay; }
}  // namespace

std::int64_t GetTimeStamp() { return Clock::UtcMs(); }

bool IsSameDayWithToday(std::int64_t stamp) {
  const auto day = Clock::Local(stamp), today = Clock::Local(Clock::UtcMs());
  // The day of the year alone would match the same date in other years.
  return day.year == today.year && day.dayOfYear == today.dayOfYear;
}

int GetTotalDays(std::int64_t duration) { return static_cast<int>(duration / kDay); }
// A stamp exactly at midnight counts as that new day: 0 gives 86400.
std::int64_t GetTomorrowTimestamp(std::int64_t stamp) { return (StartOfDay(stamp) + kDay) / 1000; }

std::string FormatLongToTimeStr(std::int64_t duration, bool usingFullFormat) {
  const auto seconds = std::max<std::int64_t>(duration, 0) / 1000;
  const auto days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  if (days == 0) return Format("{0:D2}:{1:D2}:{2:D2}", {hours, minutes, seconds % 60});
  if (usingFullFormat) return Format("{0}d {1:D2}:{2:D2}", {days, hours, minutes});
  // Rounds up only within a day's first hour: 1 day 0:45 becomes "1d 1h", and so does 1 day 1:45,
  // while 1 day 0:10 becomes "1d".
  const auto shown = hours == 0 && minutes >= 30 ? 1 : hours;
  return Format(shown ? "{0}d {1}h" : "{0}d", {days, shown});
}

// --- Ids and texts ---

// A name, "@", labels of two characters or more each with a dot behind it, and an ending of two to nine letters.
bool IsEmail(std::string_view text) {
  text = StringUtils::Trim(text);
  auto isPlain = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; };
  // Must begin and end with an ASCII letter or digit. Dots inside are accepted only in the name,
  // as the labels are already split at theirs.
  auto isPart = [&](std::string_view part, bool dots) {
    if (part.empty() || !isPlain(part.front()) || !isPlain(part.back())) return false;
    while (!part.empty())
      if (auto c = TakeLetter(part); c != '-' && !(dots && c == '.') && !StringUtils::IsWordLetter(c)) return false;
    return true;
  };
  const auto at = text.find('@');
  if (at == text.npos || !isPart(text.substr(0, at), true)) return false;
  auto labels = StringUtils::Split(text.substr(at + 1), '.');
  const auto ending = labels.back();
  labels.pop_back();
  return !labels.empty() &&
         std::ranges::all_of(labels, [&](auto label) { return label.size() >= 2 && isPart(label, false); }) &&
         ending.size() >= 2 && ending.size() <= 9 &&
         std::ranges::all_of(ending, [](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; });
}

std::vector<int> StringToIntList(std::string_view text) { return StringUtils::StringToIntList(text); }

// --- Rewards ---

std::vector<ResData> FormatReward(const std::vector<int>& ids, const std::vector<int>& counts) {
  std::vector<ResData> rewards;
  // Without counts the answer is empty, even when there are ids. Surplus counts are ignored.
  if (counts.empty()) return rewards;
  for (std::size_t i = 0; i < ids.size(); ++i) rewards.push_back({ids[i], counts.at(i)});
  return rewards;
}

// --- Random choice ---

int RandomIndexByWeight(const std::vector<int>& weights) { return IListExtensions::RandomIndexByWeight(weights); }

}  // namespace CommonUtils
