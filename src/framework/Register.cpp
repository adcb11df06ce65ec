/*
 * Makes the DelayAction instance up front, then registers Arrow and WidthLimit as component types.
 */
#include "framework/Register.h"

#include "engine/scene/Template.h"
#include "framework/scene/Arrow.h"
#include "framework/scene/WidthLimit.h"
#include "framework/time/DelayAction.h"

void RegisterFramework() {
  DelayAction::Instance();
  Components::Register<Arrow>();
  Components::Register<WidthLimit>();
}
