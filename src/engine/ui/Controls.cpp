#include "engine/ui/Controls.h"

namespace engine {

// --- Button ---

bool Button::OnPointer(PointerEvent& event) {
  switch (event.kind) {
    case PointerEvent::Down: pressed_ = Interactable(); break;
    case PointerEvent::Up:
    case PointerEvent::Exit: pressed_ = false; break;
    case PointerEvent::Enter: pressed_ = event.pressed.get() == GetNode() && Interactable(); break;
    case PointerEvent::Click: Click(); break;
    default: return false;
  }
  ShowState();
  return true;
}

void Button::Click() {
  if (Running() && Interactable()) onClick();
}

void Button::Start() {
  if (!target) target = Get<Graphic>();
}

void Button::Update() { ShowState(); }

void Button::OnDisable() {
  pressed_ = false;
  ShowState();
}

void Button::ShowState() {
  constexpr Color kPressed{0.78f, 0.78f, 0.78f, 1}, kOff{0.78f, 0.78f, 0.78f, 0.5f};
  if (target) target->shade = !interactable ? kOff : pressed_ ? kPressed : Color();
}

}  // namespace engine
