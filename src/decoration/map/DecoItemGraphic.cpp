#include "decoration/map/DecoItemGraphic.h"

#include "decoration/DecoWorld.h"

std::string DecoItemGraphic::TemplatePath() const {
  auto& node = item_.OwnerNode();
  return Format("Decoration/Worlds/World{0}/Prefabs/Building/{1}/{2}/{2}",
                {node.World().Id(), node.Area().Id(), item_.Id()});
}
