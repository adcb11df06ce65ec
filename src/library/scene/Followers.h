#pragma once
// Small components that scenes hang on their nodes.

#include "engine/animation/Skeleton.h"
#include "engine/scene/Input.h"

// Stays where another node is.
class PositionFollower : public Component {
 public:
  Ref<Node> reference;
  FIELDS(PositionFollower, reference)

 protected:
  void Update() override {
    if (reference) GetNode()->SetPosition(reference->Position());
  }
};

// Hides its node when another one comes near, or is gone.
class DistanceWatcher : public Component {
 public:
  Ref<Node> reference;
  FIELDS(DistanceWatcher, reference)

 protected:
  void Update() override {
    const auto way = reference ? reference->Position() - GetNode()->Position() : Vec3();
    if (Dot(way, way) < 2) GetNode()->SetActive(false);
  }
};

// Hands on the clicks on its node.
class CheckRayCast : public Component, public PointerListener {
 public:
  Callback<void()> OnClickAction;
  bool OnPointer(PointerEvent& event) override {
    if (event.kind != PointerEvent::Click) return false;
    OnClickAction();
    return true;
  }
};

// Dresses a figure in several skins at once whenever it is shown.
class SpineSkinSwitcher : public Component {
 public:
  Ref<Skeleton> skeletonGraphic;
  std::vector<std::string> skinsToCombine;
  FIELDS(SpineSkinSwitcher, skeletonGraphic, skinsToCombine)

 protected:
  void OnEnable() override;
};
