/*
 * Gathers facts about the device, the app and the player's start from the engine's Device, the
 * native bridge and the save, and brings them into the form that servers and analytics expect.
 * Most functions read the current value at each call; the device id is the one that is written to
 * the save. Local notifications are passed on to the phone's activity.
 */
#include "sdk/device/DeviceHelper.h"

#include "engine/draw/Screen.h"
#include "engine/io/Device.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"

namespace DeviceHelper {

namespace {

// "Android OS 13 / API-33" is version 33.0, "Linux 6.1.0" is 6.1.
int OSVersion(int part) {
  std::string_view system = Device::Get().operatingSystem;
  // In an Android name the search starts at the API level, or "Android OS 13 / API-33" would give
  // 13. Without a level the version is 0.
  auto start = system.starts_with("Android") ? system.find("API-") : 0;
  if (start == system.npos) return 0;
  int numbers[2] = {};
  // A name without digits yields the end of the text, where substr gives an empty view instead of
  // throwing. sscanf reads up to a terminating zero, so the view may be cut only at its front. A
  // part it doesn't find keeps its 0.
  std::sscanf(system.substr(std::min(system.find_first_of("0123456789", start), system.size())).data(), "%d.%d",
              &numbers[0], &numbers[1]);
  return numbers[part];
}

}  // namespace

std::string GetAppVersion() { return WrenlyNativeBridge::GetVersionName(); }
std::string GetUserAgent() { return "Quillbarrow Dene/" + GetPlatformString() + "/" + GetAppVersion(); }

std::string GetDeviceId() {
  auto& common = StorageManager::Instance().GetStorage<StorageCommon>();
  // The first id is kept in the save, so a device that later reports another one is still known by
  // the old. While the device gives an empty id, each call asks again.
  if (common.deviceId().empty()) common.deviceId = Device::Get().uniqueId;
  return common.deviceId;
}

std::int64_t GetInstallTime() {
  auto& save = StorageManager::Instance();
  const auto told = static_cast<std::int64_t>(save.GetStorage<StorageCommon>().installedAt());
  // Zero or less counts as not told by the server.
  return told > 0 ? told : save.GetStorage<StorageHome>().localFirstRunTimeStamp();
}

std::string GetDeviceModel() { return Device::Get().model; }
std::string GetDeviceType() { return WrenlyNativeBridge::getDeviceType(); }
std::string GetCPU() { return Device::Get().processor; }
std::int64_t GetTotalMemory() { return Device::Get().memoryMb; }
std::string GetResolution() { return Format("{0:F0} x {1:F0}", {Screen::Size().x, Screen::Size().y}); }
float GetScreenWHRate() { return Screen::Size().x / Screen::Size().y; }
// True up to a width of 1.5 heights: 2048 x 1536 gives 1.33 and counts, 1920 x 1080 gives 1.78 and
// doesn't.
bool IsWideScreenDevice() { return GetScreenWHRate() <= 1.5f; }
std::string GetOSName() { return Device::Get().operatingSystem; }
int GetMainOSVersion() { return OSVersion(0); }
int GetSecondaryOSVersion() { return OSVersion(1); }

// Servers and analytics know languages by these names, and the device by codes such as "pt_BR".
std::string GetLanguage() {
  static constexpr std::pair<std::string_view, const char*> kNames[] = {
      {"af", "Afrikaans"}, {"ar", "Arabic"},    {"be", "Belarusian"}, {"bg", "Bulgarian"},  {"ca", "Catalan"},
      {"cs", "Czech"},     {"da", "Danish"},    {"de", "German"},     {"el", "Greek"},      {"en", "English"},
      {"es", "Spanish"},   {"et", "Estonian"},  {"eu", "Basque"},     {"fi", "Finnish"},    {"fo", "Faroese"},
      {"fr", "French"},    {"he", "Hebrew"},    {"hu", "Hungarian"},  {"id", "Indonesian"}, {"is", "Icelandic"},
      {"it", "Italian"},   {"ja", "Japanese"},  {"ko", "Korean"},     {"lt", "Lithuanian"}, {"lv", "Latvian"},
      {"nl", "Dutch"},     {"no", "Norwegian"}, {"pl", "Polish"},     {"pt", "Portuguese"}, {"ro", "Romanian"},
      {"ru", "Russian"},   {"sk", "Slovak"},    {"sl", "Slovenian"},  {"sv", "Swedish"},    {"th", "Thai"},
      {"tr", "Turkish"},   {"uk", "Ukrainian"}, {"vi", "Vietnamese"}, {"zh", "Chinese"}};
  const std::string_view device = Device::Get().language;
  // Only the part before the first separator counts, so "pt_BR" is looked up as "pt"; a code
  // without one is taken whole. Upper and lower case matter.
  const auto found = std::ranges::find(kNames, device.substr(0, device.find_first_of("_-")),
                                       &std::pair<std::string_view, const char*>::first);
  return found == std::end(kNames) ? "Unknown" : found->second;
}

std::string GetTimezone() {
  auto zone = Clock::ZoneName();
  return zone.empty() ? "UNKNOWN" : zone;
}
std::uint64_t CurrentTimeMillis() { return Clock::UtcMs(); }

NetworkStatus GetNetworkStatus() {
  // A value outside these cases falls through to Unknown.
  switch (Device::Get().reachability) {
    case Reachability::None: return NoNetwork;
    case Reachability::Mobile: return Cellular;
    case Reachability::Local: return Wifi;
  }
  return Unknown;
}

void ScheduleLocalNotification(int id, const std::string& title, const std::string& message, int seconds) {
  // The arguments go by position and as texts, numbers included. The id is what CancelNotification
  // needs later.
  NativeBridge::Get().CallActivity("ScheduleLocalNotification",
                                   {std::to_string(id), title, message, std::to_string(seconds)});
}
void CancelNotification(int id) { NativeBridge::Get().CallActivity("CancelNotification", {std::to_string(id)}); }

}  // namespace DeviceHelper
