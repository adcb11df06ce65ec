#pragma once
// The bases of tests that play the game.
//   TEST_F(GameTest, TheWellPaysOnce) {
//     Open("Well/UIWell");
//     Press("Root/ButtonEmpty");
//     EXPECT_EQ(Saved("StorageHome.well.level").Get<int>(), 1);
//   }

#include <gtest/gtest.h>

#include "testing/Trial.h"

// A settled player stands on the board.
class GameTest : public testing::Test, public Trial {};

// The game was installed and started for the first time, and has shown its first scene.
class NewcomerTest : public testing::Test, public Trial {
 protected:
  NewcomerTest() : Trial(Newcomer) {}
};

// The test prepares the phone and the assets, and then calls Start, or Launch to see every frame of the start.
class NotStartedTest : public testing::Test, public Trial {
 protected:
  explicit NotStartedTest(Player player = Settled) : Trial(player, NotStarted) {}
};
