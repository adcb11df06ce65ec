// The resets change the save alone: the map shows them after the next start.

#include "debug/Rows.h"
#include "decoration/DaysManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/map/RuntimeAtlas.h"
#include "engine/draw/Pictures.h"
#include "engine/io/Files.h"
#include "framework/DebugRows.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"

namespace {

constexpr int kUnlocked = 1;  // the same for an area, a stage and a building point

StorageDecoration& Village() { return StorageManager::Instance().GetStorage<StorageDecoration>(); }

// An area id may occur in several worlds, and those without it are skipped. The pointers lead to
// the save's own objects, so a change made through them is a change of the save. An unknown id
// gives an empty list, and the resets then do nothing.
std::vector<std::shared_ptr<StorageArea>> AreaInEachWorld(int areaId) {
  std::vector<std::shared_ptr<StorageArea>> areas;
  for (auto& [id, world] : Village().worldMap)
    if (auto area = world->areasData.Get(areaId)) areas.push_back(area);
  return areas;
}

// Goes back to unlocked, not to locked, so the point can be built again. Item 0 stands for none.
void Unbuild(StorageNode& point, int shownItem) {
  point.status = kUnlocked;
  point.currentItemId = shownItem;
}

// Opens every stage of the area, including those that had not been reached yet.
void ResetArea(int areaId) {
  for (auto& area : AreaInEachWorld(areaId)) {
    area->state = kUnlocked;
    for (auto& [stageId, stage] : area->stagesData) {
      stage->state = kUnlocked;
      for (auto& [nodeId, point] : stage->nodesData) {
        auto* row = DecorationConfigManager::Instance().GetNodeConfig(nodeId);
        // A point whose row is no longer in the table gets item 0.
        Unbuild(*point, row ? row->DefaultItem : 0);
      }
    }
  }
}

// Touches one point alone: the state of its stage and area stays, and its item becomes 0 without a
// look at the table's default.
void ResetNode(int areaId, int nodeId) {
  for (auto& area : AreaInEachWorld(areaId))
    for (auto& [stageId, stage] : area->stagesData)
      if (const auto point = stage->nodesData.Get(nodeId)) Unbuild(*point, 0);
}

// Into the data folder.
void ExportRuntimeAtlases() {
  // Counts on across the atlases, so no file overwrites another: atlases with two textures and one
  // give the numbers 0 to 2.
  int number = 0;
  for (auto& [id, atlas] : RuntimeAtlasManager::Instance().Atlases())
    for (auto& texture : atlas.TextureList()) {
      const auto file = Format("{0}/RuntimeAtlas_{1}.png", {Files::DataFolder(), number});
      // The first failure ends the whole export, and the pictures written before it remain.
      if (!Files::Write(file, Pictures::EncodePng(*texture))) return Log::Error("{0} can't be written", file);
      ++number;
    }
}

}  // namespace

void AddVillageRows() {
  const DebugRows::Category page{"8_装修挂点"};  // building points
  const auto area = page.Input<int>("AreaId", "AreaId");
  const auto node = page.Input<int>("NodeId", "NodeId");
  page.Command("ClearArea", "清空装修信息", [] { ClearStorage(Village()); });
  // The lambda keeps its own copy of the handle and reads it when the command runs, so it acts on
  // the id entered by then.
  page.Command("ResetArea", "重置区域所有挂点", [area] { ResetArea(*area); });
  page.Command("ResetNode", "重置单独挂点", [area, node] { ResetNode(*area, *node); });
  page.Value<int>("DyaNum", "DayNum", [] { return DaysManager::Instance().DayNum(); });
  page.Value<int>("DayStep", "DayStep", [] { return DaysManager::Instance().DayStep(); });
  DebugRows::Category{"9_Common"}.Command("saveRuntimeAtlas", "保存动态图集到电脑", &ExportRuntimeAtlases);
}
