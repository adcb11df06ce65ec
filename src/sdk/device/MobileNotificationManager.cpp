/*
 * Sits between the game and the phone's notification service. Init starts the service once, and
 * each Refresh after that looks for a notification that has opened the game and reports it through
 * an event.
 */
#include "sdk/device/MobileNotificationManager.h"

#include "sdk/device/WrenlyNativeBridge.h"

namespace {
Notifications& Service() { return *Notifications::Service(); }
}  // namespace

void MobileNotificationManager::Init(bool clearFlag) {
  if (inited_) return;
  // If the start fails this stays false, and the next Refresh tries again.
  inited_ = Service().Initialize();
  if (inited_) {
    Service().RegisterChannel({.id = "default", .name = "Default", .description = "Default channel"});
    RefreshData();
    Service().onReceived += {this, [this](const MobileNotification& arrived) { OnNotificationReceived(arrived); }};
  }
  if (clearFlag) ClearNotifications();
  Service().RequestPermission();
}

void MobileNotificationManager::Refresh(bool clearFlag) { inited_ ? RefreshData() : Init(clearFlag); }

void MobileNotificationManager::RefreshData() {
  // Taking the opener out makes sure it is reported only once. It is stored before the event, so
  // listeners already find it in LastResponded.
  const auto opener = std::exchange(Service().openedBy, std::nullopt);
  if (opener) OnNotificationResponded(lastResponded_ = *opener);
}

int MobileNotificationManager::SendNotification(MobileNotification notification, std::int64_t delayMs, bool repeats) {
  if (!inited_) return 0;
  notification.fireTime = Clock::UtcMs() + delayMs;
  // The delay is also the interval: 86,400,000 ms means first in a day, then daily.
  notification.repeatInterval = repeats ? delayMs : 0;
  Service().Schedule(notification);
  return notification.id;
}

void MobileNotificationManager::ClearNotifications() {
  Service().CancelDisplayed();
  Service().CancelScheduled();
}

bool MobileNotificationManager::GetAuthorizationStatus(const std::string& channel) const {
  return WrenlyNativeBridge::IsUserNotificationEnabled() && Service().IsChannelEnabled(channel);
}

void MobileNotificationManager::OpenNotificationSettings(const std::string& channel) const {
  // The channel's own page is opened only when the app as a whole may notify.
  WrenlyNativeBridge::IsUserNotificationEnabled() ? Service().OpenChannelSettings(channel)
                                                  : WrenlyNativeBridge::OpenNotifycationSetting();
}
