#pragma once
// AttributionPlugin is the service that knows where an install came from. There is none until the ads start it.

#include <optional>
#include <string>

struct AdjustAttribution {
  std::string TrackerName, TrackerToken, Network, Campaign, Adgroup, Creative, ClickLabel;
};

class AttributionPlugin {
 public:
  virtual ~AttributionPlugin() = default;
  inline static AttributionPlugin* current = nullptr;

  // Texts are empty until the service has answered.
  virtual std::string GetTrackeeID() const = 0;
  virtual std::string GetInviteCode() const = 0;
  virtual std::string GetIdfa() const = 0;
  virtual std::optional<AdjustAttribution> GetAdjustAttribution() const = 0;
  virtual void SetPartnerParameter(const std::string& key, const std::string& value) = 0;
  virtual void SetSessionParameter(const std::string& key, const std::string& value) = 0;
  virtual void SetPushToken(const std::string& token) = 0;
};
