/*
 * Connects decoration to the rest of the app: it registers components and windows, then hangs
 * handlers on the hooks of scenes, UI, orders and net. The handlers look up their managers only
 * when a hook is called, so registration itself brings up no village. Tables are read under
 * onLoadTables, the village comes up in preload, and rewards for passed days are handed out on
 * arrival at home.
 */
#include "decoration/Register.h"

#include "app/SceneHooks.h"
#include "decoration/DaysManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/map/DynamicMapManager.h"
#include "decoration/views/MainDecorationController.h"
#include "decoration/views/SmallWindows.h"
#include "decoration/views/UIPopupTaskController.h"
#include "decoration/world/DecoSceneRoot.h"
#include "decoration/world/IsometricObject.h"
#include "decoration/world/NodeBubbleManager.h"
#include "decoration/world/NodeBubbles.h"
#include "economy/rewards/RewardWindows.h"
#include "engine/scene/Template.h"
#include "net/NetHooks.h"
#include "orders/OrderHooks.h"
#include "ui/UIHooks.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

auto& Deco() { return DecoManager::Instance(); }

void RegisterViews() {
  Components::Register<IsometricObject>();
  Components::Register<IsometricMoving>();
  Components::Register<CircleMove>();
  Components::Register<SuggestBubbleController>();
  Components::Register<LockBubbleController>();
  Components::Register<MainDecorationController>();
  Components::Register<DecoBuyNodeView>();
  Components::Register<DecoLockNodeView>();
  Components::Register<DecoChoseNodeView>();
  Components::Register<NodePriceButton>();
  Components::Register<DayStrip>();
  UIWindows::Register<UIPopupTaskController>();
  UIWindows::Register<UIPopupTaskHelpController>();
  UIWindows::Register<UIPopupTaskNewDayController>();
  UIWindows::Register<UIDecorationPreviewController>();
  UIWindows::Register<CloseRoomViewController>();
  // areaId is captured by value, since a sample is opened after this loop has ended; the area
  // itself is looked up only then.
  for (int areaId : {101, 102, 103})
    WindowSamples::Instance().Add(UINameConst::UIPopupTaskHelp, [areaId] {
      UIManager::Instance().OpenWindow(UINameConst::UIPopupTaskHelp, {Ref(Deco().FindArea(areaId))});
    });
}

Task<> BringUpVillage() {
  Deco().BringUp();
  // A frame passes between bringing up the world and loading what the camera sees. LoadView
  // returns at once while the map manager has no camera.
  co_await NextFrame();
  co_await DynamicMapManager::Instance().LoadView();
}

void CreditPassedDays() {
  if (!Deco().CurrentWorld()) return;
  const auto paid = DaysManager::Instance().HaveRetrieveReward(Deco().GetOwnedNodeNum());
  if (paid.empty()) return;
  // The popup keeps its own copy of the rewards, because paid ends with this function while the
  // window may open later.
  AutoPopUIManager::Instance().PopCustomUI([paid] { UIPopupRewardItemController::Show(paid); },
                                           {UINameConst::UIPopupRewardItem});
}

}  // namespace

// Call it once: each += and push_back adds to what is there, so a second call would double the
// handlers.
void RegisterDecoration() {
  RegisterViews();

  auto& scenes = SceneHooks::Instance();
  scenes.onLoadTables += [] { DecorationConfigManager::Instance().InitConfig(); };
  scenes.loading.atlases.push_back("WorldAtlas");
  scenes.loading.preload += &BringUpVillage;
  scenes.onArriveHome += &CreditPassedDays;
  scenes.onBackLogin += [] { Deco().CleanAll(); };
  scenes.world.IsWorldReady = [] { return Deco().IsWorldReady(); };
  scenes.world.SetActive = [](bool isActive) { Deco().SetOnScreen(isActive); };
  scenes.world.Update = [] { Deco().Update(); };
  scenes.world.HideControls = [] { NodeBubbleManager::Instance().SetBubbleActive(false); };
  UIHooks::Instance().onFullView += [](bool covered) { DecoSceneRoot::Instance().mSceneCamera->SetEnabled(!covered); };
  OrderHooks::Instance().canBuild = [] { return Deco().CanBuyOrGet(); };
  NetHooks::Instance().game.TotalNodeNum = [] { return DaysManager::Instance().TotalNodeNum(); };
}
