/*
 * Runs a small family of tables against documents written as text and checks which document wins,
 * which rows survive and what is logged. The fixture poses as the asset source, so a test changes
 * the shipped document by setting shipped before it calls InitConfig.
 */
#include <gtest/gtest.h>

#include "config/tables/Table.h"
#include "config/tables/TableLoading.h"
#include "engine/io/Assets.h"

namespace {

struct Jar : TableBase {
  int Id = 0;
  std::string Label;
  ListColumn<int> Sweets;
  FIELDS(Jar, Id, Label, Sweets)
};
struct Shelf : TableBase {
  int Id = 0;
  FIELDS(Shelf, Id)
};
struct Crate : TableBase {  // no table holds these
  int Id = 0;
  FIELDS(Crate, Id)
};

struct Pantry : TableFamily {
  Pantry() : TableFamily("configs/pantry") {}
  Table<Jar> JarList{this, "jar"};
  Table<Shelf> ShelfList{this, "shelf"};
};

// The shipped documents, and the log lines that loading them writes.
struct TableTest : testing::Test, AssetSource {
  TableTest() {
    SetAssetSource(this);
    // The listener writes into this fixture, so the destructor hands back what Listen returned
    // while log still exists.
    listener = Log::Listen([this](Log::Level, const std::string& line) { log += line + "\n"; });
  }
  ~TableTest() override {
    SetAssetSource(nullptr);
    Log::Listen(listener);
  }
  std::shared_ptr<Asset> Load(std::string_view path, std::string_view) override {
    // Empty text counts as no asset at all, which is how a test takes the shipped document away.
    if (shipped.empty() || path != "configs/pantry") return nullptr;
    auto asset = std::make_shared<TextAsset>();
    asset->text = shipped;
    return asset;
  }

  std::string shipped = R"({"jar": [{"Id": 1, "Label": "fudge"}], "shelf": [{"Id": 9}]})";
  std::string log;
  Log::Sink listener;
  Pantry pantry;
};

TEST_F(TableTest, ARowThatIsCountedOnAndMissingIsNamed) {
  pantry.InitConfig();
  EXPECT_EQ(pantry.JarList.Get(1).Label, "fudge");
  try {
    pantry.JarList.Get(7);
    FAIL();
  } catch (const MissingRow& error) {
    EXPECT_STREQ(error.what(), "the table jar has no row 7");
  }
}

TEST_F(TableTest, TheServersDocumentCountsOnlyWhenItIsComplete) {
  // One bad table or row rejects the whole document, even where Jar 2 reads well. 10000000 is one
  // above the largest number allowed. The empty text alone logs nothing, since it means that no
  // document was handed in.
  for (auto* unusable : {"", "{", "[]", R"({"jar": [{"Id": 2}]})", R"({"jar": [{"Id": 2}], "shelf": 5})",
                         R"({"jar": [{"Id": 2}, {"Id": 3, "Sweets": "many"}], "shelf": []})",
                         R"({"jar": [{"Id": 2}, {"Id": 3, "Sweets": [5, 10000000]}], "shelf": []})"}) {
    log.clear();
    pantry.InitConfig(unusable);
    EXPECT_EQ(log.empty(), std::string_view(unusable).empty()) << unusable;
    EXPECT_FALSE(pantry.ConfigFromRemote) << unusable;
    EXPECT_EQ(pantry.JarList.Find(1)->Label, "fudge") << unusable;
    EXPECT_EQ(pantry.JarList.Find(2), nullptr) << unusable;
  }
  auto* fudge = pantry.JarList.Find(1);
  // The key cellar belongs to no table and is passed over, while the empty shelf still counts as
  // present.
  pantry.InitConfig(R"({"jar": [{"Id": 2}], "shelf": [], "cellar": [{}]})");
  EXPECT_TRUE(pantry.ConfigFromRemote);
  EXPECT_EQ(pantry.JarList.Find(1), nullptr);
  EXPECT_TRUE(pantry.ShelfList && pantry.ShelfList.empty());
  EXPECT_EQ(fudge->Label, "fudge") << "a row outlives its document";
}

TEST_F(TableTest, WithoutAnyDocumentTheRowsStay) {
  shipped = "";
  pantry.InitConfig();
  EXPECT_FALSE(pantry.ConfigInit || pantry.JarList);
  pantry.InitConfig(R"({"jar": [{"Id": 2}], "shelf": []})");
  // The shipped text is empty and differs from the loaded one, so InitConfig logs the second error
  // and returns before it touches Jar 2.
  pantry.InitConfig();
  EXPECT_TRUE(pantry.ConfigInit && pantry.JarList.Find(2));
  EXPECT_EQ(log, "Load configs/pantry error!\nLoad configs/pantry error!\n");
}

TEST_F(TableTest, ColumnsThatARowLacksKeepTheirDefault) {
  // Lid is no column of Jar and is skipped. An empty list marks Sweets as present, a missing one
  // doesn't.
  pantry.InitConfig(R"({"jar": [{"Id": 1, "Lid": true}, {"Id": 2, "Sweets": []}, {"Id": 3, "Sweets": [7, 8]}],
                        "shelf": []})");
  auto& jars = pantry.GetConfig<Jar>();
  EXPECT_FALSE(jars[0].Sweets);
  EXPECT_TRUE(jars[1].Sweets && jars[1].Sweets.empty());
  EXPECT_EQ(jars[2].Sweets, (std::vector{7, 8}));
  EXPECT_THROW(pantry.GetConfig<Crate>(), std::out_of_range);
}

TEST_F(TableTest, AShippedRowThatCannotBeRightIsReportedAndLeftOut) {
  // Jar 1 fails because 5 is no list, and the next row takes its slot. Both rows with Id 2 stay,
  // hence the size of 2, but the look-up by id keeps the first, "a".
  shipped = R"({"jar": [{"Id": 1, "Sweets": 5}, {"Id": 2, "Label": "a"}, {"Id": 2, "Label": "b"}], "shelf": []})";
  pantry.InitConfig();
  EXPECT_EQ(pantry.JarList.size(), 2u);
  EXPECT_EQ(pantry.JarList.Find(2)->Label, "a");
  EXPECT_NE(log.find("Jar 1: "), std::string::npos) << log;
  EXPECT_NE(log.find("重复的key 表: Jar\t ID: 2"), std::string::npos) << log;
}

}  // namespace
