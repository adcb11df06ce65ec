#pragma once
// Utils are small helpers of the game's services: days, numbers and texts, draws by weight, and values that the device
// keeps enciphered.

#include <algorithm>
#include <cstdint>
#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "framework/OrderedMap.h"

namespace engine {
class Animator;
class Node;
}  // namespace engine

namespace Utils {

// Moments count from 1970 in UTC, days begin at midnight UTC.
std::int64_t GetTimeStamp();  // in milliseconds
std::int64_t GetTimeStamp(const CalendarTime& date);
std::int64_t TotalMilliseconds();
std::int64_t TotalSeconds();  // rounded
std::int64_t GetTimeStampSeconds();
CalendarTime ParseTime(std::int64_t seconds);  // in UTC
CalendarTime ParseTimeMilliSecond(std::int64_t milliseconds);
CalendarTime ParseTimeFromNow(std::int64_t countdown);
CalendarTime Now();
double Countdown(std::int64_t seconds);  // the seconds left until a moment
double PastTime(std::int64_t seconds);   // the seconds since then
inline double Countdown(const CalendarTime& date) { return Countdown(GetTimeStamp(date) / 1000); }
inline double PastTime(const CalendarTime& date) { return -Countdown(date); }
int GetDayBySeconds(std::int64_t seconds);
int GetDayInterval(std::int64_t seconds1, std::int64_t seconds2);
bool IsSameDay(std::int64_t seconds1, std::int64_t seconds2);
std::int64_t GetTomorrowTimestamp();  // in seconds
// In local time; the pattern is made of yyyy, MM, dd, HH, mm and ss.
std::string GetTimeStampDateString(std::int64_t milliseconds, std::string pattern);
std::string GetDateString();  // now
// A duration by the units %d, %h, %m, %s and %ms, with two digits as %dd and so on. The largest unit counts on without
// end: "%mm:%ss" of 3700 seconds is "61:40".
std::string GetTimeString(std::string format, std::int64_t seconds);

std::string FormatNumber(double number);  // "1,234"
std::string FormatMoney(double amount);
std::string FormatSize(std::int64_t bytes);  // "0.1K", "2.0K", "3.0M"
std::string GetLevelDisplay(int levelId);

// The player's id as players and the support see it.
std::string PlayerIdToString(std::uint64_t playerId);
std::uint64_t StringToPlayerId(std::string_view text);

std::string RemoveEmoji(std::string_view text, const std::function<bool(char32_t)>& pattern);
std::string Validate(std::string_view text);    // without emoji and what can't be seen
std::string ValidateEx(std::string_view text);  // with letters and digits of most scripts alone
// "https://game/link?a=1&b" has a = "1" and b = "". Several values of one key are joined by commas.
OrderedMap<std::string, std::string> ParseQueryString(std::string_view text);
std::string GetMD5Hash(std::string_view input);   // 32 digits in upper case
std::string ConvertJsonString(std::string json);  // with line breaks; as it was if it is no JSON
bool IsDiskFull(const std::exception& exception);

int RandomByWeight(const std::vector<int>& weights);  // an index; 0 without any weight
// A key by its weight; the last one without any weight.
template <class Map>
requires requires(const Map& map) { map.begin()->second; }
int RandomByWeight(const Map& weightById) {
  int total = 0, last = 0;
  for (auto& [id, weight] : weightById) total += weight;
  int draw = engine::Random::Range(0, total);
  for (auto& [id, weight] : weightById) {
    last = id;
    draw -= weight;
    if (draw < 0) break;
  }
  return last;
}
std::vector<int> GetRandomList(int beginInt, int endInt);  // both ends too, shuffled

// The text of a file or an address, for tools: it waits for the server, up to 5 seconds. Empty when there is none.
std::string WWWLoadText(const std::string& fileName);
void GetADIDByPlatformAsync(const std::function<void(const std::string& adid)>& callback);

void JumpToAnimation(engine::Animator& animator, std::string_view stateName, float normalizedTime);
void AmendBuildingRotation(engine::Node& building);  // about its height, to the nearest quarter turn

// Texts that the device keeps enciphered. A damaged one throws.
void SaveToLocal(std::string_view key, std::string_view data);
std::string ReadFromLocal(std::string_view key, std::string defaultData = {});

}  // namespace Utils
