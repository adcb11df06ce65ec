/*
 * Makes the watermelon event known to the rest of the program. The model goes to the activity
 * manager, four window names are bound to their controllers, and samples are added for three of
 * those windows. A sample starts a run by hand before it opens its window through the model. The
 * event's tables are listed by a function of their own.
 */
#include "activity/watermelon/Register.h"

#include "activity/ActivityManager.h"
#include "activity/watermelon/SummerWatermelonWindows.h"
#include "activity/watermelon/UIPopupSummerWatermelonMainController.h"
#include "ui/ServeWindow.h"
#include "ui/UINameConst.h"
#include "ui/WindowSamples.h"

namespace {

void AddSample(std::string_view window, const Args& args = {}) {
  // The arguments are copied into the sample, since a temporary such as {melon} is gone once
  // AddSample returns.
  WindowSamples::Instance().Add(window, [=] {
    auto& model = SummerWatermelonModel::Instance();
    ActivityManager::Instance().StartByHand(ActivityRun::Around(model.Guid(), 24, 72));
    model.Open(window, args);
  });
}

}  // namespace

void RegisterWatermelon() {
  using namespace UINameConst;
  constexpr int kMelonBowl = 31007, kMelonCart = 31008;
  ActivityManager::Instance().Register(SummerWatermelonModel::Instance());
  ServeWindow<UIPopupSummerWatermelonMainController>(UIPopupSummerWatermelonThreeMain);
  ServeWindow<UISummerWatermelonRewardController>(UISummerWatermelonThreeReward);
  ServeWindow<UIPopupSummerWatermelonlustratedController>(UIPopupSummerWatermelonThreelustrated);
  ServeWindow<UIPopupSummerWatermelonGiftController>(UIPopupSummerWatermelonThreeGift);
  for (int melon : {kMelonBowl, kMelonCart}) AddSample(UISummerWatermelonThreeReward, {melon});
  AddSample(UIPopupSummerWatermelonThreelustrated);
  AddSample(UIPopupSummerWatermelonThreeGift);
}

void ListWatermelonTables(TableFamilies& families) {
  families.push_back(&SummerWatermelonThreeConfigManager::Instance());
}
