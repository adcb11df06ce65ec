/*
 * Answers which services this edition has, and hides a node or changes its text by that answer.
 */
#include "economy/Offered.h"

#include "economy/AdHooks.h"
#include "economy/StoreHooks.h"
#include "engine/ui/Text.h"
#include "net/APIManager.h"
#include "platform/Haptics.h"
#include "sdk/ConfigurationController.h"

bool EditionHas(Service service) {
  switch (service) {
    case Service::Server: return APIManager::Instance().HasServer();
    case Service::Store: return StoreHooks::Instance().TakesMoney();
    case Service::Videos: return static_cast<bool>(AdHooks::Instance().play);
    case Service::Vibration:
      return HapticsManager::CanBeFelt() || ConfigurationController::Instance().version != VersionStatus::RELEASE;
    case Service::None: break;
  }
  return false;
}

// None counts as a service that no edition has. So `without` None excludes nothing, while `with`
// None must be let through explicitly.
bool Offered::IsOffered() const { return (with == Service::None || EditionHas(with)) && !EditionHas(without); }

void Offered::Awake() {
  if (IsOffered()) return;
  if (otherwise.empty())
    GetNode()->SetActive(false);
  else
    Get<Text>()->SetText(otherwise);
}

// Awake hid the node once, but other code may activate it again, so the hiding is repeated here. A
// replaced text needs no repeat.
void Offered::OnEnable() {
  if (otherwise.empty() && !IsOffered()) GetNode()->SetActive(false);
}
