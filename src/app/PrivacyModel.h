#pragma once
// PrivacyModel knows whether the player has agreed to the privacy policy. The device remembers it, which outlasts a
// lost save, and so does the save, which follows the player to other devices; either is enough. Who has agreed to a
// game without a server is asked once more by the first one that has one. Until he agrees, no server hears of him.

#include "ui/UIWindow.h"

namespace PrivacyModel {

inline constexpr std::string_view kWindow = "PrivacyPolicy";

bool ShouldShowPrivacy();
void SetPrivacyAgreed(bool agreed);
void TryToShowPrivacy();

}  // namespace PrivacyModel

// Asks for the consent and tells EventEnum::GDPR_ACCEPTED.
class PrivacyPolicyController : public UIWindow {
  Part<Button> agree{this, "PrivacyPolicy/UI/AgreeButton"};
  Part<Button> policy{this, "PrivacyPolicy/UI/BtnPrivacyPolicy"};
  Part<Button> terms{this, "PrivacyPolicy/UI/BtnTermsOfService"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void Agree();
};
