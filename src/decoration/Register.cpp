#include "decoration/Register.h"

#include "app/SceneHooks.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/NodeBubbles.h"
#include "engine/Template.h"

void RegisterDecoration() {
  Components::Register<SuggestBubbleController>();
  Components::Register<LockBubbleController>();

  auto& scenes = SceneHooks::Instance();
  scenes.onLoadTables += [] { DecorationConfigManager::Instance().InitConfig(); };
  // Only after the login is it known whose village this is.
  scenes.onReady += [](bool isLogin) {
    if (isLogin) DecoManager::Instance().LoadWorlds();
  };
  scenes.onBackLogin += [] { DecoManager::Instance().CleanAll(); };
}
