#pragma once
// DeviceHelper describes the device and the app to servers, to analytics and to the save.

#include <cstdint>
#include <string>

#include "framework/text/Enum.h"

namespace DeviceHelper {

NAMED_ENUM(enum, NetworkStatus, Unknown, NoNetwork, Cellular, Wifi)

inline int GetPlatform() { return 3; }  // the protocol's number of the platform
inline std::string GetPlatformString() { return "Google"; }
constexpr bool IsNative() { return true; }
constexpr bool IsIOSOrAndroid() { return true; }
constexpr bool IsFullScreenIOS() { return false; }

std::string GetAppVersion();
std::string GetUserAgent();
std::string GetDeviceId();  // stays the same for the whole life of a save
// When the player began, in Unix milliseconds: as the server has told, or else as this device remembers. 0 is unknown.
std::int64_t GetInstallTime();

std::string GetDeviceModel();
std::string GetDeviceType();
std::string GetCPU();
std::int64_t GetTotalMemory();  // in megabytes
std::string GetLanguage();      // "English", or "Unknown"
inline std::string GetRegion() { return GetLanguage(); }
inline std::string GetCountry() { return GetLanguage(); }
std::string GetResolution();
float GetScreenWHRate();
bool IsWideScreenDevice();
std::string GetOSName();
inline std::string GetOSVersion() { return GetOSName(); }  // the whole text
// Of an Android the main version is its API level. 0 when the system doesn't tell.
int GetMainOSVersion();
int GetSecondaryOSVersion();

std::string GetTimezone();
std::uint64_t CurrentTimeMillis();
NetworkStatus GetNetworkStatus();
inline std::string GetNetworkName() { return std::string(EnumName(GetNetworkStatus())); }  // "Wifi"
inline std::string GetLocalIp() { return "0.0.0.0"; }

void ScheduleLocalNotification(int id, const std::string& title, const std::string& message, int seconds);
void CancelNotification(int id);

}  // namespace DeviceHelper
