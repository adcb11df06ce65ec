#pragma once
// ChangeableConfig gives the values of the phone's remote configuration service, with defaults for when there is none,
// and keeps the test group that this service or the login has put the player in. Main thread only.

#include "engine/core/Schema.h"
#include "framework/Singleton.h"

// At which sums of a day's ad revenue, in US dollars, the milestones are reported.
struct TaichiAC25Config {
  std::string app_name, platform, country;
  std::vector<float> thresholds;
  FIELDS(TaichiAC25Config, app_name, platform, country, thresholds)
};

class ChangeableConfig : public Manager<ChangeableConfig> {
 public:
  // Both give the value in force: the service's, or else the default.
  std::string AddChangeableConfig(const std::string& key, const std::string& defaultValue);
  std::string GetRemoteStringValue(const std::string& key) const;
  bool GetRemoteBool(const std::string& key) const;

  void FetchDataAsync(bool fetchImmediately);  // or only when the values are twelve hours old
  bool HasNewRemoteData() const { return hasNewRemoteData_; }

  std::string GetGroups() const;     // empty when the player is in none
  std::string GetGroupsAll() const;  // every group so far, with commas between them
  bool IsTargetPlayer() const;       // the server has confirmed a group
  void SetGroupId(const std::string& groupId);

  TaichiAC25Config GetTaichiAC25Config() const;  // of the player's country

 private:
  Task<> Fetch(bool fetchImmediately);
  void OnFetchSuccess();

  std::string groupId_;
  std::map<std::string, std::string> defaults_;
  std::map<std::string, std::map<std::string, TaichiAC25Config>> thresholds_;  // by country and platform
  bool hasNewRemoteData_ = false;
};
