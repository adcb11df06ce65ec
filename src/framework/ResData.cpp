/*
 * Turns the config texts of tables into amounts and a count into display text. ParseList splits at
 * semicolons and leaves each piece to Parse.
 */
#include "framework/ResData.h"

#include "engine/core/Format.h"
#include "framework/text/StringUtils.h"

ResData ResData::Parse(std::string_view config) {
  if (config.empty() || config == "0") return {};
  // Numbers after the second are ignored: "101,50,9" gives 101 and 50.
  const auto numbers = StringUtils::Split(config, ',');
  if (numbers.size() < 2) {
    Log::Error("cfg:{0}", config);
    return {};
  }
  return {StringUtils::StringToInt(numbers[0]), StringUtils::StringToInt(numbers[1])};
}

std::optional<std::vector<ResData>> ResData::ParseList(std::string_view config) {
  if (config.empty()) return std::nullopt;
  std::vector<ResData> list;
  // An unreadable piece still adds an empty entry.
  for (auto piece : StringUtils::Split(config, ';')) list.push_back(Parse(piece));
  return list;
}

std::string ResData::GetValueTextFormat(const ResData& data) { return Format("{0:N0}", {data.count}); }
