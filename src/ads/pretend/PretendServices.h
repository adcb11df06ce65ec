#pragma once
// The stand-ins that have little to show. What they are asked can be read in the log; nothing leaves the machine.

#include "ads/pretend/StandIn.h"
#include "platform/AnalyticsService.h"
#include "platform/AttributionService.h"
#include "platform/PerformanceTuner.h"
#include "platform/RemoteConfigService.h"
#include "platform/ReviewService.h"

class PretendAnalytics : public AnalyticsService, public StandIn {
 public:
  // The answer that CheckAndFixDependencies gives; another text plays a device whose dependencies
  // aren't in order.
  std::string status{kAvailable};
  Listener listener;  // through which a test sends messages and links

  PretendAnalytics() : StandIn("analytics") {}
  static std::string PushToken();  // of this device

  void CheckAndFixDependencies(std::function<void(const std::string&)> done) override;
  void Listen(Listener given) override;
  void LogEvent(const std::string& name, const Json::Object& parameters) override;
  void SetUserId(const std::string& id) override { Note("SetUserId " + id); }
  void SetCrashUserId(const std::string& id) override { Note("SetCrashUserId " + id); }
  void RecordException(const std::string& type, const std::string& message) override;
};

class PretendAttribution : public AttributionService, public StandIn {
 public:
  // Handed to onAttribution after GetAdid. By default the player came by no campaign.
  AdjustAttribution attribution{.TrackerName = "Organic", .Network = "Organic"};

  PretendAttribution() : StandIn("attribution") {}

  void Start(Setup setup) override;
  void GetAdid(std::function<void(const std::string&)> done) override;
  void GetIdfa(std::function<void(const std::string&)> done) override;
  void TrackEvent(const Event& event) override;
  void TrackAdRevenue(const AdRevenue& ad) override;
  void AddGlobalPartnerParameter(const std::string& key, const std::string& value) override;
  void AddGlobalCallbackParameter(const std::string& key, const std::string& value) override;
  // The token itself is left out, which keeps it from the log and from the kept calls.
  void SetPushToken(const std::string&) override { Note("SetPushToken"); }

 private:
  // Holds the handlers for session, attribution and events; it is filled by Start, and the later
  // calls report through it.
  Setup setup_;
};

// Values pass through three stages: published by a test, fetched by Fetch, in force after
// Activate. The getters see only the last, so a new value needs both calls before the game reads
// it.
class PretendRemoteConfig : public RemoteConfigService, public StandIn {
 public:
  std::map<std::string, std::string> published;  // what the next fetch brings

  PretendRemoteConfig() : StandIn("remote configuration") {}

  std::string GetString(const std::string& key) const override {
    // An unknown key gives an empty text, the same as a key whose value is empty.
    return inForce_.contains(key) ? inForce_.at(key) : "";
  }
  // Only the exact text "true" counts; "True", "1" and a missing key are all false.
  bool GetBool(const std::string& key) const override { return GetString(key) == "true"; }
  void Fetch(int cacheSeconds, std::function<void(FetchStatus)> done) override;
  void Activate() override { inForce_ = fetched_; }

 private:
  std::map<std::string, std::string> fetched_, inForce_;
};

// Its prompt is a notice that says it is a test.
class PretendReview : public ReviewService, public StandIn {
 public:
  std::string error;  // with which each step fails

  PretendReview() : StandIn("review") {}

  Task<Prepared> RequestReviewFlow() override;
  Task<std::string> LaunchReviewFlow(std::string info) override;
};

// Start answers "Ok" at once, while the upload is told through Report.
class PretendTuner : public PerformanceTuner, public StandIn {
 public:
  PretendTuner() : StandIn("performance tuner") {}

  std::string Start() override;
  void OnUpload(std::function<void(const std::string&)> handler) override;
};
