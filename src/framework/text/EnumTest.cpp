/*
 * Checks that names and values of the analytics enumerations lead to each other, and that a number
 * and a name outside them are refused.
 */
#include <gtest/gtest.h>

#include "protocol/AnalyticsEnums.h"

namespace {

TEST(Enum, ValuesAndNamesFindEachOther) {
  EXPECT_EQ(EnumName(GameEventType::GameEventFtueLobby), "GameEventFtueLobby");
  // The value is written as a number, so a slip in counting the members would show.
  EXPECT_EQ(EnumValue<GameEventType>("GameEventFtue522"), static_cast<GameEventType>(198));
  EXPECT_EQ(EnumValue<GameEventType>("GameEventMergeactTwoPackageSuccess"), static_cast<GameEventType>(399));
  EXPECT_FALSE(EnumHas<GameEventType>(4));
  EXPECT_EQ(EnumValue<ItemChangeReason>("Nothing"), std::nullopt);
}

}  // namespace
