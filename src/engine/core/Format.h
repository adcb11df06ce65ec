#pragma once
// Format fills a text with values at run time. Localised texts, tables and log lines are written this way:
//   Format("{0} of {1:D2}", {5, 7})  ->  "5 of 07"
// A place may have an alignment and a format: "{0,8:N2}". Known formats: D, N, F, C, P and X with a number of digits,
// and patterns such as "#0.0" or "0.##". "{{" and "}}" are braces. Output never depends on the machine's locale.

#include <string>
#include <string_view>

#include "engine/core/Args.h"

namespace engine {

// A place that has no value, or a pattern that can't be read, throws std::invalid_argument.
std::string Format(std::string_view pattern, const Args& values);

// The text of one value, as "{0}" shows it: shortest decimals for reals.
std::string ToText(const Value& value, std::string_view format = {});

}  // namespace engine
