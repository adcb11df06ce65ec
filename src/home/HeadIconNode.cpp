/*
 * Builds avatar views from a template and fills in their icon and frame. Each view keeps the state
 * it shows; on UPDATE_HEAD, a view of the player's own avatar takes the new state from the event,
 * and the others ignore it.
 */
#include "home/HeadIconNode.h"

#include "framework/helpers/CommonUtils.h"

HeadIconNode* HeadIconNode::GetHeadIconNode(const AvatarViewState& avatar, Vec2 size) {
  const auto prefab = LoadAsset<NodeTemplate>("Common/HeadIconNode");
  if (!prefab) return nullptr;
  auto* view = prefab->Create()->Add<HeadIconNode>();
  view->SetSize(size);
  view->SetAvatarViewState(avatar);
  return view;
}

HeadIconNode* HeadIconNode::BuildHeadIconNode(Ref<Node> root, const AvatarViewState& avatar) {
  // The old children go first, as the new view becomes a child too. If the template can't be
  // loaded, root stays empty and the result is null.
  CommonUtils::ClearChildGameObject(root);
  if (const auto image = root->Get<Image>()) image->SetEnabled(false);
  auto* view = GetHeadIconNode(avatar, root->Size());
  if (view) view->GetNode()->SetParent(root.get());
  return view;
}

void HeadIconNode::SetAvatarViewState(AvatarViewState avatar) {
  state_ = std::move(avatar);
  icon->SetSprite(HeadIconUtils::GetHeadIcon(state_));
  frame->SetSprite(HeadIconUtils::GetHeadIconFrame(state_));
}

void HeadIconNode::SetSize(Vec2 size) {
  const auto own = GetNode()->Size();
  // The node keeps its own size: 50 wanted of 100 gives a scale of 0.5.
  GetNode()->SetLocalScale({size.x / own.x, size.y / own.y, 1});
}

void HeadIconNode::PrivateAwake() {
  EventDispatcher::Instance().AddEventListener(EventEnum::UPDATE_HEAD, {this, &HeadIconNode::OnUpdateHead});
}

void HeadIconNode::OnUpdateHead(const BaseEvent& event) {
  if (state_.IsMe) SetAvatarViewState(event.datas.Get<AvatarViewState>(0));
}
