/*
 * Links that open the game are logged, sent over the EventBus, kept in Preferences and reported as
 * a common game event. The performance tuner is started once and its uploads are logged, and a
 * button's click is wired to opening an address.
 */
#include "ads/plugins/SmallPlugins.h"

#include "engine/core/Json.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "engine/ui/Controls.h"
#include "platform/DeepLinks.h"
#include "platform/PerformanceTuner.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"

namespace {

void OnLinkActivated(const DeepLinks::Link& link) {
  const auto query = Utils::ParseQueryString(link.rawQuery);
  Log::Note("DeepLink New RawQueryString: {0}", link.rawQuery);
  Log::Note("DeepLink New QueryString: {0}", WriteJson(query));
  Log::Note("DeepLink New Uri: {0}", link.address);
  // A link without a query is only logged, so it can't overwrite the last query kept on the
  // device.
  if (link.rawQuery.empty()) return;
  EventBus::Send(DeepLinkEvent(query));
  Preferences::SetText(DeepLinkPlugin::kRawQueryKey, link.rawQuery);
  Preferences::Flush();
  SendCommonGameEvent(CommonGameEventType::DeepLink, {link.address, link.rawQuery});
}

}  // namespace

void DeepLinkPlugin::Init() { DeepLinks::Instance().Listen(&OnLinkActivated); }

void APTPlugin::Initialize() {
  // A repeated call ends here, so the tuner isn't started again and its upload handler isn't added
  // twice.
  if (init_) return;
  init_ = true;
  const auto code = tuner_->Start();
  Log::Note("[APTPlugin] Android Performance Tuner started with code: {0}", code);
  tuner_->OnUpload(
      [](const std::string& name) { Log::Note("[APTPlugin] Telemetry uploaded with request name: {0}", name); });
}

void OpenLinkBehaviour::Open() const { Device::OpenUrl(Url); }

void OpenLinkBehaviour::Start() { Get<Button>()->onClick += {this, &OpenLinkBehaviour::Open}; }
