/*
 * Checks the text, time, random and storage helpers of Utils and the word filter MaskWord by their
 * results. Helpers that depend on the hour get a fixed clock and zone first, and random ones are
 * drawn repeatedly, as one draw could be right by chance.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/io/Preferences.h"
#include "engine/testing/EchoServer.h"
#include "library/sdk/MaskWord.h"
#include "sdk/Utils.h"

namespace {

TEST(Utils, Texts) {
  // Without an hours field the minutes take the hours in: 3700 seconds are 61:40. Likewise %ms
  // alone gives 5 seconds as 5000, but beside %s only what is left of the second.
  struct {
    std::string made, expected;
  } cases[] = {
      {Utils::GetTimeString("%hh:%mm:%ss", 3725), "01:02:05"},
      {Utils::GetTimeString("%dd %hh", 90'000), "01 01"},
      {Utils::GetTimeString("%mm:%ss", 3700), "61:40"},
      {Utils::GetTimeString("%s.%ms", 5), "5.0"},
      {Utils::GetTimeString("%ms", 5), "5000"},
      {Utils::FormatSize(0), "0K"},
      {Utils::FormatSize(100), "0.1K"},
      {Utils::FormatSize(2048), "2.0K"},
      {Utils::FormatSize(3 << 20), "3.0M"},
      {Utils::FormatNumber(1'234'567.4), "1,234,567"},
      {Utils::PlayerIdToString(0), "814e52"},
      {Utils::Validate("a\x01🌱\u200Bé"), "aé"},
      {Utils::ValidateEx("A b!é"), "Abé"},
      {Utils::GetMD5Hash("abc"), "900150983CD24FB0D6963F7D28E17F72"},
      {Utils::ConvertJsonString("{\"a\":1}"), "{\n    \"a\": 1\n}"},
      {Utils::ConvertJsonString("{"), "{"},
  };
  for (auto& [made, expected] : cases) EXPECT_EQ(made, expected);
  EXPECT_EQ(Utils::StringToPlayerId(Utils::PlayerIdToString(1ull << 60)), 1ull << 60);
  EXPECT_ANY_THROW(Utils::StringToPlayerId("Dene"));

  // A repeated key joins its values with a comma. A part without exactly one equals sign, such as
  // b or c=2=3, keeps its key with an empty value.
  auto query = Utils::ParseQueryString("https://dene.example/?a=1&b&c=2=3&a=4");
  EXPECT_EQ(query, (OrderedMap<std::string, std::string>{{"a", "1,4"}, {"b", ""}, {"c", ""}}));
}

TEST(Utils, DaysBeginAtMidnightOfTheWorldsClock) {
  // In UTC midnight is one second away, while Berlin already has 00:59:59 of the next day. So the
  // day helpers must go by UTC, and the log and date texts by the zone.
  Clock::SetUtcMs(1'711'843'199'000);  // 2024-03-30 23:59:59
  Clock::SetZone("Europe/Berlin");
  EXPECT_EQ(Utils::GetTomorrowTimestamp(), 1'711'843'200);
  EXPECT_EQ(Log::GetLogString("a{0}", 5), "00:59:59.000 a5");
  EXPECT_FALSE(Utils::IsSameDay(1'711'843'199, 1'711'843'200));
  // The clocks go forward in the night.
  EXPECT_EQ(Utils::GetTimeStampDateString(1'711'843'199'000, "yyyy-MM-dd HH:mm:ss"), "2024-03-31 00:59:59");
  EXPECT_EQ(Utils::GetTimeStampDateString(1'711'846'800'000, "dd.MM. HH:mm"), "31.03. 03:00");
  Clock::SetZone("UTC");
}

TEST(Utils, DrawsFollowTheWeights) {
  using Map = OrderedMap<int, int>;
  for (int times = 0; times < 50; ++times) {
    EXPECT_EQ(Utils::RandomByWeight(std::vector{0, 3, 0}), 1);
    EXPECT_EQ(Utils::RandomByWeight(Map{{7, 0}, {9, 2}, {8, 0}}), 9);
    auto list = Utils::GetRandomList(3, 5);
    EXPECT_EQ(std::set(list.begin(), list.end()), (std::set{3, 4, 5}));
  }
  // Without any weight the result is fixed: index 0 for a list, the last key for a map, 0 for an
  // empty map.
  EXPECT_EQ(Utils::RandomByWeight(std::vector{0, 0}), 0);
  EXPECT_EQ(Utils::RandomByWeight(Map{{7, 0}, {9, 0}}), 9);
  EXPECT_EQ(Utils::RandomByWeight(Map()), 0);
}

TEST(Utils, BuildingsStandInQuarterTurns) {
  // The nearest quarter wins: 224 is 2.49 quarters and falls to 180, while 316 is 3.51 and goes on
  // to 360, which must equal 0.
  for (auto [turned, snapped] : {std::pair{44, 0}, {46, 90}, {224, 180}, {314, 270}, {316, 0}}) {
    auto* house = Node::Create();
    house->SetLocalRotation(Quat::FromEuler({0, static_cast<float>(turned), 0}));
    Utils::AmendBuildingRotation(*house);
    EXPECT_EQ(house->LocalRotation(), Quat::FromEuler({0, static_cast<float>(snapped), 0})) << turned;
    house->Destroy();
  }
}

TEST(Utils, WaitsForATextFromAnywhere) {
  EchoServer server;
  EXPECT_TRUE(Utils::WWWLoadText(server.url + "/note").starts_with("GET /note"));
  EXPECT_EQ(Utils::WWWLoadText(server.url + "/missing"), "");
}

TEST(Utils, KeepsTextsEnciphered) {
  Preferences::Open("");
  EXPECT_EQ(Utils::ReadFromLocal("note", "none"), "none");
  Utils::SaveToLocal("note", "meet at the mill");
  EXPECT_EQ(Preferences::GetText("note").find("mill"), std::string::npos);
  EXPECT_EQ(Utils::ReadFromLocal("note"), "meet at the mill");
}

TEST(MaskWord, HidesTheLongestWordWhateverItsCase) {
  MaskWord::SetWords({"ab", "abc", "Öl"});
  EXPECT_FALSE(MaskWord::Check("xAbz"));
  // True means that no listed word was found; here the space keeps a and b from making one.
  EXPECT_TRUE(MaskWord::Check("a b"));
  EXPECT_EQ(MaskWord::Format("xAbz"), "x**z");
  EXPECT_EQ(MaskWord::Format("abcd ab", '#'), "###d ##");
}

}  // namespace
