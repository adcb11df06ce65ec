/*
 * Wraps calls to the phone's native side: starting it with this app's ad units, reading version
 * and device type, and renewing the access to Facebook data.
 */
#include "sdk/device/WrenlyNativeBridge.h"

#include "engine/core/Json.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "framework/Singleton.h"
#include "sdk/device/DeviceHelper.h"

namespace {

// The members are filled when the singleton is first used, so the phone is asked once for all
// three.
struct Phone : Singleton<Phone> {
  const std::string versionName = NativeBridge::Get().Call("getVersionName").Get<std::string>();
  const int versionCode = NativeBridge::Get().Call("getVersionCode").Get<int>();
  const std::string deviceType = NativeBridge::Get().Call("getDeviceType").Get<std::string>();
};

}  // namespace

namespace WrenlyNativeBridge {

void Initialize(std::string_view adUnits) {
  Json own;
  // A text that can't be parsed leaves own null, and the phone is still initialized, with empty
  // ids. Of several entries for this package the first counts.
  Guarded("the ad units", [&] {
    const auto entries = adUnits.empty() ? Json() : Json::Parse(adUnits);
    for (auto& entry : entries.Elements())
      if (own.IsNull() && entry["package"].Get<std::string>() == kPackage) own = entry;
  });
  NativeBridge::Get().Call("initialize", {own["inter-a"].Get<std::string>(), own["rv-a"].Get<std::string>()});
}

const std::string& GetVersionName() { return Phone::Instance().versionName; }
int GetVersionCode() { return Phone::Instance().versionCode; }
const std::string& getDeviceType() { return Phone::Instance().deviceType; }

void ReauthorizeFacebookDataAccess(Callback<void(int)> callback) {
  NativeBridge::Get().Call("reauthorizeFacebookDataAccess");
  auto answer = [callback] { callback(isFacebookDataAccessExpired() ? 0 : 1); };
  if (!refreshAccessToken) return answer();
  // Refreshes twice, the second time only after the first has come back, and then answers 1, or 0
  // if the access is still expired.
  refreshAccessToken([answer] { refreshAccessToken(answer); });
}

int GetAndroidSDKVersion() { return DeviceHelper::GetMainOSVersion(); }
ScreenOrientation GetScreenOrientation() { return Screen::Size().x > Screen::Size().y ? LandscapeLeft : Portrait; }

}  // namespace WrenlyNativeBridge
