/*
 * Holds the decoration tables and the indexes derived from them. Each table ties itself to the
 * manager under its section's name in the JSON, and once they are filled Trim works out which
 * nodes belong to which area. The rows refer to one another by id only, so code that follows such
 * an id has to expect that no row is found.
 */
#pragma once
// DecorationConfigManager knows the decoration world: which areas there are, what can be built in them and for how
// much.

#include "decoration/DecorationTables.h"

class DecorationConfigManager : public TableTrimSingleton<DecorationConfigManager> {
 public:
  DecorationConfigManager();
  ~DecorationConfigManager() override;

  // The text is the section's key in the JSON and has to match it exactly; the member's name is
  // free.
  Table<Decoration::GlobalConfigNumber> GlobalConfigNumberList{this, "globalconfignumber"};
  Table<Decoration::Worlds> WorldsList{this, "worlds"};
  Table<Decoration::Areas> AreasList{this, "areas"};
  Table<Decoration::Stages> StagesList{this, "stages"};
  Table<Decoration::Nodes> NodesList{this, "nodes"};
  Table<Decoration::Item> ItemList{this, "item"};
  Table<Decoration::NpcBaseInfo> NpcBaseInfoList{this, "npcbaseinfo"};
  Table<Decoration::NpcNode> NpcNodeList{this, "npcnode"};
  Table<Decoration::Days> DaysList{this, "days"};
  Table<Decoration::NpcNodeInfo> NpcNodeInfoList{this, "npcnodeinfo"};
  Table<Decoration::NpcConfig> NpcConfigList{this, "npcconfig"};
  Table<Decoration::NpcInfo> NpcInfoList{this, "npcinfo"};
  Table<Decoration::InteractLogic> InteractLogicList{this, "interactlogic"};
  Table<Decoration::InteractElement> InteractElementList{this, "interactelement"};

  // These look a row up by its Id and give null for an unknown one, as a world may list an area
  // that the tables don't have.
  const Decoration::Worlds* GetWorldConfig(int worldId) const { return WorldsList.Find(worldId); }
  const Decoration::Areas* GetAreaConfig(int areaId) const { return AreasList.Find(areaId); }
  const Decoration::Stages* GetStageConfig(int stageId) const { return StagesList.Find(stageId); }
  const Decoration::Nodes* GetNodeConfig(int nodeId) const { return NodesList.Find(nodeId); }
  const Decoration::Item* GetItemConfig(int itemId) const { return ItemList.Find(itemId); }

  // The nodes of an area in the order of its stages.
  const std::vector<const Decoration::Nodes*>& GetNodesByAreaID(int areaId) const;
  int GetNodeBelongAreaID(int nodeId) const;      // -1 for a node of no area
  int LastNodeId() const { return lastNodeId_; }  // ends the main progress; 0 without any

  // The fallback is returned only when the key has no row; a stored 0 is returned as it is.
  float GetGlobalConfigNumber(std::string_view key, float fallback) const;
  const Decoration::NpcNode* GetNpcNode(int nodeId) const;
  const Decoration::NpcBaseInfo* GetNpcBaseInfo(int type) const;

 private:
  // Rebuilds the three members below from scratch, so it may run again after new tables are
  // loaded.
  void Trim() override;

  // Points at rows of NodesList, so it is good only as long as those rows stay where they are.
  std::unordered_map<int, std::vector<const Decoration::Nodes*>> nodesOfArea_;
  std::unordered_map<int, int> areaOfNode_;
  int lastNodeId_ = 0;
};
