/*
 * Parses JSON text into a Json tree, writes such a tree back as text, and moves data between JSON
 * and C++ objects described by a Schema. Reading takes two steps: Parser builds the whole tree,
 * then Filler walks it beside the schema and stores each value at its field's offset. Writing an
 * object needs no tree, since Writer follows the schema straight into text; Json::Write drives the
 * same Writer from a tree. Wrong syntax and values that don't fit their schema end in a JsonError.
 */
#include "engine/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {

namespace {

constexpr int kDeepest = 200;  // levels of lists and objects; a hostile text never exhausts the stack

// Descends recursively through a text it doesn't own, so the text must outlive the parser. The
// method for a kind of value starts with at_ on its first character and leaves it just behind the
// last.
class Parser {
 public:
  explicit Parser(std::string_view text) : text_(text) {
    if (text_.starts_with("\xEF\xBB\xBF")) at_ = 3;
  }

  Json Document() {
    auto value = Value();
    // Next also gives '\0' for a real zero byte in the text, so the position decides whether the
    // end was reached.
    if (Next() != '\0' || at_ < text_.size()) Fail("the end");
    return value;
  }

 private:
  // Finds the line only now, by counting the line breaks before at_. An unfinished string leaves
  // at_ one past the end, hence the min.
  [[noreturn]] void Fail(std::string_view expected) const {
    auto line =
        1 + std::count(text_.begin(), text_.begin() + static_cast<std::ptrdiff_t>(std::min(at_, text_.size())), '\n');
    throw JsonError("line " + std::to_string(line) + ": expected " + std::string(expected));
  }

  // The next character that isn't blank, or '\0' at the end.
  char Next() {
    while (at_ < text_.size() && (text_[at_] == ' ' || text_[at_] == '\n' || text_[at_] == '\r' || text_[at_] == '\t'))
      ++at_;
    return at_ < text_.size() ? text_[at_] : '\0';
  }
  bool Take(char wanted) {
    if (Next() != wanted) return false;
    ++at_;
    return true;
  }

  Json Value() {
    switch (Next()) {
      case '{': return Object();
      case '[': return List();
      case '"': return String();
      case 't': return Word("true", true);
      case 'f': return Word("false", false);
      case 'n': return Word("null", {});
      default: return Number();
    }
  }

  Json Word(std::string_view word, Json value) {
    if (!text_.substr(at_).starts_with(word)) Fail("a value");
    at_ += word.size();
    return value;
  }

  Json Object() {
    Json::Object members;
    Enter();
    // A comma is due before every member but the first, and a name must follow it, so {"a":1,}
    // fails. Repeated names are all kept, in their order.
    while (!Take('}')) {
      if (!members.empty() && !Take(',')) Fail("',' or '}'");
      if (Next() != '"') Fail("a member's name");
      auto name = String();
      if (!Take(':')) Fail("':'");
      members.emplace_back(std::move(name), Value());
    }
    --depth_;
    return members;
  }

  Json List() {
    Json::List elements;
    Enter();
    while (!Take(']')) {
      if (!elements.empty() && !Take(',')) Fail("',' or ']'");
      elements.push_back(Value());
    }
    --depth_;
    return elements;
  }

  void Enter() {
    ++at_;
    if (++depth_ > kDeepest) Fail("fewer levels");
  }

  std::string String() {
    std::string value;
    for (++at_;;) {
      auto stop = at_;
      while (stop < text_.size() && text_[stop] != '"' && text_[stop] != '\\') ++stop;
      value.append(text_, at_, stop - at_);
      at_ = stop + 1;
      if (stop >= text_.size()) Fail("'\"'");
      if (text_[stop] == '"') return value;
      Escape(value);
    }
  }

  void Escape(std::string& value) {
    constexpr std::string_view kLetters = "\"\\/bfnrt", kMeanings = "\"\\/\b\f\n\r\t";
    char letter = at_ < text_.size() ? text_[at_++] : '\0';
    if (letter != 'u') {
      auto index = kLetters.find(letter);
      if (index == kLetters.npos) Fail("an escape");
      value += kMeanings[index];
      return;
    }
    std::uint32_t code = HexCode();
    if (code >= 0xD800 && code < 0xDC00 && text_.substr(at_).starts_with("\\u")) {
      at_ += 2;
      auto low = HexCode();
      code = low >= 0xDC00 && low < 0xE000 ? 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00) : 0xFFFD;
    } else if (code >= 0xD800 && code < 0xE000) {
      code = 0xFFFD;  // half a pair stands for nothing
    }
    // Adds UTF-8: the first byte tells the length and takes the highest bits, each further byte
    // takes six. 0xE9 becomes 0xC3 0xA9, and 0x1F600 becomes 0xF0 0x9F 0x98 0x80.
    auto tail = [&](int shift) { value += static_cast<char>(0x80 | ((code >> shift) & 0x3F)); };
    if (code < 0x80) {
      value += static_cast<char>(code);
    } else if (code < 0x800) {
      value += static_cast<char>(0xC0 | (code >> 6));
      tail(0);
    } else if (code < 0x10000) {
      value += static_cast<char>(0xE0 | (code >> 12));
      tail(6), tail(0);
    } else {
      value += static_cast<char>(0xF0 | (code >> 18));
      tail(12), tail(6), tail(0);
    }
  }

  std::uint32_t HexCode() {
    std::uint32_t code = 0;
    auto digits = text_.substr(std::min(at_, text_.size()), 4);
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
    // from_chars is content with fewer than four digits, so the end is compared as well.
    if (error != std::errc() || end != digits.data() + 4) Fail("four hexadecimal digits");
    at_ += 4;
    return code;
  }

  // Takes the longest run of characters that can occur in a number, then tries three types until
  // one reads all of it. 7 becomes an int64, 18446744073709551615 a uint64, and 1.5 or 1e3 a
  // double, because the readers of whole numbers stop at the point or the e. +1 and 1e999 fail in
  // all three.
  Json Number() {
    auto stop = text_.find_first_not_of("+-.0123456789eE", at_);
    auto digits = text_.substr(std::min(at_, text_.size()), stop == text_.npos ? stop : stop - at_);
    auto* end = digits.data() + digits.size();
    auto read = [&]<class T>(T value) -> std::optional<Json> {
      auto [last, error] = std::from_chars(digits.data(), end, value);
      if (last != end || error != std::errc()) return {};
      return Json(value);
    };
    if (digits.empty()) Fail("a value");
    auto value = read(std::int64_t());
    if (!value) value = read(std::uint64_t());
    if (!value) value = read(double());
    if (!value) Fail("a number");
    at_ += digits.size();
    return std::move(*value);
  }

  std::string_view text_;
  std::size_t at_ = 0;
  int depth_ = 0;
};

// Keeps no stack: commas and line breaks follow from the last character written and from level_.
// Every Begin needs its End, with Item or Name before each value between them.
class Writer {
 public:
  explicit Writer(JsonStyle style) : style_(style) {}
  std::string Text() && { return std::move(text_); }

  void Begin(char bracket) {
    text_ += bracket;
    ++level_;
  }
  void End(char bracket) {
    --level_;
    if (!Opened()) Line();
    text_ += bracket;
  }
  void Item() {
    if (!Opened()) text_ += ',';
    Line();
  }
  void Name(std::string_view name) {
    Item();
    String(name);
    text_ += style_.indent ? ": " : ":";
  }

  void Null() { text_ += "null"; }
  void Bool(bool value) { text_ += value ? "true" : "false"; }
  template <class T> void Number(T value) {
    if constexpr (std::is_floating_point_v<T>)
      if (!std::isfinite(value)) return Null();
    // The shortest digits that read back as the same value, at most 24 characters for a double.
    // 2.0 is written as 2 and so parses as a whole number.
    char digits[32];
    text_.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
  }
  // Copies runs that need no escape in one piece; done is where the part not yet copied starts.
  // Bytes from 0x80 up pass unchanged, so UTF-8 stays as it is.
  void String(std::string_view value) {
    text_ += '"';
    std::size_t done = 0;
    for (std::size_t i = 0; i < value.size(); ++i) {
      auto letter = static_cast<unsigned char>(value[i]);
      if (letter >= ' ' && letter != '"' && letter != '\\') continue;
      text_.append(value, done, i - done);
      done = i + 1;
      Escape(letter);
    }
    text_.append(value, done);
    text_ += '"';
  }

  // The value must be of exactly the type that the schema describes, since nothing checks the
  // casts. A Link is written as null, which Filler passes over when it reads.
  void Value(const Schema& schema, const void* value) {
    auto as = [value]<class T>(T) -> const T& { return *static_cast<const T*>(value); };
    switch (schema.kind) {
      case Schema::Bool: return Bool(as(bool()));
      case Schema::Int32: return Number(as(std::int32_t()));
      case Schema::UInt32: return Number(as(std::uint32_t()));
      case Schema::Int64: return Number(as(std::int64_t()));
      case Schema::UInt64: return Number(as(std::uint64_t()));
      case Schema::Float: return Number(as(float()));
      case Schema::Double: return Number(as(double()));
      case Schema::String: return String(*static_cast<const std::string*>(value));
      case Schema::Text: return String(schema.print(value));
      case Schema::Link: return Null();
      case Schema::Record:
        Begin('{');
        Members(schema, value);
        return End('}');
      case Schema::List:
        Begin('[');
        Each(schema, value, [this, &element = schema.element()](const void*, const void* item) {
          Item();
          Value(element, item);
        });
        return End(']');
      case Schema::Map:
        Begin('{');
        Each(schema, value, [this, &schema, &element = schema.element()](const void* key, const void* item) {
          Name(KeyText(schema.key(), key));
          Value(element, item);
        });
        return End('}');
      case Schema::Holder:
        if (schema.size(value) == 0) return Null();
        Each(schema, value, [this, &schema](const void*, const void* item) { Value(schema.element(), item); });
    }
  }

 private:
  // Needs a text that isn't empty. A string that ends in a bracket doesn't confuse it, because the
  // closing quote comes last.
  bool Opened() const { return text_.back() == '{' || text_.back() == '['; }
  void Line() {
    if (style_.indent == 0) return;
    text_ += '\n';
    text_.append(static_cast<std::size_t>(style_.indent * level_), ' ');
  }

  void Escape(unsigned char letter) {
    constexpr std::string_view kMeanings = "\"\\\b\f\n\r\t", kLetters = "\"\\bfnrt";
    text_ += '\\';
    if (auto index = kMeanings.find(static_cast<char>(letter)); index != kMeanings.npos) {
      text_ += kLetters[index];
    } else {
      text_ += "u00";
      text_ += "0123456789abcdef"[letter >> 4];
      text_ += "0123456789abcdef"[letter & 15];
    }
  }

  void Members(const Schema& record, const void* value) {
    // The base is read at the same address, so it must lie at the start of the derived object. Its
    // fields come first.
    if (record.base) Members(record.base(), value);
    for (auto& field : record.fields) {
      auto& schema = field.schema();
      auto* member = static_cast<const char*>(value) + field.offset;
      if (!style_.nullMembers && schema.kind == Schema::Holder && schema.size(member) == 0) continue;
      Name(field.name);
      Value(schema, member);
    }
  }

  // Passes a callable through the schema's plain function pointer, with its address as the
  // context. It lives on this stack, so the address is good only until each returns.
  template <class F> static void Each(const Schema& container, const void* value, F visit) {
    container.each(value, &visit,
                   [](void* context, const void* key, const void* item) { (*static_cast<F*>(context))(key, item); });
  }

  // JSON names are strings, so a number such as 7 is written to a text of its own, which Name then
  // quotes. AddKey is the way back.
  static std::string KeyText(const Schema& schema, const void* key) {
    if (schema.kind == Schema::String) return *static_cast<const std::string*>(key);
    Writer writer({});
    writer.Value(schema, key);
    return std::move(writer).Text();
  }

  JsonStyle style_;
  std::string text_;
  int level_ = 0;
};

// Where in a document a value stands, told only when something is wrong with it.
struct Place {
  // Places form a chain on the stack of Filler's recursion, so noting one builds no text. The root
  // has no outer.
  const Place* outer = nullptr;
  std::string_view name = {};
  std::size_t index = 0;

  // For the name of the third element of items, the path grows from nothing to items, items[2] and
  // items[2].name.
  std::string Path() const {
    if (!outer) return {};
    auto path = outer->Path();
    if (name.empty()) return path + '[' + std::to_string(index) + ']';
    return path.empty() ? std::string(name) : path + '.' + std::string(name);
  }
};

bool SameName(std::string_view a, std::string_view b, bool ignoreCase) {
  auto lower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; };
  if (!ignoreCase) return a == b;
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

// Stores a tree into an existing object. Fields that the tree doesn't mention keep their values,
// and a failure leaves in place what was stored before it.
class Filler {
 public:
  explicit Filler(JsonStyle style) : style_(style) {}

  void Fill(const Json& json, const Schema& schema, void* value, const Place& place) const {
    // Null changes nothing, whatever the kind. In a list the slot is added before this call, so
    // [1, null] still adds two elements.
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
      case Schema::Holder: return Fill(json, schema.element(), schema.add(value, nullptr), place);
      case Schema::Record:
        if (!json.IsObject()) Fail(json, schema, place);
        return Members(json.Members(), schema, value, place);
      case Schema::List: {
        if (!json.IsList()) Fail(json, schema, place);
        auto& element = schema.element();
        std::size_t index = 0;
        for (auto& item : json.Elements()) Fill(item, element, schema.add(value, nullptr), {&place, {}, index++});
        return;
      }
      case Schema::Map: {
        if (!json.IsObject()) Fail(json, schema, place);
        auto& element = schema.element();
        for (auto& [name, item] : json.Members()) {
          Place inner{&place, name};
          Fill(item, element, AddKey(schema, value, name, inner), inner);
        }
      }
    }
  }

 private:
  [[noreturn]] static void Fail(const Json& json, const Schema& schema, const Place& place) {
    throw JsonError(place.Path() + ": " + json.Write().substr(0, 40) + " is no " + std::string(schema.name));
  }

  template <class T> static void Set(const Json& json, void* value, const Place& place) {
    auto read = json.TryGet<T>();
    if (!read) Fail(json, GetSchema<T>(), place);
    *static_cast<T*>(value) = std::move(*read);
  }

  // Turns a member's name into a key of the map. A name for a number key goes through Fill like
  // any text value, so one that doesn't convert fails with its place.
  static void* AddKey(const Schema& map, void* value, const std::string& name, const Place& place) {
    auto& schema = map.key();
    if (schema.kind == Schema::String) return map.add(value, &name);
    std::uint64_t key = 0;  // room for any number
    Filler({}).Fill(name, schema, &key, place);
    return map.add(value, &key);
  }

  // Members mostly come in the order of the fields, so the search starts behind the last one found.
  void Members(const Json::Object& members, const Schema& record, void* value, const Place& place) const {
    if (record.base) Members(members, record.base(), value, place);
    // The index counts on and wraps by the remainder. With fields a, b, c and members a, c, a is
    // found at 0 and c after one miss at 1. A name without a field costs a full round, changes
    // nothing and leaves the search where it was.
    std::size_t next = 0, count = record.fields.size();
    for (auto& [name, member] : members) {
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

// The whole text must be the number: "5 " and an empty text give nothing.
template <class T> std::optional<T> ReadNumber(std::string_view text) {
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

template <class T> std::optional<T> ToWhole(double value) {
  // 2^63 and 2^64 are exact as doubles, but the highest values of the two types aren't, so the
  // upper end is excluded. NaN fails the comparisons. 3.0 gives 3, and 3.5 gives nothing.
  constexpr double kEnd = std::is_signed_v<T> ? 0x1p63 : 0x1p64;
  bool fits = value >= (std::is_signed_v<T> ? -kEnd : 0) && value < kEnd && value == std::floor(value);
  return fits ? std::optional(static_cast<T>(value)) : std::nullopt;
}

// Returned by reference for whatever isn't there, so json["a"]["b"] works even when a is missing.
const Json kNull;

}  // namespace

Json Json::Parse(std::string_view text) { return Parser(text).Document(); }

std::string Json::Write(int indent) const {
  Writer writer({.indent = indent});
  auto write = [&writer](auto& self, const Json& json) -> void {
    auto visit = [&]<class T>(const T& value) {
      if constexpr (std::is_same_v<T, std::monostate>) {
        writer.Null();
      } else if constexpr (std::is_same_v<T, bool>) {
        writer.Bool(value);
      } else if constexpr (std::is_same_v<T, std::string>) {
        writer.String(value);
      } else if constexpr (std::is_same_v<T, List>) {
        writer.Begin('[');
        for (auto& element : value) writer.Item(), self(self, element);
        writer.End(']');
      } else if constexpr (std::is_same_v<T, Object>) {
        writer.Begin('{');
        for (auto& [name, member] : value) writer.Name(name), self(self, member);
        writer.End('}');
      } else {
        writer.Number(value);
      }
    };
    std::visit(visit, json.data_);
  };
  write(write, *this);
  return std::move(writer).Text();
}

// Tries one member after another, and of repeated names the first counts. Filler instead stores
// each of them in turn.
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

// A value that isn't an object is dropped for an empty one first. An existing member keeps its
// position.
Json& Json::Set(std::string_view member, Json value) {
  if (!IsObject()) data_ = Object();
  auto& members = std::get<Object>(data_);
  for (auto& [name, old] : members)
    if (name == member) return old = std::move(value);
  return members.emplace_back(member, std::move(value)).second;
}

const Json::List& Json::Elements() const {
  static const List none;
  auto* list = std::get_if<List>(&data_);
  return list ? *list : none;
}

const Json::Object& Json::Members() const {
  static const Object none;
  auto* object = std::get_if<Object>(&data_);
  return object ? *object : none;
}

// Picks the conversion by the held type V and the wanted T, so the order of the branches matters.
// Null, lists and objects convert to nothing, numbers and bools become text as Write spells them,
// and texts must be a number or a known word for a bool.
template <class T> std::optional<T> Json::As() const {
  auto convert = []<class V>(const V& value) -> std::optional<T> {
    if constexpr (std::is_same_v<V, T>) {
      return value;
    } else if constexpr (!std::is_arithmetic_v<V> && !std::is_same_v<V, std::string>) {
      return {};
    } else if constexpr (std::is_same_v<T, std::string>) {
      return Json(value).Write();
    } else if constexpr (std::is_same_v<T, bool>) {
      if constexpr (std::is_arithmetic_v<V>)
        return value != 0;
      else
        return value == "true" || value == "True" || value == "1"     ? std::optional(true)
               : value == "false" || value == "False" || value == "0" ? std::optional(false)
                                                                      : std::nullopt;
    } else if constexpr (std::is_same_v<V, std::string>) {
      return ReadNumber<T>(value);
    } else if constexpr (std::is_same_v<T, double> || std::is_same_v<V, bool>) {
      // Bools must leave here, since std::in_range doesn't accept them. Whole numbers beyond 2^53
      // may be rounded as doubles.
      return static_cast<T>(value);
    } else if constexpr (std::is_same_v<V, double>) {
      return ToWhole<T>(value);
    } else {
      // Between the two 64-bit types only a value that both can hold passes: -1 as a uint64 gives
      // nothing.
      return std::in_range<T>(value) ? std::optional(static_cast<T>(value)) : std::nullopt;
    }
  };
  return std::visit(convert, data_);
}
// The body is in this file alone, so other files can link only to the types listed here. A further
// T needs its own line.
template std::optional<std::string> Json::As() const;
template std::optional<bool> Json::As() const;
template std::optional<double> Json::As() const;
template std::optional<std::int64_t> Json::As() const;
template std::optional<std::uint64_t> Json::As() const;

void ReadJson(std::string_view text, const Schema& schema, void* value, JsonStyle style) {
  // Parsing ends before the first value is stored, so wrong syntax leaves the object untouched.
  ReadJson(Json::Parse(text), schema, value, style);
}

void ReadJson(const Json& json, const Schema& schema, void* value, JsonStyle style) {
  Filler(style).Fill(json, schema, value, {});
}

std::string WriteJson(const Schema& schema, const void* value, JsonStyle style) {
  Writer writer(style);
  writer.Value(schema, value);
  return std::move(writer).Text();
}

}  // namespace engine
