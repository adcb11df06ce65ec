/*
 * Decides whether to ask for consent, stores the answer and runs the window that asks. The answer
 * lies in the device's preferences and in the save, and which keys count depends on whether a
 * server is configured. The window itself stores nothing: it sends GDPR_ACCEPTED and closes.
 */
#include "app/PrivacyModel.h"

#include "app/Pages.h"
#include "engine/io/Preferences.h"
#include "framework/events/EventDispatcher.h"
#include "net/APIManager.h"
#include "net/GameBIManager.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

namespace {
constexpr auto* kAnswered = "GDPR";
constexpr auto* kAnsweredOffline = "GDPR offline";  // to a game that promises to send nothing

// One of the two addresses is enough to count as a server.
bool HasServer() {
  const auto& settings = ConfigurationController::Instance();
  return !settings.APIServerURL().empty() || !settings.ResServerURL().empty();
}
auto& Agreed() { return StorageManager::Instance().GetStorage<StorageHome>().privacy_agreed; }
}  // namespace

bool PrivacyModel::ShouldShowPrivacy() {
  if (Preferences::Has(kAnswered) || Agreed()) return false;
  // An answer given offline counts only as long as no server is configured.
  return HasServer() || !Preferences::Has(kAnsweredOffline);
}

// Without a server the save stays untouched, so that ShouldShowPrivacy asks again once there is
// one. With a server, kAnswered notes that there was an answer, and the save notes which.
void PrivacyModel::SetPrivacyAgreed(bool agreed) {
  APIManager::Instance().isSilent = !agreed;
  if (!HasServer()) return Preferences::SetInt(kAnsweredOffline, 1);
  Preferences::SetInt(kAnswered, 1);
  Agreed() = agreed;
}

void PrivacyModel::TryToShowPrivacy() {
  if (ShouldShowPrivacy()) UIManager::Instance().OpenWindow(kWindow);
}

void PrivacyPolicyController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(agree, &PrivacyPolicyController::Agree);
  Bind(policy, [] { Pages::Show(ConfigurationController::Instance().PrivacyPolicyURL); });
  Bind(terms, [] { Pages::Show(ConfigurationController::Instance().TermsOfServiceURL); });
}

void PrivacyPolicyController::OnOpenWindow(const Args&) {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventFtuePrivacyPop);
}

void PrivacyPolicyController::Agree() {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventFtuePrivacyAccept);
  EventDispatcher::Instance().DispatchEvent(EventEnum::GDPR_ACCEPTED);
  AnimCloseWindow();
}
