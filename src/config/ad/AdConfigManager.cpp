#include "config/ad/AdConfigManager.h"

#include "config/tables/TableLoading.h"

AdConfigManager::AdConfigManager() : TableFamily("Configs/UserGroup/ad") {}
AdConfigManager::~AdConfigManager() = default;

bool AdConfigManager::HasGroup(int groupId) const {
  const auto shipped = ReadShipped();
  return std::ranges::any_of(shipped["rules"].Elements(),
                             [&](const Json& rule) { return rule["GroupId"].TryGet<int>() == groupId; });
}

// The server's first document must be complete; a later one may leave out the tables that stay.
void AdConfigManager::InitConfig(std::optional<::MetaData> metaData, const std::string& jsonData) {
  Json document;
  if (!jsonData.empty()) Guarded(Guid(), [&] { document = Json::Parse(jsonData); });
  IsRemote = metaData && document.IsObject() && (IsRemote || CheckTable(document));
  MetaData = IsRemote ? *metaData : GetMetaDataCached().value_or(GetMetaDataDefault());
  if (!IsRemote) document = ReadShipped();
  for (auto* table : Tables())
    if (document[table->key].IsList()) LoadTable(*table, document);
}
