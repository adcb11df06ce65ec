/*
 * Matches table rows to nodes of the loaded map and plays their animations, with the last state of
 * each kept in the save under the element's id.
 */
#include "decoration/map/InteractLogicManager.h"

#include "decoration/DecorationConfigManager.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"

namespace {
auto& States() { return StorageManager::Instance().GetStorage<StorageDecoration>().interactElements; }
}  // namespace

void InteractLogicManager::LoadElement(const Node& map) {
  elements_.clear();
  for (auto& row : DecorationConfigManager::Instance().InteractElementList) {
    const auto node = map.Find(row.Path);
    if (!node) continue;
    const auto animator = node->Get<Animator>();
    if (!elements_.emplace(row.Id, animator).second) {
      Log::Error("Key 重复 {0}", row.Id);  // "The key stands twice"
      continue;
    }
    // The default is written when the save has no state yet; later loads play what is saved.
    if (!States().Contains(row.Id)) States().Set(row.Id, row.DefaultAnim);
    if (animator) animator->Play(States()[row.Id]);
  }
}

void InteractLogicManager::Interact(int id) {
  const auto* row = DecorationConfigManager::Instance().InteractLogicList.Find(id);
  // An unknown id gives end() too, so row isn't null below.
  const auto element = row ? elements_.find(row->ElementId) : elements_.end();
  if (element == elements_.end()) return;
  // Saved before the clip plays, so an interrupted one keeps its result. Without an EndAnim the
  // old state stays.
  if (!row->EndAnim.empty()) States().Set(row->ElementId, row->EndAnim);
  if (const auto animator = element->second)
    animator->Run(CommonUtils::PlayAnimation(animator, row->StartAnim, row->EndAnim, {}));
}
