#pragma once
// GameObjectWrapper holds a node that may be gone: then nothing happens. All else is done with the node itself.

#include "engine/core/Log.h"

class GameObjectWrapper {
 public:
  explicit GameObjectWrapper(Ref<Node> node) : node_(node) {
    if (!node) Log::Error("GameObjectWrapper: gameObject is null");
  }
  Ref<Node> GameObject() const { return node_; }

  void SetActive(bool active) const {
    if (node_) node_->SetActive(active);
  }
  // Stays where it is in the world, or goes to the parent's place and keeps its scale alone.
  void SetParent(Ref<Node> parent, bool worldPositionStays) const {
    if (!node_) return;
    node_->SetParent(parent.get(), worldPositionStays ? Node::KeepWorld : Node::KeepLocal);
    if (worldPositionStays) return;
    node_->SetLocalPosition({});
    node_->SetLocalRotation({});
  }
  void SetScale(float scale) const {
    if (node_ && scale > 0) node_->SetLocalScale(scale);
  }
  // Nothing happens for a scale that is not above 0 along every axis, its own or in the world its parent's.
  enum Space { Local, World };
  void SetScale(const Vec3& scale, Space relativeTo) const;
  // Both turn it about the world's upward axis.
  void SetRotationH(const Vec3& direction) const;
  void SetAngleH(float degrees) const;

 protected:
  Ref<Node> node_;
};
