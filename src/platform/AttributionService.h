#pragma once
// AttributionService finds out which campaign an install came from, and hears what the player is worth to it.

#include <functional>
#include <vector>

#include "platform/AttributionPlugin.h"

class AttributionService {
 public:
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  struct Event {
    std::string token;
    Parameters partnerParameters, callbackParameters;
    std::optional<double> revenue;
    std::string currency, transactionId;
  };
  struct AdRevenue {
    std::string source;
    double revenue = 0;
    std::string currency;
    int impressions = 0;
    std::string network, unit, placement;  // empty: not set
  };
  // How the sending of an event or a session has ended. What the service doesn't tell is empty.
  struct Outcome {
    bool succeeded = false, willRetry = false;
    std::string message, timestamp, adid, eventToken, callbackId, jsonResponse;
  };
  struct Setup {
    std::string appToken;
    bool isProduction = false, logsInformation = false, opensDeferredLinks = false;
    std::function<void(const Outcome&)> onEvent, onSession;
    std::function<void(const std::string& link)> onDeferredLink;
    std::function<void(const AdjustAttribution&)> onAttribution;
  };

  virtual ~AttributionService() = default;
  virtual void Start(Setup setup) = 0;
  virtual void GetAdid(std::function<void(const std::string&)> done) = 0;  // the service's id of this device
  virtual void GetIdfa(std::function<void(const std::string&)> done) = 0;  // the phone's advertising id
  virtual void TrackEvent(const Event& event) = 0;
  virtual void TrackAdRevenue(const AdRevenue& revenue) = 0;
  virtual void AddGlobalPartnerParameter(const std::string& key, const std::string& value) = 0;
  virtual void AddGlobalCallbackParameter(const std::string& key, const std::string& value) = 0;
  virtual void SetPushToken(const std::string& token) = 0;
};
