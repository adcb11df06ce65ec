/*
 * Connects the map's parts to the rest of the game. RegisterMap makes the components known and
 * subscribes handlers to the scene and decoration hooks. Those handlers then follow a world's
 * life: fog and scenery when it loads, streaming when it is shown, signs and fog when an area is
 * refreshed, and clearing up when it is unloaded. Through `hooks.map` other code reaches the map's
 * services without including them.
 */
#include "decoration/map/Register.h"

#include "app/SceneHooks.h"
#include "assets/ResourcesManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "decoration/map/AreaScenery.h"
#include "decoration/map/AssetCheckManager.h"
#include "decoration/map/DecoItemGraphic.h"
#include "decoration/map/DynamicMapManager.h"
#include "decoration/map/FogMap.h"
#include "decoration/map/InteractLogicManager.h"
#include "decoration/map/MapAssets.h"
#include "decoration/map/MapWidgets.h"
#include "decoration/map/PathMap.h"
#include "decoration/map/PathMoveLogic.h"
#include "decoration/map/PolygonCollider.h"
#include "decoration/world/DecoSceneRoot.h"
#include "decoration/world/PinchMapComponent.h"
#include "engine/scene/Template.h"

namespace {

constexpr double kFogSeconds = 0.5;

// Needs a world that has a PinchMap, as the pointer is dereferenced unchecked.
Node& MapOf(const DecoWorld& world) { return *world.PinchMap()->GetNode(); }

// Without the area, its map or a fog node it returns an empty task, so callers need not ask first
// whether there is fog.
Task<> LiftFog(int areaId) {
  auto* area = DecoManager::Instance().FindArea(areaId);
  const auto fog = area && area->World().PinchMap() ? MapOf(area->World()).Find("FogMap") : nullptr;
  return fog ? fog->Get<FogMap>()->Lift(areaId, kFogSeconds) : Task<>();
}

void CoverWhatIsLocked(DecoWorld& world) {
  const auto prefab =
      ResourcesManager::Instance().LoadResource<NodeTemplate>(MapAssets::PathPrefabMap(world.Id()) + "/FogMap", false);
  // The fog is optional: a world without this prefab stays uncovered.
  if (!prefab) return;
  // Created below the map node, which is where LiftFog searches.
  const auto fog = prefab->Create(&MapOf(world))->Get<FogMap>();
  for (auto& area : world.AreaList())
    if (!area->IsUnlock()) fog->Cover(area->Id());
}

// `anim` separates the two uses: scenery is set without animation when an area loads, and with it
// when a node has just been built. Areas without scenery are passed over.
void Wake(const DecoArea& area, bool anim) {
  if (const auto scenery = AreaScenery::Of(&area)) scenery->Wake(area.GetProgress().Rate(), anim);
}

void OnWorldShown(DecoWorld& world) {
  // A world without a map must not leave the streaming of the previous one running.
  if (!world.PinchMap()) return DynamicMapManager::Instance().Stop();
  // Links each scenery to the one before it in list order. If the second of three areas has none,
  // the third gets the first as its neighbour; the first scenery gets null.
  Ref<AreaScenery> left;
  for (auto& area : world.AreaList()) {
    const auto scenery = AreaScenery::Of(area.get());
    if (!scenery) continue;
    scenery->leftNeighbour = left;
    left = scenery;
  }
  InteractLogicManager::Instance().LoadElement(MapOf(world));
  DynamicMapManager::Instance().InitDynamicObject(DecoSceneRoot::Instance().mSceneCamera, DynamicMap::Load(world.Id()));
}

void OnAreaRefreshed(DecoArea& area) {
  UIAreaLoadingComponent::Refresh(area);
  DynamicMapManager::Instance().LoadCurrentChunk(false);
  // The comparison includes later states, so an area that is already past MaskRemove loses its fog
  // too when it is refreshed.
  if (area.GetStatus() >= DecoArea::MaskRemove) Tasks::Start(&area, LiftFog(area.Id()));
}

}  // namespace

// Meant to be called once, since a second call would subscribe the handlers again.
void RegisterMap() {
  Components::Register<AreaGround>();
  Components::Register<AreaScenery>();
  Components::Register<DesignPart>();
  Components::Register<FogMap>();
  Components::Register<LongPressArrowComponent>();
  Components::Register<PathMoveLogic>();
  Components::Register<PathPoint>();
  Components::Register<PolygonCollider>();
  Components::Register<UIAreaLoadingComponent>();

  // Only drops the old table; the file is read when a path is next asked for.
  SceneHooks::Instance().onLoadTables += [] { PathMapConfigManager::Instance().InitConfig(); };
  SceneHooks::Instance().loading.neededFiles += [] {
    DecorationConfigManager::Instance().InitConfig();  // the other tables are read only after the download
    return AssetCheckManager::GetNeedDownloadFiles();
  };

  auto& hooks = DecorationHooks::Instance();
  hooks.onWorldLoaded += &CoverWhatIsLocked;
  hooks.onAreaLoaded += [](DecoArea& area) { Wake(area, false); };
  hooks.onWorldShown += &OnWorldShown;
  hooks.onAreaRefreshed += &OnAreaRefreshed;
  hooks.onNodeBuilt += [](DecoNode& node) { Wake(node.Area(), true); };
  // The sign hangs below the world UI and not below the area, so it has to be removed separately.
  hooks.onAreaUnloaded += [](DecoArea& area) { UIAreaLoadingComponent::Remove(area.Id()); };
  hooks.onWorldUnloaded += [] { DynamicMapManager::Instance().Stop(); };

  // These are assigned, not added: each holds a single function, and a later assignment would
  // replace it.
  hooks.map.NeedsDownload = [](int areaId) { return !AssetCheckManager::GetAreaResNeedToDownload(areaId).empty(); };
  hooks.map.ForceLoadCurrentChunk = [] { DynamicMapManager::Instance().ForceLoadCurrentChunk(); };
  hooks.map.PauseStreaming = [](bool isPaused) { DynamicMapManager::Instance().PauseLogic = isPaused; };
  hooks.map.LiftFog = &LiftFog;
  hooks.map.Interact = [](int id) { InteractLogicManager::Instance().Interact(id); };
  // The position matters only for showing; hiding ignores it.
  hooks.map.ShowLongPressArrow = [](bool isShow, Vec2 screen) {
    if (isShow)
      LongPressArrowComponent::Show(screen);
    else
      LongPressArrowComponent::Hide();
  };
}
