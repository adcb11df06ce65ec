/*
 * Asks the phone for the app's version and the device's type once each, at the first call, and
 * hands out the kept answer afterwards.
 */
#include "sdk/WrenlyNativeBridge.h"

namespace WrenlyNativeBridge {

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

}  // namespace WrenlyNativeBridge
