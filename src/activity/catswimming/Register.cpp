/*
 * Makes the activity, its view types and its main window known to the registries that create them,
 * and adds its config tables to the list the caller passes in.
 */
#include "activity/catswimming/Register.h"

#include "activity/ActivityManager.h"
#include "activity/catswimming/UICatSwimmingMainController.h"
#include "engine/scene/Template.h"
#include "ui/ServeWindow.h"

void RegisterCatSwimming() {
  ActivityManager::Instance().Register(CatSwimmingModel::Instance());
  Components::Register<CatSwimmingLevels>();
  Components::Register<LeaderBoardEntrance>();
  ServeWindow<UICatSwimmingMainController>(UINameConst::UICatSwimmingMain);
}

void ListCatSwimmingTables(TableFamilies& families) { families.push_back(&CatSwimmingConfigManager::Instance()); }
