/*
 * Checks the test harness itself: the walk between home and board, what a restart and a kill leave
 * in the save, and where a script stops.
 */
#include <sstream>

#include "app/SceneFsm.h"
#include "engine/scene/Input.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"
#include "testing/Script.h"

namespace {

TEST_F(GameTest, ASettledPlayerWalksHomeAndBackWithNothingInTheWay) {
  GoHome();
  Pass(2);
  EXPECT_TRUE(SceneFsm::Instance().IsInSceneHome());
  GoToBoard();
  Pass(2);
  EXPECT_FALSE(InputBlock::Any());
  EXPECT_EQ(Input::HitAll(At("cell 31").position).front(), Find("Root/Board/Main/Content"));
}

TEST_F(GameTest, AKilledGameHasWhatWasOnDiskAndAClosedOneEverything) {
  auto& earned = StorageManager::Instance().GetStorage<StorageHome>().totalDecoCoin;
  earned = 1;
  Restart();
  // This 2 is only in memory, so Kill falls back to the 1 that closing the game in Restart wrote.
  earned = 2;
  Kill();
  EXPECT_EQ(earned, 1);
}

TEST(Script, EndsAtTheFirstStepThatFails) {
  auto runs = [](const char* text) {
    std::istringstream script(text);
    return RunScript(script);
  };
  EXPECT_TRUE(runs("put 31 101101  # seeds\nput 32 101101\ndown cell 31\nmove cell 32\nup\nlanguage de\nnotch 90"));
  testing::internal::CaptureStderr();
  EXPECT_FALSE(runs("wait 0.1\n\nput 31 7\nnewcomer"));
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "line 3: there is no item 7\n");
}

}  // namespace
