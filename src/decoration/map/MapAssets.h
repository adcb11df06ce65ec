#pragma once
// Where the templates and pictures of the map lie, and how its large pictures go.

#include <string>

namespace MapAssets {

std::string PathWorld(int worldId);
std::string PathPrefabMap(int worldId);
std::string PathPrefabBuilding(int worldId, int areaId, int itemId);  // the folder of one design
std::string DesignAtlas(int itemId);
std::string PartsAtlas(int itemId);                         // the same design in the parts in which it grows
std::string BuildAtlas(int areaId);                         // what grows and lives in this area alone
inline constexpr std::string_view kPlantsAtlas = "Plants";  // what grows everywhere

// From now on the atlas lives only as long as something shows it.
void LetGo(const std::string& atlas);

}  // namespace MapAssets
