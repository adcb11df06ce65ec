#pragma once
// CrashlyticsInit makes the analytics service ready. From then on it gives the service the player's id, passes its
// messages and links on, and tells the server by which token this device gets push messages.

#include "engine/scene/Component.h"
#include "platform/AnalyticsService.h"

class CrashlyticsInit : public Component {
 public:
  static constexpr float kRetrySeconds = 10;

  void Begin(std::shared_ptr<AnalyticsService> service);

 protected:
  void Update() override;

 private:
  void OnDependenciesChecked(const std::string& status);
  void OnTokenReceived(const std::string& token);
  void OnMessageReceived(const std::optional<PushMessage>& message);
  void OnDynamicLink(const DynamicLink& link);
  void GiveUserId();
  void SendToken();
  Task<> SendTokenAgainLater();

  std::shared_ptr<AnalyticsService> service_;
  bool userIdSet_ = false;
  bool tokenUpdated_ = false;  // and the server doesn't know yet
};
