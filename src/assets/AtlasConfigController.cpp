#include "assets/AtlasConfigController.h"

#include "engine/io/Assets.h"
#include "framework/SettingsAsset.h"

AtlasConfigController& AtlasConfigController::Instance() {
  return SettingsAsset<AtlasConfigController>("Settings/AtlasConfigController");
}

const AtlasPathNode* AtlasConfigController::GetAtlasPath(std::string_view atlasName) const {
  const auto name = atlasName.substr(atlasName.rfind('/') + 1);
  const auto found =
      std::ranges::find_if(AtlasPathNodeList, [&](auto& node) { return CompareNames(node.AtlasName, name) == 0; });
  return found != AtlasPathNodeList.end() ? &*found : nullptr;
}
