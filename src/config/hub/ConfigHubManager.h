#pragma once
// ConfigHubManager asks the server which group the player is in for each module, and for that group's tables. What has
// come is kept on the device, enciphered, so that the next start runs on it without a network.
//   AdConfigManager::Instance().Init();
//   ConfigHubManager::Instance().Init();
// Every reply is followed by a ConfigHubUpdatedEvent.

#include "config/hub/ConfigManagerBase.h"
#include "config/hub/UserGroupConfigManager.h"
#include "framework/Singleton.h"

class ConfigHubManager : public Manager<ConfigHubManager> {
 public:
  void Register(ConfigManagerBase& module);
  bool IsRegistered(const ConfigManagerBase& module) const { return modules_.contains(module.Guid()); }

  void Init();                                    // loads every module from what is kept, then asks the server
  void LoadConfig(const std::string& guid);       // its pinned group, or else the one that the server named last
  void UpdateRemoteConfig(bool onlyGroupConfig);  // what comes is taken into force and not kept

  std::map<std::string, std::string> GetStatusInfo() const;            // the group in force, by module
  std::optional<MetaData> GetMetaDataCached(const std::string& guid);  // of the group that the server named last
  bool CacheExist(const std::string& guid, int groupId);

 private:
  struct CacheGroup {
    ::MetaData MetaData;
    std::string JsonData;
    FIELDS(CacheGroup, MetaData, JsonData)
  };
  struct CacheModule {
    std::string Guid;
    int GroupIdSpecified = 0;  // that the server named last
    OrderedMap<int, CacheGroup> Groups;
    FIELDS(CacheModule, Guid, GroupIdSpecified, Groups)
  };

  std::vector<std::string> Guids() const;
  ConfigManagerBase* ModuleOf(const std::string& guid) const;
  void CheckRemoteConfig();
  void OnRemoteResponse(const Segments& segments, bool isRemoteSpecify);

  CacheModule& Cache(const std::string& guid);
  const CacheGroup* CacheGet(const ConfigManagerBase& module, int groupId);
  bool CacheUpdate(const ConfigManagerBase& module, const Segment& segment, bool isRemoteSpecify);

  OrderedMap<std::string, ConfigManagerBase*> modules_;
  std::map<std::string, CacheModule> cache_;  // both by guid
};
