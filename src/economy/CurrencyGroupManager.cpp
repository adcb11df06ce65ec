/*
 * Opens the currency bar, remembers whether it is shown, and slides or switches it to the other
 * state.
 */
#include "economy/CurrencyGroupManager.h"

#include "framework/CommonUtils.h"
#include "framework/CoroutineManager.h"
#include "ui/UIManager.h"

void CurrencyGroupManager::Show() {
  bar_ = UIManager::Instance().OpenWindow<UICurrencyGroupController>(UINameConst::UICurrencyGroup);
  if (!bar_) return;
  bar_->UpdateUI();
  activeState_ = true;
}

void CurrencyGroupManager::SetActive(bool isShow, bool isAnim, Callback<void()> action) {
  // The bar is tested first, so a call without one leaves activeState_ as it was.
  if (!bar_ || std::exchange(activeState_, isShow) == isShow) return;
  // Needed for hiding too: the node stays active while it slides out, and `end` deactivates it
  // afterwards.
  bar_->GetNode()->SetActive(true);
  const auto state = isShow ? UIAnimationConst::Appear : UIAnimationConst::DisAppear;
  auto animator = bar_->Get<Animator>();
  // Holds its own reference, because the bar may be gone when the animation ends; the action runs
  // even then.
  Callback<void()> end = [bar = bar_, isShow, action] {
    if (bar) bar->GetNode()->SetActive(isShow);
    action();
  };
  if (isAnim && animator) {
    CoroutineManager::Instance().StartCoroutine(
        CommonUtils::PlayAnimation(animator, std::string(state), "", end, true));
    return;
  }
  if (animator) animator->Play(state, 1);
  end();
}
