#include "sdk/device/WrenlyNativeBridge.h"

#include "engine/core/Json.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "sdk/device/DeviceHelper.h"

namespace WrenlyNativeBridge {

void Initialize(std::string_view adUnits) {
  Json own;
  Guarded("the ad units", [&] {
    const auto entries = adUnits.empty() ? Json() : Json::Parse(adUnits);
    for (auto& entry : entries.Elements())
      if (own.IsNull() && entry["package"].Get<std::string>() == kPackage) own = entry;
  });
  NativeBridge::Get().Call("initialize", {own["inter-a"].Get<std::string>(), own["rv-a"].Get<std::string>()});
}

const std::string& GetVersionName() {
  static const auto name = NativeBridge::Get().Call("getVersionName").Get<std::string>();
  return name;
}
int GetVersionCode() {
  static const int code = NativeBridge::Get().Call("getVersionCode").Get<int>();
  return code;
}
const std::string& getDeviceType() {
  static const auto type = NativeBridge::Get().Call("getDeviceType").Get<std::string>();
  return type;
}

void ReauthorizeFacebookDataAccess(Callback<void(int)> callback) {
  NativeBridge::Get().Call("reauthorizeFacebookDataAccess");
  auto answer = [callback] { callback(isFacebookDataAccessExpired() ? 0 : 1); };
  if (!refreshAccessToken) return answer();
  refreshAccessToken([answer] { refreshAccessToken(answer); });
}

int GetAndroidSDKVersion() { return DeviceHelper::GetMainOSVersion(); }
ScreenOrientation GetScreenOrientation() { return Screen::Size().x > Screen::Size().y ? LandscapeLeft : Portrait; }

}  // namespace WrenlyNativeBridge
