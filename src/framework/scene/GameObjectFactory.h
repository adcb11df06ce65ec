#pragma once
// GameObjectFactory makes the framework's own scene objects, all below one node that outlives scenes. It logs errors
// and answers none.

class GameObjectFactory {
 public:
  static Ref<Node> GetDefaultRoot();
  static Ref<Node> Create(bool keepAcrossScenes);
  // A copy at the original's own place, below the parent or else beside the original.
  static Ref<Node> Clone(Ref<Node> original, Ref<Node> parent = nullptr);
  static void Destroy(Ref<Node> node);
};
