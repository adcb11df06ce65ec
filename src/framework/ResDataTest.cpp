/*
 * Checks how amounts are read from text, how many log lines that costs, and how a count is
 * written.
 */
#include <gtest/gtest.h>

#include "framework/ResData.h"

namespace {

TEST(ResData, ReadsAmountsFromTables) {
  struct Case {
    std::string text;
    ResData amount;
    int logged;
  };
  int lines = 0;
  // Counts log lines through a listener that refers to a local variable, so the former listener
  // must be put back before the test ends.
  auto before = Log::Listen([&](Log::Level, const std::string&) { ++lines; });
  // Blanks and signs around numbers are accepted. "101" is logged by Parse for its missing count,
  // whereas "101,abc" has two pieces and is logged while its number is converted, keeping the id.
  for (auto& [text, amount, logged] : std::vector<Case>{{"101,50", {101, 50}, 0},
                                                        {"101,50,9", {101, 50}, 0},
                                                        {" +101 ,-5", {101, -5}, 0},
                                                        {"0", {}, 0},
                                                        {"", {}, 0},
                                                        {"101", {}, 1},
                                                        {"101,abc", {101, 0}, 1}}) {
    lines = 0;
    EXPECT_EQ(ResData::Parse(text), amount) << text;
    EXPECT_EQ(lines, logged) << text;
  }
  Log::Listen(before);
  // The closing semicolon leaves an empty last piece, hence the third, empty amount.
  EXPECT_EQ(ResData::ParseList("101,5;102,10;"), (std::vector<ResData>{{101, 5}, {102, 10}, {}}));
  EXPECT_EQ(ResData::ParseList(""), std::nullopt);
  EXPECT_EQ(ResData::GetValueTextFormat({101, 1234567}), "1,234,567");
}

}  // namespace
