/*
 * Checks the lookups of GlobalConfigManager against small tables written as JSON in each test.
 * Every test gets a new fixture and so a manager of its own, which Load fills before the first
 * lookup. The game mode lives in the storage singleton instead and outlasts a test, so whoever
 * changes it has to set it back.
 */
#include <gtest/gtest.h>

#include "config/tables/GlobalConfigManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageGlobal.h"

namespace {

std::vector<int> Ids(const std::vector<const Global::Guide*>& guides) {
  std::vector<int> ids;
  for (auto* guide : guides) ids.push_back(guide->Id);
  return ids;
}

struct GlobalConfigManagerTest : testing::Test {
  // Loads a document that has these tables and all others empty.
  void Load(std::string_view tables) {
    auto document = Json::Parse(tables);
    // The keys come from the manager's own tables, so a table added there needs no change here.
    for (auto* table : config.Tables()) {
      if (!document.Has(table->key)) document.Set(table->key, Json::List());
    }
    config.InitConfig(document.Write());
  }
  GlobalConfigManager config;
};

TEST_F(GlobalConfigManagerTest, ANumberIsWhatItsTextSaysOrZero) {
  Load(R"({"globalconfignumber": [{"Key": "blank", "Value": " 7"}, {"Key": "real", "Value": "1.5"},
                                  {"Key": "text", "Value": "abc"}]})");
  EXPECT_EQ(config.GetNumValue("blank"), 7);
  EXPECT_EQ(config.GetNumValue("real"), 0);
  EXPECT_EQ(config.GetNumValue("text"), 0);
  EXPECT_EQ(config.GetNumValue("missing"), 0);
  EXPECT_EQ(config.GetGlobal_Config_Number_Value("text"), "abc");
}

TEST_F(GlobalConfigManagerTest, StoriesAndMoviesAreFoundByWhatTriggersThem) {
  // Story 3 repeats the key of story 1 and must not replace it, and story 2 has no position. Movie
  // 5 lacks the parameter column while movie 6 has it empty, so the empty parameter finds 5 but
  // not 6.
  Load(R"({"story": [{"Id": 1, "TriggerPosition": 3, "TriggerParam": "a"}, {"Id": 2},
                     {"Id": 3, "TriggerPosition": 3, "TriggerParam": "a"}],
           "storymovie": [{"Id": 4, "TriggerPosition": 3, "TriggerParam": ["a", "b"]},
                          {"Id": 5, "TriggerPosition": 3}, {"Id": 6, "TriggerPosition": 4, "TriggerParam": []}]})");
  EXPECT_EQ(config.GetTableStory(StoryTrigger::UnLockNewArea, "a")->Id, 1);
  EXPECT_EQ(config.GetTableStory(StoryTrigger{}, ""), nullptr);
  EXPECT_EQ(config.GetTableStoryMovie(StoryMovieTrigger::CGEnd, "b")->Id, 4);
  EXPECT_EQ(config.GetTableStoryMovie(StoryMovieTrigger::CGEnd, "")->Id, 5);
  EXPECT_EQ(config.GetTableStoryMovie(StoryMovieTrigger::FinishNode, ""), nullptr);
}

TEST_F(GlobalConfigManagerTest, EachGameModeHasItsOwnTutorial) {
  // The rows stand as 30, 10, 5 so that table order and Id order differ and each lookup shows
  // which one it keeps.
  Load(R"({"guide": [{"Id": 30, "TriggerPosition": 4}, {"Id": 10, "TriggerPosition": 4}, {"Id": 5}],
           "guideminigame": [{"Id": 7, "TriggerPosition": 4}]})");
  EXPECT_EQ(Ids(config.GetGuidesByPosition(4)), (std::vector{10, 30}));
  EXPECT_EQ(Ids(config.GetGuides()), (std::vector{30, 10, 5}));
  StorageManager::Instance().GetStorage<StorageGlobal>().gameMode = 2;
  EXPECT_EQ(Ids(config.GetGuidesByPosition(4)), (std::vector{7}));
  // EXPECT_EQ lets the test go on after a mismatch, so this reset is reached even then.
  StorageManager::Instance().GetStorage<StorageGlobal>().gameMode = 0;
}

TEST_F(GlobalConfigManagerTest, ASoundIsNamedWithItsFolderIfItHasOne) {
  Load(R"({"sound": [{"Id": 1, "Sound_name": "bell", "Sound_path": "none"},
                     {"Id": 2, "Sound_name": "bell", "Sound_path": "Audios"}]})");
  EXPECT_EQ(config.GetSoundName(1), "bell");
  EXPECT_EQ(config.GetSoundName(2), "Audios/bell");
}

}  // namespace
