#pragma once
// Scene keeps what the frame loop visits: the top nodes, and the components that have something to do each frame.
// Only the engine's own files include this.

#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class Scene {
 public:
  static Scene& Get();

  void Update();
  void LateUpdate();
  void FixedUpdate();
  void RemoveDestroyed();

  // Visits every living component; nodes that the visits add are left out.
  template <class F> void Each(F visit);

  std::vector<Node*> roots;
  std::vector<Node*> destroyed;                 // nodes to free at the end of the frame
  std::vector<Component*> destroyedComponents;  // the same for components that go alone
  std::vector<Component*> starting;
  std::vector<Component*> lists[3];  // Update, LateUpdate, FixedUpdate

  void Enlist(Component* component);

 private:
  void Run(int list, void (Component::*callback)(), std::string_view place);
};

// NodeTree does what reaches through a whole tree of nodes.
struct NodeTree {
  static void Enter(Node* node);  // a new tree joins the scene: components wake, then show
  static void Awaken(Node* node);
  static void RefreshActivity(Node* node, bool parentActive);
  static void Show(Component* component);
  static void Hide(Component* component);
  static void MarkDestroyed(Node* node);
  static void Free(Node* node);
  static Node* Copy(const Node* from, Node* parent);
};

}  // namespace engine
