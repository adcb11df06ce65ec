/*
 * Moves one node between its template place, the player's hand and a point of the level. The
 * constructor records parent, local pose and layer orders. Detach keeps the world pose under the
 * old parent, so GoBack has to come after it to put the node back in its first place.
 */
#include "minigame/handgames/steps/Tool.h"

Tool::Tool(Node& node)
    : node_(&node),
      grip_(node.Find("collision")),
      home_(node.Parent()),
      position_(node.LocalPosition()),
      rotation_(node.LocalRotation()) {
  if (!grip_) grip_ = node_;
  // SetLayers adds to these recorded orders, not to the current ones, so raising twice still gives
  // 100 above and not 200.
  for (auto* graphic : node.AllBelow<Graphic>()) orders_.emplace_back(graphic, graphic->order);
}

void Tool::Show() {
  node_->SetActive(true);
  Raise();
}

void Tool::MoveGripTo(Vec2 world) { node_->SetPosition(node_->Position() + Vec3(world - Vec2(Grip()))); }

void Tool::Attach(const Node& level, const MiniGame::AsmrStepNewCfg& step) {
  SetLayers(0);
  const auto point = step.ToolAttachPath.empty() ? nullptr : level.Find(step.ToolAttachPath);
  if (!point) return;
  node_->SetParent(point.get(), Node::KeepWorld);
  node_->SetLocalPosition({});
  if (step.ToolResetRotation) node_->SetLocalRotation({});
  if (step.ToolResetScale) node_->SetLocalScale(1);
}

void Tool::Detach() {
  node_->SetParent(home_.get(), Node::KeepWorld);
  node_->SetActive(false);
}

void Tool::GoBack() {
  node_->SetLocalPosition(position_);
  node_->SetLocalRotation(rotation_);
}

void Tool::SetLayers(int above) {
  for (auto& [graphic, order] : orders_) graphic->order = order + above;
}
