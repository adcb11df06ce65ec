/*
 * Schedules local reminders when the game is paused or quits, and clears them when it is resumed
 * or gets the focus. Registering begins with clearing, so a pause followed by a quit leaves one
 * set and not two. The reminders go through Remind, which drops what is already due.
 */
#include "start/NotificationManager.h"

#include "app/localisation/LocalizationManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/energy/EnergyModel.h"
#include "engine/io/Preferences.h"
#include "merge/MergeManager.h"
#include "sdk/device/MobileNotificationManager.h"

namespace {

// The table takes the ids 1 to 4, the energy 5, the three animals 6 to 8, and the noons 10 to 39.
// A fifth row of the table would collide with EnergyFull.
enum Reminder { FirstOfTable = 1, EnergyFull = 5, Seal, Dolphin, Beehive, FirstNoon = 10 };
constexpr int kOfTable = 4, kNoons = 30;
constexpr int kSealLine = 21101, kDolphinLine = 23101, kBeehiveLine = 20501;
constexpr std::int64_t kSecond = 1000, kDay = 86'400 * kSecond;

// Missing before the first game, and again when the account has been deleted. Nobody is called to the game then.
bool HasPlayer() { return Preferences::Has("RunOnce"); }

auto& Phone() { return MobileNotificationManager::Instance(); }

// What is due already needs no reminder.
void Remind(int id, std::int64_t delayMs, std::string_view message) {
  if (delayMs <= 0) return;
  auto& texts = LocalizationManager::Instance();
  Phone().SendNotification({.id = id,
                            .title = texts.GetLocalizedString("NAME"),
                            .message = texts.GetLocalizedString(message),
                            .color = {1, 68 / 255.f, 68 / 255.f, 1}},
                           delayMs);
}

}  // namespace

void NotificationManager::Awake() {
  Phone().OnNotificationReceived += [] { Log::Note("NotificationReceivedCallback!!!"); };
  Phone().OnNotificationResponded += [] { Log::Note("NotificationRespondedCallback!!!"); };
  Phone().Init(true);
}

void NotificationManager::OnFocus(bool focused) {
  if (!focused) return;
  Phone().Refresh(true);
  ClearNotifications();
}

void NotificationManager::RegistLocalNotifications() {
  ClearNotifications();
  if (!HasPlayer()) return;
  auto& table = GlobalConfigManager::Instance().PushNotificationList;
  // With fewer than four rows no reminder is set at all, not even for the noons, because they come
  // after this return.
  if (table.size() < kOfTable) return;
  // Noon is meant in UTC. At 11:00 this is one hour; at 13:00 it is minus one hour, so Remind
  // drops id 10 and the first reminder is tomorrow's with id 11.
  const auto untilNoon = kDay / 2 - Clock::UtcMs() % kDay;
  for (int day = 0; day < kNoons; ++day) Remind(FirstNoon + day, untilNoon + day * kDay, "ui_new_notification2");
  for (int i = 0; i < kOfTable; ++i) {
    auto& row = table[static_cast<std::size_t>(i)];
    Remind(FirstOfTable + i, row.TimeInSecond * kSecond, row.Text);
  }
  if (auto& energy = EnergyModel::Instance(); !energy.IsEnergyFull())
    Remind(EnergyFull, energy.MilisecondsBeforeEnergyFull(), "UI_push_hp_max");

  // The times of the boards need the merge tables. Without them the reminders set so far stay.
  if (!MergeConfigManager::Instance().ConfigInit) return;
  auto& boards = MergeManager::Instance();
  Remind(Seal, boards.GetProductCdByLine(kSealLine, MergeBoardEnum::Main) * kSecond, "Notification_text_5");
  Remind(Dolphin, boards.GetProductCdByLine(kDolphinLine, MergeBoardEnum::Main) * kSecond, "Notification_text_6");
  Remind(Beehive, boards.GetTimeProductCdByLine(kBeehiveLine, MergeBoardEnum::Main) * kSecond, "ui_new_notification1");
}

void NotificationManager::ClearNotifications() { Phone().ClearNotifications(); }
