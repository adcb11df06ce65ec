#pragma once
// The signs that float over the map. Each stands on a place of the world and keeps its size on the screen, but for a
// little that tells the zoom.

#include "engine/animation/Animator.h"
#include "engine/ui/Controls.h"
#include "ui/View.h"

class DecoNode;

class FollowTargetBase : public View {
 public:
  void FollowTarget(Ref<Node> target);

 protected:
  void LateUpdate() override;
  virtual Node* Target() const { return target_.get(); }

 private:
  Ref<Node> target_;
};

// A tap on it leads to its building point.
class NodeBubble : public FollowTargetBase {
 public:
  virtual void BindNode(DecoNode& node);

 protected:
  void PrivateAwake() override;
  Node* Target() const override;

  Part<Button> button{this, ""};

 private:
  Ref<DecoNode> node_;
};

// Here the player can build: for a price, for a video, or by choosing the design of what is paid for.
class SuggestBubbleController : public NodeBubble {
 public:
  void BindNode(DecoNode& node) override;

 private:
  Part<Image> icon{this, "Root/Icon"};
};

// Over the next area to open.
class LockBubbleController : public NodeBubble {
 public:
  Task<> PlayUnLockAnim();

 private:
  Part<Animator> animator{this, "Root"};
};

// At the end of a world that is finished.
class ComingSoonTipComponent : public FollowTargetBase {
  Part<Button> button{this, ""};
  Part<Animator> tips{this, "Tips"};
  void PrivateAwake() override;
};
