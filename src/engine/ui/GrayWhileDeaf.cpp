#include "engine/ui/GrayWhileDeaf.h"

#include "engine/core/Clock.h"
#include "engine/ui/Controls.h"

namespace engine {

namespace {
constexpr float kAfterClick = 0.25f;  // seconds in which the button springs back, and most windows close
}

void GrayWhileDeaf::Awake() { button_ = Get<Button>(); }

void GrayWhileDeaf::LateUpdate() {
  if (isTarget) return;
  const bool isResting = button_ && button_->Resting();
  rested_ = isResting ? rested_ + Clock::UnscaledDelta() : 0;
  isGray_ = isResting ? rested_ > kAfterClick : InputBlock::Any();
}

}  // namespace engine
