#pragma once
// MobileNotificationManager starts the phone's notifications with the game's one channel, schedules them, and tells
// which of them has opened the game. Until the service has started, nothing is scheduled.

#include "framework/Singleton.h"
#include "platform/Notifications.h"

class MobileNotificationManager : public Manager<MobileNotificationManager> {
 public:
  void Init(bool clearFlag);  // and asks for the permission
  // When the game comes to the front: starts the service, or looks what has opened the game.
  void Refresh(bool clearFlag);

  bool IsInited() const { return inited_; }

  // Gives its id, or 0 when it can't be scheduled.
  int SendNotification(MobileNotification notification, std::int64_t delayMs, bool repeats = false);
  void CancelScheduledNotification(int id) { Notifications::Service()->Cancel(id); }
  void ClearNotifications();  // those that are shown, and those to come

  bool GetAuthorizationStatus(const std::string& channel) const;
  void OpenNotificationSettings(const std::string& channel) const;

  const MobileNotification& LastResponded() const { return lastResponded_; }  // id 0 when none has opened the game
  Event<const MobileNotification&> OnNotificationResponded, OnNotificationReceived;

 private:
  void RefreshData();

  bool inited_ = false;
  MobileNotification lastResponded_;
};
