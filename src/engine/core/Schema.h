#pragma once
// Schema tells at run time which fields a type has. One line in a class makes its fields readable and writable by
// name, for JSON (tables, save records, messages), for window templates and for the data inspector:
//   struct MergeLine : TableBase {
//     int Id = 0;
//     std::vector<int> Output;
//     FIELDS(MergeLine, Id, Output)
//   };
// The walkers over a schema are ordinary functions, so a new class costs a table of fields and no new code.
// A class that extends another one with fields says so: FIELDS_MORE(Button, Graphic, interactable).

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

struct Schema;
using SchemaOf = const Schema& (*)();

struct Field {
  std::string_view name;
  std::size_t offset = 0;
  SchemaOf schema = nullptr;
};

struct Schema {
  enum Kind { Bool, Int32, UInt32, Int64, UInt64, Float, Double, String, Record, List, Map, Holder, Text, Link } kind;
  std::string_view name;
  std::span<const Field> fields = {};  // of a Record, in order of declaration

  // Of a List, a Map and a Holder (an optional or shared value).
  SchemaOf element = nullptr;
  SchemaOf key = nullptr;
  std::size_t (*size)(const void*) = nullptr;
  void (*each)(const void*, void* context,
               void (*visit)(void* context, const void* key, const void* element)) = nullptr;
  void* (*add)(void*, const void* key) = nullptr;  // appends or finds an element and returns it
  void (*clear)(void*) = nullptr;
  void (*remove)(void*,
                 std::size_t index) = nullptr;  // of a List and a Map: the element that `each` visits as that one

  SchemaOf base = nullptr;  // of a Record that extends another one

  std::span<const std::string_view> names = {};  // of an enumeration, from 0 on; numbers without a name are empty

  // Of a Text, a value with a written form of its own, such as a colour.
  bool (*parse)(void*, std::string_view text) = nullptr;
  std::string (*print)(const void*) = nullptr;

  // Of a Link, a reference to an engine object. Linking an object of another type changes nothing and gives false.
  Object* (*linked)(const void*) = nullptr;
  bool (*link)(void*, Object*) = nullptr;

  void (*assign)(void* to, const void* from) = nullptr;
};

// Visits the fields of a record, those of its base first.
template <class F> void EachField(const Schema& record, void* value, F visit) {
  if (record.base) EachField(record.base(), value, visit);
  for (auto& field : record.fields) visit(field.schema(), static_cast<char*>(value) + field.offset);
}
// Copies field by field; what is no field stays as it is.
void CopyFields(const Schema& record, void* to, const void* from);
// A field by its name, those of the bases included; none when there is no such field.
const Field* FindField(const Schema& record, std::string_view name);
// Sets a value from its written form: a number, "true", an enumerator's name, a text, a colour, a list with commas.
// False when it can't be read that way; the value then keeps what it had.
bool ReadText(const Schema& schema, void* value, std::string_view text);

template <class T> struct SchemaFor;  // specialise it to teach the schema a new container
template <class T> const Schema& GetSchema() { return SchemaFor<T>::Get(); }

namespace detail {
template <class T> consteval Schema::Kind ScalarKind() {
  static_assert(sizeof(T) >= 4 || std::is_same_v<T, bool>, "a field is a bool or has at least four bytes");
  if constexpr (std::is_same_v<T, bool>)
    return Schema::Bool;
  else if constexpr (std::is_same_v<T, float>)
    return Schema::Float;
  else if constexpr (std::is_same_v<T, double>)
    return Schema::Double;
  else if constexpr (sizeof(T) <= 4)
    return std::is_unsigned_v<T> ? Schema::UInt32 : Schema::Int32;
  else
    return std::is_unsigned_v<T> ? Schema::UInt64 : Schema::Int64;
}
template <class T> void Assign(void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }
}  // namespace detail

template <class T>
requires std::is_arithmetic_v<T>
struct SchemaFor<T> {
  static const Schema& Get() {
    static constexpr Schema schema{.kind = detail::ScalarKind<T>(), .name = "number", .assign = &detail::Assign<T>};
    return schema;
  }
};

namespace detail {
// "Left" for Text::Left, nothing for a number that has no name.
template <auto Value> consteval std::string_view EnumeratorName() {
  constexpr std::string_view function = __PRETTY_FUNCTION__;  // "... [with auto Value = engine::Text::Left; ...]"
  constexpr auto begin = function.find("Value = ") + 8;
  constexpr auto value = function.substr(begin, function.find_first_of(";]", begin) - begin);
  return value[0] == '(' ? std::string_view() : value.substr(value.rfind(':') + 1);
}
template <class T, int... Values>
inline constexpr std::string_view kEnumerators[] = {EnumeratorName<static_cast<T>(Values)>()...};
template <class T, int... Values>
constexpr std::span<const std::string_view> Enumerators(std::integer_sequence<int, Values...>) {
  return kEnumerators<T, Values...>;
}
}  // namespace detail

template <class T>
requires std::is_enum_v<T>
struct SchemaFor<T> {
  static const Schema& Get() {
    static constexpr Schema schema{.kind = detail::ScalarKind<std::underlying_type_t<T>>(),
                                   .name = "choice",
                                   .names = detail::Enumerators<T>(std::make_integer_sequence<int, 16>()),
                                   .assign = &detail::Assign<T>};
    return schema;
  }
};

template <> struct SchemaFor<std::string> {
  static const Schema& Get() {
    static constexpr Schema schema{.kind = Schema::String, .name = "string", .assign = &detail::Assign<std::string>};
    return schema;
  }
};

template <class T>
requires requires { T::Fields(); }
struct SchemaFor<T> {
  static const Schema& Get() {
    static const Schema schema = [] {
      Schema record{.kind = Schema::Record, .name = T::kName, .fields = T::Fields()};
      if constexpr (requires { typename T::FieldsOfBase; }) record.base = T::BaseSchema();
      return record;
    }();
    return schema;
  }
};

// A type with Parse(std::string_view) -> bool and Print() -> std::string reads and writes as one text.
template <class T>
requires requires(T value, const T& read) {
  value.Parse(std::string_view());
  read.Print();
}
struct SchemaFor<T> {
  static const Schema& Get() {
    static constexpr Schema schema{
        .kind = Schema::Text,
        .name = "text",
        .parse = [](void* value, std::string_view text) { return static_cast<T*>(value)->Parse(text); },
        .print = [](const void* value) { return static_cast<const T*>(value)->Print(); },
        .assign = &detail::Assign<T>};
    return schema;
  }
};

template <class L, class E> struct ListSchema {
  static const Schema& Get() {
    static const Schema schema{
        .kind = Schema::List,
        .name = "list",
        .element = &GetSchema<E>,
        .size = [](const void* list) { return static_cast<const L*>(list)->size(); },
        .each =
            [](const void* list, void* context, void (*visit)(void*, const void*, const void*)) {
              for (auto& element : *static_cast<const L*>(list)) visit(context, nullptr, &element);
            },
        .add = [](void* list, const void*) -> void* { return &static_cast<L*>(list)->emplace_back(); },
        .clear = [](void* list) { static_cast<L*>(list)->clear(); },
        .remove =
            [](void* list, std::size_t index) {
              auto& elements = *static_cast<L*>(list);
              elements.erase(elements.begin() + static_cast<std::ptrdiff_t>(index));
            },
        .assign = &detail::Assign<L>};
    return schema;
  }
};
template <class E> struct SchemaFor<std::vector<E>> : ListSchema<std::vector<E>, E> {};

template <class M, class K, class E> struct MapSchema {
  static const Schema& Get() {
    static const Schema schema{
        .kind = Schema::Map,
        .name = "map",
        .element = &GetSchema<E>,
        .key = &GetSchema<K>,
        .size = [](const void* map) { return static_cast<const M*>(map)->size(); },
        .each =
            [](const void* map, void* context, void (*visit)(void*, const void*, const void*)) {
              for (auto& [key, element] : *static_cast<const M*>(map)) visit(context, &key, &element);
            },
        .add = [](void* map, const void* key) -> void* {
          return &(*static_cast<M*>(map))[*static_cast<const K*>(key)];
        },
        .clear = [](void* map) { static_cast<M*>(map)->clear(); },
        .remove =
            [](void* map, std::size_t index) {
              auto& entries = *static_cast<M*>(map);
              entries.erase(K(std::next(entries.begin(), static_cast<std::ptrdiff_t>(index))->first));
            },
        .assign = &detail::Assign<M>};
    return schema;
  }
};
template <class K, class E> struct SchemaFor<std::map<K, E>> : MapSchema<std::map<K, E>, K, E> {};

// A shared record is made on first use, like an absent optional value.
template <class T> struct SchemaFor<std::shared_ptr<T>> {
  static const Schema& Get() {
    static const Schema schema{.kind = Schema::Holder,
                               .name = "shared",
                               .element = &GetSchema<T>,
                               .size = [](const void* held) -> std::size_t {
                                 return *static_cast<const std::shared_ptr<T>*>(held) != nullptr;
                               },
                               .each =
                                   [](const void* held, void* context, void (*visit)(void*, const void*, const void*)) {
                                     if (auto& value = *static_cast<const std::shared_ptr<T>*>(held))
                                       visit(context, nullptr, value.get());
                                   },
                               .add = [](void* held, const void*) -> void* {
                                 auto& value = *static_cast<std::shared_ptr<T>*>(held);
                                 if (!value) value = std::make_shared<T>();
                                 return value.get();
                               },
                               .clear = [](void* held) { static_cast<std::shared_ptr<T>*>(held)->reset(); },
                               .assign = &detail::Assign<std::shared_ptr<T>>};
    return schema;
  }
};

template <class T> struct SchemaFor<Ref<T>> {
  static const Schema& Get() {
    static constexpr Schema schema{
        .kind = Schema::Link,
        .name = "link",
        .linked = [](const void* ref) -> Object* { return static_cast<const Ref<T>*>(ref)->get(); },
        .link =
            [](void* ref, Object* object) {
              auto* target = dynamic_cast<T*>(object);
              if (object && !target) return false;
              *static_cast<Ref<T>*>(ref) = target;
              return true;
            },
        .assign = &detail::Assign<Ref<T>>};
    return schema;
  }
};

}  // namespace engine

// FIELDS_MORE(Type, Base, a, b, ...) adds fields to those of the base class.
#define FIELDS_MORE(Type, Base, ...)                                            \
  using FieldsOfBase = Base;                                                    \
  static ::engine::SchemaOf BaseSchema() { return &::engine::GetSchema<Base>; } \
  FIELDS(Type, __VA_ARGS__)

// FIELDS(Type, a, b, ...) inside a class lists the fields that its schema shows, in this order. The list is a template
// so that only sources which ask for the schema pay for compiling it.
#define FIELDS(Type, ...)                                                          \
  static constexpr std::string_view kName = #Type;                                 \
  template <class Self_ = Type> static std::span<const ::engine::Field> Fields() { \
    static constexpr ::engine::Field fields[] = {{}, FIELDS_EACH(__VA_ARGS__)};    \
    return std::span(fields).subspan(1);                                           \
  }
#define FIELDS_ONE(field) {#field, offsetof(Self_, field), &::engine::GetSchema<decltype(Self_::field)>},

// Every scan reads the whole list again, so each takes eight fields: 31 scans are enough for 250.
#define FIELDS_EACH(...) __VA_OPT__(FIELDS_SCAN(FIELDS_1(__VA_ARGS__)))
#define FIELDS_SCAN(...) FIELDS_SCAN2(FIELDS_SCAN2(FIELDS_SCAN2(FIELDS_SCAN2(FIELDS_SCAN2(__VA_ARGS__)))))
#define FIELDS_SCAN2(...) FIELDS_SCAN1(FIELDS_SCAN1(FIELDS_SCAN1(FIELDS_SCAN1(FIELDS_SCAN1(__VA_ARGS__)))))
#define FIELDS_SCAN1(...) __VA_ARGS__
#define FIELDS_1(field, ...) FIELDS_ONE(field) __VA_OPT__(FIELDS_2(__VA_ARGS__))
#define FIELDS_2(field, ...) FIELDS_ONE(field) __VA_OPT__(FIELDS_3(__VA_ARGS__))
#define FIELDS_3(field, ...) FIELDS_ONE(field) __VA_OPT__(FIELDS_4(__VA_ARGS__))
#define FIELDS_4(field, ...) FIELDS_ONE(field) __VA_OPT__(FIELDS_5(__VA_ARGS__))
#define FIELDS_5(field, ...) FIELDS_ONE(field) __VA_OPT__(FIELDS_6(__VA_ARGS__))
#define FIELDS_6(field, ...) FIELDS_ONE(field) __VA_OPT__(FIELDS_7(__VA_ARGS__))
#define FIELDS_7(field, ...) FIELDS_ONE(field) __VA_OPT__(FIELDS_8(__VA_ARGS__))
#define FIELDS_8(field, ...) FIELDS_ONE(field) __VA_OPT__(FIELDS_AGAIN FIELDS_PARENS(__VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_1
#define FIELDS_PARENS ()
