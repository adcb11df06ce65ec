/*
 * Stateless helpers for times, texts, random draws, loading and stored values. Times are handled
 * as UTC milliseconds or seconds, and only the date strings turn to local time. Date and duration
 * texts are made by filling the signs of a pattern through one shared replace step. Texts kept on
 * the device are enciphered and then written as base64, and reading undoes the two in reverse
 * order.
 */
#include "sdk/Utils.h"

#include <curl/curl.h>
#include <openssl/evp.h>

#include <charconv>
#include <numeric>
#include <system_error>

#include "engine/animation/Animator.h"
#include "engine/core/Bytes.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Utf8.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "sdk/ciphers/RijndaelManager.h"
#include "sdk/device/SystemInfomation.h"

namespace Utils {

namespace {

constexpr std::int64_t kDay = 86'400;
constexpr std::uint64_t kPlayerIdOffset = 8'474'194;

// Changes the first occurrence alone and tells whether there was one; GetTimeString needs that
// answer to know if a unit takes its share.
bool Replace(std::string& text, std::string_view from, const std::string& to) {
  auto found = text.find(from);
  if (found == text.npos) return false;
  text.replace(found, from.size(), to);
  return true;
}

std::string TwoDigits(std::int64_t value) { return Format("{0:D2}", {value}); }

}  // namespace

std::int64_t GetTimeStamp() { return Clock::UtcMs(); }
std::int64_t GetTimeStamp(const CalendarTime& date) { return Clock::FromUtc(date); }
std::int64_t TotalMilliseconds() { return Clock::UtcMs(); }
// Rounds where GetTimeStampSeconds cuts off: at 1,700 ms this gives 2 and the other 1, so the two
// can differ by a second.
std::int64_t TotalSeconds() { return std::llrint(static_cast<double>(Clock::UtcMs()) / 1000); }
std::int64_t GetTimeStampSeconds() { return Clock::UtcMs() / 1000; }
CalendarTime ParseTime(std::int64_t seconds) { return Clock::Utc(seconds * 1000); }
CalendarTime ParseTimeMilliSecond(std::int64_t milliseconds) { return Clock::Utc(milliseconds); }
CalendarTime ParseTimeFromNow(std::int64_t countdown) { return Clock::Utc(Clock::UtcMs() + countdown * 1000); }
CalendarTime Now() { return Clock::Utc(Clock::UtcMs()); }
// Subtracts in milliseconds before dividing, which keeps the fraction of a second. Negative once
// the moment has passed.
double Countdown(std::int64_t seconds) { return static_cast<double>(seconds * 1000 - Clock::UtcMs()) / 1000; }
double PastTime(std::int64_t seconds) { return -Countdown(seconds); }
int GetDayBySeconds(std::int64_t seconds) { return static_cast<int>(seconds / kDay); }
int GetDayInterval(std::int64_t seconds1, std::int64_t seconds2) {
  return std::abs(GetDayBySeconds(seconds1) - GetDayBySeconds(seconds2));
}
bool IsSameDay(std::int64_t seconds1, std::int64_t seconds2) { return GetDayInterval(seconds1, seconds2) == 0; }
// The next midnight in UTC, not the player's: at 100,000 the day is 1, so the result is 2 * 86,400
// = 172,800.
std::int64_t GetTomorrowTimestamp() { return (GetDayBySeconds(GetTimeStampSeconds()) + 1) * kDay; }

// Case matters, as MM is the month and mm the minute. A sign that occurs twice is filled only the
// first time.
std::string GetTimeStampDateString(std::int64_t milliseconds, std::string pattern) {
  auto time = Clock::Local(milliseconds);
  Replace(pattern, "yyyy", Format("{0:D4}", {time.year}));
  Replace(pattern, "MM", TwoDigits(time.month));
  Replace(pattern, "dd", TwoDigits(time.day));
  Replace(pattern, "HH", TwoDigits(time.hour));
  Replace(pattern, "mm", TwoDigits(time.minute));
  Replace(pattern, "ss", TwoDigits(time.second));
  return pattern;
}

std::string GetDateString() { return GetTimeStampDateString(Clock::UtcMs(), "yyyy-MM-dd HH:mm:ss"); }

// Units must be taken from the largest down, since each leaves its remainder to the next.
std::string GetTimeString(std::string format, std::int64_t seconds) {
  // The milliseconds' sign begins as that of the minutes.
  Replace(format, "%ms", "\x01");
  auto left = seconds * 1000;
  // The doubled sign is tried first, or "%hh" would be filled as "%h" with an h left over. A unit
  // missing from the format takes nothing, so its time stays for the smaller ones: 3,700 seconds
  // in "%mm:%ss" skip days and hours, give 61 minutes and leave 40,000 ms.
  auto take = [&](std::string_view sign, std::int64_t unit) {
    auto count = left / unit;
    if (Replace(format, std::string(sign) + sign.back(), TwoDigits(count)) ||
        Replace(format, sign, std::to_string(count)))
      left %= unit;
  };
  take("%d", kDay * 1000);
  take("%h", 3'600'000);
  take("%m", 60'000);
  take("%s", 1000);
  Replace(format, "\x01", std::to_string(left));
  return format;
}

std::string FormatNumber(double number) { return Format("{0:N0}", {number}); }
std::string FormatMoney(double amount) { return Format("{0:C2}", {amount}); }
std::string FormatSize(std::int64_t bytes) {
  auto size = static_cast<double>(bytes);
  if (bytes <= 0) return "0K";
  // Anything up to a tenth of 1024 bytes shows as 0.1K, so that a few bytes don't round to 0.0K.
  if (size < 102.4) return "0.1K";
  if (bytes < 1'048'576) return Format("{0:F1}K", {size / 1024});
  return Format("{0:F1}M", {size / 1'048'576});
}
std::string GetLevelDisplay(int levelId) { return std::to_string(levelId % 100); }

// The offset is added before writing in hexadecimal, so id 1 becomes "814e53". StringToPlayerId
// must subtract the same one.
std::string PlayerIdToString(std::uint64_t playerId) { return Format("{0:x}", {playerId + kPlayerIdOffset}); }
std::uint64_t StringToPlayerId(std::string_view text) {
  std::uint64_t id = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id, 16);
  // from_chars stops at the first character that is no hexadecimal digit, so the end is compared
  // too; otherwise "12z" would pass as "12". Empty text throws as well.
  if (error != std::errc() || end != text.data() + text.size()) throw std::invalid_argument("this is no player's id");
  return id - kPlayerIdOffset;
}

// The pattern picks the letters to drop, not those to keep. Each is a whole code point, so no
// UTF-8 sequence is cut apart.
std::string RemoveEmoji(std::string_view text, const std::function<bool(char32_t)>& pattern) {
  std::string kept;
  while (!text.empty())
    if (auto letter = TakeLetter(text); !pattern(letter)) AppendUtf8(kept, letter);
  return kept;
}
std::string Validate(std::string_view text) {
  return RemoveEmoji(text, [](char32_t letter) {
    auto in = [letter](char32_t first, char32_t last) { return letter >= first && letter <= last; };
    // Control characters, line breaks and tabs among them, zero-width and direction marks, and the
    // private use area.
    bool unseen = in(0, 0x1F) || in(0x7F, 0x9F) || letter == 0xAD || letter == 0x61C || in(0x200B, 0x200F) ||
                  in(0x202A, 0x202E) || in(0x2060, 0x206F) || in(0xE000, 0xF8FF) || letter == 0xFEFF ||
                  in(0xFFF0, 0xFFFB);
    // Drops all beyond the first 65,536 code points, where emoji such as U+1F600 lie, along with
    // the rarer letters there.
    return unseen || letter >= 0xFFFE;
  });
}
std::string ValidateEx(std::string_view text) {
  // The space, 0x20, lies below the range and goes too.
  return RemoveEmoji(text, [](char32_t letter) { return letter < 0x30 || letter > 0x1F5F; });
}

OrderedMap<std::string, std::string> ParseQueryString(std::string_view text) {
  OrderedMap<std::string, std::string> values;
  // Without a '?' find gives npos, and npos + 1 wraps to 0, so the whole text is read as the
  // query.
  text.remove_prefix(text.find('?') + 1);
  while (!text.empty()) {
    auto piece = text.substr(0, text.find('&'));
    // The last piece has no '&' behind it; the minimum keeps the cut within the text.
    text.remove_prefix(std::min(piece.size() + 1, text.size()));
    auto equals = piece.find('=');
    // Only a piece with exactly one '=' has a value: "a=b=c" gives the key "a" with an empty one.
    bool pair = equals != piece.npos && piece.find('=', equals + 1) == piece.npos;
    std::string value(pair ? piece.substr(equals + 1) : "");
    auto [place, added] = values.try_emplace(std::string(piece.substr(0, equals)), value);
    // "a=1&a=2" ends as "1,2".
    if (!added) place->second += "," + value;
  }
  return values;
}

std::string GetMD5Hash(std::string_view input) {
  std::string ascii, digest(16, '\0');
  // Letters outside ASCII are hashed as '?', so texts that differ only in such letters share a
  // hash.
  for (auto letter : FromUtf8(input)) ascii += letter < 0x80 ? static_cast<char>(letter) : '?';
  EVP_Digest(ascii.data(), ascii.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_md5(), nullptr);
  auto text = ToHex(digest);
  for (auto& digit : text) digit = static_cast<char>(std::toupper(digit));
  return text;
}

std::string ConvertJsonString(std::string json) {
  try {
    return Json::Parse(json).Write(4);
  } catch (const JsonError&) {
    return json;
  }
}

bool IsDiskFull(const std::exception& exception) {
  // An exception of another kind makes the cast null and the answer false.
  auto* error = dynamic_cast<const std::system_error*>(&exception);
  return error && error->code() == std::errc::no_space_on_device;
}

// Each weight is a stretch of the total, and the draw falls into one. For weights 2, 0, 3 a draw
// of 3 goes to 1, stays 1, then drops to -2, giving index 2. A zero weight is never picked by the
// draw.
int RandomByWeight(const std::vector<int>& weights) {
  int draw = engine::Random::Range(0, std::accumulate(weights.begin(), weights.end(), 0));
  for (std::size_t i = 0; i < weights.size(); ++i) {
    draw -= weights[i];
    if (draw < 0) return static_cast<int>(i);
  }
  // Also reached with an empty list, where 0 is no valid index.
  return 0;
}

std::vector<int> GetRandomList(int beginInt, int endInt) {
  // Both ends count, so 3 to 5 makes three entries; an end below the beginning makes none.
  std::vector<int> list(std::max(endInt - beginInt + 1, 0));
  std::iota(list.begin(), list.end(), beginInt);
  for (int i = 0; i < static_cast<int>(list.size()); ++i)
    std::swap(list[i], list[engine::Random::Range(beginInt + i, endInt) - beginInt]);
  return list;
}

std::string WWWLoadText(const std::string& fileName) {
  // A readable file wins; only otherwise is the name taken as an address.
  if (auto file = Files::Read(fileName)) return *file;
  std::string text;
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> request(curl_easy_init(), &curl_easy_cleanup);
  // curl_easy_setopt is variadic and can't convert its argument, so numbers must be passed as long
  // and the callback as a plain function pointer.
  auto set = [&request](CURLoption option, auto value) { curl_easy_setopt(request.get(), option, value); };
  set(CURLOPT_URL, fileName.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_FAILONERROR, 1L);
  set(CURLOPT_TIMEOUT, 5L);
  set(CURLOPT_WRITEDATA, &text);
  set(
      CURLOPT_WRITEFUNCTION, +[](const char* data, std::size_t one, std::size_t count, std::string* to) {
        to->append(data, one * count);
        // curl takes any other count than the one it handed over as a write error and stops.
        return one * count;
      });
  // Text that arrived before a failure is thrown away, so a caller never gets half of it.
  return curl_easy_perform(request.get()) == CURLE_OK ? text : "";
}
void GetADIDByPlatformAsync(const std::function<void(const std::string& adid)>& callback) {
  // Runs the callback before returning, with an empty id if the device has not told one yet.
  callback(SystemInfomation::GetADID());
}

void JumpToAnimation(Animator& animator, std::string_view stateName, float normalizedTime) {
  animator.Play(stateName, normalizedTime);
}
void AmendBuildingRotation(Node& building) {
  auto angles = building.LocalRotation().Euler();
  // 100 degrees give ceil(55 / 90) = 1, so 90; 350 give 4, which the remainder turns to 0. Exactly
  // 45 goes down to 0.
  angles.y = static_cast<float>(static_cast<int>(std::ceil((angles.y - 45) / 90)) % 4 * 90);
  building.SetLocalRotation(Quat::FromEuler(angles));
}

void SaveToLocal(std::string_view key, std::string_view data) {
  Preferences::SetText(key, ToBase64(RijndaelManager::Instance().EncryptStringToBytes(data)));
}
std::string ReadFromLocal(std::string_view key, std::string defaultData) {
  // The default is returned as it is, neither deciphered nor stored.
  if (!Preferences::Has(key)) return defaultData;
  return RijndaelManager::Instance().DecryptStringFromBytes(FromBase64(Preferences::GetText(key)));
}

}  // namespace Utils
