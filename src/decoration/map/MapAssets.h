#pragma once
// Where the templates and pictures of the map lie, and how its large pictures come and go.

#include "engine/core/Task.h"

namespace MapAssets {

std::string PathWorld(int worldId);
std::string PathPrefabMap(int worldId);
std::string PathPrefabBuilding(int worldId, int areaId, int itemId);  // the folder of one design
std::string DesignAtlas(int itemId);
std::string PartsAtlas(int itemId);  // the same design in the parts in which it grows
std::string BuildAtlas(int areaId);  // what grows and lives in this area alone

// Unpacks an atlas beside the frames, for a template that is about to be loaded.
Task<> Prepare(std::string atlas);
// From now on the atlas lives only as long as something shows it.
void LetGo(const std::string& atlas);

}  // namespace MapAssets
