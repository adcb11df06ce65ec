/*
 * Takes the tests' groups and payloads from the server and answers which number or switch a test
 * changes. Assign() splits each test of a reply: the group goes into the save, the payload into
 * the preferences. Payload() reads it from there at the first question and keeps it parsed, so
 * values need no network once a reply has come.
 */
#include "config/ABTestManager.h"

#include "engine/io/Preferences.h"
#include "net/APIManager.h"
#include "protocol/abtest_api.pb.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"

namespace {

std::string PreferenceOf(const std::string& key) { return "ABTEST_" + key; }

bool IsOverridden(const std::string& key) {
  return !StorageManager::Instance().GetStorage<StorageHome>().abTestConfig.Get(key).empty();
}

}  // namespace

void ABTestManager::Init() {
  auto take = [this](const Protocol::SGetABTestConfig& reply) {
    // A test that the reply doesn't name keeps its earlier group and payload.
    for (auto& [key, test] : reply.abtest_config()) Assign(key, test.group(), test.payload());
    EventBus::Send(ABTestRequestFinishEvent{true});
  };
  APIManager::Instance().Send(Protocol::CGetABTestConfig(), {this, take}, [](const APIError& error) {
    Log::Note("### GetABTestConfigRequest response Error ###{0}", error.message);
    EventBus::Send(ABTestRequestFinishEvent{false});
  });
}

void ABTestManager::Assign(const std::string& key, const std::string& group, const std::string& payload) {
  StorageManager::Instance().GetStorage<StorageCommon>().abtests.Set(key, group);
  // Without the deletion, the numbers of an earlier group would outlive a change to one without a
  // payload.
  payload.empty() ? Preferences::Delete(PreferenceOf(key)) : Utils::SaveToLocal(PreferenceOf(key), payload);
  // Makes Payload() read the new text. References that it returned for this key end here.
  payloads_.erase(key);
}

std::string ABTestManager::GetConfig(const std::string& key) const {
  std::string payload;
  Guarded(key, [&] { payload = Utils::ReadFromLocal(PreferenceOf(key)); });
  return payload;
}

const Json& ABTestManager::Payload(const std::string& key) {
  // The empty entry is made before parsing. A missing or broken payload thus reads as empty and
  // isn't tried again until Assign() erases it.
  const auto [place, isNew] = payloads_.try_emplace(key);
  if (const auto text = isNew ? GetConfig(key) : ""; !text.empty())
    Guarded(key, [&] { payloads_[key] = Json::Parse(text); });
  return place->second;
}

int ABTestManager::GetIntValue(const std::string& key, std::string_view typeName) {
  return IsOverridden(key) ? 0 : Payload(key)[typeName].Get<int>();
}

bool ABTestManager::GetBoolValue(const std::string& key, int value) {
  return IsOverridden(key) || Payload(key)["type"].TryGet<int>() == value;
}
