/*
 * Arranges layout parts in order of their depth in the tree. Enabled parts enlist themselves in
 * shown, and Update arranges them when the engine's layout version has changed. RebuildNow gathers
 * the parts below one node itself, so it also reaches those that aren't shown.
 */
#include "engine/scene/Layout.h"

#include <algorithm>

#include "engine/scene/Engine.h"
#include "engine/ui/Groups.h"

namespace engine {

namespace {

std::vector<LayoutPart*> shown;
std::uint64_t arranged = 0;  // the layout version of the last pass

int Depth(const Node* node) {
  int depth = 0;
  while ((node = node->Parent().get())) ++depth;
  return depth;
}

// Parents go first, and a node takes its size before it places its children.
void Arrange(const std::vector<LayoutPart*>& parts) {
  std::vector<std::pair<int, LayoutPart*>> sorted;
  sorted.reserve(parts.size());
  for (auto* part : parts)
    sorted.emplace_back(2 * Depth(part->GetNode()) + (dynamic_cast<FitContent*>(part) ? 0 : 1), part);
  // At depth 1 a FitContent counts 2 and a group 3; one level deeper they count 4 and 5.
  std::ranges::stable_sort(sorted, {}, &std::pair<int, LayoutPart*>::first);
  // All widths are settled before any height.
  for (auto axis : {Axis::X, Axis::Y})
    for (auto& [depth, part] : sorted) part->Arrange(axis);
}

void Collect(const Node* node, std::vector<LayoutPart*>& parts) {
  for (auto* component : node->Components())
    if (auto* part = dynamic_cast<LayoutPart*>(component); part && part->Enabled()) parts.push_back(part);
  for (auto* child : node->Children())
    if (child->Active()) Collect(child, parts);
}

}  // namespace

void LayoutPart::OnEnable() { shown.push_back(this); }
void LayoutPart::OnDisable() { std::erase(shown, this); }

void Layout::Update() {
  if (arranged == Engine::LayoutVersion()) return;
  Arrange(shown);
  // Read after the pass, so that changes made by arranging don't call for another.
  arranged = Engine::LayoutVersion();
}

void Layout::RebuildNow(const Node* below) {
  std::vector<LayoutPart*> parts;
  Collect(below, parts);
  Arrange(parts);
}

}  // namespace engine
