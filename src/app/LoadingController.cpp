#include "app/LoadingController.h"

#include "app/MyMain.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/localisation/LocaleConfigManager.h"
#include "config/FunctionsSwitchManager.h"
#include "config/ad/AdConfigManager.h"
#include "config/ad/UserGroupManager.h"
#include "config/hub/ConfigHubManager.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "framework/EventDispatcher.h"

void LoadingController::StartLoading() {
  LocaleConfigManager::Instance().InitConfigs();
  GlobalConfigManager::Instance().InitConfig();
  MergeConfigManager::Instance().InitConfig();
  AdConfigExtendConfigManager::Instance().InitConfig();
  SceneHooks::Instance().onLoadTables();
  AdConfigManager::Instance().Init();
  ConfigHubManager::Instance().Init();
  UserGroupManager::Instance().Init();
  FunctionsSwitchManager::Instance().Init();
  SceneHooks::Instance().loading.onServices();
  SceneFsm::Instance().ClientInited = true;
  MyMain::Game().InitManager(false);
  EventDispatcher::Instance().DispatchEvent(EventEnum::LOADING_FINISH);
}
