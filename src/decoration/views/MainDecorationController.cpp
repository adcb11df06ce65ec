/*
 * Opens and closes the panels for building points and moves the home screen out of their way and
 * back. Events lead in: SHOW_NODE_BUY opens the buy or the lock panel, SELECT_NODE the choice, and
 * HIDE_NODE_BUY closes them all. The ways out meet in ClosePanels, which starts BringHomeBack as
 * homecoming_. Whatever opens a panel must stop homecoming_ first, or the home screen would slide
 * in over it. UIStatus tells other code whether a panel is open.
 */
#include "decoration/views/MainDecorationController.h"

#include "app/SceneFsm.h"
#include "app/audio/AudioManager.h"
#include "decoration/DecoExtendAreaManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecoSounds.h"
#include "decoration/DecorationHooks.h"
#include "decoration/world/NodeBubbleManager.h"
#include "decoration/world/PinchMapComponent.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr AnimKey kHomeGroups[] = {AnimKey::Main_Group, AnimKey::Main_ResBar, AnimKey::Main_Bottom};
constexpr float kPreviewCameraSize = 30;

auto& Deco() { return DecoManager::Instance(); }
auto& Groups() { return AnimControlManager::Instance(); }
auto& Events() { return EventDispatcher::Instance(); }

DecoNode* SelectedNode() { return Deco().CurrentWorld() ? Deco().CurrentWorld()->SelectedNode : nullptr; }
void ShowBubbles(bool isShow) { Events().DispatchEventImmediately(EventEnum::SHOW_BUILD_BUBBLE, {isShow}); }

Task<> TellAfter(Signal arrived) {
  // The listeners hear of the move when the camera has arrived, not when it sets out.
  co_await arrived;
  DecorationHooks::Instance().onCameraMoved();
}

}  // namespace

void MainDecorationController::PrivateAwake() {
  for (auto& button : {Ref<Button>(fullClose), Ref<Button>(closeBuy), Ref<Button>(closeLock)})
    Bind(button, &MainDecorationController::OnClose);
  Events().AddEventListener(EventEnum::SHOW_NODE_BUY, {this, &MainDecorationController::OnShowNodeBuy});
  Events().AddEventListener(EventEnum::SELECT_NODE, {this, &MainDecorationController::OnSelectNode});
  Events().AddEventListener(EventEnum::NODE_PREVIEW, {this, &MainDecorationController::OnNodePreView});
  Events().AddEventListener(EventEnum::NODE_PREVIEW_END, {this, [this] { Run(EndPreview()); }});
  Events().AddEventListener(EventEnum::HIDE_NODE_BUY, {this, &MainDecorationController::OnHideNodeBuy});
  Events().AddEventListener(EventEnum::FocusOnSuggestNode, {this, &MainDecorationController::OnFocusOnSuggestNode});
  Events().AddEventListener(EventEnum::SHOW_OR_HIDE_LONG_PRESS_ARROW,
                            {this, &MainDecorationController::OnLongPressArrowEvent});
}

void MainDecorationController::Start() {
  Groups().InitAnimControl(AnimKey::Der_BuyNode, buy->GetNode(), false, 0.35f);
  Groups().InitAnimControl(AnimKey::Der_Lockode, lock->GetNode(), false, 0.35f);
  Groups().InitAnimControl(AnimKey::Der_Select, choice->GetNode(), false, 0.3f);
  // The groups must have been set up by now, as this moves all three of them. It is done at once,
  // so no panel is seen sliding out at the start.
  HidePanels(true);
  if (!SceneHooks::Instance().plot.InPlotScene()) ShowBubbles(true);  // a chapter may have begun with the visit
}

void MainDecorationController::OnDestroy() { Deco().UIStatus = DecoUIStatus::Hide; }

void MainDecorationController::OnShowNodeBuy() {
  auto* node = SelectedNode();
  // The event carries no node, so the world's selected node is used, and without one nothing
  // opens.
  if (!node || !SceneFsm::Instance().IsInSceneHome()) return;
  const bool isLocked = !node->Area().IsUnlock();
  // An open point that costs nothing needs no buy panel. A locked one gets its panel even when it
  // is free.
  if (!isLocked && node->Config().CostId <= 0) return ClosePanels();

  homecoming_.Stop();
  Deco().UIStatus = DecoUIStatus::Decoration;
  fullClose->GetNode()->SetActive(true);
  Groups().AnimShow(AnimKey::Main_Group, false);
  Groups().AnimShow(AnimKey::Main_Bottom, false);
  (isLocked ? lock->GetNode() : buy->GetNode())->SetActive(true);
  // The panel was switched on just before, because HidePanels leaves a hidden one inactive.
  Groups().AnimShow(isLocked ? AnimKey::Der_Lockode : AnimKey::Der_BuyNode, true);
  if (isLocked) {
    lock->SetNodeData(*node);
    NodeBubbleManager::Instance().KeepLockInSight(*node);
  } else {
    buy->SetNodeData(*node);
    node->GetGraphic().OnTap();  // shows which of the ruins is meant
  }
  ShowBubbles(false);
}

void MainDecorationController::OnSelectNode(const BaseEvent& event) {
  auto* node = SelectedNode();
  // The second value says whether the camera stays where it is, so an event without it is ignored.
  if (event.datas.size() < 2 || !node) return;
  AudioManager::Instance().PlaySound(DecoSounds::kOpenChoice);
  MakeRoomForChoice();
  Run(SlideInChoice());
  // A held finger may have found it at the screen's edge, where the panel would cover it.
  if (auto& camera = node->World().Camera(); !event.datas.Get<bool>(1))
    camera.LookAtSuggestNodeBySpeed(*node, camera.Scale());

  // Data comes last on purpose: with nothing to choose, SetData confirms at once, and PlayBuilding
  // then hides the panel that was just shown. A slot above 0 means that areas share this place,
  // and their versions are offered in place of designs.
  if (const int slot = node->Area().Config().ShowArea; slot > 0)
    choice->SetData(node->Area(), DecoExtendAreaManager::Instance().GetExtendAreas(slot));
  else
    choice->SetData(*node);
}

void MainDecorationController::OnNodePreView(const BaseEvent& event) {
  const auto itemIds = event.datas.Get<std::vector<int>>(0);
  // The first id with a node decides where the camera goes, but the whole list is previewed. If 7
  // has no node and 8 has one, the camera goes to 8 and both ids are passed on.
  for (int itemId : itemIds) {
    auto* node = Deco().FindNodeByItem(itemId);
    if (!node) continue;
    Run(Preview(node, itemIds, event.datas.Get<Callback<void()>>(1)));
    return;
  }
}

// More than two values come from the way to the board, which shows its own screen.
void MainDecorationController::OnHideNodeBuy(const BaseEvent& event) {
  // Without a value the id is -1, for a panel that was just closed. PlayBuilding sends the id of
  // its node.
  ClosePanels(event.datas.Get<int>(0, -1), event.datas.Get<bool>(1));
}

void MainDecorationController::OnFocusOnSuggestNode(const BaseEvent& event) {
  if (auto* world = Deco().CurrentWorld())
    Run(TellAfter(world->Camera().LookAtSuggestNodeCurrentCameraSize(1.5f, event.datas.Get<Ref<DecoNode>>(0).get())));
}

void MainDecorationController::OnLongPressArrowEvent(const BaseEvent& event) {
  const bool isShow = event.datas.Get<bool>(0);
  // While a panel is open the arrow can't appear, but a request to hide it still gets through, so
  // it can't be left on the screen.
  if (event.datas.size() != 2 || (isShow && Deco().UIStatus == DecoUIStatus::Decoration)) return;
  DecorationHooks::Instance().map.ShowLongPressArrow(isShow, event.datas.Get<Vec2>(1));
  if (isShow) AudioManager::Instance().PlaySound("sfx_room_item_change");
}

void MainDecorationController::OnClose() {
  // The tutorial can keep a panel open against the close buttons. Closing by event doesn't ask it.
  if (!Tutorial().ShieldDecoClose()) ClosePanels();
}

// Previews end and panels hide in each case, but the home screen comes back only if the player
// stays on it and no plot scene is running. An earlier homecoming is stopped, so that two don't
// run at once.
void MainDecorationController::ClosePanels(int builtNodeId, bool isLeaving) {
  Deco().EndPreviews();
  HidePanels(false);
  homecoming_.Stop();
  if (isLeaving || SceneHooks::Instance().plot.InPlotScene()) return;
  if (SceneFsm::Instance().IsInSceneHome()) homecoming_ = Run(BringHomeBack(builtNodeId));
}

void MainDecorationController::MakeRoomForChoice() {
  // From here to the next ClosePanels the home screen stays away. The full-screen close button
  // goes too, so a tap beside the designs doesn't close them.
  homecoming_.Stop();
  Deco().UIStatus = DecoUIStatus::Decoration;
  fullClose->GetNode()->SetActive(false);
  SceneHooks::Instance().home.HideUI(HomeMove::Slide);
  Groups().AnimShow(AnimKey::Der_BuyNode, false);
  ShowBubbles(false);
}

// Out of sight they are switched off, and cost no frame anything.
void MainDecorationController::HidePanels(bool isImmediately) {
  Deco().UIStatus = DecoUIStatus::Normal;
  fullClose->GetNode()->SetActive(false);
  // Versions of an area that were only tried go back to their stored state here.
  choice->RestLocalData();
  const std::pair<AnimKey, Node*> panels[] = {{AnimKey::Der_Select, choice->GetNode()},
                                              {AnimKey::Der_Lockode, lock->GetNode()},
                                              {AnimKey::Der_BuyNode, buy->GetNode()}};
  for (auto [key, panel] : panels) {
    // Asks again when the slide has ended: a panel that was reopened meanwhile stays switched on.
    // Key and panel are copied, as the loop's variables are gone by then.
    const auto settle = [key = key, panel = panel] { panel->SetActive(Groups().IsShow(key)); };
    Groups().AnimShow(key, false, isImmediately, {panel, settle});
  }
}

Task<> MainDecorationController::SlideInChoice() {
  // Lives as long as the coroutine, so touches are off until the panel has slid in.
  const InputBlock block;
  choice->GetNode()->SetActive(true);
  co_await Groups().AnimShowAsync(AnimKey::Der_Select, true);
}

Task<> MainDecorationController::Preview(Ref<DecoNode> first, std::vector<int> itemIds, Callback<void()> closed) {
  const InputBlock block;
  MakeRoomForChoice();
  auto* map = first->World().PinchMap();
  // The size is a share of the map's original one, and no more than the map allows: with 10 as the
  // original and 25 as the most, 30 is cut to 25 and the scale is 2.5. Without a map it stays 1.
  const float scale = map ? std::min(kPreviewCameraSize, map->MaxCameraSize) / map->OriginCameraSize : 1;
  co_await first->World().Camera().LookAtSuggestNodeBySpeed(*first, scale);
  // The designs appear after the camera has arrived, and the preview window opens over them.
  Deco().OnNodePreView(itemIds);
  UIManager::Instance().OpenWindow(UINameConst::UIDecorationPreview, {closed});
}

Task<> MainDecorationController::EndPreview() {
  // The camera goes back first, and the previewed designs stay until ClosePanels ends them. With
  // no world there is just the closing.
  if (auto* world = Deco().CurrentWorld()) co_await world->Camera().FocusDefaultCameraSize();
  ClosePanels();
}

// A panel that was closed keeps touches off until the home screen has slid in. After a building they are back at once,
// unless the tutorial is to have the first word.
Task<> MainDecorationController::BringHomeBack(int nodeId) {
  // Node ids count as built from 0 up, and -1 means that a panel was merely closed.
  const bool isAfterBuilding = nodeId >= 0;
  const bool isStepOpen = !Tutorial().isFinished(GuideTriggerPosition::TouchBubble) ||
                          !Tutorial().isFinished(GuideTriggerPosition::EnterHome);
  const bool isHomeShown = std::ranges::all_of(kHomeGroups, [](AnimKey key) { return Groups().IsShow(key); });
  std::optional<InputBlock> block;
  // A home screen that is fully shown needs no block. If it is hidden, closing a panel blocks
  // touches, while after a building they are blocked only if one of the two guide steps is still
  // open.
  if (!isHomeShown && (!isAfterBuilding || isStepOpen)) block.emplace();
  // Started before ShowUI and awaited after it, so the bottom bar and the rest slide in together.
  const auto bottom = Run(Groups().AnimShowAsync(AnimKey::Main_Bottom, true));
  SceneHooks::Instance().home.ShowUI(HomeMove::Slide);
  co_await bottom;
  ShowBubbles(true);
  // After a building with an open guide step, the block stays until the coroutine ends, so
  // CheckMainGuide comes before the player's next touch.
  if (!isAfterBuilding) block.reset();
  co_await Seconds(0.5);
  DecorationHooks::Instance().home.CheckMainGuide(nodeId);
  co_await Seconds(0.1);
}
