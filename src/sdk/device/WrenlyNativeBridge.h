#pragma once
// WrenlyNativeBridge names what the phone's side of the app can do.

#include <functional>

#include "engine/core/Callback.h"
#include "platform/NativeBridge.h"

namespace WrenlyNativeBridge {

#define BRIDGE(T, name, method, parameters, ...) \
  inline T name parameters { return NativeBridge::Get().Call(method, {__VA_ARGS__}).template Get<T>(); }
#define BRIDGE_DO(name, method, parameters, ...) \
  inline void name parameters { NativeBridge::Get().Call(method, {__VA_ARGS__}); }
using Text = const std::string&;

// Starts the phone's side, with this app's entry among the ad units: [{"package": ..., "inter-a": ..., "rv-a": ...}].
void Initialize(std::string_view adUnits);
inline constexpr std::string_view kPackage = "com.brambleway.quillbarrowdene";

// Read once in each game, when the first of them is asked for.
const std::string& GetVersionName();
int GetVersionCode();
const std::string& getDeviceType();

BRIDGE(bool, IsAppInstalled, "isAppInstalled", (Text package), package)
BRIDGE(bool, IsFacebookInstalled, "isFacebookInstalled", ())
BRIDGE_DO(OpenNotifycationSetting, "openNotificationSetting", ())
BRIDGE(bool, IsUserNotificationEnabled, "isUserNotificationEnabled", ())
BRIDGE_DO(ShowPrivacy, "popupPrivacy",
          (Text title, Text message, Text linkTitle, Text linkUrl, Text agree, Text cancel, Text node), title, message,
          linkTitle, linkUrl, agree, cancel, node)
BRIDGE_DO(OpenFacebookAndroid, "openFacebookPage", (Text url, Text page), url, page)
BRIDGE_DO(OpenTwitterAndroid, "openTwitterPage", (Text name, Text page), name, page)
BRIDGE_DO(OpenInstagramAndroid, "openInstagramPage", (Text name, Text page), name, page)
BRIDGE(std::string, getDeivceId, "getDeviceId", ())
BRIDGE(std::string, getIMEI, "getIMEI", ())
BRIDGE(std::string, getAndroidID, "getAndroidID", ())
BRIDGE(std::string, getMacAddress, "getMacAddress", ())
BRIDGE(std::int64_t, GetSystemAvailableMemory, "getAvailableMemory", ())
BRIDGE_DO(RequestInAppUpdate, "RequestAppUpdate", ())
BRIDGE_DO(Copy, "copy", (Text text), text)
BRIDGE(std::string, Paste, "paste", ())

// The phone's own player for short sounds
BRIDGE_DO(InitSound, "initSoundPool", (Text path), path)
BRIDGE(int, LoadSound, "loadSound", (Text sound), sound)
inline bool soundClose = false;  // the player has switched sounds off
inline int PlaySound(Text sound, bool loop) {
  return soundClose ? -1 : NativeBridge::Get().Call("playSound", {sound, loop}).Get<int>();
}
BRIDGE_DO(StopSound, "stopSound", (int id), id)
BRIDGE_DO(PauseAllSound, "pauseAllSound", ())
BRIDGE_DO(ResumeAllSound, "resumeAllSound", ())
BRIDGE_DO(ReleaseSoundPool, "releaseSoundPool", ())
BRIDGE_DO(TestSound, "testSound", ())

// Facebook
BRIDGE(bool, FBMessagerShare, "FBMessagerShare",
       (Text linkUrl, Text imageUrl, Text page, Text title, Text subTitle, Text button), linkUrl, imageUrl, page, title,
       subTitle, button)
BRIDGE(bool, isFaceBookAccessTokenActive, "isFaceBookAccessTokenActive", ())
BRIDGE(bool, isFacebookDataAccessExpired, "isFacebookDataAccessExpired", ())

// The phone's own ads
BRIDGE_DO(RequestAndLoadInterstitialAd, "requestAndLoadInterstitialAd", ())
BRIDGE(bool, IsInterstitialAdReady, "isInterstitialAdReady", ())
BRIDGE_DO(TryShowInterstitialAd, "tryShowInterstitialAd", ())
BRIDGE_DO(RequestAndLoadRVAd, "requestAndLoadRVAd", ())
BRIDGE(bool, IsRVAdReady, "isRVAdReady", ())
BRIDGE_DO(TryShowRVAd, "tryShowRVAd", ())

#undef BRIDGE
#undef BRIDGE_DO

// Asks for the data again and tells 1 when the access isn't expired any more, or else 0. The social plug-in gives the
// way to renew the access token, which is done twice.
void ReauthorizeFacebookDataAccess(Callback<void(int)> callback);
inline Callback<void(std::function<void()> done)> refreshAccessToken;

int GetAndroidSDKVersion();
enum ScreenOrientation { Portrait = 1, LandscapeLeft = 3 };
ScreenOrientation GetScreenOrientation();

// These ask something of an iPhone only.
constexpr bool NeedTrackingAuthorization() { return false; }
constexpr int ATTStatus() { return -1; }
constexpr bool IsNotificationPermissionOpen() { return true; }
inline void RequestTrackingAuthorization(Text) {}

}  // namespace WrenlyNativeBridge
