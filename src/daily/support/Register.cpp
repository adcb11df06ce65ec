/*
 * Ties the support features into the game: windows, samples, debug rows, the question tables and
 * the automatic request for a review. Most of it only leaves callbacks behind, which run when a
 * hook, a sample or a debug row is used. The account deletion is the exception, as its manager has
 * to exist from the start.
 */
#include "daily/support/Register.h"

#include "app/SceneHooks.h"
#include "config/tables/FaqConfigManager.h"
#include "daily/support/AccountDeletion.h"
#include "daily/support/DeleteArchiveWindows.h"
#include "daily/support/OpinionWindows.h"
#include "daily/support/ShortMessages.h"
#include "daily/support/UIPopupContactUsController.h"
#include "daily/support/UIPopupLanguageController.h"
#include "engine/scene/Template.h"
#include "framework/DebugRows.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

// Captures the name as a view, so it must outlive the callback, as the constants of UINameConst
// do.
Callback<void()> Opening(std::string_view window) {
  return [window] { UIManager::Instance().OpenWindow(window); };
}

// Puts one message from the player into the chat, then the answer of each row in the tables, so
// that all their texts can be looked through in one window.
void ShowEveryAnswer() {
  auto* chat = UIManager::Instance().OpenWindow<UIPopupContactUsController>(UINameConst::UIContactUs);
  chat->AddMessage({.text = "Is it three yet?"});
  for (auto& row : FaqConfigManager::Instance().FaqList) chat->AddAnswer(row.Id);
}

void RegisterWindows() {
  Components::Register<LinkImageText>();
  UIWindows::Register<UIPopupContactUsController>();
  UIWindows::Register<UIPopupDeleteArchive1Controller>();
  UIWindows::Register<UIPopupDeleteArchive2Controller>();
  UIWindows::Register<UIPopupLanguageController>();
  UIWindows::Register<UIPopupRateUsController>();
  UIWindows::Register<UIPopupLikeUsController>();
  UIWindows::Register<UIPopupWelcomeController>();
  UIWindows::Register<CommonHintController>();
  UIWindows::Register<UICommonTpsController>();
  UIManager::Instance().AddWindowMeta(UINameConst::UIPopupWelcome, {.addUIMask = true});
  UIManager::Instance().AddWindowMeta(UINameConst::CommonHint, {.windowLayer = UIWindowLayer::Waiting});

  auto& samples = WindowSamples::Instance();
  samples.Add(UINameConst::UIContactUs, Opening(UINameConst::UIContactUs));
  samples.Add(UINameConst::UIContactUs, &ShowEveryAnswer);
  samples.Add(UINameConst::UIPopupDeleteArchive2, Opening(UINameConst::UIPopupDeleteArchive2));
  samples.Add(UINameConst::UICommonTps, [] { UICommonTpsController::OpenCommonTips("UI_mail_empty"); });
}

void AddDebugRows() {
  const DebugRows::Category general{"1_界面"};
  // This row and the next open their windows directly, past CanShowUI, so neither the unlock, the
  // finished flag nor the cool-down holds them back.
  general.Command("ShowRate", "评论", Opening(UINameConst::UIPopupRateUs)).closes = true;
  general.Command("ShowLikeUs", "LikeUs", Opening(UINameConst::UIPopupLikeUs)).closes = true;
  // Clears the flag alone. If the window was already shown today, its cool-down still makes
  // CanShowUI refuse.
  general.Command("ClearShowLikeUs", "重置LikeUs",
                  [] { StorageManager::Instance().GetStorage<StorageHome>().likeUsFinish = false; });
}

}  // namespace

void RegisterSupport() {
  RegisterWindows();
  AddDebugRows();
  // Called for its effect: the manager must exist for InitImmediately to hook the login and start
  // the timer, which pursue a wish left from an earlier run.
  AccountDeletion::Instance();
  SceneHooks::Instance().onLoadTables += [] { FaqConfigManager::Instance().InitConfig(); };
  // The contact window is listed as well because the review window's write button leads there.
  AutoPopUIManager::Instance().Add("UIPopupRateUsController.CanShowUI", &UIPopupRateUsController::CanShowUI,
                                   {UINameConst::UIPopupRateUs, UINameConst::UIContactUs});
}
