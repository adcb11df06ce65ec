/*
 * Holds helpers for times, texts, rewards and random choice that keep no state of their own. Times
 * are handled in milliseconds, except where a countdown or its display works in seconds. The
 * random helpers draw from the shared Random, apart from RandomOrder, which has its own generator.
 */
#include "library/helpers/CommonUtils.h"

#include <numeric>
#include <random>

#include "engine/core/Format.h"
#include "engine/core/Utf8.h"
#include "framework/ResData.h"
#include "framework/text/StringUtils.h"

namespace CommonUtils {

// --- Clocks and days ---

std::int64_t GetCurTime() { return Clock::UtcMs(); }
std::int64_t GetUTCTime() { return Clock::UtcMs(); }
std::int64_t ConvertDateTimeToTimeStamp(const CalendarTime& local) { return Clock::FromLocal(local); }
CalendarTime ConvertFromUnixTimestamp(std::int64_t stamp) { return Clock::Local(stamp); }

std::int64_t GetTomorrow(int fromDay) { return GetTomorrow(Clock::UtcMs(), fromDay, 0); }
std::int64_t GetTomorrow(std::int64_t stamp, int fromDay, int addHour) {
  constexpr std::int64_t kHour = 3600'000, kDay = 24 * kHour;
  // GetTomorrowTimestamp gives seconds, turned here into milliseconds and set back by a day. So
  // fromDay 1 with addHour 0 is that same moment, and fromDay 0 lies 24 hours before it.
  const auto today = GetTomorrowTimestamp(stamp) * 1000 - kDay;
  return today + fromDay * kDay + addHour * kHour;
}
std::int64_t GetTomorrowTimestamp2(std::int64_t stamp) { return GetTomorrowTimestamp(stamp); }

std::string DisplayTimeStr(int seconds) {
  // 3599 gives "59:59", 3661 gives "01:01:01", 86400 gives "1d" and 90000 gives "1d 01h"; from one
  // day on, minutes and seconds are left out.
  if (seconds < 3600) return Format("{0:D2}:{1:D2}", {seconds % 3600 / 60, seconds % 60});
  if (seconds < 86400) return Format("{0:D2}:{1:D2}:{2:D2}", {seconds / 3600, seconds % 3600 / 60, seconds % 60});
  const int days = seconds / 86400, hours = seconds / 3600 % 24;
  return Format(hours ? "{0}d {1:D2}h" : "{0}d", {days, hours});
}

std::string CountDown(std::int64_t endSeconds, bool& isCountEnd, const std::string& finishStr) {
  // Measured on the server's clock in whole seconds. With 1 second left it still shows "00:01"; at
  // 0 or below the finishing text takes over.
  const auto left = endSeconds - Clock::ServerMs() / 1000;
  isCountEnd = left < 1;
  return isCountEnd ? finishStr : DisplayTimeStr(static_cast<int>(left));
}

std::string ConvertDateNumber(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

// --- Ids and texts ---

std::string FirstCharToUpper(std::string_view text) {
  if (text.empty()) throw std::invalid_argument("an empty text has no first character");
  std::string upper;
  // TakeLetter also removes the letter from text, so the append below adds just the rest. In UTF-8
  // a letter such as é takes more than one byte.
  AppendUtf8(upper, StringUtils::ToUpper(TakeLetter(text)));
  return upper.append(text);
}

std::string NumString(int, int number, std::string_view prefix) { return std::string(prefix) + std::to_string(number); }
int StringToInt(std::string_view text) { return StringUtils::StringToInt(text); }

// --- Rewards ---

OrderedMap<int, int> RewardStringToData(std::string_view text, char betweenRewards, char betweenNumbers) {
  OrderedMap<int, int> rewards;
  for (auto entry : StringUtils::Split(text, betweenRewards)) {
    std::vector<int> numbers;
    for (auto piece : StringUtils::Split(entry, betweenNumbers)) {
      const auto number = StringUtils::ReadWhole<int>(piece);
      // One unreadable piece rejects the whole text, and the rewards read so far are lost with it.
      if (!number) throw std::invalid_argument("\"" + std::string(piece) + "\" is no number of a reward");
      numbers.push_back(*number);
    }
    if (numbers[0] == -1) continue;
    // Entries of one number, or of more than three, add nothing. A later entry for the same id
    // replaces the amount of an earlier one.
    if (numbers.size() == 2) rewards[numbers[0]] = numbers[1];
    if (numbers.size() == 3) rewards[numbers[0]] = std::min(numbers[1], numbers[2]);
  }
  return rewards;
}

// --- Random choice ---

int RandomIndexByProbability(const std::vector<int>& weights) {
  // Summed in 64 bits, as several large int weights would overflow an int.
  const auto sum = std::accumulate(weights.begin(), weights.end(), std::int64_t(0));
  auto threshold =
      static_cast<std::int64_t>(std::ceil(static_cast<double>(Random::Range(0.f, 1.f)) * static_cast<double>(sum)));
  for (std::size_t i = 0; i < weights.size(); ++i) {
    // The threshold is used up weight by weight. With weights 2 and 3 and a draw of 0.5 it is 3:
    // the first weight is too small and leaves 1, which the second covers, giving index 1.
    if (weights[i] >= threshold) return static_cast<int>(i);
    threshold -= weights[i];
  }
  // An empty list ends here. Weights that are all 0 don't: their threshold is 0, which the first
  // index meets.
  Log::Error("RandomIndexByProbability--------Error--------");
  return -1;
}

std::vector<int>& ListRandom(std::vector<int>& list) {
  // The upper bound of Range is excluded, so partners come from all places but the last.
  for (auto& entry : list)
    std::swap(entry, list[static_cast<std::size_t>(Random::Range(0, static_cast<int>(list.size()) - 1))]);
  return list;
}

std::vector<int> RandomOrder(std::size_t count) {
  // Seeded with the current millisecond, so two calls within the same one give the same order for
  // the same count.
  std::minstd_rand generator(static_cast<std::uint32_t>(Clock::UtcMs()));
  std::vector<int> order;
  // Puts each number at a random place among those already there: 2 can go before, between or
  // after 0 and 1.
  for (std::size_t i = 0; i < count; ++i)
    order.insert(order.begin() + static_cast<std::ptrdiff_t>(generator() % (i + 1)), static_cast<int>(i));
  return order;
}

std::vector<int> GenerateRandom(int count, int min, int max) {
  // Taken in 64 bits, since the distance between two ints can be larger than an int.
  const auto values = static_cast<std::int64_t>(max) - min;
  if (values <= 0 || count < 0 || values < count)
    throw std::out_of_range(
        Format("Range {0} to {1} ({2} values), or count {3} is illegal", {min, max, values, count}));
  std::vector<int> drawn;
  // Needs exactly count draws for different numbers. For 3 numbers from 1 up to 5, top runs over
  // 2, 3 and 4. If a number was drawn before, top is taken instead, which is new because all
  // earlier numbers are smaller.
  for (int top = max - count; top < max; ++top) {
    Random::SeedFromClock();
    const int number = top == INT32_MAX ? top : Random::Range(min, top + 1);
    drawn.push_back(std::ranges::find(drawn, number) == drawn.end() ? number : top);
  }
  return drawn;
}

}  // namespace CommonUtils
