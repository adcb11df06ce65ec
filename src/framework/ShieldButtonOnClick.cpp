/*
 * A click disables the button and notes the real time; Update enables it again once shieldButTime
 * has passed. With 1 second, a click at 10.0 lasts until the first frame at or after 11.0.
 */
#include "framework/ShieldButtonOnClick.h"

void ShieldButtonOnClick::Start() {
  button_ = Get<Button>();
  if (button_) button_->onClick += {this, &ShieldButtonOnClick::OnClick};
}

void ShieldButtonOnClick::OnClick() {
  if (!isUse) return;
  isOnClick_ = true;
  curTime_ = Clock::RealTime();
  button_->interactable = false;
}

void ShieldButtonOnClick::Update() {
  if (!isUse || !isOnClick_ || Clock::RealTime() - curTime_ < shieldButTime) return;
  isOnClick_ = false;
  if (button_) button_->interactable = true;
}
