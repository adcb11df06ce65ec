/*
 * Shows short hints that share one window. Popup reuses the open window or opens it, and Fly adds
 * a hint and starts the five seconds to closing anew.
 */
#include "ui/UIPublicTextFlyController.h"

#include "app/localisation/LocalizationManager.h"
#include "ui/UIManager.h"

void UIPublicTextFlyController::Popup(const std::string& text) {
  auto& manager = UIManager::Instance();
  auto* window = manager.GetOpenedWindowByPath<UIPublicTextFlyController>(kPath);
  if (!window) window = manager.OpenWindow<UIPublicTextFlyController>(kPath);
  if (window) window->Fly(text);
}

void UIPublicTextFlyController::PrivateAwake() {
  isPlayDefaultAudio = false;
  template_->SetActive(false);
}

void UIPublicTextFlyController::Fly(const std::string& text) {
  // A refused hint returns before the timer is touched, so it doesn't keep the window open longer.
  if (count_ >= kMaxCount) return;
  ++count_;
  auto* hint = template_->Clone(template_->Parent().get());
  if (auto label = GetItem<Text>("TxtType", hint)) label->SetText(LocalizationManager::Instance().TryGetLocalizedString(text).value_or(text));
  hint->SetActive(true);
  lateClose_.Stop();
  lateClose_ = Run(LateClose());
}

Task<> UIPublicTextFlyController::LateClose() {
  co_await Seconds(5);
  CloseWindowWithinUIMgr(true);
}
