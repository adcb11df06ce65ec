#pragma once
// AdjustPlugin adapts the attribution service: it sends named events and the revenue of purchases and ads, and keeps
// the ids and the campaign that the service finds out, for the save.

#include "ads/hub/PluginsInfoManager.h"
#include "ads/hub/ServiceProvider.h"
#include "platform/AttributionService.h"

struct AdInfo;

class AdjustPlugin : public IDataStatProvider, public AttributionPlugin {
 public:
  explicit AdjustPlugin(std::shared_ptr<AttributionService> service) : service_(std::move(service)) {}
  ~AdjustPlugin() override;

  void Initialize() override;
  // A "purchase" needs "price", "currency", "transactionId" and "isTest". An event without a token isn't sent.
  void TrackEvent(const std::string& eventName, std::int64_t secondsInUTC, const std::string& info) override;
  void TrackEventWithToken(const std::string& eventToken) { service_->TrackEvent({.token = eventToken}); }
  void TrackAdRevenue(const AdInfo& ad);
  std::string GetTrackerToken(const std::string& name) const;
  std::string GetTrackerUrl(const std::string& name) const override;

  std::string GetTrackeeID() const override { return cachedAdid_; }
  std::string GetInviteCode() const override { return inviteCode_; }
  std::string GetIdfa() const override { return cachedIdfa_; }
  std::optional<AdjustAttribution> GetAdjustAttribution() const override { return attributionData_; }
  void SetPartnerParameter(const std::string& key, const std::string& value) override;
  void SetSessionParameter(const std::string& key, const std::string& value) override;
  void SetPushToken(const std::string& token) override;
  void PreFetchIds();

 private:
  void OnAdid(const std::string& adid);
  void OnIdfa(const std::string& idfa);
  void OnAttributionChanged(const AdjustAttribution& attribution);

  const std::shared_ptr<AttributionService> service_;
  AdjustConfigInfo configInfo_;
  std::string cachedAdid_, cachedIdfa_, inviteCode_;
  std::optional<AdjustAttribution> attributionData_;
  bool isAdidRequested_ = false;
};
