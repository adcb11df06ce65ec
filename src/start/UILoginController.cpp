/*
 * Runs the login window and the popup that ties a save to a Facebook or Apple account. Play hands
 * over to LoginFlow, while the save button opens the popup, whose two buttons both go through
 * BindAccount. That calls the matching sign-in hook under a waiting spinner, and OnBindResult then
 * either closes the popup and passes the success to LoginFlow or shows an error.
 */
#include "start/UILoginController.h"

#include "app/SubSystems.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/rewards/UIItemData.h"
#include "framework/helpers/CommonUtils.h"
#include "net/AccountManager.h"
#include "net/GameBIManager.h"
#include "net/NetHooks.h"
#include "start/LoginFlow.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/WaitingManager.h"

namespace {

void Report(GameEventType type, const std::string& data = {}) { GameBIManager::Instance().SendGameEvent(type, data); }
void CloseSpinner() { WaitingManager::Instance().CloseWindow(); }

// The badge is hidden when the setting does not parse as a reward list; otherwise it shows the
// first entry alone.
void ShowReward(const Button& button, const std::string& setting) {
  const auto badge = button.Find("Reward");
  const auto rewards = ResData::ParseList(GlobalConfigManager::Instance().GetGlobal_Config_Number_Value(setting));
  badge->SetActive(rewards.has_value());
  if (rewards) UIItemData(badge, "Icon", "", "AmountText").SetData(rewards->front(), UIItemData::PlusNumber);
}

// Also reached directly from BindAccount when there is no hook, so the spinner may not have been
// opened yet. On failure the popup stays open, leaving the player free to try again.
void OnBindResult(bool isFacebook, bool success) {
  CloseSpinner();
  if (success) {
    UIManager::Instance().CloseWindow(UINameConst::UISaveProgress, true);
    return LoginFlow::Instance().OnLoginResult(true);
  }
  if (isFacebook) Report(GameEventType::GameEventBindFacebookFail, "UNKNOWN");
  CommonUtils::OpenCommonConfirmWindow(
      {.DescString = Format("&key.UI_bind_{0}_fail_authen_error_text", {isFacebook ? "fb" : "apple"}),
       .HasCloseButton = false});
}

void BindAccount(bool isFacebook) {
  if (isFacebook) Report(GameEventType::GameEventBindFacebookLogin);
  Report(GameEventType::GameEventFtueEnterLoginClick, isFacebook ? "2" : "3");
  auto& bind = isFacebook ? NetHooks::Instance().signIn.BindFacebook : NetHooks::Instance().signIn.BindApple;
  if (!bind) return OnBindResult(isFacebook, false);
  WaitingManager::Instance().OpenWindow(30, 0);
  // The second callback just takes the spinner down, with no message and no failure report.
  bind([isFacebook](bool success) { OnBindResult(isFacebook, success); }, &CloseSpinner);
}

}  // namespace

// --- The login window ---

void UILoginController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(play, &UILoginController::Play);
  Bind(saveProgress, [] { UIManager::Instance().OpenWindow(UINameConst::UISaveProgress); });
}

void UILoginController::OnOpenWindow(const Args&) {
  Report(GameEventType::GameEventFtueEnterLoginScreen);
  LoginFlow::RunOnce();
  auto& account = AccountManager::Instance();
  // One existing binding, of either kind, is enough to hide the button.
  saveProgress->GetNode()->SetActive(AppleAccountSubSystem::Instance().SupportAppleLogin() &&
                                     !account.HasBindFacebook() && !account.HasBindApple());
}

void UILoginController::Play() {
  Report(GameEventType::GameEventFtueEnterLoginClick, "1");
  LoginFlow::Instance().Login();
}

// --- Binding ---

void UIPopupSaveProgressController::PrivateAwake() {
  BindClose(close);
  Bind(facebook, [] { BindAccount(true); });
  Bind(apple, [] { BindAccount(false); });
  if (NetHooks::Instance().signIn.BindApple) return;
  // The panel closes up over the button that this device has no use for.
  const Ref<Node> panel = Find("Root"), unused = apple->GetNode();
  // Measure before the move below, or the gap would be 0. With facebook at y -100 and apple at
  // -220, the panel loses 120 of height.
  const float gap = facebook->GetNode()->AnchoredPosition().y - unused->AnchoredPosition().y;
  unused->SetActive(false);
  facebook->GetNode()->SetAnchoredPosition(unused->AnchoredPosition());
  panel->SetSize(panel->Size() - Vec2{0, gap});
}

void UIPopupSaveProgressController::OnOpenWindow(const Args&) {
  ShowReward(*facebook, "link_fb_reward");
  ShowReward(*apple, "link_apple_reward");
}
