/*
 * Starts the plug-ins one after another and keeps each failure from reaching the next. Initialize
 * sets up the links, loads the configuration and calls InitializeAllServices, which runs each
 * Start method through StartPlugin and so through Attempt. The Start methods differ in when they
 * fill the hub's members, and that decides what callers find after a failed start. The rest writes
 * banner lines to the log, passes on disposal and reports exceptions.
 */
#include "ads/hub/SDK.h"

#include "ads/mediation/AdsManager.h"
#include "ads/plugins/AdjustPlugin.h"
#include "ads/plugins/AppleSignInPlugin.h"
#include "ads/plugins/FacebookSDKPlugin.h"
#include "ads/plugins/FirebasePlugin.h"
#include "ads/plugins/SmallPlugins.h"
#include "engine/io/Http.h"
#include "framework/text/StringUtils.h"
#include "net/BIManager.h"
#include "platform/OutsideServices.h"
#include "protocol/bi.pb.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/device/WrenlyNativeBridge.h"

namespace {

// Ends every exception here, including those not derived from std::exception. What the step had
// done before it threw stays done.
void Attempt(std::string_view failure, const Callback<void()>& step) {
  try {
    step();
  } catch (const std::exception& error) {
    Log::Error("{0}{1}", failure, error.what());
  } catch (...) {
    Log::Error("{0}an unknown error", failure);
  }
}

// The line says "... has failed to start. Reason:".
void StartPlugin(std::string_view name, const Callback<void()>& start) {
  Attempt(std::string(name) + "初始化失败 原因：", start);
}

// The message is formatted first and then put in as an argument. Each {0} is a row of 49 stars
// with its line break, so two rows stand above the text and two below.
void WriteBanner(Log::Level level, std::string_view tag, std::string_view format, const Args& args) {
  const auto stars = std::string(49, '*') + "\n";
  Log::Write(level, "{0}{0}      {1}      {2}\n{0}{0}", stars, tag, Format(format, args));
}

}  // namespace

SDK::SDK() = default;
SDK::~SDK() = default;

void SDK::Initialize(bool isLowPowerDevice, const std::optional<std::string>& config) {
  if (initialized_) return;
  initialized_ = true;
  // LoadPluginConfig merely logs and returns when there is no text. The first UsePlugin then
  // throws, and the start ends here with nothing but the links.
  Attempt("exceptions :", [&] {
    DeepLinkPlugin::Init();  // needs no configuration
    PluginsInfoManager::Instance().LoadPluginConfig(config);
    InitializeAllServices(isLowPowerDevice);
  });
}

void SDK::DisposePlugin(const std::string& pluginId) {
  if (loginService) loginService->DisposePlugin(pluginId);
  // Clears the ads whatever pluginId says, and goes through Instance because m_AdsManager is null
  // before the start.
  AdsManager::Instance().Clear();
  logService.DisposePlugin(pluginId);
  FormatDebug("Veltin.DisposePlugin ----> {0} is disposed!", {pluginId});
}

void SDK::FormatDebug(std::string_view format, const Args& args) {
  WriteBanner(Log::Info, "[Veltin log]", format, args);
}
void SDK::FormatWarning(std::string_view format, const Args& args) {
  WriteBanner(Log::Warnings, "[Veltin warning]", format, args);
}
void SDK::FormatError(std::string_view format, const Args& args) {
  WriteBanner(Log::Errors, "[Veltin error]", format, args);
}

void SDK::LogMessageReceived(const std::string& message, std::string_view stackTrace, std::string_view type) {
  if (type != "Exception") return;
  Protocol::BiEventCommon::ErrorEvent event;
  event.set_errmsg(message);
  event.set_log_type(std::string(type));
  // Each line of the trace becomes an entry of its own: "a\nb" adds two.
  for (const auto line : StringUtils::Split(stackTrace, '\n')) event.add_stacks(std::string(line));
  BIManager::Instance().SendErrorEvent(event);
}

void SDK::InitializeAllServices(bool isLowPowerDevice) {
  auto& config = PluginsInfoManager::Instance();
  auto& services = OutsideServices::Instance();
  if (config.UsePlugin(Constants::FireBase) && services.analytics) StartPlugin("Firebase", {this, &SDK::StartFirebase});
  if (config.UsePlugin(Constants::FaceBook) && services.social) StartPlugin("Facebook", {this, &SDK::StartFacebook});
  if (GetiOSAddSignInWithAppleState()) StartPlugin("AppleSignInPlugin", {this, &SDK::StartApple});
  if (config.UsePlugin(Constants::Adjust) && services.attribution) StartPlugin("Adjust", {this, &SDK::StartAdjust});
  // Set before the start and outside the Attempt, so the pointer stays even when the ad system
  // fails.
  m_AdsManager = &AdsManager::Instance();
  StartPlugin("广告系统", [&] { m_AdsManager->Initialize(isLowPowerDevice); });  // "the ad system"
  if (config.UsePlugin(Constants::APT) && services.tuner)
    StartPlugin("Android Performance Tuner", {this, &SDK::StartTuner});
  Http::userAgent = DeviceHelper::GetUserAgent();
  WrenlyNativeBridge::RequestAndLoadInterstitialAd();
}

// The plug-in is stored before Initialize and firebase after it. If Initialize throws,
// firebasePlugin is there and firebase is null.
void SDK::StartFirebase() {
  firebasePlugin = std::make_unique<FirebasePlugin>(OutsideServices::Instance().analytics);
  firebasePlugin->Initialize();
  firebase = firebasePlugin.get();
}

// The plug-in stays in a local pointer until it has started, so a throw destroys it and leaves
// loginService empty.
void SDK::StartFacebook() {
  auto plugin = std::make_unique<FacebookSDKPlugin>(OutsideServices::Instance().social, loginDispatcher);
  plugin->Initialize();
  loginService = std::move(plugin);
}

void SDK::StartApple() {
  auto plugin = std::make_unique<AppleSignInPlugin>(OutsideServices::Instance().appleSignIn, AppleLoginDispatcher);
  plugin->Initialize();
  AppleLoginService = std::move(plugin);
}

void SDK::StartAdjust() {
  adjustPlugin = std::make_unique<AdjustPlugin>(OutsideServices::Instance().attribution);
  adjustPlugin->Initialize();
  // A second, non-owning pointer to the same object, valid as long as adjustPlugin holds it.
  dataProvider = adjustPlugin.get();
}

void SDK::StartTuner() {
  AptPlugin = std::make_unique<APTPlugin>(OutsideServices::Instance().tuner);
  AptPlugin->Initialize();
}
