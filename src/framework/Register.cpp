#include "framework/Register.h"

#include "engine/scene/Template.h"
#include "framework/scene/Arrow.h"
#include "framework/scene/Followers.h"
#include "framework/scene/ScreenAdapters.h"
#include "framework/time/DelayAction.h"

void RegisterFramework() {
  DelayAction::Instance();
  Components::Register<Arrow>();
  Components::Register<CheckRayCast>();
  Components::Register<DistanceWatcher>();
  Components::Register<iPadAdapter>();
  Components::Register<PositionFollower>();
  Components::Register<SpineSkinSwitcher>();
  Components::Register<UITransformScaleAdapter>();
  Components::Register<WidthLimit>();
}
