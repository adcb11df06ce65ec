#pragma once
// HeadIconNode shows somebody's avatar in its frame. The player's own follows their choice by itself.
//   HeadIconNode::BuildHeadIconNode(row->Find("Head"), rival.avatar);

#include "economy/HeadIconUtils.h"
#include "engine/ui/Image.h"
#include "framework/events/EventDispatcher.h"
#include "ui/View.h"

class HeadIconNode : public View {
 public:
  static HeadIconNode* GetHeadIconNode(const AvatarViewState& avatar, Vec2 size);
  static HeadIconNode* GetMyHeadIconNode(Vec2 size) { return GetHeadIconNode(HeadIconUtils::GetMyViewState(), size); }
  // In place of what `root` has shown, and in its size.
  static HeadIconNode* BuildHeadIconNode(Ref<Node> root, const AvatarViewState& avatar);
  static HeadIconNode* BuildMyHeadIconNode(Ref<Node> root) {
    return BuildHeadIconNode(root, HeadIconUtils::GetMyViewState());
  }

  const AvatarViewState& ViewState() const { return state_; }
  void SetAvatarViewState(AvatarViewState avatar);
  void SetSize(Vec2 size);  // by scaling

 private:
  Part<Image> icon{this, "HeadIcon"};
  Part<Image> frame{this, "HeadIconFrame"};

  void PrivateAwake() override;
  void OnUpdateHead(const BaseEvent& event);

  AvatarViewState state_;
};
