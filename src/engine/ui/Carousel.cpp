/*
 * Turns the children by a position counted in children: at 1.5 the top of the arc is halfway
 * between the second and the third. Dragging moves that position directly, Select only sets the
 * goal, and LateUpdate glides there once the finger has gone. Place turns the position into places
 * on the arc.
 */
#include "engine/ui/Carousel.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"

namespace engine {

void Carousel::Start() { Place(); }

void Carousel::Select(int index) {
  index = std::clamp(index, 0, std::max(Last(), 0));
  if (selected_ != index) {
    selected_ = index;
    onSelected(selected_);
  }
}

bool Carousel::OnPointer(PointerEvent& event) {
  switch (event.kind) {
    case PointerEvent::BeginDrag: dragging_ = true; break;
    case PointerEvent::Drag: {
      auto before = event;
      before.position -= event.delta;
      turned_ -= (event.In(GetNode()).x - before.In(GetNode()).x) / spacing;
      // The finger can pull half a child past either end. Rounding may then give -1 or one too
      // many, which Select clamps.
      turned_ = std::clamp(turned_, -0.5f, static_cast<float>(Last()) + 0.5f);
      Place();
      break;
    }
    case PointerEvent::EndDrag:
      dragging_ = false;
      Select(static_cast<int>(std::lround(turned_)));
      break;
    default: return false;
  }
  return true;
}

void Carousel::LateUpdate() {
  const auto rest = static_cast<float>(selected_);
  if (dragging_ || turned_ == rest) return;
  turned_ = SmoothDamp(turned_, rest, speed_, 0.1f, Clock::UnscaledDelta());
  if (std::abs(turned_ - rest) < 0.001f) {
    turned_ = rest;
    speed_ = 0;
  }
  Place();
}

// With spacing 200 and radius 1000, the child after the top one is 0.2 radians on: about 199 to
// the right, 20 down and turned by -11.5 degrees.
void Carousel::Place() {
  float away = -turned_;
  for (auto* child : GetNode()->Children()) {
    const float angle = away++ * spacing / radius;
    child->SetAnchoredPosition({radius * std::sin(angle), radius * (std::cos(angle) - 1)});
    child->SetLocalRotation(Quat::FromAxis({0, 0, 1}, -angle * 57.29578f));
  }
}

}  // namespace engine
