#include "framework/helpers/CommonUtils.h"

#include <numeric>
#include <random>

#include "engine/core/Format.h"
#include "engine/core/Utf8.h"
#include "framework/ResData.h"
#include "framework/text/StringUtils.h"

namespace CommonUtils {

// --- Clocks and days ---

namespace {
constexpr std::int64_t kHour = 3600'000, kDay = 24 * kHour;

std::int64_t StartOfDay(std::int64_t stamp) { return stamp - ((stamp % kDay) + kDay) % kDay; }
}  // namespace

std::int64_t GetTimeStamp() { return Clock::UtcMs(); }
std::int64_t GetCurTime() { return Clock::UtcMs(); }
std::int64_t GetUTCTime() { return Clock::UtcMs(); }
std::int64_t ConvertDateTimeToTimeStamp(const CalendarTime& local) { return Clock::FromLocal(local); }
CalendarTime ConvertFromUnixTimestamp(std::int64_t stamp) { return Clock::Local(stamp); }

bool IsSameDayWithToday(std::int64_t stamp) {
  const auto day = Clock::Local(stamp), today = Clock::Local(Clock::UtcMs());
  return day.year == today.year && day.dayOfYear == today.dayOfYear;
}

int GetTotalDays(std::int64_t duration) { return static_cast<int>(duration / kDay); }
std::int64_t GetTomorrow(int fromDay) { return GetTomorrow(Clock::UtcMs(), fromDay, 0); }
std::int64_t GetTomorrow(std::int64_t stamp, int fromDay, int addHour) {
  return StartOfDay(stamp) + fromDay * kDay + addHour * kHour;
}
std::int64_t GetTomorrowTimestamp(std::int64_t stamp) { return GetTomorrow(stamp, 1, 0) / 1000; }
std::int64_t GetTomorrowTimestamp2(std::int64_t stamp) { return GetTomorrowTimestamp(stamp); }

std::string DisplayTimeStr(int seconds) {
  if (seconds < 3600) return Format("{0:D2}:{1:D2}", {seconds % 3600 / 60, seconds % 60});
  if (seconds < 86400) return Format("{0:D2}:{1:D2}:{2:D2}", {seconds / 3600, seconds % 3600 / 60, seconds % 60});
  const int days = seconds / 86400, hours = seconds / 3600 % 24;
  return Format(hours ? "{0}d {1:D2}h" : "{0}d", {days, hours});
}

std::string CountDown(std::int64_t endSeconds, bool& isCountEnd, const std::string& finishStr) {
  const auto left = endSeconds - Clock::ServerMs() / 1000;
  isCountEnd = left < 1;
  return isCountEnd ? finishStr : DisplayTimeStr(static_cast<int>(left));
}

std::string FormatLongToTimeStr(std::int64_t duration, bool usingFullFormat) {
  const auto seconds = std::max<std::int64_t>(duration, 0) / 1000;
  const auto days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  if (days == 0) return Format("{0:D2}:{1:D2}:{2:D2}", {hours, minutes, seconds % 60});
  if (usingFullFormat) return Format("{0}d {1:D2}:{2:D2}", {days, hours, minutes});
  const auto shown = hours == 0 && minutes >= 30 ? 1 : hours;
  return Format(shown ? "{0}d {1}h" : "{0}d", {days, shown});
}

std::string ConvertDateNumber(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

// --- Ids and texts ---

// A name, "@", labels of two characters or more each with a dot behind it, and an ending of two to nine letters.
bool IsEmail(std::string_view text) {
  text = StringUtils::Trim(text);
  auto isPlain = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; };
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

std::string FirstCharToUpper(std::string_view text) {
  if (text.empty()) throw std::invalid_argument("an empty text has no first character");
  std::string upper;
  AppendUtf8(upper, StringUtils::ToUpper(TakeLetter(text)));
  return upper.append(text);
}

std::string NumString(int, int number, std::string_view prefix) { return std::string(prefix) + std::to_string(number); }
int StringToInt(std::string_view text) { return StringUtils::StringToInt(text); }
std::vector<int> StringToIntList(std::string_view text) { return StringUtils::StringToIntList(text); }

// --- Rewards ---

std::vector<ResData> FormatReward(const std::vector<int>& ids, const std::vector<int>& counts) {
  std::vector<ResData> rewards;
  if (counts.empty()) return rewards;
  for (std::size_t i = 0; i < ids.size(); ++i) rewards.push_back({ids[i], counts.at(i)});
  return rewards;
}

OrderedMap<int, int> RewardStringToData(std::string_view text, char betweenRewards, char betweenNumbers) {
  OrderedMap<int, int> rewards;
  for (auto entry : StringUtils::Split(text, betweenRewards)) {
    std::vector<int> numbers;
    for (auto piece : StringUtils::Split(entry, betweenNumbers)) {
      const auto number = StringUtils::ReadWhole<int>(piece);
      if (!number) throw std::invalid_argument("\"" + std::string(piece) + "\" is no number of a reward");
      numbers.push_back(*number);
    }
    if (numbers[0] == -1) continue;
    if (numbers.size() == 2) rewards[numbers[0]] = numbers[1];
    if (numbers.size() == 3) rewards[numbers[0]] = std::min(numbers[1], numbers[2]);
  }
  return rewards;
}

// --- Random choice ---

int RandomIndexByWeight(const std::vector<int>& weights) { return IListExtensions::RandomIndexByWeight(weights); }

int RandomIndexByProbability(const std::vector<int>& weights) {
  const auto sum = std::accumulate(weights.begin(), weights.end(), std::int64_t(0));
  auto threshold =
      static_cast<std::int64_t>(std::ceil(static_cast<double>(Random::Range(0.f, 1.f)) * static_cast<double>(sum)));
  for (std::size_t i = 0; i < weights.size(); ++i) {
    if (weights[i] >= threshold) return static_cast<int>(i);
    threshold -= weights[i];
  }
  Log::Error("RandomIndexByProbability--------Error--------");
  return -1;
}

std::vector<int>& ListRandom(std::vector<int>& list) {
  for (auto& entry : list)
    std::swap(entry, list[static_cast<std::size_t>(Random::Range(0, static_cast<int>(list.size()) - 1))]);
  return list;
}

std::vector<int> RandomOrder(std::size_t count) {
  std::minstd_rand generator(static_cast<std::uint32_t>(Clock::UtcMs()));
  std::vector<int> order;
  for (std::size_t i = 0; i < count; ++i)
    order.insert(order.begin() + static_cast<std::ptrdiff_t>(generator() % (i + 1)), static_cast<int>(i));
  return order;
}

std::vector<int> GenerateRandom(int count, int min, int max) {
  const auto values = static_cast<std::int64_t>(max) - min;
  if (values <= 0 || count < 0 || values < count)
    throw std::out_of_range(
        Format("Range {0} to {1} ({2} values), or count {3} is illegal", {min, max, values, count}));
  std::vector<int> drawn;
  for (int top = max - count; top < max; ++top) {
    Random::SeedFromClock();
    const int number = top == INT32_MAX ? top : Random::Range(min, top + 1);
    drawn.push_back(std::ranges::find(drawn, number) == drawn.end() ? number : top);
  }
  return drawn;
}

}  // namespace CommonUtils
