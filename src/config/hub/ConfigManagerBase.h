#pragma once
// ConfigManagerBase is a module of the configuration hub: a family of tables of which the server has a version for each
// group of players. The save may pin a module to one group for a time.

#include "engine/core/Schema.h"

// Which configuration this is.
struct MetaData {
  int VersionIOS = 0, VersionAndroid = 0;
  int GroupId = 0;
  FIELDS(MetaData, VersionIOS, VersionAndroid, GroupId)

  int Version() const { return VersionAndroid; }  // that of this platform
};

enum class CacheOperate {
  None,
  UseCache,    // pins the group in force, unless there is a pin
  UpdateCache  // pins the group that the server named last, and takes it into force
};

class ConfigManagerBase {
 public:
  virtual ~ConfigManagerBase() = default;

  std::optional<::MetaData> MetaData;  // of the configuration in force; none before the first
  bool IsRemote = false;               // that one came from the server

  virtual std::string Guid() const = 0;
  virtual ::MetaData GetMetaDataDefault() const = 0;  // of the shipped tables; no older version is taken
  virtual bool HasGroup(int groupId) const = 0;       // in the shipped tables
  // Takes a configuration into force; without one, the shipped tables.
  virtual void InitConfig(std::optional<::MetaData> metaData, const std::string& jsonData) = 0;

  // Joins the hub, and drops a pin to a group that nobody knows.
  void Init();

  // --- The pin. One that is too old or has run out goes when somebody looks at it. ---
  std::optional<::MetaData> GetMetaDataCached();
  int GetCacheGroupId();  // -1 without a pin
  // The duration is in milliseconds; below 0 the pin stays, and 0 makes none.
  void ProcessCache(CacheOperate operation, std::int64_t cacheDuration);
  void ClearCache(std::string_view reason);

 private:
  void Pin(const ::MetaData& metaData, std::int64_t duration);
};
