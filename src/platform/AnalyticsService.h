#pragma once
// AnalyticsService counts events and crashes, and brings push messages and links.

#include <functional>

#include "engine/core/Json.h"

struct PushMessage {
  std::vector<std::pair<std::string, std::string>> data;
};

struct DynamicLink {
  std::string address, host, hostType, query;
};

class AnalyticsService {
 public:
  static constexpr std::string_view kAvailable = "Available";
  struct Listener {
    std::function<void(const std::string& token)> onToken;  // by which push messages find this device
    std::function<void(const std::optional<PushMessage>&)> onMessage;
    std::function<void(const DynamicLink&)> onDynamicLink;
  };

  virtual ~AnalyticsService() = default;
  // Nothing else may be asked before this has answered kAvailable.
  virtual void CheckAndFixDependencies(std::function<void(const std::string& status)> done) = 0;
  virtual void Listen(Listener listener) = 0;
  virtual void LogEvent(const std::string& name, const engine::Json::Object& parameters) = 0;  // texts and numbers
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetCrashUserId(const std::string& id) = 0;
  virtual void RecordException(const std::string& type, const std::string& message) = 0;
};
