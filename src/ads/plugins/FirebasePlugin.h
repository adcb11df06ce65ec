#pragma once
// FirebasePlugin adapts the analytics service. Beside the game's events it reports what ads earn: each impression, each
// cent, and the thresholds that a day's sum passes. Until the service is ready no event is logged, but the sums go on.

#include "ads/hub/ServiceProvider.h"
#include "platform/AnalyticsService.h"

struct AdInfo;

struct FirebaseState : Singleton<FirebaseState> {
  bool Initialized = false;  // the service has all that it depends on
};

class FirebasePlugin : public IDataStatProvider {
 public:
  explicit FirebasePlugin(std::shared_ptr<AnalyticsService> service) : service_(std::move(service)) {}

  void Initialize() override;
  void TrackEvent(const std::string& eventName, std::int64_t secondsInUTC, const std::string& info) override;
  void TrackEvent(const std::string& eventName, const Json::Object& parameters);  // of these only texts and numbers
  void TrackAdRevenue(const AdInfo& ad);
  void RecordException(const std::string& type, const std::string& message);
  std::string GetTrackeeID() const override { return "firebase"; }
  std::string GetTrackerUrl(const std::string&) const override { return ""; }

 private:
  void TrackRunningTotal(double revenue);
  void TrackDailyThresholds(double revenue);
  void FireMilestone(const std::string& event, std::string_view version, double value);

  const std::shared_ptr<AnalyticsService> service_;
};
