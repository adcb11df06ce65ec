/*
 * Opens the currency bar, slides it in and out, and keeps account of rewards that are still flying
 * to it. The wallet can be credited at once: whoever shows the flight keeps a Hold, and the bar's
 * views subtract HeldBack() until it is let go. UpdateText() then counts the number up and
 * afterwards sends UserDataUpdate. The bar is missing before Show(), so calls that need it test
 * for it first.
 */
#include "economy/bar/CurrencyGroupManager.h"

#include "app/UserData.h"
#include "economy/level/ExperenceModel.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/time/CoroutineManager.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"

void CurrencyGroupManager::Show() {
  bar_ = UIManager::Instance().OpenWindow<UICurrencyGroupController>(UINameConst::UICurrencyGroup);
  if (!bar_) return;
  AnimControlManager::Instance().InitAnimControl(AnimKey::Main_ResBar, bar_->GetNode(), true);
  bar_->UpdateUI();
  activeState_ = true;
}

void CurrencyGroupManager::SetActive(bool isShow, bool isAnim, Callback<void()> action) {
  if (!bar_ || activeState_ == isShow) return;
  activeState_ = isShow;
  bar_->GetNode()->SetActive(true);
  const auto state = isShow ? UIAnimationConst::Appear : UIAnimationConst::DisAppear;
  auto animator = bar_->Get<Animator>();
  Callback<void()> end = [this, action] {
    if (bar_) bar_->GetNode()->SetActive(activeState_);  // it may have been called back meanwhile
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

void CurrencyGroupManager::CheckLevelUp(Callback<void()> done) {
  if (bar_)
    bar_->CheckLevelUp(std::move(done));
  else
    done();
}

Task<> CurrencyGroupManager::GainLevels() {
  // A later check may replace this callback, and then the signal never completes. The loop
  // therefore also ends once no level is due and no level window is open.
  const Signal checked;
  CheckLevelUp([checked] { checked.Complete(); });
  while (!checked.Completed() && IsGainingLevel()) co_await NextFrame();
}

bool CurrencyGroupManager::IsGainingLevel() {
  return ExperenceModel::Instance().IsCanLevelUp() ||
         UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIPopupMergeLevelTipsShow);
}

void CurrencyGroupManager::CostCurrency(int resId, int count, const ItemChangeReasonArgs& reason) {
  using namespace ResourceId;
  // Any other resource is left alone, without a word to the caller.
  if (resId == Diamond || resId == Coin || resId == Exp || resId == Energy)
    UserData::Instance().ConsumeRes(resId, count, reason);
}

// --- Arriving rewards ---

CurrencyGroupManager::Hold CurrencyGroupManager::HoldBack(std::vector<ResData> amounts) {
  // Only weak references are kept here, so an amount counts as landed as soon as the last copy of
  // its Hold is gone. This merely clears out the dead ones.
  std::erase_if(holds_, [](auto& hold) { return hold.expired(); });
  auto hold = std::make_shared<const std::vector<ResData>>(std::move(amounts));
  holds_.push_back(hold);
  return hold;
}

int CurrencyGroupManager::HeldBack(int resId) const {
  // Summed in 64 bits and capped at the end, so that many large holds can't overflow; negative
  // amounts count as 0.
  std::int64_t held = 0;
  for (auto& known : holds_)
    if (const auto hold = known.lock())
      for (auto& amount : *hold) held += amount.id == resId ? std::max(amount.count, 0) : 0;
  return static_cast<int>(std::min<std::int64_t>(held, INT_MAX));
}

void CurrencyGroupManager::UpdateText(int resId, int arrived, double seconds) {
  Run(RefreshAfter(resId, bar_ ? bar_->UpdateText(resId, arrived, seconds) : Tween()));
}

Task<> CurrencyGroupManager::RefreshAfter(int resId, Tween count) {
  co_await count.Wait();
  EventDispatcher::Instance().DispatchEvent(EventEnum::UserDataUpdate, {resId});
}
