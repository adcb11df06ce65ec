#pragma once
// CurrencyGroupManager keeps the currency bar in use. Without a bar it does nothing, and callbacks run at once.
//   CurrencyGroupManager::Instance().CheckLevelUp({this, &Repair::GoOn});
// The bar shows what the wallet has, less what is still on its way to it.

#include "economy/bar/UICurrencyGroupController.h"
#include "framework/ResData.h"
#include "framework/Singleton.h"

struct ItemChangeReasonArgs;

class CurrencyGroupManager : public Manager<CurrencyGroupManager> {
 public:
  void Show();  // opens the bar and keeps it
  UICurrencyGroupController* GetCurrencyUseController() const { return bar_.get(); }
  // Slides the bar in or out. Nothing, and no callback, when it is there or gone already.
  void SetActive(bool isShow, bool isAnim, Callback<void()> action = {});

  // Opens the level-up window for each level that is due, and calls a second after the last; at once when none is.
  // A later check takes the place of this one and of its callback.
  void CheckLevelUp(Callback<void()> done = {});
  // The same for a task, which goes on as soon as the last window has closed, whoever checks meanwhile.
  // Never wait for either under an InputBlock: the window switches no touches on, and could not be closed.
  Task<> GainLevels();
  static bool IsGainingLevel();  // one is due, or its window is open
  static void CostCurrency(int resId, int count, const ItemChangeReasonArgs& reason);  // of the bar's own resources

  // --- Arriving rewards ---

  // While a Hold is kept, the bar shows that much less than the wallet has. Flights hold what they carry.
  using Hold = std::shared_ptr<const std::vector<ResData>>;
  [[nodiscard]] Hold HoldBack(std::vector<ResData> amounts);
  int HeldBack(int resId) const;

  // Counts up by what has just arrived; then every other display of the resource is refreshed.
  void UpdateText(int resId, int arrived, double seconds);
  Ref<Node> GetIconTransform(int resId) const { return bar_ ? bar_->GetIconTransform(resId) : nullptr; }
  void PlayShakeAnim(int resId) {
    if (bar_) bar_->PlayShakeAnim(resId);
  }

  // --- Above a window ---

  void SetCanvasSortOrder(int order) {
    if (bar_) bar_->SetCanvasSortOrder(order);
  }
  void RecoverCanvasSortOrder() {
    if (bar_) bar_->RecoverCanvasSortOrder();
  }

 private:
  Task<> RefreshAfter(int resId, Tween count);

  Ref<UICurrencyGroupController> bar_;
  bool activeState_ = true;
  std::vector<Hold::weak_type> holds_;
};
