/*
 * Makes the common components and windows known by class and fills the AppServices callbacks, so
 * that code calling those services reaches UIManager, WaitingManager or the fly text without
 * naming these classes. It also hands the sounds of controls to AudioManager and gives
 * WindowSamples examples of the notices, the message box and the fly text.
 */
#include "ui/Register.h"

#include "app/audio/AudioManager.h"
#include "app/localisation/LocalizationManager.h"
#include "engine/scene/Template.h"
#include "framework/AppServices.h"
#include "ui/CommonRewardItem.h"
#include "ui/KeepScaleAndPosition.h"
#include "ui/MilestoneBar.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/popups/UIPopupMsgBoxController.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/UIPublicTextFlyController.h"
#include "ui/popups/WaitingManager.h"
#include "ui/wheels/PageScrollView.h"

namespace {

void AddSamples() {
  auto& samples = WindowSamples::Instance();
  // A lambda, so that the text is looked up when a sample opens and not when it is registered.
  auto longText = [] {
    return LocalizationManager::Instance().GetLocalizedString("UI_bind_fb_fail_authen_error_text");
  };
  // The samples capture by value, because path and longText are gone once this function returns.
  for (auto path : {UINameConst::UINotice, UINameConst::UINotice1})
    samples.Add(path, [=] {
      UIManager::Instance().OpenWindow<UIPopupNoticeController>(path)->SetData(
          {.DescString = longText(), .HasCancelButton = true});
    });
  samples.Add(UINameConst::UIMsgBox,
              [=] { UIPopupMsgBoxController::Popup({.content = longText(), .txtOk = "&key.UI_button_ok"}); });
  samples.Add(UIPublicTextFlyController::kPath,
              [] { UIPublicTextFlyController::Popup("&key.ui_tips_chest_drop_package"); });
}

}  // namespace

void RegisterUI() {
  AddSamples();
  Components::Register<CommonRewardItem>();
  Components::Register<MilestoneBar>();
  Components::Register<KeepScaleAndPosition>();
  Components::Register<PageScrollView>();
  Control::onSound += {&UIRoot::Instance(), [](const std::string& name) { AudioManager::Instance().PlaySound(name); }};

  UIWindows::Register<UIPopupNoticeController>();
  UIWindows::Register<UIPopupNotice1Controller>();
  UIWindows::Register<UIPopupMsgBoxController>();
  UIWindows::Register<UIPublicTextFlyController>();
  UIWindows::Register<WaitingController>();
  // AddWindowMeta leaves an existing row alone. On the Waiting layer the fly text is left out of
  // GetWindowsCount, so it doesn't keep other windows from showing.
  UIManager::Instance().AddWindowMeta(UIPublicTextFlyController::kPath, {.windowLayer = UIWindowLayer::Waiting});

  AppServices::Instance().openNotice = [](const NoticeUIData& data, bool oneButton) {
    const auto path = oneButton ? UINameConst::UINotice1 : UINameConst::UINotice;
    // The cast gives null both when nothing opened and when the window has another class; the data
    // is then dropped.
    if (auto* notice = UIManager::Instance().OpenWindow<UIPopupNoticeController>(path)) notice->SetData(data);
  };
  AppServices::Instance().showHint = [](const std::string& text) { UIPublicTextFlyController::Popup(text); };
  AppServices::Instance().showWaiting = [](float seconds, Callback<void()> onTimeOut) {
    WaitingManager::Instance().OpenWindow(seconds, 0, std::move(onTimeOut));
  };
  AppServices::Instance().hideWaiting = [] { WaitingManager::Instance().CloseWindow(); };
  AppServices::Instance().isWaiting = [] {
    // A spinner that is loaded but hidden doesn't count as waiting.
    return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIWaiting) != nullptr;
  };
}
