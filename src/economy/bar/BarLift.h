#pragma once
// BarLift stands the currency bar above a window and its shade. It hangs on that window and ends when the window
// closes. Where several windows have one, the bar stands above the topmost of them.
//   void PrivateAwake() override { BarLift::WhileShown(*this, {.hidesPlusButtons = true}); }

#include "engine/scene/Component.h"

class UICurrencyGroupController;
class UIWindow;

class BarLift : public Component {
 public:
  // The bar's ways to other windows that are taken away meanwhile.
  struct Buttons {
    bool hidesPlusButtons = false;
    bool hidesShopButton = false;
  };

  static void WhileShown(UIWindow& window, Buttons buttons);
  // For a moment, above the window that would hide the landing of a resource; the bar takes no touches then.
  // None when the resource flies elsewhere or no window covers the bar.
  static Ref<BarLift> ForLanding(int resId);
  void Prolong();  // the moment begins anew

 private:
  static BarLift& On(UIWindow& window);

  void OnEnable() override { Apply(); }
  void LateUpdate() override;
  void OnDisable() override { Apply(); }

  std::vector<const BarLift*> ShownLifts() const;  // of all windows, the topmost last
  int WindowOrder() const;
  void Apply() const;
  void PlaceBar() const;

  Ref<UICurrencyGroupController> bar_;
  Buttons buttons_;
  bool isLasting_ = false;
  double endsAt_ = 0;  // game time, of one that doesn't last
};
