#pragma once
// Enumerations whose values are known by name, where tables, analytics or the log write them.
//   NAMED_ENUM(enum class, FuncType, None = 0, Shop = 3, Bank)
//   EnumName(FuncType::Bank) == "Bank";  EnumValue<FuncType>("Shop") == FuncType::Shop;  EnumHas<FuncType>(4)

#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#define NAMED_ENUM(kind, Type, ...) \
  kind Type : int{__VA_ARGS__};     \
  constexpr std::string_view EnumText(Type) { return #__VA_ARGS__; }

using EnumNames = std::vector<std::pair<int, std::string_view>>;
EnumNames ReadEnum(std::string_view text);  // "A, B = 5, C", sorted by value; of equal values the first comes first

template <class T> const EnumNames& NamesOf() {
  static const EnumNames names = ReadEnum(EnumText(T{}));
  return names;
}

std::string_view EnumName(const EnumNames& names, int value);
std::optional<int> EnumValue(const EnumNames& names, std::string_view name);

// Empty for a number that is no member.
template <class T> std::string_view EnumName(T value) { return EnumName(NamesOf<T>(), static_cast<int>(value)); }
template <class T> bool EnumHas(int value) { return !EnumName(NamesOf<T>(), value).empty(); }
template <class T> std::optional<T> EnumValue(std::string_view name) {
  auto value = EnumValue(NamesOf<T>(), name);
  return value ? std::optional(static_cast<T>(*value)) : std::nullopt;
}
