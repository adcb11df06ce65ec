/*
 * Converts between JSON text, the Json tree and typed values described by a Schema. Reading takes
 * two passes: Json::Parse lets the rapidjson reader drive Builder, which stacks values up into a
 * tree, then Filler walks tree and schema side by side and stores into memory. Writing typed
 * values needs no tree: Writer follows the schema through memory and tells a rapidjson writer,
 * which Written sets up. Text that can't be parsed and values that don't fit their field end in a
 * JsonError.
 */
#include "engine/core/Json.h"

#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {

namespace {

constexpr int kDeepest = 200;  // levels of lists and objects; a hostile text never exhausts the stack

// Takes the text only if the whole of it is a number that T can hold. from_chars stops at the
// first foreign character, so "12x" gives nothing, and neither does an overflow.
template <class T> std::optional<T> ReadNumber(std::string_view text) {
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

// Nearly all numbers of a document are whole and short. This takes half the time for them.
std::optional<std::int64_t> ReadShortNumber(std::string_view text) {
  // Nine digits stay below 10^9, so the sum can't overflow. A sign, point or exponent leaves the
  // number to the slower readings.
  constexpr std::size_t kShort = 9;
  if (text.size() > kShort) return {};
  std::int64_t value = 0;
  for (char digit : text) {
    if (digit < '0' || digit > '9') return {};
    value = value * 10 + (digit - '0');
  }
  return value;
}

// Makes a Json of what the reader finds.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
 public:
  // Call it only after a successful parse, when the root is the one value left on the stack.
  Json Document() && { return std::move(values_.back()); }

  bool Null() { return Add({}); }
  bool Bool(bool value) { return Add(value); }
  bool String(const char* text, rapidjson::SizeType size, bool) { return Add(std::string(text, size)); }
  // The library's own reckoning may be off in the last digits, and a save has to read back as it was written.
  bool RawNumber(const char* text, rapidjson::SizeType size, bool) {
    // The order picks the narrowest exact kind: 18446744073709551615 fails as int64 and fits
    // uint64, while fractions, exponents and larger wholes become double. 1e400 fits none, and the
    // false returned stops the reader.
    const std::string_view digits(text, size);
    if (const auto value = ReadShortNumber(digits)) return Add(*value);
    if (const auto value = ReadNumber<std::int64_t>(digits)) return Add(*value);
    if (const auto value = ReadNumber<std::uint64_t>(digits)) return Add(*value);
    const auto value = ReadNumber<double>(digits);
    return value && Add(*value);
  }

  // False makes the reader stop with a termination error, which Parse turns into its own message.
  bool StartObject() { return ++depth_ <= kDeepest; }
  bool Key(const char* text, rapidjson::SizeType size, bool) {
    names_.emplace_back(text, size);
    return true;
  }
  bool EndObject(rapidjson::SizeType count) {
    Json::Object members;
    members.reserve(count);
    // Inner lists and objects have already shrunk to one value each, so the last count entries of
    // both stacks belong to this object. Counting i down starts at the earliest of them and keeps
    // the document's order.
    for (auto i = count; i > 0; --i)
      members.emplace_back(std::move(*(names_.end() - i)), std::move(*(values_.end() - i)));
    names_.resize(names_.size() - count);
    return Close(count, std::move(members));
  }

  bool StartArray() { return ++depth_ <= kDeepest; }
  bool EndArray(rapidjson::SizeType count) {
    return Close(count, Json::List(std::move_iterator(values_.end() - count), std::move_iterator(values_.end())));
  }

 private:
  bool Add(Json value) {
    values_.push_back(std::move(value));
    return true;
  }
  // The children have been moved into whole before this runs, so the cut drops only emptied
  // shells. Then the container takes their place as a single value of its parent.
  bool Close(std::size_t count, Json whole) {
    --depth_;
    values_.resize(values_.size() - count);
    return Add(std::move(whole));
  }

  std::vector<Json> values_;  // of all lists and objects that are open
  std::vector<std::string> names_;
  int depth_ = 0;
};

// A name that was cut off in the middle of an emoji shouldn't cost the whole document. Empty when the text is sound.
std::string WithoutHalfPairs(std::string_view text) {
  auto half = [text](std::size_t at, std::string_view kinds) {
    return at + 6 <= text.size() && (text.substr(at, 3) == "\\ud" || text.substr(at, 3) == "\\uD") &&
           kinds.find(text[at + 3]) != kinds.npos;
  };
  constexpr std::string_view kFirst = "89abAB", kSecond = "cdefCDEF";
  std::string mended;
  for (auto at = text.find('\\'); at != text.npos; at = text.find('\\', at + 2)) {
    if (half(at, kFirst) && half(at + 6, kSecond)) {
      at += 6;
    } else if (half(at, kFirst) || half(at, kSecond)) {
      // The text is copied only at the first find. A replacement is as long as what it replaces,
      // so offsets found in text also fit mended, and line numbers in errors stay right.
      if (mended.empty()) mended = text;
      mended.replace(at + 2, 4, "FFFD");
    }
  }
  return mended;
}

// The members rapidjson's writers need of an output stream, collecting into a string.
struct Output {
  using Ch = char;
  void Put(char letter) { text += letter; }
  void Flush() {}
  std::string text;
};

// Tells values to one of the library's writers.
template <class Out> class Writer {
 public:
  Writer(Out& out, JsonStyle style) : out_(out), style_(style) {}

  // bool has to come first, as it would also pass as a number. JSON has no infinity or NaN, so
  // these are written as null.
  template <class T> void Plain(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      out_.Bool(value);
    } else if constexpr (std::is_convertible_v<T, std::string_view>) {
      out_.String(value.data(), static_cast<rapidjson::SizeType>(value.size()));
    } else if (std::isfinite(static_cast<double>(value))) {
      // The overload for the value's own type matters: 0.1f gives 0.1, but widened to double it
      // would give 0.10000000149011612.
      char digits[32];  // as few as read back the same, also of a float
      const auto* end = std::to_chars(digits, std::end(digits), value).ptr;
      out_.RawValue(digits, static_cast<std::size_t>(end - digits), rapidjson::kNumberType);
    } else {
      out_.Null();
    }
  }

  void Value(const Schema& schema, const void* value) {
    // The argument only names the type to read the memory as; its value is unused.
    auto as = [value]<class T>(T) -> const T& { return *static_cast<const T*>(value); };
    switch (schema.kind) {
      case Schema::Bool: return Plain(as(bool()));
      case Schema::Int32: return Plain(as(std::int32_t()));
      case Schema::UInt32: return Plain(as(std::uint32_t()));
      case Schema::Int64: return Plain(as(std::int64_t()));
      case Schema::UInt64: return Plain(as(std::uint64_t()));
      case Schema::Float: return Plain(as(float()));
      case Schema::Double: return Plain(as(double()));
      case Schema::String: return Plain(*static_cast<const std::string*>(value));
      case Schema::Text: return Plain(schema.print(value));
      // Links aren't stored. Filler likewise passes over whatever stands in their place.
      case Schema::Link: out_.Null(); return;
      case Schema::Record:
        out_.StartObject();
        Members(schema, value);
        out_.EndObject();
        return;
      case Schema::List:
        out_.StartArray();
        Elements(schema, value);
        out_.EndArray();
        return;
      case Schema::Map:
        out_.StartObject();
        Each(schema, value,
             [this, &keys = schema.key(), &element = schema.element()](const void* key, const void* item) {
               // JSON names have to be text, so the key -3 becomes "-3". Filler's AddKey turns it
               // back.
               Plain(keys.kind == Schema::String ? *static_cast<const std::string*>(key) : WriteJson(keys, key));
               Value(element, item);
             });
        out_.EndObject();
        return;
      case Schema::Holder:
        // A filled holder is written as its bare element, without brackets; an empty one has no
        // element to visit, so null stands alone.
        if (schema.size(value) == 0) out_.Null();
        Elements(schema, value);
    }
  }

 private:
  void Members(const Schema& record, const void* value) {
    // Base members come first, at every level of inheritance. The base gets the same address, so
    // its offsets have to count from there.
    if (record.base) Members(record.base(), value);
    for (auto& field : record.fields) {
      auto& schema = field.schema();
      auto* member = static_cast<const char*>(value) + field.offset;
      // This has to be decided before the name goes out, since a name without a value would break
      // the object.
      if (!style_.nullMembers && schema.kind == Schema::Holder && schema.size(member) == 0) continue;
      Plain(field.name);
      Value(schema, member);
    }
  }

  void Elements(const Schema& container, const void* value) {
    Each(container, value,
         [this, &element = container.element()](const void*, const void* item) { Value(element, item); });
  }

  // each takes a plain function and a context pointer, so the lambda captures nothing and finds
  // visit through the context. visit lives in this call's frame and mustn't be kept beyond it.
  template <class F> static void Each(const Schema& container, const void* value, F visit) {
    container.each(value, &visit,
                   [](void* context, const void* key, const void* item) { (*static_cast<F*>(context))(key, item); });
  }

  Out& out_;
  JsonStyle style_;
};

// The two rapidjson writers are unrelated types, so tell has to be generic and is compiled for
// both.
template <class Tell> std::string Written(int indent, Tell tell) {
  Output output;
  if (indent == 0) {
    rapidjson::Writer<Output> out(output);
    tell(out);
  } else {
    rapidjson::PrettyWriter<Output> out(output);
    out.SetIndent(' ', static_cast<unsigned>(indent));
    tell(out);
  }
  return std::move(output.text);
}

// Where in a document a value stands, told only when something is wrong with it.
struct Place {
  // Points to a Place in a caller's frame, so a Place mustn't outlive the call it was made for.
  // Nothing is allocated until Path joins the steps.
  const Place* outer = nullptr;
  std::string_view name = {};
  std::size_t index = 0;

  std::string Path() const {
    if (!outer) return {};
    auto path = outer->Path();
    // A step without a name is a list element: "shelves", "5", "books" and index 1 join to
    // shelves.5.books[1].
    if (name.empty()) return path + '[' + std::to_string(index) + ']';
    return path.empty() ? std::string(name) : path + '.' + std::string(name);
  }
};

// Only A to Z are folded, whatever the locale; other letters have to match byte for byte.
bool SameName(std::string_view a, std::string_view b, bool ignoreCase) {
  auto lower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; };
  if (!ignoreCase) return a == b;
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

class Filler {
 public:
  explicit Filler(JsonStyle style) : style_(style) {}

  void Fill(const Json& json, const Schema& schema, void* value, const Place& place) const {
    // Standing before the switch, this keeps null from ever being of the wrong kind. A null list
    // element has already been appended by then and stays as add made it.
    if (json.IsNull()) return;
    switch (schema.kind) {
      case Schema::Bool: return Set<bool>(json, value, place);
      case Schema::Int32: return Set<std::int32_t>(json, value, place);
      case Schema::UInt32: return Set<std::uint32_t>(json, value, place);
      case Schema::Int64: return Set<std::int64_t>(json, value, place);
      case Schema::UInt64: return Set<std::uint64_t>(json, value, place);
      case Schema::Float: return Set<float>(json, value, place);
      case Schema::Double: return Set<double>(json, value, place);
      case Schema::String: return Set<std::string>(json, value, place);
      case Schema::Text:
        if (!json.IsText() || !schema.parse(value, json.Get<std::string>())) Fail(json, schema, place);
        return;
      case Schema::Link: return;
      // A holder is no step of the path, so the place is passed on unchanged.
      case Schema::Holder: return Fill(json, schema.element(), schema.add(value, nullptr), place);
      case Schema::Record:
        if (!json.IsObject()) Fail(json, schema, place);
        return Members(json.Members(), schema, value, place);
      case Schema::List: {
        if (!json.IsList()) Fail(json, schema, place);
        auto& element = schema.element();
        // Counts the document's elements, not the list's: with elements already there, the path
        // still tells the position in the text.
        std::size_t index = 0;
        for (auto& item : json.Elements())
          FillElement(item, element, schema.add(value, nullptr), {&place, {}, index++});
        return;
      }
      case Schema::Map: {
        if (!json.IsObject()) Fail(json, schema, place);
        auto& element = schema.element();
        for (auto& [name, item] : json.Members()) {
          Place inner{&place, name};
          FillElement(item, element, AddKey(schema, value, name, inner), inner);
        }
      }
    }
  }

 private:
  // Whoever walks a list or a map of records expects one in every place: null reads as its defaults.
  void FillElement(const Json& json, const Schema& schema, void* value, const Place& place) const {
    // Needed because Fill returns on null before it makes the record. For other items Fill calls
    // add a second time, so a holder's add has to bear that.
    if (schema.kind == Schema::Holder && schema.element().kind == Schema::Record) schema.add(value, nullptr);
    Fill(json, schema, value, place);
  }

  [[noreturn]] static void Fail(const Json& json, const Schema& schema, const Place& place) {
    // Forty characters of the value are enough to recognise it, and keep a long list out of the
    // message.
    throw JsonError(place.Path() + ": " + json.Write().substr(0, 40) + " is no " + std::string(schema.name));
  }

  template <class T> static void Set(const Json& json, void* value, const Place& place) {
    // TryGet converts and checks the range: "12" fills a number, but 3000000000 fails for an
    // int32.
    auto read = json.TryGet<T>();
    if (!read) Fail(json, GetSchema<T>(), place);
    *static_cast<T*>(value) = std::move(*read);
  }

  static void* AddKey(const Schema& map, void* value, const std::string& name, const Place& place) {
    auto& schema = map.key();
    if (schema.kind == Schema::String) return map.add(value, &name);
    // A name such as "5" goes through Fill as a text and is converted like any value. A number of
    // fewer bytes lies at the start of key, where add reads it by its own type.
    std::uint64_t key = 0;  // room for any number
    Filler({}).Fill(name, schema, &key, place);
    return map.add(value, &key);
  }

  // Members mostly come in the order of the fields, so the search starts behind the last one found.
  void Members(const Json::Object& members, const Schema& record, void* value, const Place& place) const {
    // Each level goes through all members itself and ignores the names it doesn't know.
    if (record.base) Members(members, record.base(), value, place);
    std::size_t next = 0, count = record.fields.size();
    for (auto& [name, member] : members) {
      // With the fields rooms, visitors, light, finding visitors at 1 leaves next at 2, so light
      // matches at the first try. An unknown name moves next by a full count, which modulo count
      // is the same field again. A name that comes twice is filled twice.
      for (std::size_t tried = 0; tried < count; ++tried, ++next) {
        auto& field = record.fields[next % count];
        if (!SameName(field.name, name, style_.ignoreCase)) continue;
        Fill(member, field.schema(), static_cast<char*>(value) + field.offset, {&place, name});
        ++next;
        break;
      }
    }
  }

  JsonStyle style_;
};

template <class T> std::optional<T> ToWhole(double value) {
  // These powers of two are exact as doubles, while the largest int64 would round up to 2^63, so
  // the upper end is excluded. 2.5 fails the comparison with its floor, and NaN fails them all.
  constexpr double kEnd = std::is_signed_v<T> ? 0x1p63 : 0x1p64;
  bool fits = value >= (std::is_signed_v<T> ? -kEnd : 0) && value < kEnd && value == std::floor(value);
  return fits ? std::optional(static_cast<T>(value)) : std::nullopt;
}

// Returned by reference for whatever is missing, which lets json["a"]["b"] go on through absent
// members.
const Json kNull;

}  // namespace

Json Json::Parse(std::string_view text) {
  // A byte order mark is no part of JSON, and the reader would refuse it.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  // text may point into mended from here on, so mended has to live until the end of the function.
  const auto mended = WithoutHalfPairs(text);
  if (!mended.empty()) text = mended;
  rapidjson::MemoryStream stream(text.data(), text.size());
  Builder builder;
  auto result = rapidjson::Reader().Parse<rapidjson::kParseNumbersAsStringsFlag>(stream, builder);
  // The reader takes a zero byte for the end of the text. Success with characters left over means
  // that such a byte came early, so it is turned into an error.
  if (result && stream.Tell() < text.size()) result.Set(rapidjson::kParseErrorDocumentRootNotSingular, stream.Tell());
  if (result) return std::move(builder).Document();
  // Termination is what the reader reports when a Builder method returned false, which happens for
  // depth and for numbers.
  const bool refused = result.Code() == rapidjson::kParseErrorTermination;
  throw JsonError(
      "line " + std::to_string(1 + std::ranges::count(text.substr(0, result.Offset()), '\n')) + ": " +
      (refused ? "Too many levels, or a number out of range." : rapidjson::GetParseError_En(result.Code())));
}

std::string Json::Write(int indent) const {
  // A lambda can't name itself, so it is handed in as self for the recursion.
  auto write = [](auto& self, auto& out, const Json& json) -> void {
    auto visit = [&]<class T>(const T& value) {
      if constexpr (std::is_same_v<T, std::monostate>) {
        out.Null();
      } else if constexpr (std::is_same_v<T, List>) {
        out.StartArray();
        for (auto& element : value) self(self, out, element);
        out.EndArray();
      } else if constexpr (std::is_same_v<T, Object>) {
        out.StartObject();
        for (auto& [name, member] : value) {
          Writer(out, {}).Plain(name);
          self(self, out, member);
        }
        out.EndObject();
      } else {
        Writer(out, {}).Plain(value);
      }
    };
    std::visit(visit, json.data_);
  };
  return Written(indent, [&](auto& out) { write(write, out, *this); });
}

// Searches in order, so the first of several equal names wins. The pointer leads into the tree and
// may dangle once a member is added.
const Json* Json::Find(std::string_view member) const {
  for (auto& [name, value] : Members())
    if (name == member) return &value;
  return nullptr;
}

const Json& Json::operator[](std::string_view member) const {
  auto* found = Find(member);
  return found ? *found : kNull;
}

const Json& Json::operator[](std::size_t index) const {
  auto& elements = Elements();
  return index < elements.size() ? elements[index] : kNull;
}

Json& Json::Set(std::string_view member, Json value) {
  // Any other kind of value is dropped for an empty object, not just null.
  if (!IsObject()) data_ = Object();
  auto& members = std::get<Object>(data_);
  for (auto& [name, old] : members)
    if (name == member) return old = std::move(value);
  return members.emplace_back(member, std::move(value)).second;
}

const Json::List& Json::Elements() const {
  // One lasting empty list lets callers loop over any value without checking its kind first.
  static const List none;
  auto* list = std::get_if<List>(&data_);
  return list ? *list : none;
}

const Json::Object& Json::Members() const {
  static const Object none;
  auto* object = std::get_if<Object>(&data_);
  return object ? *object : none;
}

template <class T> std::optional<T> Json::As() const {
  // Compiled for each pair of stored kind V and wanted kind T, and the first branch that fits
  // decides. Null, lists and objects convert to nothing.
  auto convert = []<class V>(const V& value) -> std::optional<T> {
    if constexpr (std::is_same_v<V, T>) {
      return value;
    } else if constexpr (!std::is_arithmetic_v<V> && !std::is_same_v<V, std::string>) {
      return {};
    } else if constexpr (std::is_same_v<T, std::string>) {
      return Json(value).Write();
    } else if constexpr (std::is_same_v<T, bool>) {
      if constexpr (std::is_arithmetic_v<V>) {
        return value != 0;
      } else {
        if (value == "true" || value == "True" || value == "1") return true;
        if (value == "false" || value == "False" || value == "0") return false;
        return {};
      }
    } else if constexpr (std::is_same_v<V, std::string>) {
      return ReadNumber<T>(value);
    } else if constexpr (std::is_same_v<T, double> || std::is_same_v<V, bool>) {
      // Whole numbers beyond 2^53 may be rounded on their way to double.
      return static_cast<T>(value);
    } else if constexpr (std::is_same_v<V, double>) {
      return ToWhole<T>(value);
    } else {
      // Only int64 and uint64 meet here: -1 gives no uint64, and 2^63 no int64.
      return std::in_range<T>(value) ? std::optional(static_cast<T>(value)) : std::nullopt;
    }
  };
  return std::visit(convert, data_);
}
// TryGet in the header asks for exactly these five. Another target there needs its line here, or
// the program won't link.
template std::optional<std::string> Json::As() const;
template std::optional<bool> Json::As() const;
template std::optional<double> Json::As() const;
template std::optional<std::int64_t> Json::As() const;
template std::optional<std::uint64_t> Json::As() const;

void ReadJson(std::string_view text, const Schema& schema, void* value, JsonStyle style) {
  ReadJson(Json::Parse(text), schema, value, style);
}

void ReadJson(const Json& json, const Schema& schema, void* value, JsonStyle style) {
  // Values are stored as the walk goes on, so after a JsonError the members read before it keep
  // their new content. The empty place is the root, which adds nothing to a path.
  Filler(style).Fill(json, schema, value, {});
}

std::string WriteJson(const Schema& schema, const void* value, JsonStyle style) {
  return Written(style.indent, [&](auto& out) { Writer(out, style).Value(schema, value); });
}

}  // namespace engine
