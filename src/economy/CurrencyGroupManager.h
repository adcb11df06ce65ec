#pragma once
// CurrencyGroupManager keeps the currency bar in use. Without a bar it does nothing.
//   CurrencyGroupManager::Instance().UpdateText(ResourceId::Coin, won, wallet.GetRes(ResourceId::Coin), 0.5f);

#include "economy/UICurrencyGroupController.h"
#include "framework/Singleton.h"

class CurrencyGroupManager : public Manager<CurrencyGroupManager> {
 public:
  void Show();  // opens the bar and keeps it
  UICurrencyGroupController* GetCurrencyUseController() const { return bar_.get(); }

  void UpdateText(int resId, int subNum, int resNum, float time, Callback<void()> callBack = {}) {
    if (bar_) bar_->UpdateText(resId, subNum, resNum, time, std::move(callBack));
  }
  Vec3 GetResourcePosition(int resId) const { return bar_ ? bar_->GetResourcePosition(resId) : Vec3(); }
  void PlayShakeAnim(int resId) {
    if (bar_) bar_->PlayShakeAnim(resId);
  }

  // Slides the bar in or out. Nothing, and no callback, when it is there or gone already.
  void SetActive(bool isShow, bool isAnim, Callback<void()> action = {});

 private:
  Ref<UICurrencyGroupController> bar_;
  bool activeState_ = true;
};
