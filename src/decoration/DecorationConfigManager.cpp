/*
 * Indexes the loaded tables, so that nodes can be found by area and areas by node, and finds the
 * node that ends the main progress. Trim builds these indexes from areas through stages to nodes;
 * the getters then only look them up or search a table.
 */
#include "decoration/DecorationConfigManager.h"

#include "config/tables/TableLoading.h"

DecorationConfigManager::DecorationConfigManager() : TableTrimSingleton("configs/decoration/decorationconfig") {}
DecorationConfigManager::~DecorationConfigManager() = default;

void DecorationConfigManager::Trim() {
  // Without clearing, loading tables a second time would list each node twice.
  nodesOfArea_.clear();
  areaOfNode_.clear();
  lastNodeId_ = 0;
  for (auto& area : AreasList) {
    for (int stageId : area.Stages) {
      auto* stage = GetStageConfig(stageId);
      // A stage without a row counts as empty and is passed over silently; a missing node is
      // logged.
      for (int nodeId : stage ? stage->Nodes : ListColumn<int>()) {
        auto* node = GetNodeConfig(nodeId);
        if (!node) {
          Log::Error("nodeCfg is null {0}", nodeId);
          continue;
        }
        nodesOfArea_[area.Id].push_back(node);
        // A node listed in two areas belongs to the later one.
        areaOfNode_[nodeId] = area.Id;
      }
    }
  }
  for (auto& stage : StagesList) {
    // The last such stage in the table decides, not the highest id, and its node needs no row of
    // its own.
    bool mainProgress = stage.Id >= 10000 && stage.Id <= 19999;
    if (mainProgress && !stage.Nodes.empty()) lastNodeId_ = stage.Nodes.back();
  }
}

const std::vector<const Decoration::Nodes*>& DecorationConfigManager::GetNodesByAreaID(int areaId) const {
  // Static, so that the reference returned for an unknown area stays valid.
  static const std::vector<const Decoration::Nodes*> none;
  auto found = nodesOfArea_.find(areaId);
  return found == nodesOfArea_.end() ? none : found->second;
}

int DecorationConfigManager::GetNodeBelongAreaID(int nodeId) const {
  auto found = areaOfNode_.find(nodeId);
  return found == areaOfNode_.end() ? -1 : found->second;
}

float DecorationConfigManager::GetGlobalConfigNumber(std::string_view key, float fallback) const {
  auto* number = GlobalConfigNumberList.First([&](auto& row) { return row.Key == key; });
  return number ? number->Value : fallback;
}

// Searches by the building node's id, not the row's own, and gives null when no row matches.
const Decoration::NpcNode* DecorationConfigManager::GetNpcNode(int nodeId) const {
  return NpcNodeList.First([&](auto& row) { return row.NodeId == nodeId; });
}

const Decoration::NpcBaseInfo* DecorationConfigManager::GetNpcBaseInfo(int type) const {
  return NpcBaseInfoList.First([&](auto& row) { return row.Type == type; });
}
