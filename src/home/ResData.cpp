#include "home/ResData.h"

#include "engine/Format.h"
#include "framework/StringUtils.h"

ResData ResData::Parse(std::string_view config) {
  if (config.empty() || config == "0") return {};
  const auto comma = config.find(',');
  if (comma == config.npos) {
    Log::Error("cfg:{0}", config);
    return {};
  }
  auto count = config.substr(comma + 1);
  return {StringUtils::StringToInt(config.substr(0, comma)), StringUtils::StringToInt(count.substr(0, count.find(',')))};
}

std::optional<std::vector<ResData>> ResData::ParseList(std::string_view config) {
  if (config.empty()) return std::nullopt;
  std::vector<ResData> list;
  for (auto piece : StringUtils::Split(config, ';')) list.push_back(Parse(piece));
  return list;
}

std::string ResData::GetValueTextFormat(const ResData& data) { return Format("{0:N0}", {data.count}); }
