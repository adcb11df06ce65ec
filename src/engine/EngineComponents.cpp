#include "engine/Animator.h"
#include "engine/Template.h"
#include "engine/ui/Canvas.h"

namespace engine {

void RegisterEngineComponents() {
  Components::Register<Animator>();
  Components::Register<CanvasGroup>();
  Components::Register<GrayEffect>();
  Components::Register<Mask>();
}

}  // namespace engine
