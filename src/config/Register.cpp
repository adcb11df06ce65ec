/*
 * Connects the configuration managers with the network layer and starts them in order.
 * RegisterConfig only stores functions in the hooks; each looks up its manager when it is called,
 * not when it is registered. StartConfig and RefreshConfig run the managers' Init, some of them in
 * both.
 */
#include "config/Register.h"

#include "config/ABTestManager.h"
#include "config/ChangeableConfig.h"
#include "config/FunctionsSwitchManager.h"
#include "config/PlayerPropertiesManager.h"
#include "config/ad/AdConfigHandle.h"
#include "config/ad/AdConfigManager.h"
#include "config/ad/AdRemoteConfigLogic.h"
#include "config/ad/UserGroupManager.h"
#include "net/NetHooks.h"

void RegisterConfig() {
  auto& groups = NetHooks::Instance().groups;
  groups.GetGroups = [] { return ChangeableConfig::Instance().GetGroups(); };
  groups.IsTargetPlayer = [] { return ChangeableConfig::Instance().IsTargetPlayer(); };
  groups.GetStatusInfo = [] { return ConfigHubManager::Instance().GetStatusInfo(); };
  groups.onGroupId += [](const std::string& id) { ChangeableConfig::Instance().SetGroupId(id); };
  groups.onLoginAnswered += [] { ABTestManager::Instance().Init(); };
  NetHooks::Instance().game.AdCommonId = [] { return AdConfigHandle::Instance().GetCommonID(); };
}

void StartConfig() {
  AdConfigManager::Instance().Init();
  // While this is false, AdConfigHandle picks rows from the shipped tables by the player's group.
  AdConfigManager::Instance().IsRemote = false;
  ConfigHubManager::Instance().Init();
  UserGroupManager::Instance().Init();
  AdRemoteConfigLogic::Instance().Init();
  FunctionsSwitchManager::Instance().Init();
  ABTestManager::Instance().Init();
}

void RefreshConfig(bool isLogin) {
  UserGroupManager::Instance().Init();
  PlayerPropertiesManager::Instance().Init();
  // After a login the hub is started again only as long as no remote configuration is in force.
  if (isLogin && !AdConfigManager::Instance().IsRemote) ConfigHubManager::Instance().Init();
}
