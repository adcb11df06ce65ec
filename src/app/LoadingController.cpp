#include "app/LoadingController.h"

#include "app/MyMain.h"
#include "config/tables/DecorationConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "config/tables/OrderConfigManager.h"
#include "framework/EventDispatcher.h"

void LoadingController::StartLoading() {
  MergeConfigManager::Instance().InitConfig();
  DecorationConfigManager::Instance().InitConfig();
  OrderConfigManager::Instance().InitConfig();
  MyMain::Game().InitManager(false);
  EventDispatcher::Instance().DispatchEvent(EventEnum::LOADING_FINISH);
}
