#include "framework/Register.h"

#include "engine/Template.h"
#include "framework/ShieldButtonOnClick.h"
#include "framework/scene/Arrow.h"
#include "framework/scene/ScreenAdapters.h"

void RegisterFramework() {
  Components::Register<Arrow>();
  Components::Register<iPadAdapter>();
  Components::Register<ShieldButtonOnClick>();
  Components::Register<UITransformScaleAdapter>();
}
