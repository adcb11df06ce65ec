/*
 * Fills the places of a pattern, such as {0,8:N2}, with numbers and texts. Format copies the plain
 * text, reads index, width and format of each place, and pads what ToText returns. ToText gives a
 * letter with an optional number to Standard and other formats to Custom; a text ignores its
 * format, and a value that is neither text nor number becomes nothing. Places that can't be read
 * or have no value throw std::invalid_argument.
 */
#include "engine/core/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <stdexcept>

namespace engine {

namespace {

constexpr int kMostDigits = 99, kWidest = 1000;  // a pattern may come from a server

std::string Shortest(double value) {
  char text[32];
  // Without a precision, to_chars writes the shortest text that reads back as the same double, at
  // most 24 characters. Large values may come out with an exponent.
  auto [end, error] = std::to_chars(text, text + sizeof text, value);
  return {text, end};
}

// "1234.5" as "1,234.5".
void GroupThousands(std::string& number) {
  auto point = number.find('.');
  if (point == number.npos) point = number.size();
  const std::size_t first = number.starts_with('-') ? 1 : 0;
  // Goes left from the point: "1234567" becomes "1234,567", then "1,234,567". Counting from behind
  // the sign keeps "-123" from becoming "-,123".
  for (auto at = point; at > first + 3;) number.insert(at -= 3, ",");
}

std::string Fixed(double value, int digits) {
  // The largest double has 309 digits; with sign, point, 99 decimals and the closing zero that
  // makes 411.
  char text[420];
  std::snprintf(text, sizeof text, "%.*f", digits, value);
  std::string written = text;
  // A negative value that rounds to zero loses its sign: -0.001 with two digits is "0.00".
  if (written.starts_with('-') && written.find_first_of("123456789") == written.npos) written.erase(0, 1);
  return written;
}

// Patterns of "0" (always shown) and "#" (only when needed), such as "#0.00" or "#,##0".
std::string Custom(double value, std::string_view pattern) {
  const auto first = pattern.find_first_of("0#");
  if (first == pattern.npos) return std::string(pattern);
  // What stands before the first and after the last placeholder is kept as plain text around the
  // number.
  const auto last = pattern.find_last_of("0#") + 1;
  const auto places = pattern.substr(first, last - first);
  const auto point = places.find('.');
  const auto whole = places.substr(0, point);
  const auto decimals = point == places.npos ? std::string_view() : places.substr(point + 1);
  std::size_t least = 0, kept = 0;
  for (std::size_t i = 0; i < whole.size(); ++i)
    if (whole[i] == '0') {
      // Each place from the first "0" on must be filled, commas aside: "#,##0" needs one digit,
      // "0,000" needs four.
      for (auto c : whole.substr(i)) least += c != ',';
      break;
    }
  for (std::size_t i = 0; i < decimals.size(); ++i)
    if (decimals[i] == '0') kept = i + 1;

  // Rounds to all decimals of the pattern first, then takes off zeros down to the last "0" place.
  // With "0.0#", 2 is written as "2.00" and ends as "2.0".
  auto number = Fixed(std::abs(value), static_cast<int>(decimals.size()));
  auto dot = number.find('.');
  if (dot != number.npos) {
    while (number.size() > dot + 1 + kept && number.back() == '0') number.pop_back();
    if (number.back() == '.') number.pop_back();
    // The point may just have gone with the last decimal, so it is looked up again.
    dot = number.find('.');
  }
  auto digits = dot == number.npos ? number.size() : dot;
  // Without a "0" before the point, 0.5 in "#.##" is ".5", and 0 is an empty text.
  if (least == 0 && number[0] == '0') {
    number.erase(0, 1);
    --digits;
  }
  // Filling comes before grouping so that the added zeros get commas too: 5 in "0,000" is "0005",
  // then "0,005".
  if (digits < least) number.insert(0, least - digits, '0');
  if (whole.find(',') != whole.npos) GroupThousands(number);
  // The sign goes before the plain text, so -5 in "$0" is "-$5".
  const bool negative = value < 0 && number.find_first_of("123456789") != number.npos;
  return (negative ? "-" : "") + std::string(pattern.substr(0, first)) + number + std::string(pattern.substr(last));
}

std::string Standard(const Value& value, char kind, int digits) {
  const auto real = value.Get<double>();
  switch (kind) {
    case 'D':
    case 'd': {
      const auto whole = value.Get<std::int64_t>();
      auto text = std::to_string(whole);
      // The sign doesn't count as a digit: -12 with D4 is "-0012".
      const std::size_t sign = whole < 0, length = text.size() - sign;
      if (digits > static_cast<int>(length)) text.insert(sign, static_cast<std::size_t>(digits) - length, '0');
      return text;
    }
    case 'X':
    case 'x': {
      char text[kMostDigits + 1];
      // A negative width would mean left alignment to snprintf, hence at least 1. Negative numbers
      // show their 64 bits, so -1 is sixteen times "f".
      std::snprintf(text, sizeof text, kind == 'X' ? "%0*llX" : "%0*llx", std::max(digits, 1),
                    static_cast<unsigned long long>(value.Get<std::int64_t>()));
      return text;
    }
    case 'N':
    case 'n': {
      auto text = Fixed(real, digits < 0 ? 2 : digits);
      GroupThousands(text);
      return text;
    }
    case 'C':
    case 'c': {
      auto text = Fixed(std::abs(real), digits < 0 ? 2 : digits);
      GroupThousands(text);
      return (real < 0 ? "-$" : "$") + text;
    }
    case 'P':
    case 'p': {
      auto text = Fixed(real * 100, digits < 0 ? 2 : digits);
      GroupThousands(text);
      return text + "%";
    }
    case 'F':
    case 'f': return Fixed(real, digits < 0 ? 2 : digits);
    default: return Shortest(real);
  }
}

}  // namespace

std::string ToText(const Value& value, std::string_view format) {
  if (value.Is<std::string>()) return value.Get<std::string>();
  // Is<int> holds for every number, real ones included.
  if (!value.Is<int>()) return {};
  if (format.empty())
    return value.IsWhole() ? std::to_string(value.Get<std::int64_t>()) : Shortest(value.Get<double>());
  int digits = -1;
  const auto rest = format.substr(1);
  const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), digits);
  // The number must reach the end of the format: "N2" is standard, "#0.00" is not. Without a
  // number digits stays -1, which lets Standard choose.
  const bool standard = std::isalpha(static_cast<unsigned char>(format[0])) && end == rest.data() + rest.size();
  return standard ? Standard(value, format[0], std::min(digits, kMostDigits)) : Custom(value.Get<double>(), format);
}

std::string Format(std::string_view pattern, const Args& values) {
  std::string text;
  text.reserve(pattern.size() + 16);
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    const char c = pattern[i];
    if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
      text += c;
      ++i;
    } else if (c == '}') {
      throw std::invalid_argument("a '}' without its '{' in \"" + std::string(pattern) + "\"");
    } else if (c != '{') {
      text += c;
    } else {
      const auto close = pattern.find('}', i);
      std::size_t index = 0;
      int width = 0;
      auto* at = pattern.data() + i + 1;
      // Without a closing brace this stays inside the pattern until the check below throws.
      auto* end = pattern.data() + std::min(close, pattern.size());
      const auto [afterIndex, error] = std::from_chars(at, end, index);
      if (close == pattern.npos || error != std::errc() || index >= values.size())
        throw std::invalid_argument("no value for a place of \"" + std::string(pattern) + "\"");
      at = afterIndex;
      if (at < end && *at == ',') at = std::from_chars(at + 1, end, width).ptr;
      if (at < end && *at != ':')
        throw std::invalid_argument("a place of \"" + std::string(pattern) + "\" can't be read");
      auto part = ToText(values[index], at < end ? std::string_view(at + 1, end) : std::string_view());
      // Limiting comes before abs, which would overflow for the lowest int.
      const auto wanted = static_cast<std::size_t>(std::abs(std::clamp(width, -kWidest, kWidest)));
      // A positive width fills on the left, a negative one on the right: 42 with 5 gets three
      // spaces before it. Longer texts are not cut, and the width counts bytes.
      if (part.size() < wanted) part.insert(width > 0 ? 0 : part.size(), wanted - part.size(), ' ');
      text += part;
      i = close;
    }
  }
  return text;
}

}  // namespace engine
