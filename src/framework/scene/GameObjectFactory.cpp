/*
 * Creates nodes below a shared root, which is made anew if it was destroyed, and clones nodes with
 * their world placement.
 */
#include "framework/scene/GameObjectFactory.h"

#include "engine/scene/Engine.h"

Ref<Node> GameObjectFactory::GetDefaultRoot() {
  static Ref<Node> root;
  if (!root) {
    root = Node::Create("GameObjectFactoryRoot");
    root->KeepAcrossScenes();
  }
  return root;
}

Ref<Node> GameObjectFactory::Create(bool keepAcrossScenes) {
  auto* node = Node::Create("GameObject", GetDefaultRoot().get());
  if (keepAcrossScenes) node->KeepAcrossScenes();
  return node;
}

Ref<Node> GameObjectFactory::Clone(Ref<Node> original, Ref<Node> parent) {
  if (!original) return nullptr;
  if (!parent) parent = original->Parent();
  Ref<Node> copy;
  Guarded("clone", [&] {
    copy = original->ClonePrototype();  // it wakes in its place
    auto world = original->World();
    // A mirrored basis is no rotation. For a scale of (-1, 1, 1) the product is -1: `right` is
    // flipped to give a proper rotation, and the x scale takes the minus sign.
    const float mirror = Dot(Cross(world.right, world.up), world.forward) < 0 ? -1 : 1;
    world.right = world.right * mirror;
    copy->SetLocalScale({world.right.Length() * mirror, world.up.Length(), world.forward.Length()});
    copy->SetLocalRotation(Quat::FromAxes(world));
    copy->SetLocalPosition(world.origin);
    // The local values above are world values, so the parent comes last and KeepWorld preserves
    // them.
    copy->SetParent(parent.get(), Node::KeepWorld);
  });
  return copy;
}

void GameObjectFactory::Destroy(Ref<Node> node) {
  if (node) node->Destroy();
}
