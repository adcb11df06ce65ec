#include "orders/GlidingRow.h"

#include <cmath>

void GlidingRow::LateUpdate() { Arrange(Clock::Delta()); }

void GlidingRow::Arrange(float seconds) {
  constexpr float kHaste = 12;  // a second
  const float remains = std::exp(-kHaste * seconds);
  const auto before = std::exchange(placed_, {});
  for (auto* child : GetNode()->Children()) {
    if (!child->Active()) continue;
    auto layout = child->GetLayout();
    const float place = StartOf(child) + layout.pivot.x * child->Size().x;
    const float away = std::ranges::count(before, child->Id()) ? (layout.position.x - place) * remains : 0;
    layout.anchorMin.x = layout.anchorMax.x = 0;
    layout.position.x = std::abs(away) < 0.5f ? place : place + away;
    if (layout != child->GetLayout()) child->SetLayout(layout);
    placed_.push_back(child->Id());
  }
  if (const float width = StartOf(nullptr) - spacing + right; width != GetNode()->Size().x)
    GetNode()->SetSize({width, GetNode()->Size().y});
}

float GlidingRow::StartOf(const Node* child) const {
  float start = left;
  for (auto* other : GetNode()->Children()) {
    if (other == child) break;
    if (other->Active()) start += other->Size().x + spacing;
  }
  return start;
}
