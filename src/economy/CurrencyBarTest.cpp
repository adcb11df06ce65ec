/*
 * Checks that the bar ends at the right number of diamonds when a gem is taken from the board and
 * diamonds are spent shortly after.
 */
#include "app/UserData.h"
#include "config/tables/MergeConfigManager.h"
#include "debug/GameTest.h"
#include "engine/ui/Text.h"
#include "merge/MergeManager.h"

namespace {

TEST_F(GameTest, WhatTheBoardPaysIsCountedInTheBar) {
  const auto* gem = MergeConfigManager::Instance().MergeItemList.First(
      [](const MergeItem& row) { return row.Type == MergeItemType::diamonds; });
  ASSERT_TRUE(gem);
  MergeManager::Instance().SetNewBoardItem(38, gem->Id, MergeItemStatus::open, RefreshItemSource::product,
                                           MergeBoardEnum::Main);
  Pass(0.5);
  const int before = UserData::Instance().GetRes(ResourceId::Diamond);
  Press("cell 38");
  Press("cell 38");
  Pass(0.2);
  // Comes 0.2 seconds after the taps, to change the wallet while the reward may still be on its
  // way. With 10 before and a gem worth 5, the bar must end at 12.
  UserData::Instance().ConsumeRes(ResourceId::Diamond, 3, ItemChangeReason::Debug);
  Pass(3);
  EXPECT_EQ(Find("Root/ResourcesGroup/CurrencyBarGroup2/Text")->Get<Text>()->text,
            std::to_string(before + gem->Value - 3));
}

}  // namespace
