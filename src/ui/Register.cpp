#include "ui/Register.h"

#include "app/audio/AudioManager.h"
#include "app/localisation/LocalizationManager.h"
#include "engine/scene/Template.h"
#include "framework/AppServices.h"
#include "ui/CommonRewardItem.h"
#include "ui/MilestoneBar.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/lists/ListView.h"
#include "ui/lists/ReuseScrollView.h"
#include "ui/lists/ScrollRectTable.h"
#include "ui/lists/UIKitTableView.h"
#include "ui/popups/UIPopupMsgBoxController.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/UIPublicTextFlyController.h"
#include "ui/popups/WaitingManager.h"
#include "ui/wheels/Pages.h"
#include "ui/widgets/Display.h"
#include "ui/widgets/Touch.h"

namespace {

void AddSamples() {
  auto& samples = WindowSamples::Instance();
  auto longText = [] {
    return LocalizationManager::Instance().GetLocalizedString("UI_bind_fb_fail_authen_error_text");
  };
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

template <class... T> void RegisterComponents() { (Components::Register<T>(), ...); }

}  // namespace

void RegisterUI() {
  AddSamples();
  Components::Register<CommonRewardItem>();
  Components::Register<MilestoneBar>();
  using namespace Framework::UI::ScrollView;
  RegisterComponents<OptimizeScrollView, ListView, CircleListView, ReuseScrollView, ReuseItemBase, ScrollRectTable,
                     UIKit::UITableView, UIKit::UITableViewCell>();
  RegisterComponents<PageScrollView, UIPageable, LRGameObjectLogic, Framework::UI::TimelineDirector>();
  RegisterComponents<KeepScale, KeepScaleAndPosition, UIRenderVisible, UIReuseable, CircleText, ParticalOrderInLayer,
                     AnimCurvePlayer, UIDataCtrl, CKEmptyButton, CKScrollView, ButtonLongPress>();
  Control::onSound += {&UIRoot::Instance(), [](const std::string& name) { AudioManager::Instance().PlaySound(name); }};

  UIWindows::Register<UIPopupNoticeController>();
  UIWindows::Register<UIPopupNotice1Controller>();
  UIWindows::Register<UIPopupMsgBoxController>();
  UIWindows::Register<UIPublicTextFlyController>();
  UIWindows::Register<WaitingController>();
  UIManager::Instance().AddWindowMeta(UIPublicTextFlyController::kPath, {.windowLayer = UIWindowLayer::Waiting});

  AppServices::Instance().openNotice = [](const NoticeUIData& data, bool oneButton) {
    const auto path = oneButton ? UINameConst::UINotice1 : UINameConst::UINotice;
    if (auto* notice = UIManager::Instance().OpenWindow<UIPopupNoticeController>(path)) notice->SetData(data);
  };
  AppServices::Instance().showHint = [](const std::string& text) { UIPublicTextFlyController::Popup(text); };
  AppServices::Instance().showWaiting = [](float seconds, Callback<void()> onTimeOut) {
    WaitingManager::Instance().OpenWindow(seconds, 0, std::move(onTimeOut));
  };
  AppServices::Instance().hideWaiting = [] { WaitingManager::Instance().CloseWindow(); };
  AppServices::Instance().isWaiting = [] {
    return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIWaiting) != nullptr;
  };
}
