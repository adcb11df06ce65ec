/*
 * Walks the tree below a node and lets each visit decide whether to go on. The search for one node
 * stops the walk at its first match, while visiting and collecting go through to the end. The
 * public functions here accept a null node and then do nothing or return an empty result.
 */
#include "library/scene/GameObjectVisitor.h"

namespace GameObjectVisitor {

namespace {
// Ends, and tells so, as soon as a visit answers true.
template <class F> bool Walk(const Node* node, F visit) {
  // Goes over a copy of the children, since a visit may add, move or remove some. The child is
  // tested again after its visit, which may have destroyed it, before the walk goes below it.
  for (auto* child : std::vector(node->Children()))
    if (Ref<Node> alive = child; alive && (visit(child) || (alive && Walk(child, visit)))) return true;
  return false;
}
}  // namespace

void VisitChildren(Ref<Node> node, const Callback<void(Node*)>& visit) {
  if (node)
    Walk(node.get(), [&](Node* child) {
      // Answering false keeps the walk going.
      visit(child);
      return false;
    });
}

Ref<Node> FindChildInCondition(Ref<Node> node, const Condition& condition) {
  Ref<Node> found;
  const auto look = [&](Node* child) {
    if (condition(child)) found = child;
    return static_cast<bool>(found);
  };
  if (node) Walk(node.get(), look);
  return found;
}

void FindChildrenInCondition(Ref<Node> node, std::vector<Ref<Node>>& found, const Condition& condition) {
  VisitChildren(node, [&](Node* child) {
    if (condition(child)) found.push_back(child);
  });
}

}  // namespace GameObjectVisitor

namespace TransformExtension {

void ChangeParent(Ref<Node> node, Ref<Node> parent, bool resetMat) {
  if (node) node->SetParent(parent.get(), resetMat ? Node::Reset : Node::KeepWorld);
}

void Reset(Ref<Node> node) {
  if (!node) return;
  node->SetLocalPosition({});
  node->SetLocalRotation({});
  node->SetLocalScale(1);
}

int GetActiveChildCount(Ref<Node> node) {
  if (!node) return 0;
  return static_cast<int>(
      std::ranges::count_if(node->Children(), [](Ref<Node> child) { return child && child->Active(); }));
}

}  // namespace TransformExtension
