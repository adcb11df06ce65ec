/*
 * Keeps one list of the bubbles on the map and brings it in line with what IsDue says.
 * SHOW_BUILD_BUBBLE drives it: showing removes the bubbles no longer due, makes those that are
 * missing and switches them on, while hiding only switches them off. The views come from the
 * object pool and go back to it. The list holds plain pointers to points, so a point must be
 * unloaded here before it goes.
 */
#include "decoration/world/NodeBubbleManager.h"

#include "decoration/DecoExtendAreaManager.h"
#include "decoration/DecoManager.h"
#include "decoration/map/GameObjectPool.h"
#include "decoration/world/NodeBubbles.h"
#include "ui/UIRoot.h"
#include "ui/guide/Guide.h"

NodeBubbleManager::NodeBubbleManager() {
  EventDispatcher::Instance().AddEventListener(EventEnum::SHOW_BUILD_BUBBLE, {this, &NodeBubbleManager::OnShowBubble});
}

template <class Test> void NodeBubbleManager::UnloadIf(Test test) {
  std::erase_if(bubbles_, [&](const Entry& bubble) {
    // An entry whose view is gone is dropped before the test sees it; there is nothing left to
    // recycle.
    if (!bubble.view) return true;
    if (!test(bubble)) return false;
    GameObjectPoolManager::Instance().RecycleGameObject(bubble.view->GetNode());
    return true;
  });
}

void NodeBubbleManager::OnLoadBubble(DecoNode& node) {
  // Can be called again for the same point: a bubble that already stands is left alone.
  for (auto type : {Normal, Lock})
    if (IsDue(type, node) && !GetBubble(type, node)) Create(type, node);
}

void NodeBubbleManager::UnLoadBubble(const DecoNode& node) {
  // Otherwise the pointer would outlive its point and be compared with later ones.
  if (keptLock_ == &node) keptLock_ = nullptr;
  UnloadIf([&](const Entry& bubble) { return bubble.node == &node; });
}

void NodeBubbleManager::UnLoadBubble() {
  keptLock_ = nullptr;
  // Back to the starting state, so that bubbles made afterwards aren't born hidden.
  isActive_ = true;
  UnloadIf([](const Entry&) { return true; });
}

NodeBubble* NodeBubbleManager::GetBubble(BubbleType type, const DecoNode& node) const {
  for (auto& bubble : bubbles_)
    if (bubble.type == type && bubble.node == &node) return bubble.view.get();
  return nullptr;
}

void NodeBubbleManager::SetBubbleActive(bool isActive) {
  isActive_ = isActive;
  Refresh();
}

void NodeBubbleManager::KeepLockInSight(DecoNode& node) {
  // Set first, because IsDue grants the lock to a kept point even if it isn't the first of the
  // next area. Refresh then shows it although the others may be hidden.
  keptLock_ = &node;
  OnLoadBubble(node);
  Refresh();
}

void NodeBubbleManager::OnShowBubble(const BaseEvent& event) {
  if (event.datas.empty()) return;
  const bool isShow = event.datas.Get<bool>(0);
  if (auto* world = DecoManager::Instance().CurrentWorld(); world && isShow) {
    // Cleared before the test, so a lock that stood only because it was kept goes now. Without a
    // current world the list stays as it is and only the visibility changes.
    keptLock_ = nullptr;
    UnloadIf([&](const Entry& bubble) { return !IsDue(bubble.type, *bubble.node); });
    for (auto& area : world->AreaList())
      for (auto* node : area->Points()) OnLoadBubble(*node);
  }
  SetBubbleActive(isShow);
}

// A hidden area, or a point without a node in the scene, gets neither kind. A normal bubble also
// waits until the area's resources are ready, so OnLoadBubble has to be called again once they
// are.
bool NodeBubbleManager::IsDue(BubbleType type, const DecoNode& node) const {
  auto& area = node.Area();
  if (area.Config().HideAreaInDeco || !node.GetGraphic().GetNode()) return false;
  if (type == Lock)
    return &node == keptLock_ || (&node == area.FirstNode() && &area == DecoManager::Instance().GetLockArea());
  return area.IsUnlock() && node.SuggestTest() && area.GetGraphic().IsResReady() &&
         DecoExtendAreaManager::Instance().CanShowArea(area.Id());
}

void NodeBubbleManager::Create(BubbleType type, DecoNode& node) {
  // An owned point takes the plain bubble even without a cost. With CostId 0 and not owned, the
  // path ends in _RV; a lock ends in Lock whatever the cost.
  const bool isPaidByVideo = node.Config().CostId <= 0 && !node.IsOwned();
  std::string path = "Prefabs/Home/UIWorldMainBubble";
  if (type == Lock)
    path += "Lock";
  else if (isPaidByVideo)
    path += "_RV";
  const auto sign = GameObjectPoolManager::Instance().SpawnGameObject(path);
  if (!sign) return;
  // Given its parent before BindNode, which already sets its position and scale.
  sign->SetParent(UIRoot::Instance().WorldUI(), Node::Reset);
  const auto view = sign->Get<NodeBubble>();
  view->BindNode(node);
  bubbles_.push_back({type, &node, view});
  // The new entry must be in the list by now, for Refresh gives it its visibility and, if it is
  // the suggested one, makes it the tutorial's target.
  Refresh();
}

// The tutorial points at the bubble of the suggested point.
void NodeBubbleManager::Refresh() {
  for (auto& [type, node, view] : bubbles_) {
    if (!view) continue;
    // While the rest are hidden, only the lock of the kept point stays on; a normal bubble of that
    // same point doesn't.
    view->GetNode()->SetActive(isActive_ || (type == Lock && node == keptLock_));
    if (type == Normal && node == node->World().GetSuggestNode())
      Tutorial().RegisterTarget(GuideTargetType::TouchBubble, view->GetNode(), {.topLayers = {view->GetNode()}});
  }
}
