#include "ui/WindowShades.h"

#include "engine/scene/Engine.h"
#include "engine/scene/Template.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/UIWindow.h"

namespace {

constexpr float kHoldSeconds = 0.2f, kFadeSeconds = 0.12f;

// Fades a window under the reward popup. The window's first CanvasGroup belongs to its clips.
class Veil : public CanvasGroup {};

float AlphaOf(const Node& node) {
  float alpha = 1;
  for (auto* component : node.Components())
    if (component->Type().group) alpha *= static_cast<CanvasGroup*>(component)->alpha;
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

void WindowShades::FindWindows() {
  version_ = Engine::LayoutVersion();
  windows_.clear();
  for (auto* node : UIRoot::Instance().WindowParent()->Children()) {
    const auto window = node->Get<UIWindow>();
    if (!window || !window->Running()) continue;
    for (auto* child : node->Children()) {
      const bool isShade = child->Active() && (child->Name() == "Shade" || child->Name() == "UIMask");
      if (isShade && child->Get<Image>())
        windows_.push_back({window.get(), child->Get<Image>().get(), node->Get<Veil>()});
    }
  }
}

void WindowShades::LateUpdate() {
  if (version_ != Engine::LayoutVersion()) FindWindows();
  // The topmost first.
  std::ranges::stable_sort(windows_, std::greater(), [](auto& each) { return each.window->GetCanvas().order; });
  if (!windows_.empty() && fullAlpha_ == 0) {
    spare_->color = Look::Color("shade");
    fullAlpha_ = spare_->color.a;
  }

  float light = 1, veil = 1, mostShown = 0;
  for (auto& [window, shade, ownVeil] : windows_) {
    if (veil < 1 && !ownVeil) {
      window->GetNode()->GetOrAdd<CanvasGroup>();
      ownVeil = window->GetNode()->Add<Veil>();
    }
    if (ownVeil) ownVeil->alpha = veil;
    const float shown = AlphaOf(*window->GetNode()) * AlphaOf(*shade->GetNode());
    shade->SetAlpha(AlphaToReach(1 - fullAlpha_, light));
    light *= 1 - shade->color.a * shown;
    mostShown = std::max(mostShown, shown);
    if (window->WindowName() == UINameConst::UIPopupReward) veil = 1 - shown;
  }

  FollowDepth(mostShown);
  spare_->SetAlpha(AlphaToReach(1 - fullAlpha_ * depth_, light));
  if (!windows_.empty()) canvas_->SetOrder(windows_.back().window->GetCanvas().order - 1);
}

// The shade gets dark with the window that comes, and light a little after the one that goes. A window that is on its
// way in keeps the darkness that it finds.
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
