/*
 * Enters the library's component types and windows in the tables from which templates and the
 * window manager look them up. The types are listed by hand, so a new component has to be added to
 * a list here, while the windows come from IdleWindows and need no change.
 */
#include "library/Register.h"

#include "engine/scene/Template.h"
#include "library/assets/LoadVideoClip.h"
#include "library/lists/ListView.h"
#include "library/lists/ReuseScrollView.h"
#include "library/lists/ScrollRectTable.h"
#include "library/lists/UIKitTableView.h"
#include "library/scene/Followers.h"
#include "library/scene/ScreenAdapters.h"
#include "library/wheels/Pages.h"
#include "library/widgets/Display.h"
#include "library/widgets/Touch.h"
#include "library/windows/IdleWindows.h"
#include "ui/elements/UIElement.h"

namespace {
// The fold calls Register once for each type, from left to right.
template <class... T> void RegisterComponents() { (Components::Register<T>(), ...); }
}  // namespace

// The using directive only shortens the scroll view names; types of other namespaces are still
// written in full.
void RegisterLibrary() {
  using namespace Framework::UI::ScrollView;
  RegisterComponents<OptimizeScrollView, ListView, CircleListView, ReuseScrollView, ReuseItemBase, ScrollRectTable,
                     UIKit::UITableView, UIKit::UITableViewCell>();
  RegisterComponents<UIPageable, LRGameObjectLogic, Framework::UI::TimelineDirector>();
  RegisterComponents<KeepScale, UIRenderVisible, UIReuseable, CircleText, ParticalOrderInLayer, AnimCurvePlayer,
                     UIDataCtrl, CKEmptyButton, CKScrollView, ButtonLongPress>();
  RegisterComponents<CheckRayCast, DistanceWatcher, PositionFollower, SpineSkinSwitcher, iPadAdapter,
                     UITransformScaleAdapter, LoadVideoClip>();
  for (auto& [path, info] : IdleWindows()) UIManager::Instance().AddWindowMeta(path, info);
}
