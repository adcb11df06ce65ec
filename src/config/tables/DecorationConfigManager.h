#pragma once
// DecorationConfigManager knows the decoration world: which areas there are, what can be built in them and for how much.

#include "config/tables/DecorationTables.h"

class DecorationConfigManager : public TableTrimSingleton<DecorationConfigManager> {
 public:
  DecorationConfigManager();
  ~DecorationConfigManager() override;

  Table<Decoration::GlobalConfigNumber> GlobalConfigNumberList{this, "globalconfignumber"};
  Table<Worlds> WorldsList{this, "worlds"};
  Table<Areas> AreasList{this, "areas"};
  Table<Stages> StagesList{this, "stages"};
  Table<Nodes> NodesList{this, "nodes"};
  Table<Decoration::Item> ItemList{this, "item"};
  Table<NpcBaseInfo> NpcBaseInfoList{this, "npcbaseinfo"};
  Table<NpcNode> NpcNodeList{this, "npcnode"};
  Table<Days> DaysList{this, "days"};
  Table<NpcNodeInfo> NpcNodeInfoList{this, "npcnodeinfo"};
  Table<NpcConfig> NpcConfigList{this, "npcconfig"};
  Table<NpcInfo> NpcInfoList{this, "npcinfo"};
  Table<InteractLogic> InteractLogicList{this, "interactlogic"};
  Table<InteractElement> InteractElementList{this, "interactelement"};

  const Worlds* GetWorldConfig(int worldId) const { return WorldsList.Find(worldId); }
  const Areas* GetAreaConfig(int areaId) const { return AreasList.Find(areaId); }
  const Stages* GetStageConfig(int stageId) const { return StagesList.Find(stageId); }
  const Nodes* GetNodeConfig(int nodeId) const { return NodesList.Find(nodeId); }
  const Decoration::Item* GetItemConfig(int itemId) const { return ItemList.Find(itemId); }

  // The nodes of an area in the order of its stages.
  const std::vector<const Nodes*>& GetNodesByAreaID(int areaId) const;
  int GetNodeBelongAreaID(int nodeId) const;  // -1 for a node of no area
  int LastNodeId() const { return lastNodeId_; }  // ends the main progress; 0 without any

  float GetGlobalConfigNumber(std::string_view key, float fallback) const;
  const NpcNode* GetNpcNode(int nodeId) const;
  const NpcBaseInfo* GetNpcBaseInfo(int type) const;

 private:
  void Trim() override;

  std::unordered_map<int, std::vector<const Nodes*>> nodesOfArea_;
  std::unordered_map<int, int> areaOfNode_;
  int lastNodeId_ = 0;
};
