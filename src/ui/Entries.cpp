/*
 * Keeps the registered entries in order and makes the node of each when it is first asked for. A
 * screen has to set the parent of a place before entries can appear there.
 */
#include "ui/Entries.h"

#include "engine/scene/Template.h"

void ActivityDynamicEntryManager::Add(ActivityDynamicEntry entry) {
  if (std::ranges::find(entries_, entry.key, &Added::key) != entries_.end())
    return Log::Error("There is an entry {0} already, and the new one is left out", entry.key);
  entries_.push_back({std::move(entry)});
}

void ActivityDynamicEntryManager::SetParent(EntryPlace place, Ref<Node> under) { parents_[place] = under; }

Ref<Node> ActivityDynamicEntryManager::GetDynamicEntry(std::string_view key) {
  const auto found = std::ranges::find(entries_, key, &Added::key);
  return found == entries_.end() ? nullptr : NodeOf(*found);
}

std::vector<Ref<Node>> ActivityDynamicEntryManager::GetDynamicEntries(EntryPlace place) {
  std::vector<Ref<Node>> nodes;
  for (auto& entry : entries_)
    if (const auto node = entry.place == place ? NodeOf(entry) : nullptr) nodes.push_back(node);
  return nodes;
}

Ref<Node> ActivityDynamicEntryManager::NodeOf(Added& entry) {
  const auto parent = parents_[entry.place];
  // A node that exists is returned as it is, so canCreate and path are only asked while there is
  // none.
  if (entry.node || !parent) return entry.node;
  Guarded(entry.key, [&] {
    const auto prefab = entry.canCreate() ? LoadAsset<NodeTemplate>(entry.path()) : nullptr;
    // The node stays empty, so the next request tries again.
    if (!prefab) return;
    entry.node = prefab->Create(parent.get());
    entry.node->SetName(entry.key);
    if (entry.type) entry.node->Add(*entry.type);
  });
  return entry.node;
}
