/*
 * Moves the shown children towards the places that MakePlan works out. LateUpdate calls Arrange
 * while a child still glides or after the layout version has changed, so a row at rest does no
 * work.
 */
#include "orders/GlidingRow.h"

#include <cmath>

#include "engine/scene/Engine.h"

void GlidingRow::Arrange(float seconds) {
  constexpr float kHaste = 12;  // a second
  // The distance shrinks exponentially with time, so the glide takes equally long at any frame
  // rate.
  const float remains = std::exp(-kHaste * seconds);
  const auto before = std::exchange(placed_, {});
  isGliding_ = false;
  const auto plan = MakePlan();
  for (auto& [child, start, y] : plan.places) {
    auto layout = child->GetLayout();
    const Vec2 place{start + layout.pivot.x * child->Size().x, y};
    const bool glides = std::ranges::count(before, child->Id()) > 0;
    const Vec2 away = glides ? (Vec2(layout.position) - place) * remains : Vec2();
    // The last half unit is skipped, as the shrinking distance would never quite reach zero.
    const bool hasArrived = away.Length() < 0.5f;
    const Vec2 now = hasArrived ? place : place + away;
    isGliding_ |= !hasArrived;
    layout.anchorMin.x = layout.anchorMax.x = 0;
    layout.position.x = now.x;
    layout.position.y = now.y;
    if (layout != child->GetLayout()) child->SetLayout(layout);
    placed_.push_back(child->Id());
  }
  if (const float width = plan.end + right; width != GetNode()->Size().x)
    GetNode()->SetSize({width, GetNode()->Size().y});
}

float GlidingRow::StartOf(const Node* child) const {
  const auto plan = MakePlan();
  const auto found = std::ranges::find(plan.places, child, &Place::child);
  return found != plan.places.end() ? found->start : left;
}

void GlidingRow::LateUpdate() {
  if (!isGliding_ && version_ == Engine::LayoutVersion()) return;
  Arrange(Clock::Delta());
  // Read after Arrange, so that the row's own changes don't set it off again.
  version_ = Engine::LayoutVersion();
}

GlidingRow::Plan GlidingRow::MakePlan() const {
  // The spacing is taken off so that the first child starts exactly at `left`.
  Plan plan{.places = {}, .end = left - spacing};
  bool hasRoomAbove = false;
  for (auto* child : GetNode()->Children()) {
    if (!child->Active()) continue;
    const bool isTile = child->Size().y <= tileHeight;
    const bool isUpper = isTile && hasRoomAbove;
    Place place{.child = child, .start = plan.end + spacing, .y = isTile ? lowerY : child->GetLayout().position.y};
    if (isUpper) place = {.child = child, .start = plan.places.back().start, .y = upperY};
    plan.places.push_back(place);
    // An upper tile may be narrower than the one below; the column keeps the wider end.
    plan.end = std::max(plan.end, place.start + child->Size().x);
    hasRoomAbove = isTile && !isUpper;
  }
  return plan;
}
