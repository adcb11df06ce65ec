/*
 * Fills a message window from its ActivityMessage and runs the chosen action after closing. Show
 * passes the message as the first window argument, where OnOpenWindow picks it up.
 */
#include "activity/kit/UIActivityMessageController.h"

#include "ui/UIManager.h"

void UIActivityMessageController::Show(std::string_view path, ActivityMessage message) {
  auto& windows = UIManager::Instance();
  windows.CloseWindow(path, true);
  windows.OpenWindow(path, {std::move(message)});
}

void UIActivityMessageController::PrivateAwake() {
  BindClose(close);
  // Reads message_ at the press, not at binding, when no message may have come yet.
  Bind(button, [this] { AnimCloseWindow(message_.onButton); });
  Bind(second, [this] { AnimCloseWindow(message_.onSecond); });
  Every(1, &UIActivityMessageController::ShowValue, 1);
}

void UIActivityMessageController::OnOpenWindow(const Args& args) {
  message_ = args.Get<ActivityMessage>(0);
  if (!message_.text.empty()) text->SetTerm(message_.text);
  if (message_.picture) picture->SetSprite(message_.picture);
  second->GetNode()->SetActive(static_cast<bool>(message_.onSecond));
  valueTag->SetActive(static_cast<bool>(message_.value));
  ShowValue();
}

void UIActivityMessageController::ShowValue() {
  if (message_.value) value->SetText(message_.value());
}
