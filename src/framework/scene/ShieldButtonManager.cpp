/*
 * Switches buttons off and notes when, so that Update can switch them on again once their time is
 * over.
 */
#include "framework/scene/ShieldButtonManager.h"

void ShieldButtonManager::RegisteredButton(Ref<Button> button, bool recover) {
  if (!button) return;
  button->interactable = false;
  if (!recover) return;
  // One entry for each button: an older one would end the new shield too early.
  std::erase_if(shields_, [&](auto& shield) { return shield.button == button; });
  shields_.push_back({button, Clock::RealTime()});
}

void ShieldButtonManager::Destroy() {
  for (auto& shield : std::exchange(shields_, {}))
    if (shield.button) shield.button->interactable = true;
}

void ShieldButtonManager::Update() {
  const double now = Clock::RealTime();
  std::erase_if(shields_, [now](auto& shield) {
    if (now - shield.clickTime < shieldingTime) return false;
    if (shield.button) shield.button->interactable = true;
    return true;
  });
}
