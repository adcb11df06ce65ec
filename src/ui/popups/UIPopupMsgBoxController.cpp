/*
 * Puts a question to the player: a request waits one frame, then the window is opened and filled
 * from its PopupInfo, and a button closes it and runs the matching callback.
 */
#include "ui/popups/UIPopupMsgBoxController.h"

#include "framework/time/CoroutineManager.h"
#include "ui/UIManager.h"

void UIPopupMsgBoxController::Popup(const PopupInfo& info) {
  auto* box = UIManager::Instance().OpenWindow<UIPopupMsgBoxController>(UINameConst::UIMsgBox);
  // Without a window the question is dropped and neither callback runs.
  if (!box) return;
  box->info_ = info;
  box->content_->SetText(info.content);
  box->okText_->SetText(info.txtOk);
  box->cancelText_->SetText(info.txtCancel);
  box->cancel_->SetActive(info.showCancel);
  box->close_->SetActive(info.showClose);
}

void UIPopupMsgBoxController::PrivateAwake() {
  Bind(GetItem<Button>("GeneralPopupContent/ButtonGroup/ButtonOK"), [this] { Answer(&PopupInfo::onButtonOk); });
  for (auto* path : {"GeneralPopupContent/ButtonGroup/ButtonCancel", "GeneralPopupContent/BgPopupBoand/ButtonClose"})
    Bind(GetItem<Button>(path), [this] { Answer(&PopupInfo::onButtonCancel); });
}

void UIPopupMsgBoxController::Answer(Callback<void()> PopupInfo::*callback) {
  // Closed first, so that the callback may ask for another box.
  CloseWindowWithinUIMgr(true);
  (info_.*callback)();
}

// The back key is used up either way.
bool UIPopupMsgBoxController::OnBack() { return !info_.canBackClose || UIWindow::OnBack(); }

namespace {
// Takes the info by value, because the coroutine outlives the call that started it.
Task<> PopupNextFrame(UIPopupMsgBoxController::PopupInfo info) {
  co_await NextFrame();
  UIPopupMsgBoxController::Popup(info);
}
}  // namespace

void UIInterface::ShowMsgBox(UIPopupMsgBoxController::PopupInfo info) {
  CoroutineManager::Instance().StartCoroutine(PopupNextFrame(std::move(info)));
}
