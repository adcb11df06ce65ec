/*
 * The state of the tracking question lives in Preferences: a flag that keeps AutoTracking from
 * asking, a mark that the owner has answered, and the text of the server's state file.
 * RequestATTState only stores that text; AutoTracking doesn't read it.
 */
#include "library/sdk/iOSATTManager.h"

#include "engine/io/Http.h"
#include "engine/io/Preferences.h"
#include "sdk/ConfigurationController.h"
#include "sdk/device/WrenlyNativeBridge.h"

namespace {

constexpr std::string_view kRequestAlready = "ATTREQUESTALREADY";
constexpr std::string_view kForbid = "ATTFORBIDKeyVersion2";
constexpr std::string_view kStateValue = "ATTSTATEVALUE";

// The file lies beside the folder of the resources.
std::string StateFileAddress() {
  auto folder = ConfigurationController::Instance().ResServerURL();
  // The closing slash has to go first, or rfind would find it and the file would be sought inside
  // the folder: "host/game/res/" becomes "host/game/res" and then "host/game/att.version".
  if (folder.ends_with('/')) folder.pop_back();
  return folder.substr(0, folder.rfind('/')) + "/att.version";
}

}  // namespace

void iOSATTManager::AutoTracking() {
  if (Preferences::GetInt(kForbid) == 1) return Log::Note("[iOSATTManager] alrady forbid.");
  if (GetNeedTrackingAuthorizationType() == NEED) WrenlyNativeBridge::RequestTrackingAuthorization("");
}

void iOSATTManager::SetForbidAutoModeState(int state) { Preferences::SetInt(kForbid, state); }

Task<> iOSATTManager::RequestATTState() {
  const auto request = std::make_shared<HttpRequest>("GET", StateFileAddress());
  Log::Note("[iOSATTManager] Star Request {0}", request->url);
  const Signal answered;
  // The handler is attached before Send so that no answer can be missed. It captures the signal
  // and not the request, which would otherwise hold a reference to itself.
  request->onDone += [answered] { answered.Complete(); };
  Http::Send(request);
  co_await answered;
  // After a failure or an empty reply the text stored by an earlier request stays as it was.
  if (!request->Succeeded()) {
    Log::Error("[iOSATTManager] Error : {0}",
               request->error.empty() ? std::to_string(request->status) : request->error);
  } else if (request->reply.empty()) {
    Log::Error("[iOSATTManager] text is null");
  } else {
    Preferences::SetText(kStateValue, request->reply);
    Log::Note("[iOSATTManager] State Value : {0}", request->reply);
  }
}

void iOSATTManager::OnAnswered(std::string_view answer) {
  // Both answers leave the same mark; only the log tells acceptance from refusal.
  Preferences::SetText(kRequestAlready, "1");
  Log::Note("[iOSATTManager] {0}", answer);
}
