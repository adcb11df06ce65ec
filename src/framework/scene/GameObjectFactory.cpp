#include "framework/scene/GameObjectFactory.h"

#include "engine/Engine.h"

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
    const auto& world = original->World();
    copy->SetLocalScale({world.right.Length(), world.up.Length(), world.forward.Length()});
    copy->SetLocalRotation(original->WorldRotation());
    copy->SetLocalPosition(world.origin);
    copy->SetParent(parent.get(), Node::KeepWorld);
  });
  return copy;
}

void GameObjectFactory::Destroy(Ref<Node> node) {
  if (node) node->Destroy();
}
