/*
 * Builds resource paths and atlas names from ids, and releases an atlas by its name.
 */
#include "decoration/map/MapAssets.h"

#include "assets/AtlasConfigController.h"
#include "assets/ResourcesManager.h"

namespace MapAssets {

std::string PathWorld(int worldId) { return Format("Decoration/Worlds/World{0}", {worldId}); }
std::string PathPrefabMap(int worldId) { return PathWorld(worldId) + "/Prefabs/Map"; }

std::string PathPrefabBuilding(int worldId, int areaId, int itemId) {
  // World 1, area 101 and item 101001 give Decoration/Worlds/World1/Prefabs/Building/101/101001.
  return Format("{0}/Prefabs/Building/{1}/{2}", {PathWorld(worldId), areaId, itemId});
}

std::string DesignAtlas(int itemId) { return Format("Design{0}", {itemId}); }
std::string PartsAtlas(int itemId) { return Format("Parts{0}", {itemId}); }
std::string BuildAtlas(int areaId) { return Format("Build{0}Atlas", {areaId}); }

void LetGo(const std::string& atlas) {
  // A name without a configured path ends here, so a caller may pass the atlas of an area or
  // design that has none.
  if (!AtlasConfigController::Instance().GetAtlasPath(atlas)) return;
  auto& resources = ResourcesManager::Instance();
  resources.UnloadSpriteAtlasByName(atlas);
  resources.ReleaseRes(resources.GetExistingSpriteAtlasPath(atlas));
}

}  // namespace MapAssets
