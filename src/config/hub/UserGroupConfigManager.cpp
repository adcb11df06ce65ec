#include "config/hub/UserGroupConfigManager.h"

#include "net/APIManager.h"
#include "protocol/remote_config.pb.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/SDKEvents.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

// A group without a version is none that a module could take.
Segments SegmentsOf(const Protocol::SGetSegmentationConfig& reply) {
  Segments segments;
  for (auto& [module, group] : reply.group_id_data()) {
    const auto version = reply.version_code().find(module);
    if (version == reply.version_code().end()) continue;
    const MetaData metaData{static_cast<int>(version->second.ios_version()),
                            static_cast<int>(version->second.android_version()), static_cast<int>(group)};
    segments[module] = {metaData, reply.config_data().contains(module) ? reply.config_data().at(module) : ""};
  }
  return segments;
}

void Send(const Protocol::CGetSegmentationConfig& request, UserGroupConfigManager::OnReply onReply) {
  auto take = [onReply,
               serverChooses = request.config_group_id().empty()](const Protocol::SGetSegmentationConfig& reply) {
    onReply(SegmentsOf(reply));
    auto& account = StorageManager::Instance().GetStorage<StorageCommon>();
    for (auto& [module, group] : reply.group_id_data()) {
      account.remoteGroupIdDatas.Set(module, group);
      SendCommonGameEvent(CommonGameEventType::UserGroupConfigSuccess, {module, std::to_string(group)});
    }
    if (!serverChooses) return;
    account.campaignTypeCode = reply.campaign_type_code();
    EventBus::Send(UserGroupConfigSuccess{});
  };
  APIManager::Instance().Send(request, take, [](const APIError& error) {
    SendCommonGameEvent(CommonGameEventType::UserGroupConfigFailure, {error.message});
    Log::Note("### SGetSegmentationConfig response Error ###{0}", error.message);
  });
}

}  // namespace

void UserGroupConfigManager::Request(const std::vector<std::string>& modules, OnReply onReply, bool onlyGroupConfig) {
  Protocol::CGetSegmentationConfig request;
  for (auto& module : modules) request.add_config_key(module);
  request.set_only_group_config(onlyGroupConfig);
  Send(request, std::move(onReply));
}

void UserGroupConfigManager::Request(const OrderedMap<std::string, int>& groups, OnReply onReply) {
  Protocol::CGetSegmentationConfig request;
  for (auto& [module, group] : groups) {
    request.add_config_key(module);
    (*request.mutable_config_group_id())[module] = static_cast<std::uint32_t>(group);
  }
  if (!groups.empty()) Send(request, std::move(onReply));
}
