#pragma once
// Notifications is the phone's service that shows messages at their time, also while the game doesn't run. The
// desktop's stand-in keeps them and writes them to the log; tests look at them and change its answers.

#include <map>
#include <optional>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Math.h"

struct MobileNotification {
  int id = 0;  // a later one replaces an earlier one of its id
  std::string title, message;
  std::string channel = "default";
  std::string userData, largeIcon;
  engine::Color color;
  std::int64_t fireTime = 0, repeatInterval = 0;  // milliseconds; the first from 1970
};

struct NotificationChannel {
  enum Importance { None, Low = 2, Default, High };
  std::string id, name, description;
  Importance importance = Default;
  bool enableLights = true, vibration = true, canBypassDnd = false;
};

class Notifications {
 public:
  virtual ~Notifications() = default;
  static std::unique_ptr<Notifications>& Service();

  virtual bool Initialize() { return true; }
  virtual void RequestPermission() {}
  virtual void RegisterChannel(const NotificationChannel& channel) { channels[channel.id] = channel; }
  virtual bool IsChannelEnabled(const std::string& id) const { return channels.contains(id); }
  virtual void OpenChannelSettings(const std::string& id);
  virtual void Schedule(const MobileNotification& notification);
  virtual void Cancel(int id) { scheduled.erase(id); }
  virtual void CancelScheduled() { scheduled.clear(); }
  virtual void CancelDisplayed() {}

  std::map<std::string, NotificationChannel> channels;
  std::map<int, MobileNotification> scheduled;
  std::optional<MobileNotification> openedBy;           // the player has tapped it to come here
  engine::Event<const MobileNotification&> onReceived;  // its time came while the game ran
};
