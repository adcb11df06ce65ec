/*
 * Places, finds and clears nodes, shows particles for a limited time, opens the notice with one
 * button and measures the screen. Node calls that lack a parent or node do nothing or give null.
 * The screen functions read the current values on each call and store nothing.
 */
#include "engine/draw/Screen.h"
#include "engine/io/Assets.h"
#include "framework/AppServices.h"
#include "framework/scene/RectTransformExtension.h"
#include "library/helpers/CommonUtils.h"

namespace CommonUtils {

void OpenCommon1ConfirmWindow(const NoticeUIData& data) { AppServices::Instance().openNotice(data, true); }

// --- Scene ---

void AddChild(Ref<Node> parent, Ref<Node> node, bool resetState) {
  if (parent && node) node->SetParent(parent.get(), resetState ? Node::Reset : Node::KeepLocal);
}
void AddChildTo(Ref<Node> parent, Ref<Node> node) { AddChild(parent, node); }

void DestroyAllChildren(Ref<Node> parent) {
  if (parent) parent->DestroyChildren();
}

Ref<Node> FindObject(Ref<Node> node, std::string_view name) {
  // These two cases stay silent; only a named child that is missing gets logged.
  if (!node || name.empty()) return nullptr;
  auto child = node->Find(name);
  if (!child) Log::Error("FindObject -> Not find '{0}' in {1}", name, node->Name());
  return child;
}

void PlayOneShotParticle(Ref<Node> parent, std::string_view path, double secondsToLive) {
  auto effect = parent ? LoadAsset<NodeTemplate>(path) : nullptr;
  if (!effect) return;
  Ref<Node> copy = effect->Create(parent.get());
  copy->SetActive(true);
  Tweens::Delay(
      secondsToLive,
      [copy] {
        // The copy may have gone before the delay ends, for instance together with its parent.
        if (copy) copy->Destroy();
      },
      false);
}

// --- The screen's shape ---

bool IsWideScreenDevice() { return Screen::Size().x / Screen::Size().y <= 1.5f; }
// Width over height: 1536 x 2048 gives 0.75 and counts, 1125 x 2436 gives 0.46 and doesn't.
bool IsPad() { return Screen::Size().x / Screen::Size().y > 0.62f; }
float Px2Dp(float px) { return px / (Screen::Dpi() / 160); }
float Dp2Px(float dp) { return Screen::Dpi() / 160 * dp; }

float GetSafeAreaOffset() { return IsNotch() ? -HalfNotch(Screen::kHeight) - 30 : 0; }

}  // namespace CommonUtils
