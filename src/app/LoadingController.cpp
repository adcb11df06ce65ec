#include "app/LoadingController.h"

#include "app/MyMain.h"
#include "app/SceneFsm.h"
#include "app/localisation/LocaleConfigManager.h"
#include "config/tables/DecorationConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "config/tables/OrderConfigManager.h"
#include "framework/EventDispatcher.h"

void LoadingController::StartLoading() {
  LocaleConfigManager::Instance().InitConfigs();
  GlobalConfigManager::Instance().InitConfig();
  MergeConfigManager::Instance().InitConfig();
  DecorationConfigManager::Instance().InitConfig();
  OrderConfigManager::Instance().InitConfig();
  SceneFsm::Instance().ClientInited = true;
  MyMain::Game().InitManager(false);
  EventDispatcher::Instance().DispatchEvent(EventEnum::LOADING_FINISH);
}
