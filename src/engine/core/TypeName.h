#pragma once
// TypeName<T>() is the full name of a type with its namespaces, such as "GamePool::ObjectPoolManager".

#include <string_view>

namespace engine {

template <class T> constexpr std::string_view TypeName() {
  constexpr std::string_view function = __PRETTY_FUNCTION__;  // "... [with T = Name; ...]" or "... [T = Name]"
  constexpr auto begin = function.find("T = ") + 4;
  return function.substr(begin, function.find_first_of(";]", begin) - begin);
}

}  // namespace engine
