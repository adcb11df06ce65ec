#pragma once
// GameTest is the base of tests that play the game.
//   TEST_F(GameTest, TheWellPaysOnce) {
//     Open("Well/UIWell");
//     Press("Root/ButtonEmpty");
//     EXPECT_EQ(Saved("StorageHome.well.level").Get<int>(), 1);
//   }

#include <gtest/gtest.h>

#include "debug/Trial.h"

class GameTest : public testing::Test, public Trial {};
