#pragma once
// Args carries the loose arguments of named events, opened windows and entered scenes.
//   events.Dispatch(EventEnum::ORDER_REFRESH, {MergeBoardEnum::Main, index});
//   int index = args.Get<int>(1, -1);
// Numbers and enumerations convert into each other; any other value comes back as the type it went in as.
// A member of a save record counts as the value it holds. A missing or mistyped argument gives the fallback.

#include <any>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

namespace engine {

class Value {
 public:
  Value() = default;
  template <class T>
  requires(!std::same_as<std::remove_cvref_t<T>, Value>) Value(T&& value) {
    using Plain = std::decay_t<T>;
    if constexpr (requires { typename Plain::Held; })
      *this = static_cast<const typename Plain::Held&>(value);
    else if constexpr (std::is_enum_v<Plain>)
      data_ = static_cast<std::int64_t>(value);
    else if constexpr (std::is_floating_point_v<Plain>)
      data_ = static_cast<double>(value);
    else if constexpr (std::is_integral_v<Plain>)
      data_ = static_cast<std::int64_t>(value);
    else if constexpr (std::is_convertible_v<T, std::string_view>)
      data_ = std::string(std::string_view(value));
    else
      data_ = std::any(std::forward<T>(value));
  }

  template <class T> T Get(T fallback = {}) const {
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
      if (auto* whole = std::get_if<std::int64_t>(&data_)) return static_cast<T>(*whole);
      if (auto* real = std::get_if<double>(&data_)) return static_cast<T>(*real);
    } else if constexpr (std::is_same_v<T, std::string>) {
      if (auto* text = std::get_if<std::string>(&data_)) return *text;
    } else if (auto* other = std::get_if<std::any>(&data_)) {
      if (auto* value = std::any_cast<T>(other)) return *value;
    }
    return fallback;
  }
  bool IsWhole() const { return data_.index() == 1; }
  template <class T> bool Is() const {
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
      return data_.index() == 1 || data_.index() == 2;
    else if constexpr (std::is_same_v<T, std::string>)
      return data_.index() == 3;
    else
      return data_.index() == 4 && std::any_cast<T>(&std::get<std::any>(data_));
  }

 private:
  std::variant<std::monostate, std::int64_t, double, std::string, std::any> data_;
};

class Args : public std::vector<Value> {
 public:
  using std::vector<Value>::vector;
  Args(std::initializer_list<Value> values) : std::vector<Value>(values) {}
  template <class T> T Get(std::size_t index, T fallback = {}) const {
    return index < size() ? (*this)[index].template Get<T>(std::move(fallback)) : fallback;
  }
};

}  // namespace engine
