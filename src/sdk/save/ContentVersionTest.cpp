/*
 * Puts an item with an id the game doesn't know on the board and marks the save with various
 * versions, to see when the item stays. Then checks the order of versions through the mark itself.
 */
#include "merge/MergeManager.h"
#include "sdk/save/ContentVersion.h"
#include "sdk/save/StorageManager.h"
#include "testing/GameTest.h"

namespace {

constexpr int kCell = 31, kOfAnotherRelease = 999901;

StorageMergeItem& Item() { return *MergeManager::Instance().GetBoardItem(kCell, MergeBoardEnum::Main); }
Stored<std::string>& Highest() { return StorageManager::Instance().OwnRecord<StorageContentVersion>().highest; }

TEST_F(GameTest, AnOlderGameLeavesAloneWhatANewerOneHasBrought) {
  const std::string mine = Highest();
  ASSERT_FALSE(mine.empty());
  // The last case adds a number to the game's own version. A longer list with the same start is
  // the greater, so only that save counts as newer.
  for (const auto& [playedBy, isKept] :
       {std::pair<std::string, bool>{"", false}, {"v0_99_9", false}, {mine, false}, {mine + "_1", true}}) {
    Item().id = kOfAnotherRelease;
    Highest() = playedBy;
    Restart();
    EXPECT_EQ(Item().id == kOfAnotherRelease, isKept) << playedBy;
    EXPECT_EQ(Highest(), isKept ? playedBy : mine);
  }

  // The same save comes to a phone that has played its own so far.
  const auto newer = StorageManager::Instance().ToJson();
  // With the mark back at the game's own version, Refresh clears the unknown item away. So the
  // item found at the end can only have come from the JSON.
  Highest() = mine;
  MergeManager::Instance().Refresh(MergeBoardEnum::Main);
  ASSERT_NE(Item().id, kOfAnotherRelease);
  StorageManager::Instance().Clear();
  StorageManager::Instance().FromJson(newer);
  EXPECT_EQ(Item().id, kOfAnotherRelease);
}

TEST_F(GameTest, VersionsAreComparedNumberByNumber) {
  auto& content = ContentVersion::Instance();
  content.Use("v99_9_0");
  content.Use("v99_10_0");
  EXPECT_EQ(Highest(), "v99_10_0");
  content.Use("v99_9_9");
  EXPECT_TRUE(content.IsOlderThanSave());
  EXPECT_EQ(Highest(), "v99_10_0");
  // 99, 10, 1 is above the marked 99, 10, 0, so Use raises the mark and the game is no longer the
  // older one.
  content.Use("v99.10.1");
  EXPECT_FALSE(content.IsOlderThanSave()) << "as players see it";
}

}  // namespace
