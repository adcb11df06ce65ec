#include "config/hub/ConfigManagerBase.h"

#include "config/hub/ConfigHubManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {
auto& Pins() { return StorageManager::Instance().GetStorage<StorageCommon>().configHub; }
auto& Hub() { return ConfigHubManager::Instance(); }
}  // namespace

void ConfigManagerBase::Init() {
  if (!Hub().IsRegistered(*this)) Hub().Register(*this);
  const int group = GetCacheGroupId();
  if (group >= 0 && !Hub().CacheExist(Guid(), group) && !HasGroup(group))
    ClearCache(Format("the group({0}) is not available, remove it.", {group}));
}

std::optional<MetaData> ConfigManagerBase::GetMetaDataCached() {
  const auto pin = Pins().Get(Guid());
  if (!pin) return std::nullopt;
  const ::MetaData pinned{pin->versionIOS, pin->versionAndroid, pin->userGroup};
  if (const int needed = GetMetaDataDefault().Version(); pinned.Version() < needed)
    ClearCache(Format("version out of date, remove it.(v{0} < v{1})", {pinned.Version(), needed}));
  else if (pin->duration > 0 && Clock::UtcMs() - pin->createTime > pin->duration)
    ClearCache("version out of time, remove it.");
  else
    return pinned;
  return std::nullopt;
}

int ConfigManagerBase::GetCacheGroupId() {
  const auto pinned = GetMetaDataCached();
  return pinned ? pinned->GroupId : -1;
}

void ConfigManagerBase::ProcessCache(CacheOperate operation, std::int64_t cacheDuration) {
  if (operation == CacheOperate::UpdateCache) ClearCache("remove cache when update it manually.");
  if (operation == CacheOperate::None || cacheDuration == 0 || GetMetaDataCached()) return;
  if (operation == CacheOperate::UpdateCache) {
    Pin(Hub().GetMetaDataCached(Guid()).value_or(GetMetaDataDefault()), cacheDuration);
    Hub().LoadConfig(Guid());
  } else if (MetaData) {
    Pin(*MetaData, cacheDuration);
  }
}

void ConfigManagerBase::ClearCache(std::string_view reason) {
  if (!Pins().Contains(Guid())) return;
  Pins().Remove(Guid());
  Log::Note("ConfigHub -> remove cacheL2:[{0}] - {1}", Guid(), reason);
}

void ConfigManagerBase::Pin(const ::MetaData& metaData, std::int64_t duration) {
  auto& pin = *Pins().GetOrAdd(Guid());
  pin.module = Guid();
  pin.versionIOS = metaData.VersionIOS;
  pin.versionAndroid = metaData.VersionAndroid;
  pin.userGroup = metaData.GroupId;
  pin.createTime = Clock::UtcMs();
  pin.duration = duration;
}
