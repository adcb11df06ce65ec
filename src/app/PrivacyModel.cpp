#include "app/PrivacyModel.h"

#include "engine/io/Device.h"
#include "engine/io/Files.h"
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

std::string PrivacyModel::AddressOf(const std::string& page) {
  if (!page.starts_with("Pages/")) return page;
  const auto shipped = LoadBuiltIn<TextAsset>(page);
  const auto file = Files::DataFolder() + "/" + page + ".html";
  return shipped && Files::Write(file, shipped->text) ? "file://" + file : "";
}

void PrivacyPolicyController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(agree, &PrivacyPolicyController::Agree);
  Bind(policy, [] { Device::OpenUrl(PrivacyModel::AddressOf(ConfigurationController::Instance().PrivacyPolicyURL)); });
  Bind(terms, [] { Device::OpenUrl(PrivacyModel::AddressOf(ConfigurationController::Instance().TermsOfServiceURL)); });
}

void PrivacyPolicyController::OnOpenWindow(const Args&) {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventFtuePrivacyPop);
}

void PrivacyPolicyController::Agree() {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventFtuePrivacyAccept);
  EventDispatcher::Instance().DispatchEvent(EventEnum::GDPR_ACCEPTED);
  AnimCloseWindow();
}
