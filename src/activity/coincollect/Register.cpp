/*
 * Hooks the coin rush into the game: its model goes to the activity manager, its two windows to
 * the window registry, and its tables to the list of table families.
 */
#include "activity/coincollect/Register.h"

#include "activity/ActivityManager.h"
#include "activity/coincollect/CoinCollectConfigManager.h"
#include "activity/coincollect/CoinCollectWindows.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

void RegisterCoinCollect() {
  auto& model = CoinCollectModel::Instance();
  ActivityManager::Instance().Register(model);
  UIWindows::Register<UICoinCollectController>();
  UIWindows::Register<UICoinCollectTaskCompletedController>();
  model.onTaskDone += &UICoinCollectTaskCompletedController::PushCompletedTask;
  WindowSamples::Instance().Add(UINameConst::UICoinCollectTaskCompleted, [] {
    // Static, because a waiting card keeps a pointer to its task, which must outlive this call.
    static const CoinCollect::TaskConfig task{{},     1,     101,    CoinCollect::Consume,
                                              128500, {201}, {1000}, "ui_coinrush_spend_diamonds"};
    UICoinCollectTaskCompletedController::PushCompletedTask(task, 128000);
  });
}

void ListCoinCollectTables(TableFamilies& families) { families.push_back(&CoinCollectConfigManager::Instance()); }
