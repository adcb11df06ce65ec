#pragma once
// GameObjectVisitor searches everything below a node, depth first: a child, all below it, then the next child.

namespace GameObjectVisitor {

using Condition = Callback<bool(Node*)>;

void VisitChildren(Ref<Node> node, const Callback<void(Node*)>& visit);
Ref<Node> FindChildInCondition(Ref<Node> node, const Condition& condition);  // the first that fulfils it
void FindChildrenInCondition(Ref<Node> node, std::vector<Ref<Node>>& found, const Condition& condition);  // appends all

inline Ref<Node> FindChild(Ref<Node> node, std::string_view name) { return node ? node->FindDeep(name) : nullptr; }
inline void FindChildren(Ref<Node> node, std::string_view name, std::vector<Ref<Node>>& found) {
  FindChildrenInCondition(node, found, [name](Node* child) { return child->Name() == name; });
}
inline void RemoveAllChildren(Ref<Node> node) {
  if (node) node->DestroyChildren();
}
template <class T> Ref<T> FindComponentInChildren(Ref<Node> node) {
  if (node)
    for (auto* child : node->Children())
      if (auto found = child->GetBelow<T>()) return found;
  return nullptr;
}

}  // namespace GameObjectVisitor

namespace TransformExtension {

// Keeps the place in the world, or resets to the parent's.
void ChangeParent(Ref<Node> node, Ref<Node> parent, bool resetMat = false);
void Reset(Ref<Node> node);
int GetActiveChildCount(Ref<Node> node);

}  // namespace TransformExtension
