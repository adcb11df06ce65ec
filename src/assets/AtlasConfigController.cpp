#include "assets/AtlasConfigController.h"

#include "engine/Assets.h"
#include "engine/Settings.h"

AtlasConfigController& AtlasConfigController::Instance() {
  static auto index = ReadSettings<AtlasConfigController>("Settings/AtlasConfigController");
  return index;
}

const AtlasPathNode* AtlasConfigController::GetAtlasPath(std::string_view atlasName) const {
  const auto name = atlasName.substr(atlasName.rfind('/') + 1);
  const auto found = std::ranges::find_if(AtlasPathNodeList, [&](auto& node) { return CompareNames(node.AtlasName, name) == 0; });
  return found != AtlasPathNodeList.end() ? &*found : nullptr;
}
