/*
 * Changes nodes in the scene and fits them to the screen's shape. The notch is measured in whole
 * pixels from the safe area and then turned into layout units, from which NotchAdapte moves or
 * resizes a node.
 */
#include "engine/draw/Screen.h"
#include "engine/io/Assets.h"
#include "framework/AppServices.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/scene/RectTransformExtension.h"

namespace CommonUtils {

void OpenCommonConfirmWindow(const NoticeUIData& data) { AppServices::Instance().openNotice(data, false); }

// --- Scene ---

void SetVisible(Ref<Node> node, bool visible) {
  if (node) node->SetActive(visible);
}

void ClearChildGameObject(Ref<Node> parent) {
  if (!parent) return;
  // Walks over a copy, because detaching a child changes the parent's own list.
  for (auto* child : std::vector(parent->Children())) {
    child->SetParent(nullptr);
    child->Destroy();
  }
}

void AnchorPosY(Ref<Node> node, float y) {
  if (node) node->SetAnchoredPosition({node->AnchoredPosition().x, y});
}

// --- The screen's shape ---

bool IsLE_16_10() { return GetScreenRatio() <= 1.605f; }
// Dividing the long side by the short one makes the ratio independent of rotation: 2560 x 1600 and
// 1600 x 2560 both give 1.6.
float GetScreenRatio() {
  const auto [x, y] = Screen::Size();
  return std::max(x, y) / std::min(x, y);
}

static int UnsafeTop() { return static_cast<int>(Screen::Size().y - Screen::SafeArea().Max().y); }

// Halves in whole pixels first: 101 pixels on a screen 2732 high count as 50, which is 25 units of
// a layout of 1366.
float HalfNotch(float layoutHeight) {
  return std::trunc(layoutHeight / Screen::Size().y * static_cast<float>(UnsafeTop() / 2));
}

bool IsNotch() { return UnsafeTop() > 0; }
float SafeAreaOffset() { return IsNotch() ? HalfNotch(1366) + 15 : 0; }

float LowerInset() { return Screen::SafeArea().y / Screen::PixelsPerUnit(); }

void NotchAdapte(Ref<Node> node) {
  if (!node || !node->HasRect()) return;
  const float top = std::max(SafeAreaOffset(), static_cast<float>(UnsafeTop()) / Screen::PixelsPerUnit());
  auto layout = node->GetLayout();
  // Anchors that don't span the full height mean a node of its own size, which is only moved down.
  if (layout.anchorMax.y - layout.anchorMin.y < 1) return AnchorPosY(node, layout.position.y - top);
  const float bottom = LowerInset();
  if (top + bottom == 0) return;
  const Vec2 whole = Screen::LayoutSize(), room = whole - Vec2(0, top + bottom);
  const float scale = std::min(1.0f, room.y / Screen::kHeight);
  layout.position.y = (bottom - top) / 2;
  // The size is relative to the full layout. Dividing by the scale makes up for the shrinking, so
  // the scaled node fills the room exactly.
  layout.size = room / scale - whole;
  node->SetLayout(layout);
  node->SetLocalScale(scale);
}

// The upper right corner keeps this distance from the anchors, and the lower left corner its place.
void NotchAdapte(Ref<Node> node, float offset) {
  if (node) RectTransformExtension::SetOffsetMax(node, {0, -offset});
}

}  // namespace CommonUtils
