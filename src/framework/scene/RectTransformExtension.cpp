/*
 * Turns a preset into a point of the parent and an inward direction for each axis, then places a
 * node by them. PointOf and Inwards feed both SetMargin, which only moves the node, and
 * SetAnchorWithMarginAndSize, which rewrites its layout. The functions keep no state and quietly
 * do nothing for a missing node.
 */
#include "framework/scene/RectTransformExtension.h"

namespace RectTransformExtension {

namespace {
// A preset as a point of the parent: 0 is left and low, 1 right and high. Unknown ones stand in the middle.
Vec2 PointOf(AnchorType type) {
  switch (type) {
    case AnchorType::BOTTOM: return {0.5f, 0};
    case AnchorType::RIGHT_TOP: return {1, 1};
    case AnchorType::LEFT: return {0, 0.5f};
    case AnchorType::LEFT_TOP: return {0, 1};
    case AnchorType::RIGHT_BOTTOM: return {1, 0};
    case AnchorType::RIGHT: return {1, 0.5f};
    case AnchorType::LEFT_BOTTOM: return {0, 0};
    case AnchorType::TOP: return {0.5f, 1};
    case AnchorType::MIDDLE: break;
  }
  return {0.5f, 0.5f};
}
// Towards the parent's inside from an edge; 0 along an axis without one.
float Inwards(float point) {
  if (point == 0) return 1;
  return point == 1 ? -1.0f : 0.0f;
}
}  // namespace

void CopyPositionFrom(Ref<Node> to, Ref<Node> from) {
  if (!to || !from) return;
  to->SetLayout(from->GetLayout());
  SetLocalPositionZ(to, from->LocalPosition().z);
}

void SetRectTransformAnchor(Ref<Node> node, AnchorType type) {
  if (node) node->SetAnchors(PointOf(type), PointOf(type));
}

void MoveOrigin(Ref<Node> node) {
  if (!node) return;
  SetRectTransformAnchor(node, AnchorType::MIDDLE);
  node->SetLocalPosition({});
  node->SetLocalScale({1, 1, 0});
  node->SetPivot({0.5f, 0.5f});
}

void SetFullRect(Ref<Node> node) {
  if (!node) return;
  node->SetLayout({{0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {}});
  SetLocalPositionZ(node, 0);
  node->SetLocalScale(1);
}

void SetLocalPositionZ(Ref<Node> node, float z) {
  if (node) node->SetLocalPosition({node->LocalPosition().x, node->LocalPosition().y, z});
}

void SetOffsetMax(Ref<Node> node, Vec2 offset) {
  if (!node) return;
  auto layout = node->GetLayout();
  // The lower left corner stays where it is; size and position follow from it. For a node over the
  // full parent with its pivot in the middle and offset (0, -50), low is (0, 0), the size becomes
  // (0, -50) and the position (0, -25).
  const auto low = layout.position - layout.size * layout.pivot;
  layout.size = offset - low;
  layout.position = low + layout.size * layout.pivot;
  node->SetLayout(layout);
}

void SetMargin(Ref<Node> node, AnchorType type, Vec2 margin) {
  if (!node || !node->Parent()) return;
  // Half the free space is the way from the middle to an edge: 500 against 100 leaves 200, so a
  // margin of 20 at the left gives 20 - 200 = -180.
  const auto point = PointOf(type), room = (node->Parent()->Size() - node->Size()) / 2;
  const Vec2 inwards{Inwards(point.x), Inwards(point.y)};
  node->SetLocalPosition((margin - room) * inwards);
}

void SetAnchorWithMarginAndSize(Ref<Node> node, AnchorType type, Vec2 margin, Vec2 size) {
  if (!node) return;
  const auto point = PointOf(type);
  auto layout = node->GetLayout();
  auto place = [&](float Vec2::*axis) {
    const float inwards = Inwards(point.*axis);
    // An axis without an edge keeps its anchors, size and position, so MIDDLE changes nothing.
    if (inwards == 0) return;
    layout.anchorMin.*axis = layout.anchorMax.*axis = point.*axis;
    layout.size.*axis = size.*axis;
    // The pivot's distance from the edge is added to the margin: right edge, margin 20, size 100
    // and pivot 0.5 give -20 + 100 * (0.5 - 1) = -70.
    layout.position.*axis = inwards * margin.*axis + size.*axis * (layout.pivot.*axis - point.*axis);
  };
  place(&Vec2::x);
  place(&Vec2::y);
  node->SetLayout(layout);
}

void SetAnchorWithMargin(Ref<Node> node, AnchorType type, Vec2 margin) {
  if (node) SetAnchorWithMarginAndSize(node, type, margin, node->Size());
}

void ReSetSize(Ref<Node> node, Vec2 size) {
  if (node) node->SetSize(size);
}

}  // namespace RectTransformExtension
