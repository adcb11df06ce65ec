#include "start/UILoginController.h"

#include "app/SubSystems.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/UIItemData.h"
#include "framework/CommonUtils.h"
#include "net/GameBIManager.h"
#include "start/LoginFlow.h"
#include "ui/UIManager.h"
#include "ui/UIPopupNoticeController.h"
#include "ui/WaitingManager.h"

namespace {

void Report(GameEventType type, const std::string& data = {}) { GameBIManager::Instance().SendGameEvent(type, data); }
void CloseSpinner() { WaitingManager::Instance().CloseWindow(); }

void ShowReward(const Button& button, const std::string& setting) {
  const auto badge = button.Find("Reward");
  const auto rewards = ResData::ParseList(GlobalConfigManager::Instance().GetGlobal_Config_Number_Value(setting));
  badge->SetActive(rewards.has_value());
  if (rewards) UIItemData(badge, "Icon", "", "AmountText").SetData(rewards->front(), UIItemData::PlusNumber);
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
  Bind(facebook, &UIPopupSaveProgressController::BindFacebook);
  Bind(apple, &UIPopupSaveProgressController::BindApple);
}

void UIPopupSaveProgressController::OnOpenWindow(const Args&) {
  ShowReward(*facebook, "link_fb_reward");
  ShowReward(*apple, "link_apple_reward");
}

void UIPopupSaveProgressController::BindFacebook() {
  Report(GameEventType::GameEventBindFacebookLogin);
  const auto done = Binding("2", "&key.UI_bind_fb_fail_authen_error_text",
                            [] { Report(GameEventType::GameEventBindFacebookFail, "UNKNOWN"); });
  done(false);
}

void UIPopupSaveProgressController::BindApple() { Binding("3", "&key.UI_bind_apple_fail_authen_error_text")(false); }

// Begins a binding, and gives what ends it.
AccountManager::Done UIPopupSaveProgressController::Binding(std::string click, std::string failureText,
                                                            Callback<void()> onFailure) {
  WaitingManager::Instance().OpenWindow(30, 0);
  Report(GameEventType::GameEventFtueEnterLoginClick, click);
  return [=](bool success) {
    CloseSpinner();
    if (success) {
      UIManager::Instance().CloseWindow(UINameConst::UISaveProgress, true);
      return LoginFlow::Instance().OnLoginResult(true);
    }
    onFailure();
    CommonUtils::OpenCommonConfirmWindow({.DescString = failureText, .HasCloseButton = false});
  };
}
