/*
 * Checks the random choices, the reading of rewards, the payment cap and the text helpers.
 * Weighted choices are tested exactly, by seeding the generator twice alike: once to see the
 * number and once to let the choice use it. Shuffles and number draws are repeated 50 times and
 * tested for properties that hold whatever is drawn.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/PlayerUtils.h"
#include "engine/scene/Engine.h"
#include "framework/ResData.h"
#include "library/helpers/CommonUtils.h"
#include "library/helpers/IListExtensions.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

// What a choice makes of each draw from [low, high).
template <class Choice> std::string Outcomes(int low, int high, Choice choose) {
  // Sorted by draw, so the text lists the outcomes from low to high. 200 seeds are there to hit
  // each of at most ten draws; a missed one would make the text too short.
  std::map<int, int> outcomes;
  for (int seed = 0; seed < 200; ++seed) {
    Random::Seed(static_cast<std::uint64_t>(seed));
    const int draw = Random::Range(low, high);
    Random::Seed(static_cast<std::uint64_t>(seed));
    outcomes[draw] = choose();
  }
  std::string text;
  for (auto& [draw, outcome] : outcomes) text += std::to_string(outcome);
  return text;
}

TEST(Choice, EachKindOfWeightedDrawHasItsOwnBorders) {
  const std::vector<int> weights{0, 5, 0, 5};
  auto self = [](int weight) { return weight; };
  // Here draws start at 1: 1 to 5 choose index 1 and 6 to 10 index 3. In the next line they start
  // at 0, so 0 to 4 and 5 to 9 do. Entries of weight 0 are not chosen by either.
  EXPECT_EQ(Outcomes(1, 11, [&] { return CommonUtils::RandomIndexByWeight(weights); }), "1111133333");
  EXPECT_EQ(Outcomes(0, 10, [&] { return IListExtensions::WeightedSelectionIndex(weights, 0, self); }), "1111133333");
  EXPECT_EQ(Outcomes(0, 5, [] { return IListExtensions::WeightedSelectionIndex(std::vector{3, 2}, 0); }), "00011");
  // With nothing to choose from, CommonUtils answers -1, while IListExtensions throws a different
  // exception for an empty list than for weights that sum to 0.
  EXPECT_EQ(CommonUtils::RandomIndexByWeight({0, 0}), -1);
  EXPECT_EQ(CommonUtils::RandomIndexByWeight({}), -1);
  EXPECT_THROW(IListExtensions::WeightedSelectionIndex(std::vector<int>(), 0), std::logic_error);
  EXPECT_THROW(IListExtensions::WeightedSelectionIndex(std::vector{0, 0}, 10), std::invalid_argument);
  EXPECT_EQ(IListExtensions::WeightedSelection(std::vector{0.f, 2.5f}, 0.f, [](float weight) { return weight; }), 2.5f);
  // The element comes back here, not its index, and both that can be drawn are 5.
  EXPECT_EQ(CommonUtils::RandomOneByWeight(weights, self), 5);
  EXPECT_EQ(CommonUtils::RandomIndexByProbability({0, 0, 7}), 2);
}

TEST(Choice, PicksStayInsideTheList) {
  // 5 lies beyond the three elements and must still give one of them. For an empty list,
  // RandomPickOne returns a default and Random throws.
  EXPECT_EQ(IListExtensions::RandomPickOne(std::vector{1, 2, 3}, 5), 3);
  EXPECT_EQ(IListExtensions::RandomPickOne(std::vector<int>()), 0);
  EXPECT_THROW(IListExtensions::Random(std::vector<int>()), std::out_of_range);
}

TEST(Choice, ShufflesKeepEveryElement) {
  const std::vector<int> sorted{0, 1, 2, 3};
  for (int i = 0; i < 50; ++i) {
    auto first = sorted, second = sorted;
    // ListRandom swaps its last entry with an earlier one at the end, so the 3 can't stay at the
    // back.
    EXPECT_NE(CommonUtils::ListRandom(first).back(), 3);
    IListExtensions::Shuffle(second);
    for (auto list : {first, second, CommonUtils::RandomSortList(sorted)}) {
      std::ranges::sort(list);
      EXPECT_EQ(list, sorted);
    }
  }
}

TEST(Choice, DistinctNumbersFromARange) {
  for (int i = 0; i < 50; ++i) {
    // The upper bound is excluded: three different numbers out of 1, 2, 3 and 4.
    auto numbers = CommonUtils::GenerateRandom(3, 1, 5);
    EXPECT_EQ(std::set(numbers.begin(), numbers.end()).size(), 3u);
    EXPECT_GE(std::ranges::min(numbers), 1);
    EXPECT_LT(std::ranges::max(numbers), 5);
  }
  EXPECT_TRUE(CommonUtils::GenerateRandom(0, 1, 4).empty());
  // From 1 up to 4 there are three values, too few for five, and from 4 up to 4 there are none,
  // though asking for no numbers at all is fine.
  EXPECT_THROW(CommonUtils::GenerateRandom(5, 1, 4), std::out_of_range);
  EXPECT_THROW(CommonUtils::GenerateRandom(1, 4, 4), std::out_of_range);
}

TEST(Choice, RewardsComeFromTextsListsAndMaps) {
  // 102 gets the smaller of 20 and 30, the entry with -1 is skipped, and 103 has no amount and
  // gives no reward.
  EXPECT_EQ(CommonUtils::RewardStringToData("102,20,30;101,50;-1,5;103", ';', ','),
            (OrderedMap<int, int>{{102, 20}, {101, 50}}));
  EXPECT_THROW(CommonUtils::RewardStringToData("101,many", ';', ','), std::invalid_argument);
  EXPECT_EQ(CommonUtils::FormatReward({101, 102}, {5, 6}),
            CommonUtils::FormatReward(std::map<int, int>{{101, 5}, {102, 6}}));
  // Lists of different lengths give an empty result.
  EXPECT_TRUE(CommonUtils::FormatReward({101}, {}).empty());
}

struct PlayerTest : testing::Test {
  ~PlayerTest() override { Engine::Shutdown(); }
};

TEST_F(PlayerTest, ThePaymentCapFollowsWhatWasBought) {
  auto& cents = StorageManager::Instance().GetStorage<StorageCommon>().revenueUSDCents;
  // Both sides of each border are tried, one cent apart: 198 and 199, 498 and 499, 4998 and 4999.
  for (auto [bought, cap] : {std::pair(0, 0), {198, 0}, {199, 5}, {498, 5}, {499, 10}, {4998, 10}, {4999, 20}}) {
    cents = static_cast<std::uint64_t>(bought);
    EXPECT_EQ(CommonUtils::GetPaymentCap(), cap) << bought;
  }
}

TEST(Texts, Emails) {
  struct {
    std::string text;
    bool valid;
  } cases[] = {
      {" ann.b-c@mail.example.org ", true},
      {"a@bc.de", true},
      {"änne@bc.de", false},
      {"aäb@bc.de", true},
      {"a☃b@bc.de", false},
      {"a@b.de", false},
      {"a@bc", false},
      {"a@bc.d", false},
      {"a@bc.de.", false},
      {"a@bc.abcdefghij", false},
      {"", false},
      {"a.@bc.de", false},
      {std::string(100'000, 'a'), false},
      {std::string(100'000, 'a') + "@bc.de", true},
  };
  // Spaces around an address are accepted. A letter such as ä may stand inside the name but not at
  // its start, and a snowman is no letter. The texts of 100,000 letters show that long input gets
  // an answer; a failure prints just the first 40 bytes.
  for (auto& [text, valid] : cases) EXPECT_EQ(CommonUtils::IsEmail(text), valid) << text.substr(0, 40);
  EXPECT_EQ(CommonUtils::FirstCharToUpper("élan"), "Élan");
  EXPECT_EQ(CommonUtils::FirstCharToUpper("日本"), "日本");
}

}  // namespace
