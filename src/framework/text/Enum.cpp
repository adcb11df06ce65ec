/*
 * Reads the members of an enumeration from their source text into pairs of value and name, sorted
 * by value. EnumName relies on that order for its binary search, while EnumValue goes through the
 * names one by one. The names are views into the text, which has to outlive them.
 */
#include "framework/text/Enum.h"

#include <charconv>

EnumNames ReadEnum(std::string_view text) {
  EnumNames names;
  // Raised before each member, so the first is 0 unless it has a number: "A, B = 5, C" gives 0, 5
  // and 6.
  int value = -1;
  auto trim = [](std::string_view part) {
    const auto first = part.find_first_not_of(" \n"), last = part.find_last_not_of(" \n");
    return first == part.npos ? std::string_view() : part.substr(first, last - first + 1);
  };
  while (!text.empty()) {
    auto member = trim(text.substr(0, text.find(',')));
    // After the last comma find returns npos, and min then takes the whole rest.
    text.remove_prefix(std::min(text.size(), text.find(',')));
    if (!text.empty()) text.remove_prefix(1);
    ++value;
    if (const auto equals = member.find('='); equals != member.npos) {
      auto number = trim(member.substr(equals + 1));
      std::from_chars(number.data(), number.data() + number.size(), value);
      member = trim(member.substr(0, equals));
    }
    // A comma at the end can leave an empty member behind.
    if (!member.empty()) names.emplace_back(value, member);
  }
  std::ranges::stable_sort(names, {}, &EnumNames::value_type::first);
  return names;
}

std::string_view EnumName(const EnumNames& names, int value) {
  const auto found = std::ranges::lower_bound(names, value, {}, &EnumNames::value_type::first);
  return found != names.end() && found->first == value ? found->second : std::string_view();
}

std::optional<int> EnumValue(const EnumNames& names, std::string_view name) {
  const auto found = std::ranges::find(names, name, &EnumNames::value_type::second);
  return found != names.end() ? std::optional(found->first) : std::nullopt;
}
