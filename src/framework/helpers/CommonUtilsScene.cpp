#include "engine/draw/Screen.h"
#include "engine/io/Assets.h"
#include "framework/AppServices.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/scene/RectTransformExtension.h"

namespace CommonUtils {

void OpenCommonConfirmWindow(const NoticeUIData& data) { AppServices::Instance().openNotice(data, false); }
void OpenCommon1ConfirmWindow(const NoticeUIData& data) { AppServices::Instance().openNotice(data, true); }

// --- Scene ---

void AddChild(Ref<Node> parent, Ref<Node> node, bool resetState) {
  if (parent && node) node->SetParent(parent.get(), resetState ? Node::Reset : Node::KeepLocal);
}
void AddChildTo(Ref<Node> parent, Ref<Node> node) { AddChild(parent, node); }

void SetVisible(Ref<Node> node, bool visible) {
  if (node) node->SetActive(visible);
}

void ClearChildGameObject(Ref<Node> parent) {
  if (!parent) return;
  for (auto* child : std::vector(parent->Children())) {
    child->SetParent(nullptr);
    child->Destroy();
  }
}

void DestroyAllChildren(Ref<Node> parent) {
  if (parent) parent->DestroyChildren();
}

Ref<Node> FindObject(Ref<Node> node, std::string_view name) {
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
        if (copy) copy->Destroy();
      },
      false);
}

void AnchorPosY(Ref<Node> node, float y) {
  if (node) node->SetAnchoredPosition({node->AnchoredPosition().x, y});
}

// --- The screen's shape ---

bool IsWideScreenDevice() { return Screen::Size().x / Screen::Size().y <= 1.5f; }
bool IsLE_16_10() { return GetScreenRatio() <= 1.605f; }
float GetScreenRatio() {
  const auto [x, y] = Screen::Size();
  return std::max(x, y) / std::min(x, y);
}
bool IsPad() { return Screen::Size().x / Screen::Size().y > 0.62f; }
float Px2Dp(float px) { return px / (Screen::Dpi() / 160); }
float Dp2Px(float dp) { return Screen::Dpi() / 160 * dp; }

namespace {
int UnsafeTop() { return static_cast<int>(Screen::Size().y - Screen::SafeArea().Max().y); }
// Half the height that the notch takes, in units of a layout of the given height.
float HalfNotch(float layoutHeight) {
  return std::trunc(layoutHeight / Screen::Size().y * static_cast<float>(UnsafeTop() / 2));
}
}  // namespace

bool IsNotch() { return UnsafeTop() > 0; }
float SafeAreaOffset() { return IsNotch() ? HalfNotch(1366) + 15 : 0; }
float GetSafeAreaOffset() { return IsNotch() ? -HalfNotch(Screen::kHeight) - 30 : 0; }

float LowerInset() { return Screen::SafeArea().y / Screen::PixelsPerUnit(); }

void NotchAdapte(Ref<Node> node) {
  if (!node || !node->HasRect()) return;
  const float top = std::max(SafeAreaOffset(), static_cast<float>(UnsafeTop()) / Screen::PixelsPerUnit());
  auto layout = node->GetLayout();
  if (layout.anchorMax.y - layout.anchorMin.y < 1) return AnchorPosY(node, layout.position.y - top);
  const float bottom = LowerInset();
  if (top + bottom == 0) return;
  const Vec2 whole = Screen::LayoutSize(), room = whole - Vec2(0, top + bottom);
  const float scale = std::min(1.0f, room.y / Screen::kHeight);
  layout.position.y = (bottom - top) / 2;
  layout.size = room / scale - whole;
  node->SetLayout(layout);
  node->SetLocalScale(scale);
}

// The upper right corner keeps this distance from the anchors, and the lower left corner its place.
void NotchAdapte(Ref<Node> node, float offset) {
  if (node) RectTransformExtension::SetOffsetMax(node, {0, -offset});
}

}  // namespace CommonUtils
