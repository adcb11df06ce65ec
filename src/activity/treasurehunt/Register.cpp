/*
 * Ties the treasure hunt into the game: its model goes to the activity manager, its windows to
 * their paths, its tables to the list of table families, and two windows get samples.
 */
#include "activity/treasurehunt/Register.h"

#include "activity/ActivityManager.h"
#include "activity/kit/UIActivityMessageController.h"
#include "activity/treasurehunt/TreasureHuntWindows.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

void RegisterTreasureHunt() {
  using namespace UINameConst;
  ActivityManager::Instance().Register(TreasureHuntModel::Instance());
  ServeWindow<UITreasureHuntMainController>(UITreasureHuntMain);
  ServeWindow<UIPopupTreasureHuntGiftController>(UIPopupTreasureHuntGift);
  ServeWindow<UIActivityMessageController>(UIPopupMonopolyNoHammer);
  WindowSamples::Instance().Add(UIPopupTreasureHuntGift, [] {
    auto& model = TreasureHuntModel::Instance();
    // The offer opens through the model, so the sample first starts a run around the present.
    ActivityManager::Instance().StartByHand(ActivityRun::Around(model.Guid(), 24, 72));
    model.Open(UIPopupTreasureHuntGift);
  });
  WindowSamples::Instance().Add(
      UIPopupMonopolyNoHammer, [] { UIActivityMessageController::Show(UIPopupMonopolyNoHammer, {.onSecond = [] {}}); });
}

// The list holds a pointer to the singleton and doesn't own it.
void ListTreasureHuntTables(TableFamilies& families) { families.push_back(&TreasureHuntConfigManager::Instance()); }
