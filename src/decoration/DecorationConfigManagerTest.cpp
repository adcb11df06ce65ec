/*
 * Loads small tables into a manager of its own, not the shared instance, and checks the indexes
 * and fallbacks, including references to rows that don't exist.
 */
#include <gtest/gtest.h>

#include "decoration/DecorationConfigManager.h"

namespace {

TEST(DecorationConfigManagerTest, NodesBelongToTheAreaOfTheirStage) {
  DecorationConfigManager tables;
  tables.InitConfig(R"({"globalconfignumber": [{"Key": "zoom", "Value": 2.5}], "worlds": [],
      "areas": [{"Id": 101, "Stages": [10102, 99, 10101]}, {"Id": 201, "Stages": [20101]}],
      "stages": [{"Id": 10101, "Nodes": [1, 2]}, {"Id": 10102, "Nodes": [3, 77]}, {"Id": 20101, "Nodes": [4]}],
      "nodes": [{"Id": 1}, {"Id": 2}, {"Id": 3}, {"Id": 4}], "item": [], "npcbaseinfo": [], "npcnode": [], "days": [],
      "npcnodeinfo": [], "npcconfig": [], "npcinfo": [], "interactlogic": [], "interactelement": []})");
  std::vector<int> nodes;
  for (auto* node : tables.GetNodesByAreaID(101)) nodes.push_back(node->Id);
  // Area 101 names stage 10102 first, so 3 leads; 77 and stage 99 have no rows and drop out.
  EXPECT_EQ(nodes, (std::vector{3, 1, 2}));
  EXPECT_EQ(tables.GetNodeBelongAreaID(4), 201);
  EXPECT_EQ(tables.GetNodeBelongAreaID(77), -1);
  // Stage 20101 lies outside the main progress, so 10102 is the last that counts.
  EXPECT_EQ(tables.LastNodeId(), 77) << "of the last stage of the main progress";
  EXPECT_EQ(tables.GetGlobalConfigNumber("zoom", 0), 2.5f);
  EXPECT_EQ(tables.GetGlobalConfigNumber("WolrdSceneCameraSize", 500), 500);
}

}  // namespace
