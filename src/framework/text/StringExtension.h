#pragma once
// StringExtension reads texts that people wrote: with blanks, signs, thousands separators and decimals. What can't be
// read or doesn't fit is 0.
//   ToInt(" -42 ") == -42;  ToInt("1,200.00") == 1200;  ToInt("12.5") == 0;  ToFloat("1e3") == 1000

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/core/Math.h"

namespace StringExtension {

bool IsEmptyString(std::string_view text);  // "" or "none"
bool ToBool(std::string_view text);         // "true" in any case

std::uint8_t ToByte(std::string_view text);  // blanks and a sign only
std::int8_t ToSbyte(std::string_view text);
std::int16_t ToShort(std::string_view text);
std::uint16_t ToUShort(std::string_view text);
std::int32_t ToInt(std::string_view text);
std::uint32_t ToUInt(std::string_view text);
std::int64_t ToLong(std::string_view text);
std::uint64_t ToULong(std::string_view text);

float ToFloat(std::string_view text);    // no separators
double ToDouble(std::string_view text);  // separators, "(5)" for -5 and a currency sign too
long double ToDecimal(std::string_view text);
std::optional<double> ReadReal(std::string_view text);  // as ToFloat reads; none when it can't be read

Color HexToColor(std::string_view hex);  // "FF8000" or "FF800080"; throws std::invalid_argument for anything else

}  // namespace StringExtension
