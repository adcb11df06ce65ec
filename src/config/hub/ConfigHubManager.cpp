#include "config/hub/ConfigHubManager.h"

#include "engine/core/Json.h"
#include "engine/io/Preferences.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"

namespace {
std::string KeyOf(const std::string& guid) { return "ConfigHub_" + guid; }
}  // namespace

void ConfigHubManager::Register(ConfigManagerBase& module) {
  if (!modules_.try_emplace(module.Guid(), &module).second)
    Log::Error("ConfigHub -> register {0} to config hub repeated.", module.Guid());
}

void ConfigHubManager::Init() {
  for (auto& guid : Guids()) LoadConfig(guid);
  UserGroupConfigManager::Request(Guids(), {this, [this](const Segments& reply) { OnRemoteResponse(reply, true); }});
}

void ConfigHubManager::LoadConfig(const std::string& guid) {
  if (!modules_.contains(guid)) return;
  auto& module = *modules_[guid];
  const int pinned = module.GetCacheGroupId();
  if (auto* group = CacheGet(module, pinned < 0 ? Cache(guid).GroupIdSpecified : pinned))
    module.InitConfig(group->MetaData, group->JsonData);
  else
    module.InitConfig(std::nullopt, "");
}

void ConfigHubManager::UpdateRemoteConfig(bool onlyGroupConfig) {
  auto take = [this](const Segments& segments) {
    for (auto& [guid, segment] : segments) {
      auto* module = ModuleOf(guid);
      if (!module || segment.metaData.Version() < module->GetMetaDataDefault().Version()) continue;
      module->IsRemote = !segment.json.empty();
      module->InitConfig(segment.metaData, segment.json);
    }
    EventBus::Send(ConfigHubUpdatedEvent{});
  };
  UserGroupConfigManager::Request(Guids(), {this, take}, onlyGroupConfig);
}

std::map<std::string, std::string> ConfigHubManager::GetStatusInfo() const {
  std::map<std::string, std::string> groups;
  for (auto& [guid, module] : modules_)
    if (module->MetaData) groups[guid] = std::to_string(module->MetaData->GroupId);
  return groups;
}

std::optional<MetaData> ConfigHubManager::GetMetaDataCached(const std::string& guid) {
  auto& cache = Cache(guid);
  if (!CacheExist(guid, cache.GroupIdSpecified)) return std::nullopt;
  return cache.Groups[cache.GroupIdSpecified].MetaData;
}

bool ConfigHubManager::CacheExist(const std::string& guid, int groupId) { return Cache(guid).Groups.contains(groupId); }

// --- The server ---

std::vector<std::string> ConfigHubManager::Guids() const {
  std::vector<std::string> guids;
  for (auto& [guid, module] : modules_) guids.push_back(guid);
  return guids;
}

ConfigManagerBase* ConfigHubManager::ModuleOf(const std::string& guid) const {
  if (modules_.contains(guid)) return modules_.at(guid);
  Log::Error("ConfigHub -> the {0} is unregister when initial from server.", guid);
  return nullptr;
}

// Fetches the groups that modules are pinned to and that aren't here.
void ConfigHubManager::CheckRemoteConfig() {
  OrderedMap<std::string, int> missing;
  for (auto& [guid, module] : modules_)
    if (const int pinned = module->GetCacheGroupId(); pinned >= 0 && !CacheExist(guid, pinned)) missing[guid] = pinned;
  UserGroupConfigManager::Request(missing, {this, [this](const Segments& reply) { OnRemoteResponse(reply, false); }});
}

void ConfigHubManager::OnRemoteResponse(const Segments& segments, bool isRemoteSpecify) {
  for (auto& [guid, segment] : segments)
    if (auto* module = ModuleOf(guid); module && CacheUpdate(*module, segment, isRemoteSpecify)) LoadConfig(guid);
  EventBus::Send(ConfigHubUpdatedEvent{});
  if (isRemoteSpecify) CheckRemoteConfig();
}

// --- What the device keeps ---

ConfigHubManager::CacheModule& ConfigHubManager::Cache(const std::string& guid) {
  const auto [place, isNew] = cache_.try_emplace(guid, CacheModule{guid});
  if (!isNew) return place->second;
  try {
    ReadJson(Utils::ReadFromLocal(KeyOf(guid), "{}"), place->second);
  } catch (const std::exception& error) {
    Log::Warning("ConfigHub -> what was kept of {0} can't be read: {1}", guid, error.what());
    place->second = {guid};
  }
  return place->second;
}

// A group that is too old for this app takes all the module's groups with it.
const ConfigHubManager::CacheGroup* ConfigHubManager::CacheGet(const ConfigManagerBase& module, int groupId) {
  const auto guid = module.Guid();
  if (!CacheExist(guid, groupId)) return nullptr;
  auto& group = Cache(guid).Groups[groupId];
  const int version = group.MetaData.Version(), needed = module.GetMetaDataDefault().Version();
  if (version >= needed) return &group;
  Log::Note("ConfigHub -> remove cacheL1:[{0}] - version out of date.(v{1} < v{2})", guid, version, needed);
  cache_.erase(guid);
  Preferences::Delete(KeyOf(guid));
  return nullptr;
}

bool ConfigHubManager::CacheUpdate(const ConfigManagerBase& module, const Segment& segment, bool isRemoteSpecify) {
  auto& [metaData, json] = segment;
  if (json.empty() || metaData.Version() < module.GetMetaDataDefault().Version()) return false;
  if (auto* kept = CacheGet(module, metaData.GroupId); kept && metaData.Version() < kept->MetaData.Version())
    return false;
  auto& cache = Cache(module.Guid());
  cache.Groups[metaData.GroupId] = {metaData, json};
  if (isRemoteSpecify) cache.GroupIdSpecified = metaData.GroupId;
  Utils::SaveToLocal(KeyOf(module.Guid()), WriteJson(cache));
  return true;
}
