#include "ui/WindowShades.h"

#include "engine/scene/Template.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/UIWindow.h"

namespace {

constexpr float kHoldSeconds = 0.2f, kFadeSeconds = 0.12f;

// Fades a window under the reward popup. The window's first CanvasGroup belongs to its clips.
class Veil : public CanvasGroup {};

struct ShadedWindow {
  UIWindow* window;
  Image* shade;
};

// The topmost first.
std::vector<ShadedWindow> ShadedWindows() {
  std::vector<ShadedWindow> found;
  for (auto* node : UIRoot::Instance().WindowParent()->Children()) {
    const auto window = node->Get<UIWindow>();
    if (!window || !window->Running()) continue;
    for (auto* child : node->Children()) {
      const bool isShade = child->Active() && (child->Name() == "Shade" || child->Name() == "UIMask");
      if (isShade && child->Get<Image>()) found.push_back({window.get(), child->Get<Image>().get()});
    }
  }
  std::ranges::stable_sort(found, std::greater(), [](auto& each) { return each.window->GetCanvas().order; });
  return found;
}

void SetVeil(Node& window, float alpha) {
  if (alpha == 1 && !window.Get<Veil>()) return;
  window.GetOrAdd<CanvasGroup>();
  window.GetOrAdd<Veil>()->alpha = alpha;
}

float AlphaOf(const Node& node) {
  float alpha = 1;
  for (auto* component : node.Components())
    if (auto* group = dynamic_cast<CanvasGroup*>(component)) alpha *= group->alpha;
  return alpha;
}

// The alpha of a shade that lets `wanted` of the light through, where those above it let `light` through.
float AlphaToReach(float wanted, float light) {
  constexpr float kUnseen = 0.004f;
  const float alpha = 1 - wanted / light;
  return alpha < kUnseen ? 0 : alpha;
}

}  // namespace

void WindowShades::Awake() {
  GetNode()->Stretch();
  canvas_ = GetNode()->Add<Canvas>();
  canvas_->SetOrder(0);
  spare_ = GetNode()->Add<Image>();
  spare_->touchable = false;
  spare_->SetAlpha(0);
}

void WindowShades::LateUpdate() {
  const auto windows = ShadedWindows();
  if (!windows.empty() && fullAlpha_ == 0) {
    spare_->color = Look::Color("shade");
    fullAlpha_ = spare_->color.a;
  }

  float light = 1, veil = 1, mostShown = 0;
  for (auto& [window, shade] : windows) {
    SetVeil(*window->GetNode(), veil);
    const float shown = AlphaOf(*window->GetNode()) * AlphaOf(*shade->GetNode());
    shade->SetAlpha(AlphaToReach(1 - fullAlpha_, light));
    light *= 1 - shade->color.a * shown;
    mostShown = std::max(mostShown, shown);
    if (window->WindowName() == UINameConst::UIPopupReward) veil = 1 - shown;
  }

  FollowDepth(mostShown);
  spare_->SetAlpha(AlphaToReach(1 - fullAlpha_ * depth_, light));
  if (!windows.empty()) canvas_->SetOrder(windows.back().window->GetCanvas().order - 1);
}

// It gets dark with the window that comes, and light a little after the one that goes. A window that is on its way in
// keeps the darkness that it finds.
void WindowShades::FollowDepth(float shown) {
  const bool isComing = shown > lastShown_;
  lastShown_ = shown;
  if (shown >= depth_ || isComing) {
    depth_ = std::max(depth_, shown);
    held_ = 0;
    return;
  }
  held_ += Clock::UnscaledDelta();
  if (held_ > kHoldSeconds) depth_ = std::max(shown, depth_ - Clock::UnscaledDelta() / kFadeSeconds);
}
