/*
 * Connects the login, the arrivals, the notices and the reminders with the rest of the game.
 * RegisterStart registers the windows, brings two managers to life and fills the callbacks of
 * SceneHooks and DecorationHooks, through which the scenes reach LoginFlow and BackHomeLogic.
 */
#include "start/Register.h"

#include "app/Pages.h"
#include "app/PrivacyModel.h"
#include "app/SceneHooks.h"
#include "decoration/DecorationHooks.h"
#include "sdk/save/StorageManager.h"
#include "start/BackHomeLogic.h"
#include "start/LoadingTransitionController.h"
#include "start/LoginFlow.h"
#include "start/NotificationManager.h"
#include "start/SDKEventsHandler.h"
#include "start/UILoginController.h"
#include "start/UIPopupChooseProgressController.h"
#include "start/UIPopupCompensateController.h"
#include "ui/ServeWindow.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

namespace {

void RegisterWindows() {
  UIWindows::Register<PrivacyPolicyController>();
  UIWindows::Register<UILoginController>();
  UIWindows::Register<UIPopupSaveProgressController>();
  UIWindows::Register<UIPopupChooseProgressController>();
  UIWindows::Register<UIPopupConfirmProgressController>();
  UIWindows::Register<UIPopupCompensateController>();
  UIWindows::Register<LoadingTransitionController>();
  UIWindows::Register<UILoadingTransitionController>();
  UIManager::Instance().AddWindowMeta(PrivacyModel::kWindow, {.windowType = UIWindowType::PopupTip});
  UIManager::Instance().AddWindowMeta(UINameConst::LoadingTransition, {.windowLayer = UIWindowLayer::Waiting});
  ServeWindow<UIPageController>(UINameConst::UIPage);
  // The lambda captures page by value, because the loop is long over when a sample is opened.
  for (auto* page : {"Pages/OfflinePrivacy", "Pages/OfflineTerms"})
    WindowSamples::Instance().Add(
        UINameConst::UIPage, [page] { UIManager::Instance().OpenWindow(UINameConst::UIPage, {std::string(page)}); });

  // Being static, it needs no capture in the lambda below and is still there whenever a sample is
  // opened.
  static const ServerProfile veteran{R"({"StorageCommon": {"updatedAt": 1777777777000}, "StorageHome": {"level": 188,
      "currency": {"currency_101": {"_vc0": 123456, "_vc1": 0}}}})"};
  for (auto path : {UINameConst::UIPopupChooseProgress, UINameConst::UIPopupConfirmProgress})
    WindowSamples::Instance().Add(path, [path] { UIManager::Instance().OpenWindow(path, {veteran, true}); });
}

}  // namespace

void RegisterStart() {
  RegisterWindows();
  // These two are asked for just to create them: their Awake subscribes to events, and what is
  // announced before that would find no listener.
  SDKEventsHandler::Instance();
  NotificationManager::Instance();

  auto& scenes = SceneHooks::Instance();
  scenes.login.Begin = {&LoginFlow::Instance(), &LoginFlow::Begin};
  scenes.login.ShowWindow = {&LoginFlow::Instance(), &LoginFlow::ShowWindow};
  scenes.popups.EnterHome = &BackHomeLogic::EnterHome;
  scenes.popups.BackHome = &BackHomeLogic::BackHome;
  // Passing false means that a lesson broken off at the board isn't resumed from here.
  scenes.popups.Guide = [] { return BackHomeLogic::GuideLogic(false); };
  scenes.popups.EnterGame = &BackHomeLogic::EnterGamePopUIViewLogic;
  // The result is dropped. With both flags off, neither the trigger by level nor the return to the
  // board can happen through this hook.
  DecorationHooks::Instance().home.CheckMainGuide = [] {
    BackHomeLogic::CheckMainGuide(/*isEnterHome=*/false, /*checkLevel=*/false);
  };
  DecorationHooks::Instance().home.LevelUpPopUIViewLogic = &BackHomeLogic::LevelUpPopUIViewLogic;
}
