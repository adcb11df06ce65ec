#pragma once
// SDK is the hub of the plug-ins. It starts those that the configuration names and the phone has a service for. One
// that fails costs only itself.
//   if (auto* adjust = SDK::Instance().adjustPlugin.get()) adjust->TrackEventWithToken(token);

#include "ads/hub/PluginsInfoManager.h"
#include "ads/hub/ServiceProvider.h"
#include "ads/mediation/IAdsProvider.h"

class AdjustPlugin;
class AdsManager;
class APTPlugin;
class AppleSignInPlugin;
class FacebookSDKPlugin;
class FirebasePlugin;

class SDK : public Singleton<SDK> {
 public:
  SDK();
  ~SDK();

  // Only the first call counts, however it ends.
  void Initialize(bool isLowPowerDevice, const std::optional<std::string>& config = PluginsInfoManager::ShippedText());
  static bool GetiOSAddSignInWithAppleState() { return false; }
  void DisposePlugin(const std::string& pluginId);

  // Log lines in the hub's banner.
  static void FormatDebug(std::string_view format, const Args& args = {});
  static void FormatWarning(std::string_view format, const Args& args = {});
  static void FormatError(std::string_view format, const Args& args = {});
  // For a stream of log lines: reports those of the type "Exception" to the analytics.
  static void LogMessageReceived(const std::string& message, std::string_view stackTrace, std::string_view type);

  UserLoginDispatcher loginDispatcher, AppleLoginDispatcher;
  AdsEventDispatcher m_AdsDispather;
  GroupLogProvider logService;

  // These are there once they have been made, even if their start has failed.
  std::unique_ptr<FirebasePlugin> firebasePlugin;
  std::unique_ptr<AdjustPlugin> adjustPlugin;
  std::unique_ptr<APTPlugin> AptPlugin;
  AdsManager* m_AdsManager = nullptr;

  // These are there once they have started.
  IDataStatProvider* firebase = nullptr;
  IDataStatProvider* dataProvider = nullptr;  // the attribution
  std::unique_ptr<FacebookSDKPlugin> loginService;
  std::unique_ptr<AppleSignInPlugin> AppleLoginService;

 private:
  void InitializeAllServices(bool isLowPowerDevice);
  void StartFirebase();
  void StartFacebook();
  void StartApple();
  void StartAdjust();
  void StartTuner();

  bool initialized_ = false;
};
