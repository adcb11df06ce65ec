/*
 * Reads the phone's remote configuration service and keeps the player's test group. A fetch runs
 * as a task: the service's callback sets a status, the task sees it in a later frame, activates
 * the values and calls OnFetchSuccess(). That asks the server to confirm the group and reads the
 * revenue thresholds by country. A confirmed group goes through SetGroupId() into the preferences,
 * which IsTargetPlayer() looks at.
 */
#include "config/ChangeableConfig.h"

#include <atomic>

#include "engine/io/Preferences.h"
#include "net/APIManager.h"
#include "net/NetHooks.h"
#include "platform/AttributionPlugin.h"
#include "platform/RemoteConfigService.h"
#include "protocol/account.pb.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

constexpr auto* kGroup = "group";  // a remote key, and a preference
constexpr auto* kGroupAll = "groupAll";

// Empty stands for a missing service as well as a missing value, so callers fall back in the same
// way for both.
std::string Remote(const std::string& key) {
  return RemoteConfigService::current ? RemoteConfigService::current->GetString(key) : "";
}

}  // namespace

// --- Values ---

std::string ChangeableConfig::AddChangeableConfig(const std::string& key, const std::string& defaultValue) {
  // Without a default nothing is registered, and the answer is empty even if the service has a
  // value for the key.
  if (key.empty() || defaultValue.empty()) return "";
  defaults_[key] = defaultValue;
  return GetRemoteStringValue(key);
}

std::string ChangeableConfig::GetRemoteStringValue(const std::string& key) const {
  if (auto value = Remote(key); !value.empty()) return value;
  return defaults_.contains(key) ? defaults_.at(key) : "";
}

bool ChangeableConfig::GetRemoteBool(const std::string& key) const {
  return RemoteConfigService::current && RemoteConfigService::current->GetBool(key);
}

void ChangeableConfig::FetchDataAsync(bool fetchImmediately) {
  if (RemoteConfigService::current) Run(Fetch(fetchImmediately));
}

// The service answers on a thread of its own, which only leaves its word here.
Task<> ChangeableConfig::Fetch(bool fetchImmediately) {
  constexpr int kUnanswered = -1, kTwelveHours = 12 * 3600;
  const bool isRelease = ConfigurationController::Instance().version == VersionStatus::RELEASE;
  // Shared with the callback, so the status is still there if the service answers after this task
  // has ended.
  const auto status = std::make_shared<std::atomic<int>>(kUnanswered);
  // With 0 no stored value is fresh enough. Only a release build that isn't in a hurry accepts
  // values up to twelve hours old.
  RemoteConfigService::current->Fetch(isRelease && !fetchImmediately ? kTwelveHours : 0,
                                      [status](RemoteConfigService::FetchStatus answer) { *status = answer; });
  while (*status == kUnanswered) co_await NextFrame();
  // Frames have passed since the fetch began, so the service may be gone and is checked again
  // before it is used.
  if (*status != RemoteConfigService::Success || !RemoteConfigService::current)
    co_return Log::Note("No new remote values, status = {0}", status->load());
  RemoteConfigService::current->Activate();
  OnFetchSuccess();
}

void ChangeableConfig::OnFetchSuccess() {
  hasNewRemoteData_ = true;
  // A group that is already known wins over the service's, which counts only while groupId_ is
  // empty.
  groupId_ = GetGroups();
  if (GetRemoteBool("marketing_purchase_probability_most_likely"))
    NetHooks::Instance().trackers.firebase("prediction_payer", {});
  if (!groupId_.empty()) {
    auto take = [this](const Protocol::SGetTestGroups& reply) {
      // Only the first id counts: of g1 and g9 the player gets g1. An empty reply confirms nothing
      // and leaves the preferences as they are.
      if (!reply.group_ids().empty()) SetGroupId(reply.group_ids(0));
    };
    Protocol::CGetTestGroups request;
    request.set_group_id(groupId_);
    APIManager::Instance().Send(request, {this, take});
  }
  const auto text = Remote("taichi_configs");
  const auto countries = text.empty() ? Json() : Json::Parse(text);
  for (auto& [country, platforms] : countries.Members()) {
    std::map<std::string, TaichiAC25Config> sets;
    ReadJson(platforms, sets);
    // Replaces a country's thresholds as a whole. Countries that the new text doesn't name keep
    // theirs.
    thresholds_[country] = std::move(sets);
  }
}

// --- The group ---

std::string ChangeableConfig::GetGroups() const { return groupId_.empty() ? Remote(kGroup) : groupId_; }
std::string ChangeableConfig::GetGroupsAll() const { return Preferences::GetText(kGroupAll); }
bool ChangeableConfig::IsTargetPlayer() const { return !Preferences::GetText(kGroup).empty(); }

void ChangeableConfig::SetGroupId(const std::string& groupId) {
  groupId_ = groupId;
  // Leaving a group doesn't touch the list of all groups so far.
  if (groupId.empty()) return Preferences::Delete(kGroup);
  Preferences::SetText(kGroup, groupId);
  if (AttributionPlugin::current) AttributionPlugin::current->SetPartnerParameter("abtests", groupId);
  if (const auto all = GetGroupsAll(); all.find(groupId) == all.npos)
    Preferences::SetText(kGroupAll, all.empty() ? groupId : all + "," + groupId);
  Preferences::Flush();
}

TaichiAC25Config ChangeableConfig::GetTaichiAC25Config() const {
  std::string country = StorageManager::Instance().GetStorage<StorageCommon>().country;
  std::ranges::transform(country, country.begin(), [](unsigned char letter) { return std::toupper(letter); });
  // The thresholds are looked up in capitals, so fr finds FR. A country without an entry takes
  // OTHERS; if that is missing or has nothing for android, the built-in values below apply.
  const auto sets = thresholds_.find(thresholds_.contains(country) ? country : "OTHERS");
  if (sets != thresholds_.end() && sets->second.contains("android")) return sets->second.at("android");
  return {.platform = "android", .country = "OTHERS", .thresholds = {0.97f, 0.64f, 0.46f, 0.35f, 0.26f}};
}
