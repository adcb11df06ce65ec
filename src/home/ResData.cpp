#include "home/ResData.h"

#include <charconv>

#include "engine/Format.h"

namespace {
int ToInt(std::string_view text) {
  const auto first = text.find_first_not_of(' ');
  const auto digits = first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(' ') + 1 - first);
  const auto* end = digits.data() + digits.size();
  int value = 0;
  const auto [stop, error] = std::from_chars(digits.data() + digits.starts_with('+'), end, value);
  if (error == std::errc() && stop == end) return value;
  Log::Error("\"{0}\" is not a whole number", text);
  return 0;
}
}  // namespace

ResData ResData::Parse(std::string_view config) {
  if (config.empty() || config == "0") return {};
  const auto comma = config.find(',');
  if (comma == config.npos) {
    Log::Error("cfg:{0}", config);
    return {};
  }
  auto count = config.substr(comma + 1);
  return {ToInt(config.substr(0, comma)), ToInt(count.substr(0, count.find(',')))};
}

std::optional<std::vector<ResData>> ResData::ParseList(std::string_view config) {
  if (config.empty()) return std::nullopt;
  std::vector<ResData> list;
  while (true) {
    const auto end = config.find(';');
    list.push_back(Parse(config.substr(0, end)));
    if (end == config.npos) return list;
    config.remove_prefix(end + 1);
  }
}

std::string ResData::GetValueTextFormat(const ResData& data) { return Format("{0:N0}", {data.count}); }
