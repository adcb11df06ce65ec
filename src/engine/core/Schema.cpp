/*
 * Copies, finds and reads values whose type is known only from a Schema, through untyped pointers
 * and field offsets. The walkers recurse: CopyFields into bases and nested records, ReadText
 * through ReadList into each element.
 */
#include "engine/core/Schema.h"

#include <algorithm>
#include <charconv>

namespace engine {

void CopyFields(const Schema& record, void* to, const void* from) {
  // The base gets the same addresses, so it must sit at the very start of the derived object.
  if (record.base) CopyFields(record.base(), to, from);
  for (auto& field : record.fields) {
    auto& schema = field.schema();
    auto* target = static_cast<char*>(to) + field.offset;
    auto* source = static_cast<const char*>(from) + field.offset;
    // Schemas made by FIELDS have no assign, so a nested record is copied by its own fields; lists
    // and maps are assigned whole.
    if (schema.kind == Schema::Record)
      CopyFields(schema, target, source);
    else
      schema.assign(target, source);
  }
}

const Field* FindField(const Schema& record, std::string_view name) {
  // Own fields come first, so one hides a base field of the same name.
  const auto found = std::ranges::find(record.fields, name, &Field::name);
  if (found != record.fields.end()) return &*found;
  return record.base ? FindField(record.base(), name) : nullptr;
}

namespace {

std::string_view Trim(std::string_view text) {
  const auto begin = text.find_first_not_of(" \t\r\n");
  return begin == text.npos ? std::string_view() : text.substr(begin, text.find_last_not_of(" \t\r\n") - begin + 1);
}

template <class T> bool ReadNumber(void* value, std::string_view text) {
  T read{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
  // The number must take up the whole text: "12x" fails and leaves the value alone.
  if (error != std::errc() || end != text.data() + text.size()) return false;
  *static_cast<T*>(value) = read;
  return true;
}

bool ReadList(const Schema& schema, void* list, std::string_view text) {
  schema.clear(list);
  while (!text.empty()) {
    const auto comma = text.find(',');
    if (!ReadText(schema.element(), schema.add(list, nullptr), Trim(text.substr(0, comma)))) return false;
    // A comma at the end adds no element: "1,2," gives two. An empty part in the middle is still
    // read, and fails for numbers.
    text = comma == text.npos ? std::string_view() : text.substr(comma + 1);
  }
  return true;
}

}  // namespace

bool ReadText(const Schema& schema, void* value, std::string_view text) {
  // The position of a name is its number, which is read again by a schema without names. Other
  // text falls through, so "3" works too. Empty text is kept out because it would match the first
  // number without a name.
  if (!schema.names.empty() && !text.empty())
    if (const auto name = std::ranges::find(schema.names, text); name != schema.names.end())
      return ReadText({.kind = schema.kind}, value, std::to_string(name - schema.names.begin()));
  switch (schema.kind) {
    case Schema::Bool:
      if (text != "true" && text != "false") return false;
      *static_cast<bool*>(value) = text == "true";
      return true;
    case Schema::Int32: return ReadNumber<std::int32_t>(value, text);
    case Schema::UInt32: return ReadNumber<std::uint32_t>(value, text);
    case Schema::Int64: return ReadNumber<std::int64_t>(value, text);
    case Schema::UInt64: return ReadNumber<std::uint64_t>(value, text);
    case Schema::Float: return ReadNumber<float>(value, text);
    case Schema::Double: return ReadNumber<double>(value, text);
    case Schema::String: *static_cast<std::string*>(value) = text; return true;
    case Schema::Text: return schema.parse(value, text);
    case Schema::List: return ReadList(schema, value, text);
    // Records, maps, holders and links have no written form here.
    default: return false;
  }
}

}  // namespace engine
