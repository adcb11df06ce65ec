#include "economy/bar/BarLift.h"

#include "economy/bar/CurrencyGroupManager.h"
#include "economy/flights/FlyTargets.h"
#include "ui/UINameConst.h"

namespace {

constexpr double kLandingSeconds = 1.8;  // outlasts a flight, and the count after a landing

// A step of the tutorial lifts what it wants to be seen itself, and questions and hints stay above the bar.
bool CoversBar(const UIWindow& window) {
  const bool isOrdinary = window.WindowLayer() == UIWindowLayer::Normal || window.WindowLayer() == UIWindowLayer::Tips;
  return window.Running() && isOrdinary && window.WindowName() != UINameConst::UIGuidePortrait;
}

const std::vector<Node*>& WindowsBeside(const UIWindow& window) { return window.GetNode()->Parent()->Children(); }

}  // namespace

void BarLift::WhileShown(UIWindow& window, Buttons buttons) {
  auto& lift = On(window);
  lift.buttons_ = buttons;
  lift.isLasting_ = true;
  lift.Apply();
}

Ref<BarLift> BarLift::ForLanding(int resId) {
  auto* bar = CurrencyGroupManager::Instance().GetCurrencyUseController();
  const auto icon = bar ? bar->GetIconTransform(resId) : nullptr;
  if (!icon || icon != FlyTargets::Instance().Of(resId)) return nullptr;

  Ref<UIWindow> topmost;
  for (auto* node : WindowsBeside(*bar)) {
    const auto window = node->Get<UIWindow>();
    if (!window || !CoversBar(*window)) continue;
    if (!topmost || window->GetCanvas().order > topmost->GetCanvas().order) topmost = window;
  }
  if (!topmost) return nullptr;
  auto& lift = On(*topmost);
  lift.Prolong();
  return &lift;
}

void BarLift::Prolong() {
  endsAt_ = Clock::Time() + kLandingSeconds;
  SetEnabled(true);
}

BarLift& BarLift::On(UIWindow& window) {
  auto& lift = *window.GetNode()->GetOrAdd<BarLift>();
  lift.bar_ = CurrencyGroupManager::Instance().GetCurrencyUseController();
  lift.SetEnabled(true);
  return lift;
}

// Each window that opens puts the bar back in its layer.
void BarLift::LateUpdate() {
  if (!isLasting_ && Clock::Time() >= endsAt_) return SetEnabled(false);
  if (bar_) PlaceBar();
}

std::vector<const BarLift*> BarLift::ShownLifts() const {
  std::vector<const BarLift*> lifts;
  for (auto* node : WindowsBeside(*bar_))
    if (const auto lift = node->Get<BarLift>(); lift && lift->Running()) lifts.push_back(lift.get());
  std::ranges::sort(lifts, {}, &BarLift::WindowOrder);
  return lifts;
}

int BarLift::WindowOrder() const { return Get<Canvas>()->order; }

// Asks all windows, so that it doesn't matter in which order they have come and gone.
void BarLift::Apply() const {
  if (!bar_) return;
  PlaceBar();
  const auto lifts = ShownLifts();
  bar_->SetAddButtonsActive(std::ranges::none_of(lifts, [](auto* lift) { return lift->buttons_.hidesPlusButtons; }));
  bar_->HideShopButton(std::ranges::none_of(lifts, [](auto* lift) { return lift->buttons_.hidesShopButton; }));
}

void BarLift::PlaceBar() const {
  const auto lifts = ShownLifts();
  auto& bar = CurrencyGroupManager::Instance();
  if (lifts.empty())
    bar.RecoverCanvasSortOrder();
  else
    bar.SetCanvasSortOrder(lifts.back()->WindowOrder() + 1);
  bar_->GetNode()->GetOrAdd<CanvasGroup>()->blocksTouches = lifts.empty() || lifts.back()->isLasting_;
}
