/*
 * Checks the readers of numbers, lists, colours and poses, and the order of OrderedMap, against
 * fixed answers. One table puts each text through both the whole and the real reader, so the two
 * can be compared on the same input. Where a bad piece must leave a trace, a LogRecorder counts
 * the errors.
 */
#include <gtest/gtest.h>

#include "engine/testing/LogRecorder.h"
#include "framework/OrderedMap.h"
#include "framework/text/StringExtension.h"
#include "framework/text/StringUtils.h"

namespace {

TEST(Texts, NumbersAreReadAsPeopleWriteThem) {
  struct {
    std::string text;
    int whole;
    double real;
  } cases[] = {
      {" -42 ", -42, -42},
      {"1,200.00", 1200, 1200},
      {"12.5", 0, 12.5},
      {"12-", -12, -12},
      {"+7", 7, 7},
      {"4000000000", 0, 4e9},
      {"", 0, 0},
      {"x", 0, 0},
      {"1e3", 0, 1000},
      {"(5)", 0, -5},
      {"--5", 0, 0},
      {"1.2.3", 0, 0},
      {".5", 0, 0.5},
      {".", 0, 0},
      {"٣", 0, 0},
      {std::string(200000, '0') + "8", 8, 8},
      {"5" + std::string(200000, ' ') + "5", 0, 0},
  };
  // The two very long texts hold 200,000 zeros or blanks; the message shows 20 letters of a text,
  // so a failure stays readable.
  for (auto& [text, whole, real] : cases) {
    EXPECT_EQ(StringExtension::ToInt(text), whole) << text.substr(0, 20);
    EXPECT_EQ(StringExtension::ToDouble(text), real) << text.substr(0, 20);
  }
  EXPECT_EQ(StringExtension::ToFloat("1e3"), 1000);
  EXPECT_EQ(StringExtension::ToFloat("1,000"), 0);
  EXPECT_EQ(StringExtension::ToByte("256"), 0);
  EXPECT_EQ(StringExtension::ToULong("18446744073709551615"), 18446744073709551615u);
  EXPECT_EQ(StringExtension::ToUInt("-1"), 0u);
  EXPECT_TRUE(StringExtension::ToBool(" TRUE "));
  EXPECT_FALSE(StringExtension::ToBool("1"));
}

TEST(Texts, BadPiecesOfAListAreLoggedAndCountAsZero) {
  LogRecorder log;
  EXPECT_EQ(StringUtils::StringToIntList("1,x,3"), (std::vector{1, 0, 3}));
  EXPECT_EQ(log.errors, 1);
  EXPECT_EQ(StringUtils::StringToVector3("1,2"), Vec3());
  EXPECT_EQ(StringUtils::StringToColor("zz"), Color());
  // One error came from the "x" of the list; the short vector and the bad colour add one each.
  EXPECT_EQ(log.errors, 3);
  EXPECT_EQ(StringUtils::StringToVector3("1,2,3,4"), Vec3(1, 2, 3));
  EXPECT_EQ(StringUtils::StringToColor("FF8000"), StringExtension::HexToColor("FF8000"));
  // Eight digits carry the alpha in the last two: hex 80 is 128 of 255.
  EXPECT_EQ(StringExtension::HexToColor("FF800080").a, 128.f / 255);
  EXPECT_THROW(StringExtension::HexToColor("FF80"), std::invalid_argument);
  EXPECT_EQ(StringUtils::ParsePosAndRot("1,2,3;0,90,0;40")->fieldOfView, 40);
  EXPECT_FALSE(StringUtils::ParsePosAndRot("1,2,3;0,90,0"));
  EXPECT_EQ(StringUtils::UPPER_UNDERLINE_2_UpperCamelCase("GAME_EVENT__TYPE"), "GameEventType");
}

TEST(Texts, AnOrderedMapIsWalkedInTheOrderOfAdding) {
  OrderedMap<std::string, int> map{{"pear", 1}, {"apple", 2}};
  map["fig"] = 3;
  // This reference is held while other keys are assigned, erased and added; the 7 written through
  // it below must still reach "pear".
  auto& pear = map["pear"];
  // A new value for a known key keeps the key's place, so "apple" stays second.
  map.insert_or_assign("apple", 5);
  map.erase("fig");
  map["fig"] = 4;
  pear = 7;
  std::string walked;
  auto copy = map;
  map.clear();
  for (auto& [name, count] : copy) walked += name + std::to_string(count) + " ";
  EXPECT_EQ(walked, "pear7 apple5 fig4 ");
  // Erasing by iterator gives the entry that followed, here "fig".
  EXPECT_EQ(copy.erase(copy.find("apple"))->first, "fig");
  EXPECT_FALSE(copy.contains("apple"));
}

}  // namespace
