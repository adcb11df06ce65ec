#pragma once
// NotificationManager reminds a player who is away: every noon for a month, after the times of the table, and when the
// energy is full or an animal has something to give. They are set when the game is left, and cancelled when it is back.

#include "framework/Singleton.h"

class NotificationManager : public Manager<NotificationManager> {
 public:
  void RegistLocalNotifications();
  void ClearNotifications();

 protected:
  void Awake() override;
  void OnPause(bool paused) override { paused ? RegistLocalNotifications() : ClearNotifications(); }
  void OnFocus(bool focused) override;
  void OnQuit() override { RegistLocalNotifications(); }
};
