/*
 * Ties each edition of the pass to the rest of the game: the activity manager, the energy model,
 * its windows and their samples. The editions share the same controller classes, each served under
 * that edition's own window paths. The tables are listed by a separate function.
 */
#include "activity/battlepass/Register.h"

#include "activity/ActivityManager.h"
#include "activity/battlepass/BattlePassPopups.h"
#include "activity/battlepass/UIBattlePassMainController.h"
#include "economy/energy/EnergyModel.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

namespace {

void ServeWindows(const BattlePassEdition::Windows& windows) {
  ServeWindow<UIBattlePassMainController>(windows.main);
  ServeWindow<UIPopupBattlePassRefreshController>(windows.taskList);
  ServeWindow<UIBattlePassRewardController>(windows.score);
  ServeWindow<UIPopupBattlePassBuyNew>(windows.tiers);
  ServeWindow<UIPopupBattlePassBuyNewUltimate>(windows.upgrade);
  ServeWindow<UIPopupBattlePassAddDayController>(windows.addDay);
  ServeWindow<UIPopupBattlePassEndBuyController>(windows.endBuy);
}

// Each shows a run in which every level is reached and every task done.
void AddSamples(BattlePassModel& model) {
  // The sample keeps the model by reference and the window's path as a view, so both have to
  // outlive it. The arguments are copied.
  auto add = [&model](std::string_view window, Args args = {}) {
    WindowSamples::Instance().Add(window, [&model, window, args] {
      // The run starts first, as the score and tasks that follow belong to it. The points are
      // added to those already there, so they reach at least the last level's threshold.
      ActivityManager::Instance().StartByHand(ActivityRun::Around(model.Guid(), 24, 72));
      model.AddScore(model.Saved().reward().back()->unlockScore);
      model.Tasks().CompleteAll();
      model.Open(window, args);
    });
  };
  auto& windows = model.Edition().windows;
  add(windows.main);
  add(windows.taskList, {BpTaskOpenType::NewTask});
  add(windows.taskList, {BpTaskOpenType::Complete});
  add(windows.score, {12850});
  add(windows.tiers);
  add(windows.upgrade);
  add(windows.endBuy, {"", EndBuyOpenType::EndBuy});
  add(windows.endBuy, {"", EndBuyOpenType::Receive});
}

}  // namespace

void RegisterBattlePass() {
  for (auto& edition : BattlePassEditions()) {
    auto& model = BattlePassModel::Of(edition);
    ActivityManager::Instance().Register(model);
    // Adds one check for each edition, a model together with the method to ask it.
    EnergyModel::Instance().isPassBought.emplace_back(&model, &BattlePassModel::IsLocalPurchasing);
    ServeWindows(edition.windows);
    AddSamples(model);
  }
}

void ListBattlePassTables(TableFamilies& families) {
  // Hands out pointers, so the managers have to live as long as the list is used.
  for (auto& edition : BattlePassEditions()) families.push_back(&BattlePassConfigManager::Of(edition));
}
