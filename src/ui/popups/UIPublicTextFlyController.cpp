#include "ui/popups/UIPublicTextFlyController.h"

#include "app/localisation/LocalizationManager.h"
#include "engine/animation/Tween.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

namespace {
constexpr float kGap = 12;  // between two hints
}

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

// The layer alone isn't enough: a notice takes an order of its own, far above those that the manager gives.
void UIPublicTextFlyController::UpdateCanvasSortOrder() { GetCanvas().SetOrder(UIRoot::kEffectOrder - 1); }

void UIPublicTextFlyController::Fly(const std::string& text) {
  if (places_.size() >= kMaxCount) return;
  // Each hint pushes the earlier ones up.
  float height = 0;
  for (auto& place : places_) {
    Tweens::Kill(place.get());
    MoveToAnchored(place.get(), {0, height += template_->Size().y + kGap}, 0.2);
  }
  places_.insert(places_.begin(), Node::Create("Place", GetNode()));
  auto* hint = template_->Clone(places_.front().get());
  if (auto label = GetItem<Text>("TxtType", hint))
    label->SetText(LocalizationManager::Instance().TryGetLocalizedString(text).value_or(text));
  hint->SetActive(true);
  lateClose_.Stop();
  lateClose_ = Run(LateClose());
}

Task<> UIPublicTextFlyController::LateClose() {
  co_await Seconds(5);
  CloseWindowWithinUIMgr(true);
}
