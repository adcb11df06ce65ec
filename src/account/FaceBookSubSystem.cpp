/*
 * Binds the account to the social network and unbinds it, with the spinner, boxes and events
 * around the work of AccountManager. Login and the retry button both run Bind, whose answer
 * arrives in OnBound. Logout asks first, and its button runs Unbind, which ends in OnUnbound and
 * at the login window whether it worked or not.
 */
#include "account/FaceBookSubSystem.h"

#include "app/GamePauseManager.h"
#include "app/SceneFsm.h"
#include "app/localisation/LocalizationManager.h"
#include "framework/helpers/Global.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "ui/popups/UIPopupMsgBoxController.h"

namespace {

using Box = UIPopupMsgBoxController;

constexpr float kWaitSeconds = 10;

std::string Localised(std::string_view key) { return LocalizationManager::Instance().GetLocalizedString(key); }

void ShowBox(std::string_view title, std::string_view content, std::string_view button, Callback<void()> action) {
  UIInterface::Instance().ShowMsgBox({.title = Localised(title),
                                      .content = Localised(content),
                                      .txtOk = Localised(button),
                                      .onButtonOk = std::move(action)});
}

// The way to the login closes every window, so the box comes after it.
Task<> TellOfFailedUnbinding() {
  while (!SceneFsm::Instance().IsAtLogin()) co_await NextFrame();
  ShowBox(Box::COMMON_TITLE_FAILED, Box::UI_LOGOUT_POPUP_FAILED_Content, Box::COMMON_BUTTON_CONTINUE, {});
}

}  // namespace

void FaceBookSubSystem::Login(std::string_view position) {
  position_ = position;
  Bind();
}

void FaceBookSubSystem::Logout() {
  if (!APIManager::Instance().HasNetwork()) {
    Global::ShowHint(Localised(Box::UI_NTWORKXNET_Content));
    onLogout(false);
  }
  ShowBox(Box::UI_POPUP_EXIT_Title, Box::UI_POPUP_EXIT_Content, Box::UI_POPUP_EXIT_BUTTON_Exit,
          {this, &FaceBookSubSystem::Unbind});
}

void FaceBookSubSystem::Bind() {
  if (!APIManager::Instance().HasNetwork()) onLogin(false);
  GamePauseManager::Instance().RegisterPauseReason(GamePauseManager::BindFacebook);
  Global::ShowUIWaiting(kWaitSeconds);
  // Set for each attempt, a retry included, until TakeBindingMark clears it.
  bindingMark_ = true;
  AccountManager::Instance().BindFacebook({this, &FaceBookSubSystem::OnBound});
}

// Each attempt reports on its own: a cancelled one and then a good retry give the listeners false
// and then true. On failure the retry box is put up before they hear of it.
void FaceBookSubSystem::OnBound(bool success) {
  Log::Note("bind facebook result : {0}", success);
  Global::HideUIWaiting();
  if (!success)
    ShowBox(Box::COMMON_TITLE_FAILED, Box::UI_POPUP_FB_FAILED_Content, Box::COMMON_BUTTON_RETRY,
            {this, &FaceBookSubSystem::Bind});
  onLogin(success);
}

void FaceBookSubSystem::Unbind() {
  Global::ShowUIWaiting(kWaitSeconds);
  AccountManager::Instance().LogoutWithFacebook({this, &FaceBookSubSystem::OnUnbound});
}

void FaceBookSubSystem::OnUnbound(bool success) {
  Global::HideUIWaiting();
  // The listeners hear the outcome before the way to the login closes their windows.
  onLogout(success);
  SceneFsm::Instance().BackToLogin();
  if (!success) Tasks::Start(this, TellOfFailedUnbinding());
}
