/*
 * Places each sign over its target in every late update and sizes it by the camera's view, so it
 * neither drifts nor swells when the map is zoomed. BindNode ties a bubble to its building point
 * and places it at once; from then on Target follows that point's icon place. What a tap does is
 * set up by each kind of sign: select the point, offer a video or play an animation.
 */
#include "decoration/world/NodeBubbles.h"

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "config/ad/ADConstDefine.h"
#include "decoration/DecoManager.h"
#include "decoration/world/DecoSceneRoot.h"
#include "decoration/world/PinchMapComponent.h"
#include "economy/AdHooks.h"
#include "engine/draw/Screen.h"
#include "framework/helpers/CommonUtils.h"
#include "orders/BaseOrderManager.h"

namespace {
// The scale before the view's size is counted in. With the relative zoom at -1, 0 and 1 it is
// 0.70, 0.75 and 0.80.
constexpr float kUsualScale = 0.75f, kZoomScale = 0.05f;
}

void FollowTargetBase::FollowTarget(Ref<Node> target) {
  target_ = target;
  // Places the sign now, not a frame late. Named with its class, the call skips overrides in
  // derived classes.
  FollowTargetBase::LateUpdate();
}

void FollowTargetBase::LateUpdate() {
  auto* world = DecoManager::Instance().CurrentWorld();
  auto* map = world ? world->PinchMap() : nullptr;
  auto* target = Target();
  // Without a map or target the sign keeps its last place and size.
  if (!map || !target) return;
  // Grows with the camera's view: twice the halfHeight gives twice the scale in the world, and so
  // the same size on the screen.
  const float unit = 2 * DecoSceneRoot::Instance().mSceneCamera->halfHeight * Screen::kUnits / Screen::LayoutSize().y;
  const float scale = (kUsualScale + kZoomScale * map->GetRelativeCameraScale()) * unit;
  // Passing through Vec2 drops the target's depth.
  const Vec3 place = Vec2(target->Position());
  // Written only on a change, so a resting camera doesn't touch the node every frame.
  if (GetNode()->LocalScale().x != scale) GetNode()->SetLocalScale(scale);
  if ((GetNode()->Position() - place).Length() > 1e-4f) GetNode()->SetPosition(place);
}

// --- Bubbles ---

void NodeBubble::BindNode(DecoNode& node) {
  // Set before LateUpdate, which asks Target for the place of this point. A sign from the pool
  // gets its name and label anew here.
  node_ = &node;
  GetNode()->SetName(Format("Bubble{0}", {node.Id()}));
  if (const auto label = Find("Root/MessageGroup")) {
    label->SetActive(BaseOrderManager::Instance().IsOpenDebugModule);
    label->Find("MessageText")->Get<Text>()->SetText(node.Id());
  }
  LateUpdate();
}

void NodeBubble::PrivateAwake() {
  Bind(button, [this] {
    // The point is read at the tap, not when the button is bound, so one binding serves whichever
    // point the sign carries later.
    if (node_ && SceneFsm::Instance().IsInSceneHome()) DecoManager::Instance().SelectNode(*node_);
  });
}

Node* NodeBubble::Target() const { return node_ ? node_->GetGraphic().IconTipTransform() : nullptr; }

void SuggestBubbleController::BindNode(DecoNode& node) {
  NodeBubble::BindNode(node);
  // The cases exclude each other in this order: an owned point shows the decoration icon, one with
  // a price the icon of its currency, and only what is left gets the video button.
  if (node.IsOwned()) return icon->SetSprite("HomeAtlas/Decoration");
  if (node.Config().CostId > 0) return icon->SetSprite(UserData::GetResourceIcon(node.Config().CostId, UserData::Big));
  const Callback<void(bool)> onResult(&node, [&node](bool watched) {
    // A video that wasn't watched to its reward leaves the point as it was.
    if (watched) DecoManager::Instance().SelectNodeByRv(node);
  });
  RewardedButton::Create(button, {.placement = std::string(ADConstDefine::RV_DECORATION),
                                  .style = RewardedButton::DisableAndGray,
                                  .onResult = onResult});
}

Task<> LockBubbleController::PlayUnLockAnim() { return CommonUtils::PlayAnimationAsync(animator, "appear"); }

void ComingSoonTipComponent::PrivateAwake() {
  Bind(button, [this] { tips->Play("appear"); });
}
