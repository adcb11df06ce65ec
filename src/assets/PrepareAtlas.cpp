/*
 * Turns the manager's load with a callback into a task that others can await.
 */
#include "assets/PrepareAtlas.h"

#include "assets/AtlasConfigController.h"
#include "assets/ResourcesManager.h"

Task<> PrepareAtlas(std::string name) {
  // For an unknown name GetExistingSpriteAtlasPath would log an error and give an empty path.
  if (!AtlasConfigController::Instance().GetAtlasPath(name)) co_return;
  auto& resources = ResourcesManager::Instance();
  const Signal unpacked;
  // The callback completes the signal for a null atlas too, so a failed load doesn't leave the
  // caller waiting.
  resources.LoadResourceAsync<SpriteAtlas>(resources.GetExistingSpriteAtlasPath(name),
                                           [unpacked](std::shared_ptr<SpriteAtlas>) { unpacked.Complete(); });
  co_await unpacked;
}
