/*
 * Keeps a desktop's notifications in maps and logs them; a caller may put another service into the
 * pointer that Service returns by reference.
 */
#include "platform/Notifications.h"

std::unique_ptr<Notifications>& Notifications::Service() {
  static auto service = std::make_unique<Notifications>();
  return service;
}

void Notifications::OpenChannelSettings(const std::string& id) {
  Log::Note("settings of the notification channel {0}", id);
}

void Notifications::Schedule(const MobileNotification& notification) {
  Log::Note("notification {0} in {1} s: {2}", notification.id, (notification.fireTime - Clock::UtcMs()) / 1000,
            notification.message);
  // Nothing here takes it out when its time comes.
  scheduled[notification.id] = notification;
}
