#include "decoration/map/Register.h"

#include "decoration/map/AreaScenery.h"
#include "decoration/map/FogMap.h"
#include "decoration/map/PathMap.h"
#include "decoration/map/PathMoveLogic.h"
#include "decoration/map/PolygonCollider.h"
#include "engine/Template.h"

void RegisterMap() {
  Components::Register<AreaScenery>();
  Components::Register<FogMap>();
  Components::Register<PathMoveLogic>();
  Components::Register<PathPoint>();
  Components::Register<PolygonCollider>();
}
