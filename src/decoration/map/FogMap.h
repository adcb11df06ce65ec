#pragma once
// FogMap is the fog of a world: a layer for each area, called by the area's id. A layer holds chunks, a chunk holds
// blocks, and a block is called like its sprite, which it gets only when its area is locked.
//   <FogMap name="FogMap"><Node name="102"><Node name="ck_0"><Node name="fog"/></Node></Node></FogMap>

#include <map>
#include <set>

#include "engine/scene/Component.h"

class FogMap : public Component {
 public:
  static constexpr std::string_view AtlasName = "WorldAtlas";

  Ref<Node> GetAreaParent(int areaId) const { return Find(std::to_string(areaId)); }
  bool IsShow(int areaId) const;  // the area is covered, and its fog is not lifting

  void Cover(int areaId);
  // It fades in that time, while it begins to rise. Ends at once when there is nothing to lift.
  Task<> Lift(int areaId, double hideTime);

 private:
  Task<> Rise(Ref<Node> layer, double hideTime);

  std::set<int> covered_;
  std::map<int, TaskHandle> lifting_;
};
