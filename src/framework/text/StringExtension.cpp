/*
 * Reads numbers, truths and colours from loosely written text. Plain checks a number against a
 * Style and rewrites it without blanks, separators and currency; ReadReal and Whole then convert
 * that form. The number functions turn a failure into 0, the public ReadReal passes it on as none,
 * and HexToColor throws.
 */
#include "framework/text/StringExtension.h"

#include <charconv>
#include <stdexcept>

#include "framework/text/StringUtils.h"

namespace StringExtension {

bool IsEmptyString(std::string_view text) { return text.empty() || text == "none"; }

bool ToBool(std::string_view text) {
  // Only the given text is lowered. The cast is needed because tolower can't take a negative char.
  return std::ranges::equal(StringUtils::Trim(text), std::string_view("true"), {},
                            [](char c) { return std::tolower(static_cast<unsigned char>(c)); });
}

namespace {

// What a number may have beside digits, a leading sign and a decimal point.
struct Style {
  bool thousands = false, trailingSign = false, exponent = false, money = false;
};
constexpr Style kNumber{.thousands = true, .trailingSign = true};
constexpr Style kFloat{.exponent = true};
constexpr Style kAny{true, true, true, true};

// Removes start from the front of text if it is there; otherwise text stays as it was.
bool Take(std::string_view& text, std::string_view start) {
  if (!text.starts_with(start)) return false;
  text.remove_prefix(start.size());
  return true;
}

// The number as plain "-1200.00e3", or none.
std::optional<std::string> Plain(std::string_view text, Style style) {
  // This sign is more than one byte in UTF-8, so it is taken as a string and not as a char.
  constexpr std::string_view kCurrency = "¤";
  text = StringUtils::Trim(text);
  // The currency sign may stand before or after the leading sign, or at the end, but only once.
  bool money = style.money && Take(text, kCurrency);
  // Parentheses stand for a minus and count as the sign, so "(-5)" and "(5-)" are refused.
  const bool parentheses = style.money && Take(text, "(");
  bool negative = parentheses || Take(text, "-");
  bool sign = negative || Take(text, "+");
  if (style.money && !money) money = Take(text, kCurrency);

  std::string plain;
  bool digits = false, point = false;
  // Where the style allows thousands, commas are dropped between the first digit and the point.
  // The size of the groups doesn't matter: "1,2" is 12.
  for (; !text.empty(); text.remove_prefix(1)) {
    const char c = text.front();
    if (c >= '0' && c <= '9') {
      plain += c;
      digits = true;
    } else if (c == '.' && !point) {
      plain += c;
      point = true;
    } else if (c != ',' || !style.thousands || !digits || point)
      break;
  }
  if (!digits) return std::nullopt;
  // ".0" becomes "0.0", which leaves Whole a digit in front of the point.
  if (plain.front() == '.') plain.insert(0, 1, '0');

  if (style.exponent && (text.starts_with('e') || text.starts_with('E'))) {
    const auto begin = text.size() > 1 && (text[1] == '-' || text[1] == '+') ? 2u : 1u;
    const auto end = std::min(text.find_first_not_of("0123456789", begin), text.size());
    // An e without digits stays in the text, and what is left over at the end makes the whole
    // number unreadable.
    if (end > begin) {
      plain += text[1] == '-' ? "e-" : "e";
      plain += text.substr(begin, end - begin);
      text.remove_prefix(end);
    }
  }
  // A sign behind the number counts only if there was none in front: "5-" is -5, but "-5-" is
  // none.
  if (style.trailingSign && !sign) {
    negative = Take(text, "-");
    if (!negative) Take(text, "+");
  }
  if (style.money && !money) Take(text, kCurrency);
  if (parentheses && !Take(text, ")")) return std::nullopt;
  if (!text.empty()) return std::nullopt;
  // With kAny, "(1,200.5)" ends up here as "-1200.5".
  return negative ? "-" + plain : plain;
}

template <class T> std::optional<T> ReadReal(std::string_view text, Style style) {
  const auto plain = Plain(text, style);
  if (!plain) return std::nullopt;
  T value = 0;
  const auto [end, error] = std::from_chars(plain->data(), plain->data() + plain->size(), value);
  // A number too large for T is an error as well, so ToFloat("1e99") is 0.
  return error == std::errc() ? std::optional(value) : std::nullopt;
}

// Decimals are fine as long as they are all 0.
template <class T> T Whole(std::string_view text) {
  const auto plain = Plain(text, kNumber).value_or("");
  const auto point = std::min(plain.find('.'), plain.size());
  // "1200.00" has only zeros after the point and goes on as "1200"; the 5 in "12.5" makes the
  // result 0.
  if (plain.find_first_not_of('0', std::min(point + 1, plain.size())) != plain.npos) return 0;
  return StringUtils::ReadWhole<T>(std::string_view(plain).substr(0, point)).value_or(0);
}

}  // namespace

std::uint8_t ToByte(std::string_view text) { return StringUtils::ReadWhole<std::uint8_t>(text).value_or(0); }
std::int8_t ToSbyte(std::string_view text) { return Whole<std::int8_t>(text); }
std::int16_t ToShort(std::string_view text) { return Whole<std::int16_t>(text); }
std::uint16_t ToUShort(std::string_view text) { return Whole<std::uint16_t>(text); }
std::int32_t ToInt(std::string_view text) { return Whole<std::int32_t>(text); }
std::uint32_t ToUInt(std::string_view text) { return Whole<std::uint32_t>(text); }
std::int64_t ToLong(std::string_view text) { return Whole<std::int64_t>(text); }
std::uint64_t ToULong(std::string_view text) { return Whole<std::uint64_t>(text); }

float ToFloat(std::string_view text) { return ReadReal<float>(text, kFloat).value_or(0); }
double ToDouble(std::string_view text) { return ReadReal<double>(text, kAny).value_or(0); }
long double ToDecimal(std::string_view text) { return ReadReal<long double>(text, kAny).value_or(0); }
std::optional<double> ReadReal(std::string_view text) { return ReadReal<double>(text, kFloat); }

Color HexToColor(std::string_view hex) {
  auto part = [hex](std::size_t at) {
    unsigned value = 0;
    // Too few digits leave the view empty, which is refused below.
    const auto digits = hex.size() >= at + 2 ? hex.substr(at, 2) : std::string_view();
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    // from_chars is content with the F of "FG"; only end shows that a character was left over.
    if (digits.empty() || error != std::errc() || end != digits.data() + digits.size())
      throw std::invalid_argument("\"" + std::string(hex) + "\" is no colour");
    // "FF" gives 255 / 255 = 1 and "80" gives 128 / 255, about 0.5.
    return static_cast<float>(value) / 255;
  };
  return {part(0), part(2), part(4), hex.size() >= 8 ? part(6) : 1};
}

}  // namespace StringExtension
