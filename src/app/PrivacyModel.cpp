#include "app/PrivacyModel.h"

#include "app/Pages.h"
#include "engine/io/Preferences.h"
#include "framework/events/EventDispatcher.h"
#include "net/GameBIManager.h"
#include "sdk/ConfigurationController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

namespace {
constexpr auto* kAnswered = "GDPR";
auto& Agreed() { return StorageManager::Instance().GetStorage<StorageHome>().privacy_agreed; }
}  // namespace

bool PrivacyModel::ShouldShowPrivacy() { return !Preferences::Has(kAnswered) && !Agreed(); }

void PrivacyModel::SetPrivacyAgreed(bool agreed) {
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
