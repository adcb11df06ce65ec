/*
 * Hooks the coin competition into the game: its model goes to the activity manager, its main
 * window to the window registry, its tables to the table families.
 */
#include "activity/coincompetition/Register.h"

#include "activity/ActivityManager.h"
#include "activity/coincompetition/CoinCompetitionConfigManager.h"
#include "activity/coincompetition/UICoinCompetitionMainController.h"
#include "ui/UIRoot.h"

void RegisterCoinCompetition() {
  ActivityManager::Instance().Register(CoinCompetitionModel::Instance());
  UIWindows::Register<UICoinCompetitionMainController>();
}

void ListCoinCompetitionTables(TableFamilies& families) {
  families.push_back(&CoinCompetitionConfigManager::Instance());
}
