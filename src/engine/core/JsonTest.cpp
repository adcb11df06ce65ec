/*
 * Checks parsing, writing and filling in place, mostly with a Library that nests Shelf directly,
 * in a map and behind pointers. Their defaults differ from what the texts set, so an untouched
 * field can be told from a filled one. Expected texts and messages are compared whole, so a change
 * of member order, number format or wording shows up here.
 */
#include <gtest/gtest.h>

#include "engine/core/Json.h"

namespace engine {
namespace {

struct Shelf {
  std::string label = "empty";
  std::vector<int> books;
  FIELDS(Shelf, label, books)
};

struct Library {
  int rooms = 1;
  std::uint64_t visitors = 0;
  float light = 0.5f;
  bool open = false;
  Shelf front;
  std::map<int, std::shared_ptr<Shelf>> shelves;
  std::shared_ptr<Shelf> lent;
  FIELDS(Library, rooms, visitors, light, open, front, shelves, lent)
};

TEST(Json, AValueReadsBackAsItWasWritten) {
  // The visitors fit only an unsigned 64-bit number, and 0.1f has to be written with a float's
  // digits.
  Library library{3, 18446744073709551615u, 0.1f, true, {"a \"b\"\n\x01 \xC3\xA9", {1, 2}}, {}, nullptr};
  library.shelves[-3] = std::make_shared<Shelf>();
  auto text = WriteJson(library);
  EXPECT_EQ(
      text,
      R"({"rooms":3,"visitors":18446744073709551615,"light":0.1,"open":true,"front":)"
      R"({"label":"a \"b\"\n\u0001 é","books":[1,2]},"shelves":{"-3":{"label":"empty","books":[]}},"lent":null})");
  Library copy;
  ReadJson(text, copy);
  EXPECT_EQ(WriteJson(copy), text);
  EXPECT_EQ(Json::Parse(text).Write(), text);
}

TEST(Json, ReadingFillsInPlaceAndLeavesWhatIsAbsent) {
  Library library{.rooms = 7, .front = {"old", {1}}};
  // The unknown "new" is ignored, null keeps the label, 2 is appended to the books, and the texts
  // "true" and "12" are converted.
  ReadJson(R"({"new": [{}], "front": {"books": [2], "label": null}, "OPEN": "true", "visitors": "12"})", library,
           {.ignoreCase = true});
  EXPECT_EQ(library.rooms, 7);
  EXPECT_EQ(library.front.label, "old");
  EXPECT_EQ(library.front.books, (std::vector{1, 2}));
  EXPECT_TRUE(library.open);
  EXPECT_EQ(library.visitors, 12u);
}

TEST(Json, WhatIsWrongIsToldWithItsPlace) {
  auto message = [](std::string_view text) -> std::string {
    Library library;
    try {
      ReadJson(text, library);
    } catch (const JsonError& error) {
      return error.what();
    }
    return "read";
  };
  EXPECT_EQ(message("{}"), "read");
  EXPECT_EQ(message(R"({"shelves": {"5": {"books": [1, "x"]}}})"), R"(shelves.5.books[1]: "x" is no number)");
  EXPECT_EQ(message(R"({"rooms": 3000000000})"), "rooms: 3000000000 is no number");
  EXPECT_EQ(message("{\n\"rooms\": }"), "line 2: Invalid value.");
  for (auto text : {"", "{", "[1,2", "\"a", "\"\\u12", "{\"a\" 1}", "{} x", "1-2", "tru", "[1 2]"})
    EXPECT_THROW(Json::Parse(text), JsonError) << text;
  // Builder refuses the 201st level, long before the stack is at risk.
  EXPECT_THROW(Json::Parse(std::string(1'000'000, '[')), JsonError);
}

TEST(Json, ADocumentOfUnknownShapeAnswersWithFallbacks) {
  // The first emoji is a whole pair of escapes; the second is cut in half and reads as U+FFFD.
  auto json = Json::Parse(R"({"list": [1, 2.5, "\ud83c\udf31", "\ud83c"], "big": 1e300})");
  EXPECT_EQ(json["list"][0].Get<int>(), 1);
  EXPECT_EQ(json["list"][1].Get<double>(), 2.5);
  EXPECT_EQ(json["list"][2].Get<std::string>(), "🌱");
  EXPECT_EQ(json["list"][3].Get<std::string>(), "\xEF\xBF\xBD");
  EXPECT_EQ(json["list"][9]["none"].Get<int>(7), 7);
  EXPECT_EQ(json["big"].Get<std::int64_t>(-1), -1);
  // Set returns the new value, so the second call works on the 2 and turns it into an object.
  json.Set("big", 2).Set("inner", "x");
  EXPECT_EQ(json["big"].Write(2), "{\n  \"inner\": \"x\"\n}");
}

}  // namespace
}  // namespace engine
