/*
 * Keeps bubbles over their targets on the decoration map and turns taps on them into node
 * selections. Binding a node stores it, names the bubble and places it at once; from then on
 * LateUpdate follows whatever Target() gives, for a NodeBubble the node's icon tip. The click
 * handler tests node_ before it calls OnBtnSelectNode, so the overrides of that method may use the
 * bound node without a test.
 */
#include "decoration/NodeBubbles.h"

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecoSceneRoot.h"
#include "decoration/PinchMapComponent.h"
#include "engine/Screen.h"
#include "framework/CommonUtils.h"

namespace {
constexpr float kUsualScale = 0.75f, kZoomScale = 0.05f;
}

void FollowTargetBase::FollowTarget(Ref<Node> target) {
  target_ = target;
  FollowTargetBase::LateUpdate();
}

void FollowTargetBase::LateUpdate() {
  auto* world = DecoManager::Instance().CurrentWorld();
  auto* map = world ? world->PinchMap() : nullptr;
  auto* target = Target();
  if (!map || !target) return;
  // World units for one layout unit: with halfHeight 5 and a layout 1000 high it is 0.01, and at a
  // relative camera scale of 1 the bubble's scale becomes (0.75 + 0.05) * 0.01 = 0.008.
  const float unit = 2 * DecoSceneRoot::Instance().mSceneCamera->halfHeight / Screen::LayoutSize().y;
  const float scale = (kUsualScale + kZoomScale * map->GetRelativeCameraScale()) * unit;
  const Vec3 place = Vec2(target->Position());
  if (GetNode()->LocalScale().x != scale) GetNode()->SetLocalScale(scale);
  if (GetNode()->Position() != place) GetNode()->SetPosition(place);
}

// --- Bubbles ---

void NodeBubble::BindNode(DecoNode& node) {
  node_ = &node;
  GetNode()->SetName(Format("Bubble{0}", {node.Id()}));
  LateUpdate();
}

DecoNode* NodeBubble::BoundNode() const { return node_.get(); }

void NodeBubble::PrivateAwake() {
  button_->onClick += {this, [this] {
                         if (!node_ || !SceneFsm::Instance().IsInSceneHome()) return;
                         AudioManager::Instance().PlaySound("sfx_button_m");
                         OnBtnSelectNode();
                       }};
}

Node* NodeBubble::Target() const { return node_ ? node_->GetGraphic().IconTipTransform() : nullptr; }
void NodeBubble::OnBtnSelectNode() { DecoManager::Instance().SelectNode(*node_); }

void SuggestBubbleController::BindNode(DecoNode& node) {
  NodeBubble::BindNode(node);
  if (node.Config().CostId > 0) icon_->SetSprite(UserData::GetResourceIcon(node.Config().CostId, UserData::Big));
}

void SuggestBubbleController::OnBtnSelectNode() {
  // A node without a CostId above 0 can be selected from here only once it is owned.
  if (BoundNode()->Config().CostId > 0 || BoundNode()->IsOwned()) NodeBubble::OnBtnSelectNode();
}

Task<> LockBubbleController::PlayUnLockAnim() { return CommonUtils::PlayAnimationAsync(animator_, "appear"); }

void ComingSoonTipComponent::PrivateAwake() {
  button_->onClick += {this, [this] { tips_->Play("appear"); }};
}
