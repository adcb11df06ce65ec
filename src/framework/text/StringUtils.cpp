/*
 * Splits and trims texts and reads numbers, lists, vectors, colours and camera poses out of them.
 * The larger readers build on Split and the smaller ones; real numbers come from StringExtension,
 * which in turn uses Trim from here. What can't be read yields a default value or none. The pieces
 * from Split and Trim are views into the caller's text, which has to outlive them.
 */
#include "framework/text/StringUtils.h"

#include <clocale>
#include <cwctype>

#include "framework/text/StringExtension.h"

namespace StringUtils {

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  // "a,,b" gives "a", "" and "b"; an empty text gives one empty piece.
  while (true) {
    const auto end = text.find(separator);
    pieces.push_back(text.substr(0, end));
    if (end == text.npos) return pieces;
    text.remove_prefix(end + 1);
  }
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\n\v\f\r";
  const auto first = text.find_first_not_of(kBlanks);
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(kBlanks) + 1 - first);
}

namespace {
locale_t AnyScript() {
  // Made once and kept for the whole run. Passing it along keeps the letter functions independent
  // of the program's own locale.
  static const auto locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return locale;
}
}  // namespace

bool IsWordLetter(char32_t letter) { return letter == '_' || iswalnum_l(static_cast<wint_t>(letter), AnyScript()); }
char32_t ToUpper(char32_t letter) {
  return static_cast<char32_t>(towupper_l(static_cast<wint_t>(letter), AnyScript()));
}

namespace {
template <class T> T ReadOrLog(std::string_view text) {
  // Empty text counts as 0 without a log entry, so the list "1,,3" quietly becomes 1, 0, 3.
  if (text.empty()) return 0;
  if (auto value = ReadWhole<T>(text)) return *value;
  Log::Error("\"{0}\" is no whole number", text.substr(0, 100));
  return 0;
}
}  // namespace

int StringToInt(std::string_view text) { return ReadOrLog<int>(text); }
unsigned StringToUInt(std::string_view text) { return ReadOrLog<unsigned>(text); }

std::vector<int> StringToIntList(std::string_view text) {
  std::vector<int> numbers;
  if (text.empty())
    Log::Error("a list of numbers is missing");
  else
    for (auto piece : Split(text, ',')) numbers.push_back(StringToInt(piece));
  return numbers;
}

namespace {
std::optional<Vec3> ReadVector(std::string_view text) {
  const auto pieces = Split(text, ',');
  // Pieces after the third are ignored.
  if (pieces.size() < 3) return std::nullopt;
  float values[3];
  for (int i = 0; i < 3; ++i) {
    auto value = StringExtension::ReadReal(pieces[static_cast<std::size_t>(i)]);
    if (!value) return std::nullopt;
    values[i] = static_cast<float>(*value);
  }
  return Vec3(values[0], values[1], values[2]);
}
}  // namespace

Vec3 StringToVector3(std::string_view text) {
  if (auto vector = ReadVector(text)) return *vector;
  Log::Error("\"{0}\" is no vector", text.substr(0, 100));
  return {};
}

Color StringToColor(std::string_view hex) {
  const auto digits = Trim(hex);
  std::uint32_t value = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  if (digits.empty() || error != std::errc() || end != digits.data() + digits.size()) {
    Log::Error("\"{0}\" is no colour", hex.substr(0, 100));
    return {};
  }
  // "FF8000" gives 255, 128 and 0, each divided by 255. Of eight digits the first two are dropped,
  // as alpha is fixed at 1.
  auto part = [value](int shift) { return static_cast<float>(value >> shift & 255) / 255; };
  return {part(16), part(8), part(0), 1};
}

std::optional<Pose> ParsePosAndRot(std::string_view text) {
  const auto parts = Split(text, ';');
  // A wrong number of parts gives none without a log entry, unlike an unreadable field of view.
  if (parts.size() != 3) return std::nullopt;
  const auto fieldOfView = StringExtension::ReadReal(parts[2]);
  if (!fieldOfView) {
    Log::Error("\"{0}\" is no camera pose", text.substr(0, 100));
    return std::nullopt;
  }
  // "1,2,3;0,90,0;60" holds position, Euler angles and field of view. An unreadable vector is
  // logged and replaced by the default one, and the pose still counts.
  return Pose{StringToVector3(parts[0]), Quat::FromEuler(StringToVector3(parts[1])), static_cast<float>(*fieldOfView)};
}

// "MAX_ITEM" becomes "MaxItem": an underscore is dropped and makes the next letter a capital, and
// the other letters are lowered.
std::string UPPER_UNDERLINE_2_UpperCamelCase(std::string_view text) {
  std::string camel;
  bool first = true;
  for (const char c : text) {
    const auto letter = static_cast<unsigned char>(c);
    if (c != '_') camel += static_cast<char>(first ? std::toupper(letter) : std::tolower(letter));
    first = c == '_';
  }
  return camel;
}

}  // namespace StringUtils
