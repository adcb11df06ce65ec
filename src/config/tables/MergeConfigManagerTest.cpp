/*
 * Loads a small set of merge tables into the singleton for each test and checks what
 * MergeConfigManager answers about chains, merging, draws, preset outputs and worn-out boxes. The
 * fixture runs InitConfig first and keeps references into the loaded tables, which its destructor
 * ends by resetting the singletons. Draws are checked by counting many of them from a fixed seed.
 */
#include <gtest/gtest.h>

#include "config/tables/MergeConfigManager.h"
#include "engine/core/Random.h"

namespace {

// A rose bush gives buds (11), seeds (21) and a rare honey pot (31); the first two steer its draws by the orders.
constexpr auto kDocument = R"({
  "mergeline": [
    {"Id": 1, "Output": [12, 11], "Re_line": [7, 8]},
    {"Id": 11, "Output": [11, 12]},
    {"Id": 21, "Output": [21]},
    {"Id": 3, "Output": [31], "Re_line": [8, 7]},
    {"Id": 4, "Output": [41], "PresetDropQueue": [11, 21, 11], "PresetDropQueue1": [31, 12]}],
  "mergeitem": [
    {"Id": 12, "In_line": 1, "Type": 1, "Level": 2, "Pre_level": 11, "Next_level": -1},
    {"Id": 11, "In_line": 1, "Type": 1, "Level": 1, "Next_level": 12},
    {"Id": 21, "In_line": 2, "Type": 1, "Level": 1, "Next_level": -1},
    {"Id": 31, "In_line": 3, "Type": 18, "Level": 1, "Next_level": -1, "IsSpecial": true},
    {"Id": 41, "In_line": 4, "Type": 2, "Level": 1, "Next_level": -1, "Output_amount": 5, "Output_cost": [1, 1],
     "Output": [11, 21, 31], "Power": [100, 100, 0], "OutputLimit": [1, 5, 9], "OutputLimitByTimes": [0, 0, 3],
     "DynamicPowerItem": [11, 21], "DynamicPower": 50, "Onelife": 2}],
  "level": [], "boardgrid": [], "bag": [], "bagbuilding": [], "choicechest": []})";

struct MergeConfigManagerTest : testing::Test {
  ~MergeConfigManagerTest() override { ResetSingletons(); }

  // How often each output comes in 40,000 draws, in thousands.
  template <class Draw> std::map<int, int> Shares(Draw draw) {
    // The same seed before each count makes runs repeatable, so two calls with equal weights give
    // equal counts.
    Random::Seed(1);
    std::map<int, int> counts;
    for (int i = 0; i < 40000; ++i) ++counts[draw()];
    // Rounds to the nearest thousand, which absorbs the scatter of the draws: 29,500 to 30,499 all
    // count as 30.
    for (auto& [output, count] : counts) count = (count + 500) / 1000;
    return counts;
  }

  static MergeConfigManager& Load() {
    MergeConfigManager::Instance().InitConfig(kDocument);
    return MergeConfigManager::Instance();
  }
  MergeConfigManager& tables = Load();
  // Must stay below tables, since members are initialized in the order of declaration.
  const MergeItem& bush = *tables.GetItemConfig(41);
};

TEST_F(MergeConfigManagerTest, ChainsAreFoundFromAnyOfTheirItems) {
  // Item 12 comes first both in the document and in the line's Output, so this order can only come
  // from the levels.
  EXPECT_EQ(tables.GetMergeInLineItems(1), (std::vector{tables.GetItemConfig(11), tables.GetItemConfig(12)}));
  EXPECT_EQ(tables.GetMergeReLine(tables.GetItemConfig(11)), (std::vector{1, 3, 3}));
  EXPECT_EQ(tables.GetMergeResources(1).front()->Id, 31);
  EXPECT_EQ(tables.GetProductParent(12), (std::vector{&bush}));
  EXPECT_EQ(tables.GetLastLevelItemConfig(12)->Id, 11);
  EXPECT_TRUE(tables.GetMergeInLineItems(99).empty());
}

TEST_F(MergeConfigManagerTest, OnlySpecialItemsMergeAtTheEndOfTheirChain) {
  EXPECT_TRUE(tables.IsCanMergeItem(11));
  // Items 12 and 31 both have Next_level -1, yet only 31 merges; the unknown id 99 counts as
  // mergeable.
  EXPECT_FALSE(tables.IsCanMergeItem(12));
  EXPECT_TRUE(tables.IsCanMergeItem(31));
  EXPECT_TRUE(tables.IsCanMergeItem(99));
}

TEST_F(MergeConfigManagerTest, AProducerDrawsByItsWeights) {
  using Counts = std::map<int, int>;
  auto level = [&](int player) { return Shares([&] { return tables.GetOneOutputByLimit(bush, player); }); };
  // Level 0 is below the lowest OutputLimit, 1, so nothing can be drawn; level 4 admits 11 but not
  // 21, which needs 5.
  EXPECT_EQ(level(0), (Counts{{-1, 40}}));
  EXPECT_EQ(level(4), (Counts{{11, 40}}));

  auto orders = [&](std::vector<int> ordered) {
    return Shares([&] {
      return tables.GetOneOutputByLimitDynamicPower(
          bush, [](int) { return 2; }, [&](int item) { return std::ranges::count(ordered, item) > 0; });
    });
  };
  EXPECT_EQ(orders({12})[21], 30) << "150 against 50";
  EXPECT_EQ(orders({12, 21})[21], orders({})[21]);
}

TEST_F(MergeConfigManagerTest, TheFirstOutputsOfALineAreFixed) {
  std::vector<int> outputs;
  for (int count = 0; count <= 5; ++count) outputs.push_back(tables.GetMergeLineProductItemId(41, count));
  // Counts 0 to 2 read PresetDropQueue, 3 and 4 go on in PresetDropQueue1, and 5 is past both.
  EXPECT_EQ(outputs, (std::vector{11, 21, 11, 31, 12, 0}));
}

TEST_F(MergeConfigManagerTest, ABoxEndsAfterItsCharges) {
  EXPECT_FALSE(tables.IsDeathBoxItem(&bush, 1));
  EXPECT_TRUE(tables.IsDeathBoxItem(&bush, 2));
  EXPECT_FALSE(tables.IsDeathProductItem(&bush, 2, true)) << "it leaves nothing behind";
}

}  // namespace
