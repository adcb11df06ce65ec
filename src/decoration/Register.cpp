#include "decoration/Register.h"

#include "app/SceneHooks.h"
#include "decoration/DecorationConfigManager.h"

void RegisterDecoration() {
  SceneHooks::Instance().onLoadTables += [] { DecorationConfigManager::Instance().InitConfig(); };
}
