/*
 * Finds atlases by name in a list that belongs to the game's settings and can be replaced as a
 * whole by the one in the content.
 */
#include "assets/AtlasConfigController.h"

#include "assets/ResourcesManager.h"
#include "engine/core/Json.h"
#include "framework/SettingsAsset.h"

AtlasConfigController& AtlasConfigController::Instance() {
  return SettingsAsset<AtlasConfigController>("Settings/AtlasConfigController");
}

void AtlasConfigController::TakeThoseOfTheContent() {
  const auto path = Format("{0}/AtlasConfigController", {kFolder});
  const auto list = ResourcesManager::Instance().LoadResource<TextAsset>(path, false);
  if (!list) return;
  Guarded(path, [&] {
    // The list is read into an object of its own first, so a document that fails halfway leaves
    // the current list untouched.
    AtlasConfigController atlases;
    ReadJson(list->text, atlases);
    // Nodes that GetAtlasPath handed out before point into the old list and must not be used after
    // this.
    Instance() = std::move(atlases);
  });
}

const AtlasPathNode* AtlasConfigController::GetAtlasPath(std::string_view atlasName) const {
  // Takes a path as well as a bare name: without a slash rfind gives npos, npos + 1 is 0, and the
  // whole name stays.
  const auto name = atlasName.substr(atlasName.rfind('/') + 1);
  const auto found =
      std::ranges::find_if(AtlasPathNodeList, [&](auto& node) { return CompareNames(node.AtlasName, name) == 0; });
  return found != AtlasPathNodeList.end() ? &*found : nullptr;
}
