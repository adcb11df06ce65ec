/*
 * Creates the villagers and moves them to the places of the nearest building point in sight.
 * OnLoad makes them hidden, and UpdateNpc, which has to follow it and each move of the camera,
 * picks a row and has SwitchStatus place them. The chosen row is remembered, so they are placed
 * again when it changes and not on each call.
 */
#include "story/NpcManager.h"

#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/world/DecoSceneRoot.h"
#include "framework/events/EventDispatcher.h"

namespace {

constexpr std::string_view kOldChief = "Prefabs/PortraitSpine/SceneSpine17";  // until the first chapter is finished

// From the middle of the screen; none for a point that is out of sight or still locked.
std::optional<float> DistanceOf(int nodeId) {
  auto* node = DecoManager::Instance().FindNode(nodeId);
  if (!node || node->Locked() || !node->Area().IsUnlock()) return std::nullopt;
  auto* anchor = node->GetGraphic().IconTipTransform();
  if (!anchor) return std::nullopt;
  const auto camera = DecoSceneRoot::Instance().mSceneCamera;
  // Depth is dropped, so the distance is measured in the plane of the screen. With a halfHeight of
  // 7 and an aspect of 0.5, points up to 3.5 sideways and 7 up or down are in sight.
  const Vec2 away = anchor->Position() - camera->GetNode()->Position();
  const Vec2 half{camera->halfHeight * camera->Aspect(), camera->halfHeight};
  return Rect::Between(-half, half).Contains(away) ? std::optional(away.Length()) : std::nullopt;
}

}  // namespace

void NpcManager::OnLoad() {
  // Besides removing the villagers from before, this forgets the row. Otherwise UpdateNpc would
  // find the same one, see no change and leave the new villagers hidden.
  UnLoad();
  for (std::size_t type = 0; type < npcs_.size(); ++type) Create(static_cast<NpcType>(type));
}

void NpcManager::UnLoad() {
  for (auto& npc : npcs_)
    if (npc) npc->GetNode()->Destroy();
  node_ = nullptr;
}

void NpcManager::UpdateNpc() {
  std::optional<float> nearest;
  const auto* before = node_;
  for (auto& row : DecorationConfigManager::Instance().NpcNodeList) {
    const auto distance = DistanceOf(row.NodeId);
    // On a tie the earlier row stays. With no point in sight the last row is kept, and so are the
    // villagers' places.
    if (distance && (!nearest || *distance < *nearest)) {
      nearest = distance;
      node_ = &row;
    }
  }
  if (node_ != before) SwitchStatus();
}

void NpcManager::SetPause(NpcType type, bool isPause) const {
  if (auto npc = GetNpc(type)) npc->SetPause(isPause);
}

void NpcManager::SetNpcStatus(NpcType type, bool isShown) const {
  if (auto npc = GetNpc(type)) npc->GetNode()->SetActive(isShown);
  SetPause(type, !isShown);
}

void NpcManager::Awake() {
  EventDispatcher::Instance().AddEventListener(EventEnum::MINIGAME_FIRST_CHAPTER_FINISHED,
                                               {this, &NpcManager::OnChangeChief});
}

// In place of the one before, unless its template is missing.
void NpcManager::Create(NpcType type) {
  auto* row = DecorationConfigManager::Instance().GetNpcBaseInfo(static_cast<int>(type));
  if (!row) return;
  const bool isOld = type == NpcType::Chief && hasOldChief();
  const auto prefab = LoadAsset<NodeTemplate>(isOld ? kOldChief : row->PrefabPath);
  if (!prefab) return;
  auto& npc = npcs_.at(static_cast<std::size_t>(type));
  if (npc) npc->GetNode()->Destroy();
  npc = prefab->Create(DecoSceneRoot::Instance().mRoot.get())->Add<Villager>();
  npc->GetNode()->SetActive(false);
}

void NpcManager::OnChangeChief() {
  // The new figure starts hidden and the row hasn't changed, so UpdateNpc wouldn't place it;
  // SwitchStatus has to be called here.
  Create(NpcType::Chief);
  SwitchStatus();
}

void NpcManager::SwitchStatus() const {
  if (!node_) return;
  for (int id : node_->NpcInfos) {
    auto* info = DecorationConfigManager::Instance().NpcNodeInfoList.Find(id);
    // The type comes from a table, and GetNpc would throw for one outside the array.
    if (!info || info->Type < 0 || info->Type >= std::ssize(npcs_)) continue;
    if (auto npc = GetNpc(static_cast<NpcType>(info->Type))) npc->Place(*info);
  }
}
