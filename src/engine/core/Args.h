#pragma once
// Args carries the loose arguments of named events, opened windows and entered scenes.
//   events.DispatchEvent(EventEnum::ORDER_REFRESH, {MergeBoardEnum::Main, index});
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

// What copies, moves or ends a value is compiled once, in Args.cpp: nearly every source has some.
class Value {
 public:
  Value() noexcept;
  Value(const Value&);
  Value(Value&&) noexcept;
  Value& operator=(Value) noexcept;
  ~Value();
  template <class T>
  requires(!std::same_as<std::remove_cvref_t<T>, Value>) Value(T&& value) : Value() {
    using Plain = std::decay_t<T>;
    if constexpr (requires { typename Plain::Held; })
      *this = static_cast<const typename Plain::Held&>(value);
    else if constexpr (std::is_enum_v<Plain> || std::is_integral_v<Plain>)
      SetWhole(static_cast<std::int64_t>(value));
    else if constexpr (std::is_floating_point_v<Plain>)
      SetReal(static_cast<double>(value));
    else if constexpr (std::is_convertible_v<T, std::string_view>)
      SetText(value);
    else
      SetOther(std::any(std::forward<T>(value)));
  }

  template <class T> T Get(T fallback = {}) const {
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
      if (auto* whole = Whole()) return static_cast<T>(*whole);
      if (auto* real = Real()) return static_cast<T>(*real);
    } else if constexpr (std::is_same_v<T, std::string>) {
      if (auto* text = Text()) return *text;
    } else if (auto* value = std::any_cast<T>(Other())) {
      return *value;
    }
    return fallback;
  }
  bool IsWhole() const { return Whole(); }
  template <class T> bool Is() const {
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
      return Whole() || Real();
    else if constexpr (std::is_same_v<T, std::string>)
      return Text();
    else
      return std::any_cast<T>(Other());
  }

 private:
  void SetWhole(std::int64_t value);
  void SetReal(double value);
  void SetText(std::string_view value);
  void SetOther(std::any value);
  const std::int64_t* Whole() const;
  const double* Real() const;
  const std::string* Text() const;
  const std::any* Other() const;

  std::variant<std::monostate, std::int64_t, double, std::string, std::any> data_;
};

class Args : public std::vector<Value> {
 public:
  using std::vector<Value>::vector;
  Args() noexcept;
  Args(std::initializer_list<Value> values);
  Args(const Args&);
  Args(Args&&) noexcept;
  Args& operator=(Args) noexcept;
  ~Args();

  template <class T> T Get(std::size_t index, T fallback = {}) const {
    return index < size() ? (*this)[index].template Get<T>(std::move(fallback)) : fallback;
  }
};

}  // namespace engine
