#pragma once
// RectTransformExtension places rectangles by presets of anchors, margins and sizes.

enum class AnchorType { BOTTOM = 1, RIGHT_TOP, LEFT, LEFT_TOP, MIDDLE, RIGHT_BOTTOM, RIGHT, LEFT_BOTTOM, TOP };

namespace RectTransformExtension {

void CopyPositionFrom(Ref<Node> to, Ref<Node> from);
void SetRectTransformAnchor(Ref<Node> node, AnchorType type);
void MoveOrigin(Ref<Node> node);   // to the parent's middle; flat, with a depth scale of 0
void SetFullRect(Ref<Node> node);  // over the whole parent
void SetLocalPositionZ(Ref<Node> node, float z);

// Where the upper right corner lies, counted from its anchor.
void SetOffsetMax(Ref<Node> node, Vec2 offset);
// Beside the parent's edges by position alone.
void SetMargin(Ref<Node> node, AnchorType type, Vec2 margin);
// Bound to the parent's edges, with a size of its own or the present one.
void SetAnchorWithMarginAndSize(Ref<Node> node, AnchorType type, Vec2 margin, Vec2 size);
void SetAnchorWithMargin(Ref<Node> node, AnchorType type, Vec2 margin);
void ReSetSize(Ref<Node> node, Vec2 size);

}  // namespace RectTransformExtension
