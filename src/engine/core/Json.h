#pragma once
// Json is a document of unknown shape; ReadJson and WriteJson move typed values by their schema.
//   auto reply = Json::Parse(text);
//   int level = reply["player"]["level"].Get<int>(1);
//   ReadJson(text, row);                       absent members keep their value, unknown ones are ignored
//   std::string saved = WriteJson(record);     compact, members in the order of FIELDS

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/Schema.h"

namespace engine {

struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Json {
 public:
  using List = std::vector<Json>;
  using Object = std::vector<std::pair<std::string, Json>>;  // in the order of the document

  Json() = default;
  template <class T>
  requires std::is_arithmetic_v<T> Json(T value) {
    if constexpr (std::is_same_v<T, bool>)
      data_ = value;
    else if constexpr (std::is_floating_point_v<T>)
      data_ = static_cast<double>(value);
    else if constexpr (std::is_unsigned_v<T>)
      data_ = static_cast<std::uint64_t>(value);
    else
      data_ = static_cast<std::int64_t>(value);
  }
  Json(std::string value) : data_(std::move(value)) {}
  Json(const char* value) : data_(std::string(value)) {}
  Json(List value) : data_(std::move(value)) {}
  Json(Object value) : data_(std::move(value)) {}

  // Throws JsonError with the line when the text is no JSON.
  static Json Parse(std::string_view text);
  std::string Write(int indent = 0) const;

  bool IsNull() const { return data_.index() == 0; }
  bool IsNumber() const { return data_.index() >= 2 && data_.index() <= 4; }
  bool IsText() const { return std::holds_alternative<std::string>(data_); }
  bool IsList() const { return std::holds_alternative<List>(data_); }
  bool IsObject() const { return std::holds_alternative<Object>(data_); }

  bool Has(std::string_view member) const { return Find(member) != nullptr; }
  const Json* Find(std::string_view member) const;
  // A missing member or element reads as null.
  const Json& operator[](std::string_view member) const;
  const Json& operator[](std::size_t index) const;
  Json& Set(std::string_view member, Json value);  // adds the member or replaces its value; returns the value
  const List& Elements() const;                    // empty unless this is a list
  const Object& Members() const;                   // empty unless this is an object

  // The value as a number, boolean or text. Numbers written as text count as numbers and the other way round;
  // anything else, also a number that T can't hold, gives the fallback.
  template <class T> T Get(T fallback = {}) const { return TryGet<T>().value_or(std::move(fallback)); }
  template <class T> std::optional<T> TryGet() const {
    if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, bool> || std::is_same_v<T, double>) {
      return As<T>();
    } else if constexpr (std::is_floating_point_v<T>) {
      auto value = As<double>();
      return value ? std::optional(static_cast<T>(*value)) : std::nullopt;
    } else {
      auto value = As<std::conditional_t<std::is_unsigned_v<T>, std::uint64_t, std::int64_t>>();
      return value && std::in_range<T>(*value) ? std::optional(static_cast<T>(*value)) : std::nullopt;
    }
  }

 private:
  template <class T> std::optional<T> As() const;

  std::variant<std::monostate, bool, std::int64_t, std::uint64_t, double, std::string, List, Object> data_;
};

struct JsonStyle {
  int indent = 0;           // blanks a level; 0 writes everything on one line
  bool nullMembers = true;  // write empty holders as null, or leave them out
  bool ignoreCase = false;  // while reading, member names match whatever their case
};

// Fill a value in place: absent and null members keep what they have, list elements are appended, map entries set.
// A value of the wrong kind throws JsonError that names the member's path.
void ReadJson(std::string_view text, const Schema& schema, void* value, JsonStyle style = {});
void ReadJson(const Json& json, const Schema& schema, void* value, JsonStyle style = {});
std::string WriteJson(const Schema& schema, const void* value, JsonStyle style = {});

template <class Source, class T> void ReadJson(const Source& source, T& value, JsonStyle style = {}) {
  using Given =
      std::conditional_t<std::is_convertible_v<const Source&, std::string_view>, std::string_view, const Json&>;
  ReadJson(static_cast<Given>(source), GetSchema<T>(), &value, style);
}
template <class T> std::string WriteJson(const T& value, JsonStyle style = {}) {
  return WriteJson(GetSchema<T>(), &value, style);
}

}  // namespace engine
