/*
 * Shows a notice and reports the player's choice, through callbacks or, with Ask, as the result of
 * a task. SetData fills the open window, and the buttons read data_ only when pressed, so they
 * follow the latest data.
 */
#include "ui/popups/UIPopupNoticeController.h"

#include "framework/events/EventDispatcher.h"
#include "ui/UIManager.h"

Task<bool> UIPopupNoticeController::Ask(NoticeUIData data) {
  // Shared with the callbacks, which the window's copy of the data may keep longer than this
  // coroutine lives.
  const auto answer = std::make_shared<std::optional<bool>>();
  data.OKCallback = [answer] { *answer = true; };
  data.CancelCallback = [answer] { *answer = false; };
  auto& windows = UIManager::Instance();
  // Each round looks afresh: an open notice, this one or another, is waited for frame by frame.
  // One that vanished unanswered is opened again, and a failed opening is retried after five
  // seconds.
  while (!*answer) {
    if (windows.GetOpenedWindowByPath(UINameConst::UINotice))
      co_await NextFrame();
    else if (auto* notice = windows.OpenWindow<UIPopupNoticeController>(UINameConst::UINotice))
      notice->SetData(data);
    else
      co_await RealSeconds(5);
  }
  co_return **answer;
}

void UIPopupNoticeController::PrivateAwake() {
  ok_->onClick += {this, [this] { Answer(data_.OKCallback); }};
  cancel_->onClick += {this, [this] { Answer(data_.CancelCallback); }};
  close_->onClick += {this, [this] { Answer(data_.CancelCallback); }};
}

void UIPopupNoticeController::OnOpenWindow(const Args&) {
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::NOTICE_POPUP);
}

void UIPopupNoticeController::SetData(NoticeUIData data) {
  data_ = std::move(data);
  text_->SetText(data_.DescString);
  if (!data_.TitleString.empty()) title_->SetText(data_.TitleString);
  close_->GetNode()->SetActive(data_.HasCloseButton);
  cancel_->GetNode()->SetActive(data_.HasCancelButton);
  okText_->SetText(data_.OKButtonText.value_or("&key.UI_button_ok"));
  cancelText_->SetText(data_.CancelButtonText.value_or("&key.UI_button_no"));
  if (data_.OkButtonSprite) okImage_->SetSprite(data_.OkButtonSprite);
  if (data_.CancelButtonSprite) cancelImage_->SetSprite(data_.CancelButtonSprite);
  if (data_.sortingOrder > 0) GetCanvas().SetOrder(data_.sortingOrder + UIManager::Instance().extraSiblingIndex);
}

// Takes the callback by value, so that it survives the closing of the window that holds data_.
void UIPopupNoticeController::Answer(Callback<void()> callback) {
  if (!data_.NoTweenClose) return AnimCloseWindow(callback);
  CloseWindowWithinUIMgr(true);
  callback();
}
