/*
 * Keeps in the save which area stands in each slot, and swaps areas by that record. Init fills the
 * slots that have none yet; ReceiveExtendArea later hides the recorded area, shows the new one and
 * rewrites the record. An area whose ShowArea is 0 belongs to no slot.
 */
#include "decoration/DecoExtendAreaManager.h"

#include "decoration/DecoWorld.h"
#include "decoration/DecorationConfigManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"

namespace {

auto& Shown() { return StorageManager::Instance().GetStorage<StorageDecoration>().extendArea; }

int SlotOf(int areaId) {
  auto* row = DecorationConfigManager::Instance().GetAreaConfig(areaId);
  return row ? row->ShowArea : 0;
}

}  // namespace

void DecoExtendAreaManager::Init() {
  for (auto& row : DecorationConfigManager::Instance().AreasList) {
    if (row.ShowArea == 0 || Shown().Contains(row.ShowArea)) continue;
    // The first row of an unrecorded slot settles it: the record written below makes Contains skip
    // the slot's later rows. Without a default version, that first row's own area is taken.
    const auto versions = GetExtendAreas(row.ShowArea);
    const auto usual = std::ranges::find_if(versions, &Decoration::Areas::IsDefaultShow);
    UpdateAreaShow(row.ShowArea, usual == versions.end() ? row.Id : (*usual)->Id);
  }
}

std::vector<const Decoration::Areas*> DecoExtendAreaManager::GetExtendAreas(int slot) const {
  std::vector<const Decoration::Areas*> versions;
  for (auto& row : DecorationConfigManager::Instance().AreasList)
    if (slot != 0 && row.ShowArea == slot) versions.push_back(&row);
  return versions;
}

bool DecoExtendAreaManager::IsExtendArea(int areaId) const { return SlotOf(areaId) != 0; }
int DecoExtendAreaManager::GetCurrentAreaByStorage(int slot) const { return Shown().Get(slot, -1); }
int DecoExtendAreaManager::GetCurrentExtendArea(int areaId) const { return GetCurrentAreaByStorage(SlotOf(areaId)); }
void DecoExtendAreaManager::UpdateAreaShow(int slot, int areaId) { Shown().Set(slot, areaId); }

bool DecoExtendAreaManager::ReceiveExtendArea(const DecoArea& area) {
  if (CanShowArea(area.Id())) return false;
  // Has to come before UpdateAreaShow, which overwrites the record that names the old area.
  if (auto* before = area.World().Library().AreaLib.Find(GetCurrentExtendArea(area.Id())))
    before->GetGraphic().SetActive(false);
  area.GetGraphic().SetActive(true);
  UpdateAreaShow(area.Config().ShowArea, area.Id());
  return true;
}
