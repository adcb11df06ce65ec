#include "app/LoadingController.h"

#include "app/MyMain.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/localisation/LocaleConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "framework/EventDispatcher.h"

void LoadingController::StartLoading() {
  LocaleConfigManager::Instance().InitConfigs();
  GlobalConfigManager::Instance().InitConfig();
  MergeConfigManager::Instance().InitConfig();
  SceneHooks::Instance().onLoadTables();
  SceneFsm::Instance().ClientInited = true;
  MyMain::Game().InitManager(false);
  EventDispatcher::Instance().DispatchEvent(EventEnum::LOADING_FINISH);
}
