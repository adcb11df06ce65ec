/*
 * Takes from a node's width what its parent has beyond 1024: 176 for a parent of 1200.
 */
#include "framework/scene/WidthLimit.h"

void WidthLimit::Update() {
  constexpr float kWidest = 1024;
  auto size = GetNode()->GetLayout().size;
  size.x = std::min(0.0f, kWidest - GetNode()->Parent()->Size().x);
  if (size != GetNode()->GetLayout().size) GetNode()->SetSizeDelta(size);
}
